namespace Dravon;

/// <summary>Asks for data files whose top level is an array.</summary>
public static class ServerDataExtensions
{
    /// <summary>The text arrives as the member "data" of an object, ready for <see cref="Json.ReadData{T}"/>.</summary>
    public static void RequestDataFile2(
        this ServerDataManager mgr, string file, ServerDataManager.ServerResponseDataFile del) =>
        mgr.RequestDataFile(file, text => del("{\n\t\"data\":\n" + text + "\n}"));

    /// <summary>The file arrives as records. One that cannot be read fails its group, and nothing arrives.</summary>
    /// <typeparam name="TList">A <see cref="DataList{T}"/> of records that <see cref="FieldReader"/> can
    /// fill.</typeparam>
    public static void RequestRecords<TList>(this ServerDataManager mgr, string file, Action<TList> take)
        where TList : class =>
        mgr.RequestDataFile2(file, json => take(ReadRecords<TList>(file, json)));

    /// <summary>Tells of each key that no record has: it is most likely a slip of the pen.</summary>
    public static TList ReadRecords<TList>(string file, string json) where TList : class
    {
        HashSet<string> unknown = [];
        return FieldReader.Read<TList>(json, key =>
        {
            if (unknown.Add(key))
                Log.Warn($"{file}: {key} is not known and is passed over");
        });
    }
}
