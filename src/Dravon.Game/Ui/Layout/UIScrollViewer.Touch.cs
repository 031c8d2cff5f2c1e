namespace Dravon;

public partial class UIScrollViewer
{
    /// <summary>How far a finger goes before it is clear whether it drags across or along.</summary>
    const float DirectionDistance = 10;

    const float SwipeDistance = 25;
    const float SwipeSeconds = 0.5f;

    /// <summary>A finger that has rested this long throws nothing when it lifts.</summary>
    const float RestSeconds = 0.1f;

    const float UnconstrainedReach = 2048;

    bool mouseCaptured;
    Vector3 mouseCaptureStartPos;
    Vector3 mouseCapturePrevPos;
    Vector3 mouseCaptureDragDelta;
    double lastMoveTime;

    /// <summary>The direction of this touch is still open.</summary>
    bool checkPassThrough;

    Vector2 startingInputPos;
    Vector2 startingScrollPos;
    double startInputTime;

    /// <summary>A touch that this viewer was given is down.</summary>
    public bool HasFocus { get; private set; }

    /// <summary>Whether the content follows the finger.</summary>
    public bool GetMouseCaptured() => mouseCaptured;

    public override void OnClick(Vector2 clickPosition)
    {
        base.OnClick(clickPosition);
        HasFocus = checkPassThrough = true;
        startingInputPos = clickPosition;
        startingScrollPos = ScrollPosition;
        startInputTime = Clock.UnscaledNow;
    }

    public override void OnDrag(Vector2 dragPosition)
    {
        base.OnDrag(dragPosition);
        var moved = Vector2.Abs(dragPosition - startingInputPos);
        if (checkPassThrough && moved.Length() > DirectionDistance)
        {
            checkPassThrough = false;
            if (!(moved.X > moved.Y ? ScrollsHorizontally : ScrollsVertically))
            {
                PassTouchOn();
                return;
            }
        }

        UpdateViewPosition();
    }

    public override void OnRelease(Vector2 releasePosition)
    {
        base.OnRelease(releasePosition);
        EndTouch(releasePosition);
    }

    public override void OnLeave(Vector2 releasePosition)
    {
        base.OnLeave(releasePosition);
        EndTouch(releasePosition);
    }

    public void BeginMouseCapture(Vector2 pos = default)
    {
        mouseCaptureStartPos = mouseCapturePrevPos = FingerPosition();
        mouseCaptured = HasFocus = true;
        forceInterp = false;
        damping = HeldDamping;
        ResetVelocity();
        targetPos = ScrollPosition.WithZ(0);
    }

    public void UpdateMouseCapture()
    {
        if (ScrollAxes == Vector2.Zero)
            return;

        var finger = FingerPosition();
        var moved = finger - mouseCapturePrevPos;
        mouseCapturePrevPos = finger;
        mouseCaptureDragDelta = finger - mouseCaptureStartPos;
        targetPos += new Vector3(-moved.X, moved.Y, 0);

        if (moved != Vector3.Zero)
            lastMoveTime = Clock.UnscaledNow;

        var resting = Clock.UnscaledNow - lastMoveTime > RestSeconds;
        velocity = resting ? Vector3.Zero : (-InputManager.TouchVelocity(0).XY * ScrollAxes).WithZ(0);
    }

    public void EndMouseCapture(Vector2 pos = default)
    {
        mouseCaptured = HasFocus = false;
        damping = FreeDamping;
        mouseCaptureDragDelta = Vector3.Zero;
    }

    /// <summary>A screen point as measured from the viewer's top left corner, or from its bottom left.</summary>
    public Vector3 TouchToUIPosition(Vector3 touchPosition, bool invertY) =>
        Get<UICollisionPlane>().Alive?.TouchPositionToPlanePosition(touchPosition, invertY) ?? touchPosition;

    Vector3 FingerPosition() => TouchToUIPosition(InputManager.TouchPosition(0), invertY: false);

    void FollowTouch()
    {
        if (!HasFocus && !mouseCaptured)
            return;

        // No release comes while control events are off, so the finger itself is asked.
        if (!InputManager.TouchActive(0))
        {
            EndMouseCapture();
            return;
        }

        var reach = new Vector2(ConstrainMouseCaptureX ? 0 : 1, ConstrainMouseCaptureY ? 0 : 1) * UnconstrainedReach;
        if (!mouseCaptured && new Rect(-reach, RenderSize.ToVector() + 2 * reach).Contains(FingerPosition().XY))
            BeginMouseCapture();
    }

    void EndTouch(Vector2 position)
    {
        EndMouseCapture();
        var swipe = position.X - startingInputPos.X;
        var turnsPages = SnapToNearestChild && DetectSwipeSnap && Pages != null && RenderSize.Width > 0
            && SnapLocation >= SnapLocationType.HorizontalLeft;
        if (!turnsPages || Clock.UnscaledNow - startInputTime >= SwipeSeconds
            || MathF.Abs(swipe) < UIUtility.AdjustForDefinition(SwipeDistance))
            return;

        var page = MathF.Round(startingScrollPos.X / RenderSize.Width) - MathF.Sign(swipe);
        ResetVelocity();
        SetTargetPosition(new(page * RenderSize.Width, ScrollPosition.Y, 0), immediate: false);
    }

    /// <summary>Gives a drag that this viewer cannot follow to the next viewer behind it.</summary>
    void PassTouchOn()
    {
        if (Root == null || Root.FindScrollViewerBehind(this) is not { Element: UIScrollViewer behind } hit)
            return;

        EndMouseCapture();
        ResetVelocity();
        State = StateType.Normal;
        behind.OnClick(hit.ControlPoint);
        Root.SwitchInputControl(behind);
    }
}
