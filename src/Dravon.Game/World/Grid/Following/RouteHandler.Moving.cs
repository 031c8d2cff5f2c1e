namespace Dravon;

public sealed partial class RouteHandler
{
    const float AnimMoveBlendRate = 2;
    const float RouteMoveBlendRate = 2;

    /// <summary>The owner's stride sets the pace. Otherwise the route does, and the stride is added on top.</summary>
    public bool AnimDrivesRouteStep { get; set; } = true;

    public float AnimMoveSpeed { get; set; }

    public float AnimMoveSpeedTarget { get; set; }

    public float RouteMoveSpeed { get; set; }

    public float RouteMoveSpeedTarget { get; set; }

    static float PerSecond => Clock.Delta > 0 ? 1 / Clock.Delta : 0;

    public static float UpdateMoveSpeed(float current, float target, float rate) =>
        Maths.MoveTowards(current, target, Clock.Delta * rate);

    public void UpdateAnimMoveSpeed() =>
        AnimMoveSpeed = UpdateMoveSpeed(AnimMoveSpeed, AnimMoveSpeedTarget, AnimMoveBlendRate);

    public void UpdateRouteMoveSpeed() =>
        RouteMoveSpeed = UpdateMoveSpeed(RouteMoveSpeed, RouteMoveSpeedTarget, RouteMoveBlendRate);

    public void UpdateRouteForCamera(out RouteLocation location)
    {
        UpdateRouteMoveSpeed();
        StepRoute();
        GetRouteLocationFromSection(out location);
        Adopt(location);
        UpdateGridLocation();
    }

    /// <summary>One step of an owner that walks the route by itself.</summary>
    public void UpdateRoute(SceneObject? owner, Animator? animator)
    {
        if (owner == null)
            return;

        if (animator != null && AnimDrivesRouteStep)
            RouteMoveSpeed = RouteMoveSpeedTarget = animator.DeltaPosition.Length() * PerSecond;
        else
            UpdateRouteMoveSpeed();

        StepRoute();
        ApplyRouteMovement(owner, out var velPos, out var velRot);
        ApplyMovement(owner, animator, velPos, velRot);
        UpdateGridLocation();
    }

    public void StepRoute()
    {
        var distance = Vector3.Distance(positionerSource.Pos, positionerTarget.Pos);
        if (distance > 0)
            SectionBlend += RouteMoveSpeed * Clock.Delta / distance;
    }

    /// <summary>The velocities that bring the owner onto its place within this step.</summary>
    public void ApplyRouteMovement(SceneObject? owner, out Vector3 velPos, out Vector3 velRot)
    {
        velPos = velRot = Vector3.Zero;
        if (owner == null)
            return;

        Adopt(LocationInFormation());
        var turn = QOR.Math.AngleDiff(owner.Transform.EulerAngles.Y * Maths.DegToRad, currLocation.MoveYaw);
        velPos = (currLocation.Pos - owner.Transform.Position) * PerSecond;
        velRot = Vector3.Up * (turn * Maths.RadToDeg * PerSecond);
    }

    public void ApplyMovement(SceneObject? owner, Animator? animator, Vector3 velPos, Vector3 velRot)
    {
        if (owner == null)
            return;

        var (stride, sway) = animator != null && !AnimDrivesRouteStep
            ? (animator.DeltaPosition, animator.DeltaRotation)
            : (Vector3.Zero, Quaternion.Identity);
        owner.Transform.LocalRotation *= Quaternion.Euler(velRot * Clock.Delta) * sway;
        owner.Transform.LocalPosition += stride + velPos * Clock.Delta;
    }

    public void UpdateGridLocation()
    {
        if (SectionBlend >= 1 && Section is { } section)
            GridLocation = section.Location;
    }
}
