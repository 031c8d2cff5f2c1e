namespace Dravon.Cards;

/// <summary>What a booster gives the buildings around it.</summary>
/// <param name="Strength">Null for a boost that only gives a colour.</param>
public sealed record Boost(string Buff, float? Strength)
{
    /// <summary>Says how many seconds lie between two guards, where less is more.</summary>
    public const string GuardInterval = "buffBoostTroopRate";

    /// <summary>An overloaded booster grants twice as much.</summary>
    public static float Granted(string buff, float value, bool overloaded) =>
        overloaded && buff != GuardInterval ? value * 2 : value;

    /// <inheritdoc cref="Granted(string, float, bool)"/>
    public Boost Granted(bool overloaded) =>
        Strength is { } plain ? this with { Strength = Granted(Buff, plain, overloaded) } : this;

    /// <param name="entry">"buff:strength", or the buff alone.</param>
    public static Boost Parse(string entry) =>
        new(Pairs.Name(entry), float.TryParse(Pairs.Value(entry), out var strength) ? strength : null);
}
