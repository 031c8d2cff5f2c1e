namespace Dravon;

/// <summary>Colours each listed object's picture, or else its frame, or else its text.</summary>
public sealed class HUD_AlphaMultiController : HUD_Driver
{
    public SceneObject?[] ListOfObjects = [];
    public Colour MainColor = Colour.White;

    protected override void OnStep()
    {
        foreach (var obj in ListOfObjects)
        {
            if (obj == null)
                continue;

            var element = obj.Get<UIImage>().Alive ?? obj.Get<UIBorder>().Alive ?? (UIElement?)obj.Get<UITextBlock>();
            Paint(element, Driven(MainColor));
        }
    }
}
