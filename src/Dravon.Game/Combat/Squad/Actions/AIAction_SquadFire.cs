using GameMode = Dravon.DravonGameController.GameMode;

namespace Dravon;

/// <summary>The other way to shoot: the active member fires at what the finger points at, while it is down.</summary>
public sealed class AIAction_SquadFire : AIAction_SquadMember
{
    static bool mainPlayerReloading;

    /// <summary>From the last shot until he ducks. The active member always takes the shortest time.</summary>
    public float DuckDelayMin = 0.5f, DuckDelayMax = 0.75f;

    AIAction_SquadReload? reloadAction;
    float duckDelay;

    public override string ActionTokenName => "squadfire";

    public bool MayDuck => duckDelay <= 0;

    public bool IsReloading => reloadAction is { ActiveReloading: true };

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        WorkIn(AIBrainManager.ActionModes.Fire, new ALM_SquadFire(this));
        reloadAction = OwnerBrain.FindAIAction("squadreload") as AIAction_SquadReload;
    }

    public override void PostWeaponAdd() => Weapons.FirstOrDefault().Alive?.OnFireEvent += WeaponFiredCallback_Brain;

    public override void OnRemove() => Weapons.FirstOrDefault().Alive?.OnFireEvent -= WeaponFiredCallback_Brain;

    public override int EvaluateWeight()
    {
        if (IsActiveSquadMember())
            UpdatePlayerStats(AIBrain.Press(0));
        UpdateTMAiming();
        if (Mode == GameMode.Complete || !IsActiveSquadMember())
        {
            StopFiringWeapons(hideMuzzleFlash: false);
            return 0;
        }

        if (Mode != GameMode.SectionPlay || ActiveBuilding.Alive is not { Destroying: false })
            return 0;

        OwnerBrain.SetOwnerBuilding(fallbackToActiveBuilding: true);
        return OwnerBrain.IsDead ? 0 : ActionWeights.BACKGROUND;
    }

    public override void BrainUpdate() => duckDelay -= Clock.Delta;

    public override void BrainLateUpdate() =>
        OwnerBrain.UpdateLookAt(Anim.Alive?.GetFloat(AIAction_Fire.AnimID_AimWeight) ?? 1);

    public override string ActionStatus() => BasicStatus() + OwnerBrain.SquadAiming.TargetStatus();

    /// <summary>The others keep their heads down while the active member reloads.</summary>
    public bool InReload()
    {
        if (reloadAction != null && IsActiveSquadMember())
            mainPlayerReloading = IsReloading;
        return reloadAction != null && (IsReloading || mainPlayerReloading);
    }

    public void ResetDuckDelay() =>
        duckDelay = IsActiveSquadMember() ? DuckDelayMin : Rng.Range(DuckDelayMin, DuckDelayMax);

    /// <summary>Fires each weapon that is ready, and says whether there was one.</summary>
    internal bool FireReadyWeapons()
    {
        var any = false;
        foreach (var weapon in Weapons)
        {
            if (weapon == null || IsReloading || !IsWeaponReady(weapon))
                continue;

            weapon.TransitionFire = !OwnerBrain.SquadFiring.CanOverrideAnims;
            weapon.RemoteTransform = weapon.TransitionFire ? weapon.WeaponTipLocator.Alive?.Transform : null;
            weapon.FireMultiple(OwnerBrain.SquadAiming.AimingCurrentPos, 1);
            any = true;
        }

        return any;
    }

    internal void StopMainWeapon() => Silence(Fighter.Alive?.GetWeaponProjectile(), hideMuzzleFlash: false);

    /// <summary>An enemy right under the finger wins; otherwise the aim snaps to a marker close by.</summary>
    void UpdateTMAiming()
    {
        var aiming = OwnerBrain.SquadAiming;
        if (aiming.UpdateAimingRaycast(OwnerBrain.Host, checkForDirectHit: true))
            return;

        var near = SquadAiming.GetBestTargetMarker(
            OwnerBrain.Transform.Position, Playfield.Hold(InputManager.TouchPosition(0)),
            AIAction_SquadFire2.Prey, AIAction_SquadFire2.Prey, 0.95f);
        if (near != null)
            aiming.AimingCurrentPos = near.VWorldPos;
        else
            aiming.AimingTargetPos = aiming.AimingCurrentPos;
    }

    void WeaponFiredCallback_Brain(int numberShotsFired, WeaponProjectile firer)
    {
        if (IsActiveSquadMember())
            CameraManager.Recoil(CameraManager.Weapon.SMG);
    }
}

/// <summary>Pulls the trigger while the finger is down, and ducks a while after. The camera zooms by it.</summary>
public sealed class ALM_SquadFire(AIAction_SquadFire fire) : AIActionLogicMode(fire)
{
    public enum SquadFireMode
    {
        Inactive,
        Idle,

        /// <summary>A shot was asked for in this step.</summary>
        Fire,
    }

    const float LongAgo = 100;

    static readonly int AnimID_Fire = Animator.Hash("Fire"), SpecialState = Animator.Hash("FullBody.Special");

    readonly Fader crouchFader = new();

    public SquadFireMode Mode { get; private set; }

    public float TimeSinceLastFire { get; private set; } = LongAgo;

    Animator? Anim => OwnerBrain.OwnerAnim;

    bool Crouch
    {
        get => crouchFader.Enabled;
        set => crouchFader.Enabled = value;
    }

    public override void Begin(int previousMode)
    {
        var squad = SquadController.Instance;
        (crouchFader.EaseType, crouchFader.FadeTime) = (squad.CrouchToStandBlendType, squad.CrouchToStandBlendTime);
        (Mode, Crouch, crouchFader.Fade, TimeSinceLastFire) = (SquadFireMode.Inactive, false, 0, LongAgo);
    }

    public override void Update()
    {
        if (OwnerBrain.OwnerChar.Alive?.GetWeaponProjectile() == null)
        {
            Log.Error($"Squad Member withoput a weapon!!!! {OwnerBrain.Name}");
            return;
        }

        if (DravonGameController.Instance.GetMode() != GameMode.SectionPlay)
            return;

        var firing = OwnerBrain.SquadFiring;
        FollowRecord(firing);

        // The mode runs on for a member who has fallen or been swapped out, but the trigger is no longer his.
        var pressed = DravonInputController.Instance.Alive is { InputValid: true, Held: true } && fire.ActionWeight > 0;
        if (pressed && fire.FireReadyWeapons())
            Mode = SquadFireMode.Fire;
        StandOrDuck(pressed);

        OwnerBrain.SquadAiming.SetAimingFaderActive(
            firing is { Active: true, CanOverrideAnims: true } && !Crouch && Anim.Alive?.Current().Path != SpecialState
            && !HUD_3DPressHandling.MouseOverButton());
        (firing.WasActive, firing.Active) = (firing.Active, false);
        TimeSinceLastFire = pressed ? 0 : TimeSinceLastFire + Clock.Delta;
        if (firing.CanOverrideAnims)
            OwnerBrain.OkToShoot = Anim.Alive?.GetBool(AnimID_Fire) == true;
    }

    public override void End(int nextMode) => fire.StopMainWeapon();

    void FollowRecord(SquadFiring firing)
    {
        if (firing.Active && Mode == SquadFireMode.Inactive)
        {
            Begin(ModeID);
            Mode = SquadFireMode.Idle;
        }
        else if (!firing.Active && Mode != SquadFireMode.Inactive)
        {
            fire.StopMainWeapon();
            Mode = SquadFireMode.Inactive;
        }
    }

    void StandOrDuck(bool pressed)
    {
        if (pressed && !fire.InReload())
        {
            StandUp(true);
        }
        else if (fire.MayDuck)
        {
            CrouchDown();
        }

        crouchFader.Update();
        Anim.Alive?.SetFloat(AIAction_Fire.AnimID_CrouchFire, 1 - crouchFader.Fade);
    }

    void CrouchDown()
    {
        fire.StopFiringWeapons(hideMuzzleFlash: false);
        StandUp(false);
    }

    void StandUp(bool bStand)
    {
        if (!OwnerBrain.SquadFiring.CanOverrideAnims)
            return;

        Anim.Alive?.SetBool(AnimID_Fire, bStand);
        if (bStand && Crouch)
            fire.ResetDuckDelay();
        Crouch = !bStand;
    }
}
