namespace Dravon.Engine;

/// <summary>Particles that are born together, some time after an effect's round has begun.</summary>
public record struct ParticleBurst(float Time, int Count)
{
    /// <summary>Reads "time:count".</summary>
    public static ParticleBurst Parse(string text)
    {
        var numbers = NumberList.Parse(text.Replace(':', ' '), 2);
        return new ParticleBurst(numbers[0], (int)numbers[1]);
    }
}
