namespace Dravon.Desktop;

/// <summary>One game at a time has a data folder: two would garble each other's identity and installation.</summary>
static class DataFolderLock
{
    // What a file that another process holds gives on Linux, macOS and Windows.
    static readonly int[] HeldCodes = [11, 35, unchecked((int)0x80070020)];

    /// <summary>The system lets go of it however the program ends.</summary>
    /// <param name="refusal">One sentence for the player, if there is no lock.</param>
    public static IDisposable? Take(string folder, string package, out string refusal)
    {
        refusal = "";
        try
        {
            var file = Path.Combine(Directory.CreateDirectory(folder).FullName, "running.lock");
            IDisposable? taken = null;

            // Or a virus scanner that looks at it would pass for a game.
            SafeFile.Insist(
                () => taken = File.OpenHandle(file, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None));
            return taken;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            var key = HeldCodes.Contains(e.HResult) ? "STORAGE_AlreadyRunning"
                : StorageException.IsDiskFull(e) ? "STORAGE_NoRoomToStart"
                : "STORAGE_NoFolder";
            refusal = Sentence(key, package).Replace("<FOLDER>", Path.GetFullPath(folder));
            return null;
        }
    }

    /// <summary>Straight from its file, since no game runs that could hold the texts.</summary>
    static string Sentence(string key, string package)
    {
        var languages = Json.Read<Dictionary<string, Dictionary<string, string>>>(
            File.ReadAllText(Path.Combine(package, "app", "resources", "QuorlMinimalTextJSON.json")));
        return languages.GetValueOrDefault(Machine.Language, languages["en"])[key];
    }
}
