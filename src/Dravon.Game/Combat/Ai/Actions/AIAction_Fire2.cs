namespace Dravon;

/// <summary>Lets the weapons' bullet patterns run once the camera has settled, and points them at the squad.</summary>
public class AIAction_Fire2 : AIAction
{
    /// <summary>Left to a member who has just taken a fallen one's place.</summary>
    const float TruceSeconds = 2;

    public float Delaymin = 0.1f, Delaymax = 0.3f;

    /// <summary>Follows the target also while a pattern is firing.</summary>
    public bool FullTrack;

    /// <summary>Aims straight out of its building, wherever the target is.</summary>
    public bool FireForward;

    /// <summary>Holds its fire while another building is attacked.</summary>
    public bool OwnFightOnly;

    /// <summary>The radii of the scatter of its aim, and of where homing shots are sent.</summary>
    public float AimOffset, ProjectileAimOffset = 500;

    /// <summary>Aims at where the player's way will have taken him after so many seconds.</summary>
    public float Lead;

    /// <summary>How fast it aims between patterns, and during one.</summary>
    public float AimSpeed = 0.4f, AimSpeed2 = 0.4f;

    /// <summary>Raises the aim, from the start of a pattern to its end.</summary>
    public float Yoff1, Yoff2;

    public float ClampInterp = 1;

    float initialDelay, initialDelayTimer, bulletPatternProgress, currentAimSpeed = 0.4f;
    Vector3 vTargetPositionBase;
    bool firingEnabled;

    public override string ActionTokenName => "fire2";

    protected Vector3 VTargetPosition { get; set; }

    /// <summary>The height to which its shots are drawn, if any.</summary>
    protected float? ProjectileHeightClamp { get; set; }

    Transform? Positioner => OwnerBrain.OwnerBuilding.Alive?.SquadPositioner.Alive?.Transform;

    public override void InitialiseAction()
    {
        base.InitialiseAction();
        var building = DravonGameController.Instance.GetActiveBuilding(true);
        if (BuffManager.Instance.ModifyStat(0, BuffManager.EnemyFireDelayHash, building: building) > 50)
            Delaymin = Delaymax = 0;
        (initialDelay, initialDelayTimer) = (Rng.Range(Delaymin, Delaymax), 0);
        OwnerBrain.SetOwnerBuilding(fallbackToActiveBuilding: true);
        if (Positioner == null)
            return;

        ProjectileHeightClamp = Positioner.Position.Y + 1.5f;
        SetInitialLookAt(Positioner.Position);
    }

    public override void PostWeaponAdd() => RegisterWeaponFireCallbacks();

    public override void OnRemove()
    {
        EnableFiring(false);
        foreach (var weapon in Weapons)
        {
            weapon.Alive?.OnCreateProjectile -= ProjectileCreatedCallback;
            weapon.Alive?.OnCreateThrown -= ThrownCreatedCallback;
            weapon.Alive?.ShotLevel = null;
        }
    }

    public override int EvaluateWeight()
    {
        if (!CameraManager.Instance.IsSettledInShooterMode(0.25f))
            return 0;
        if (!OwnerBrain.IsDead && !DravonGameController.Instance.FightIsOver
            && !(OwnFightOnly && OwnerBrain.AliveState != DravonGameController.AliveState.Attack))
            return ActionWeights.BACKGROUND;

        EnableFiring(false);
        return 0;
    }

    public override void BrainAwakeLateUpdate()
    {
        bulletPatternProgress =
            Fighter.Alive?.GetWeaponProjectile().Alive?.GetBulletPattern().Alive?.IterationProgress ?? 0;
        var target = AIBrainManager.MainPlayer;
        if (target.Alive?.Get<CharController>().Alive?.IsDead() == true)
            (initialDelay, initialDelayTimer) = (TruceSeconds, 0);
        if (initialDelayTimer <= initialDelay)
        {
            initialDelayTimer += Clock.Delta;
            EnableFiring(initialDelayTimer >= initialDelay);
        }

        if (target != null && (FullTrack || !AnyBulletPatternsFiring()))
        {
            vTargetPositionBase = FireForward
                ? StraightOut()
                : target.Transform.Position + AIBrainManager.Instance.WayAhead(Lead);
            if (AimOffset > 0)
                vTargetPositionBase += Rng.InSphere * AimOffset;
            vTargetPositionBase.Y = ProjectileHeightClamp ?? vTargetPositionBase.Y;
        }

        VTargetPosition = vTargetPositionBase + Vector3.Up * Maths.LerpUnclamped(Yoff1, Yoff2, bulletPatternProgress);
        AdjustAim();
    }

    public override string ActionStatus() =>
        $"{BasicStatus()}delay '[{Delaymin}-{Delaymax}] {initialDelay} {initialDelayTimer}'\n"
        + $"Target Player {AIBrainManager.MainPlayer.Alive?.Name ?? "NULL"}\nBP Progress {bulletPatternProgress}";

    protected bool AnyBulletPatternsFiring()
    {
        foreach (var weapon in Weapons)
        {
            if (weapon != null && weapon.IsBulletPatternFiring())
                return true;
        }

        return false;
    }

    protected virtual void EnableFiring(bool bEnable)
    {
        bEnable &= initialDelayTimer >= initialDelay;
        if (bEnable == firingEnabled)
            return;

        firingEnabled = bEnable;
        FireBulletPatterns(bEnable);
    }

    protected virtual void AdjustAim()
    {
        var wanted = AnyBulletPatternsFiring() ? AimSpeed2 : AimSpeed;
        currentAimSpeed = Maths.Lerp(currentAimSpeed, wanted, currentAimSpeed < wanted ? 0.1f : 0.25f);
        OwnerBrain.AdjustAimToTargetPoint(VTargetPosition, 1, currentAimSpeed);
    }

    protected virtual void RegisterWeaponFireCallbacks()
    {
        foreach (var weapon in Weapons)
        {
            weapon.Alive?.OnCreateProjectile += ProjectileCreatedCallback;
            weapon.Alive?.OnCreateThrown += ThrownCreatedCallback;
            if (OwnerBrain.SpawnNode != null && ProjectileHeightClamp is { } height)
                weapon.Alive?.ShotLevel = (height, ClampInterp);
        }
    }

    protected virtual void ProjectileCreatedCallback(Projectile projectile, WeaponProjectile firer)
    {
        if (FireForward && projectile.Get<ProjectileHoming>().Alive is { } homing)
            homing.VHomingDestination = VTargetPosition + Rng.InSphere.Flat * MathF.Max(ProjectileAimOffset, 0);
    }

    /// <summary>Comes down straight ahead, as far away as the target is.</summary>
    void ThrownCreatedCallback(WeaponThrown thrown, WeaponProjectile firer)
    {
        if (AIBrainManager.MainPlayer == null || firer.WeaponDBInstance is not { } weapon)
            return;

        var (from, target) = (thrown.Transform.Position, AIBrainManager.MainPlayer.Transform.Position);
        var ahead = from + thrown.Transform.Forward * Vector3.Distance(from, target);
        var scatter = Rng.InCircle * weapon.Spread;
        thrown.LocalGravity = Vector3.Down * weapon.BulletSpeed;
        firer.UpdateTargetPosition(new Vector3(ahead.X + scatter.X, target.Y, ahead.Z + scatter.Y));
    }

    void SetInitialLookAt(Vector3 stand)
    {
        var ahead = FireForward ? StraightOut() : stand;
        OwnerBrain.Transform.LookAt(ahead with { Y = OwnerBrain.Transform.Position.Y });
        VTargetPosition = vTargetPositionBase = ahead with { Y = ProjectileHeightClamp ?? ahead.Y };
    }

    Vector3 StraightOut()
    {
        if (Positioner == null)
            return OwnerBrain.Transform.Position + OwnerBrain.Transform.Forward * 1000;

        var building = OwnerBrain.OwnerBuilding!.Transform.Position;
        return building + (Positioner.Position - building).Normalized * 1000;
    }
}
