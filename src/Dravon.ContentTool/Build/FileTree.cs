namespace Dravon.ContentTool;

/// <summary>A folder held in memory: bytes by paths with slashes, in the same order on every machine.</summary>
public static class FileTree
{
    /// <param name="part">The folder in the root that is read. Paths begin with it.</param>
    public static SortedDictionary<string, byte[]> Read(string root, string part = "")
    {
        var tree = new SortedDictionary<string, byte[]>(StringComparer.Ordinal);
        foreach (var file in Directory.EnumerateFiles(Path.Combine(root, part), "*", SearchOption.AllDirectories))
            tree[AssetManager.FixPath(Path.GetRelativePath(root, file))] = File.ReadAllBytes(file);
        return tree;
    }

    public static void Write(IEnumerable<KeyValuePair<string, byte[]>> tree, string root)
    {
        foreach (var (path, bytes) in tree)
        {
            var file = Path.Combine(root, path);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.WriteAllBytes(file, bytes);
        }
    }
}
