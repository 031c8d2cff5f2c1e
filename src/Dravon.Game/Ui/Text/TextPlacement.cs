using static Dravon.UIElement;
using static Dravon.UITextBlock;

namespace Dravon;

/// <summary>Where a text stands in its element's box; the same for both kinds of text.</summary>
static class TextPlacement
{
    /// <summary>The share of the spare width that lies before the text.</summary>
    public static float ShareBefore(TextHorizontalAlignmentType alignment) => alignment switch
    {
        TextHorizontalAlignmentType.Left or TextHorizontalAlignmentType.Justify => 0,
        TextHorizontalAlignmentType.Center => 0.5f,
        TextHorizontalAlignmentType.Right => 1,
        TextHorizontalAlignmentType.CenterAsianLeft => LanguageManager.GameIsAsianLanguage() ? 0 : 0.5f,
    };

    /// <summary>The share of the spare height that lies above the text.</summary>
    public static float ShareAbove(TextVerticalAlignmentType alignment) => alignment switch
    {
        TextVerticalAlignmentType.Top => 0,
        TextVerticalAlignmentType.Center => 0.5f,
        TextVerticalAlignmentType.Bottom => 1,
    };

    /// <summary>Whether a fitting mode allows scaling by that factor.</summary>
    public static bool Wants(ScaleToFitType mode, float factor) => mode switch
    {
        ScaleToFitType.None => false,
        ScaleToFitType.Down => factor < 1,
        ScaleToFitType.Up => factor > 1,
        ScaleToFitType.Both => factor != 1,
    };

    /// <summary>All of the room where the element stretches, else no more than its text needs.</summary>
    public static Size TakeRoom(this UIElement element, Size room, Size text) => new(
        element.HorizontalAlignment == HorizontalAlignmentType.Stretch ? room.Width : MathF.Min(room.Width, text.Width),
        element.VerticalAlignment == VerticalAlignmentType.Stretch ? room.Height : MathF.Min(room.Height, text.Height));
}
