namespace Dravon;

/// <summary>Gives one picture the own z scale as its alpha.</summary>
public sealed class HUD_AlphaController : HUD_Driver
{
    public UIElement? UIElementComp;
    public Colour MainColor;

    protected override void OnStep() => Paint(UIElementComp as UIImage, MainColor.WithAlpha(Transform.LocalScale.Z));
}
