namespace Dravon;

/// <summary>Dims and fades one frame.</summary>
public sealed class HUD_BrightnessController : HUD_Driver
{
    public UIBorder? UIElementComp;
    public Colour MainColor;

    protected override void OnStep() => Paint(UIElementComp, Driven(MainColor));
}
