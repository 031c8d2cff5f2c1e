namespace Dravon;

/// <summary>The same for a frame that is scaled: its tiles keep their size in the world.</summary>
public sealed class HUD_TiledScaledPanelControl : HUD_TiledPanelControl
{
    protected override Vector2 Scale => Transform.WorldScale.XY;
}
