namespace Dravon;

/// <summary>The spawn nodes that are switched on.</summary>
public sealed class SpawnPointManager : MonoSingletonAuto<SpawnPointManager>
{
    readonly HashSet<CharBaseSpawn> allSpawners = [];

    public IReadOnlyCollection<CharBaseSpawn> AllSpawners => allSpawners;

    /// <summary>No mission has loaded the models of the front end's islands, so each node there asks for its own.</summary>
    public static void OnSpawnPointEnable(CharBaseSpawn node)
    {
        if (!ValidInstance || !Instance.allSpawners.Add(node) || !MapEditorManager.MapEditorLoaded)
            return;

        if (!node.LowEditorLOD())
            return; // a viewer's node, which sees to its model itself

        (node.IsArmed, node.EditorSpawnPoint) = (false, true);
        if (node.RawAssetPath() is { Length: > 0 } key && EnemyManager.ExistingFactory(key) != null)
            GameAssetManager.Instance.AddMapEditorAsset(key);
    }

    public static void OnSpawnPointDisable(CharBaseSpawn node)
    {
        if (ValidInstance)
            Instance.allSpawners.Remove(node);
    }
}
