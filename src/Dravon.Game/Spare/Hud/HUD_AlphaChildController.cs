namespace Dravon;

/// <summary>Colours all pictures, frames and texts that were active below an object when it started.</summary>
public sealed class HUD_AlphaChildController : HUD_Driver
{
    public Colour MainColor = Colour.White;
    public SceneObject? ParentObject;

    UIElement[] elements = [];

    protected override void OnStarted() => elements = ParentObject.Alive?.AllBelow<UIElement>(inactive: false) ?? [];

    protected override void OnStep()
    {
        foreach (var element in elements)
            Paint(element, Driven(MainColor));
    }
}
