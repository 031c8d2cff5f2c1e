namespace Dravon.Engine;

/// <summary>One living particle of an effect.</summary>
/// <param name="Id">Stays with it for life.</param>
/// <param name="Life">What is left of <paramref name="StartLife"/>.</param>
/// <param name="Size">As it was born; the effect's curve scales it. The same holds for its colour.</param>
public record struct Particle(int Id, Vector3 Position, Vector3 Velocity, float Life, float StartLife, float Size,
    Colour Colour);
