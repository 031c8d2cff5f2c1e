using static Dravon.WeaponDatabase;

namespace Dravon;

/// <summary>
/// A shot on its way. It comes from a pool, and goes back a step after its impact or when its life ends.
/// </summary>
public partial class Projectile : Script, IPoolRecycleable, IPauseable
{
    public enum ProjectileCollisionType
    {
        /// <summary>Tests its path with a ray in each step.</summary>
        Raycast,

        /// <summary>Moves a body, and hits the triggers that it enters.</summary>
        Collider,
    }

    public const float NoHeightClamp = -10_000_000;

    /// <summary>Ending all shots at once is spread over so many steps.</summary>
    const int DestroyProjectileSpread = 6;

    const float ClampTolerance = 0.1f;

    static readonly List<MeshRenderer> Meshes = [];
    static bool destroyAllProjectiles;
    static int destroyProjectileSpreader;

    /// <summary>Get the element of the weapon.</summary>
    public MaterialSwap? MaterialSwap;

    /// <inheritdoc cref="MaterialSwap"/>
    public MaterialColorTintMessage? MaterialColorTint;

    public ProjectileCollisionType CollisionType;
    public float Speed = 1, SpeedMultiplier = 1;

    /// <summary>A vertical speed that is added to each step forward.</summary>
    public float Gravity;

    public float Lifetime = 5;

    /// <summary>From standstill to full speed.</summary>
    public float AccelerateTime;

    /// <summary>The height that it is drawn to, and by which share in each move.</summary>
    public float HeightClamp = NoHeightClamp, ClampInterp = 1;

    public SceneObject? HitEffectPlayer, HitEffectPlayerNoDamage, HitEffectEnvironment, HitEffectCar, HitEffectDeath;

    /// <summary>With one it explodes, and hits nothing directly.</summary>
    public SceneObject? HitExplosiveSplash;

    /// <summary>Shown when its life ends, and when it is shot down.</summary>
    public SceneObject? TimeoutEffect;

    public List<SceneObject?> TurnOffOnImpact = [];
    public AmmoType ProjectileType;
    public Body? RigidBody;
    public bool ForceRigidBodyOff;

    /// <summary>Something else moves it.</summary>
    public bool ExternalMovementCalc;

    [Runtime] public Weapon.OwnerType OwnerType = Weapon.OwnerType.Unknown;
    [Runtime] public Weapon.AttackSource AttackSource;
    [Runtime] public int OwnerTypeMask, BlastIndex, TargetLayer = -1;
    [Runtime] public string ProjectileDamageType = "";
    [Runtime] public SceneObject? ImpactEffect;
    [Runtime] public bool KillOffScreen;

    /// <summary>The sound that it makes in flight.</summary>
    [Runtime] public string AudioFlight = "";

    /// <summary>What is left of <see cref="Lifetime"/>.</summary>
    [Runtime] public float Life;

    /// <summary>The share of its speed that it has reached.</summary>
    [Runtime] public float CurrentAcceleration = 1;

    bool isSetUp;
    bool updateFixed = true;

    /// <summary>The time of the fixed steps that it has left out.</summary>
    float previousFixedUpdateTime = -1;

    Vector3 previousPosition;
    int destroyProjectileCounter = -1;

    static Projectile() => GameLoop.OnReset(() => (destroyAllProjectiles, destroyProjectileSpreader) = (false, 0));

    [Runtime] public DamageAttacker? AttackDamageHandler { get; set; }

    public int WeaponStatIndex { get; private set; } = -1;

    public WeaponInstance? WeaponDBInstance { get; private set; }

    /// <summary>Above 0 from its impact on.</summary>
    public float DeathTimeOut { get; protected set; }

    Vector3 Position
    {
        get => RigidBody.Alive?.Position ?? Transform.Position;
        set
        {
            if (RigidBody != null)
                RigidBody.MoveTo(value);
            else
                Transform.Position = value;
        }
    }

    public bool HasHeightClamp => HeightClamp > -99_999.9f;

    /// <summary>The fight is over: whatever is still in the air goes.</summary>
    internal static bool AllAreLeaving => destroyAllProjectiles;

    /// <summary>While this is on, every shot ends within a few steps.</summary>
    public static void DestroyAllProjectiles(bool bDestroy) => destroyAllProjectiles = bDestroy;

    public static void GetPoolObject(SceneObject? prefab, List<PoolObject> outPoolObjects)
    {
        if (prefab.Alive?.Get<PoolObject>().Alive is { } marker)
            outPoolObjects.Add(marker);
    }

    protected override void OnStarted()
    {
        if (!isSetUp)
            SetUp();
    }

    protected override void OnStep()
    {
        updateFixed = updateOnTrigger = true;
        if (Clock.Delta == 0)
            return; // a shot that stands still would hit the same thing again and again

        CurrentAcceleration =
            AccelerateTime > 0 ? Maths.Clamp01(CurrentAcceleration + Clock.Delta / AccelerateTime) : 1;
        if (destroyAllProjectiles && destroyProjectileCounter == -1)
        {
            destroyProjectileCounter = destroyProjectileSpreader++ % DestroyProjectileSpread + 1;
            return;
        }

        if (DeathTimeOut > 0)
        {
            Pooled.Release(Host);
            return;
        }

        if (destroyProjectileCounter > 0 && --destroyProjectileCounter == 0)
        {
            if (CanBeShot)
                ForceHitDestroy();
            Life = -1;
        }

        if (CollisionType == ProjectileCollisionType.Raycast && DeathTimeOut <= 0)
            RaycastUpdate();
        if (!bBlockingHit && RigidBody == null)
            UpdateMovement(Clock.Delta);
        if (!UpdateLife() && KillOffScreen)
            DoOffScreenCheck();
    }

    /// <summary>A body moves once in a step at most.</summary>
    protected override void OnFixedStep()
    {
        if (CollisionType != ProjectileCollisionType.Collider || RigidBody == null || bBlockingHit)
            return;

        if (!updateFixed)
        {
            previousFixedUpdateTime += Clock.FixedDelta;
            return;
        }

        UpdateMovement(previousFixedUpdateTime > 0 ? previousFixedUpdateTime : Clock.FixedDelta);
        (previousFixedUpdateTime, updateFixed) = (MathF.Min(previousFixedUpdateTime, 0), false);
    }

    protected override void OnDestroyed() => LeaveManager();

    public virtual void PoolObject_Warmup()
    {
    }

    public virtual void PoolObject_Start() => SetUp();

    public virtual void PoolObject_OnDestroy()
    {
        LeaveManager();
        StopFlightSound();
        (HeightClamp, ClampInterp) = (NoHeightClamp, 1);
    }

    public virtual void OnPause(bool doPause) => Enabled = !doPause;

    public virtual void OnFire(WeaponProjectile firedWeapon)
    {
        BindWeapon(firedWeapon);
        SetupCollisionLayers();
        ProjectileManager.Instance.AddProjectile(this);
    }

    public void BindWeapon(WeaponProjectile firedWeapon)
    {
        (WeaponStatIndex, WeaponDBInstance) = (firedWeapon.StatIndex, firedWeapon.WeaponDBInstance);
        (OwnerType, OwnerTypeMask) = (firedWeapon.Owner, firedWeapon.OwnerTypeMask);
        AttackSource = OwnerType switch
        {
            Weapon.OwnerType.PlayerHuman => Weapon.AttackSource.Crew_Slot0,
            Weapon.OwnerType.PlayerAI => Weapon.AttackSource.Crew_Slot1,
            _ => OwnerType.IsEnemy ? Weapon.AttackSource.Enemy : firedWeapon.Source,
        };

        var side = OwnerType.IsPlayerSide ? Layers.User_Projectile
            : CanBeShot ? Layers.User_ShootableProjectile
            : Layers.User_EnemyProjectile;
        if (Host.Layer != (int)side)
            Host.SetLayer((int)side, below: true);
        AssignWeaponDBStats(firedWeapon);
    }

    public void AssignWeaponDBStats(WeaponProjectile weapon)
    {
        SetLifeTime(weapon.GetBulletLifetime());
        (Speed, KillOffScreen) = (weapon.GetBulletSpeed(), weapon.GetProjectileKillOffScreen());
        (ImpactEffect, ProjectileDamageType) = (weapon.ProjectileImpactPrefab, weapon.ProjectileDamageType);
    }

    public void SetLifeTime(float lifetime) => Lifetime = Life = lifetime;

    public bool HasReachedHeightClamp() => !HasHeightClamp || MathF.Abs(Position.Y - HeightClamp) <= ClampTolerance;

    public void GetEmbeddedPoolObjects(List<PoolObject> outPoolObjects)
    {
        foreach (var effect in HitEffects())
            GetPoolObject(effect, outPoolObjects);
    }

    public void EnumerateWarmUpVFX(List<SceneObject?> list) => list.AddRange([.. HitEffects(), TimeoutEffect]);

    /// <summary>Once for each flight.</summary>
    protected virtual void SetUp()
    {
        if (CollisionType == ProjectileCollisionType.Collider
            && HUD_DebugOptions.Instance.Alive is { ForceProjectilesToRaycast: true })
            DropBody();
        if (CollisionType == ProjectileCollisionType.Collider && RigidBody == null && !ForceRigidBodyOff)
            RigidBody = Get<Body>();

        (isSetUp, destroyProjectileCounter, previousPosition) = (true, -1, Position);
        (Life, DeathTimeOut, KillOffScreen, damageInflicted) = (Lifetime, 0, false, 0);
        CurrentAcceleration = AccelerateTime > 0 ? 0 : 1;
        ShowParts(true);
        if (!CanBeShot || Get<TargetMarker>() != null)
            return;

        var marker = TargetMarker.AddTargetMarker(Host);
        (marker.Type, marker.TargetName) = (TargetMarker.TargetType.Projectile, $"Owner Projectile {Host.Name}");
        marker.SetOwnerObject(Host);
    }

    /// <summary>For good: it comes back from its pool like this.</summary>
    void DropBody()
    {
        Destroy(RigidBody.Alive ?? Get<Body>());
        Destroy(Get<Collider>());
        (RigidBody, CollisionType) = (null, ProjectileCollisionType.Raycast);
    }

    protected void UpdateMovement(float seconds)
    {
        var step = SpeedMultiplier * Speed * CurrentAcceleration * seconds;
        var position = previousPosition = Position;
        if (step > 0 && !ExternalMovementCalc)
        {
            var forward = Transform.Forward;
            var direction = HasHeightClamp && HasReachedHeightClamp() ? forward.Flat.Normalized : forward;
            var move = direction * step + Vector3.Up * (Gravity * seconds);
            if (move.LengthSquared() > 0.01f && (Gravity != 0 || direction != forward))
                Transform.Rotation = Quaternion.Look(move);
            position += move;
        }

        if (HasHeightClamp)
            position.Y = Maths.Lerp(previousPosition.Y, HeightClamp, ClampInterp);
        Position = position;
    }

    /// <returns>Whether it has ended.</returns>
    protected bool UpdateLife()
    {
        Life = MathF.Max(0, Life - Clock.Delta);
        if (Life > 0)
            return false;

        // One that has hit in its last step has had its end already.
        if (DeathTimeOut <= 0)
        {
            Pooled.Show(TimeoutEffect, Position);
            if (ProjectileDamageType == Splash)
                HandleCollision(null, Position, Vector3.Up, blockLayer: true);
        }

        Pooled.Release(Host);
        return true;
    }

    void DoOffScreenCheck()
    {
        if (CameraManager.Instance.GetViewBounds(out var centre, out var radius)
            && QOR.Math.SqrMagnitudeXZ(Position - centre) > radius * radius)
            Pooled.Release(Host);
    }

    void ShowParts(bool shown)
    {
        foreach (var part in TurnOffOnImpact)
        {
            part.Alive?.AllBelow(Meshes);
            foreach (var mesh in Meshes)
                mesh.Enabled = shown;
            Meshes.Clear();
        }
    }

    SceneObject?[] HitEffects() =>
        [HitEffectPlayer, HitEffectPlayerNoDamage, HitEffectEnvironment, HitEffectCar, HitEffectDeath,
            HitExplosiveSplash];

    void LeaveManager()
    {
        if (ProjectileManager.ValidInstance)
            ProjectileManager.Instance.RemoveProjectile(this);
    }
}
