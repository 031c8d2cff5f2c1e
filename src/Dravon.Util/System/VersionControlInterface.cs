namespace QOR;

/// <summary>Where authoring tools hand new assets to version control. The game itself never adds any.</summary>
public static class VersionControlInterface
{
    public static Func<string, bool>? VcAddAssetDelegate { get; set; }

    public static bool AddAsset(string assetPath) => VcAddAssetDelegate?.Invoke(assetPath) ?? false;

    /// <summary>A loaded asset does not know its file, so there is nothing to add.</summary>
    public static bool AddAsset(object asset) => false;
}
