namespace Dravon;

// Later: scenery that takes hits and falls apart.
public sealed partial class DestructibleGroup : Script
{
    public SceneObject? NextDamageLevel, DestroyedEffect, HalflifeEffect;
}
