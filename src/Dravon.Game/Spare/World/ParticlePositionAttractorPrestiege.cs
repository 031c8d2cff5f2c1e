namespace Dravon;

/// <summary>Pulls the particles of an effect that is simulated in the world's space towards a target.</summary>
public sealed class ParticlePositionAttractorPrestiege : ParticleSteering
{
    protected override void Steer(ParticleEffect effect, Span<Particle> live, Vector3 target) =>
        UpdateExp(live, target, Lag);
}
