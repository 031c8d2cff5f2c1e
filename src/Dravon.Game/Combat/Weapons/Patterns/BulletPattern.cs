namespace Dravon;

/// <summary>How a weapon sprays its shots, written like "C:5,A:-40,A+:20,P:1000|C:1".</summary>
public sealed partial class BulletPattern : Script
{
    public enum PatternFlow
    {
        Linear,
        LinearRandomStart,
        Random,
        RandomChange,
    }

    public enum VehicleWeaponAimType
    {
        Player,
        Owner,
        World,
    }

    /// <summary>Waves with '|' between them, or the names of presets with ',' between them.</summary>
    public string PatternString = "";

    /// <summary>Launches the shots, and gives the values that the text writes as "W".</summary>
    [Runtime] public WeaponProjectile? Weapon;

    public List<BulletPatternElement> PatternList { get; } = [];

    /// <summary>The order in which the waves come.</summary>
    public PatternFlow Flow { get; private set; }

    /// <summary>Four paths on the ground that a vehicle's aim can follow.</summary>
    public List<List<Vector3>> AttackTargetShape { get; } = [];

    public VehicleWeaponAimType VwAimType { get; private set; }

    /// <summary>How fast a vehicle's weapon turns between its bursts; -1 if the pattern does not say.</summary>
    public float VwRotSpeedYaw { get; private set; } = -1;

    public float VwRotSpeedPitch { get; private set; } = -1;

    /// <summary>The same while it fires.</summary>
    public float VwRotSpeedYaw2 { get; private set; } = -1;

    public float VwRotSpeedPitch2 { get; private set; } = -1;

    /// <summary>The muzzle flash turns with the last shot.</summary>
    public bool AngleMuzzleFlashController { get; private set; }

    protected override void OnStarted()
    {
        if (PatternList.Count == 0)
            DecodePatternString();
        WeaponSpinner = WeaponSpinner.Alive ?? Get<WeaponSpinner>();
    }
}
