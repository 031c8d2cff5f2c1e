namespace Dravon;

/// <summary>A prop that breaks part by part, by the number of hits and whatever their damage.</summary>
public sealed class DestructibleScene : Script
{
    DestructiblePart[] destructibleParts = [];
    DestructibleAction[] destructibleActions = [];
    DestructibleWobble[] destructibleWobbles = [];
    int destroyedParts;

    /// <summary>Holds the colliders, which do not move with the parts.</summary>
    public SceneObject? StaticRoot => field = field.Alive ?? Host.Below(DestructibleController.StaticRootName);

    public SceneObject? TransformRoot => field = field.Alive ?? Host.Below(DestructibleController.TransformRootName);

    protected override void OnStarted() => EnumerateParts();

    public void EnumerateParts()
    {
        destructibleParts = Host.AllBelow<DestructiblePart>(inactive: false);
        destructibleActions = Host.AllBelow<DestructibleAction>();
        destructibleWobbles = Host.AllBelow<DestructibleWobble>();
    }

    public void AddColliderObject(SceneObject colliderObject)
    {
        if (StaticRoot != null)
            colliderObject.Transform.SetParent(StaticRoot.Transform);
    }

    public void OnHit(HitInfo hit)
    {
        foreach (var wobble in destructibleWobbles)
            wobble.Alive?.OnHit(hit);
    }

    /// <summary>It does not ask which part: one that is hit after its end counts again.</summary>
    public void OnPartDestroyed()
    {
        if (destroyedParts < destructibleParts.Length && ++destroyedParts == destructibleParts.Length)
            ProcessActions(DestructibleAction.Conditions.OnDestroy);
    }

    /// <summary>Those of its parts' states are among them.</summary>
    public void ProcessActions(DestructibleAction.Conditions condition)
    {
        foreach (var action in destructibleActions)
            action.Alive?.OnCondition(condition, this);
    }
}
