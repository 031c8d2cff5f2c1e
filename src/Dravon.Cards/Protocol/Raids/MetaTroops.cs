namespace Dravon.Cards;

/// <summary>The troops in the headquarters, and the shield over the island.</summary>
public sealed class MetaTroops
{
    public ServerTime? ShieldUntil;

    /// <summary>Friendly ids; <see cref="TroopCount"/> has their numbers in the same order.</summary>
    public string[]? Troops;

    public int[]? TroopCount;
}
