namespace Dravon;

/// <summary>What many screens of the front end need alike.</summary>
public static partial class MenuMode_Helpers
{
    /// <returns>Undefined if the id names no weapon.</returns>
    public static DamageElement GetWeaponDamageType(string? weaponID) =>
        DamageElementNames.FromName(weaponID?[(weaponID.LastIndexOf('_') + 1)..]);
}
