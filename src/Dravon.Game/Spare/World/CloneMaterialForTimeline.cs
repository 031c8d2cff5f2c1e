namespace Dravon;

/// <summary>Gives its renderer a material of its own, so that a timeline animates this object alone.</summary>
public sealed class CloneMaterialForTimeline : Script
{
    Material? clone;

    protected override void OnCreated() => clone = Get<Renderer>().Alive?.Material;

    protected override void OnDestroyed() => DestroyNow(clone);
}
