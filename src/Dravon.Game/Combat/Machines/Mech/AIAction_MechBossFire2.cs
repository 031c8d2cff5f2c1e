/*
 * Fires a mech's weapons through their rigs, in rounds that grow harsher. While the mech rises,
 * EvaluateWeight keeps fire off and has TakeOver mount the weapons; its first evaluation in the
 * fight pairs rigs with weapons, and from then on it counts time and starts rounds.
 * BrainAwakeLateUpdate switches fire and aim with the strafe. These paths meet in EnableFiring,
 * which acts only when firingEnabled changes. A new round also calls the move action's taunt,
 * which comes back here through BeginTaunt.
 */
namespace Dravon;

/// <summary>The mech takes its weapons while it rises, and fires them through their rigs while it strafes.</summary>
/// <remarks>A weapon is a carrier and four parts, one for each latch. The part for its latch is what fires.</remarks>
public sealed class AIAction_MechBossFire2 : MachineAction
{
    /// <summary>They lie there for the rest of the raid.</summary>
    const float DroppedSeconds = 500;

    /// <summary>The arms that fire at first; each round brings one more.</summary>
    const int FirstArms = 1;

    /// <summary>The rounds of a fight, each with the health below which it begins, and what it adds to a pattern's name.</summary>
    static readonly (float Health, string Pattern)[] Rounds = [(1, ""), (0.8f, ""), (0.5f, "_rage"), (0.2f, "_fury")];

    /// <summary>How far from the leader what it throws may come down.</summary>
    public float MortarAcc = 2;

    /// <summary>It takes no weapons.</summary>
    public bool ReparentedWeapons;

    /// <summary>A new round begins after so long, however little it has been hurt; 0 for never.</summary>
    public float RoundSeconds;

    readonly List<ArmedRig> rigs = [];
    /// <summary>
    /// Holds the carriers' transforms, which are still needed after TakeOver destroys their
    /// WeaponProjectile. Its count is also the fallback latch index for the next weapon.
    /// </summary>
    readonly List<Transform> dropWeaponList = [];
    Transform?[] latches = [];
    bool hasSetupVehicleWeapons, firingEnabled;
    float fought;
    int round;

    public override string ActionTokenName => "mechbossfire2";

    /// <summary>
    /// Without an animator there is no strafe state to wait for, so the mech counts as strafing
    /// throughout.
    /// </summary>
    bool Strafes => Anim == null || Mech.Strafing.Has(CurrentState);

    public override void InitialiseAction()
    {
        OwnerBrain.SetOwnerBuilding(fallbackToActiveBuilding: true);
        base.InitialiseAction();
        latches = Mech.LatchPoints(OwnerBrain);
    }

    public override int EvaluateWeight()
    {
        if (!OwnerBrain.IsDead && Mech.Spawning.Has(CurrentState))
        {
            Engage(false);
            ReparentWeapons();
            return 0;
        }

        if (OwnerBrain.IsDead || !FightIsOn)
        {
            Engage(false);
            return 0;
        }

        if (!hasSetupVehicleWeapons)
            SetupVehicleWeapons();
        fought += Clock.Delta;
        // Rounds only go up: if healing lowers the due round, the current one stays.
        if (DueRound() is var due && due > round)
            BeginRound(due);
        HUD_UI2D.UpdateMechWeaponPositions(latches);
        foreach (var rig in rigs)
            rig.UpdateTurnRates(hurried: !Strafes);
        return ActionWeights.BACKGROUND;
    }

    public override void BrainAwakeLateUpdate() => Engage(Strafes);

    public void BeginTaunt()
    {
        foreach (var weapon in Weapons)
            weapon.Alive?.GetBulletPattern().Alive?.ResetFirstLoop();
    }

    public void DropWeapons()
    {
        foreach (var carrier in dropWeaponList)
        {
            if (carrier == null)
                continue;

            DropWeapon(carrier, DroppedSeconds);
            carrier.Get<VehicleWeapon>().Alive?.Enabled = false;
        }

        DisableFiringInCutscene();
        EnableVehicleWeaponAiming(false);
    }

    public void HideWeapons()
    {
        foreach (var carrier in dropWeaponList)
            carrier.Alive?.Host.Active = false;
    }

    static void DropWeapon(Transform tWeapon, float deleteTime)
    {
        SceneManager.AddToPartition(tWeapon.Host, PartitionID.Enemy);
        if (tWeapon.Get<DestroyDelayed>().Alive is { } removal)
        {
            removal.InitialiseDestroyDelayed(deleteTime);
            (removal.PooledObject, removal.Enabled) = (true, true);
        }

        if (tWeapon.Get<Body>().Alive is not { } body)
            return;

        body.IsKinematic = false;
        tWeapon.Get<Collider>().Alive?.Enabled = true;
        CharController.Toss(body, tWeapon);
    }

    int DueRound()
    {
        // Time sets the floor, and health can only raise it. With RoundSeconds at 30, 65 seconds
        // give 2. With RoundSeconds at 0 and health at 0.45, the loop passes 0.8 and 0.5 but not
        // 0.2, and also gives 2. Without a live Health the comparison is false, and time alone
        // decides.
        var due = RoundSeconds > 0 ? Math.Min((int)(fought / RoundSeconds), Rounds.Length - 1) : 0;
        while (due + 1 < Rounds.Length && Health.Alive?.NormalisedHealth() < Rounds[due + 1].Health)
            due++;
        return due;
    }

    /// <summary>It roars, and then asks for one more thing: another arm fires, or a wilder pattern.</summary>
    void BeginRound(int due)
    {
        round = due;
        // Firing has to drop here: EnableFiring returns early on an unchanged state, so without
        // this the next Engage(true) would not reach the loop that lets the new arm fire.
        EnableFiring(false);
        foreach (var rig in rigs)
        {
            // The suffix is added to the pattern name in the weapon's data. If no preset has the
            // resulting name, the weapon keeps the pattern it has.
            if (rig.Weapon.Alive is { WeaponDBInstance.ProjectilePattern: { } calm } weapon
                && $"{calm}{Rounds[due].Pattern}" is var wild
                && AIBrainManager.Instance.GetProjectilePatternPreset(wild, -1).Length > 0)
                weapon.SetBulletPattern(wild);
        }

        (OwnerBrain.FindAIAction("mechbossmove") as AIAction_MechBossMove)?.DoTaunt();
        HUD_UI2D.ShowRound(due + 1, Rounds.Length);
    }

    void Engage(bool on)
    {
        EnableFiring(on);
        EnableVehicleWeaponAiming(on);
    }

    void EnableFiring(bool bEnable)
    {
        if (bEnable == firingEnabled)
            return;

        firingEnabled = bEnable;
        foreach (var (arm, weapon) in Weapons.Index())
        {
            // Round 0 lets arm 0 fire, and round 3 lets arms 0 to 3; the others are told to stop
            // even when firing goes on.
            if (bEnable && arm < FirstArms + round)
                weapon.Alive?.EnableBulletPatternFiring(true);
            else
                weapon.Alive?.StopFire(forceHideMuzzleFlash: true);
        }
    }

    void EnableVehicleWeaponAiming(bool bEnable)
    {
        foreach (var rig in rigs)
            rig.Rig.Alive?.EnableAiming = bEnable;
    }

    void ReparentWeapons()
    {
        if (ReparentedWeapons)
            return;

        HUD_UI2D.UpdateMechWeaponPositions(latches);
        // LooseWeapons builds a new list, so Adopt can take weapons off the enemy list inside this
        // loop.
        foreach (var weapon in Mech.LooseWeapons())
        {
            if (Mech.LatchFor(weapon, latches, dropWeaponList.Count) is { } latch)
                TakeOver(weapon, latch);
        }
    }

    void TakeOver(EnemyBaseController weapon, int latch)
    {
        Mech.Adopt(weapon);
        Mech.Latch(weapon.Transform, latches[latch]!);
        weapon.Host.Name += latches[latch]!.Name;
        // The first weapon found is the carrier, and latch picks among the rest, so three parts
        // are the least and latch 3 needs four. With too few, the weapon stays on its latch but is
        // listed neither to fire nor to drop.
        if (weapon.Host.AllBelow<WeaponProjectile>() is not [var carrier, .. var parts] || parts.Length < 3 || latch >= parts.Length)
        {
            Log.Error("EACH MECH WEAPON NEEDS 4 SUBWEAPONS - 1 FOR EACH LATCH POINT!!!! defaulting to index 0");
            return;
        }

        var part = parts[latch];
        part.Transform.MountOn((carrier.WeaponTipLocator.Alive ?? carrier.Host).Transform);
        part.OnCreateProjectile += static (_, _) => { }; // keeps the rig's action from moving it between muzzles
        part.OnCreateThrown += (_, firer) => Mech.AimThrow(firer, MortarAcc);
        // The first arm taken clears the fighter's list, so this check must come before the
        // carrier joins dropWeaponList.
        if (dropWeaponList.Count == 0)
            Fighter.Alive?.ClearWeapons();
        Fighter.Alive?.ListWeapon(part);
        weapon.Host.Below<WeaponSpinner>().Alive?.SetWeapon(part);
        weapon.Host.Below<HitInfoRedirector>().Alive?.SetTargetMarkerRedirect(OwnerBrain.Host);
        dropWeaponList.Add(carrier.Transform);
        // Only the projectile component goes; the carrier's object still holds the part and is
        // what DropWeapons lets fall.
        EngineObject.Destroy(carrier);
        foreach (var spare in parts)
        {
            // A part on the weapon's own object is spared, because releasing that host would take
            // the whole weapon with it.
            if (spare != part && spare.Host != weapon.Host)
                Pooled.Release(spare.Host);
        }

        foreach (var marker in OwnerBrain.Host.AllBelow<TargetMarker>())
        {
            (marker.BuildingOwner, marker.RedirectOwnerObj) = (OwnerBrain.OwnerBuilding, OwnerBrain.Host);
            marker.ForceIntoActiveList = true;
            marker.SetOwnerObject(marker.Host);
        }
    }

    /// <summary>
    /// Runs once, after the rise, so that rigs which came with the latched weapons are below the
    /// mech by then. Inactive rigs are left out.
    /// </summary>
    void SetupVehicleWeapons()
    {
        hasSetupVehicleWeapons = true;
        foreach (var rig in OwnerBrain.Host.AllBelow<VehicleWeapon>(inactive: false))
        {
            rigs.Add(new ArmedRig(rig, rig.Host.Below<WeaponProjectile>()));
            rigs[^1].Weapon.Alive?.Owner = Weapon.OwnerType.EnemyBoss;
        }

        (OwnerBrain.FindAIAction("vehicleweapons") as AIAction_VehicleWeapons)?.ReInitialiseWeaponLinks();
    }
}
