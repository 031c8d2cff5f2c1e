using AimType = Dravon.BulletPattern.VehicleWeaponAimType;
using AliveState = Dravon.DravonGameController.AliveState;

namespace Dravon;

/// <summary>Holds the rigs of a machine on the squad, and fires its weapons. Weapon and rig of one index go together.</summary>
public class AIAction_VehicleWeapons : MachineAction
{
    const string FlakName = "FLAKCANON";

    /// <summary>For each weapon, the turn time of its rig in milliseconds: between bursts, and during one.</summary>
    /// <remarks>Without both lists, of equal length, the rigs snap onto their targets.</remarks>
    public List<int> TurnSpeed = [], TurnSpeed2 = [];

    /// <summary>The same for the tilt.</summary>
    public List<int> PitchSpeed = [], PitchSpeed2 = [];

    /// <summary>For each rig; anything but 1 holds that pivot still.</summary>
    public List<int> DoYaw = [], DoPitch = [];

    /// <summary>From 0 on, only this weapon fires.</summary>
    public int ActIndex = -1;

    /// <summary>0 arms the weapons with the card's least damage, 1 with its most.</summary>
    public int DPSIndex = -1;

    public bool ForceFire = true, UpdateTurnRates = true;

    /// <summary>Its shots are not drawn to the height of the squad.</summary>
    public bool ResetClamp = true;

    /// <summary>Puts the weapons on the muzzles of their rigs.</summary>
    public bool Doreparent;

    /// <summary>It fires at the landing, and at nothing else.</summary>
    public bool FlakCanon;

    /// <summary>Aims at where the player's way will have taken him after so many seconds.</summary>
    public float Lead;

    public float InitialDelay;
    public float Yoff1, Yoff2;

    readonly List<VehicleWeapon> vehicleWeapons = [];
    readonly List<WeaponProjectile> weaponProjectiles = [];

    /// <summary>Those whose pattern was in a burst when they were last looked at.</summary>
    readonly HashSet<WeaponProjectile> bursting = [];

    BuildingController? ownerBuilding;
    float initialDelayTimer;
    int prevDPSIndex = -1;

    public override string ActionTokenName => "vehicleweapons";

    int PairCount => Math.Min(vehicleWeapons.Count, weaponProjectiles.Count);

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        GatherRigs();
        (initialDelayTimer, ownerBuilding) = (0, NodeBuilding);
    }

    public override void OnRemove()
    {
        foreach (var weapon in weaponProjectiles)
        {
            weapon.Alive?.OnCreateProjectile -= ProjectileCreatedCallback;
            weapon.Alive?.OnCreateThrown -= ThrownCreatedCallback;
            weapon.Alive?.ShotLevel = null;
        }
    }

    public override int EvaluateWeight()
    {
        if (DravonGameController.Instance.FightIsOver)
            return CeaseFire();

        var state = OwnerBrain.AliveState;
        if (FlakCanon)
        {
            if (OwnerBrain.Host.Name != FlakName)
                NodeBuilding.Alive?.SetFlakCannonEffects(); // it has come after its building was painted
            OwnerBrain.Host.Name = FlakName;
            return state == AliveState.Attack_Wall ? ActionWeights.BACKGROUND : CeaseFire();
        }

        if (!CameraManager.Instance.IsSettledInShooterMode(0.25f))
            return CeaseFire();
        if (state is AliveState.Inactive or AliveState.FrontEnd)
            return 0;

        return state == AliveState.Attack_Wall && OwnerBrain.OwnerBuilding.Alive is { } building
            && SquadSkillManager.Instance.BombardmentSuppressed(building.GetBuildingColour())
                ? CeaseFire()
                : ActionWeights.BACKGROUND;
    }

    public override void BrainAwakeUpdate()
    {
        initialDelayTimer += Clock.Delta;
        if (PairCount == 0)
            ReInitialiseWeaponLinks();

        for (var i = 0; i < PairCount; i++)
        {
            if (weaponProjectiles[i].Alive is { } weapon && vehicleWeapons[i].Alive is { } rig)
                Guide(rig, weapon.GetBulletPattern(), i);
        }

        UpdateWeaponDamage();
        if (ForceFire)
            EnableFiring(true);
    }

    public override string ActionStatus()
    {
        var rigs = vehicleWeapons.Select((rig, i) => rig == null ? "" : $"{i} : {rig.Name}\n");
        var weapons = weaponProjectiles.Select(
            (weapon, i) => weapon == null ? "" : $"{i}{(MayFire(i) ? "*:*" : " : ")}{weapon.Name} {weapon.Owner}\n");
        return $"{BasicStatus()}\n{string.Concat(rigs)}\n{string.Concat(weapons)}\n{ActIndex}\n"
            + $"Turn\n{Listed(TurnSpeed)}\n{Listed(TurnSpeed2)}\nPitch\n{Listed(PitchSpeed)}\n{Listed(PitchSpeed2)}\n"
            + $"yoffs {Yoff1} {Yoff2}\nUpdateTurnRates {UpdateTurnRates}";

        static string Listed(List<int> times) => string.Concat(times.Select(time => $"{time},"));
    }

    /// <summary>For when the machine has got other weapons or rigs.</summary>
    public void ReInitialiseWeaponLinks()
    {
        weaponProjectiles.Clear();
        OwnerBrain.Host.AllBelow(weaponProjectiles);
        GatherRigs();
        for (var i = 0; i < PairCount; i++)
        {
            var (weapon, rig) = (weaponProjectiles[i], vehicleWeapons[i]);
            if (rig.HasMultipleWeaponTips() && !weapon.HasOnCreateProjectile)
                weapon.OnCreateProjectile += ProjectileCreatedCallback;
            if (rig.HasMultipleWeaponTips() && !weapon.HasOnCreateThrown)
                weapon.OnCreateThrown += ThrownCreatedCallback;
            if (weapon.GetBulletPattern().Alive is { } pattern)
                SetupAimCurve(rig, pattern, i);
            if (Doreparent && rig.GetWeaponPositioner().Alive is { } muzzle)
                weapon.Transform.MountOn(muzzle);
        }
    }

    public virtual void EnableFiring(bool enable)
    {
        enable &= initialDelayTimer >= InitialDelay;
        for (var i = 0; i < weaponProjectiles.Count; i++)
        {
            if (weaponProjectiles[i].Alive is not { } weapon)
                continue;

            if (!enable || !MayFire(i))
                weapon.StopFire(forceHideMuzzleFlash: true);
            else if (weapon.InReadyState())
            {
                weapon.ShotLevel = ResetClamp || Stand == null ? null : (Stand.Position.Y + 1, 0.1f);
                if (Fire(weapon))
                    ownerBuilding.Alive?.OnTurretFire();
            }
        }
    }

    /// <summary>The next shot is to leave from the next muzzle.</summary>
    public void ProjectileCreatedCallback(Projectile projectile, WeaponProjectile firer)
    {
        if (RigOf(firer).Alive is not { } rig)
            return;

        rig.PlayFireAnimation();
        if (rig.GetNextWeaponPositioner().Alive is { } muzzle && muzzle != rig.Transform.Parent)
            firer.Transform.MountOn(muzzle);
    }

    public void ThrownCreatedCallback(WeaponThrown thrown, WeaponProjectile firer)
    {
        if (AIBrainManager.MainPlayer.Alive is not { } leader)
            return;

        firer.UpdateTargetPosition(leader.Transform.Position);
        RigOf(firer).Alive?.PlayFireAnimation();
    }

    static void SetupAimCurve(VehicleWeapon rig, BulletPattern pattern, int index)
    {
        if (pattern.GetAttackPatternShape(index) is { Count: > 1 } shape)
            rig.SetupTargetCurve(shape, loop: shape[0] == shape[^1]);
        rig.SetYawSpeed(pattern.VwRotSpeedYaw);
        rig.SetPitchSpeed(pattern.VwRotSpeedPitch);
    }

    static float BlendedTime(float current, List<int> idle, List<int> firing, int index, bool shooting) =>
        idle.Count == firing.Count && index < idle.Count
            ? VehicleWeapon.BlendTime(current, (shooting ? firing : idle)[index] / 1000f)
            : -1;

    int CeaseFire()
    {
        EnableFiring(false);
        return 0;
    }

    bool MayFire(int index) => ActIndex < 0 || ActIndex == index;

    VehicleWeapon? RigOf(WeaponProjectile weapon) =>
        weaponProjectiles.IndexOf(weapon) is >= 0 and var index && index < PairCount ? vehicleWeapons[index] : null;

    void GatherRigs()
    {
        vehicleWeapons.Clear();
        OwnerBrain.Host.AllBelow(vehicleWeapons, inactive: false);
        for (var i = 0; i < vehicleWeapons.Count; i++)
        {
            var rig = vehicleWeapons[i];
            if (i < TurnSpeed.Count)
                rig.SetTurnSpeeds(TurnSpeed[i] / 1000f, i < PitchSpeed.Count ? PitchSpeed[i] / 1000f : -1);
            (rig.DoYawRot, rig.DoPitchRot) = (i >= DoYaw.Count || DoYaw[i] == 1, i >= DoPitch.Count || DoPitch[i] == 1);
        }
    }

    void Guide(VehicleWeapon rig, BulletPattern? pattern, int index)
    {
        if (pattern != null)
        {
            rig.QCurveRot = OwnerBrain.Transform.Rotation;
            rig.SetCurvePatternNormalizedValue(pattern.IterationProgress);
        }

        if (UpdateTurnRates)
        {
            var shooting = pattern != null && pattern.IsShooting;
            rig.SetTurnSpeeds(
                BlendedTime(rig.GetTurnSpeed(), TurnSpeed, TurnSpeed2, index, shooting),
                BlendedTime(rig.GetPitchSpeed(), PitchSpeed, PitchSpeed2, index, shooting));
        }

        var aim = pattern.Alive?.VwAimType ?? AimType.Player;
        rig.ParentObject = aim switch
        {
            AimType.World => Stand,
            AimType.Owner => OwnerBrain.Transform,
            AimType.Player => (AIBrainManager.MainPlayer.Alive ?? OwnerBrain.Host).Transform,
        };
        rig.SetTargetObject(rig.ParentObject, aim == AimType.Player ? AIBrainManager.Instance.WayAhead(Lead) : default);
    }

    void UpdateWeaponDamage()
    {
        if (DPSIndex is not (0 or 1) || DPSIndex == prevDPSIndex || OwnerBrain.EnemyCard is not { } card)
            return;

        prevDPSIndex = DPSIndex;
        var colour = FlakCanon ? ownerBuilding.Alive?.GetBuildingColour() : null;
        foreach (var weapon in Weapons)
        {
            if (weapon != null)
                Arm(weapon, DPSIndex == 0 ? card.DPSMin : card.DPSMax, OwnerBrain.OwnerBuilding, colour);
        }
    }

    /// <returns>Whether a shot or a burst has begun.</returns>
    bool Fire(WeaponProjectile weapon)
    {
        if (!weapon.UsesBulletPatterns())
        {
            if (weapon.GetCurrentClipAmmo() == 0)
                weapon.Reload(-1);
            return weapon.FireAutomatic() || weapon.FireSingle();
        }

        weapon.EnableBulletPatternFiring(true);
        if (weapon.IsBulletPatternFiring())
            return bursting.Add(weapon);

        bursting.Remove(weapon);
        return false;
    }
}
