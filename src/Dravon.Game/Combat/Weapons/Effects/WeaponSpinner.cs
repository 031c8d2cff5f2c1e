namespace Dravon;

/// <summary>Spins the barrels of a weapon while it fires.</summary>
public sealed class WeaponSpinner : Script, IPoolRecycleable, IPauseable
{
    /// <summary>What makes the barrels speed up.</summary>
    public enum SpinMethod
    {
        /// <summary>The weapon's getting ready to fire.</summary>
        PlayerControlled,

        /// <summary>Each step in which the clip has changed.</summary>
        AmmoCheck,

        /// <summary><see cref="IsSpinning"/>, as content sets it.</summary>
        Constant,

        /// <summary>Each shot of the weapon's pattern.</summary>
        BulletPattern,
    }

    /// <summary>Degrees in a thirtieth of a second.</summary>
    public float MaxSpinRate = 30;

    public float SpinUpTime = 1, SpinDownTime = 1;
    public bool IsSpinning;
    [AlsoNamed("spinMethod")] public SpinMethod Method = SpinMethod.AmmoCheck;

    /// <summary>If there are none, all parts whose name in small letters contains <see cref="SpinnerName"/>.</summary>
    public List<Transform?> Spinners = [];

    public string SpinnerName = "barrel";

    /// <summary>Any text switches the sound on; which sound that is, is fixed.</summary>
    public string AudioPlayerSpinUpSound = "";

    [Runtime] public bool BulletPatternFired;

    WeaponProjectile? weaponOwner;
    int previousAmmo = -1;
    bool paused;

    /// <summary>Degrees in each step.</summary>
    public float Spin { get; private set; }

    protected override void OnStarted()
    {
        FindWeapon();
        if (Spinners.Count == 0 && SpinnerName.Length > 0)
            Spinners.AddRange(
                Host.AllBelow<Transform>().Where(part => part.Host.Name.ToLowerInvariant().Contains(SpinnerName)));
    }

    protected override void OnStep()
    {
        if (paused || Spinners.Count == 0 || Clock.Delta == 0)
            return;

        if (weaponOwner == null)
            FindWeapon();
        if (Method == SpinMethod.BulletPattern)
            (IsSpinning, BulletPatternFired) = (BulletPatternFired, false);
        else if (Method != SpinMethod.Constant && weaponOwner != null)
            Follow(weaponOwner);

        var change = Clock.Delta * MaxSpinRate / (IsSpinning ? SpinUpTime : -SpinDownTime);
        Spin = Maths.Clamp(Spin + change, 0, MaxSpinRate * Clock.Delta * 30);
        if (Spin == 0)
            return;

        foreach (var part in Spinners)
            part.Alive?.Turn(new Vector3(0, 0, Spin));
    }

    public void SetWeapon(WeaponProjectile weapon)
    {
        weaponOwner = weapon;
        weapon.Get<BulletPattern>().Alive?.WeaponSpinner = this;
    }

    public void ResetSpinner() => Spin = 0;

    public void OnPause(bool doPause) => paused = doPause;

    public void PoolObject_Warmup()
    {
    }

    public void PoolObject_Start() => ResetSpinner();

    public void PoolObject_OnDestroy()
    {
    }

    void FindWeapon()
    {
        if (Host.Below<WeaponProjectile>().Alive is { } weapon)
            SetWeapon(weapon);
    }

    void Follow(WeaponProjectile weapon)
    {
        var (wasSpinning, ammo) = (IsSpinning, weapon.GetCurrentClipAmmo());
        (IsSpinning, previousAmmo) = (ammo != previousAmmo, ammo);
        if (Method == SpinMethod.AmmoCheck)
            return;

        (SpinUpTime, IsSpinning) = (weapon.FireReadyTime, weapon.CurrentFireReadyTime > 0);
        if (IsSpinning && !wasSpinning && AudioPlayerSpinUpSound.Length > 0 && weapon.Owner.IsPlayerSide)
            Audio.Post("Wpn_PLR/Shot_Minigun_SpinUp", Host);
    }
}
