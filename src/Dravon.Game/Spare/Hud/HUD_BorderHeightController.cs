namespace Dravon;

/// <summary>Makes a grid higher by its own y position, in heights of another grid.</summary>
public sealed class HUD_BorderHeightController : Script
{
    public UIGrid? UIElementCompToScale, UIElementTargetScale;
    public float InitialHeight;

    protected override void OnStep() => UIElementCompToScale.Alive?.Height =
        InitialHeight + (UIElementTargetScale.Alive?.RenderSize.Height ?? 0) * Transform.LocalPosition.Y;
}
