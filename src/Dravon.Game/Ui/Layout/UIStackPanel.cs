namespace Dravon;

/// <summary>
/// A panel that lines its children up, top to bottom or left to right, with no gaps but their margins.
/// </summary>
public partial class UIStackPanel : UIPanel
{
    public enum OrientationType { Horizontal, Vertical }

    public OrientationType Orientation { get; set => Set(ref field, value); } = OrientationType.Vertical;

    /// <summary>Directly inside a scroll viewer, makes every child one page of it.</summary>
    public bool Paginate { get; set => Set(ref field, value); }

    /// <summary>Children that a drag control moves can be dropped elsewhere in the list.</summary>
    public bool DragToReorder { get; set => Set(ref field, value); }

    bool IsVertical => Orientation == OrientationType.Vertical;

    public void OnPaginationChanged()
    {
        if (!FitPages())
        {
            foreach (var child in Children)
            {
                child.MinWidth = child.MinHeight = 0;
                child.MaxWidth = child.MaxHeight = float.PositiveInfinity;
            }
        }

        Invalidate(InvalidateFlags.Measure | InvalidateFlags.Arrange | InvalidateFlags.Render);
    }

    /// <summary>The part of a vector in the stacking direction.</summary>
    public float Along(Vector2 vector) => IsVertical ? vector.Y : vector.X;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override Size MeasureOverride(Size constraint)
    {
        var room = IsVertical
            ? constraint with { Height = float.PositiveInfinity }
            : constraint with { Width = float.PositiveInfinity };
        Vector2 sum = default, largest = default;
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            child.Measure(room);
            var size = child.DesiredSize.ToVector();
            sum += size;
            largest = Vector2.MaxNative(largest, size);
        }

        return IsVertical ? new(largest.X, sum.Y) : new(sum.X, largest.Y);
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        FitPages();
        var scalar = UIManager.DefinitionScalar;
        var start = 0f;
        foreach (var child in Children)
        {
            if (child == null)
                continue;

            var size = child.DesiredSize;
            var slot = IsVertical
                ? new Rect(
                    0,
                    start,
                    Limit(MathF.Max(finalSize.Width, size.Width), child.MinWidth, child.MaxWidth * scalar),
                    Limit(size.Height, child.MinHeight * scalar, child.MaxHeight * scalar))
                : new Rect(
                    start,
                    0,
                    Limit(size.Width, child.MinWidth * scalar, child.MaxWidth * scalar),
                    Limit(MathF.Max(finalSize.Height, size.Height), child.MinHeight, child.MaxHeight * scalar));
            child.Arrange(slot);
            start += Along(slot.Size);
        }

        return finalSize;
    }

    /// <returns>False if the children are no pages.</returns>
    bool FitPages()
    {
        if (!Paginate || Parent.Alive is not UIScrollViewer viewer)
            return false;

        foreach (var child in Children)
            viewer.SetChildMinMaxForViewport(child);

        return true;
    }

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIStackPanel))
            return;

        Subscribe<UIStackPanel>(nameof(Orientation), InvalidateFlags.Measure | InvalidateFlags.Mesh);
        Subscribe<UIStackPanel>(nameof(Paginate), panel => panel.OnPaginationChanged());
    }
}
