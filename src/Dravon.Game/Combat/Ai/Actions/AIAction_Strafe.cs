namespace Dravon;

/// <summary>Walks to the stand position sideways or backwards, always facing what it fires at.</summary>
public sealed class AIAction_Strafe : AIAction_MoveTo
{
    static readonly int AnimVAR_DirLR = Animator.Hash("DirLR"), AnimVAR_DirFB = Animator.Hash("DirFB");

    /// <summary>Its upper body follows the target too.</summary>
    public bool TrackTarget;

    /// <summary>The share of a change of direction that it makes in one step.</summary>
    public float TurnSpeed = 0.05f;

    float speed;
    Vector3 vDeltaLerp;

    public override string ActionTokenName => "strafe";

    public override void LateInit() => OwnerBrain.VFireAtPos = AIBrainManager.VPlayerPos_Target;

    public override string ActionStatus() => $"{base.ActionStatus()}Dist{DistanceToTarget:0.00}m";

    protected override void UpdateRotation()
    {
        OwnerBrain.OwnerChar.Alive?.RotateTowardsDest(1, OwnerBrain.VFireAtPos, out _);
        if (TrackTarget)
            OwnerBrain.AdjustAimToTargetPoint(OwnerBrain.VFireAtPos, 1, AIBrain.AimRate);

        var body = OwnerBrain.Transform;
        var way = body.DirectionToLocal(OwnerBrain.VStandPos - body.Position).Flat; // in metres, however large he is
        vDeltaLerp = Vector3.LerpClamped(vDeltaLerp, way.Normalized, TurnSpeed);
        speed = Maths.Lerp(speed, way.LengthSquared() > 0.1f ? 1 : 0, TurnSpeed);
        Anim.Alive?.SetFloat(AnimVAR_DirLR, speed * vDeltaLerp.X);
        Anim.Alive?.SetFloat(AnimVAR_DirFB, speed * vDeltaLerp.Z);
    }

    protected override bool UpdateStop() => false;
}
