namespace Dravon;

/// <summary>A weapon in somebody's hands.</summary>
public partial class Weapon : Script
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

    [Runtime] public DamageAttacker? AttackDamageHandler { get; set; }

    /// <summary>Null until the weapon is bound.</summary>
    public WeaponDatabase.WeaponInstance? WeaponDBInstance { get; private set; }

    public void BindWeaponDB(WeaponDatabase.WeaponInstance weaponInst) => WeaponDBInstance = weaponInst;
}
