namespace Dravon;

/// <summary>One pool for each template of things that come and go often: shots, effects, health bars.</summary>
/// <remarks>A take answers null when all instances that the template allows are in use.</remarks>
public sealed partial class ObjectPoolManager
{
    /// <summary>The most instances that one warm-up prepares.</summary>
    public const int MaxPoolSize = 64;

    readonly Dictionary<SceneObject, ObjectPool> objectPools = [];

    // A list and not a fixed array: what is being warmed may warm the pools of its own parts.
    readonly List<SceneObject> poolWarmUpObjects = new(MaxPoolSize);

    public SceneObject? Instantiate(
        SceneObject prefab, Vector3 position, Quaternion rotation, Transform? parent = null, bool warmupPool = false) =>
        GetPool(prefab).Instantiate(position, rotation, parent, warmupPool, instantiateDisabled: false);

    public SceneObject? Instantiate(SceneObject prefab, bool warmupPool = false) =>
        Instantiate(prefab, prefab.Transform.LocalPosition, prefab.Transform.LocalRotation, null, warmupPool);

    public SceneObject? Instantiate(SceneObject prefab, Transform? parent) =>
        Instantiate(prefab, prefab.Transform.LocalPosition, prefab.Transform.LocalRotation, parent);

    public SceneObject? InstantiateDisabled(
        SceneObject prefab, Vector3 position, Quaternion rotation, Transform? parent = null) =>
        GetPool(prefab).Instantiate(position, rotation, parent, warmupPool: false, instantiateDisabled: true);

    public SceneObject? InstantiateDisabled(SceneObject prefab, Transform? parent = null) =>
        InstantiateDisabled(prefab, prefab.Transform.LocalPosition, prefab.Transform.LocalRotation, parent);

    /// <summary>Gives an instance back; it waits under the new parent, or else in its pool's partition.</summary>
    /// <returns>False if it belongs to no pool: then the caller destroys it.</returns>
    public bool Destroy(SceneObject? instance, Transform? newParent = null)
    {
        if (instance == null || instance.Get<PoolObject>().Alive?.ObjectPool is not { } pool)
            return false;

        pool.Destroy(instance, newParent);
        return true;
    }

    public ObjectPool GetPool(SceneObject prefab)
    {
        if (!objectPools.TryGetValue(prefab, out var pool))
            objectPools[prefab] = pool = new ObjectPool(prefab);
        return pool;
    }

    public ObjectPool? TryGetPool(SceneObject prefab) => objectPools.GetValueOrDefault(prefab);

    public IReadOnlyList<PoolObject>? PoolInstances(SceneObject prefab) => TryGetPool(prefab)?.PoolInstances();

    public bool IsPoolBusy(SceneObject prefab) => TryGetPool(prefab) is { IsBusy: true };

    public void SetWarmUpPartition(SceneObject prefab, PartitionID partition) =>
        GetPool(prefab).WarmUpPartition = partition;

    /// <summary>Makes a template's instances now, so that none has to be made in play.</summary>
    public void WarmUpPool(PoolObject template)
    {
        var pool = GetPool(template.Host);
        var count = Math.Min(Math.Min(template.MaxInstances, template.MaxWarmUpInstances), MaxPoolSize);

        // All are taken before any is given back, or every take would find the same one.
        var first = poolWarmUpObjects.Count;
        for (var i = 0; i < count; i++)
        {
            var instance = Instantiate(template.Host, warmupPool: true);
            if (instance == null)
                break;

            SceneManager.AddToPartition(instance, pool.WarmUpPartition);
            poolWarmUpObjects.Add(instance);
        }

        for (var i = first; i < poolWarmUpObjects.Count; i++)
            Destroy(poolWarmUpObjects[i]);
        poolWarmUpObjects.RemoveRange(first, poolWarmUpObjects.Count - first);
    }

    public void WarmUpObjectPools(IEnumerable<PoolObject> templates)
    {
        foreach (var template in templates)
            template.WarmUp(this);
    }

    /// <summary>Warms every template in memory.</summary>
    public void WarmUpObjectPools() =>
        WarmUpObjectPools(EngineObject.InMemory<PoolObject>().Where(candidate => candidate.ObjectPool == null));

    public void EmptyPool(SceneObject prefab, bool remove)
    {
        TryGetPool(prefab)?.DestroyInstances();
        if (remove)
            objectPools.Remove(prefab);
    }

    /// <summary>Forgets all pools and destroys nothing: flush the partitions first, in the same step.</summary>
    public void ReleaseAllPools()
    {
        foreach (var (prefab, pool) in objectPools)
        {
            if (prefab == null)
                Log.Error($"ZOMG Pool Key is NULL! - {pool.DebugName}");
            pool.Release();
        }

        objectPools.Clear();
    }
}
