namespace Dravon;

/// <summary>A panel that lines its children up and begins a new line when the next one does not fit.</summary>
public class UIWrapPanel : UIPanel
{
    public enum OrientationType { Horizontal, Vertical }

    /// <summary>A size along a line (U) and across it (V).</summary>
    public record struct UVSize(OrientationType Orientation, float U = 0, float V = 0)
    {
        public UVSize(OrientationType orientation, Size size)
            : this(orientation, size.Width, size.Height)
        {
            if (orientation == OrientationType.Vertical)
                (U, V) = (V, U);
        }

        public readonly float Width => Orientation == OrientationType.Horizontal ? U : V;

        public readonly float Height => Orientation == OrientationType.Horizontal ? V : U;
    }

    public OrientationType Orientation { get; set => Set(ref field, value); }

    /// <summary>The width of every slot. NaN: each child gets what it wants.</summary>
    public float ItemWidth { get; set => Set(ref field, value); } = float.NaN;

    /// <summary>The height of every slot. NaN: each child gets what it wants.</summary>
    public float ItemHeight { get; set => Set(ref field, value); } = float.NaN;

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
    }

    protected override Size MeasureOverride(Size constraint)
    {
        foreach (var child in Children)
            child.Alive?.Measure(ItemSizeOr(constraint));

        var limit = new UVSize(Orientation, constraint).U;
        var panel = new UVSize(Orientation);
        for (var first = 0; first < Children.Length;)
        {
            first = FillLine(first, limit, out var line);
            panel.U = MathF.Max(panel.U, line.U);
            panel.V += line.V;
        }

        return new(panel.Width, panel.Height);
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        var limit = new UVSize(Orientation, finalSize).U;
        var v = 0f;
        for (var first = 0; first < Children.Length;)
        {
            var end = FillLine(first, limit, out var line);
            ArrangeLine(v, line.V, first, end);
            v += line.V;
            first = end;
        }

        return finalSize;
    }

    /// <returns>The index after the line's last child. A child too long for any line gets one of its own.</returns>
    int FillLine(int first, float limit, out UVSize line)
    {
        line = new(Orientation);
        var end = first;
        for (; end < Children.Length; end++)
        {
            var slot = SlotOf(Children[end]);
            if (end > first && line.U + slot.U > limit)
                break;

            line.U += slot.U;
            line.V = MathF.Max(line.V, slot.V);
        }

        return end;
    }

    void ArrangeLine(float v, float lineV, int first, int end)
    {
        var corner = new UVSize(Orientation, 0, v);
        foreach (var child in Children.AsSpan(first..end))
        {
            var slot = SlotOf(child) with { V = lineV };
            child.Alive?.Arrange(new(corner.Width, corner.Height, slot.Width, slot.Height));
            corner.U += slot.U;
        }
    }

    UVSize SlotOf(UIElement child) => new(Orientation, child == null ? Size.Zero : ItemSizeOr(child.DesiredSize));

    Size ItemSizeOr(Size otherwise) => new(
        float.IsNaN(ItemWidth) ? otherwise.Width : UIUtility.AdjustForDefinition(ItemWidth),
        float.IsNaN(ItemHeight) ? otherwise.Height : UIUtility.AdjustForDefinition(ItemHeight));

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIWrapPanel))
            return;

        Subscribe<UIWrapPanel>([nameof(Orientation), nameof(ItemWidth), nameof(ItemHeight)], InvalidateFlags.Measure);
    }
}
