namespace Dravon.Cards;

/// <summary>The troops in the headquarters, and what holds for raids on the island.</summary>
public sealed class MetaTroops
{
    public ServerTime? ShieldUntil;

    /// <summary>From when on raiders know each level of the headquarters: they take some days to notice a new one.</summary>
    public Dictionary<int, ServerTime> NoticedHQs = [];

    /// <summary>Friendly ids; <see cref="TroopCount"/> has their numbers in the same order.</summary>
    public string[]? Troops;

    public int[]? TroopCount;

    /// <summary>The level of the headquarters that raiders go by at this time.</summary>
    public int KnownHQ(DateTime at) => NoticedHQs.Where(hq => hq.Value.Time <= at).Max(hq => (int?)hq.Key) ?? 0;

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
