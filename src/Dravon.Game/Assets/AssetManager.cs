namespace Dravon;

/// <summary>Hands out the game's art by path, counts who uses it, and keeps the installed content up to date.</summary>
public sealed partial class AssetManager : MonoSingletonAuto<AssetManager>
{
    /// <summary>The folder of the content that is installed from bundles.</summary>
    public const string InstalledFolder = "Assets";

    /// <summary>Holds the resource holders. The boot opens it, and it stays open.</summary>
    public const string CommonBundle = "Common/CommonComponents";

    /// <summary>The folders of the content that come with the program, and work before anything is installed.</summary>
    public static readonly IReadOnlyList<string> OwnPackage = ["app", "fonts", "shaders"];

    readonly Dictionary<string, AssetRef> assetReferences = [];
    readonly Dictionary<string, AssetBundleRef> bundleReferences = [];
    readonly Dictionary<AssetRef, AssetLoadedDelegate> onLoadDelegates = [];
    AssetList? fileList;

    public delegate void AssetLoadedDelegate(AssetRef assetRef);

    public enum LoadPolicy
    {
        Mixed,
        FileOnly,
        WwwOnly,
    }

    public enum LogLevel
    {
        None,
        Regular,
        Verbose,
    }

    /// <summary>False on the developer's road, where the art is read straight from the content folder.</summary>
    public bool UseAssetBundles { get; set; }

    public LogLevel LoggingLevel { get; set; }

    public LoadPolicy CurrentLoadPolicy { get; private set; } = LoadPolicy.FileOnly;

    public int StreamingWWWBundleCount { get; internal set; }

    public bool ThrowOnNullBundle_FILE { get; set; }

    /// <summary>With bundles, null until the content is installed.</summary>
    public AssetList? FileList => fileList ??= UseAssetBundles
        ? null
        : ManifestOf(Packaged.List(InstalledFolder + "/").Select(AssetInfo.Unbundled));

    public AssetRef[] AssetRefArray => [.. assetReferences.Values];

    public AssetBundleRef[] BundleRefArray => [.. bundleReferences.Values];

    /// <summary>
    /// Each load is given back with one <c>UnloadAsset</c>. It ends inside the call unless a bundle is being opened
    /// in the background. A missing asset loads without an object.
    /// </summary>
    public static AssetRef LoadAsset(string asset, bool asyncLoad = true, AssetLoadedDelegate? del = null) =>
        Instance.LoadAssetI(asset, del, asyncLoad, forceAsyncOverride: false);

    public static AssetRef LoadAsset(string asset, AssetLoadedDelegate? del, bool asyncLoad = true) =>
        LoadAsset(asset, asyncLoad, del);

    /// <summary>Opens the bundles in the background.</summary>
    public static AssetRef LoadAssetForceAsync(string asset, bool asyncLoad = true) =>
        Instance.LoadAssetI(asset, null, asyncLoad, forceAsyncOverride: true);

    public static bool UnloadAsset(string asset) => ValidInstance && Instance.UnloadAssetI(asset);

    public static bool UnloadAsset(AssetRef? assetRef) => ValidInstance && Instance.UnloadAssetI(assetRef);

    public static IAssetBundleRef LoadBundle(string bundle, bool asyncLoad = true) =>
        Instance.LoadBundleI(bundle, asyncLoad);

    /// <summary>The reference that was made for exactly this text, loaded or not.</summary>
    public static AssetRef? FindAsset(string asset) => Instance.assetReferences.GetValueOrDefault(asset);

    public static bool AssetExists(string asset) => Instance.AssetInfoExists(asset);

    public static AssetRef? FindAssetByPartialPath(string text) =>
        Instance.assetReferences.FirstOrDefault(pair => pair.Key.Contains(text)).Value;

    public static AssetInfo[] FindAssetInfoByPartialPath(string text) =>
        [.. Instance.FileList?.AssetInfo.Where(info => info.SourcePath.Contains(text)) ?? []];

    public static int GetNumAssets() => Instance.FileList?.AssetInfo.Count ?? 0;

    public static AssetInfo GetAssetInfoAtIndex(int index) => Instance.FileList!.AssetInfo[index];

    public static bool CanLog(LogLevel level) => Instance.LoggingLevel >= level;

    /// <summary>Calls those who have been waiting for this load, each once.</summary>
    public static void OnAssetLoaded(AssetRef assetRef)
    {
        if (Instance.onLoadDelegates.Remove(assetRef, out var waiting))
            waiting(assetRef);
    }

    public AssetRef LoadAssetI(string asset, AssetLoadedDelegate? del, bool asyncLoad, bool forceAsyncOverride)
    {
        if (!assetReferences.TryGetValue(asset, out var assetRef))
            assetReferences[asset] = assetRef = new AssetRef();

        // The manifest may be another than at the last load.
        if (assetRef.IsIdle)
            assetRef.Init(FindAssetInfo(asset));

        RegisterOnLoadCallback(assetRef, del);
        assetRef.LoadAsset(asyncLoad, forceAsyncOverride);
        return assetRef;
    }

    public IAssetBundleRef LoadBundleI(string bundle, bool asyncLoad)
    {
        var bundleRef = GetAssetBundleRef(bundle);
        bundleRef.RequestBundle(asyncLoad, forceAsyncOverride: false);
        return bundleRef;
    }

    public bool UnloadAssetI(string asset) => UnloadAssetI(assetReferences.GetValueOrDefault(asset));

    public bool UnloadAssetI(AssetRef? assetRef) => assetRef != null && assetRef.UnloadAsset();

    public AssetBundleRef GetAssetBundleRef(string bundlePath)
    {
        if (!bundleReferences.TryGetValue(bundlePath, out var bundleRef))
        {
            bundleReferences[bundlePath] = bundleRef = new AssetBundleRef();
            bundleRef.Init(bundlePath);
        }

        return bundleRef;
    }

    /// <summary>Asks the manifest and its fallbacks, then the application's own package.</summary>
    public AssetInfo? FindAssetInfo(string? asset, bool showError = false) => FileList?.FindAsset(asset)
        ?? (!string.IsNullOrEmpty(asset) && Packaged.Exists(asset) ? AssetInfo.Unbundled(asset) : null);

    public bool AssetInfoExists(string asset) => FindAssetInfo(asset) != null;

    public AssetInfo? FindAssetInfoByBundle(string bundle) => FileList?.FindAssetInfoByBundle(bundle);

    public List<AssetInfo>? FindAllAssetInfoByBundle(string bundle) => FileList?.FindAllAssetInfoByBundle(bundle);

    /// <summary>Adds to those who hear when the reference's next load ends.</summary>
    public void RegisterOnLoadCallback(AssetRef assetRef, AssetLoadedDelegate? del)
    {
        if (del != null)
            onLoadDelegates[assetRef] = onLoadDelegates.GetValueOrDefault(assetRef) + del;
    }

    public void ReleaseOnLoadCallback(AssetRef assetRef) => onLoadDelegates.Remove(assetRef);

    public void SetLoadPolicy(string? policy) => CurrentLoadPolicy = policy switch
    {
        "mixed" => LoadPolicy.Mixed,
        "fileOnly" => LoadPolicy.FileOnly,
        "wwwOnly" => LoadPolicy.WwwOnly,
        _ => CurrentLoadPolicy,
    };

    public void RegisterAssetFallbacks(IReadOnlyList<string?>? fallbacks) => FileList?.BuildAssetFallbacks(fallbacks);

    /// <summary>Marks where a stage of loading begins. The log shows it at the level Verbose.</summary>
    public void BeginMemorySample(string key) => LogMemory("before", key);

    public void EndMemorySample(string key) => LogMemory("after", key);

    // The program chooses the road by what it mounts: the whole content folder, or only its own package.
    protected override void OnCreate() => UseAssetBundles = Packaged.List(InstalledFolder + "/").Count == 0;

    /// <summary>
    /// The installed files are others now. Whoever holds an asset or a bundle holds the new one from here on; copies of
    /// the old ones live on as they are.
    /// </summary>
    void RenewReferences()
    {
        // All first: a bundle goes on with its old file until the last of its assets has let go.
        var held = assetReferences.Where(pair => pair.Value.Loaded).ToList();
        held.ForEach(static pair => pair.Value.ReleaseAsset());
        foreach (var (path, bundle) in bundleReferences)
        {
            if (bundle.RefCount == 0)
                bundleReferences.Remove(path);
            else
                bundle.Renew();
        }

        // The new manifest has no fallbacks yet: what stood in for a missing asset is found by its own path.
        held.ForEach(pair => pair.Value.Renew(FindAssetInfo(pair.Key) ?? FindAssetInfo(pair.Value.AssetPath)));
        if (GameAssetManager.ValidInstance)
            GameAssetManager.Instance.RenewHolders();
    }

    static AssetList ManifestOf(IEnumerable<AssetInfo> entries)
    {
        var manifest = new AssetList { AssetInfo = [.. entries] };
        manifest.BuildAssetMaps();
        return manifest;
    }

    static void LogMemory(string when, string key)
    {
        if (CanLog(LogLevel.Verbose))
            Log.Info($"Memory {when} {key}: {GC.GetTotalMemory(forceFullCollection: false) >> 20} MB");
    }
}
