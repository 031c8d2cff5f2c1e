namespace Dravon;

/// <summary>Pulls the particles of its effect to a target as their lives run out.</summary>
public sealed class ParticlePositionAttractor : Script
{
    public SceneObject? Target;

    /// <summary>The particles land on the target, instead of only closing in on it.</summary>
    public bool Simple;

    /// <summary>They fly in a straight line and arrive as they die.</summary>
    public bool Linear;

    readonly Dictionary<int, Vector3> particleInitialPositionMap = [];
    Particle[] particles = [];
    ParticleEffect? effect;

    protected override void OnCreated() => effect = Get<ParticleEffect>();

    protected override void OnDisabled() => particleInitialPositionMap.Clear();

    protected override void OnStep()
    {
        if (effect == null || effect.Count == 0 || Target == null)
            return;

        if (particles.Length < effect.Count)
            particles = new Particle[2 * effect.Count];

        var live = particles.AsSpan(0, effect.Read(particles));
        var target = effect.WorldSpace ? Target.Transform.Position : Transform.ToLocal(Target.Transform.Position);
        if (Linear)
            UpdateLinear(live, target);
        else
            UpdateExp(live, target);

        effect.Write(live);
    }

    void UpdateExp(Span<Particle> live, Vector3 target)
    {
        foreach (ref var particle in live)
            particle.Position = Vector3.LerpClamped(target, particle.Position, particle.Life + (Simple ? -0.1f : 0.2f));
    }

    void UpdateLinear(Span<Particle> live, Vector3 target)
    {
        foreach (ref var particle in live)
        {
            particleInitialPositionMap.TryAdd(particle.Id, particle.Position);
            var first = particleInitialPositionMap[particle.Id];
            particle.Position = Vector3.LerpClamped(target, first, particle.Life / particle.StartLife);
        }
    }
}
