namespace Dravon;

/// <summary>A control by which the finger moves an element about. It changes the offset, never the layout.</summary>
public class UIDragControl : UIControl
{
    public enum DragAxisType { X, Y, XY }

    readonly EaseValue releaseEaseValue = new();
    float releaseTimer;
    int oldZIndex;

    /// <summary>Where in the root the finger would have to be for the target's offset to be zero.</summary>
    Vector2 dragStartPosition;

    static UIDragControl() => Subscribe<UIDragControl>(nameof(ReleaseEaseType), control => control.UpdateEaseType());

    public DragAxisType DragAxis { get; set => Set(ref field, value); } = DragAxisType.XY;

    /// <summary>What is moved instead of the control, which is its handle then.</summary>
    public UIElement? DragRootElement { get; set => Set(ref field, value); }

    /// <summary>Lifts the target above its neighbours until it has come to rest.</summary>
    public int DragZOffset { get; set => Set(ref field, value); }

    /// <summary>Whether the target eases back to its place when it is let go.</summary>
    public bool ReleaseReset { get; set => Set(ref field, value); } = true;

    public EasingFunctions.EaseType ReleaseEaseType { get; set => Set(ref field, value); } =
        EasingFunctions.EaseType.QuadEaseInOut;

    public float ReleaseDuration { get; set => Set(ref field, value); } = 0.5f;

    public bool ConstrainToDragParent { get; set => Set(ref field, value); } = true;

    public UIElement DragTarget => DragRootElement.Alive ?? this;

    /// <summary>The offset from which the target eases back.</summary>
    [Runtime]
    public Vector2 ReleaseOffset { private get; set; }

    /// <summary>Where the control is on its way across its container, from 0 at the top left to 1.</summary>
    [Runtime]
    public Vector2 NormalisedPosition
    {
        get
        {
            var (position, travel) = PlaceInContainer();
            return new(travel.X > 0 ? position.X / travel.X : 0, travel.Y > 0 ? position.Y / travel.Y : 0);
        }

        set
        {
            var (position, travel) = PlaceInContainer();
            var move = value * travel - position;
            DragTarget.Offset += new Vector2(travel.X > 0 ? move.X : 0, travel.Y > 0 ? move.Y : 0)
                / UIManager.DefinitionScalar;
        }
    }

    public override bool CanRaycastThrough() => false;

    public override void OnClick(Vector2 clickPosition)
    {
        base.OnClick(clickPosition);
        var target = DragTarget;
        dragStartPosition = InRoot(clickPosition) - target.Offset * UIManager.DefinitionScalar;

        // Caught on its way back, it is still lifted from last time.
        if (releaseTimer <= 0)
            oldZIndex = target.ZIndex;

        releaseTimer = 0;
        target.ZIndex = oldZIndex + DragZOffset;
    }

    public override void OnDrag(Vector2 dragPosition)
    {
        var target = DragTarget;
        var axes = new Vector2(DragAxis == DragAxisType.Y ? 0 : 1, DragAxis == DragAxisType.X ? 0 : 1);
        var offset = Contain(target, (InRoot(dragPosition) - dragStartPosition) * axes);

        // What the list scrolls by is taken off again, so that the target stays under the finger.
        var scrolled = PushScrollViewer(target, offset, axes);
        dragStartPosition += scrolled;
        target.Offset = Contain(target, offset - scrolled) / UIManager.DefinitionScalar;
    }

    public override void OnRelease(Vector2 releasePosition)
    {
        base.OnRelease(releasePosition);
        BeginReturn();
    }

    public override void OnLeave(Vector2 releasePosition)
    {
        base.OnLeave(releasePosition);
        BeginReturn();
    }

    public override void ForceUpdate()
    {
        if (this != null)
            OnStep();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        UpdateEaseType();
    }

    protected override void OnStep()
    {
        if (releaseTimer <= 0)
            return;

        releaseTimer = MathF.Max(0, releaseTimer - UIManager.GetDeltaTime());
        if (releaseTimer == 0)
            DragTarget.ZIndex = oldZIndex;

        var share = releaseEaseValue.Calculate(ReleaseDuration - releaseTimer, ReleaseDuration);
        DragTarget.Offset = Vector2.LerpClamped(ReleaseOffset, Vector2.Zero, share);
    }

    void UpdateEaseType() => releaseEaseValue.SetType(ReleaseEaseType);

    void BeginReturn()
    {
        if (ReleaseReset)
            (ReleaseOffset, releaseTimer) = (DragTarget.Offset, ReleaseDuration);
    }

    /// <summary>The control's own coordinates move with it; the root's stand still.</summary>
    Vector2 InRoot(Vector2 position) => position + UIUtility.CalculateRenderRect(this, uiSpace: true).Min;

    /// <summary>Of a target that is larger than its parent, the far edge stays inside.</summary>
    Vector2 Contain(UIElement target, Vector2 offset)
    {
        if (!ConstrainToDragParent || target.Parent == null)
            return offset;

        var travel = target.Parent.RenderSize.ToVector() - target.RenderSize.ToVector();
        return Vector2.Min(Vector2.Max(offset, -target.RenderOffset), travel - target.RenderOffset);
    }

    /// <returns>Zeros without a container.</returns>
    (Vector2 Position, Vector2 Travel) PlaceInContainer()
    {
        var container = ConstrainToDragParent ? DragRootElement.Alive?.Parent : Root;
        return container == null
            ? default
            : (CornerWithin(this, container), container.RenderSize.ToVector() - RenderSize.ToVector());
    }

    /// <summary>
    /// Scrolls the viewer around the target, the faster the nearer the target is to one of its edges.
    /// </summary>
    /// <returns>How far its content has moved, y downward.</returns>
    static Vector2 PushScrollViewer(UIElement target, Vector2 offset, Vector2 axes)
    {
        var viewer = target.Parent.Alive?.FindSelfOrAncestor<UIScrollViewer>();
        if (viewer == null || viewer.DragPushDistance <= 0)
            return Vector2.Zero;

        var band = UIUtility.AdjustForDefinition(viewer.DragPushDistance);
        var near = CornerWithin(target.Parent, viewer) + target.RenderOffset + offset;
        var far = viewer.RenderSize.ToVector() - near - target.RenderSize.ToVector();
        var push = axes * new Vector2(Strength(near.X, far.X), Strength(near.Y, far.Y));
        if (push == Vector2.Zero)
            return push;

        push *= UIUtility.AdjustForDefinition(viewer.DragPushSpeed) * UIManager.GetDeltaTime();
        var before = viewer.ContentOrigin;
        var wanted = viewer.ScrollPosition + new Vector2(-push.X, push.Y);
        viewer.SetTargetPosition(viewer.ClampPos(wanted.WithZ(0)), immediate: true);
        return viewer.ContentOrigin - before;

        float Strength(float toNearEdge, float toFarEdge)
        {
            var depth = Maths.Clamp01(1 - (toFarEdge < band ? toFarEdge : toNearEdge) / band);
            return toFarEdge < band ? -depth * depth : depth * depth;
        }
    }

    static Vector2 CornerWithin(UIElement? element, UIElement ancestor)
    {
        var corner = Vector2.Zero;
        for (; element != null && element != ancestor; element = element.Parent)
            corner += element.RenderOffset + element.Offset * UIManager.DefinitionScalar;

        return corner;
    }
}
