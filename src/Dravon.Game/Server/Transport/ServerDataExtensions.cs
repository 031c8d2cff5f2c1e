namespace Dravon;

/// <summary>Asks for data files whose top level is an array.</summary>
public static class ServerDataExtensions
{
    /// <summary>The text arrives as the member "data" of an object, ready for <see cref="Json.ReadData{T}"/>.</summary>
    public static void RequestDataFile2(
        this ServerDataManager mgr, string file, ServerDataManager.ServerResponseDataFile del) =>
        mgr.RequestDataFile(file, text => del("{\n\t\"data\":\n" + text + "\n}"));
}
