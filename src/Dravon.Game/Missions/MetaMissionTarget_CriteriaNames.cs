namespace Dravon;

/// <summary>The limits that a mission can set on how it is won.</summary>
public enum MetaMissionTarget_CriteriaNames
{
    MaxBullets,
    MaxCivilians,
    MinAccuracy,
    PropertyDamage,
    None,
}
