/*
 * Moves the mech through its animator: the code sets a strafe value, and root motion carries the
 * body. EvaluateWeight counts down to the rise and, when the fight is not on, eases the strafe to
 * a stop and taunts now and then. BrainAwakeUpdate records the start point during the rise, calls
 * BeginToFight once after it, and then alternates pauses with legs to either side. The squad is
 * held from InitialiseAction until the first short pause has run out.
 */
namespace Dravon;

/// <summary>The mech rises, and then strafes from side to side, with pauses and taunts. Its clips carry it.</summary>
public sealed class AIAction_MechBossMove : MachineAction
{
    const float Reached = 0.1f, HandBackSeconds = 0.25f, SecondsBetweenFinalTaunts = 10;

    static readonly int Strafe = Animator.Hash("Strafe"), SpawnTrigger = Animator.Hash("SpawnTrigger");
    static readonly int Roar = Animator.Hash("Roar"), Taunt = Animator.Hash("Taunt");

    /// <summary>The farthest that it goes from where it rose.</summary>
    public float SideExtents = 4;

    /// <summary>Of its pause after each leg.</summary>
    public float MinDelay = 2, MaxDelay = 3;

    /// <summary>The legs between two taunts; the upper number never comes.</summary>
    public int TauntMin = 3, TauntMax = 5;

    public float Spawndelay;
    public bool SpawnTaunt;

    /// <summary>Until it mocks a squad that fights no more.</summary>
    public float FinalTauntTimer = 2;

    /// <summary>The pace of its rising.</summary>
    public float IntroSpeed = 1.4f;

    float delay;
    int tauntCounter;
    bool triggered, runInitialTaunt, goLeft;
    bool turnPlayerControlOn = true;
    Vector3 vStartPos, vTargetPos;
    float currentStrafe, targetStrafe, strafeVel;

    public override string ActionTokenName => "mechbossmove";

    bool Rises => Mech.Spawning.Has(CurrentState);

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        SetNewDelay();
        SetNewTauntCounter();
        HoldSquad(true);
    }

    public override void LateInit()
    {
        Anim.Alive?.ApplyRootMotion = true;
        EngineObject.Destroy(Anim.Alive?.Get<IKProxy>());
    }

    public override void PostWeaponAdd() => OwnerBrain.Host.SetLayer((int)Layers.User_Bullet_PassThrough, below: true);

    public override int EvaluateWeight()
    {
        OwnerBrain.OkToHitReact = OwnerBrain.OkToShoot = !Rises;
        if (OwnerBrain.IsDead)
            return 0;

        // A negative delay never starts the rise from here; zero starts it at the first
        // evaluation.
        if (!triggered && Spawndelay >= 0)
        {
            if ((Spawndelay -= Clock.Delta) <= 0)
                BeginToRise();
            return ActionWeights.INTRO;
        }

        if (FightIsOn)
            return ActionWeights.BACKGROUND;

        targetStrafe = 0;
        UpdateStrafeAnim();
        // A timer of zero or less from the start turns these taunts off.
        if (FinalTauntTimer > 0 && (FinalTauntTimer -= Clock.Delta) <= 0)
        {
            FinalTauntTimer = SecondsBetweenFinalTaunts;
            DoTaunt();
        }

        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        Anim.Alive?.ApplyRootMotion = true;
        Anim.Alive?.Speed = Rises ? IntroSpeed : 1;
        OwnerBrain.OkToDamage = !Rises;
        if (Rises)
        {
            (vStartPos, runInitialTaunt) = (OwnerBrain.Transform.Position, false);
            // Start point and target are renewed in each step of the rise, so the place where the
            // mech stands at its end becomes the centre of its strafing.
            GetNewTargetPos();
            return;
        }

        // The flag stays false through the rise and BeginToFight sets it, which makes this a
        // single call.
        if (!runInitialTaunt)
            BeginToFight();
        UpdateStrafeAnim();
        if (delay <= 0)
        {
            UpdateMovement();
            return;
        }

        (targetStrafe, delay) = (0, delay - Clock.Delta);
        // The first delay to run out is HandBackSeconds; the flag keeps later pauses from
        // releasing the squad again.
        if (turnPlayerControlOn && delay <= 0)
        {
            turnPlayerControlOn = false;
            HoldSquad(false);
        }
    }

    /// <summary>Its steps: they count only while it is on its way.</summary>
    public override void OnAnimEvent_AIBrainHandler(string s)
    {
        if (targetStrafe == 0 || OwnerBrain.IsDead)
            return;

        if (s == "shake")
            CameraManager.SetShake(duration: 0.5f, magnitude: 5);
        else
            Audio.Post(s, OwnerBrain.Host);
    }

    public override string ActionStatus() => $"{BasicStatus()}\nOK To Shoot {OwnerBrain.OkToShoot}";

    public void DoTaunt()
    {
        Anim.Alive?.SetTrigger(Rng.Range(0, 100) < 50 ? Roar : Taunt);
        (OwnerBrain.FindAIAction("mechbossfire2") as AIAction_MechBossFire2)?.BeginTaunt();
        SetNewTauntCounter();
    }

    static void HoldSquad(bool hold)
    {
        SquadController.Instance.SetSlowMoAllowed(!hold);
        SquadController.Instance.SetMechStartup(hold);
    }

    void SetNewDelay() => delay = Rng.Range(MinDelay, MaxDelay);

    void SetNewTauntCounter() => tauntCounter = Rng.Range(TauntMin, TauntMax);

    void BeginToRise()
    {
        triggered = true;
        Anim.Alive?.SetTrigger(SpawnTrigger);
        Show();
        // Without assigned cards the HUD is left as it is. Cards that are not found are dropped
        // and the rest padded with -1, so levels 3 and 5 give 3, 5, -1, -1.
        if (OwnerBrain.OwnerBuilding.Alive?.ActiveCard?.AssignedFIDs is not { } assigned)
            return;

        // The guns of a Town Hut stand beside it, and are none of its arms.
        HUD_UI2D.ShowMechWeaponLevels([.. assigned
            .Where(id => id.HasPrefix("attributePVE"))
            .Select(id => CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(id)?.Level)
            .OfType<int>().Concat(Enumerable.Repeat(-1, Mech.LatchCount)).Take(Mech.LatchCount)]);
    }

    void BeginToFight()
    {
        (turnPlayerControlOn, runInitialTaunt, delay) = (true, true, HandBackSeconds);
        // Replaces the pass-through layer that PostWeaponAdd gave the mech and what is below it.
        OwnerBrain.Host.SetLayer((int)Layers.User_Enemy, below: true);
        if (SpawnTaunt)
            DoTaunt();
    }

    void GetNewTargetPos()
    {
        goLeft = !goLeft;
        // Sides alternate around vStartPos, not around where the mech stands now. With SideExtents
        // at 4 a target lies 1 to 4 to one side, so the next is 2 to 8 away from it if the mech
        // keeps its facing.
        vTargetPos = vStartPos + OwnerBrain.Transform.Right * ((goLeft ? -1 : 1) * Rng.Range(1, SideExtents));
    }

    void UpdateMovement()
    {
        var aside = OwnerBrain.Transform.ToLocal(vTargetPos).X;
        // Measured along the mech's own right: 0.5 gives 1, -0.5 gives -1, and within 0.1 the leg
        // is done.
        targetStrafe = MathF.Abs(aside) > Reached ? MathF.Sign(aside) : 0;
        if (targetStrafe != 0)
            return;

        Audio.Post("Mech/FS_End_Strafe", OwnerBrain.Host);
        SetNewDelay();
        GetNewTargetPos();
        // Compared before it is lowered: a counter of 3 lets three legs end quietly, and the
        // fourth brings the taunt, which draws a new counter.
        if (tauntCounter-- < 1)
            DoTaunt();
    }

    void UpdateStrafeAnim()
    {
        currentStrafe = Maths.SmoothDamp(currentStrafe, targetStrafe, ref strafeVel, 0.15f);
        Anim.Alive?.SetFloat(Strafe, currentStrafe);
    }
}
