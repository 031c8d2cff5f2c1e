namespace Dravon.Server;

/// <summary>
/// Tells whether a card has changed. Every command asks this of every card, so it writes no text to compare.
/// </summary>
static class CardState
{
    public static bool Same(MetaCard a, MetaCard b) =>
        SameNumbers(a, b) && a.FID == b.FID
        && Same(a.X, b.X) && Same(a.Y, b.Y) && Same(a.A, b.A) && Same(a.G, b.G)
        && (SharesRest(a, b) || SameRest(a, b));

    /// <summary>Without a branch, which is how hundreds of cards are passed over soonest.</summary>
    static bool SameNumbers(MetaCard a, MetaCard b) =>
        a.V == b.V & a.VU == b.VU & a.VP == b.VP & a.VE == b.VE & a.P == b.P & a.S == b.S & a.VS == b.VS
        & a.EV == b.EV & a.EVU == b.EVU & a.EVB == b.EVB & a.EVI == b.EVI & a.EVP == b.EVP & a.EVE == b.EVE;

    /// <summary>True for the trees and rocks, which are most of the cards: neither has any of these.</summary>
    static bool SharesRest(MetaCard a, MetaCard b) =>
        a.T == b.T & a.E == b.E & a.CT == b.CT & a.TS == b.TS & a.U == b.U & a.CR == b.CR
        & a.AA == b.AA & a.AI == b.AI & a.C == b.C & a.R == b.R & a.AF == b.AF
        & a.GSA == b.GSA & a.GSA2 == b.GSA2;

    static bool SameRest(MetaCard a, MetaCard b) =>
        Same(a.T, b.T) && Same(a.E, b.E) && Same(a.CT, b.CT) && Same(a.TS, b.TS)
        && Same(a.U, b.U) && Same(a.CR, b.CR) && Same(a.AA, b.AA) && Same(a.AI, b.AI)
        && Same(a.C, b.C) && Same(a.R, b.R) && Same(a.AF, b.AF) && Same(a.GSA, b.GSA) && Same(a.GSA2, b.GSA2);

    static bool Same(ServerTime? a, ServerTime? b) => a?.Time == b?.Time;

    /// <summary>The places of a card are arrays too, but too short for a general comparison to pay.</summary>
    static bool Same(int[]? a, int[]? b)
    {
        if (a == null || b == null || a.Length != b.Length)
            return a == b;

        for (var i = 0; i < a.Length; i++)
        {
            if (a[i] != b[i])
                return false;
        }

        return true;
    }

    static bool Same<T>(T[]? a, T[]? b) where T : IEquatable<T> =>
        a == null || b == null ? a == b : new ReadOnlySpan<T>(a).SequenceEqual(b);

    static bool Same(ServerTime?[]? a, ServerTime?[]? b)
    {
        if (a == null || b == null || a.Length != b.Length)
            return a == b;

        for (var i = 0; i < a.Length; i++)
        {
            if (!Same(a[i], b[i]))
                return false;
        }

        return true;
    }
}
