namespace Dravon;

/// <summary>
/// A page whose first child is its head and whose second is its body. Where it is wide enough they lie side by side, like
/// the pages of a book, and a third one fills what the head leaves free. With a body alone it stays a single page.
/// </summary>
public sealed class UISpread : UIGrid
{
    const float LeastWidth = 1200, Gap = 28;

    bool hasTurned;

    /// <summary>
    /// For the page's screen: the window has got another width while the page shows, and it has opened or closed. Its
    /// scene outlives the screen, so the next one takes the place of the last.
    /// </summary>
    public Action? OnTurn { get; set; }

    /// <summary>Two pages fit, whatever there is to fill them.</summary>
    public bool IsOpen { get; private set; }

    protected override void OnStep()
    {
        if (!hasTurned)
            return;

        hasTurned = false;
        OnTurn?.Invoke();
    }

    protected override Size MeasureOverride(Size constraint)
    {
        var open = LiesOpen(constraint.Width);
        Notes.Alive?.SetShown(open);
        if (!open)
            return base.MeasureOverride(constraint);

        var page = constraint with { Width = HalfOf(constraint.Width) };
        Head.Measure(page);
        Body.Measure(page);
        Notes.Alive?.Measure(page with { Height = MathF.Max(0, page.Height - Head.DesiredSize.Height) });
        return new(constraint.Width, MathF.Max(Head.DesiredSize.Height, Body.DesiredSize.Height));
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var fits = Fits(finalSize.Width);
        (hasTurned, IsOpen) = (hasTurned || fits != IsOpen, fits);
        if (!LiesOpen(finalSize.Width))
            return base.ArrangeOverride(finalSize);

        var (half, top) = (HalfOf(finalSize.Width), Head.DesiredSize.Height);
        Head.Arrange(new(0, 0, half, top));
        Body.Arrange(new(finalSize.Width - half, 0, half, finalSize.Height));
        Notes.Alive?.Arrange(new(0, top, half, MathF.Max(0, finalSize.Height - top)));
        return finalSize;
    }

    UIElement Head => Children[0]!;

    UIElement Body => Children[1]!;

    UIElement? Notes => Children.Length > 2 ? Children[2] : null;

    static bool Fits(float width) => width >= UIUtility.AdjustForDefinition(LeastWidth);

    bool LiesOpen(float width) => Fits(width) && (Head.Children.Length > 0 || Notes.Alive is { Children.Length: > 0 });

    static float HalfOf(float width) => (width - UIUtility.AdjustForDefinition(Gap)) / 2;
}
