namespace Dravon;

/// <summary>Turns an element as its own object is turned.</summary>
public sealed class HUD_RotationController : Script
{
    public UIElement? MainGO;

    protected override void OnStep() => MainGO.Alive?.Rotation = Transform.LocalEulerAngles;

    public void SetNewGO(UIElement element) => MainGO = element;
}
