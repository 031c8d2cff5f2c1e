namespace Dravon;

/// <summary>A weapon that fires projectiles.</summary>
public partial class WeaponProjectile : Weapon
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
}
