namespace Dravon;

/// <summary>What a muzzle shows while its weapon charges.</summary>
public sealed class MuzzleChargeContoller : Script
{
    const float LineMetres = 30;

    public List<ParticleEffect?> ParticleSystems = [];

    /// <summary>Shows on which line one hard shot will come. Without it the weapon may still turn.</summary>
    public LineStrip? AimLine;

    public bool IsCharging { get; private set; }

    public void EnableCharge(bool enable)
    {
        if (enable == IsCharging)
            return;

        IsCharging = enable;
        AimLine.Alive?.Enabled = enable;
        foreach (var effect in ParticleSystems)
        {
            if (enable)
                effect.Alive?.Play();
            else
                effect.Alive?.Stop();
        }
    }

    /// <summary>Lays the line out, and leaves it there however the gun sways.</summary>
    /// <param name="level">For shots that are drawn to the squad's height; a mech's come down from its shoulders.</param>
    /// <returns>Where the shot must go to keep to it; null without a line.</returns>
    public Vector3? LayAimLine(Transform muzzle, bool level)
    {
        if (AimLine == null)
            return null;

        var end = muzzle.Position + (level ? muzzle.Forward.Flat.Normalized : muzzle.Forward) * LineMetres;
        AimLine.SetPoints([muzzle.Position, end]);
        return end;
    }
}
