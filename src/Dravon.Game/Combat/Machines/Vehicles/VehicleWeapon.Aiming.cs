namespace Dravon;

public sealed partial class VehicleWeapon
{
    public enum CurveType
    {
        None,
        Curve,
        Line,
        Point,
    }

    public bool DoYawRot = true, DoPitchRot = true;

    /// <summary>Without it the barrel lies level with its mount; a separate yaw pivot still turns.</summary>
    public bool EnableAiming = true;

    /// <summary>The seconds that turn and tilt lag behind: less is faster, and a negative time snaps.</summary>
    public float RotationSpeed = 0.75f, RotationSpeedPitch = 0.75f;

    /// <summary>Degrees above the target.</summary>
    public float AimHigh;

    public Transform? TargetObject;
    public Vector3 VTargetPosition, VTargetPositionOffset;
    public bool HasTargetPosition;

    /// <summary>Turns the points of the aim curve.</summary>
    public Quaternion QCurveRot = Quaternion.Identity;

    public float NormalizedCurveValue;

    /// <summary>The progress that the actions report is not taken.</summary>
    public bool CurveUsesTimer;

    /// <summary>What the aim curve lies around; without one, the target.</summary>
    public Transform? ParentObject;

    readonly Curve targetCurve = new();
    CurveType curveType;
    Vector3 vtargetPoint1, vtargetPoint2;
    Vector3? vCurvePos;
    Vector3 vTargetVelYaw, vTargetVelPitch;

    /// <summary>One step of a turn time on its way to another: it falls fast and rises slowly.</summary>
    public static float BlendTime(float current, float target) => Maths.Lerp(current, target, current > target ? 0.25f : 0.1f);

    protected override void OnStep()
    {
        if (TargetObject != null || HasTargetPosition)
        {
            if ((PitchObject == null || PitchObject == YawObject) && DoPitchRot && DoYawRot)
                AimSinglePivot();
            else
                AimSeparatePivots(instant: false);
        }

        NormalizedCurveValue = Maths.Clamp(NormalizedCurveValue, 0.01f, 0.99f);
        vCurvePos = CurvePoint(NormalizedCurveValue) is { } point ? QCurveRot * point : null;
    }

    public void SetTargetObject(Transform? target, Vector3 offset = default) =>
        (TargetObject, VTargetPositionOffset) = (target, offset);

    /// <summary>A fixed point that it was given stays its target.</summary>
    public void ClearTargetObject() => TargetObject = null;

    /// <param name="forceAiming">It is there at once.</param>
    public void SetTargetPosition(Vector3 point, bool forceAiming)
    {
        (VTargetPosition, HasTargetPosition) = (point, true);
        if (forceAiming)
            AimSeparatePivots(instant: true);
    }

    public void FixCurrentAimPosition() => SetTargetPosition(VTargetPosition, forceAiming: true);

    public float GetTurnSpeed() => RotationSpeed;

    public float GetPitchSpeed() => RotationSpeedPitch;

    /// <summary>A negative time changes nothing.</summary>
    public void SetYawSpeed(float yaw) => RotationSpeed = yaw < 0 ? RotationSpeed : yaw;

    /// <inheritdoc cref="SetYawSpeed"/>
    public void SetPitchSpeed(float pitch) => RotationSpeedPitch = pitch < 0 ? RotationSpeedPitch : pitch;

    /// <param name="pitch">Negative for the same as <paramref name="yaw"/>.</param>
    public void SetTurnSpeeds(float yaw, float pitch) => (RotationSpeed, RotationSpeedPitch) = (yaw, pitch < 0 ? yaw : pitch);

    /// <summary>Only a rig with a single pivot follows it.</summary>
    public void SetupTargetCurve(List<Vector3> points, bool loop)
    {
        if (points is [var only])
        {
            (curveType, vtargetPoint1) = (CurveType.Point, only);
        }
        else if (points is [var from, var to])
        {
            (curveType, vtargetPoint1, vtargetPoint2) = (CurveType.Line, from, to);
        }
        else if (points.Count > 2)
        {
            curveType = CurveType.Curve;
            targetCurve.SetControlPoints([.. points]);
        }

        targetCurve.LoopFlag = loop;
    }

    public void SetCurvePatternNormalizedValue(float value) => NormalizedCurveValue = CurveUsesTimer ? NormalizedCurveValue : value;

    Vector3? CurvePoint(float progress) => curveType switch
    {
        CurveType.Curve => targetCurve.Position(progress, out var segment) is var point && segment != -1 ? point : null,
        CurveType.Line => Vector3.Lerp(vtargetPoint1, vtargetPoint2, progress),
        CurveType.Point => vtargetPoint1,
        CurveType.None => null,
    };

    Vector3 TargetPoint() => VTargetPosition = TargetObject.Alive?.Position ?? VTargetPosition;

    float Rise(Vector3 way) => way.Flat.Length() * MathF.Tan(AimHigh * Maths.DegToRad);

    void AimSinglePivot()
    {
        if (YawObject == null)
            return;

        var point = TargetPoint();
        if (vCurvePos is { } onCurve)
            point = (ParentObject.Alive?.Position ?? point) + onCurve;
        var way = point + VTargetPositionOffset - YawObject.Position;
        way = !EnableAiming && YawObject.Parent != null ? YawObject.Parent.Forward : way + Vector3.Up * Rise(way);
        if (way == Vector3.Zero)
            return;

        var (now, wanted) = (YawObject.EulerAngles, Quaternion.Look(way).EulerAngles);
        YawObject.Rotation = Quaternion.Euler(
            Maths.SmoothDampAngle(now.X, wanted.X, ref vTargetVelYaw.X, RotationSpeedPitch),
            Maths.SmoothDampAngle(now.Y, wanted.Y, ref vTargetVelYaw.Y, RotationSpeed),
            Maths.SmoothDampAngle(now.Z, wanted.Z, ref vTargetVelYaw.Z, RotationSpeed));
    }

    void AimSeparatePivots(bool instant)
    {
        var point = TargetPoint() + VTargetPositionOffset;
        if (YawObject != null && DoYawRot && (point - YawObject.Position).Flat is var level && level != Vector3.Zero)
        {
            var yaw = instant
                ? level.Heading
                : Maths.SmoothDampAngle(YawObject.EulerAngles.Y, level.Heading, ref vTargetVelYaw.Y, RotationSpeed);
            YawObject.Rotation = Quaternion.Euler(0, yaw, 0);
        }

        if (PitchObject == null || !DoPitchRot)
            return;

        var way = !EnableAiming && PitchObject.Parent != null ? PitchObject.Parent.Forward : point - PitchObject.Position;
        if (way == Vector3.Zero)
            return;

        var pitch = -MathF.Atan2(way.Y + Rise(way), way.Flat.Length()) * Maths.RadToDeg;
        if (!instant)
            pitch = Maths.SmoothDampAngle(PitchObject.EulerAngles.X, pitch, ref vTargetVelPitch.X, RotationSpeedPitch);
        PitchObject.LocalRotation = Quaternion.Euler(pitch, 0, 0);
    }
}
