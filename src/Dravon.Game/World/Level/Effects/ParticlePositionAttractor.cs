namespace Dravon;

/// <summary>Pulls the particles of its effect to a target as their lives run out.</summary>
public sealed class ParticlePositionAttractor : ParticleSteering
{
    /// <summary>The particles land on the target, instead of only closing in on it.</summary>
    public bool Simple;

    /// <summary>They fly in a straight line and arrive as they die.</summary>
    public bool Linear;

    // Each step carries the living over from the one to the other, so the dead are forgotten.
    Dictionary<int, Vector3> particleInitialPositionMap = [], survivors = [];

    protected override void OnDisabled() => particleInitialPositionMap.Clear();

    protected override void Steer(ParticleEffect effect, Span<Particle> live, Vector3 target)
    {
        var point = effect.WorldSpace ? target : Transform.ToLocal(target);
        if (Linear)
            UpdateLinear(live, point);
        else
            UpdateExp(live, point, Simple ? -0.1f : Lag);
    }

    void UpdateLinear(Span<Particle> live, Vector3 point)
    {
        survivors.Clear();
        foreach (ref var particle in live)
        {
            var first = particleInitialPositionMap.GetValueOrDefault(particle.Id, particle.Position);
            survivors[particle.Id] = first;
            particle.Position = Vector3.LerpClamped(point, first, particle.Life / particle.StartLife);
        }

        (particleInitialPositionMap, survivors) = (survivors, particleInitialPositionMap);
    }
}
