using CardGFXType = Dravon.CardDefinitionManager.CardGFXType;

namespace Dravon;

/// <summary>The fixed pool of slots through which the menus load the pictures and models of cards.</summary>
public sealed class CardMaterialManager : MonoSingletonAuto<CardMaterialManager>
{
    public const int MaxSmallCardAssets = 150;
    public const int MaxLargeCardAssets = 4;
    public const int MaxMapIconAssets = 64;
    public const int MaxBuildingBannerAssets = 4;
    public const int MaxBuildingThumbnailAssets = 64;
    public const int MaxMapModelAssets = 64;
    public const int MaxCharHeadAssets = 35;
    public const int MaxSpinForCashUI = 10;

    const int SmallCardStart = 0;
    const int LargeCardStart = SmallCardStart + MaxSmallCardAssets;
    const int MapIconStart = LargeCardStart + MaxLargeCardAssets;
    const int BuildingBannerStart = MapIconStart + MaxMapIconAssets;
    const int BuildingThumbnailStart = BuildingBannerStart + MaxBuildingBannerAssets;
    const int MapModelStart = BuildingThumbnailStart + MaxBuildingThumbnailAssets;
    const int CharHeadStart = MapModelStart + MaxMapModelAssets;
    const int SpinForCashUIStart = CharHeadStart + MaxCharHeadAssets;
    const int MaxMaterials = SpinForCashUIStart + MaxSpinForCashUI;

    readonly CardAsset[] cardAssets = new CardAsset[MaxMaterials];
    readonly List<CardLoadingAsset> cardLoadingAssets = [];

    /// <summary>The stamp for the next slot that is released. Slots with the oldest stamp are reused first.</summary>
    int releaseCount = 1;

    public int PreLoadCount { get; private set; }

    /// <summary>
    /// The callback may come inside the call. It must take the asset with <see cref="AddAsset"/>, or let it go with
    /// <see cref="ClearLoadingFlag"/>.
    /// </summary>
    /// <returns>False if all slots of that kind are in use; the callback then never comes.</returns>
    public bool LoadAsset(string path, AssetManager.AssetLoadedDelegate callback, CardGFXType type)
    {
        if (!ClaimSlot(path, type))
            return false;

        var known = AssetManager.FindAssetByPartialPath(path);
        if (known != null && known.Asset != null)
            callback(known);
        else if (AddAssetLoading(path, callback))
            AssetManager.LoadAsset(path, asyncLoad: true, assetRef => AssetLoaded(path, assetRef));

        return true;
    }

    public bool PreLoadAsset(string path, CardGFXType type)
    {
        if (!ClaimSlot(path, type))
            return false;

        if (AddAssetPreLoading(path))
            AssetManager.LoadAsset(path, asyncLoad: true, assetRef => AssetPreLoaded(path, assetRef));

        return true;
    }

    /// <returns>False if the pool was emptied while the asset loaded: the caller does not hold it.</returns>
    public bool AddAsset(string path)
    {
        if (FindSlot(path) is not { } slot)
        {
            UnLoadAsset(path);
            return false;
        }

        slot.RefCount++;
        slot.Loading = false;
        return true;
    }

    public void RemoveAsset(string path)
    {
        if (FindSlot(path) is not { } slot)
            return;

        slot.Loading = false;
        slot.RefCount = Math.Max(0, slot.RefCount - 1);
        if (slot.RefCount == 0)
            Empty(slot, stamp: releaseCount++);
    }

    public void ClearLoadingFlag(string path) => FindSlot(path)?.Loading = false;

    public void UnLoadAsset(string path) => AssetManager.UnloadAsset(path);

    public bool AreAssetsLoading() => cardLoadingAssets.Count > 0;

    public void UnloadAllAssets()
    {
        foreach (var slot in cardAssets)
            Empty(slot, stamp: 0);
    }

    public void Reset()
    {
        UnloadAllAssets();
        cardLoadingAssets.Clear();
        PreLoadCount = 0;
        releaseCount = 1;
    }

    /// <returns>The slot's index, or -1.</returns>
    public int FindFreeAssetSlot(CardGFXType type)
    {
        var (start, size) = RangeOf(type);
        var oldest = -1;
        for (var i = start; i < start + size; i++)
        {
            if (cardAssets[i] is { RefCount: <= 0, Loading: false } slot
                && (oldest < 0 || slot.ReleaseCount < cardAssets[oldest].ReleaseCount))
                oldest = i;
        }

        return oldest;
    }

    protected override void OnCreate()
    {
        for (var i = 0; i < cardAssets.Length; i++)
            cardAssets[i] = new CardAsset();
    }

    static (int Start, int Size) RangeOf(CardGFXType type) => type switch
    {
        CardGFXType.Small or CardGFXType.HUD => (SmallCardStart, MaxSmallCardAssets),
        CardGFXType.Large => (LargeCardStart, MaxLargeCardAssets),
        CardGFXType.MapIcon => (MapIconStart, MaxMapIconAssets),
        CardGFXType.BuildingBanner => (BuildingBannerStart, MaxBuildingBannerAssets),
        CardGFXType.BuildingThumbnail => (BuildingThumbnailStart, MaxBuildingThumbnailAssets),
        CardGFXType.MapModel => (MapModelStart, MaxMapModelAssets),
        CardGFXType.CharHead => (CharHeadStart, MaxCharHeadAssets),
        CardGFXType.SpinForCashUI => (SpinForCashUIStart, MaxSpinForCashUI),
        _ => (0, 0),
    };

    static bool SamePath(string a, string b) => a.Equals(b, StringComparison.OrdinalIgnoreCase);

    CardAsset? FindSlot(string path) => Array.Find(cardAssets, slot => SamePath(slot.AssetPath, path));

    CardLoadingAsset? FindPending(string path) => cardLoadingAssets.Find(load => SamePath(load.AssetPath, path));

    bool ClaimSlot(string path, CardGFXType type)
    {
        if (FindSlot(path) != null)
            return true;

        var index = FindFreeAssetSlot(type);
        if (index < 0)
            return false;

        var slot = cardAssets[index];
        Empty(slot, slot.ReleaseCount);
        (slot.AssetPath, slot.Loading) = (path, true);
        return true;
    }

    void Empty(CardAsset slot, int stamp)
    {
        if (slot.AssetPath.Length > 0)
            UnLoadAsset(slot.AssetPath);

        (slot.AssetPath, slot.RefCount, slot.Loading, slot.ReleaseCount) = ("", 0, false, stamp);
    }

    /// <returns>Whether this is the first request, which has to start the load.</returns>
    bool AddAssetLoading(string path, AssetManager.AssetLoadedDelegate callback)
    {
        if (FindPending(path) is { } pending)
        {
            pending.AssetLoadedDelegates.Add(callback);
            return false;
        }

        cardLoadingAssets.Add(new(path, [callback]));
        return true;
    }

    bool AddAssetPreLoading(string path)
    {
        if (FindPending(path) != null)
            return false;

        cardLoadingAssets.Add(new(path, []));
        PreLoadCount++;
        return true;
    }

    // By the requested path: the reference of a missing asset has none.
    void AssetLoaded(string path, AssetRef assetRef)
    {
        if (FindPending(path) is not { } load)
            return;

        // First, so that a callback that asks for the same path again does not join a load that is over.
        cardLoadingAssets.Remove(load);
        foreach (var callback in load.AssetLoadedDelegates)
            callback(assetRef);
    }

    void AssetPreLoaded(string path, AssetRef assetRef)
    {
        if (FindPending(path) == null)
            return;

        PreLoadCount--;
        ClearLoadingFlag(path);
        AssetLoaded(path, assetRef);
    }

    sealed record CardLoadingAsset(string AssetPath, List<AssetManager.AssetLoadedDelegate> AssetLoadedDelegates);
}
