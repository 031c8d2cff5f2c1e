namespace Dravon.Engine;

/// <summary>The values among which each particle gets one by chance.</summary>
public record struct Spread(float Least, float Most)
{
    public static implicit operator Spread(float only) => new(only, only);

    /// <summary>Reads one number, or two.</summary>
    public static Spread Parse(string text) => NumberList.Parse(text) switch
    {
        [var only] => only,
        [var least, var most] => new Spread(least, most),
        _ => throw new FormatException("one number is needed, or the least and the most"),
    };

    public readonly float At(float share) => Least + (Most - Least) * share;
}
