namespace Dravon;

/// <summary>What happens when a state or a whole destructible scene is spent.</summary>
public sealed class DestructibleAction : Component
{
    /// <summary>Only <see cref="OnDestroy"/> ever comes about.</summary>
    public enum Conditions
    {
        None,
        OnEnable,
        OnDestroy,
        OnHalfHealth,
        OnHit,
    }

    /// <summary>Only <see cref="InstancePrefab"/> does something.</summary>
    public enum Actions
    {
        None,
        InstancePrefab,
        NotifyParent,
        Wobble,
    }

    public enum Notifications
    {
        None,
        ChangeState,
    }

    public Conditions Condition;
    public Actions Action;
    public Notifications Notification;
    public SceneObject? Prefab;

    public void OnCondition(Conditions condition, DestructibleScene scene)
    {
        if (condition == Condition)
            DoAction(scene);
    }

    public void DoAction(DestructibleScene scene)
    {
        if (Action == Actions.InstancePrefab)
            DoActionInstancePrefab(scene);
    }

    public void DoActionInstancePrefab(DestructibleScene scene)
    {
        if (Prefab != null)
            Prefab.Copy(scene.Transform.Position, Prefab.Transform.Rotation).Transform.SetParent(scene.Transform);
    }
}
