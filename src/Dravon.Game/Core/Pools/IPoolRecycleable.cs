namespace Dravon;

/// <summary>A component of a pooled object that wants to know when the object is used and put away.</summary>
public interface IPoolRecycleable
{
    /// <summary>The object is being prepared while the level loads; it is still inactive.</summary>
    void PoolObject_Warmup();

    /// <summary>The object has just been taken for use.</summary>
    void PoolObject_Start();

    /// <summary>The object has just been given back.</summary>
    void PoolObject_OnDestroy();
}
