namespace Dravon;

/// <summary>Lets a template be pooled, and ties each of its copies to the pool.</summary>
public sealed class PoolObject : Script
{
    public int MaxInstances = 16;
    public int MaxWarmUpInstances = 8;
    public bool RaisePoolEvents = true;

    /// <summary>Null on templates, and once the pool has been released.</summary>
    [Runtime]
    public ObjectPoolManager.ObjectPool? ObjectPool { get; internal set; }

    /// <summary>Idle in its pool.</summary>
    [Runtime]
    public bool IsAvailable { get; internal set; }

    [Runtime]
    public int PoolID { get; internal set; }

    /// <summary>Counted as in use. An instance that a warm-up has taken is neither this nor available.</summary>
    internal bool IsBusy { get; set; }

    public SceneObject? GetPrefab() => ObjectPool?.PrefabObject;

    public void WarmUp(ObjectPoolManager manager) => manager.WarmUpPool(this);

    public void OnPoolDestroyed() => ObjectPool = null;

    protected override void OnDestroyed() => ObjectPool?.InstanceDestroyed(this);
}
