namespace Dravon;

// The two eased axes. A target that moves without a reset is followed at once when the ease is over.
public sealed partial class TurretController
{
    public enum AimOrder
    {
        FacingAndPitch,
        FacingThenPitch,
        PitchThenFacing,
        FacingOnly,
        PitchOnly,

        /// <summary>It moves both axes, but always counts as on target.</summary>
        Static,
    }

    static readonly int CurvePitchInfluence = Animator.Hash("CurvePitchInfluence");

    /// <summary>Without it, what the patterns have added is taken off twice in each step.</summary>
    public bool AnimationTurret = true;

    public float PitchAnimInfluence = 1;
    [AlsoNamed("aimOrder")] public AimOrder Order = AimOrder.FacingThenPitch;
    public float AimingAtAngleTolerance = 0.01f;
    public float TurnTime = 2, TurnDelay, TurnEasing = 2;
    public float PitchTime = 2, PitchDelay, PitchEasing = 2;

    /// <summary>If set, it is the target.</summary>
    public Transform? TrackingTarget;

    public Vector3 VTargetPosition, VTargetOffset;
    public bool TurrentControllerAlive = true;

    /// <summary>Logs every step of both eases.</summary>
    public bool DebugMe;

    Quaternion qFacing = Quaternion.Identity, qPitch = Quaternion.Identity;
    Quaternion qFaceAdjust = Quaternion.Identity, qPitchAdjust = Quaternion.Identity;
    Vector3 firepointOffset;
    bool bAimFacing, bAimPitch;
    bool firstTurnUpdate = true;
    float turnAngleStart, newTurnStartAngle, turnTimer, turnDelayTimer;
    float pitchTimer, pitchDelayTimer;

    /// <summary>The degrees that it has still to turn; -1 before its first step.</summary>
    public float AimingAngleOffset { get; private set; } = -1;

    public Vector3 TargetPosition => TrackingTarget.Alive?.Position ?? VTargetPosition + VTargetOffset;

    /// <summary>An S from 0 to 1, the steeper in its middle the greater <paramref name="k"/> is.</summary>
    public static float EaseNormalised(float x, float k)
    {
        x = Maths.Clamp01(x);
        var rise = MathF.Pow(x, k);
        return rise / (rise + MathF.Pow(1 - x, k));
    }

    /// <summary>What takes no time is done.</summary>
    public static float EaseOverTime(float timer, float time, float k) => EaseNormalised(time > 0 ? timer / time : 1, k);

    /// <param name="resetAiming">Both axes begin a new ease from where they are.</param>
    public void SetNewTargetPosition(Vector3 position, bool resetAiming)
    {
        VTargetPosition = position;
        if (resetAiming)
            OnNewModeActivate();
    }

    public void OnNewModeActivate()
    {
        ResetPitchParams();
        ResetFacingParams();
    }

    public void ResetPitchParams() => (pitchTimer, pitchDelayTimer, bAimPitch) = (0, PitchDelay, false);

    public void ResetFacingParams() =>
        (turnTimer, turnAngleStart, turnDelayTimer, bAimFacing) = (0, newTurnStartAngle, TurnDelay, false);

    public void SetAimMode(AimOrder order) => Order = order;

    public bool GetOnTarget() => Order switch
    {
        AimOrder.PitchOnly => bAimPitch,
        AimOrder.FacingOnly => bAimFacing,
        AimOrder.FacingAndPitch or AimOrder.FacingThenPitch or AimOrder.PitchThenFacing => bAimFacing && bAimPitch,
        _ => true,
    };

    public bool IsAimingAtTarget() => AttackPatternManager.Alive?.BOnTarget ?? true;

    public float GetCurrentFacingAngle() => YawObject.Alive?.EulerAngles.Y ?? 0;

    public float GetCurrentPitchAngle() => PitchObject.Alive?.EulerAngles.X ?? 0;

    void RestWhereItPoints()
    {
        newTurnStartAngle = GetCurrentFacingAngle();
        ResetFacingParams();
        if (PitchObject == null)
            return;

        if (FirePointObject != null)
            firepointOffset = FirePointObject.Position - PitchObject.Position;
        SetNewTargetPosition(Ahead(PitchObject), resetAiming: true);
    }

    void Aim()
    {
        if (anim != null && anim.Controller != null)
            PitchAnimInfluence = 1 - anim.GetFloat(CurvePitchInfluence);

        var patterns = AttackPatternManager.Alive is { Enabled: true } ? AttackPatternManager : null;
        if (patterns != null)
        {
            var (face, pitch) = (Quaternion.Inverse(qFaceAdjust), Quaternion.Inverse(qPitchAdjust));
            Adjust(face, pitch);
            if (!AnimationTurret)
                Adjust(face, pitch);
        }

        StepFacing();
        StepPitch();
        Pose();
        AttackPatternManager.Alive?.SetIsOnTarget(GetOnTarget());
        if (patterns == null)
            return;

        patterns.TurretController = this;
        patterns.ProcessAttackPatterns(TurretName, out qFaceAdjust, out qPitchAdjust);
        Adjust(qFaceAdjust, qPitchAdjust);
    }

    void Adjust(Quaternion face, Quaternion pitch)
    {
        YawObject.Alive?.LocalRotation *= face;
        PitchObject.Alive?.LocalRotation *= pitch;
    }

    void StepFacing()
    {
        if (YawObject == null || Order == AimOrder.PitchOnly || (Order == AimOrder.PitchThenFacing && !bAimPitch))
            return;

        if (turnDelayTimer > 0)
            turnDelayTimer -= Clock.Delta;
        else
            bAimFacing = EasedRotationOverTime_Facing(YawObject, AimingAtAngleTolerance);
    }

    void StepPitch()
    {
        // It is added to the bone's pose: the last one, left standing, would tip a waiting barrel on and on.
        qPitch = anim == null ? Quaternion.Identity : qPitch;
        if (PitchObject == null || Order == AimOrder.FacingOnly || (Order == AimOrder.FacingThenPitch && !bAimFacing))
            return;

        if (pitchDelayTimer > 0)
            pitchDelayTimer -= Clock.Delta;
        else
            bAimPitch = EasedRotationOverTime_Pitch(PitchObject, AimingAtAngleTolerance);
    }

    void Pose()
    {
        if (YawObject == PitchObject)
        {
            YawObject.Alive?.Rotation = Quaternion.SlerpClamped(Quaternion.Identity, qFacing * qPitch, PitchAnimInfluence);
            return;
        }

        YawObject.Alive?.Rotation = qFacing;
        PitchObject.Alive?.LocalRotation *= Quaternion.SlerpClamped(Quaternion.Identity, qPitch, PitchAnimInfluence);
    }

    bool EasedRotationOverTime_Facing(Transform bone, float tolerance)
    {
        if (firstTurnUpdate)
            (newTurnStartAngle, firstTurnUpdate) = (GetCurrentFacingAngle(), false);

        var target = (TargetPosition - bone.Position).Heading;
        (newTurnStartAngle, _, AimingAngleOffset) =
            Ease("face", turnAngleStart, target, EaseOverTime(turnTimer, TurnTime, TurnEasing));
        if (AimingAngleOffset > tolerance && turnTimer < TurnTime)
            turnTimer += Clock.Delta;
        qFacing = Quaternion.Euler(0, newTurnStartAngle, 0);
        return AimingAngleOffset < tolerance;
    }

    bool EasedRotationOverTime_Pitch(Transform bone, float tolerance)
    {
        var way = TargetPosition - bone.Rotation * firepointOffset - bone.Position;
        var target = MathF.Atan2(-way.Y, way.Flat.Length()) * Maths.RadToDeg;
        pitchTimer = MathF.Min(pitchTimer + Clock.Delta, PitchTime);
        var (_, moved, error) = Ease("pitch", GetCurrentPitchAngle(), target, EaseOverTime(pitchTimer, PitchTime, PitchEasing));
        qPitch = Quaternion.Euler(moved, 0, 0);
        return error < tolerance;
    }

    (float Angle, float Moved, float Error) Ease(string axis, float start, float target, float share)
    {
        var delta = Maths.DeltaAngle(start, target);
        var angle = Maths.DeltaAngle(0, start + delta * share);
        var error = MathF.Abs(Maths.DeltaAngle(angle, target));
        if (DebugMe)
        {
            Log.Info(
                $"start {axis} {start} target {target} delta {delta} normal {share} final angle {angle} deltaToFinalAngle {error}");
        }

        return (angle, delta * share, error);
    }
}
