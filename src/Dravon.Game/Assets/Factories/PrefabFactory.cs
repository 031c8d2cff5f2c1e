namespace Dravon;

/// <summary>Makes copies of the template at one asset path.</summary>
public sealed class PrefabFactory(string assetPath) : IGameAssetFactory
{
    AssetRef? prefabAsset;

    public SceneObject? Prefab => prefabAsset?.GetAsset<SceneObject>().Alive;

    /// <summary>A missing template is no error to the callback: it shows in the log, and as no instance.</summary>
    public void Load(Action<bool>? del) => prefabAsset = AssetManager.LoadAsset(assetPath, loaded =>
    {
        prefabAsset = loaded; // the callback may come before the call has returned
        if (Prefab == null)
            Log.Error($"There is no template {assetPath}.");
        del?.Invoke(false);
    });

    public void Unload(Action<bool>? del)
    {
        AssetManager.UnloadAsset(prefabAsset);
        del?.Invoke(prefabAsset == null);
    }

    public IGameAssetInstance? Instantiate() => Prefab.Alive?.Copy().GetOrAdd<PrefabInstance>();

    public IGameAssetInstance? InstantiateDisabled() =>
        Helper.InstantiateDisabled(Prefab).Alive?.GetOrAdd<PrefabInstance>();

    public bool AssetExists() => AssetManager.Instance.AssetInfoExists(assetPath);

    public PoolObject? WarmUpPool() => null;

    public void ApplyMaterialColours(IGameAssetInstance instance, string? colourSet)
    {
        // Only characters have colour sets.
    }

    public void Release()
    {
        // It builds nothing of its own.
    }
}
