/*
 * Each motion belongs to an input mode, and SetLogicMode passes from one to the next. Inactive
 * lets the drag's velocity run out and counts the seconds without input; past IdleTimeout it
 * raises IdleTimeoutEvent or, if nobody listens, enters Idle. Idle blends from the pose saved on
 * entry into an orbit, and back after a touch. inactiveTime is shared: a waiting time in Inactive,
 * the position on the orbit in Idle.
 */
namespace Dravon;

// Where the camera goes by itself: the glide after a drag, the swing to a pose, the circling of an idle screen.
public sealed partial class TouchCameraControl
{
    const float GlideSeconds = 0.75f, BlendSeconds = 0.5f, BlendReach = 200;
    const float OrbitPitch = 45, OrbitDistance = 80, OrbitRadiansPerSecond = 0.2f, OrbitReleaseSeconds = 0.2f;

    Tween? glide, orbitBlend;
    Pose blendSource, blendTarget;
    float cameraBlendTime;

    Vector3 inactiveCameraPosition;
    Quaternion inactiveCameraRotation;
    /// <summary>
    /// Share of the orbit in the idle pose: 0 is the saved pose, 1 the orbit.
    /// </summary>
    float interpValue;

    /// <summary>Seconds since the touch that ends the circling; null before it.</summary>
    float? idleWaitRelease;

    /// <returns>False for parallel lines.</returns>
    public static bool ClosestPointsOnTwoLines(
        Vector3 point1, Vector3 direction1, Vector3 point2, Vector3 direction2, out float s, out float t)
    {
        // s and t count in lengths of their directions and may be negative. From (0,0,0) along
        // (0,0,1) and from (5,0,5) along (-1,0,0), both come to 5, and the lines meet at (0,0,5).
        var (a, b, e) = (direction1.LengthSquared(), Vector3.Dot(direction1, direction2), direction2.LengthSquared());
        var (c, f) = (Vector3.Dot(direction1, point1 - point2), Vector3.Dot(direction2, point1 - point2));
        var determinant = a * e - b * b;
        var meet = MathF.Abs(determinant) > 0.00001f;
        (s, t) = meet ? ((b * f - c * e) / determinant, (a * f - c * b) / determinant) : (0, 0);
        return meet;
    }

    /// <summary>Swings around what both poses look at, rather than sliding straight there.</summary>
    public void CameraBlendTo(Vector3 position, Quaternion rotation)
    {
        if (Camera3D == null)
            return;

        // The mode changes before the eye is read, because leaving Idle puts the eye back at its
        // saved pose.
        SetLogicMode(InputMode.CameraBlendTo);
        var ahead = rotation * Vector3.Forward;
        // The shared focus must lie ahead of both poses and nearer than 400. Distances of 150 and
        // 450 fail that, so both become 200 and each pose gets its own focus.
        if (!ClosestPointsOnTwoLines(Eye.Position, Eye.Forward, position, ahead, out var from, out var to)
            || MathF.Min(from, to) <= 0 || MathF.Max(from, to) >= 2 * BlendReach)
            from = to = BlendReach;

        blendSource = new(Eye.Position + Eye.Forward * from, Eye.Rotation, from);
        blendTarget = new(position + ahead * to, rotation, to);
        (cameraBlendTime, CameraUserModified) = (0, false);
    }

    void UpdateBlend()
    {
        // Capped, so that the last step lands on the target and the equality test below can hold.
        cameraBlendTime = MathF.Min(cameraBlendTime + Clock.Delta, BlendSeconds);
        var share = Ease.InOutQuad(cameraBlendTime / BlendSeconds);
        Eye.Rotation = Quaternion.Slerp(blendSource.Rotation, blendTarget.Rotation, share);
        // Uses the rotation just set, so the eye stays behind the moving focus.
        Eye.Position = Vector3.Lerp(blendSource.Focus, blendTarget.Focus, share)
            - Eye.Forward * float.Lerp(blendSource.Distance, blendTarget.Distance, share);
        if (cameraBlendTime == BlendSeconds)
            SetLogicMode(InputMode.Inactive);
    }

    void BeginInactive(int previousMode)
    {
        inactiveTime = 0;
        if (previousMode == (int)InputMode.DragView)
            glide =
                Tween.Value(Host, dragVelocity, Vector3.Zero, GlideSeconds, v => dragVelocity = v).Ease(Ease.OutCubic);
    }

    void UpdateInactive()
    {
        if (glide is { Running: true })
            Eye.Position += dragVelocity * Clock.Delta;
        if ((inactiveTime += Clock.Delta) <= IdleTimeout)
            return;

        // Starts the count again, so the event comes once per timeout and an orbit begins at angle
        // 0.
        inactiveTime = 0;
        if (IdleTimeoutEvent == null)
            SetLogicMode(InputMode.Idle);
        else
            IdleTimeoutEvent();
    }

    void StopGlide() => glide?.Cancel();

    void BeginIdle(int previousMode)
    {
        (inactiveCameraPosition, inactiveCameraRotation, idleWaitRelease, interpValue) =
            (Eye.Position, Eye.Rotation, null, 0);
        BlendOrbit(1);
    }

    void UpdateIdle()
    {
        // Begun anew with each round: after days of it, the time could no longer grow by single steps.
        inactiveTime = (inactiveTime + Clock.Delta) % (MathF.Tau / OrbitRadiansPerSecond);
        var turned = inactiveTime * OrbitRadiansPerSecond * Maths.RadToDeg;
        var rotation = Quaternion.Euler(OrbitPitch, -turned, 0);
        var position = new Vector3(6.72f, GroundLevel, -140.9f) - rotation * Vector3.Forward * OrbitDistance;
        Eye.Position = Vector3.Lerp(inactiveCameraPosition, position, interpValue);
        Eye.Rotation = Quaternion.Slerp(inactiveCameraRotation, rotation, interpValue);

        // Null plus a number stays null, so before the first touch the test below is false. A
        // finger held down keeps the value at 0.
        idleWaitRelease = InputManager.TouchCount > 0 ? 0 : idleWaitRelease + Clock.Delta;
        // Waiting for the running blend also keeps the way back from being started again in each
        // step.
        if (idleWaitRelease > OrbitReleaseSeconds && orbitBlend is { Running: false })
            BlendOrbit(0).Then(() => SetLogicMode(InputMode.Inactive));
    }

    /// <summary>
    /// However Idle ends, the camera is back where it was on entry; after a full blend back it is
    /// already there.
    /// </summary>
    void EndIdle(int nextMode)
    {
        orbitBlend?.Cancel();
        (Eye.Position, Eye.Rotation) = (inactiveCameraPosition, inactiveCameraRotation);
    }

    Tween BlendOrbit(float to) =>
        orbitBlend = Tween.Value(Host, interpValue, to, GlideSeconds, share => interpValue = share).Ease(Ease.OutCubic);

    readonly record struct Pose(Vector3 Focus, Quaternion Rotation, float Distance);
}
