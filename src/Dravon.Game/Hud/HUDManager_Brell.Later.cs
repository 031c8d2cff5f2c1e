namespace Dravon;

// Later: comes with the mission's HUD.
public sealed partial class HUDManager_Brell
{
    public SceneObject? HudDamageHitText;
}
