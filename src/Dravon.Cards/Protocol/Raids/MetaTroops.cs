namespace Dravon.Cards;

/// <summary>The troops in the headquarters, and what holds for raids on the island.</summary>
public sealed class MetaTroops
{
    public ServerTime? ShieldUntil;

    /// <summary>The level of the headquarters that raiders go by: it takes them some days to notice a new one.</summary>
    public int KnownHQ;

    /// <summary>When they will notice the new one; null if there is none.</summary>
    public ServerTime? HQNoticed;

    /// <summary>The level that they will notice then. It may have grown again since.</summary>
    public int NewHQ;

    /// <summary>Friendly ids; <see cref="TroopCount"/> has their numbers in the same order.</summary>
    public string[]? Troops;

    public int[]? TroopCount;

    /// <summary>Each troop by itself.</summary>
    public IEnumerable<string> Each() =>
        (Troops ?? []).Zip(TroopCount ?? [], Enumerable.Repeat).SelectMany(ids => ids);

    /// <summary>The two lists for troops that are named one by one.</summary>
    public static (string[] Troops, int[] TroopCount) Count(string[] troops)
    {
        string[] kinds = [.. troops.Distinct()];
        return (kinds, Array.ConvertAll(kinds, kind => troops.Count(troop => troop == kind)));
    }
}
