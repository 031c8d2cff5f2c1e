namespace Dravon;

/// <summary>Turns what an animation can move, mostly its own scale and position, into colours or layout.</summary>
public abstract class HUD_Driver : Script
{
    protected static readonly int TintID = Shader.Id("_TintColor");

    protected static Vector2 ScreenInUnits => new Vector2(Window.Width, Window.Height) / UIManager.DefinitionScalar;

    /// <summary>The renderer's own copy; null without one.</summary>
    protected Material? OwnMaterial => Get<Renderer>().Alive?.Material;

    /// <summary>While the z scale goes from 0 to 2, it fades in and out again. 1 without an object.</summary>
    public static float Fold(SceneObject? fader) => 1 - MathF.Abs(1 - (fader.Alive?.Transform.LocalScale.Z ?? 1));

    /// <summary>The own x scale is the brightness, the z scale the alpha.</summary>
    protected Colour Driven(Colour colour) =>
        (colour * Transform.LocalScale.X).WithAlpha(colour.A * Transform.LocalScale.Z);

    /// <summary>Takes the axes that are driven from the new value.</summary>
    protected static Vector2 Merge(Vector2 kept, Vector2 driven, bool useX, bool useY) =>
        new(useX ? driven.X : kept.X, useY ? driven.Y : kept.Y);

    protected static void Paint(UIElement? element, Colour colour)
    {
        switch (element.Alive)
        {
            case UIImage image:
                image.TintColour = colour;
                break;
            case UIBorder border:
                border.Colour = colour;
                break;
            case UITextBlock text:
                text.FontColour = colour;
                break;
        }
    }
}
