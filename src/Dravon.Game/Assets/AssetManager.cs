namespace Dravon;

/// <summary>Hands out the game's art by path, and counts who uses it.</summary>
public sealed partial class AssetManager : MonoSingletonAuto<AssetManager>
{
    public delegate void AssetLoadedDelegate(AssetRef assetRef);

    readonly Dictionary<string, AssetRef> assetReferences = [];

    /// <summary>Each load is given back with one <c>UnloadAsset</c>. A missing asset loads without an object.</summary>
    public static AssetRef LoadAsset(string asset, bool asyncLoad = true, AssetLoadedDelegate? del = null)
    {
        var assetRef = FindAsset(asset)
            ?? (Instance.assetReferences[asset] = new AssetRef(Instance.FindAssetInfo(asset)));
        assetRef.LoadAsset();
        del?.Invoke(assetRef);
        return assetRef;
    }

    public static bool UnloadAsset(string asset) => ValidInstance && FindAsset(asset)?.UnloadAsset() == true;

    public static bool UnloadAsset(AssetRef assetRef) => ValidInstance && assetRef.UnloadAsset();

    /// <summary>The reference that was made for exactly this text, loaded or not.</summary>
    public static AssetRef? FindAsset(string asset) => Instance.assetReferences.GetValueOrDefault(asset);

    public static bool AssetExists(string asset) => Instance.FindAssetInfo(asset) != null;

    public AssetInfo? FindAssetInfo(string asset, bool showError = false) =>
        Packaged.Exists(asset) ? new AssetInfo { SourcePath = asset } : null;
}
