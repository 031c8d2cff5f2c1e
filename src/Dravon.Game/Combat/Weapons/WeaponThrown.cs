namespace Dravon;

/// <summary>
/// Something lobbed at a point. It explodes by contact, by its fuse, when somebody comes near, or when shot.
/// </summary>
/// <remarks>
/// Its path is an arc only with <see cref="UseLocalGravity"/>: the world's gravity is undone in each step.
/// </remarks>
public sealed class WeaponThrown : Weapon, IPoolRecycleable
{
    public enum ThrownWeaponType
    {
        ExplodeOnContact,
        Timed,
        ProximityOnly,
        ProximityAndTimed,
        Projectile,
    }

    public enum FacingType
    {
        None,
        Spin,
        Facemovedir,
    }

    const float LongestEnemyFuse = 4, FallOutHeight = -10;

    /// <summary>For so many steps of physics it touches nothing, to get clear of its thrower.</summary>
    const int ClearingSteps = 4;

    const int Interface3D = 1 << (int)Layers.User_UI3D, Hud = 1 << (int)Layers.User_HUD;
    const int SquadsOwn = 1 << (int)Layers.User_Player | 1 << (int)Layers.User_NearRenderEnemy;
    const int EnemysOwn = 1 << (int)Layers.User_Enemy | 1 << 23 | 1 << (int)Layers.User_GridCell;

    /// <summary>Shown if the thrower's projectile names no impact. Without either there is no damage.</summary>
    public SceneObject? HitEffectExplosion;

    [AlsoNamed("thrownWeaponType")] public ThrownWeaponType Kind = ThrownWeaponType.Timed;
    public bool CanBeShot;
    public float WeaponHealth;

    /// <summary>The length of its fuse.</summary>
    public float Lifetime = 2;

    /// <summary>From its first contact until it is armed.</summary>
    public float ProximityStartUpLifetime = 1;

    public float ProximityDistance = 2;

    /// <summary>Whose coming near sets it off.</summary>
    public PartitionID PartitionGroup = PartitionID.Enemy;

    /// <summary>Blinks once it is armed.</summary>
    public SceneObject? HighlightObject;

    public float BlinkDelay = 0.25f;

    [RefersTo(NameKind.Sound)]
    public string AudioFirstHitFloor = "";

    public float LaunchAngle = 45;

    /// <summary>If neither is negative, each launch draws its angle between them.</summary>
    public float LaunchAngleMin = -1, LaunchAngleMax = -1;

    [AlsoNamed("facingType")] public FacingType Facing;

    /// <summary>The torque of a spinning one, about its own axes.</summary>
    public Vector3 SpinVector = new(60, 0, 0);

    public Vector3 LocalGravity;
    public bool UseLocalGravity;

    /// <summary>Its place in a throw of several, which land left and right of the first.</summary>
    [Runtime] public int BlastIndex;

    [Runtime] public string AudioFlight = "";
    [Runtime] public WeaponProjectile? OwnerWeapon;

    Projectile? projectile;
    WeaponDatabase.WeaponInstance? throwersDefinition;
    SceneObject? collideObject;
    Vector3 targetPosition;
    float life, proximityStartUpTimer, blinkTimer, damageInflicted;
    int enableCollisionFrameCount, shotnum;
    bool launched, hasCollided, hasExploded;

    public Vector3 ThrowVelocity { get; private set; }

    Body RigidBody => field = field.Alive ?? Host.GetOrAdd<Body>();

    protected override void OnStarted() => PoolObject_Start();

    protected override void OnFixedStep()
    {
        RigidBody.DetectCollisions = ++enableCollisionFrameCount > ClearingSteps;
        if (!launched)
            Launch();

        RigidBody.IsKinematic = false;
        if (UseLocalGravity)
            (ThrowVelocity, RigidBody.UseGravity) =
                (ThrowVelocity + Vector3.Up * (LocalGravity.Y * Clock.FixedDelta), false);
        if (Facing == FacingType.Facemovedir)
            Transform.LookAt(Transform.Position + ThrowVelocity);
        else if (Facing == FacingType.Spin && !hasCollided)
            RigidBody.Twist(SpinVector, local: true);
        RigidBody.Velocity = ThrowVelocity;
        projectile.Alive?.Speed = 0;
    }

    protected override void OnStep()
    {
        // One with a projectile outlives its explosion.
        if (!hasExploded && Projectile.AllAreLeaving)
            Pooled.Release(Host);
        else if (!hasExploded && (UpdateTimer() || UpdateExplodeOnContact() || UpdateProximity()))
            Explode();
        else if (RigidBody.Position.Y < FallOutHeight)
            Pooled.Release(Host);
    }

    protected override void OnContact(Contact contact)
    {
        if (!hasCollided && AudioFirstHitFloor.Length > 0)
            Audio.Post(AudioFirstHitFloor, Host);

        var other = contact.Other.Host;
        if (other.Layer != Host.Layer && (GetCollisionLayers() & 1 << other.Layer) != 0)
            (collideObject, hasCollided) = (other, true);
    }

    public override void OnPause(bool doPause)
    {
    }

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start()
    {
        ResetRigidBody();
        (launched, throwersDefinition) = (false, null);
        if (CanBeShot && Get<TargetMarker>() == null)
        {
            var marker = TargetMarker.AddTargetMarker(Host);
            (marker.Type, marker.TargetName) = (TargetMarker.TargetType.Projectile, $"Owner Thrown {Host.Name}");
            marker.SetPositioningByRigidBodyCentre();
        }

        projectile = Get<Projectile>();
        if (projectile != null)
            (projectile.Speed, projectile.ExternalMovementCalc) = (0, true);
    }

    public void PoolObject_OnDestroy()
    {
        ResetRigidBody();
        StopFlightSound();
        if (CanBeShot)
            Destroy(Get<TargetMarker>());
    }

    public void SetThrownTargetPos(Vector3 target) => targetPosition = target;

    public int GetCollisionLayers() =>
        ~(Interface3D | (Owner.IsSquad ? Hud | SquadsOwn : Owner.IsEnemy ? Hud | EnemysOwn : 0));

    /// <summary>Sets <see cref="ThrowVelocity"/>.</summary>
    /// <returns>False, with the velocity as it was, if the target cannot be reached at that angle.</returns>
    public bool CalculateLaunchSpeed(float angle, float gravity, Vector3 launchPos, Vector3 targetPos)
    {
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        var way = targetPos - launchPos;
        var reach = way.Flat.Length();
        var clearance = sin * reach - cos * way.Y;
        if (cos <= 0 || clearance <= 0)
            return false;

        var speed = reach * MathF.Sqrt(MathF.Abs(gravity) / (2 * cos * clearance));
        ThrowVelocity = (way.Flat.Normalized * cos + Vector3.Up * sin).Normalized * speed;
        return true;
    }

    [Callable]
    public void Hit(HitInfo hitinfo)
    {
        if (hitinfo.AttackSource != Source && (damageInflicted += hitinfo.GetHitDamage()) >= WeaponHealth)
            Explode();
    }

    public void Explode()
    {
        if (hasExploded)
            return;

        hasExploded = true;
        var point = RigidBody.WorldCenterOfMass;
        var definition = WeaponDBInstance ?? throwersDefinition ?? OwnerWeapon.Alive?.WeaponDBInstance;
        var impact = WeaponDBInstance == null
            ? ProjectileManager.Instance.GetProjectileImpactPrefabByID(definition?.ProjectileID)
            : null;
        if (Pooled.Show(impact.Alive ?? HitEffectExplosion, point).Alive is { } effect && definition != null)
        {
            if (effect.Layer != Host.Layer)
                effect.SetLayer(Host.Layer, below: true);
            effect.Get<MaterialColorTintMessage>().Alive?.SetElement(definition.ElementType);
            var attacker = projectile != null ? projectile.AttackDamageHandler : AttackDamageHandler;
            VolumeDamage.Spawn(
                point, attacker, definition.SplashRadius, definition.SplashLifetime, Source,
                definition.FriendlyID ?? "", collideObject);
        }

        StopFlightSound();
        if (projectile == null)
            Pooled.Release(Host);
    }

    void ResetRigidBody()
    {
        (RigidBody.Velocity, RigidBody.AngularVelocity) = (Vector3.Zero, Vector3.Zero);
        (RigidBody.DetectCollisions, RigidBody.IsKinematic) = (false, true);
        (hasCollided, hasExploded, collideObject, damageInflicted) = (false, false, null, 0);
        life = Owner.IsEnemy ? MathF.Min(Lifetime, LongestEnemyFuse) : Lifetime;
        (proximityStartUpTimer, blinkTimer, enableCollisionFrameCount) = (ProximityStartUpLifetime, 0, 0);
    }

    void Launch()
    {
        var (start, aim) = (Transform.Position, targetPosition);
        if (LaunchAngleMin >= 0 && LaunchAngleMax >= 0)
            LaunchAngle = Rng.Range(LaunchAngleMin, LaunchAngleMax);
        if (BlastIndex > 0)
        {
            LaunchAngle = Rng.Range(44.9f, 45.1f);
            var ahead = (aim - start).Normalized;
            var spread = Vector3.Cross(ahead, Vector3.Up).Normalized * (BlastIndex * Rng.Range(0.25f, 1));
            aim += (BlastIndex % 2 == 1 ? -spread : spread) + ahead * Rng.Range(-0.5f, 0.5f);
        }

        ResetRigidBody();
        CalculateLaunchSpeed(LaunchAngle, UseLocalGravity ? LocalGravity.Y : Physics.Gravity.Y, start, aim);
        AttackDamageHandler?.UpdateConditions(shotnum++, start, rank: 0, rarity: -1, forcedRandom: -1);

        // The thrower may have fallen by the time that it lands.
        (throwersDefinition, launched) = (OwnerWeapon.Alive?.WeaponDBInstance, true);
        for (var i = 0; i < Transform.ChildCount; i++)
            Transform.Child(i).Get<Renderer>().Alive?.Enabled = true;
        ShowHighlight(false);
    }

    bool UpdateTimer() =>
        Kind is ThrownWeaponType.Timed or ThrownWeaponType.ProximityAndTimed && (life -= Clock.Delta) <= 0;

    bool UpdateExplodeOnContact() =>
        Kind is ThrownWeaponType.ExplodeOnContact or ThrownWeaponType.Projectile && hasCollided;

    bool UpdateProximity()
    {
        if (Kind is not (ThrownWeaponType.ProximityOnly or ThrownWeaponType.ProximityAndTimed) || !hasCollided)
            return false;

        if (proximityStartUpTimer > 0)
        {
            if ((proximityStartUpTimer -= Clock.Delta) <= 0)
                Audio.Post("Weapons/HandGrenade_ProximityMineArmed", Host);
            return false;
        }

        UpdateBlink();
        var group = SceneManager.GetPartition(PartitionGroup).Transform;
        for (var i = 0; i < group.ChildCount; i++)
        {
            if (group.Child(i).Position.Near(Transform.Position, ProximityDistance))
                return true;
        }

        return false;
    }

    void UpdateBlink()
    {
        if ((blinkTimer += Clock.Delta) > BlinkDelay)
            blinkTimer = -BlinkDelay;
        ShowHighlight(blinkTimer > 0);
    }

    void ShowHighlight(bool shown) => HighlightObject.Alive?.Get<Renderer>().Alive?.Enabled = shown;

    void StopFlightSound()
    {
        if (AudioFlight.Length > 0)
            Audio.Post(AudioFlight, Host, AudioAction.Stop);
        AudioFlight = "";
    }
}
