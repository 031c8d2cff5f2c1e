namespace Dravon;

/// <summary>One asset and the count of its loads. A routine can wait for it.</summary>
public sealed class AssetRef(AssetInfo? assetInfo) : QORYieldInstruction
{
    /// <summary>The last load has ended, with or without an object.</summary>
    public bool Loaded { get; private set; }

    public EngineObject? Asset { get; private set; }

    public int AssetRefCount { get; private set; }

    public bool MissingAsset => assetInfo == null;

    public T? GetAsset<T>() where T : EngineObject => Asset as T;

    /// <returns>False if there was no load to give back.</returns>
    public bool UnloadAsset()
    {
        if (AssetRefCount < 1)
            return false;

        if (--AssetRefCount == 0)
            (Asset, Loaded) = (null, false);
        return true;
    }

    internal void LoadAsset()
    {
        AssetRefCount++;

        // A scene is no object: it is loaded by name afterwards.
        if (!Loaded && assetInfo != null && !assetInfo.SourcePath.EndsWith(".scene", StringComparison.Ordinal))
            Asset = Packaged.Load<EngineObject>(assetInfo.SourcePath);
        Loaded = true;
    }
}
