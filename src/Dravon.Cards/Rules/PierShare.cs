namespace Dravon.Cards;

/// <summary>What a raid on a captain offers from one pier. The last pier opened offers all, each earlier a sixth less.</summary>
/// <param name="Pier">Counted in the order in which land opens.</param>
/// <param name="Shunt">How many piers the island lacks.</param>
public readonly record struct PierShare(int Pier, int Shunt)
{
    const float Sixth = 0.16666667f;

    /// <summary>The half stars for felling the headquarters.</summary>
    public int HalfStars => Math.Min(Pier + Shunt + 1, Hex.Directions);

    float Fraction => (Pier + Shunt + 1) * Sixth;

    public static int ShuntOf(int piers) => (Hex.Directions - piers) % Hex.Directions;

    public int Trophies(int all) => (int)(all * Fraction);

    /// <summary>A victory is never worth nothing.</summary>
    public int TrophiesWon(int all) => Math.Max(Trophies(all), 1);

    /// <summary>Of the island's whole loot, what lies in the headquarters, in the buildings on the way, or in both.</summary>
    public int Loot(int all, bool includeHQ, bool includeOther, MetaConsts tunables)
    {
        var inHQ = all * tunables.PvpHQShare2;
        var pool = (includeHQ ? inHQ : 0) + (includeOther ? all - inHQ : 0);
        return (int)MathF.Floor((pool * Fraction) + 0.5f);
    }
}
