namespace Dravon;

/// <summary>Moves the living particles of the effect on its object in each step, while it has a target.</summary>
public abstract class ParticleSteering : Script
{
    /// <summary>With it, a particle keeps at least a fifth of its distance in each step.</summary>
    protected const float Lag = 0.2f;

    public SceneObject? Target;

    Particle[] particles = [];
    ParticleEffect? ps;

    protected override void OnStarted() => ps = Get<ParticleEffect>();

    protected override void OnStep()
    {
        if (ps == null || ps.Count == 0 || Target == null)
            return;

        if (particles.Length < ps.Count)
            particles = new Particle[2 * ps.Count];

        var live = particles.AsSpan(0, ps.Read(particles));
        Steer(ps, live, Target.Transform.Position);
        ps.Write(live);
    }

    /// <param name="target">In the world.</param>
    protected abstract void Steer(ParticleEffect effect, Span<Particle> live, Vector3 target);

    /// <summary>
    /// The seconds that a particle has left, plus the offset, are the share of its distance it keeps.
    /// </summary>
    protected static void UpdateExp(Span<Particle> live, Vector3 point, float offset)
    {
        foreach (ref var particle in live)
            particle.Position = Vector3.LerpClamped(point, particle.Position, particle.Life + offset);
    }
}
