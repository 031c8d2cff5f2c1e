namespace Dravon;

/// <summary>Leaves out what a pooled effect shows on the ground when it goes off in the air.</summary>
public sealed class FloorParticles : Script, IPoolRecycleable
{
    public List<SceneObject?> EnableIfFloor = [];

    /// <summary>Above the foot of the building under attack.</summary>
    public float OffsetAllowed = 0.25f;

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        var building = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true);
        var onFloor = building == null || Transform.Position.Y - building.Transform.Position.Y < OffsetAllowed;
        foreach (var part in EnableIfFloor)
            part.Alive?.Active = onFloor;
    }

    public void PoolObject_OnDestroy()
    {
    }
}
