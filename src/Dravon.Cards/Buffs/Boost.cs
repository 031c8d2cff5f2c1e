namespace Dravon.Cards;

/// <summary>What a booster gives the buildings around it.</summary>
/// <param name="Strength">Null for a boost that only gives a colour.</param>
public sealed record Boost(string Buff, float? Strength)
{
    /// <param name="entry">"buff:strength", or the buff alone.</param>
    public static Boost Parse(string entry) =>
        new(Pairs.Name(entry), float.TryParse(Pairs.Value(entry), out var strength) ? strength : null);
}
