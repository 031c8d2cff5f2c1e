namespace Dravon;

/// <summary>
/// The copy of the content that a patch works on. It takes the installed content's place only when it is whole and
/// on the disk, so neither a bad patch file nor a power cut can leave a mixture. Its work is for another thread.
/// </summary>
sealed class PatchWorkFolder(string installed, string folder)
{
    /// <summary>A virus scanner has some hundred new files to read.</summary>
    const int MostSecondsHeld = 10;

    public string Root { get; } = folder + "/new";

    /// <summary>Throws away what an earlier attempt has left.</summary>
    public void Begin(bool fromInstalled)
    {
        Discard();
        SafeFile.MakeWay(Root);
        Directory.CreateDirectory(Root);
        if (!fromInstalled)
            return;

        foreach (var inner in Directory.GetDirectories(installed, "*", SearchOption.AllDirectories))
            Directory.CreateDirectory(Root + inner[installed.Length..]);
        foreach (var file in Directory.GetFiles(installed, "*", SearchOption.AllDirectories))
        {
            using var original = File.OpenRead(file);
            using var copy = File.Create(Root + file[installed.Length..]);
            original.CopyTo(copy, bufferSize: 1 << 20);
        }
    }

    /// <param name="alone">Whether other platforms' content goes too, as in a full install.</param>
    /// <exception cref="IOException">The new content is damaged, or cannot be stored.</exception>
    public void Commit(bool alone)
    {
        // Added files carry no hash, and the compression does not notice every fault.
        AssetManager.VerifyPackages(Root);
        foreach (var file in Directory.GetFiles(Root, "*", SearchOption.AllDirectories))
        {
            SafeFile.Insist(() =>
            {
                using var handle = File.OpenHandle(file, access: FileAccess.Write, share: FileShare.ReadWrite);
                RandomAccess.FlushToDisk(handle);
            }, MostSecondsHeld);
        }

        Array.ForEach([.. Directory.GetDirectories(Root, "*", SearchOption.AllDirectories), Root], SafeFile.SyncFolder);

        // Until the second move there is no whole content, which the next start answers with a full install.
        if (Directory.Exists(installed))
            MoveOpenFiles(installed, folder + "/old");
        if (alone)
            AssetManager.CleanDataFolder();

        SafeFile.MakeWay(installed);
        var parent = Directory.CreateDirectory(Path.GetDirectoryName(installed)!);
        if (OperatingSystem.IsWindows())
            MoveOpenFiles(Root, installed);
        else
            Directory.Move(Root, installed);
        SafeFile.SyncFolder(parent.FullName);
        SafeFile.SyncFolder(parent.Parent!.FullName);
        AssetManager.DeleteDirectory(folder); // the new content stands, whatever happens to the old
    }

    /// <summary>
    /// One by one, because Windows moves no folder in which somebody has a file open: the game an old one, and a virus
    /// scanner a new one.
    /// </summary>
    static void MoveOpenFiles(string from, string to)
    {
        foreach (var inner in Directory.GetDirectories(from, "*", SearchOption.AllDirectories).Prepend(from))
            Directory.CreateDirectory(to + inner[from.Length..]);
        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
            SafeFile.Insist(() => File.Move(file, to + file[from.Length..]), MostSecondsHeld);
        AssetManager.DeleteDirectory(from);
    }

    public void Discard()
    {
        if (Directory.Exists(folder))
            SafeFile.Insist(() => Directory.Delete(folder, recursive: true), MostSecondsHeld);
    }
}
