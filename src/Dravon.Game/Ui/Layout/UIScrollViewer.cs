namespace Dravon;

/// <summary>A control that shows content larger than itself, and moves it without laying it out again.</summary>
/// <remarks>
/// A scroll position is (0, 0) at the content's top left. X grows as the content moves to the left; y becomes
/// negative as it moves up.
/// </remarks>
public partial class UIScrollViewer : UIControl
{
    /// <summary>
    /// Only Disabled stops an axis from scrolling. Auto shows its bar while the content does not fit.
    /// </summary>
    public enum ScrollBarVisibilityType { Disabled, Auto, Hidden, Visible }

    public enum ScrollBarLocationType { Bottom, Top }

    /// <summary>The edge or middle of a child that comes to rest at the same of the viewport.</summary>
    public enum SnapLocationType
    {
        VerticalTop,
        VerticalCenter,
        VerticalBottom,
        HorizontalLeft,
        HorizontalCenter,
        HorizontalRight,
    }

    /// <summary>The vertical limits count down from the content's top instead of up from its bottom.</summary>
    public bool ContentIsTopAligned;

    VisibilityType computedHorizontalScrollBarVisibility = VisibilityType.Collapsed;
    VisibilityType computedVerticalScrollBarVisibility = VisibilityType.Collapsed;
    Size prevChildConstraint;
    float verticalScrollBarWidth;
    float horizontalScrollBarHeight;

    public UIScrollViewer() => drawing = new(this);

    [AlsoNamed("vertical")]
    public ScrollBarVisibilityType VerticalScrollBarVisibility { get; set => Set(ref field, value); } =
        ScrollBarVisibilityType.Visible;

    [AlsoNamed("horizontal")]
    public ScrollBarVisibilityType HorizontalScrollBarVisibility { get; set => Set(ref field, value); } =
        ScrollBarVisibilityType.Auto;

    public ScrollBarLocationType HorizontalScrollBarLocation { get; set => Set(ref field, value); } =
        ScrollBarLocationType.Top;

    /// <summary>What is shown now. To scroll, use <see cref="SetTargetPosition"/>.</summary>
    public Vector2 ScrollPosition { get; set => Set(ref field, value); }

    public SnapLocationType SnapLocation { get; set => Set(ref field, value); }

    public bool SnapToNearestChild { get; set; }

    /// <summary>Together with snapping and a paginating stack panel: a quick swipe turns one page.</summary>
    public bool DetectSwipeSnap { get; set; }

    /// <summary>Counts only for a viewer that is enabled outside any root.</summary>
    public bool ResetScrollOnEnable { get; set; } = true;

    /// <summary>How near to an edge a dragged item begins to push the content.</summary>
    public float DragPushDistance { get; set => Set(ref field, value); } = 50;

    public float DragPushSpeed { get; set => Set(ref field, value); } = 500;

    /// <summary>The four limits bound the part of the content that can be brought into view. NaN: none.</summary>
    public float VerticalLimitMin { get; set => Set(ref field, value); } = float.NaN;

    public float VerticalLimitMax { get; set => Set(ref field, value); } = float.NaN;

    public float HorizontalLimitMin { get; set => Set(ref field, value); } = float.NaN;

    public float HorizontalLimitMax { get; set => Set(ref field, value); } = float.NaN;

    /// <summary>Movement along an axis that does not scroll never takes a touch away from a button.</summary>
    public bool IgnoreDisabledScrollTolerance { get; set; }

    /// <summary>The size to scroll over, for lists that hold only the items in view.</summary>
    public Size ExtentSizeOverride { get; set; }

    public bool ExtentSizeOverrideValid { get; set; }

    /// <summary>Whether the finger must be between the viewer's sides for it to begin following.</summary>
    public bool ConstrainMouseCaptureX { get; set; } = true;

    public bool ConstrainMouseCaptureY { get; set; } = true;

    /// <summary>The viewer's size less its bars.</summary>
    public Size ViewportSize { get; private set; }

    public Size ExtentSize { get; private set; }

    /// <summary>Where the content's slot begins within the viewer's box.</summary>
    public Vector2 ContentOrigin => new(-ScrollPosition.X, ScrollPosition.Y + TopBarHeight);

    /// <summary>1 for each axis that scrolls, 0 for each that does not.</summary>
    public Vector2 ScrollAxes => new(ScrollsHorizontally ? 1 : 0, ScrollsVertically ? 1 : 0);

    bool ScrollsHorizontally => HorizontalScrollBarVisibility != ScrollBarVisibilityType.Disabled;

    bool ScrollsVertically => VerticalScrollBarVisibility != ScrollBarVisibilityType.Disabled;

    bool ShowsHorizontalBar => computedHorizontalScrollBarVisibility == VisibilityType.Visible;

    bool ShowsVerticalBar => computedVerticalScrollBarVisibility == VisibilityType.Visible;

    /// <summary>The room that the shown bars take.</summary>
    Size BarSize =>
        new(ShowsVerticalBar ? verticalScrollBarWidth : 0, ShowsHorizontalBar ? horizontalScrollBarHeight : 0);

    float TopBarHeight => HorizontalScrollBarLocation == ScrollBarLocationType.Top ? BarSize.Height : 0;

    UIStackPanel? Pages => Child.Alive is UIStackPanel { Paginate: true } pages ? pages : null;

    public override bool HandlesScrolling() => true;

    public void SetChildMinMaxForViewport(UIElement? child) => child.Alive?.SetMinMaxFromScrollViewport(this);

    public void InvalidateScrollPosition()
    {
        InvalidateIndicators();
        ApplyScrollPositionToChild();
    }

    /// <summary>Moves the content's slot, which is all that an arrange would change.</summary>
    public void ApplyScrollPositionToChild()
    {
        if (Child == null)
            return;

        var slot = Child.FinalRect;
        Child.RenderOffset = Child.RenderOffset - slot.Min + ContentOrigin;
        Child.FinalRect = new(ContentOrigin, slot.Size);
        Child.InvalidateRender();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        RegisterPropertyChangedSubscribers();
        RecalculateScrollBarSizes();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (Root == null && ResetScrollOnEnable)
            currentPos = targetPos = Vector3.Zero;
        else if (Root != null && Root.CameraUI != null && !Root.CameraUI.Orthographic)
            ClipContents = true;

        EndMouseCapture();
    }

    protected override void OnDisabled()
    {
        drawing.CleanUp(releaseComponents: true, immediate: false);
        base.OnDisabled();
    }

    protected override Size MeasureOverride(Size constraint)
    {
        if (Child == null)
            return Size.Zero;

        computedHorizontalScrollBarVisibility = Shown(HorizontalScrollBarVisibility == ScrollBarVisibilityType.Visible);
        computedVerticalScrollBarVisibility = Shown(VerticalScrollBarVisibility == ScrollBarVisibilityType.Visible);
        var room = ContentConstraint(constraint);
        Child.Measure(room.Less(BarSize));

        // One bar can take so much room that the other is needed too.
        while (ShowNeededBars(Child.DesiredSize, constraint))
            Child.Measure(room.Less(BarSize));

        return new(
            MathF.Min(Child.DesiredSize.Width + BarSize.Width, constraint.Width),
            MathF.Min(Child.DesiredSize.Height + BarSize.Height, constraint.Height));
    }

    protected override Size ArrangeOverride(Size arrangeSize)
    {
        var (viewportBefore, extentBefore) = (ViewportSize, ExtentSize);
        if (Child != null)
        {
            ViewportSize = arrangeSize.Less(BarSize);
            Child.Arrange(new(ContentOrigin, Vector2.Max(Child.DesiredSize.ToVector(), ViewportSize.ToVector())));
            ExtentSize = Child.DesiredSize;
            ClipBorder.Right = (int)BarSize.Width;
            ClipBorder.Top = (int)TopBarHeight;
            ClipBorder.Bottom = (int)(BarSize.Height - TopBarHeight);
        }

        if (ExtentSizeOverrideValid)
            ExtentSize = ExtentSizeOverride;

        if (ExtentSize != extentBefore)
            InvalidateIndicators();

        if (ViewportSize != viewportBefore)
        {
            Invalidate(InvalidateFlags.RenderRecursive | InvalidateFlags.Mesh);
            Pages.Alive?.InvalidateArrange();
        }

        return arrangeSize;
    }

    Size ContentConstraint(Size constraint)
    {
        if (ScrollsHorizontally || ScrollsVertically)
        {
            return prevChildConstraint = new(
                ScrollsHorizontally ? float.PositiveInfinity : constraint.Width,
                ScrollsVertically ? float.PositiveInfinity : constraint.Height);
        }

        // Locking a viewer must not squeeze its content: it keeps the room it had.
        if (prevChildConstraint.Width == 0)
            prevChildConstraint.Width = constraint.Width;

        if (prevChildConstraint.Height == 0)
            prevChildConstraint.Height = constraint.Height;

        return prevChildConstraint;
    }

    /// <returns>Whether a bar has been added.</returns>
    bool ShowNeededBars(Size content, Size room)
    {
        var horizontal = HorizontalScrollBarVisibility == ScrollBarVisibilityType.Auto && !ShowsHorizontalBar
            && content.Width > room.Width;
        var vertical = VerticalScrollBarVisibility == ScrollBarVisibilityType.Auto && !ShowsVerticalBar
            && content.Height > room.Height;
        computedHorizontalScrollBarVisibility = Shown(ShowsHorizontalBar || horizontal);
        computedVerticalScrollBarVisibility = Shown(ShowsVerticalBar || vertical);
        return horizontal || vertical;
    }

    static VisibilityType Shown(bool shown) => shown ? VisibilityType.Visible : VisibilityType.Collapsed;

    static void RegisterPropertyChangedSubscribers()
    {
        if (!FirstRegistration(PropertyChangedSubscriberFlags.UIScrollViewer))
            return;

        Subscribe<UIScrollViewer>(
            [nameof(VerticalScrollBarVisibility), nameof(HorizontalScrollBarVisibility)],
            InvalidateFlags.Measure | InvalidateFlags.Mesh);
        Subscribe<UIScrollViewer>(
            nameof(HorizontalScrollBarLocation),
            InvalidateFlags.Measure | InvalidateFlags.Arrange | InvalidateFlags.RenderRecursive | InvalidateFlags.Mesh);
        Subscribe<UIScrollViewer>([nameof(ScrollPosition), nameof(Scale)], viewer => viewer.InvalidateScrollPosition());
        Subscribe<UIScrollViewer>(nameof(SnapLocation), InvalidateFlags.Arrange);
        Subscribe<UIScrollViewer>(
            [
                nameof(VerticalLimitMin), nameof(VerticalLimitMax),
                nameof(HorizontalLimitMin), nameof(HorizontalLimitMax),
            ],
            viewer => viewer.UpdateViewPosition());
        Subscribe<UIScrollViewer>(nameof(Visibility), viewer => viewer.VisibilityChanged());
        SubscribeToSprites();
    }
}
