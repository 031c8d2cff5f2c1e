namespace Dravon;

/// <summary>A habit of a turret, laid over its plain aim. It sits beside an <see cref="AttackPatternManager"/>.</summary>
public abstract class AttackPattern : Script
{
    public enum ActivationState
    {
        None,
        Activating,
        DeActivating,
        Active,
        Inactive,
    }

    public enum RandomUpdateType
    {
        Constant,
        OnShot,

        /// <summary>Each shot revives a movement that dies down between them.</summary>
        OnShotInterp,
    }

    const float FadePerStep = 0.3f;

    /// <summary>Below this weight it counts as faded out.</summary>
    protected const float Faded = 0.01f;

    public bool EnableMe = true;
    [AlsoNamed("activationState")] public ActivationState State;
    public float ActivationWeight;

    /// <summary>A bool of the animator without which it is not active.</summary>
    public string ActiveOnAnimParameterString = "";

    /// <summary>A float of the animator that scales it.</summary>
    public string WeightAnimVariableString = "CurveAttackPatternWeight";

    /// <summary>A turret without an animator needs false here, or the pattern has no weight.</summary>
    public bool WeightInvert = true;

    /// <summary>What it is switched by; without any, by every name.</summary>
    public List<string> PatternName = [];

    /// <summary>The names of the turrets that it works for; without any, for all.</summary>
    public List<string> AppliesTo = [];

    [AlsoNamed("randomUpdateType")] public RandomUpdateType Renewal;

    int activeOnAnimParameterID, weightAnimVariableID;
    bool isOnTarget;

    public float Weight { get; private set; }

    protected AttackPatternManager? ApManager { get; private set; }

    protected bool AnimatorAllows => activeOnAnimParameterID == 0 || (Anim.Alive?.GetBool(activeOnAnimParameterID) ?? true);

    Animator? Anim => ApManager.Alive?.Anim;

    protected override void OnCreated()
    {
        if ((ApManager = Get<AttackPatternManager>()) == null)
            return;

        ApManager.RegisterAttackPattern(this);
        (activeOnAnimParameterID, weightAnimVariableID) = (Id(ActiveOnAnimParameterString), Id(WeightAnimVariableString));

        static int Id(string name) => name.Length > 0 ? Animator.Hash(name) : 0;
    }

    protected override void OnStep()
    {
        Fade();
        var animated = weightAnimVariableID != 0 && Anim != null ? Anim.GetFloat(weightAnimVariableID) : 1;
        Weight = (WeightInvert ? 1 - animated : animated) * ActivationWeight;
    }

    public bool WorksFor(string turretName) => AppliesTo.Count == 0 || AppliesTo.Contains(turretName);

    public void SetActivation(bool activating) =>
        (EnableMe, State) = (true, activating ? ActivationState.Activating : ActivationState.DeActivating);

    public void SetOnTarget(bool onTarget) => isOnTarget = onTarget;

    public virtual bool IsActive() => isOnTarget && AnimatorAllows && EnableMe;

    public virtual void ActiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust)
    {
    }

    /// <summary>It is switched on, but the turret is not on its target.</summary>
    public virtual void InactiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust)
    {
    }

    public virtual void OnShotFired(int shotsFired)
    {
    }

    public virtual void OnReload(TurretController turret)
    {
    }

    protected Quaternion Weighted(float pitch, float facing) =>
        Quaternion.SlerpClamped(Quaternion.Identity, Quaternion.Euler(pitch, facing, 0), Weight);

    void Fade()
    {
        switch (State)
        {
            case ActivationState.Activating:
                (ActivationWeight, EnableMe) = (Maths.Lerp(ActivationWeight, 1, FadePerStep), true);
                State = ActivationWeight > 1 - Faded ? ActivationState.Active : State;
                break;
            case ActivationState.DeActivating:
                (ActivationWeight, EnableMe) = (Maths.Lerp(ActivationWeight, 0, FadePerStep), false);
                State = ActivationWeight < Faded ? ActivationState.None : State;
                break;
            case ActivationState.Active:
                ActivationWeight = 1;
                break;
            case ActivationState.Inactive:
                (ActivationWeight, EnableMe) = (0, false);
                break;
            case ActivationState.None:
                break;
        }
    }
}

/// <summary>Holds the barrel off its target, up or down.</summary>
public sealed class AttackPatternAimHigh : AttackPattern
{
    /// <summary>As all pitch, it counts downwards.</summary>
    public float AimHighAngle = 45;

    public override bool IsActive() => AnimatorAllows && EnableMe;

    public override void ActiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust) =>
        qPitchAdjust *= Quaternion.Euler(AimHighAngle * Weight, 0, 0);

    public override void InactiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust) =>
        ActiveUpdateAttackPattern(ref qFaceAdjust, ref qPitchAdjust);
}

/// <summary>Lets a waiting turret look about.</summary>
public sealed class AttackPatternInactive : AttackPattern
{
    public float RetargetDelayMin = 3, RetargetDelayMax = 5;

    float? retargetDelay;
    AIBrain? brain;

    public override void ActiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust)
    {
        if ((retargetDelay -= Clock.Delta) > 0)
            return;

        if (retargetDelay != null && ApManager.Alive?.TurretController.Alive is { } turret)
        {
            if ((brain = brain.Alive ?? Get<AIBrain>()).Alive?.SpawnNode.Alive is not { Transform: var node })
                return;

            var aside = Rng.OnSphere * new Vector3(50, 30, 50) + Vector3.Up * 25;
            turret.SetNewTargetPosition(node.Position + node.Forward * 100 + aside, resetAiming: true);
        }

        retargetDelay = Rng.Range(RetargetDelayMin, RetargetDelayMax);
    }

    public override void InactiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust) =>
        ActiveUpdateAttackPattern(ref qFaceAdjust, ref qPitchAdjust);
}

/// <summary>Jerks the aim for one step: in every step, or at each shot.</summary>
public sealed class AttackPatternRandom : AttackPattern
{
    public float FaceAngleRandom = 10, PitchAngleRandom = 10;

    Quaternion qRandomFace, qRandomPitch;
    bool applyRandomMovement;

    public override void ActiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust)
    {
        if (Renewal == RandomUpdateType.Constant)
            UpdateRandomAngles();
        if (applyRandomMovement)
            (qFaceAdjust, qPitchAdjust) = (qFaceAdjust * qRandomFace, qPitchAdjust * qRandomPitch);
        applyRandomMovement = false;
    }

    public override void OnShotFired(int shotsFired)
    {
        if (Renewal == RandomUpdateType.OnShot)
            UpdateRandomAngles();
    }

    void UpdateRandomAngles()
    {
        qRandomFace = Weighted(0, Rng.Range(-FaceAngleRandom, FaceAngleRandom));
        qRandomPitch = Weighted(Rng.Range(-PitchAngleRandom, PitchAngleRandom), 0);
        applyRandomMovement = true;
    }
}

/// <summary>Swings the turret from side to side, on its target or not.</summary>
public sealed class AttackPatternSweep : AttackPattern
{
    public float SweepAngle = 5;

    /// <summary>Radians of the swing's phase in a second.</summary>
    public float SweepRate = 10;

    /// <summary>The share of its pace that it loses in each second after a shot.</summary>
    public float DieOffRate;

    float timer, influence = 1;

    public override void ActiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust)
    {
        if (Renewal == RandomUpdateType.OnShotInterp)
            influence = Maths.Clamp01(influence - DieOffRate * Clock.Delta);
        if (Renewal != RandomUpdateType.OnShot)
            timer += Clock.Delta * SweepRate * influence;

        qFaceAdjust *= Weighted(0, MathF.Sin(timer) * SweepAngle);
        if (Weight < Faded)
            timer = 0;
    }

    public override void InactiveUpdateAttackPattern(ref Quaternion qFaceAdjust, ref Quaternion qPitchAdjust) =>
        ActiveUpdateAttackPattern(ref qFaceAdjust, ref qPitchAdjust);

    public override void OnShotFired(int shotsFired)
    {
        influence = 1;
        if (Renewal == RandomUpdateType.OnShot)
            timer += Clock.Delta * SweepRate;
    }
}

/// <summary>Has the turret aim somewhat beside its target, anew after each reload.</summary>
public sealed class AttackPatternTargetOffset : AttackPattern
{
    public Vector3 VOffsetMin, VOffsetMax;

    public override void OnReload(TurretController turret) => turret.VTargetOffset = GetNewRandomOffset();

    Vector3 GetNewRandomOffset() =>
        Vector3.Lerp(VOffsetMin, VOffsetMax, new Vector3(Rng.Value, Rng.Value, Rng.Value));
}
