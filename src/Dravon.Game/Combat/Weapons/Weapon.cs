namespace Dravon;

/// <summary>A weapon in somebody's hands: who carries it, and its figures.</summary>
public class Weapon : LogicController, IPauseable
{
    [Flags]
    public enum OwnerType
    {
        Unknown = 1,
        PlayerHuman = 2,
        PlayerAI = 4,
        PlayerUI = 8,
        Enemy = 16,
        EnemyBoss = 32,
        EnemyTurret = 64,
        EnemyTurretRanged = 128,
        EnemyVehicle = 256,
    }

    /// <summary>Whom the damage is credited to.</summary>
    public enum AttackSource
    {
        Unknown,
        Crew_Slot0,
        Crew_Slot1,
        Crew_Slot2,
        Enemy,
    }

    /// <summary>No shot flies farther.</summary>
    const float LongestRange = 200;

    [Runtime] public OwnerType Owner = OwnerType.Unknown;
    [Runtime] public AttackSource Source;

    /// <summary>The character types of its carrier.</summary>
    [Runtime] public int OwnerTypeMask;

    [Runtime] public bool IsSecondary;

    /// <summary>Its record in the <see cref="WeaponStatManager"/>.</summary>
    [Runtime] public int StatIndex { get; set; }

    [Runtime] public DamageAttacker? AttackDamageHandler { get; set; }

    [Runtime] public bool SkillBoostActive { get; set; }

    /// <summary>False for the weapon of an ability.</summary>
    public bool IsCraftWeapon { get; private set; } = true;

    public int AbilityCardExternalID { get; private set; }

    /// <summary>Null until the weapon is bound.</summary>
    public WeaponDatabase.WeaponInstance? WeaponDBInstance { get; private set; }

    protected WeaponDatabase.WeaponInstance Definition =>
        WeaponDBInstance ?? throw new InvalidOperationException($"{Host.Path} is not bound to a weapon");

    public virtual void OnPause(bool doPause) => Enabled = !doPause;

    public void RegisterWeapon() => StatIndex = WeaponStatManager.RegisterWeapon(this);

    public void BindWeaponDB(WeaponDatabase.WeaponInstance weaponInst)
    {
        WeaponDBInstance = weaponInst;
        OnBindWeaponDB(weaponInst);
    }

    public void SetIsCraftWeapon(bool flag, int abilityCardID) =>
        (IsCraftWeapon, AbilityCardExternalID) = (flag, abilityCardID);

    public float GetWarmUpTime() => WeaponDBInstance?.WarmupTime ?? 0;

    public float GetBulletsPerSecond() => Definition.ProjectilePattern is { Length: > 0 } preset
        ? AIBrainManager.Instance.GetProjectilePatternShotsPerSecond(preset)
        : Definition.BulletsPerSecond;

    public float GetBulletSpeed() => Definition.BulletSpeed;

    public float GetSplashRadius() => Definition.SplashRadius;

    public float GetBulletLifetime() => MathF.Min(LongestRange / Definition.BulletSpeed, Definition.BulletLifetime);

    public bool GetProjectileKillOffScreen() => Definition.ProjectileKillOffScreen;

    /// <summary>Drawn anew at each call.</summary>
    public float GetReloadTime()
    {
        var time = Rand.RandomFloat(Definition.ReloadTimeMin, Definition.ReloadTimeMax);
        return Owner == OwnerType.PlayerHuman
            ? Rand.RandomFloat(Definition.ReloadPlayerTimeMin, Definition.ReloadPlayerTimeMax)
            : time;
    }

    /// <summary>Buffs enlarge only the clip of the member that the player leads.</summary>
    public virtual int GetClipCapacity(bool baseCapacity = false) => Owner != OwnerType.PlayerHuman
        ? Definition.ClipCapacity
        : (int)BuffManager.Instance.ModifyStat(
            Definition.ClipCapacity, IsCraftWeapon ? BuffManager.ClipSizeHash : BuffManager.AbilityClipSizeHash);

    protected virtual void OnBindWeaponDB(WeaponDatabase.WeaponInstance weaponInst)
    {
    }
}

/// <summary>The sides that weapons fight for. An unknown owner is on none.</summary>
public static class WeaponSides
{
    extension(Weapon.OwnerType owner)
    {
        public bool IsSquad => owner is Weapon.OwnerType.PlayerHuman or Weapon.OwnerType.PlayerAI;

        /// <summary>The squad, and its members as the menus show them.</summary>
        public bool IsPlayerSide => owner.IsSquad || owner == Weapon.OwnerType.PlayerUI;

        public bool IsEnemy => owner >= Weapon.OwnerType.Enemy;
    }
}
