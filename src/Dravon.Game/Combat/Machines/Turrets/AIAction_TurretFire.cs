namespace Dravon;

/// <summary>Keeps a turret on a member of the squad and fires: its first weapon always, the others in turns.</summary>
public sealed class AIAction_TurretFire : MachineAction
{
    const float ClampInterp = 0.15f;

    /// <summary>Targets are picked as if by a finger that wanders over the picture. All turrets share it.</summary>
    static Vector3 vRandomScreenPressPos;

    public float InitialDelay = 0.25f;

    /// <summary>From 0 on, only this weapon fires.</summary>
    public int ActiveWeaponIndex = -1;

    public bool AlternateSecondary = true;

    /// <summary>Aims at where the player's way will have taken him after so many seconds.</summary>
    public float Lead;

    /// <summary>A turret that does not track holds its fire while it has more degrees than these to turn.</summary>
    public float FireTolerance = 45;

    public float AimTolerance = 0.01f;

    /// <summary>It follows its target; otherwise it takes aim only when it reloads.</summary>
    public bool Track = true;

    /// <summary>The most weapons that it uses; negative for all.</summary>
    public int CapCount = -1;

    readonly List<TurretWeapon> turretWeaponSetupList = [];
    BuildingController? ownerBuilding;
    float initialDelayTimer;
    int activeSecondaryIndex = -1;
    bool secondaryReloading, bWeaponsRedied;
    float? shotHeight;

    static AIAction_TurretFire() => GameLoop.OnReset(() => vRandomScreenPressPos = default);

    public override string ActionTokenName => "turretfire";

    SquadAiming Aiming => OwnerBrain.SquadAiming;

    public static void RandomizeScreenPressPos()
    {
        Wander(ref vRandomScreenPressPos.X, (int)Playfield.Width);
        Wander(ref vRandomScreenPressPos.Y, Window.Height);

        static void Wander(ref float place, int size)
        {
            place += Rng.Range(0f, size / 2);
            place -= place > size ? size : 0;
        }
    }

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        (ownerBuilding, initialDelayTimer) = (NodeBuilding, 0);
        if (AlternateSecondary)
            activeSecondaryIndex = 1;
        RandomizeScreenPressPos();
        shotHeight = Stand.Alive?.Position.Y + 1;
    }

    public override void OnRemove()
    {
        DisableFiringInCutscene(); // nobody would end the sound of a burst
        foreach (var weapon in Weapons)
        {
            weapon.Alive?.OnPreFireEvent -= WeaponPreFiredCallback_Brain;
            weapon.Alive?.OnFireEvent -= WeaponFiredCallback_Brain;
            weapon.Alive?.OnCreateProjectile -= ProjectileCreatedCallback;
            weapon.Alive?.ShotLevel = null;
        }
    }

    public override int EvaluateWeight()
    {
        if (CameraManager.GetMode() == CameraManager.CameraMode.Proxy || DravonGameController.Instance.FightIsOver)
        {
            DisableFiringInCutscene();
            return 0;
        }

        Show();
        if (Aiming.EnemyTarget.Alive is not { Host.ActiveInHierarchy: true })
            SelectNewTargetPosition();
        if (!bWeaponsRedied)
            SetupWeapons();
        if (OwnerBrain.IsDead)
            return 0;
        if (initialDelayTimer >= InitialDelay)
            return ActionWeights.BACKGROUND;

        initialDelayTimer += Clock.Delta;
        return 0;
    }

    public override void BrainAwakeUpdate()
    {
        if (Track)
            UpdateTargetTurrets();
        UpdateFiring();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()} {(turretWeaponSetupList.Count == 0 ? "No Turret Setup" : "")}"
        + $"\n Active Index {ActiveWeaponIndex}  2ndAryIndex {activeSecondaryIndex}\n"
        + string.Concat(turretWeaponSetupList.Select(
            pair => $"{pair.Turret.Alive?.TurretName ?? "NULL"} : {pair.WeaponProjectile.Alive?.Name ?? "NULL"}\n"))
        + $"\nDelay {initialDelayTimer}/{InitialDelay}";

    /// <returns>The last place, if the squad cannot be seen.</returns>
    public Vector3 SelectNewTargetPosition()
    {
        RandomizeScreenPressPos();
        Aiming.EnemyTarget = SquadAiming.GetBestTargetMarker(
            OwnerBrain.Transform.Position, vRandomScreenPressPos with { X = Playfield.Left + vRandomScreenPressPos.X },
            TargetMarker.TargetType.Squad,
            TargetMarker.TargetType.Squad, screenOffsetAccuracy: 0);
        if (Aiming.EnemyTarget != null)
        {
            Aiming.AimingCurrentPos = Aiming.AimingTargetPos =
                Aiming.EnemyTarget.VWorldPos + AIBrainManager.Instance.WayAhead(Lead);
        }

        return Aiming.AimingCurrentPos;
    }

    /// <summary>Puts the weapon's muzzle on the turret's fire position.</summary>
    static void UpdateWeaponPosition(TurretWeapon pair)
    {
        if (pair.WeaponProjectile.Alive is not { } weapon || pair.Turret.Alive?.GetFirePosition().Alive is not { } place)
            return;

        weapon.Transform.SetParent(place.Parent);
        weapon.Transform.LocalRotation = place.LocalRotation;
        weapon.Transform.LocalPosition =
            place.LocalPosition - (weapon.WeaponTipLocator.Alive?.Transform.LocalPosition ?? Vector3.Zero);
    }

    void UpdateTargetTurrets()
    {
        foreach (var pair in turretWeaponSetupList)
            pair.Turret.Alive?.SetNewTargetPosition(SelectNewTargetPosition(), resetAiming: false);
    }

    /// <summary>Weapons beyond the turrets share the last one.</summary>
    void SetupWeapons()
    {
        if (Weapons.Count == 0)
            return;

        var turrets = OwnerBrain.Host.AllBelow<TurretController>();
        foreach (var (index, weapon) in Weapons.Index())
        {
            if (weapon == null || turrets.Length == 0 || turretWeaponSetupList.Count == CapCount)
                continue;

            var pair = new TurretWeapon(turrets[Math.Min(index, turrets.Length - 1)], weapon);
            pair.Turret.AimingAtAngleTolerance = AimTolerance;
            turretWeaponSetupList.Add(pair);
            Arm(weapon, OwnerBrain.EnemyCard?.DPSMin ?? 0, ownerBuilding);
            UpdateWeaponPosition(pair);
        }

        UpdateTargetTurrets();
        bWeaponsRedied = true;
        RegisterWeaponFireCallbacks();
    }

    void RegisterWeaponFireCallbacks()
    {
        foreach (var weapon in Weapons)
        {
            weapon.Alive?.OnPreFireEvent += WeaponPreFiredCallback_Brain;
            weapon.Alive?.OnFireEvent += WeaponFiredCallback_Brain;
            weapon.Alive?.OnCreateProjectile += ProjectileCreatedCallback;
            weapon.Alive?.ForceFullReload();
            // What homes finds its height by itself.
            if (shotHeight is { } height && weapon.Alive?.ProjectilePrefab.Alive?.Get<ProjectileHoming>() == null)
                weapon.Alive?.ShotLevel = (height, ClampInterp);
        }
    }

    void UpdateFiring()
    {
        if (ownerBuilding != null && !ownerBuilding.TurretCanFire())
        {
            FireBulletPatterns(false); // a pattern runs by itself until it is ended
            return;
        }

        for (var i = 0; i < turretWeaponSetupList.Count; i++)
        {
            var (turret, weapon) = turretWeaponSetupList[i];
            if (turret == null || weapon == null || (!Track && turret.AimingAngleOffset > FireTolerance))
                continue;

            weapon.UpdateTargetPosition(turret.CurrentAimPos);
            if (weapon.IsReloading())
            {
                secondaryReloading |= i == activeSecondaryIndex;
            }
            else if (i == activeSecondaryIndex && secondaryReloading)
            {
                (secondaryReloading, activeSecondaryIndex) = (false, i + 1 < turretWeaponSetupList.Count ? i + 1 : 1);
                return;
            }
            else if (activeSecondaryIndex != -1 && i != activeSecondaryIndex && i != 0)
            {
                weapon.StopFire(forceHideMuzzleFlash: true);
            }
            else if (ActiveWeaponIndex < 0 || ActiveWeaponIndex == i)
            {
                Fire(weapon, weapon.WeaponDBInstance?.WeaponType == "Lob_Homing" ? Aiming.AimingCurrentPos : turret.CurrentAimPos);
            }
        }
    }

    /// <summary>A pattern runs by itself, from its first call until the turret ceases fire.</summary>
    void Fire(WeaponProjectile weapon, Vector3 target)
    {
        if (weapon.UsesBulletPatterns())
            weapon.EnableBulletPatternFiring(true);
        else if (weapon.FireAutomatic(target) || weapon.FireSingle(target))
            ownerBuilding.Alive?.OnTurretFire();
    }

    TurretWeapon? GetTurretWeaponFromWeapon(WeaponProjectile weapon)
    {
        foreach (var pair in turretWeaponSetupList)
        {
            if (pair.WeaponProjectile == weapon)
                return pair;
        }

        return null;
    }

    void WeaponPreFiredCallback_Brain(WeaponProjectile weapon)
    {
        if (GetTurretWeaponFromWeapon(weapon) is not { } pair)
            return;

        pair.Turret.HideCurrentAmmoItem();
        pair.Turret.IncrementFirePoint();
        UpdateWeaponPosition(pair);
        pair.Turret.OnShotFired(1);
    }

    void WeaponFiredCallback_Brain(int shotsFired, WeaponProjectile weapon)
    {
        if (weapon.UsesBulletPatterns() && shotsFired > 0)
            ownerBuilding.Alive?.OnTurretFire(); // at each wave, but not for its sign
        if (weapon.GetCurrentClipAmmo() > 0)
            return;

        weapon.EnemyFireReallyEnd();
        weapon.Reload(-1);
        if (GetTurretWeaponFromWeapon(weapon) is not { } pair)
            return;

        pair.Turret.SetNewTargetPosition(SelectNewTargetPosition(), resetAiming: true);
        pair.Turret.OnReload();
    }

    void ProjectileCreatedCallback(Projectile projectile, WeaponProjectile weapon)
    {
        if (weapon.UsesBulletPatterns())
            GetTurretWeaponFromWeapon(weapon)?.Turret.OnShotFired(1);
        if (projectile.Get<ProjectileHoming>().Alive is not { } homing || GetTurretWeaponFromWeapon(weapon) == null)
            return;

        homing.VHomingDestination = Aiming.AimingTargetPos;
        homing.Reset();
    }
}

/// <summary>A weapon, and the turret that aims it.</summary>
public sealed record TurretWeapon(TurretController Turret, WeaponProjectile WeaponProjectile);
