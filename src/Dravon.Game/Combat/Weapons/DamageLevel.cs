namespace Dravon;

// Later: one state of damaged scenery, which gives way to the next.
public sealed partial class DamageLevel : Script
{
    public SceneObject? NextDamageLevel, DestroyedEffect;
}
