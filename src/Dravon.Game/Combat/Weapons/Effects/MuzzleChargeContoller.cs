namespace Dravon;

/// <summary>What a muzzle shows while its weapon charges.</summary>
public sealed class MuzzleChargeContoller : Script
{
    const float LineMetres = 30;

    /// <summary>After so many steps of its way a shot is taken to have reached its level.</summary>
    const int BentSteps = 20;

    public List<ParticleEffect?> ParticleSystems = [];

    /// <summary>Shows on which line one hard shot will come. Without it the weapon may still turn.</summary>
    public LineStrip? AimLine;

    WeaponProjectile? announced;
    Vector3 besideSquad;

    public bool IsCharging { get; private set; }

    public void EnableCharge(bool enable)
    {
        if (enable == IsCharging)
            return;

        IsCharging = enable;
        AimLine.Alive?.Enabled = enable;
        announced = null;
        foreach (var effect in ParticleSystems)
        {
            if (enable)
                effect.Alive?.Play();
            else
                effect.Alive?.Stop();
        }
    }

    /// <summary>
    /// Lays the line out on the way that a shot would take now. However the gun sways and walks, it stays where it
    /// passes the squad; its near end stays at the muzzle.
    /// </summary>
    /// <returns>Where the shot must go to keep to it; null without a line.</returns>
    public Vector3? LayAimLine(WeaponProjectile weapon)
    {
        if (AimLine == null || weapon.WeaponTipLocator.Alive is not { Transform: var muzzle })
            return null;

        // A mech's shots come down from its shoulders, and the flak's pass over the landing squad.
        var ahead = weapon.Owner == Weapon.OwnerType.EnemyBoss ? muzzle.Forward : muzzle.Forward.Flat.Normalized;
        var metres = AIBrainManager.MainPlayer.Alive is { Transform.Position: var squad }
            ? Maths.Clamp(Vector3.Dot(squad - muzzle.Position, ahead), 1, LineMetres)
            : LineMetres;
        (announced, besideSquad) = (weapon, muzzle.Position + ahead * metres);
        DrawLine();
        return besideSquad;
    }

    protected override void OnLateStep() => DrawLine();

    void DrawLine()
    {
        if (announced.Alive is not { WeaponTipLocator.Alive.Transform: var muzzle } weapon)
            return;

        var (from, way) = (muzzle.Position, (besideSquad - muzzle.Position).Normalized);
        if (weapon.ShotLevel is not var (height, share))
        {
            AimLine.Alive?.SetPoints([from, from + way * LineMetres]);
            return;
        }

        Span<Vector3> points = stackalloc Vector3[BentSteps + 1];
        var step = way * (weapon.GetBulletSpeed() / Clock.Rate);
        for (var i = 0; i < BentSteps; i++)
            points[i] = (from + step * i) with { Y = Maths.Lerp(height, from.Y, MathF.Pow(1 - share, i)) };
        points[^1] = (from + way * LineMetres) with { Y = height };
        AimLine.Alive?.SetPoints(points);
    }
}
