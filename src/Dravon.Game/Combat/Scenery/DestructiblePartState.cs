namespace Dravon;

/// <summary>One look of a destructible part, with the collider that goes with it.</summary>
public sealed class DestructiblePartState(SceneObject gameObject, DestructiblePart parentPart)
{
    /// <summary>Carries the collider if the state's own object does not.</summary>
    readonly SceneObject? colliderProxy =
        gameObject.Get<Collider>() == null ? gameObject.Below<Collider>().Alive?.Host : null;

    readonly DestructibleAction[] destructibleActions = gameObject.AllBelow<DestructibleAction>();
    float health = 1;

    public void ReparentCollider(DestructibleScene? scene)
    {
        if (colliderProxy == null)
            return;

        scene.Alive?.AddColliderObject(colliderProxy);
        colliderProxy.Active = gameObject.Active;
    }

    /// <param name="damage">If the state is spent, what it did not absorb is left in it.</param>
    /// <returns>Whether it is spent.</returns>
    public bool ApplyDamage(ref float damage)
    {
        var before = health;
        health -= damage;
        if (health > 0)
            return false;

        damage -= before;
        return true;
    }

    public void DestroyPart(bool disable)
    {
        ProcessActions(DestructibleAction.Conditions.OnDestroy);
        if (disable)
            EnablePartHierarchy(false);
    }

    public void EnablePart() => EnablePartHierarchy(true);

    public void EnablePartHierarchy(bool on)
    {
        gameObject.Alive?.Active = on;
        colliderProxy.Alive?.Active = on;
    }

    public void ProcessActions(DestructibleAction.Conditions condition)
    {
        if (parentPart.ParentScene.Alive is not { } scene)
            return;

        foreach (var action in destructibleActions)
            action.Alive?.OnCondition(condition, scene);
    }
}
