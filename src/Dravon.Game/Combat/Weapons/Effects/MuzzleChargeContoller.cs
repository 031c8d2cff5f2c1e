namespace Dravon;

/// <summary>What a muzzle shows while its weapon charges.</summary>
public sealed class MuzzleChargeContoller : Script
{
    const float LineMetres = 30;

    public List<ParticleEffect?> ParticleSystems = [];

    /// <summary>Shows on which line one hard shot will come. Without it the weapon may still turn.</summary>
    public LineStrip? AimLine;

    Transform? lineStart;
    Vector3 lineEnd;

    public bool IsCharging { get; private set; }

    public void EnableCharge(bool enable)
    {
        if (enable == IsCharging)
            return;

        IsCharging = enable;
        AimLine.Alive?.Enabled = enable;
        lineStart = null;
        foreach (var effect in ParticleSystems)
        {
            if (enable)
                effect.Alive?.Play();
            else
                effect.Alive?.Stop();
        }
    }

    /// <summary>
    /// Lays the line out. However the gun sways, its far end stays there; its near end stays at the muzzle, which may walk.
    /// </summary>
    /// <param name="level">For shots that are drawn to the squad's height; a mech's come down from its shoulders.</param>
    /// <returns>Where the shot must go to keep to it; null without a line.</returns>
    public Vector3? LayAimLine(Transform muzzle, bool level)
    {
        if (AimLine == null)
            return null;

        lineStart = muzzle;
        lineEnd = muzzle.Position + (level ? muzzle.Forward.Flat.Normalized : muzzle.Forward) * LineMetres;
        DrawLine();
        return lineEnd;
    }

    protected override void OnLateStep() => DrawLine();

    void DrawLine()
    {
        if (lineStart.Alive is { } muzzle)
            AimLine.Alive?.SetPoints([muzzle.Position, lineEnd]);
    }
}
