using System.Text.Json;

namespace Dravon.Server;

/// <summary>
/// The port and the keys that belong to one data folder. They are made at the first start and then kept.
/// </summary>
public static class Installation
{
    /// <returns>Null before the first start, or if the file is damaged.</returns>
    public static ServerAccess? Read(string dataFolder)
    {
        var file = FileIn(dataFolder);
        if (!File.Exists(file))
            return null;

        try
        {
            if (Json.Read<ServerAccess>(File.ReadAllBytes(file)) is var access && access.IsComplete())
                return access;
        }
        catch (JsonException)
        {
            // Its message would quote the keys.
        }
        catch (Exception e) when (StorageException.From(e, file) is { } trouble)
        {
            throw trouble;
        }

        // New keys cost no progress: only the client's cached data files are fetched again.
        Log.Warn($"{file} is damaged.");
        return null;
    }

    public static void Write(string dataFolder, ServerAccess access)
    {
        try
        {
            SafeFile.Write(FileIn(dataFolder), Json.WriteUtf8(access), secret: true);
        }
        catch (Exception e) when (StorageException.From(e, dataFolder) is { } trouble)
        {
            throw trouble;
        }
    }

    static string FileIn(string dataFolder) => Path.Combine(dataFolder, "access.json");
}
