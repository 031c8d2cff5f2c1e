namespace Dravon;

// The target goes where it is sent, also beyond the limits. The view follows it exactly within them, and eases
// toward them from outside: that makes the elastic edge.
public partial class UIScrollViewer
{
    // Shares of the remaining way that the view covers in a step.
    const float HeldDamping = 0.9f;
    const float FreeDamping = 0.1f;
    const float WheelDamping = 0.25f;

    /// <summary>The share of its speed that a coasting list keeps from step to step.</summary>
    const float VelocityDecay = 0.9f;

    const float MovingSpeed = 50;
    const float RestingSpeed = 0.01f;

    /// <summary>Reference units for one notch of the wheel.</summary>
    const float WheelStep = 120;

    Vector3 targetPos;
    Vector3 currentPos;
    Vector3 velocity;
    float damping = FreeDamping;

    /// <summary>The view eases toward the target also within the limits.</summary>
    bool forceInterp;

    // The content's bounds as scroll positions, and the viewport that they go with.
    Vector2 panelMin;
    Vector2 panelMax;
    float viewWidth;
    float viewHeight;

    public bool Moving => GetIsMoving(MovingSpeed);

    /// <summary>The child nearest to the snap location, while the viewer snaps.</summary>
    public UIElement? NearestChildElement { get; private set; }

    /// <summary>How far the view is beyond that child, in its widths.</summary>
    public float NearestChildDistance
    {
        get
        {
            var width = NearestChildElement.Alive?.RenderSize.Width ?? 0;
            return width == 0 ? 0 : (ScrollPosition.X - NearestChildElement!.RenderOffset.X) / width;
        }
    }

    public Vector3 GetTargetPosition() => targetPos;

    public Vector3 GetCurrentPosition() => currentPos;

    public bool GetIsMoving(float tolerance) => velocity.Length() > tolerance;

    public void ResetVelocity() => velocity = Vector3.Zero;

    /// <summary>Stops where it is.</summary>
    public void VisibilityChanged()
    {
        ResetVelocity();
        targetPos = currentPos;
    }

    public void SetTargetPosition(Vector3 pos, bool immediate)
    {
        UpdateViewExtents();
        targetPos = pos;
        forceInterp = !immediate;
        damping = mouseCaptured ? HeldDamping : FreeDamping;
        if (immediate)
            currentPos = ClampPos(pos);

        UpdateViewPosition();
    }

    /// <summary>Jumps there, and eases back from there if that is beyond the limits.</summary>
    public void SetFocusPosition(Vector3 pos)
    {
        SetTargetPosition(pos, immediate: false);
        currentPos = targetPos;
    }

    /// <summary>Brings an item of that size at that position to the middle of the view.</summary>
    public void SetFocusPositionCentred(Vector3 pos, Vector3 size)
    {
        UpdateViewExtents();
        SetFocusPosition(pos + new Vector3(size.X - viewWidth, size.Y - viewHeight, 0) / 2);
    }

    /// <summary>Whether the content is longer than the viewport on an axis that scrolls.</summary>
    public bool HasRoomToScroll(bool vertically) => vertically
        ? ScrollsVertically && ExtentSize.Height > ViewportSize.Height
        : ScrollsHorizontally && ExtentSize.Width > ViewportSize.Width;

    /// <param name="notches">Positive ones lead toward the beginning of the content.</param>
    public void ScrollByWheel(float notches)
    {
        var vertically = HasRoomToScroll(vertically: true);
        var step = SnapToNearestChild && NearestChildElement != null
            ? NearestChildElement.FinalRect.Size * MathF.Sign(notches)
            : new Vector2(UIUtility.AdjustForDefinition(WheelStep) * notches);
        ResetVelocity();
        targetPos = ClampPos(ClampPos(targetPos) + (vertically ? new Vector3(0, step.Y, 0) : new(-step.X, 0, 0)));
        forceInterp = true;
        damping = WheelDamping;
    }

    public override void ForceUpdate()
    {
        if (this != null)
            OnStep();
    }

    public void UpdateViewExtents()
    {
        var extent = ExtentSizeOverrideValid ? ExtentSizeOverride : ExtentSize;
        (viewWidth, viewHeight) = (ViewportSize.Width, ViewportSize.Height);
        panelMin = new(0, -MathF.Max(extent.Height, viewHeight));
        panelMax = new(extent.Width, 0);
    }

    public void UpdateViewPosition()
    {
        var seconds = UIManager.GetDeltaTime();
        var steps = seconds * Clock.Rate;
        if (mouseCaptured)
            UpdateMouseCapture();

        if (!HasFocus && velocity != Vector3.Zero)
        {
            targetPos += velocity * seconds;
            velocity *= GetIsMoving(RestingSpeed) ? MathF.Pow(VelocityDecay, steps) : 0;
        }

        var goal = ClampPos(targetPos);
        var beyondLimits = (goal.XY - targetPos.XY) * ScrollAxes != Vector2.Zero;
        goal.X = ScrollsHorizontally ? goal.X : ScrollPosition.X;
        goal.Y = ScrollsVertically ? goal.Y : ScrollPosition.Y;
        currentPos = (beyondLimits || forceInterp) && !currentPos.Near(goal, within: 0.05f)
            ? Vector3.Lerp(goal, currentPos, MathF.Pow(1 - damping, steps))
            : goal;
        ScrollPosition = currentPos.XY;

        if (SnapToNearestChild)
            FindNearestChildElement(setTargetPos: !mouseCaptured && !Moving);
    }

    /// <summary>Keeps a position within the limits, which a finger on the content can stretch.</summary>
    public Vector3 ClampPos(Vector3 position)
    {
        var contentHeight = -panelMin.Y;
        var stretch = Vector2.Min(
            Vector2.Abs(mouseCaptureDragDelta.XY),
            new(viewWidth * 0.5f, viewHeight * (contentHeight <= viewHeight ? 0.25f : 0.5f)));

        var left = MathF.Max(Or(HorizontalLimitMin, 0), panelMin.X);
        var right = MathF.Min(Or(HorizontalLimitMax, float.MaxValue), MathF.Max(viewWidth, panelMax.X));
        position.X = Limit(position.X, left - stretch.X, right - viewWidth + stretch.X);

        if (ContentIsTopAligned)
        {
            var top = MathF.Min(-Or(VerticalLimitMax, 0), panelMax.Y);
            var bottom = MathF.Max(-Or(VerticalLimitMin, contentHeight), panelMin.Y);
            position.Y = MathF.Min(MathF.Max(position.Y, bottom + viewHeight - stretch.Y), top + stretch.Y);
        }
        else
        {
            var top = MathF.Min(panelMin.Y + Or(VerticalLimitMax, float.MaxValue), panelMax.Y);
            var bottom = panelMin.Y + MathF.Max(Or(VerticalLimitMin, 0), 0);
            position.Y = Limit(position.Y, bottom + viewHeight - stretch.Y, top + stretch.Y);
        }

        return position;

        static float Or(float limit, float unset) => float.IsNaN(limit) ? unset : limit;
    }

    /// <param name="setTargetPos">Also head for that child, unless the view is on its way to somewhere further.</param>
    public void FindNearestChildElement(bool setTargetPos)
    {
        var panel = Host.Below<UIStackPanel>(inactive: false);
        if (panel == null)
            return;

        NearestChildElement = null;
        var least = float.PositiveInfinity;
        foreach (var child in panel.Children)
        {
            if (child == null || !child.Host.Active || child.Visibility == VisibilityType.Collapsed)
                continue;

            var distance = Vector2.DistanceSquared(SnapPositionOf(child), ScrollPosition);
            if (distance < least)
                (NearestChildElement, least) = (child, distance);
        }

        if (!setTargetPos || NearestChildElement == null)
            return;

        var halfChild = panel.Along(NearestChildElement.RenderSize.ToVector()) / 2;
        if (((ScrollPosition - ClampPos(targetPos).XY) * ScrollAxes).Length() < halfChild)
        {
            targetPos = SnapPositionOf(NearestChildElement).WithZ(0);
            forceInterp = true;
            ResetVelocity();
        }
    }

    protected override void OnStep()
    {
        UpdateViewExtents();
        FollowTouch();

        // Under a finger, it is the drag events that move the view.
        if (!HasFocus && GetIsVisibleInHierarchy())
            UpdateViewPosition();
    }

    Vector2 SnapPositionOf(UIElement child)
    {
        Vector2 anchor = SnapLocation switch
        {
            SnapLocationType.VerticalTop or SnapLocationType.HorizontalLeft => new(0, 0),
            SnapLocationType.VerticalCenter => new(0, 0.5f),
            SnapLocationType.VerticalBottom => new(0, 1),
            SnapLocationType.HorizontalCenter => new(0.5f, 0),
            SnapLocationType.HorizontalRight => new(1, 0),
        };
        var shift = child.RenderOffset - anchor * (RenderSize.ToVector() - child.RenderSize.ToVector());
        return new(shift.X, -shift.Y);
    }
}
