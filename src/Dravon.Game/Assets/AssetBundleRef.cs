using System.Text.Json;

namespace Dravon;

/// <summary>One bundle file: opened at the first request, closed with its objects after the last.</summary>
public sealed class AssetBundleRef : IAssetBundleRef
{
    const bool CompressedDataOnly = false, CompressedDataAndLoadedAssets = true;

    string bundlePackageRoot = "";
    bool deployed;
    AssetList? assetList;

    public int RefCount { get; private set; }

    public string BundleName { get; private set; } = "";

    public bool Loading { get; private set; }

    public bool Loaded { get; private set; }

    /// <summary>Null while it is closed, and if it could not be opened.</summary>
    public Bundle? Bundle { get; private set; }

    /// <summary>What went wrong when it was last fetched by its URL.</summary>
    public string Error { get; private set; } = "";

    public AssetList? FileList => assetList ??= ReadFileList();

    static AssetManager Manager => AssetManager.Instance;

    public void Init(string name)
    {
        var info = Manager.FindAssetInfoByBundle(name);
        if (info == null)
            Log.Error($"Failed to find ANY assetInfo for bundle : {name}: Build scripts out of date? Got latest?");

        BundleName = info?.BundlePath ?? name;
        deployed = info?.DeployedAsset ?? false;
        bundlePackageRoot = info?.PackageRoot ?? "";
    }

    public string BundleFullPath(bool isDeployed) =>
        AssetManager.BundleFilePath(isDeployed, bundlePackageRoot, BundleName);

    /// <param name="asyncLoad">Has no say: opening a file takes no time that a player would notice.</param>
    /// <param name="forceAsyncOverride">Opens it in the background all the same.</param>
    public void RequestBundle(bool asyncLoad, bool forceAsyncOverride)
    {
        RefCount++;
        if (!Loaded && !Loading)
            Open(forceAsyncOverride);
    }

    /// <summary>Gives one request back.</summary>
    /// <returns>Whether the bundle was open.</returns>
    public bool Unload()
    {
        var wasLoaded = Loaded;
        if (RefCount > 0 && --RefCount == 0)
            ReleaseBundleI();
        return wasLoaded;
    }

    public bool UserUnload() => Unload();

    public void ReleaseBundleI() => Close(CompressedDataAndLoadedAssets);

    /// <summary>Closes the file but keeps the objects and the count. The next request opens it again.</summary>
    public void UnloadCompressedData() => Close(CompressedDataOnly);

    /// <summary>Follows the manifest to where the bundle lies now. One that is open goes on with the new file.</summary>
    internal void Renew()
    {
        var wasLoaded = Loaded;
        Close(CompressedDataOnly);
        assetList = null;
        Init(BundleName);
        if (wasLoaded)
            Open(forceAsyncOverride: false);
    }

    static void THROW_NULL_BUNDLE_FILE(int nh) =>
        throw new NullReferenceException($"ASSET BUNDLE IS NULL (FILE) - {nh}");

    void Open(bool forceAsyncOverride)
    {
        Loading = true;
        var byUrl = Manager.CurrentLoadPolicy == AssetManager.LoadPolicy.WwwOnly;
        Manager.Run(byUrl ? BundleLoaderWWW() : BundleLoaderFile(forceAsyncOverride));
    }

    Steps BundleLoaderFile(bool forceAsyncOverride)
    {
        var path = BundleFullPath(deployed);
        var opening = forceAsyncOverride ? Packaged.OpenAsync(path) : null;
        if (opening != null)
            yield return opening;

        var bundle = opening != null ? opening.Bundle : Packaged.Open(path);
        Finish(bundle);
        if (bundle != null)
            yield break;

        if (Manager.ThrowOnNullBundle_FILE)
            THROW_NULL_BUNDLE_FILE(0);
        Log.Error("ASSETBUNDLE IS NULL " + path);
    }

    Steps BundleLoaderWWW()
    {
        while (Manager.StreamingWWWBundleCount > 0)
            yield return Wait.EndOfFrame;

        Manager.StreamingWWWBundleCount++;
        using var www = WebCall.Get($"{AssetManager.PackageBundleURLRoot(deployed)}/{bundlePackageRoot}/{BundleName}");
        yield return www;

        Manager.StreamingWWWBundleCount--;
        Error = www.Error ?? "";
        if (Error.Length > 0)
            Log.Error(Error);

        // The URL always names a file of this machine, and an open bundle reads from its file.
        Finish(Error.Length > 0 ? null : Packaged.Open(BundleFullPath(deployed)));
    }

    void Finish(Bundle? bundle)
    {
        (Bundle, Loading, Loaded) = (bundle, false, true);
        if (RefCount == 0)
            ReleaseBundleI();
    }

    void Close(bool withObjects)
    {
        Bundle?.Close(withObjects);
        (Bundle, Loaded) = (null, false);
    }

    AssetList? ReadFileList()
    {
        try
        {
            var file = Bundle?.Load<TextFile>("localfilelist");
            return file == null ? null : AssetList.DeSerialize(file.Text);
        }
        catch (JsonException e)
        {
            Log.Error($"The file list of {BundleName} cannot be read: {e.Message}");
            return null;
        }
    }
}
