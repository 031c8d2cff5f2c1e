namespace Dravon;

/// <summary>Shows an effect at each hit.</summary>
public sealed class HitEffectPlay : Script
{
    public SceneObject? DestroyedEffect;

    /// <summary>The object below at which it appears; without one, at this object.</summary>
    public string EffectPositionName = "FX_Position";

    [Callable]
    public void Hit(HitInfo hit)
    {
        var place = (Host.Below(EffectPositionName).Alive ?? Host).Transform;
        DestroyedEffect.Alive?.Copy(place.Position, place.Rotation, Transform.Parent.Alive?.Host);
    }

    [Callable]
    public void WobbleCar(HitInfo hit) => Hit(hit);
}
