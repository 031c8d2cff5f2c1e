namespace Dravon.Engine;

/// <summary>Content read straight from a folder. A file that changes is taken at its next load.</summary>
sealed class FolderSource : ContentSource
{
    readonly string root;
    readonly IReadOnlyList<string>? only;

    /// <param name="only">The folders directly in it that count; all of it, if null.</param>
    public FolderSource(string folder, IReadOnlyList<string>? only = null)
    {
        this.only = only;
        root = Path.GetFullPath(folder);
        if (!Directory.Exists(root))
        {
            Log.Error($"The content folder {folder} does not exist.");
            return;
        }

        var start = Path.TrimEndingDirectorySeparator(root).Length + 1;
        var files = new List<string>();
        foreach (var name in only ?? [""])
        {
            if (Directory.Exists(Path.Join(root, name)))
                files.AddRange(Directory.GetFiles(Path.Join(root, name), "*", SearchOption.AllDirectories));
        }

        files.Sort(StringComparer.Ordinal);
        foreach (var file in files)
            Add(file[start..].Replace('\\', '/'));
    }

    public override byte[] Read(string path) => File.ReadAllBytes(Path.Join(root, path));

    public override long Stamp(string path) => File.GetLastWriteTimeUtc(Path.Join(root, path)).Ticks;

    public override IReadOnlyList<string> At(string path)
    {
        // It may have been written since the start.
        if (only == null && base.At(path).Count == 0 && !path.Contains("..") && File.Exists(Path.Join(root, path)))
            Add(path);
        return base.At(path);
    }
}
