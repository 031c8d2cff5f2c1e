namespace Dravon;

// Measure asks what an element wants, arrange tells it what it gets.
public partial class UIElement
{
    /// <summary>
    /// An element's size limits with its requested size worked in. Where they cross, the minimum wins.
    /// </summary>
    public readonly record struct MinMax(float MinWidth, float MaxWidth, float MinHeight, float MaxHeight)
    {
        public static MinMax Calculate(UIElement element, float scalar)
        {
            var (minWidth, maxWidth) = Range(element.Width, element.MinWidth, element.MaxWidth);
            var (minHeight, maxHeight) = Range(element.Height, element.MinHeight, element.MaxHeight);
            return new(minWidth * scalar, maxWidth * scalar, minHeight * scalar, maxHeight * scalar);
        }

        static (float Min, float Max) Range(float requested, float min, float max)
        {
            if (float.IsNaN(requested))
                return (Limit(0, min, max), MathF.Max(max, min));

            var size = Limit(requested, min, max);
            return (size, size);
        }
    }

    Size desiredSize;
    Size unclippedDesiredSize;
    Size renderSize;
    MinMax limits;

    /// <summary>What the last measure found, margin included.</summary>
    public Size DesiredSize => Visibility == VisibilityType.Collapsed ? Size.Zero : desiredSize;

    /// <summary>The element's box after the last arrange.</summary>
    public Size RenderSize => Visibility == VisibilityType.Collapsed ? Size.Zero : renderSize;

    /// <summary>The slot of the last arrange. Setting it invalidates nothing.</summary>
    [Runtime]
    public Rect FinalRect { get; set; }

    /// <summary>The box's top left corner within the parent's box. Setting it invalidates nothing.</summary>
    [Runtime]
    public Vector2 RenderOffset { get; set; }

    /// <summary>For an element that draws outside any layout.</summary>
    private protected void ResetRenderBox() => (renderSize, RenderOffset) = (Size.Zero, Vector2.Zero);

    public Rect PreviousArrangeRect => FinalRect;

    public Size PreviousConstraint { get; private set; } = Size.Unbounded;

    /// <summary>Finds <see cref="DesiredSize"/>. A clean element that is offered the same room does nothing.</summary>
    public void Measure(Size availableSize)
    {
        availableSize.Width += Beside(availableSize.Width);
        if (availableSize != PreviousConstraint)
        {
            PreviousConstraint = availableSize;
            MeasureDirty = true;
        }

        if (!ReadFlag(CoreFlags.MeasureDirty | CoreFlags.NeverMeasured))
            return;

        if (Visibility == VisibilityType.Collapsed)
        {
            LeaveMeasureQueue();
            return;
        }

        InvalidateArrange();
        NeverMeasured = false;
        var before = desiredSize;
        MeasureInProgress = true;
        MeasureCore(availableSize);
        if (Bleed && Root != null)
            desiredSize.Width = MathF.Min(desiredSize.Width, Root.ColumnWidth); // or its parent would grow
        WriteFlag(CoreFlags.MeasureInProgress | CoreFlags.MeasureDirty, false);
        LeaveMeasureQueue();
        if (desiredSize != before)
            Parent.Alive?.OnChildDesiredSizeChanged(this);
    }

    /// <summary>Fixes the element's box within a slot of its parent's box.</summary>
    public void Arrange(Rect finalRect)
    {
        var beside = Beside(finalRect.Width);
        (finalRect.X, finalRect.Width) = (finalRect.X - beside / 2, finalRect.Width + beside);
        if (finalRect != FinalRect)
        {
            FinalRect = finalRect;
            ArrangeDirty = true;
        }

        if (!ReadFlag(CoreFlags.ArrangeDirty | CoreFlags.NeverArranged))
            return;

        if (Visibility != VisibilityType.Collapsed)
        {
            NeverArranged = false;
            ArrangeCore(finalRect);
            ArrangeDirty = false;
        }

        LeaveArrangeQueue();
    }

    /// <summary>
    /// Where a box of <paramref name="inkSize"/> stands in its slot. One that is too large sticks out.
    /// </summary>
    public Vector2 ComputeAlignmentOffset(Size clientSize, Size inkSize)
    {
        var spare = clientSize.ToVector() - inkSize.ToVector();
        var x = HorizontalAlignment switch
        {
            HorizontalAlignmentType.Left => 0,
            HorizontalAlignmentType.Center => spare.X / 2,
            HorizontalAlignmentType.Right => spare.X,
            HorizontalAlignmentType.Stretch => MathF.Max(0, spare.X / 2),
        };
        var y = VerticalAlignment switch
        {
            VerticalAlignmentType.Top => 0,
            VerticalAlignmentType.Center => spare.Y / 2,
            VerticalAlignmentType.Bottom => spare.Y,
            VerticalAlignmentType.Stretch => MathF.Max(0, spare.Y / 2),
        };
        return new(x, y);
    }

    public static Size RectOffsetToSize(Thickness sides) => new(sides.Horizontal, sides.Vertical);

    public static Size RectToSize(Rect sides) => new(sides.X + sides.XMax, sides.Y + sides.YMax);

    /// <returns>The size that the content needs. Either side of the constraint may be infinite.</returns>
    protected virtual Size MeasureOverride(Size constrainedSize) => Size.Zero;

    /// <returns>The size of the element's box.</returns>
    protected virtual Size ArrangeOverride(Size finalSize) => finalSize;

    protected virtual void MeasureCore(Size availableSize)
    {
        var margin = MarginSize();
        limits = MinMax.Calculate(this, this is UIRoot { Is3DUI: true } ? 1 : UIManager.DefinitionScalar);
        var room = availableSize.Less(margin);
        var content = MeasureOverride(new(
            Limit(room.Width, limits.MinWidth, limits.MaxWidth),
            Limit(room.Height, limits.MinHeight, limits.MaxHeight)));

        unclippedDesiredSize = new(
            MathF.Max(content.Width, limits.MinWidth), MathF.Max(content.Height, limits.MinHeight));
        desiredSize = new(
            Limit(MathF.Min(unclippedDesiredSize.Width, limits.MaxWidth) + margin.Width, 0, availableSize.Width),
            Limit(MathF.Min(unclippedDesiredSize.Height, limits.MaxHeight) + margin.Height, 0, availableSize.Height));
    }

    /// <returns>What a window has to both sides of an element so wide, for one that bleeds.</returns>
    float Beside(float width) =>
        Bleed && Root.Alive is { ScreenWidth: var window } && window >= UIUtility.AdjustForDefinition(BleedFrom)
            ? MathF.Max(0, window - width)
            : 0;

    protected virtual void ArrangeCore(in Rect finalRect)
    {
        var client = new Size(finalRect.Width, finalRect.Height).Less(MarginSize());

        // The content is never squeezed: what does not fit sticks out, or is clipped when it is drawn.
        var size = unclippedDesiredSize;
        if (HorizontalAlignment == HorizontalAlignmentType.Stretch)
            size.Width = Limit(client.Width, size.Width, limits.MaxWidth);

        if (VerticalAlignment == VerticalAlignmentType.Stretch)
            size.Height = Limit(client.Height, size.Height, limits.MaxHeight);

        var (sizeBefore, offsetBefore) = (renderSize, RenderOffset);
        renderSize = ArrangeOverride(size);
        RenderOffset = ComputeAlignmentOffset(client, renderSize) + finalRect.Min + MarginCorner();

        if (renderSize != sizeBefore)
        {
            InvalidateRender();
            InvalidateMesh();

            // The children stand relative to the pivot, which has moved within the box.
            MarkChildrenForRender(recursive: ClipContents);
        }
        else if (Vector2.DistanceSquared(RenderOffset, offsetBefore) >= SameVector)
        {
            InvalidateRender();
        }
    }

    /// <summary>Clamps; where the bounds cross, the lower one wins.</summary>
    protected static float Limit(float value, float min, float max) =>
        float.MaxNative(min, float.MinNative(value, max));

    Size MarginSize() => UIUtility.AdjustForDefinition(
        MarginMode == MarginModeType.Integer ? RectOffsetToSize(Margin) : RectToSize(MarginFloat));

    Vector2 MarginCorner() => MarginMode == MarginModeType.Integer
        ? new(UIUtility.AdjustForDefinition(Margin.Left), UIUtility.AdjustForDefinition(Margin.Top))
        : new Vector2(MarginFloat.X, MarginFloat.Y) * UIManager.DefinitionScalar;
}
