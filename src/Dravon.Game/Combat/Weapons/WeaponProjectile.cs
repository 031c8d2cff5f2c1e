using static Dravon.WeaponDatabase;

namespace Dravon;

/// <summary>A weapon that shoots: it is idle, fires what it was asked to, or reloads.</summary>
/// <remarks>A request answers whether firing began. Shots leave in the late step, when the hand is in place.</remarks>
public sealed partial class WeaponProjectile : Weapon, IPoolRecycleable
{
    public enum FireMode
    {
        Undefined = -1,
        Single,
        Burst,
        Automatic,
        DualWieldSingle,
        DualWieldAutomatic,
        SingleFlash,
    }

    public enum WeaponMode
    {
        Idle,
        Fire,
        Reload,
    }

    public enum DualWieldMode
    {
        None,
        AlternateShots,
        SimultaneousShots,
    }

    /// <summary>The muzzle. Without it nothing is fired.</summary>
    public SceneObject? WeaponTipLocator;

    public SceneObject? LeftHandLocator, RightHandLocator;
    public LineStrip? LaserSight;

    /// <summary>The recoil. The whole weapon is hung below <see cref="ShotAnimObject"/>, which it moves.</summary>
    public ClipPlayer? ShotAnim;

    public SceneObject? ShotAnimObject;
    public bool RestartShotAnimOnEachShot = true;
    public bool AmmoVisible;

    /// <summary>How far a single projectile may stray in each unit of its way.</summary>
    public float RandomFireDirection = 0.005f;

    /// <summary>From 1 on it replaces the capacity of the definition.</summary>
    public int OverrideClipCapacity = -1;

    public int TargetLayer = -1;
    public bool ForceDisabled;

    /// <summary>Replaces the projectile of the definition.</summary>
    public string WeaponProjectileID = "";

    /// <summary>The most that one reload adds. It is never used up.</summary>
    public int Ammo = 9_999_999;

    public bool AutomaticReload;

    /// <summary>How long it takes the player's side from the request to the first shot.</summary>
    public float FireReadyTime;

    /// <summary>Its place among the weapons of its carrier.</summary>
    [Runtime] public int WeaponIndex;

    /// <summary>While the squad is on the move: straight, unseen shots from <see cref="RemoteTransform"/>.</summary>
    [Runtime] public bool TransitionFire;

    [Runtime] public Transform? RemoteTransform;

    readonly CA currentClipAmmo = new(0, 0);
    float reloadTimeout;

    /// <summary>Until the next shot; negative while one is overdue.</summary>
    float fireTimeout;

    /// <summary>The steps of firing that are left; from 0 down it fires until the clip is empty.</summary>
    int fireRounds;

    Vector3? fireTarget, forcedLaunchPosition;
    bool fireForceMiss, firstPersonFire;

    /// <summary>With the number of shots.</summary>
    public event Action<int, WeaponProjectile>? OnFireEvent;

    public event Action<WeaponProjectile>? OnPreFireEvent;

    /// <summary>The shots of the last step in which the player's side fired it.</summary>
    public float MultiShotMultiplier { get; private set; } = 1;

    /// <summary>Special ammunition, until the next reload.</summary>
    public AmmoType ProjTypeOverride { get; private set; } = AmmoType.Undefined;

    /// <summary>Since it was asked to fire; 0 while it is not firing.</summary>
    public float CurrentFireReadyTime { get; private set; }

    public WeaponMode Mode => GetLogicMode() == LogicModeBase.NoMode ? WeaponMode.Idle : (WeaponMode)GetLogicMode();

    bool IsAutomatic => CheckFireMode(FireMode.Automatic) || CheckFireMode(FireMode.DualWieldAutomatic);

    /// <summary>What skills do to its fire. A pattern asks for itself.</summary>
    float SkillRate => UsesBulletPatterns() ? 1 : SquadSkillManager.Instance.GetROF(Definition.GetDamageElement(), Owner);

    protected override void OnCreated()
    {
        RegisterLogicMode((int)WeaponMode.Idle, null, StepIdle);
        RegisterLogicMode(
            (int)WeaponMode.Fire, _ => (firstShot, CurrentFireReadyTime) = (true, 0), StepFire, _ => EndFire());
        RegisterLogicMode(
            (int)WeaponMode.Reload, _ => (fireTimeout, AmmoVisible) = (0, false), StepReload, _ => EndReload(),
            _ => reloadTimeout == 0);
        Enter(WeaponMode.Idle);
    }

    protected override void OnStarted()
    {
        if (ShotAnimObject == null)
            return;

        ShotAnim = ShotAnim.Alive ?? ShotAnimObject.Get<ClipPlayer>();
        var recoil = ShotAnimObject.Transform;
        recoil.SetLocal(Vector3.Zero, Quaternion.Identity, recoil.LocalScale);

        // A muzzle flash that is there already stays on the muzzle.
        foreach (var part in Transform.Children())
        {
            if (part != recoil)
                part.SetParent(recoil);
        }
    }

    protected override void OnStep()
    {
    }

    protected override void OnLateStep() => base.OnStep();

    public bool FireSingle(Vector3? target = null) =>
        (CheckFireMode(FireMode.Single) || CheckFireMode(FireMode.DualWieldSingle))
        && Request(1, target, forceMiss: false);

    public bool FireSingleForceMiss(Vector3? target, bool forceMiss) => Request(1, target, forceMiss);

    /// <param name="amount">0 empties the clip.</param>
    public bool FireBurst(Vector3? target = null, int amount = 0) =>
        CheckFireMode(FireMode.Burst) && Request(amount, target, fireForceMiss);

    public bool FireAutomatic(Vector3? target = null) =>
        IsAutomatic && Request(GetCurrentClipAmmo(), target, fireForceMiss);

    /// <summary>For every kind of weapon; one that fires bursts empties its clip.</summary>
    public bool FireMultiple(Vector3? target, int shots) =>
        Request(CheckFireMode(FireMode.Burst) ? 0 : shots, target, forceMiss: false);

    public bool InReadyState() => !ForceDisabled && fireTimeout <= 0 && Mode == WeaponMode.Idle;

    public bool CanFire() => InReadyState() && GetCurrentClipAmmo() != 0;

    public bool IsReloading() => Mode == WeaponMode.Reload || reloadTimeout > 0;

    public void StopFire(bool forceHideMuzzleFlash)
    {
        if (Mode == WeaponMode.Fire)
            Enter(WeaponMode.Idle);
        if (forceHideMuzzleFlash)
            ForceHideMuzzleFlash();
        EnableBulletPatternFiring(false);
        EnemyFireReallyEnd();
    }

    /// <param name="reloadTime">Negative for a time from the range of the definition.</param>
    public void Reload(float reloadTime)
    {
        if (Mode == WeaponMode.Reload)
            return;

        reloadTimeout = reloadTime < 0 && WeaponDBInstance is { } weapon
            ? Rng.Range(weapon.ReloadTimeMin, weapon.ReloadTimeMax)
            : reloadTime;
        Enter(WeaponMode.Reload);
    }

    public int GetCurrentClipAmmo() => (int)currentClipAmmo.Valraw;

    public void SetCurrentClipAmmo(int ammo) => currentClipAmmo.Set(ammo, ammo);

    public void IncrementClipAmmo(int incrementAmount) =>
        SetCurrentClipAmmo(Maths.Clamp(GetCurrentClipAmmo() + incrementAmount, 0, GetClipCapacity()));

    public void ForceFullReload() => SetCurrentClipAmmo(GetClipCapacity());

    public void ForcePartialReload(float normalisedClip) =>
        SetCurrentClipAmmo(Math.Max((int)(GetClipCapacity() * normalisedClip), 1));

    public override int GetClipCapacity(bool baseCapacity = false) =>
        OverrideClipCapacity >= 1 && !baseCapacity ? OverrideClipCapacity : base.GetClipCapacity();

    public float GetFireTimeOutTime() => fireTimeout;

    public void SetFireTimeOutTime(float time) => fireTimeout = time;

    /// <param name="adjuster">In intervals between two shots.</param>
    public void ResetFireTimeOut(float adjuster) => fireTimeout = adjuster / GetBulletsPerSecond();

    /// <param name="firePos">Where the shots start, if not at the muzzle.</param>
    public void PrepareInitialFire(Vector3? firePos = null) => (fireTimeout, forcedLaunchPosition) = (0, firePos);

    public void UpdateTargetPosition(Vector3 target) => fireTarget = target;

    public void SetFirstPersonFire(bool active, Transform? camTrans) =>
        (firstPersonFire, RemoteTransform) = (active, camTrans);

    public bool CheckFireMode(FireMode checkMode) => WeaponDBInstance?.GetFireMode() == checkMode;

    public DualWieldMode GetDualWieldMode() => WeaponDBInstance?.GetFireMode() switch
    {
        FireMode.DualWieldAutomatic => DualWieldMode.SimultaneousShots,
        FireMode.DualWieldSingle => DualWieldMode.AlternateShots,
        _ => DualWieldMode.None,
    };

    public bool PlayShotAnim()
    {
        ShotAnim.Alive?.Play(restart: RestartShotAnimOnEachShot);
        return ShotAnim != null;
    }

    public void SetSpecialAmmo(AmmoType type) => ProjTypeOverride = type;

    /// <summary>A bullet pattern reports its shots here.</summary>
    public void DoFireEvent(int shotsFired) => OnFireEvent?.Invoke(shotsFired, this);

    void Enter(WeaponMode mode) => SetLogicMode((int)mode);

    bool Request(int rounds, Vector3? target, bool forceMiss)
    {
        if (!CanFire())
            return false;

        (fireRounds, fireTarget, fireForceMiss) = (Math.Min(rounds, GetCurrentClipAmmo()), target, forceMiss);
        return SetLogicMode((int)WeaponMode.Fire);
    }

    /// <summary>
    /// Who holds the trigger asks again in the next step: so long a shot stays overdue, and shortens the next wait.
    /// </summary>
    void StepIdle() => fireTimeout = fireTimeout > 0 ? fireTimeout - Clock.Delta : 0;

    void StepFire()
    {
        if (GetCurrentClipAmmo() == 0)
        {
            Enter(Ammo != 0 && AutomaticReload ? WeaponMode.Reload : WeaponMode.Idle);
            return;
        }

        CurrentFireReadyTime += Clock.Delta;
        if ((Owner.IsPlayerSide && CurrentFireReadyTime < FireReadyTime) || (fireTimeout -= Clock.Delta) > 0)
            return;

        var faster = SkillRate;
        var interval = 1 / (GetBulletsPerSecond() * faster);
        OnPreFireEvent?.Invoke(this);

        // The player's side is charged for all that is overdue, though only one shot leaves.
        var shots = 1;
        if (Owner.IsPlayerSide)
        {
            shots = Math.Min((int)(MathF.Abs(fireTimeout) / interval + 1), GetCurrentClipAmmo());
            MultiShotMultiplier = shots = fireRounds > 0 ? Math.Min(shots, fireRounds) : shots;
        }

        if (WeaponTipLocator == null)
        {
            Log.Error($"weaponTipLocator is null on {Host.Name}");
            return;
        }

        Shoot(WeaponTipLocator.Transform);
        if (AudioShotLooping && Owner == OwnerType.PlayerHuman)
            Post(AudioShot, AudioAction.Pitch, faster); // the loop is in time with the plain rate
        if (Owner == OwnerType.PlayerHuman && !isThrown)
        {
            WeaponStatManager.RegisterShotFired(StatIndex, shots);
            WeaponStatManager.RegisterProjectilesFired(StatIndex, shots * Definition.BlastCount);
        }

        var (capacity, endless) = (GetClipCapacity(), HasEndlessAmmo());
        SetCurrentClipAmmo(endless ? capacity : Math.Max(Math.Min(capacity, GetCurrentClipAmmo()) - shots, 0));
        fireTimeout = interval * shots + (TransitionFire ? MathF.Max(fireTimeout, 0) : fireTimeout);
        if (--fireRounds == 0)
            Enter(WeaponMode.Idle);
        DoFireEvent(shots);
    }

    bool HasEndlessAmmo() => IsCraftWeapon && BuffManager.Instance.ModifyStat(0, BuffManager.InfiniteAmmoHash) > 0;

    void StepReload()
    {
        reloadTimeout = MathF.Max(0, reloadTimeout - Clock.Delta);
        if (reloadTimeout == 0)
            Enter(WeaponMode.Idle);
    }

    void EndReload()
    {
        ProjTypeOverride = AmmoType.Undefined;
        SetCurrentClipAmmo(GetCurrentClipAmmo() + Math.Min(GetClipCapacity() - GetCurrentClipAmmo(), Ammo));
    }
}
