using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Serialization;

namespace QOR;

/// <summary>One asset of the manifest: which bundle holds it, and which others it needs.</summary>
public sealed class AssetInfo : IJsonOnDeserialized
{
    public AssetInfo()
    {
    }

    public AssetInfo(
        string bundle, string srcPath, string dstPath, string pkgRoot, string strguid,
        IEnumerable<string> dependencies, bool deployed)
    {
        (BundlePath, SourcePath, DestinationPath, PackageRoot) = (bundle, srcPath, dstPath, pkgRoot);
        (Guid, DependencyBundles, DeployedAsset) = (strguid, [.. dependencies], deployed);
    }

    /// <summary>From the package's folder. Empty for a file that lies in no bundle.</summary>
    [JsonPropertyName("bundlePath")]
    public string BundlePath { get; set => field = value ?? ""; } = "";

    [JsonPropertyName("packageRoot")]
    public string PackageRoot { get; set => field = value ?? ""; } = "";

    /// <summary>What callers load it by.</summary>
    [JsonPropertyName("sourcePath")]
    public string SourcePath { get; set => field = value ?? ""; } = "";

    /// <summary>Its name inside the bundle.</summary>
    [JsonPropertyName("destinationPath")]
    public string DestinationPath { get; set => field = value ?? ""; } = "";

    [JsonPropertyName("guid")]
    public string Guid { get; set => field = value ?? ""; } = "";

    [JsonPropertyName("dependencyBundles")]
    public List<string> DependencyBundles { get; set => field = value ?? []; } = [];

    /// <summary>The bundle lies in the data folder, not in the application's own package.</summary>
    [JsonPropertyName("deployedAsset")]
    public bool DeployedAsset { get; set; }

    [JsonIgnore]
    public string NormalisedBundlePath => $"{PackageRoot}/{BundlePath}";

    [JsonIgnore]
    public string BundleFolder => BundlePath[..LastSlash];

    /// <summary>Begins with its slash.</summary>
    [JsonIgnore]
    public string BundleName => BundlePath[LastSlash..];

    [JsonIgnore]
    public bool IsScene => SourcePath.EndsWith(".scene", StringComparison.OrdinalIgnoreCase);

    int LastSlash => Math.Max(BundlePath.LastIndexOf('/'), 0);

    /// <summary>An asset's GUID follows from its path, so it is the same in a folder and in every build.</summary>
    public static string GuidOf(string sourcePath) =>
        Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(sourcePath.ToLowerInvariant())), 0, 16);

    /// <summary>The entry of a file that is read straight from the application's own package.</summary>
    public static AssetInfo Unbundled(string path) => new("", path, path, "", GuidOf(path), [], deployed: false);

    public void OnAfterDeserialize()
    {
        DependencyBundles.RemoveAll(string.IsNullOrEmpty);
        BundlePath = GlobalStringCache.String(BundlePath, typeof(AssetInfo), nameof(BundlePath));
        PackageRoot = GlobalStringCache.String(PackageRoot, typeof(AssetInfo), nameof(PackageRoot));
        SourcePath = GlobalStringCache.String(SourcePath, typeof(AssetInfo), nameof(SourcePath));
        DestinationPath = GlobalStringCache.String(DestinationPath, typeof(AssetInfo), nameof(DestinationPath));
        GlobalStringCache.Strings(DependencyBundles, typeof(AssetInfo), nameof(DependencyBundles));
    }

    void IJsonOnDeserialized.OnDeserialized() => OnAfterDeserialize();
}
