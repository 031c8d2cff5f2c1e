namespace Dravon;

/// <summary>
/// A panel of as many equal columns as fit, filled by turns. What grows in one column moves nothing in the others, but
/// their last children reach down to its end.
/// </summary>
public sealed class UIColumns : UIPanel
{
    public float LeastWidth { get; set => Set(ref field, value); }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (FirstRegistration(PropertyChangedSubscriberFlags.UIColumns))
            Subscribe<UIColumns>(nameof(LeastWidth), InvalidateFlags.Measure);
    }

    protected override Size MeasureOverride(Size constraint)
    {
        var column = constraint with { Width = constraint.Width / CountIn(constraint.Width) };
        foreach (var child in Children)
            child.Alive?.Measure(column);

        return constraint with { Height = Place(constraint.Width) };
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        Place(finalSize.Width, end: Place(finalSize.Width));
        return finalSize;
    }

    int CountIn(float width) =>
        Math.Clamp((int)(width / UIUtility.AdjustForDefinition(LeastWidth)), 1, Math.Max(Children.Length, 1));

    /// <param name="end">Of all columns; null to find it without arranging anything.</param>
    /// <returns>The height of the longest column.</returns>
    float Place(float width, float? end = null)
    {
        Span<float> heights = stackalloc float[CountIn(width)];
        var (tallest, columnWidth) = (0f, width / heights.Length);
        for (var index = 0; index < Children.Length; index++)
        {
            if (Children[index].Alive is not { } child)
                continue;

            var (column, isLast) = (index % heights.Length, index >= Children.Length - heights.Length);
            var (top, height) = (heights[column], child.DesiredSize.Height);
            if (end is { } bottom)
                child.Arrange(new(column * columnWidth, top, columnWidth, isLast ? bottom - top : height));

            tallest = MathF.Max(tallest, heights[column] = top + height);
        }

        return tallest;
    }
}
