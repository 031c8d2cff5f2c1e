namespace Dravon;

/// <summary>The game's words for particle effects.</summary>
public static class ParticleSystemExtension
{
    /// <summary>The particles that are alive live on.</summary>
    public static void EnableEmission(this ParticleEffect effect, bool enabled) => effect.Emitting = enabled;
}
