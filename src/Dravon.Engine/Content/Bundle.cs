namespace Dravon.Engine;

/// <summary>An open file of packed content. What is loaded through it lives until it is closed.</summary>
public sealed class Bundle
{
    readonly BundleSource source;
    readonly string file;
    bool closed;

    internal Bundle(BundleSource source, string file, IEnumerable<string> paths)
    {
        (this.source, this.file) = (source, file);
        SceneNames = [.. paths.Where(path => path.EndsWith(".scene", StringComparison.OrdinalIgnoreCase))];
    }

    /// <summary>The paths of its scenes, which <see cref="Scene"/> loads by name.</summary>
    public IReadOnlyList<string> SceneNames { get; }

    /// <param name="name">The path that the file was packed under; the extension may be left out.</param>
    public T? Load<T>(string name) where T : EngineObject
    {
        foreach (var path in closed ? [] : source.At(name))
        {
            if (source.IsIn(path, file) && Packaged.Lend(source, path, typeof(T)) is T asset)
                return asset;
        }

        return null;
    }

    /// <param name="withObjects">
    /// Also destroys what was loaded through it, but for what an open bundle, a scene or a direct load still needs.
    /// </param>
    public void Close(bool withObjects)
    {
        if (!closed)
            Packaged.Close(source, file, withObjects);
        closed = true;
    }
}
