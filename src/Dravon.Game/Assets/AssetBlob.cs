namespace Dravon;

/// <summary>A group of assets that is loaded and given back as one.</summary>
public sealed class AssetBlob
{
    readonly Dictionary<string, AssetRef> assetRefs = []; // by the names as they were added; one load of each is held
    readonly List<string> assetNames = [];
    LoadedDelegate? onLoadedCallback;
    bool announced;

    public AssetBlob()
    {
    }

    public AssetBlob(IEnumerable<string?> names) => AddAssets(names);

    public delegate void LoadedDelegate(AssetBlob blob);

    public int NumAssets => assetNames.Count;

    /// <summary>Every asset has arrived, with or without an object. True of an empty blob.</summary>
    public bool Loaded
    {
        get
        {
            foreach (var assetRef in assetRefs.Values)
            {
                if (!assetRef.Loaded)
                    return false;
            }

            return assetRefs.Count == assetNames.Count;
        }
    }

    /// <summary>Those that have arrived.</summary>
    public AssetRef[] AssetRefArray => [.. assetRefs.Values.Where(assetRef => assetRef.Loaded)];

    /// <summary>Called when the last asset arrives, which may be inside <see cref="Load"/>.</summary>
    public LoadedDelegate? OnLoadedCallback
    {
        set => onLoadedCallback = value;
    }

    /// <summary>Tells a shared callback which request this blob belongs to.</summary>
    public object? UserParameter { get; set; }

    /// <returns>False for an empty name and for one that is there already.</returns>
    public bool AddAsset(string? name)
    {
        if (string.IsNullOrEmpty(name) || Contains(name))
            return false;

        assetNames.Add(name);
        announced = false;
        return true;
    }

    public void AddAssets(IEnumerable<string?> names)
    {
        foreach (var name in names)
            AddAsset(name);
    }

    public bool Contains(string otherName) => assetNames.Contains(otherName);

    /// <summary>Whether both have the same names, in whatever order.</summary>
    public bool Compare(AssetBlob? otherBlob) =>
        otherBlob != null && otherBlob.NumAssets == NumAssets && assetNames.TrueForAll(otherBlob.Contains);

    public void Load(bool asyncLoad = true)
    {
        for (var i = 0; i < assetNames.Count; i++)
            Request(assetNames[i], asyncLoad);
    }

    /// <summary>Loads one asset after the other, and ends when the blob is loaded.</summary>
    public Steps LoadAndYield(bool asyncLoad = true)
    {
        for (var i = 0; i < assetNames.Count; i++)
        {
            var assetRef = Request(assetNames[i], asyncLoad);
            while (assetRef.KeepWaiting)
                yield return Wait.Frame;
        }
    }

    /// <summary>Null until that asset has arrived.</summary>
    public AssetRef? GetAssetRef(string? name) =>
        !string.IsNullOrEmpty(name)
        && (assetRefs.TryGetValue(name, out var found) || assetRefs.TryGetValue(name.ToLowerInvariant(), out found))
        && found.Loaded ? found : null;

    /// <summary>Gives every load back, also those that are still running, and forgets the names.</summary>
    public void Unload()
    {
        foreach (var assetRef in assetRefs.Values)
            assetRef.UnloadAsset();
        assetRefs.Clear();
        assetNames.Clear();
    }

    AssetRef Request(string name, bool asyncLoad)
    {
        if (assetRefs.TryGetValue(name, out var assetRef))
            return assetRef;

        assetRefs[name] = assetRef = AssetManager.LoadAsset(name, asyncLoad);
        if (assetRef.Loaded)
            AssetLoadedCallback(assetRef);
        else
            AssetManager.Instance.RegisterOnLoadCallback(assetRef, AssetLoadedCallback);
        return assetRef;
    }

    void AssetLoadedCallback(AssetRef asset)
    {
        if (announced || NumAssets == 0 || !Loaded)
            return;

        announced = true;
        onLoadedCallback?.Invoke(this);
    }
}
