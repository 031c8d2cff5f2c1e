namespace Dravon.ContentTool;

/// <summary>Packs the art into bundles, one for each folder and each scene, and describes them in a manifest.</summary>
public static class PackageBuilder
{
    /// <summary>Counts into every version. Raise it when the same content is to give other files.</summary>
    public const byte Format = 2;

    /// <returns>All that an installation holds, by paths from its content root.</returns>
    public static SortedDictionary<string, byte[]> Build(
        SortedDictionary<string, byte[]> files, string version, DateTime builtAt)
    {
        var references = new ContentReferences(files);
        var packageRoot = $"{AssetManager.PackagePlatformSuffix()}/{ContentPackage.BaseID}";
        var package = new ContentPackage
        {
            PackageID = ContentPackage.BaseID,
            DeployPlatforms = [AssetManager.RuntimePlatformToBuiltPlatform(AssetManager.ContentPlatform)],
            BuildTime = $"{builtAt.ToBinary()}",
            BuildVersion = version,
            AssetList = { DataVersion = Format, AssetInfo = [.. files.Keys.Select(Describe)] },
        };

        var tree = new SortedDictionary<string, byte[]>(StringComparer.Ordinal);
        foreach (var bundle in files.GroupBy(file => BundleOf(file.Key), file => (file.Key, file.Value)))
        {
            var packed = BundleFile.Pack([.. bundle]);
            tree[$"{package.PackageID}/{bundle.Key}"] = packed;
            package.Bundles[bundle.Key] = BundleFile.IdentityOf(packed);
        }

        var stamp = new AssetManager.PatchDataVersion { InstalledVersion = version };
        tree[$"{package.PackageID}/{ContentPackage.FileName}"] = Json.WriteUtf8(package);
        tree[AssetManager.PatchVersionFile] = Json.WriteUtf8(stamp);
        return tree;

        AssetInfo Describe(string path)
        {
            var needed = references.AllOf(path).Select(BundleOf).Except([BundleOf(path)]);
            return new(BundleOf(path), path, path, packageRoot, AssetInfo.GuidOf(path), needed, deployed: true);
        }
    }

    static string BundleOf(string path)
    {
        if (path.EndsWith(".scene", StringComparison.OrdinalIgnoreCase))
            return "Scenes/" + Flat(Path.ChangeExtension(path, null));
        return FolderOf(path) == FolderOf(GameAssetManager.GameResourcesPath)
            ? AssetManager.CommonBundle
            : "Folders/" + Flat(FolderOf(path));

        static string FolderOf(string file) => file[..file.LastIndexOf('/')];

        // In small letters, since some disks would take two names that differ only in case for one file.
        static string Flat(string name) => name.Replace('/', '.').ToLowerInvariant() + ".bundle";
    }
}
