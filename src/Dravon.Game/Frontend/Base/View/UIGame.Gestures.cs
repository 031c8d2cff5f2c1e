namespace Dravon;

// One finger drags the island along and lets it glide; two bring it nearer and turn it.
public sealed partial class UIGame
{
    // Shares of the way that are made in one step of the usual length.
    const float DragFollow = 0.75f, LiftFollow = 0.08f, TwistFollow = 0.9f, NewSpeedWeight = 0.4f;

    /// <summary>Fingers nearer to their middle than this many pixels have no direction.</summary>
    const float LeastTwistRadius = 0.01f;

    /// <summary>A click of the right button turns the island by less, and does not mean to.</summary>
    const float LeastChange = 1;

    Vector3 touchTargetPosition, initialCameraPosition, dragVelocity;
    Vector2 initialTouchPosition;
    float initialZoomDistance, initialCameraDistance, initialRotateAngle;
    int releaseInertiaTweenID = NoTween;

    void BeginInactive(int previousMode)
    {
        inactiveTime = 0;
        var moved = (InputMode)previousMode is InputMode.DragView
            || (InputMode)previousMode is InputMode.ZoomView
                && Vector3.Distance(Eye.Position, initialCameraPosition) > LeastChange;
        isLed &= !moved;
        if (moved && !(StaysWithBarge && LooksAtSea))
            wayBack = null; // the player has found a view of their own
        if (previousMode != (int)InputMode.DragView)
            return;

        releaseInertiaTweenID = Tween.Value(Host, dragVelocity, Vector3.Zero, FlightSeconds, v => dragVelocity = v)
            .Ease(Ease.OutCubic)
            .Then(() => releaseInertiaTweenID = NoTween)
            .Id;
    }

    void UpdateInactive()
    {
        if (UIRoot.IsModalActive() || UIRoot.IsAnyFloating() || InputManager.TouchActive(0) || PointerMoves())
            inactiveTime = 0;
        else if (wayBack != null && !StaysWithBarge && !TutorialDialog.IsActiveCheap())
            SetLogicMode(InputMode.Return);
        else if (!AwaitsAnswer() && (inactiveTime += Clock.Delta) > IdleTimeout)
            SetLogicMode(InputMode.Idle);

        if (releaseInertiaTweenID != NoTween)
            Eye.Position += dragVelocity * Clock.Delta;
    }

    void EndInactive(int nextMode) => CancelTween(ref releaseInertiaTweenID);

    /// <summary>The player may think as long as they like: the next click must still find what they looked at.</summary>
    bool AwaitsAnswer() =>
        MapEditorManager.LayoutEditorOpen || IsPlacingBuilding || IsAnythingSelected() || UITutorialArrow.IsActive();

    void BeginDragView(int previousMode)
    {
        dragVelocity = Vector3.Zero; // a glide that was stopped by this touch must not go on after it
        if (ScreenPointToGridCell(touchPosition).Alive is { } cell)
        {
            touchTargetPosition = cell.Transform.Position;
        }
        else if (!ScreenPointToTargetPlanePosition(touchPosition, GroundLevel, out touchTargetPosition))
        {
            SetLogicMode(InputMode.Inactive);
            return;
        }

        (initialCameraPosition, initialTouchPosition) = (Eye.Position, touchPosition);
    }

    void UpdateDragView()
    {
        if (TouchCount() != 1)
        {
            SetLogicMode(TouchCount() == 0 ? InputMode.Inactive : InputMode.ZoomView);
            return;
        }

        if (!ScreenPointToTargetPlanePosition(initialTouchPosition, touchTargetPosition.Y, out var from)
            || !ScreenPointToTargetPlanePosition(GetAverageTouchPosition(), touchTargetPosition.Y, out var to))
            return;

        var current = Eye.Position;
        var next = current + (initialCameraPosition - (to - from) - current) * Smoothing(DragFollow);

        // The drag's origin rises too, or the next step would pull the camera down again.
        var lift = (ClearanceLackingAhead() + ClearanceLackingBelow()) * Smoothing(LiftFollow);
        next.Y += lift;
        initialCameraPosition.Y += lift;

        Eye.Position = next;
        var moved = (next - current) with { Y = 0 };
        if (Clock.SmoothDelta > 0)
            dragVelocity = Vector3.Lerp(dragVelocity, moved / Clock.SmoothDelta, NewSpeedWeight);
    }

    float ClearanceLackingAhead()
    {
        if (ScreenPointToGridCell(ScreenCentre, GroundMask, out var ground) == null
            || Vector3.Distance(ground, Eye.Position) >= MinCameraDistance)
            return 0;

        var focus = Eye.Position + Camera3D!.ScreenRay(ScreenCentre).Direction * CameraDistance;
        return MathF.Max(0, ground.Y - focus.Y);
    }

    float ClearanceLackingBelow()
    {
        if (GridCellUnderObject(Camera3D!.Host, GroundMask, out var ground) == null)
            return 0;

        var leastHeight = MinCameraDistance * MathF.Sin(Eye.EulerAngles.X * Maths.DegToRad);
        return MathF.Max(0, leastHeight - (Eye.Position.Y - ground.Y));
    }

    void BeginZoomView(int previousMode)
    {
        CancelTween(ref moveTweenID);
        var middle = GetAverageTouchPosition();
        (initialCameraPosition, initialTouchPosition) = (Eye.Position, middle);

        var height = ScreenPointToGridCell(middle).Alive?.Transform.Position.Y ?? GroundLevel;
        var normal = -Camera3D!.ScreenRay(middle).Direction;
        if (!ScreenPointToTargetPlanePosition(middle, height, out touchTargetPosition)
            || !ScreenPointToTargetPlanePosition(Finger, normal, touchTargetPosition, out var underFinger))
        {
            SetLogicMode(InputMode.Inactive);
            return;
        }

        initialCameraDistance = Vector3.Distance(initialCameraPosition, touchTargetPosition);
        CameraDistance = WithinZoom(initialCameraDistance);
        initialZoomDistance = Vector3.Distance(underFinger, touchTargetPosition);
        var angle = FingerAngle(middle) ?? 0;
        initialRotateAngle = QOR.Math.MakeAngleBiPolar(angle - Eye.LocalEulerAngles.Y * Maths.DegToRad);
    }

    void UpdateZoomView()
    {
        var middle = GetAverageTouchPosition();
        if (TouchCount() < 2)
        {
            if (TouchCount() == 1)
                touchPosition = middle;
            SetLogicMode(TouchCount() == 0 ? InputMode.Inactive : InputMode.DragView);
            return;
        }

        var direction = Camera3D!.ScreenRay(middle).Direction;
        var focus = Eye.Position + direction * initialCameraDistance;
        if (!ScreenPointToTargetPlanePosition(Finger, -direction, focus, out var underFinger))
            return;

        // The ground that lay between the fingers at first stays between them. Fingers on one point tell nothing.
        var spread = Vector3.Distance(underFinger, focus) / initialCameraDistance;
        if (FingerAngle(middle) is not { } angle || spread <= 0)
            return;

        if (initialZoomDistance > 0)
            CameraDistance = WithinZoom(initialZoomDistance / spread, direction);

        var angles = Eye.EulerAngles;
        var wanted = QOR.Math.MakeAngleBiPolar(angle - initialRotateAngle) * Maths.RadToDeg;
        var yaw = Maths.LerpAngle(angles.Y, wanted, Smoothing(TwistFollow));
        Eye.Position = touchTargetPosition - Quaternion.Euler(0, yaw - angles.Y, 0) * direction * CameraDistance;
        Eye.EulerAngles = angles with { Y = yaw };
    }

    float WithinZoom(float distance) => Maths.Clamp(distance, MinCameraDistance, MaxCameraDistance);

    /// <summary>
    /// The bounds hold for the middle of the picture. Towards its upper edge the ground is farther away, and the same
    /// bounds there would make the camera jump as the pinch begins.
    /// </summary>
    float WithinZoom(float distance, Vector3 along)
    {
        var slant = Eye.Forward.Y / along.Y;
        return slant > 0 && float.IsFinite(slant) ? WithinZoom(distance / slant) * slant : WithinZoom(distance);
    }

    /// <returns>Radians; null while the fingers lie on one point.</returns>
    static float? FingerAngle(Vector2 middle)
    {
        var offset = Finger - middle;
        return offset.Length() > LeastTwistRadius ? MathF.Atan2(offset.Y, offset.X) : null;
    }

    static float Smoothing(float share) => MathF.Pow(share, Clock.Delta * Clock.Rate);
}
