namespace Dravon;

// Later: what the actions of a brain ask of weapons and their shots.
public partial class WeaponProjectile
{
    [Runtime] public bool TransitionFire;
    [Runtime] public Transform? RemoteTransform;
    [Runtime] public Action<Projectile, WeaponProjectile>? OnCreateProjectile;
    [Runtime] public Action<WeaponThrown, WeaponProjectile>? OnCreateThrown;
    public SceneObject? LeftHandLocator;

    public Script? MuzzleFlashController => null;

    public bool InReadyState() => false;

    public bool FireAutomatic(Vector3? target) => false;

    public bool FireSingle(Vector3? target) => false;

    public int GetCurrentClipAmmo() => 1;

    public int GetClipCapacity() => 1;

    public void IncrementClipAmmo(int rounds) { }

    public float GetReloadTime() => 1;

    public float GetFireTimeOutTime() => 0;

    public void UpdateTargetPosition(Vector3 target) { }

    public bool UsesBulletPatterns() => false;

    public BulletPattern? GetBulletPattern() => null;

    public bool IsBulletPatternFiring() => false;

    public void EnableBulletPatternFiring(bool bEnable, Vector3? fireAt = null) { }
}

public sealed class WeaponThrown : Script
{
    public Vector3 LocalGravity;
}

public sealed class WeaponLookForward : Script
{
    public void SetParentTransform(Transform parent) { }
}

public partial class Projectile
{
    public float HeightClamp, ClampInterp;
}

public sealed class ProjectileHoming : Projectile
{
    public Vector3 VHomingDestination;
}

public sealed partial class BulletPattern
{
    public int BehaviourState => 0;

    public float IterationProgress => 0;

    public Script? MuzzleFlashController => null;
}
