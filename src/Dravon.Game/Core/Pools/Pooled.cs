namespace Dravon;

/// <summary>Taking and giving back objects, for those who need not know whether a template is pooled.</summary>
public static class Pooled
{
    /// <summary>Shows an effect, unturned, among the level's effects.</summary>
    /// <returns>Null without a template, or when all its instances are in use.</returns>
    public static SceneObject? Show(SceneObject? template, Vector3 position)
    {
        if (template == null)
            return null;

        var effects = SceneManager.GetPartition(PartitionID.VFX);
        return template.Get<PoolObject>() == null
            ? template.Copy(position, Quaternion.Identity, effects)
            : SceneManager.ObjectPools?.Instantiate(template, position, Quaternion.Identity, effects.Transform);
    }

    /// <summary>Gives an object back to its pool, or destroys it if it has none.</summary>
    public static void Release(SceneObject? obj)
    {
        if (obj != null && SceneManager.ObjectPools?.Destroy(obj) != true)
            EngineObject.Destroy(obj);
    }
}
