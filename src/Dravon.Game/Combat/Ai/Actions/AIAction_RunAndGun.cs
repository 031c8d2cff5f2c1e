namespace Dravon;

/// <summary>Fires bursts at the squad while the character is on the move.</summary>
public sealed class AIAction_RunAndGun : AIAction
{
    static readonly int AnimID_Dir = Animator.Hash("LRDir"), AnimID_BeginWithRunTrigger = Animator.Hash("BeginWithRun");

    /// <summary>The speed of its animation, or the two ends of a range for it.</summary>
    public List<float> RunMult = [];

    /// <summary>It is running already when it appears.</summary>
    public bool RunStart = true;

    /// <summary>The first point of its path from which it may fire.</summary>
    public int FireNode = -1;

    int currentAmmo;
    bool armed;

    /// <summary>0 for a target straight ahead, 2 for one behind.</summary>
    float angleToTarget;

    public override string ActionTokenName => "rungun";

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        WorkIn(AIBrainManager.ActionModes.RunAndGun, new ALM_RunAndGun(this));
    }

    public override void LateInit()
    {
        if (RunStart)
            Anim.Alive?.SetTrigger(AnimID_BeginWithRunTrigger);
        if (RunMult.Count > 0)
            Anim.Alive?.Speed = RunMult is [var least, var most, ..] ? Rng.Range(least, most) : RunMult[0];
    }

    public override int EvaluateWeight() => OwnerBrain.IsDead ? 0 : ActionWeights.BACKGROUND;

    public override void BrainAwakeUpdate()
    {
        if (Fighter.Alive?.GetWeaponProjectile().Alive is { } weapon)
        {
            if (!armed)
                Fighter!.SetForcedFireDelay(0, 0);
            (armed, currentAmmo) = (true, weapon.GetCurrentClipAmmo());
        }

        Anim.Alive?.SetInt(AIAction_Fire.AnimID_Ammo, currentAmmo);
        Anim.Alive?.SetBool(AIBrainManager.AnimID_IsAlert, true);
    }

    public override string ActionStatus() =>
        $"{BasicStatus()} Angle {angleToTarget:0.00} {MathF.Acos(angleToTarget) * Maths.RadToDeg:0.00}";

    void AimToTarget()
    {
        var body = OwnerBrain.Transform;
        OwnerBrain.VFireAtPos = AIBrainManager.VPlayerPos_Target;
        var way = (OwnerBrain.VFireAtPos - body.Position).Flat.Normalized;
        angleToTarget = 1 - Vector3.Dot(way, body.Forward.Flat.Normalized);
        var wanted = Vector3.Dot(way, body.Right) > 0 ? -angleToTarget : angleToTarget;
        Anim.Alive?.SetFloat(AnimID_Dir, Maths.Lerp(Anim!.GetFloat(AnimID_Dir), wanted, 0.2f));
        OwnerBrain.AdjustAimToTargetPoint(OwnerBrain.VFireAtPos, 1, AIBrain.AimRate);
    }

    sealed class ALM_RunAndGun(AIAction_RunAndGun run) : AIActionLogicMode(run)
    {
        public override void Update()
        {
            if (OwnerBrain.IsDead)
                return;

            run.AimToTarget();
            if (run.currentAmmo > 0 && OwnerBrain.MoveToPointIndex >= run.FireNode)
                run.Fighter.Alive?.UpdateAimFire(OwnerBrain.VFireAtPos, true);
        }

        public override void End(int nextMode) => run.Anim.Alive?.Speed = 1;
    }
}
