using static Dravon.TargetMarker;

namespace Dravon;

/// <summary>A guard shoots at the squad's leader and reloads, for as long as his animation lets him.</summary>
public sealed class AIAction_Fire : AIAction
{
    const int Forever = 99999;
    const float Endless = 3600;

    /// <summary>From the last shot of a clip to the reload.</summary>
    const float ReloadPause = 0.75f;

    public static readonly int AnimID_Ammo = Animator.Hash("Ammo");
    public static readonly int AnimID_AimWeight = Animator.Hash("AimWeight");
    public static readonly int AnimID_CrouchFire = Animator.Hash("CrouchFire");

    /// <summary>The kick of one shot.</summary>
    public static readonly int AnimID_Shot = Animator.Hash("Shot");

    static readonly int AnimID_Aim = Animator.Hash("Aim"), AnimID_Reload = Animator.Hash("Reload");

    public static readonly StateSet Firing = new("Fire", "FireB");

    static readonly StateSet FireFamily =
        new("Fire", "Reload", "FireB", "ReloadB", "Taunt", "Throw", "SprintStop", "EnterFireShield");

    static readonly StateSet ReloadFamily = new("Reload", "ReloadB", "Taunt", "Summon");
    static readonly StateSet Unready = new("EnterFireShield", "SpawnAnim", "SprintStop");

    /// <summary>Stands in for a finger when a target is chosen.</summary>
    static Vector3 vRandomScreenPressPos;

    /// <summary>At each stand position; -1 for no limit.</summary>
    public int ClipsToFire = 2;

    /// <summary>It gives up after so many shots, or so many seconds.</summary>
    public int ShootCount = Forever;

    public float FireTime = Endless;
    public bool ForceFace, ForceInitial = true, AimAdjust = true, AlwaysAim, ResetShotsOnExit;

    /// <summary>The radius of the aim's error.</summary>
    public float AccuracyOffset = 1;

    /// <summary>Aims so far in front of the target.</summary>
    public float ForwardOffset;

    /// <summary>The error wanders from shot to shot instead of jumping.</summary>
    public bool AimAccuracyTrack = true;

    /// <summary>The first point of its path from which it may fire.</summary>
    public int FireNode = -1;

    /// <summary>A burst's share of the clip; 0 or less leaves that to the character.</summary>
    public float BurstAggression = -1;

    int currentAmmo, shotsFired;
    float currentFireTime, reloadDelay, reloadTime, aggInitialFireDelay;
    float trackWeight = 1, trackWeightTarget = 1;
    Vector3 vTargetAccuracyOffset, vTargetAccuracyTracker;
    bool addedWeaponCallbacks, initialWeaponReload, firstAwake = true, hasAimed;
    WeaponProjectile? activeWeapon;

    static AIAction_Fire() => GameLoop.OnReset(() => vRandomScreenPressPos = default);

    public override string ActionTokenName => "fire";

    TargetMarker? Target => OwnerBrain.SquadAiming.EnemyTarget;

    bool InReload => ReloadFamily.Has(CurrentState) || ReloadFamily.Has(NextState);

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        WorkIn(AIBrainManager.ActionModes.Fire, new ALM_Fire(this));
        (initialWeaponReload, firstAwake) = (false, true);
        RandomizeScreenPressPos();
    }

    public override void LateInit()
    {
        if (ForceInitial && Fighter.Alive?.EnemyTarget.Alive is { } target)
            Fighter!.RotateTowardsDest(1, target.Transform.Position, out _);
        Fighter.Alive?.Aggression = 1;
        (aggInitialFireDelay, firstAwake) = (Rng.Value, true);
    }

    public override void OnRemove()
    {
        foreach (var weapon in Weapons)
            weapon.Alive?.OnFireEvent -= WeaponFiredCallback_Brain;
    }

    public override int EvaluateWeight()
    {
        if (Target == null || !Target.Host.ActiveInHierarchy)
            UpdateTMAiming();
        if (!addedWeaponCallbacks && Weapons.Count > 0)
            RegisterWeaponFireCallbacks();
        if (DravonGameController.Instance.FightIsOver || OwnerBrain.MoveToPointIndex < FireNode)
            return 0;

        if (shotsFired >= ShootCount || currentFireTime > FireTime)
        {
            Anim.Alive?.SetBool(AnimID_Aim, false);
            return 0;
        }

        if (!FireFamily.Has(CurrentState) || (NextState != 0 && !FireFamily.Has(NextState)))
            return 0;

        Anim.Alive?.SetBool(AnimID_Aim, true);
        return ActionWeights.FIRE;
    }

    public override void BrainAwakeUpdate()
    {
        if (activeWeapon == null || Fighter == null)
        {
            activeWeapon = Fighter.Alive?.GetWeaponProjectile();
            return;
        }

        if (InReload)
            Fighter.StopFireDeterminisitic(true);
        if (firstAwake)
        {
            // Guards who come together must not all reload together.
            if (!initialWeaponReload)
                Fighter.PartialReloadWeaponsForcedInstant(Rng.Range(0.1f, 1));
            Fighter.StartFireDeterminisitic(aggInitialFireDelay, -1);
            (initialWeaponReload, firstAwake) = (true, false);
        }

        currentAmmo = activeWeapon.GetCurrentClipAmmo();
        Anim.Alive?.SetInt(AnimID_Ammo, currentAmmo);
        if (currentAmmo < 1)
            StepReload(Fighter, activeWeapon);
    }

    public override void BrainActiveUpdate()
    {
        currentFireTime += Clock.Delta;
        if (ForceFace && Target != null)
            Fighter.Alive?.RotateTowardsDest(1, Target.Transform.Position, out _);
    }

    public override void BrainLateUpdate()
    {
        if (OwnerBrain.IsDead)
            return;

        trackWeightTarget = InReload || Unready.Has(CurrentState) ? 0 : 1;
        if (trackWeightTarget > 0)
            OwnerBrain.ActivateFireWarning();
        trackWeight = Maths.Lerp(trackWeight, trackWeightTarget, 0.05f);
        if (AimAdjust && AlwaysAim && Fighter.Alive?.EnemyTarget != null)
            AimToTarget();
    }

    public override void BrainActiveLateUpdate()
    {
        if (AimAdjust)
            AimToTarget();
        OwnerBrain.UpdateLookAt((Anim.Alive?.GetFloat(AnimID_AimWeight) ?? 1) * trackWeight);

        // Before it has ever seen the squad its point of aim is the world's origin. A clip that has just been filled
        // waits until the animator has left the reload.
        if ((hasAimed || !AimAdjust) && !InReload && activeWeapon != null && activeWeapon.InReadyState()
            && !activeWeapon.FireAutomatic(OwnerBrain.VFireAtPos))
            activeWeapon.FireSingle(OwnerBrain.VFireAtPos);
    }

    public override void Message_LocationReached(bool lastNode)
    {
        if (activeWeapon != null)
            ShootCount = ClipsToFire < 0 ? Forever : ClipsToFire * activeWeapon.GetClipCapacity();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()} Weight {trackWeight:0.0}/{trackWeightTarget:0.0} Agg{Fighter.Alive?.Aggression}"
        + $" Ammo {currentAmmo} Burst{Fighter.Alive?.ShotsToFire}"
        + (ShootCount == Forever ? "FIRE FOREVER" : $" Shots{shotsFired}/{ShootCount}")
        + (FireTime < Endless ? $" Time{currentFireTime:0.0}/{FireTime:0.0}" : "")
        + OwnerBrain.SquadAiming.TargetStatus();

    static void RandomizeScreenPressPos() => vRandomScreenPressPos = new Vector3(
        Playfield.Left
            + ((vRandomScreenPressPos.X - Playfield.Left + Rng.Range(0f, Playfield.Width / 2)) % Playfield.Width),
        (vRandomScreenPressPos.Y + Rng.Range(0f, Window.Height / 2)) % Window.Height,
        0);

    void UpdateTMAiming()
    {
        RandomizeScreenPressPos();
        var (aiming, body) = (OwnerBrain.SquadAiming, OwnerBrain.Transform);
        aiming.EnemyTarget = SquadAiming.GetBestTargetMarker(
            body.Position, vRandomScreenPressPos, TargetType.SquadLeader, TargetType.SquadLeader, 0);
        aiming.AimingCurrentPos = aiming.AimingTargetPos =
            Target.Alive?.VWorldPos ?? body.Position + body.Forward * 99999.9f;
    }

    void RegisterWeaponFireCallbacks()
    {
        activeWeapon = Weapons[0];
        foreach (var weapon in Weapons)
            weapon.Alive?.OnFireEvent += WeaponFiredCallback_Brain;
        addedWeaponCallbacks = true;
        if (BurstAggression > 0 && activeWeapon != null)
            Fighter.Alive?.BurstCountAI = (int)(activeWeapon.GetClipCapacity() * BurstAggression);
    }

    void StepReload(EnemyBaseController fighter, WeaponProjectile weapon)
    {
        if (InReload)
        {
            reloadTime -= Clock.Delta;
            if (reloadTime > 0)
                return;

            Anim.Alive?.SetBool(AnimID_Reload, false);
            fighter.ReloadWeapons(0.25f);
            (currentAmmo, reloadDelay) = (weapon.GetCurrentClipAmmo(), ReloadPause);
        }
        else if (reloadDelay > 0 && (reloadDelay -= Clock.Delta) <= 0)
        {
            Anim.Alive?.SetBool(AnimID_Reload, true);
            reloadTime = weapon.GetReloadTime();
            UpdateTMAiming();
        }
    }

    void AimToTarget()
    {
        if (Target == null)
            return;

        var point = Target.Get<CharController>().Alive?.GetHeadPos() ?? Target.VWorldPos;
        point += Target.Transform.Forward * ForwardOffset;
        var muzzle = activeWeapon.Alive?.Transform.Position ?? OwnerBrain.Transform.Position;
        var errorShare = Maths.InverseLerp(5, 10, Vector3.Distance(point, muzzle));
        OwnerBrain.SquadAiming.AimingCurrentPos = OwnerBrain.VFireAtPos = point + vTargetAccuracyTracker * errorShare;
        trackWeight = Maths.Lerp(trackWeight, trackWeightTarget, 0.5f);
        OwnerBrain.AdjustAimToTargetPoint(OwnerBrain.VFireAtPos, trackWeight, AIBrain.AimRate);
        hasAimed = true;
    }

    void WeaponFiredCallback_Brain(int numberShotsFired, WeaponProjectile firer)
    {
        if (AimAccuracyTrack)
        {
            vTargetAccuracyTracker = Vector3.Lerp(vTargetAccuracyTracker, vTargetAccuracyOffset, 0.1f);
            if (Vector3.DistanceSquared(vTargetAccuracyTracker, vTargetAccuracyOffset) < 0.1f)
                vTargetAccuracyOffset = Rng.OnSphere * AccuracyOffset;
        }
        else
        {
            vTargetAccuracyTracker = vTargetAccuracyOffset = Rng.OnSphere * AccuracyOffset;
        }

        Anim.Alive?.SetTrigger(AnimID_Shot);
        shotsFired += numberShotsFired;
        currentAmmo = firer.GetCurrentClipAmmo();
        if (currentAmmo < 1)
            AmmoDepleted();
    }

    void AmmoDepleted()
    {
        Fighter.Alive?.StopFireDeterminisitic(true);
        reloadDelay = ReloadPause;
    }

    void ResetOnModeExit()
    {
        if (ResetShotsOnExit)
            shotsFired = 0;
        currentFireTime = 0;
        reloadDelay = ReloadPause; // a reload that is cut short must be asked for again
        Anim.Alive?.SetBool(AnimID_Aim, false);
        Anim.Alive?.SetBool(AnimID_Reload, false);
        Fighter.Alive?.StopFireDeterminisitic(true);
    }

    sealed class ALM_Fire(AIAction_Fire fire) : AIActionLogicMode(fire)
    {
        public override void Begin(int previousMode) => (fire.currentFireTime, fire.shotsFired) = (0, 0);

        public override void End(int nextMode) => fire.ResetOnModeExit();
    }
}
