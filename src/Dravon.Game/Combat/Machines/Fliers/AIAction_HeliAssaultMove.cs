namespace Dravon;

/// <summary>Flies a helicopter from one point of its spawn node to another, banking as it goes.</summary>
public class AIAction_HeliAssaultMove : MachineAction
{
    const float NoSpeedLimit = 99999.9f, Far = 1000;

    static readonly int ExitTrigger = Animator.Hash("ExitTrigger"), ExitDirID = Animator.Hash("ExitDir");

    /// <summary>It leans as a weight would that swings this far below it.</summary>
    static readonly Vector3 Plumb = Vector3.Down * 3;

    public float SpringConstant = 0.75f, SpringInertia = 0.9f;
    public float TiltConstant = 0.001f, TiltInertia = 0.978f;
    public float BankMax = 30, PitchMax = 10;

    /// <summary>How long it heads for one point, whether it gets there or not.</summary>
    public float IdleMin = 2, IdleMax = 5;

    /// <summary>For its animator.</summary>
    public float ExitDir;

    /// <summary>0 keeps its own heading, 1 takes that of its spawn node.</summary>
    public float TiltScale = 1;

    /// <summary>Its loop, with "." for each "/".</summary>
    [AlsoNamed("audio")] public string AudioLoop = "";

    /// <summary>Of a leg that is flown without the spring.</summary>
    public float MoveTime = 2;

    public bool DoLaunch = true, UseMoveSpring = true;
    public float BobRate = 1, BobAmount = 0.01f;

    readonly MovementSpring moveSpring = new(), tiltSpring = new();
    Vector3 vTargetPosition, vStartPosition, vTiltNormalised;
    Quaternion qBank = Quaternion.Identity, qPitch = Quaternion.Identity;
    string sound = "";
    int targetPositionIndex;
    float idleCount, currentMoveTime;

    public override string ActionTokenName => "HeliAssaultMove";

    protected float BobTimer { get; set; }

    protected bool FirstUpdate { get; set; } = true;

    /// <summary>The point that it heads for.</summary>
    protected Vector3 Goal => vTargetPosition;

    protected Transform Craft => OwnerBrain.Transform;

    protected Transform Node => OwnerBrain.SpawnNode == null ? Craft : OwnerBrain.SpawnNode.Transform;

    public override void InitialiseAction()
    {
        Craft.Rotation = Node.Rotation;
        base.InitialiseAction();
        sound = AudioLoop.Replace('.', '/');
        if (DoLaunch)
            targetPositionIndex = 0;
        GetNewPoint(bRandomise: !DoLaunch);
        InitSpring();
        FirstUpdate = true;
        Anim.Alive?.SetFloat(ExitDirID, ExitDir);
    }

    public override int EvaluateWeight()
    {
        Show();
        return ActionWeights.BACKGROUND;
    }

    public override void BrainAwakeUpdate()
    {
        if (FirstUpdate)
        {
            FirstUpdate = false;
            InitSpring();
        }

        // The camera silences all machines as it travels, and this one may have been seen from afar before.
        if (sound.Length > 0 && IsFought && !Audio.IsPlaying(sound, OwnerBrain.Host))
            Audio.Post(sound, OwnerBrain.Host);

        MoveTowardsTarget(UseMoveSpring);
        UpdatePitchAndBanking();
        UpdateBob();
        if (DoLaunch)
            MoveTowardsTarget(UseMoveSpring);
    }

    public override bool ActionProcessHit(HitInfo hitInfo)
    {
        if (!OwnerBrain.IsDead)
            return false;

        Anim.Alive?.SetTrigger(ExitTrigger);
        if (sound.Length > 0)
            Audio.Post(sound, OwnerBrain.Host, AudioAction.Stop);
        return false;
    }

    public override string ActionStatus() => $"{BasicStatus()}\nLaunch?{DoLaunch}";

    /// <summary>Chance picks neither the same point nor the one before it. Without points it hovers at its node.</summary>
    protected virtual void GetNewPoint(bool bRandomise)
    {
        var points = OwnerBrain.SpawnNode.Alive?.PositionPoints;
        var count = points?.Count ?? 0;
        if (bRandomise)
            (targetPositionIndex, DoLaunch) = (targetPositionIndex + (count > 3 ? Rng.Range(1, count - 1) : 1), false);
        HeadFor((count > 0 ? points![targetPositionIndex %= count] : Node).Position);
    }

    protected void HeadFor(Vector3 target) =>
        (vTargetPosition, vStartPosition, currentMoveTime, idleCount) = (target, Craft.Position, 0, Rng.Range(IdleMin, IdleMax));

    protected void InitSpring()
    {
        moveSpring.SetSpringProperties(SpringConstant, SpringInertia);
        moveSpring.InitialiseSpringPosition(Craft.Position);
        tiltSpring.SetSpringProperties(TiltConstant, TiltInertia);
        tiltSpring.InitialiseSpringPosition(Craft.Position + Plumb);
    }

    protected void MoveTowardsTarget(bool bUseSpring)
    {
        var position = moveSpring.UpdateSpring(vTargetPosition, NoSpeedLimit);
        if (!UseMoveSpring || !bUseSpring)
        {
            currentMoveTime += Clock.Delta;
            position = Vector3.Lerp(vStartPosition, vTargetPosition, TurretController.EaseOverTime(currentMoveTime, MoveTime, 2));
        }

        Craft.Position = position;
        vTiltNormalised = tiltSpring.UpdateSpring(position + Plumb, NoSpeedLimit) - (position + Plumb);
        if ((idleCount -= Clock.Delta) < 0)
            GetNewPoint(bRandomise: true);
    }

    protected void UpdatePitchAndBanking()
    {
        Craft.LookAt(Vector3.Lerp(Craft.Position + Craft.Forward.Flat * Far, Node.Position + Node.Forward * Far, TiltScale));

        // Along the node's side, not the world's x: buildings face every way.
        var swing = Maths.Clamp(Vector3.Dot(vTiltNormalised, Node.Right), -2, 2) / 2;
        qBank = Quaternion.SlerpClamped(qBank, Quaternion.Euler(0, 0, swing * BankMax), 0.1f);
        qPitch = Quaternion.SlerpClamped(qPitch, Quaternion.Euler(swing * PitchMax, 0, 0), 0.1f);
        Craft.Rotation *= qBank * qPitch;
    }

    protected void UpdateBob()
    {
        BobTimer += Clock.Delta * BobRate;
        Craft.Position += Vector3.Up * (MathF.Cos(BobTimer) * BobAmount);
    }
}

/// <summary>Keeps a helicopter, and all its other actions, still for a while.</summary>
public sealed class AIAction_HeliAssaultTakeOff : AIAction_HeliAssaultMove
{
    public float InitialDelay = 5;

    float takeOffTimer;
    bool sequenceComplete;

    public override string ActionTokenName => "HeliAssaultTakeOff";

    public override int EvaluateWeight()
    {
        Show();
        RemoveMeFromBrain = sequenceComplete;
        return sequenceComplete ? ActionWeights.FORCE_REMOVE : ActionWeights.FORCE_ACTIVE;
    }

    public override void BrainAwakeUpdate() => sequenceComplete = (takeOffTimer += Clock.Delta) >= InitialDelay;
}
