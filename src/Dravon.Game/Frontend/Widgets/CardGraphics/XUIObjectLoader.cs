namespace Dravon;

/// <summary>Holds one card picture or model at a time for a widget.</summary>
public class XUIObjectLoader
{
    string path = "";

    /// <summary>What the running load is for. A clean-up empties only <see cref="path"/>.</summary>
    string requestedPath = "";
    bool isLoading;
    bool isLoaded;
    Action<AssetRef>? onLoadDelegate;

    /// <summary>The last request that came while a load was running.</summary>
    (string Path, Action<AssetRef>? OnLoad)? wanted;

    static bool ReleasesAssets => DeviceSettings.UseSmallMemoryModel
        ? MetaConstsManager.MetaConsts.DumpCardIcons_512
        : MetaConstsManager.MetaConsts.DumpCardIcons_1Gb;

    public bool GetIsLoaded() => isLoaded;

    public bool GetIsLoading() => isLoading;

    /// <summary>If the pool is full, the loader stays idle and may be asked again.</summary>
    /// <param name="onLoad">Runs only on success, possibly inside the call.</param>
    public void LoadFromPath(string assetPath, Action<AssetRef>? onLoad)
    {
        if (isLoading)
            wanted = assetPath == path ? null : (assetPath, onLoad);

        if (isLoading || assetPath == path)
            return;

        CleanUp();
        if (assetPath.Length == 0)
            return;

        (path, requestedPath, isLoading, onLoadDelegate) = (assetPath, assetPath, true, onLoad);
        if (!CardMaterialManager.Instance.LoadAsset(assetPath, OnAssetlLoaded, CardDefinitionManager.CardGFXType.Small))
            (path, isLoading) = ("", false);
    }

    public virtual void CleanUp()
    {
        // A load that failed or still runs has no reference to give back: it would take another widget's.
        if (isLoaded && ReleasesAssets && CardMaterialManager.ValidInstance)
            CardMaterialManager.Instance.RemoveAsset(path);

        (path, isLoaded, wanted) = ("", false, null);
    }

    void OnAssetlLoaded(AssetRef assetRef)
    {
        var cache = CardMaterialManager.Instance;
        isLoading = false;
        if (assetRef.Asset == null)
            cache.UnLoadAsset(requestedPath);

        if (assetRef.Asset == null || path.Length == 0 || wanted != null)
        {
            cache.ClearLoadingFlag(requestedPath);
            if (wanted is var (nextPath, nextOnLoad))
                LoadFromPath(nextPath, nextOnLoad);

            return;
        }

        isLoaded = cache.AddAsset(path);
        if (isLoaded)
            onLoadDelegate?.Invoke(assetRef);
    }
}
