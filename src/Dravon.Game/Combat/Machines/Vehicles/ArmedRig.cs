namespace Dravon;

/// <summary>A rig with its weapon, whose pattern says how fast it is to turn.</summary>
public sealed class ArmedRig
{
    float currentTurnRate, currentPitchRate;

    /// <summary>The weapon's spread becomes the elevation of the rig.</summary>
    public ArmedRig(VehicleWeapon rig, WeaponProjectile? weapon)
    {
        (Rig, Weapon) = (rig, weapon);
        if (weapon.Alive?.WeaponDBInstance is { Spread: not 0 } definition)
            rig.AimHigh = definition.Spread;
    }

    public VehicleWeapon Rig { get; }

    public WeaponProjectile? Weapon { get; }

    /// <param name="hurried">It takes half the times of a burst, whether it fires or not.</param>
    public void UpdateTurnRates(bool hurried = false)
    {
        if (Rig == null || Weapon.Alive?.GetBulletPattern().Alive is not { } pattern)
            return;

        var (turn, pitch) = hurried ? (pattern.VwRotSpeedYaw2 / 2, pattern.VwRotSpeedPitch2 / 2)
            : pattern.IsShooting ? (pattern.VwRotSpeedYaw2, pattern.VwRotSpeedPitch2)
            : (pattern.VwRotSpeedYaw, pattern.VwRotSpeedPitch);
        currentTurnRate = VehicleWeapon.BlendTime(currentTurnRate, turn);
        currentPitchRate = VehicleWeapon.BlendTime(currentPitchRate, pitch);
        Rig.SetTurnSpeeds(currentTurnRate, currentPitchRate);
    }
}
