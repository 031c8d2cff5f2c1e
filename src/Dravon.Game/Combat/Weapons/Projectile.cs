namespace Dravon;

/// <summary>A shot on its way.</summary>
public partial class Projectile : Script
{
    [Runtime] public Weapon.OwnerType OwnerType = Weapon.OwnerType.Unknown;
}
