namespace Dravon;

// Later: what weapons and brains ask of patterns, thrown and homing shots, and of the effects on a weapon.
public sealed partial class BulletPattern
{
    [Runtime] public Vector3? VFireAt;

    public bool IsShooting => false;

    public int BehaviourState => 0;

    public float IterationProgress => 0;

    public MuzzleFlashController? MuzzleFlashController => null;

    public void SetWeapon(WeaponProjectile weapon) => Weapon = weapon;

    public void EnableFiring(bool enable) { }

    public void SetShotSound(string sound, bool looping) { }
}

public sealed class WeaponThrown : Weapon
{
    public Vector3 LocalGravity;
    public float Damage;
    [Runtime] public int BlastIndex;
    [Runtime] public string AudioFlight = "";
    [Runtime] public WeaponProjectile? OwnerWeapon;

    public void SetThrownTargetPos(Vector3 target) { }
}

public sealed class WeaponLookForward : Script
{
    public void SetParentTransform(Transform parent) { }
}

public sealed class ProjectileHoming : Script
{
    public Vector3 VHomingDestination;

    public void DecodeHomingBehaviourString(string text, string projectileID) { }
}

public sealed class MuzzleFlashController : Script
{
    public void SetOwnerTypeIsEnemy(bool isEnemy) { }

    public void Flash(float flashTime) { }

    public void ForceOff() { }
}

public sealed class MuzzleChargeContoller : Script
{
    public bool IsCharging => false;

    public void EnableCharge(bool enable) { }
}

public class ProjectileSprite : Script
{
    public void SetParticleSprite(string sprite, string element, float scale) { }
}

public sealed class Trail : Script;
