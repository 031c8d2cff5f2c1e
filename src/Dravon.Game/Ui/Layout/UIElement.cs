namespace Dravon;

/// <summary>
/// A box in the user interface. Elements form a tree that follows the scene's, and their root measures, arranges
/// and renders only those that have changed.
/// </summary>
/// <remarks>
/// Authored lengths are reference units; all that the passes exchange is multiplied by
/// <see cref="UIManager.DefinitionScalar"/> already. Positions grow to the right and downward.
/// </remarks>
public partial class UIElement : Script
{
    /// <summary>A hidden element keeps its place in the layout, a collapsed one gives it up.</summary>
    public enum VisibilityType { Visible, Hidden, Collapsed }

    public enum HorizontalAlignmentType { Left, Center, Right, Stretch }

    public enum VerticalAlignmentType { Top, Center, Bottom, Stretch }

    public enum HorizontalOffsetType { Left, Right }

    public enum VerticalOffsetType { Top, Bottom }

    public enum MarginModeType { Integer, FloatingPoint }

    public enum FillDirectionType { Solid, LeftToRight, RightToLeft, TopToBottom, BottomToTop, Radial, RadialReverse }

    [Flags]
    public enum CoreFlags
    {
        None = 0,
        MeasureDirty = 1,
        ArrangeDirty = 2,
        RenderDirty = 4,
        MeshDirty = 8,
        NeverMeasured = 16,
        NeverArranged = 32,
        MeasureInProgress = 64,
        ArrangeInProgress = 128,
        ActiveInHierarchy = 256,

        /// <summary>Something further down must be rendered. Without it, a clean subtree is passed over.</summary>
        DirtyBelow = 512,
        DebugOverlapZ = 1 << 28,
    }

    CoreFlags coreFlags = CoreFlags.NeverMeasured | CoreFlags.NeverArranged;

    float offsetX;
    float offsetY;

    // Marked, so that a copy reads its offsets as the original did.
    [Authored]
    bool offsetXFromCode;

    [Authored]
    bool offsetYFromCode;

    [Authored]
    UITransform renderTransform = new();

    /// <summary>A root that takes this element's touches although it lies elsewhere in the scene.</summary>
    public UIRoot? UIRootOverride { get; set; }

    public VisibilityType Visibility { get; set => Set(ref field, value); }

    [AlsoNamed("hAlign")]
    public HorizontalAlignmentType HorizontalAlignment { get; set => Set(ref field, value); } =
        HorizontalAlignmentType.Stretch;

    [AlsoNamed("vAlign")]
    public VerticalAlignmentType VerticalAlignment { get; set => Set(ref field, value); } =
        VerticalAlignmentType.Stretch;

    /// <summary>Brings the element and all below it nearer than its parent.</summary>
    public int ZIndex { get; set => Set(ref field, value); }

    /// <summary>NaN: as wide as the content.</summary>
    public float Width { get; set => Set(ref field, value); } = float.NaN;

    /// <summary>NaN: as high as the content.</summary>
    public float Height { get; set => Set(ref field, value); } = float.NaN;

    /// <summary><see cref="Width"/> and <see cref="Height"/> in one.</summary>
    [AlsoNamed("size")]
    public Size FixedSize
    {
        get => new(Width, Height);
        set => (Width, Height) = (value.Width, value.Height);
    }

    public float MinWidth { get; set => Set(ref field, value); }

    public float MinHeight { get; set => Set(ref field, value); }

    public float MaxWidth { get; set => Set(ref field, value); } = float.PositiveInfinity;

    public float MaxHeight { get; set => Set(ref field, value); } = float.PositiveInfinity;

    public MarginModeType MarginMode { get; set => Set(ref field, value); }

    public Thickness Margin { get; set => Set(ref field, value); } = new();

    /// <summary>Its X, Y, XMax and YMax are the left, top, right and bottom margins.</summary>
    public Rect MarginFloat { get; set => Set(ref field, value); }

    /// <summary>
    /// Leaves the screen's column and reaches to the sides of the window. The parents must fill the column.
    /// </summary>
    public bool Bleed { get; set => Set(ref field, value); }

    /// <summary>In a window that is less wide, <see cref="Bleed"/> does nothing.</summary>
    public float BleedFrom { get; set => Set(ref field, value); }

    /// <summary>The side of a canvas from which <see cref="OffsetX"/> counts.</summary>
    public HorizontalOffsetType HorizontalOffset { get; set => Set(ref field, value); }

    /// <summary>The side of a canvas from which <see cref="OffsetY"/> counts.</summary>
    public VerticalOffsetType VerticalOffset { get; set => Set(ref field, value); }

    /// <summary>
    /// The place on a canvas. Content gives it in reference units. For code, which works it out from screen positions,
    /// an offset from the left is in scaled units.
    /// </summary>
    public float OffsetX
    {
        get => offsetXFromCode || HorizontalOffset == HorizontalOffsetType.Right
            ? offsetX
            : UIUtility.AdjustForDefinition(offsetX);
        set
        {
            (offsetX, offsetXFromCode) = (OffsetX, true);
            Set(ref offsetX, value);
        }
    }

    /// <summary>Like <see cref="OffsetX"/>: for code, an offset from the top is in scaled units.</summary>
    public float OffsetY
    {
        get => offsetYFromCode || VerticalOffset == VerticalOffsetType.Bottom
            ? offsetY
            : UIUtility.AdjustForDefinition(offsetY);
        set
        {
            (offsetY, offsetYFromCode) = (OffsetY, true);
            Set(ref offsetY, value);
        }
    }

    [Runtime]
    public Vector2 OffsetXY
    {
        get => new(OffsetX, OffsetY);
        set
        {
            if (value == OffsetXY)
                return;

            (offsetX, offsetY) = (value.X, value.Y);
            offsetXFromCode = offsetYFromCode = true;
            NotifyPropertyChanged(nameof(OffsetXY));
        }
    }

    public UIDockPanel.DockType Dock { get; set => Set(ref field, value); } = UIDockPanel.DockType.Top;

    public int Row { get; set => Set(ref field, value); }

    public int Column { get; set => Set(ref field, value); }

    public int RowSpan { get; set => Set(ref field, Math.Max(1, value)); } = 1;

    public int ColumnSpan { get; set => Set(ref field, Math.Max(1, value)); } = 1;

    /// <summary>Whether a grid makes its tracks large enough for this element.</summary>
    public bool ContributeToMeasure { get; set => Set(ref field, value); } = true;

    public UITransform RenderTransform => renderTransform;

    public float Angle { get => renderTransform.Angle; set => Set(ref renderTransform.Angle, value); }

    [AlsoNamed("renderRotation")]
    public Vector3 Rotation { get => renderTransform.Rotation; set => Set(ref renderTransform.Rotation, value); }

    public Vector2 Pivot { get => renderTransform.Pivot; set => Set(ref renderTransform.Pivot, value); }

    [AlsoNamed("renderScale")]
    public Vector2 Scale { get => renderTransform.Scale; set => Set(ref renderTransform.Scale, value); }

    public Vector2 Offset { get => renderTransform.Offset; set => Set(ref renderTransform.Offset, value); }

    public Vector2 Skew { get => renderTransform.Skew; set => Set(ref renderTransform.Skew, value); }

    /// <summary>Cuts off what the children draw outside this element's box.</summary>
    public bool ClipContents { get; set => Set(ref field, value); }

    public UIClipper.ClipMethod ClipMethod { get; set => Set(ref field, value); }

    public Transform CachedTransform => Transform;

    public SceneObject CachedSceneObject => Host;

    public bool ReadFlag(CoreFlags flags) => (coreFlags & flags) != 0;

    public void WriteFlag(CoreFlags flags, bool value) => coreFlags = value ? coreFlags | flags : coreFlags & ~flags;

    /// <summary>Removes all handlers of the element's own events.</summary>
    public virtual void ResetAllEvents()
    {
    }

    /// <summary>Does at once what the element would do in its next step.</summary>
    public virtual void ForceUpdate()
    {
    }

    protected override void OnCreated() => RegisterPropertyChangedSubscribers();

    protected override void OnEnabled()
    {
        WriteFlag(CoreFlags.ActiveInHierarchy, true);
        OnZIndexChanged();
        UIRoot.InvalidateDrawOrder();
        if (Root != null && Root.Deactivated)
            return;

        PreviousClipStatus = UIClipper.ClipStatus.Invalid;
        ResetPrevPosition();
        RefreshParentChildRelationships();
        if (Parent != null)
            JoinParent(Parent);

        Invalidate(InvalidateFlags.Measure | InvalidateFlags.Arrange | InvalidateFlags.Render);
        if (Root != null && Root.Is3DUI)
            Scale3DUIZindex();

        WriteFlag(CoreFlags.MeshDirty, true);
        OnRotationChanged();
        ApplyScale();
    }

    protected override void OnDisabled()
    {
        // A deactivated root keeps its queued work for when it comes back.
        if (Root != null && !Root.Deactivated)
            LeaveQueues();

        WriteFlag(CoreFlags.ActiveInHierarchy, false);
    }

    protected override void OnDestroyed()
    {
        LeaveQueues();
        if (Parent != null && Parent.ReadFlag(CoreFlags.ActiveInHierarchy))
            Parent.ForgetChild(this);

        UIManager.ReleaseMeshInfo(this, immediate: false);
        Root.Alive?.ForgetTouchEvents(this);
        Parent = null;
        Root = null;
    }

    void JoinParent(UIElement parent)
    {
        // Below what is collapsed, nothing is laid out until that shows.
        var waits = parent.Visibility == VisibilityType.Collapsed;
        NeverMeasured = waits || parent.NeverMeasured;
        NeverArranged = waits || parent.NeverArranged;
        if (!parent.HasChild(this))
            parent.RefreshParentChildRelationships();

        // The parent goes into the queues first: its passes know the room that this element really gets.
        parent.InvalidateMeasure();
        parent.InvalidateArrange();
    }
}
