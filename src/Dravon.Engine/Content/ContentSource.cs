namespace Dravon.Engine;

/// <summary>
/// Somewhere that holds files of content: a folder or a bundle. Paths have slashes; their case does not count.
/// </summary>
abstract class ContentSource
{
    readonly Dictionary<string, List<string>> byPath = new(StringComparer.OrdinalIgnoreCase);
    readonly Dictionary<string, List<string>> byName = new(StringComparer.OrdinalIgnoreCase);
    readonly List<string> paths = [];

    public IReadOnlyList<string> Paths => paths;

    /// <exception cref="IOException">The file cannot be read.</exception>
    public abstract byte[] Read(string path);

    /// <summary>The same for another thread, whatever is opened and closed meanwhile.</summary>
    public virtual byte[] ReadApart(string path) => Read(path);

    /// <summary>Differs from its last reading if the file has changed since.</summary>
    public virtual long Stamp(string path) => 0;

    /// <summary>The files of this path, which may lack its extension.</summary>
    public virtual IReadOnlyList<string> At(string path) => byPath.GetValueOrDefault(path) ?? [];

    /// <summary>The files of this name in any folder, with any extension.</summary>
    public IReadOnlyList<string> Named(string name) => byName.GetValueOrDefault(name) ?? [];

    protected void Add(string path)
    {
        paths.Add(path);
        Index(byPath, path);
        if (Path.HasExtension(path))
            Index(byPath, Path.ChangeExtension(path, null));
        Index(byName, Path.GetFileNameWithoutExtension(path));

        void Index(Dictionary<string, List<string>> index, string key)
        {
            if (!index.TryGetValue(key, out var list))
                index[key] = list = [];
            list.Add(path);
        }
    }
}
