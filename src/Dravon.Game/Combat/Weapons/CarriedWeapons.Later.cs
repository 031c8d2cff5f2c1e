/*
 * Gives characters calls on the weapons that they carry. The rate of fire is read from the
 * weapon's database instance; the calls on projectiles and the manager change nothing and return
 * false, null or an empty run of steps, so callers must accept those as normal answers.
 */
namespace Dravon;

// Later: what characters ask of the weapons that they carry.
public partial class Weapon
{
    [Runtime] public bool IsSecondary;

    /// <summary>
    /// Gives 0 without a database instance, so test it before dividing by it.
    /// </summary>
    public float GetBulletsPerSecond() => WeaponDBInstance?.BulletsPerSecond ?? 0;
}

public partial class WeaponProjectile
{
    public SceneObject? WeaponTipLocator, RightHandLocator;
    [Runtime] public int OwnerTypeMask, WeaponIndex;
    [Runtime] public Action<int, WeaponProjectile>? WeaponFireEvent;

    public bool CanFire() => false;

    public bool FireMultiple(Vector3? target, int shots) => false;

    public bool FireSingleForceMiss(Vector3 target, bool forceMiss) => false;

    public void StopFire(bool forceHideMuzzleFlash) { }

    public void EnemyFireReallyEnd() { }

    public void DropWeapon(float deleteTime) { }

    public void Reload(float time) { }

    public void ForceFullReload() { }

    public void ForcePartialReload(float normalisedClip) { }
}

public sealed partial class WeaponManager
{
    public SceneObject? CreateWeapon(WeaponDatabase.WeaponInstance instance, Weapon.OwnerType owner, int mask) => null;

    public SceneObject? CreateEquipment(string equipmentID) => null;

    public Steps AddCharacterViewerWeaponAsync(string weaponID)
    {
        yield break;
    }

    public void RemoveCharacterViewerWeapon(string weaponID) { }
}
