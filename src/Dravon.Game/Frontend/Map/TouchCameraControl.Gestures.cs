/*
 * Moves the camera by one finger, which drags, or by more, which zoom and turn. Each Begin method
 * records the ground point and the starting values, and its Update works out the goal from those,
 * not from the last step, so errors do not add up. The number of touches switches between the two
 * modes, and none leads to Inactive, where the glide uses the dragVelocity left here.
 */
namespace Dravon;

// The ground that the fingers came down on stays under them.
public sealed partial class TouchCameraControl
{
    const float FollowRate = 20, NewSpeedWeight = 0.25f;

    /// <summary>Fingers nearer to their middle than this many pixels have no direction.</summary>
    const float LeastTwistRadius = 0.01f;

    Vector3 touchTargetPosition, initialCameraPosition, dragVelocity;
    Vector2 initialTouchPosition;
    float initialZoomDistance, initialCameraDistance, initialRotateAngle;

    /// <summary>
    /// Share of the remaining way covered in a step: a third at 60 steps a second. The cap stops
    /// long steps from overshooting.
    /// </summary>
    static float Follow => MathF.Min(1, FollowRate * Clock.Delta);

    float HeightAt(Vector2 screenPoint) =>
        ScreenPointToSelectableObject(screenPoint).Alive?.Transform.Position.Y ?? GroundLevel;

    void BeginDragView(int previousMode)
    {
        (initialCameraPosition, initialTouchPosition, dragVelocity) = (Eye.Position, touchPosition, Vector3.Zero);
        if (OnGround(touchPosition, HeightAt(touchPosition)) is { } target)
            touchTargetPosition = target;
        else
            SetLogicMode(InputMode.Inactive);
    }

    void UpdateDragView()
    {
        if (InputManager.TouchCount != 1)
        {
            SetLogicMode(InputManager.TouchCount == 0 ? InputMode.Inactive : InputMode.ZoomView);
            return;
        }

        var height = touchTargetPosition.Y;
        // Both points are projected through the present camera onto one plane, so the camera's own
        // movement cancels out. A ray that misses gives null, and a zero step would break the
        // division below.
        if (OnGround(Finger, height) - OnGround(initialTouchPosition, height) is not { } dragged || Clock.Delta <= 0)
            return;

        var step = (initialCameraPosition - dragged - Eye.Position) * Follow;
        Eye.Position += step;
        // A quarter of the new speed is mixed in, so one jerky step hardly alters the glide.
        dragVelocity = Vector3.Lerp(dragVelocity, step.Flat / Clock.Delta, NewSpeedWeight);
        CameraUserModified = true;
    }

    void BeginZoomView(int previousMode)
    {
        var middle = UIGame.GetAverageTouchPosition();
        if (OnGround(middle, HeightAt(middle)) is not { } target
            || OnPlane(Finger, -Camera3D!.ScreenRay(middle).Direction, target) is not { } underFinger)
        {
            SetLogicMode(InputMode.Inactive);
            return;
        }

        touchTargetPosition = target;
        initialCameraDistance = Vector3.Distance(Eye.Position, target);
        initialZoomDistance = Vector3.Distance(underFinger, target);
        initialRotateAngle = AngleOf(Finger - middle) - Eye.EulerAngles.Y;
    }

    void UpdateZoomView()
    {
        var middle = touchPosition = UIGame.GetAverageTouchPosition();
        if (InputManager.TouchCount < 2)
        {
            SetLogicMode(InputManager.TouchCount == 0 ? InputMode.Inactive : InputMode.DragView);
            return;
        }

        var direction = Camera3D!.ScreenRay(middle).Direction;
        // Measured at the starting distance, not the present one, so the spread depends on the
        // fingers alone. Twice the spread halves the distance: 100 becomes 50.
        var focus = Eye.Position + direction * initialCameraDistance;
        if (Vector2.Distance(Finger, middle) <= LeastTwistRadius
            || OnPlane(Finger, -direction, focus) is not { } underFinger)
            return;

        // A pinch that begins beyond the bounds, as it does near the top of the picture, must not make the camera jump.
        var distance = Maths.Clamp(
            initialCameraDistance * initialZoomDistance / Vector3.Distance(underFinger, focus),
            MathF.Min(CameraMinDistance, initialCameraDistance), MathF.Max(CameraMaxDistance, initialCameraDistance));
        var angles = Eye.EulerAngles;
        // With yaw 30 and fingers at 50 degrees, the stored angle is 20. Fingers at 60 then ask
        // for yaw 40, a turn of 10.
        var turn = Maths.DeltaAngle(angles.Y, AngleOf(Finger - middle) - initialRotateAngle);
        Eye.Position = Vector3.Lerp(
            Eye.Position, touchTargetPosition - Quaternion.Euler(0, turn, 0) * direction * distance, Follow);
        Eye.EulerAngles = angles with { Y = angles.Y + turn * Follow };
        CameraUserModified = true;
    }

    static float AngleOf(Vector2 offset) => MathF.Atan2(offset.Y, offset.X) * Maths.RadToDeg;
}
