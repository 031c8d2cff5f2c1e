namespace Dravon;

/// <summary>
/// A part of a destructible scene. Its states are its children "0_…", "1_…" and so on; each takes two hits.
/// </summary>
public sealed class DestructiblePart : Script
{
    const float HitDamage = 0.5f;

    readonly List<DestructiblePartState> partStates = [];
    int currentState;

    public DestructibleScene? ParentScene =>
        field = field.Alive ?? Transform.Parent.Alive?.Host.Above<DestructibleScene>();

    protected override void OnStarted()
    {
        EnumeratePartStates();
        foreach (var state in partStates)
            state.ReparentCollider(ParentScene);
    }

    public void EnumeratePartStates()
    {
        partStates.Clear();
        foreach (var child in Helper.FetchChildList(Transform))
        {
            if (child.Name.StartsWith($"{partStates.Count}_", StringComparison.Ordinal))
                partStates.Add(new DestructiblePartState(child, this));
        }
    }

    [Callable]
    public void Hit(HitInfo hit)
    {
        ParentScene.Alive?.OnHit(hit);
        if (currentState >= partStates.Count)
            return;

        var (before, damage, finished) = (currentState, HitDamage, false);
        while (!finished && partStates[currentState].ApplyDamage(ref damage))
        {
            finished = currentState == partStates.Count - 1;
            partStates[currentState].DestroyPart(disable: !finished);
            if (!finished)
                currentState++;
        }

        if (currentState != before)
            partStates[currentState].EnablePart();
        if (finished)
            ParentScene.Alive?.OnPartDestroyed();
    }
}
