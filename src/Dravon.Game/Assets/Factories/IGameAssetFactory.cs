namespace Dravon;

/// <summary>Loads the assets of one kind of thing, and makes instances of it. All its users share it.</summary>
public interface IGameAssetFactory
{
    /// <summary>The loaded template, if there is one.</summary>
    SceneObject? Prefab { get; }

    /// <param name="del">Called at the end, with true after an error.</param>
    void Load(Action<bool>? del);

    /// <summary>Gives back what one <see cref="Load"/> took. Instances must be gone before the last one.</summary>
    void Unload(Action<bool>? del);

    /// <returns>Null while nothing is loaded, and if the asset is missing.</returns>
    IGameAssetInstance? Instantiate();

    IGameAssetInstance? InstantiateDisabled();

    /// <param name="colourSet">Null for the character's own.</param>
    void ApplyMaterialColours(IGameAssetInstance instance, string? colourSet);

    /// <summary>The pool marker of a warm-up instance, if its instances are pooled.</summary>
    PoolObject? WarmUpPool();

    bool AssetExists();

    /// <summary>Drops what the factory has built.</summary>
    void Release();
}
