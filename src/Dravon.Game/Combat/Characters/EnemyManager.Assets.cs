namespace Dravon;

public sealed partial class EnemyManager
{
    readonly List<IGameAssetFactory> enemyAssetFactories = [];

    /// <summary>How many bodies wait ready for a model that so many cards show.</summary>
    public static int GetWarmUpSize(int num) => num switch
    {
        >= 64 => 6,
        >= 48 => 5,
        >= 32 => 4,
        >= 24 => 3,
        >= 16 => 2,
        _ => 1,
    };

    /// <summary>The models of the active mission, each with the number of cards that show it.</summary>
    public Dictionary<string, int>? EnumerateEnemyAssets() =>
        MissionManager.ActiveMissionInstance?.MissionDecks.AllEnemyAssetSets(MissionManager.Instance.AssetLOD());

    /// <summary>Loads the models of the mission, one after the other, and makes the first bodies of each.</summary>
    public Steps LoadEnemies_Async()
    {
        if (EnumerateEnemyAssets() is not { } assets)
            yield break;

        List<PoolObject> pools = [];
        foreach (var (key, cards) in assets)
        {
            if (ExistingFactory(key) is not { } factory)
                continue;

            bool? failed = null;
            enemyAssetFactories.Add(factory);
            factory.Load(error => failed = error);
            while (failed == null)
                yield return Wait.Frame;

            if (failed == true)
                Log.Error($"The enemy model {key} could not be loaded.");
            if (factory.WarmUpPool().Alive is { } pool)
            {
                pool.MaxWarmUpInstances = GetWarmUpSize(cards);
                pools.Add(pool);
            }
        }

        GameAssetManager.Instance.WarmUpObjectPools(pools);
        foreach (var body in pools.SelectMany(pool => SceneManager.ObjectPools?.PoolInstances(pool.Host) ?? []))
            AddBaseEnemyComponents(body.Host);
        GameAssetManager.Instance.TouchMaterials(enemyAssetFactories.Select(factory => factory.Prefab));
    }

    public Steps UnloadEnemies_Async()
    {
        foreach (var factory in enemyAssetFactories.ToArray())
        {
            var done = false;
            enemyAssetFactories.Remove(factory);
            factory.Unload(_ => done = true);
            while (!done)
                yield return Wait.Frame;
        }
    }

    /// <summary>A model that the content lacks is left out of the level; the content check is what objects to it.</summary>
    internal static IGameAssetFactory? ExistingFactory(string key)
    {
        if (GameAssetManager.Instance.GetAssetFactory(key) is { } factory && factory.AssetExists())
            return factory;

        Log.Info($"There is no enemy model {key}.");
        return null;
    }
}
