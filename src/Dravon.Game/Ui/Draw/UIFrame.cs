/*
 * Adds border and padding, scaled by the UI manager's scalar, to what the child asks for when
 * measuring, and takes them off the final size when arranging.
 */
namespace Dravon;

/// <summary>A decorator that draws a frame and lays its child out inside border and padding.</summary>
public abstract class UIFrame : UIDecorator
{
    protected override Size MeasureOverride(Size constraint)
    {
        var scale = UIManager.DefinitionScalar * (Root != null && Root.Is3DUI ? Root.ZIndexScale : 1);
        var width = (Border.Left + Border.Right + Padding.Left + Padding.Right) * scale;
        var height = (Border.Top + Border.Bottom + Padding.Top + Padding.Bottom) * scale;
        if (Child == null)
            return new(width, height);

        // Insets of 20 in a constraint of 15 offer the child 0, yet the full 20 is still added to
        // its desired size.
        Child.Measure(new(MathF.Max(0, constraint.Width - width), MathF.Max(0, constraint.Height - height)));
        return new(Child.DesiredSize.Width + width, Child.DesiredSize.Height + height);
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var scale = UIManager.DefinitionScalar;
        var inner = Deflate(new(0, 0, finalSize.Width, finalSize.Height), Border, scale);
        Child.Alive?.Arrange(Deflate(inner, Padding, scale));
        return finalSize;
    }

    /// <summary>
    /// With 5 on each side and a scale of 2, 100 by 40 at (0, 0) becomes 80 by 20 at (10, 10).
    /// </summary>
    static Rect Deflate(Rect rect, Thickness inset, float scale) => new(
        rect.X + inset.Left * scale,
        rect.Y + inset.Top * scale,
        MathF.Max(0, rect.Width - (inset.Left + inset.Right) * scale),
        MathF.Max(0, rect.Height - (inset.Top + inset.Bottom) * scale));
}
