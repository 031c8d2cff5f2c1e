namespace Dravon;

/// <summary>The particles at a muzzle while its weapon charges.</summary>
public sealed class MuzzleChargeContoller : Script
{
    public List<ParticleEffect?> ParticleSystems = [];

    public bool IsCharging { get; private set; }

    public void EnableCharge(bool enable)
    {
        if (enable == IsCharging)
            return;

        IsCharging = enable;
        foreach (var effect in ParticleSystems)
        {
            if (enable)
                effect.Alive?.Play();
            else
                effect.Alive?.Stop();
        }
    }
}
