namespace Dravon.Engine;

/// <summary>Content that lies in bundle files. A bundle that nobody has opened is read all the same.</summary>
sealed class BundleSource : ContentSource
{
    readonly Dictionary<string, string> fileOf = [];
    readonly Dictionary<string, BundleFile> open = [];

    public BundleSource(IEnumerable<(string Path, string File)> contents)
    {
        foreach (var (path, file) in contents)
            fileOf[path] = file;

        // In the order of a folder, so that a bare name means the same file in both.
        foreach (var path in fileOf.Keys.Order(StringComparer.Ordinal))
            Add(path);
    }

    public bool Covers(string file) => fileOf.ContainsValue(file);

    public bool IsIn(string path, string file) => fileOf[path] == file;

    public bool IsOpen(string path) => open.ContainsKey(fileOf[path]);

    /// <returns>False if that file is open already.</returns>
    public bool Open(string file, BundleFile stored) => open.TryAdd(file, stored);

    public void Close(string file)
    {
        if (open.Remove(file, out var stored))
            stored.Dispose();
    }

    public void CloseAll()
    {
        foreach (var stored in open.Values)
            stored.Dispose();
        open.Clear();
    }

    public override byte[] Read(string path) =>
        open.TryGetValue(fileOf[path], out var stored) ? stored.Read(path) : ReadApart(path);

    public override byte[] ReadApart(string path)
    {
        using var brief = new BundleFile(fileOf[path]);
        return brief.Read(path);
    }
}
