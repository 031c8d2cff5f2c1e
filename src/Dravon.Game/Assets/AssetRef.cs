namespace Dravon;

/// <summary>One asset and the count of its loads. A routine can wait for it.</summary>
public sealed class AssetRef : QORYieldInstruction
{
    readonly List<AssetBundleRef> dependencyBundles = [];
    AssetBundleRef? assetBundle;
    AssetInfo? assetInfo;
    bool loading;

    /// <summary>The last load has ended, with or without an object.</summary>
    public bool Loaded { get; private set; }

    /// <summary>Null for a missing asset, and for a scene, which is loaded by its name afterwards.</summary>
    public EngineObject? Asset { get; private set; }

    public int AssetRefCount { get; private set; }

    public bool MissingAsset => assetInfo == null;

    public string Guid => assetInfo?.Guid ?? "";

    public string AssetPath => assetInfo?.SourcePath ?? "";

    public string AssetName => assetInfo?.DestinationPath ?? "";

    public string BundleName => assetInfo?.BundlePath ?? "";

    public IReadOnlyList<string> DependencyBundleNames => assetInfo?.DependencyBundles ?? [];

    /// <summary>It holds no bundle and is asking for none.</summary>
    internal bool IsIdle => !Loaded && !loading;

    public T? GetAsset<T>() where T : EngineObject => Asset as T;

    public void Init(AssetInfo? info)
    {
        (assetInfo, assetBundle) = (info, null);
        dependencyBundles.Clear();
        if (info is not { BundlePath.Length: > 0 })
            return;

        assetBundle = AssetManager.Instance.GetAssetBundleRef(info.BundlePath);
        foreach (var name in info.DependencyBundles)
            dependencyBundles.AddUnique(AssetManager.Instance.GetAssetBundleRef(name));
    }

    public void LoadAsset(bool asyncLoad = true, bool forceAsyncOverride = false)
    {
        SetWaiting();
        AssetRefCount++;
        LoadAssetFromBundle(asyncLoad, forceAsyncOverride);
    }

    /// <returns>False if there was no load to give back.</returns>
    public bool UnloadAsset()
    {
        if (AssetRefCount < 1)
            return false;

        if (--AssetRefCount == 0)
            ReleaseAsset();
        return true;
    }

    /// <summary>Lets go of the object and the bundles; the count stays. A running load does so at its end.</summary>
    public void ReleaseAsset()
    {
        if (!Loaded)
            return;

        (Asset, Loaded) = (null, false);
        ReleaseBundle();
    }

    /// <summary>Takes up a released asset again, for those whose loads it still counts.</summary>
    internal void Renew(AssetInfo? info)
    {
        Init(info);
        SetWaiting();
        LoadAssetFromBundle(asyncLoad: true, forceAsyncOverride: false);
    }

    /// <summary>Closes the bundles' files. What was read from them stays.</summary>
    public bool UnloadCompressedData()
    {
        foreach (var dependency in dependencyBundles)
            dependency.UnloadCompressedData();
        assetBundle?.UnloadCompressedData();
        return true;
    }

    void LoadAssetFromBundle(bool asyncLoad, bool forceAsyncOverride)
    {
        if (Loaded)
            OnLoaded();
        else if (!loading)
            AssetManager.Instance.Run(Loader(asyncLoad, forceAsyncOverride));
    }

    Steps Loader(bool asyncLoad, bool forceAsyncOverride)
    {
        loading = true;
        AssetBundleRef[] bundles = assetBundle == null ? [] : [.. dependencyBundles, assetBundle];
        foreach (var bundle in bundles)
        {
            bundle.RequestBundle(asyncLoad, forceAsyncOverride);
            while (bundle.Loading)
                yield return Wait.EndOfFrame;
        }

        if (assetInfo is { IsScene: false })
        {
            Asset = assetBundle == null
                ? Packaged.Load<EngineObject>(assetInfo.SourcePath)
                : assetBundle.Bundle?.Load<EngineObject>(assetInfo.DestinationPath);
        }

        loading = false;
        OnLoaded();
        if (AssetRefCount == 0)
            ReleaseAsset();
    }

    void OnLoaded()
    {
        Loaded = true;
        ClearWaiting(); // first, because a callback may begin the next load
        AssetManager.OnAssetLoaded(this);
    }

    void ReleaseBundle()
    {
        assetBundle?.Unload();
        foreach (var dependency in dependencyBundles)
            dependency.Unload();
    }
}
