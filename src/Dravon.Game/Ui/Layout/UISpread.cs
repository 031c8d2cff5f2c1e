namespace Dravon;

/// <summary>A page whose head and body stand side by side, like two pages of a book, where there is room for both.</summary>
public sealed class UISpread : UIGrid
{
    /// <summary>The width from which they do; as it is, they never do.</summary>
    public float SideBySideFrom { get; set => Set(ref field, value); } = float.PositiveInfinity;

    public float Gap { get; set => Set(ref field, value); } = 28;

    protected override Size MeasureOverride(Size constraint)
    {
        if (!IsSpread(constraint.Width))
            return base.MeasureOverride(constraint);

        var high = 0f;
        foreach (var child in Children)
        {
            child.Alive?.Measure(constraint with { Width = HalfOf(constraint.Width) });
            high = MathF.Max(high, child.Alive?.DesiredSize.Height ?? 0);
        }

        return new(constraint.Width, high);
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        if (!IsSpread(finalSize.Width))
            return base.ArrangeOverride(finalSize);

        var half = HalfOf(finalSize.Width);
        foreach (var (index, child) in Children.Index())
        {
            if (child != null)
                child.Arrange(index == 0
                    ? new(0, 0, half, child.DesiredSize.Height)
                    : new(finalSize.Width - half, 0, half, finalSize.Height));
        }

        return finalSize;
    }

    bool IsSpread(float width) => width >= UIUtility.AdjustForDefinition(SideBySideFrom);

    float HalfOf(float width) => (width - UIUtility.AdjustForDefinition(Gap)) / 2;
}
