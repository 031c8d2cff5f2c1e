namespace Dravon;

/// <summary>Scales an element as its own object is scaled.</summary>
public sealed class HUD_ScaleController : HUD_Driver
{
    public UIElement? UIElementComp;
    public bool UseX, UseY;

    protected override void OnStep()
    {
        if (UIElementComp != null)
            UIElementComp.Scale = Merge(UIElementComp.Scale, Transform.LocalScale.XY, UseX, UseY);
    }

    public void SetNewElement(UIElement element) => UIElementComp = element;
}
