namespace Dravon;

// Later: what a mission asks of shots and of the weapons' statistics.
public partial class Projectile
{
    public static void DestroyAllProjectiles(bool bDestroy)
    {
    }
}

public sealed partial class WeaponStatManager
{
    public void ResetWeaponStats()
    {
    }

    public int GetCivilianKills(Weapon.OwnerType owner) => 0;

    public int Global_GetShotsFired(Weapon.OwnerType owner) => 0;

    public int Global_GetDamageCash(Weapon.OwnerType owner) => 0;

    public float GetShotHitPercentage(Weapon.OwnerType owner) => 0;
}
