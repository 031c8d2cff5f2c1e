namespace Dravon.Cards;

/// <summary>What raids on captains cost, and what keeps theirs away.</summary>
public static class RaidRule
{
    static readonly TimeSpan Week = TimeSpan.FromDays(7);

    /// <summary>When the next raid on an island can come at the earliest: there are only so many in a week.</summary>
    /// <param name="raids">When there were others, in any order.</param>
    public static DateTime NextRaid(IEnumerable<DateTime> raids, MetaConsts tunables) =>
        raids.OrderDescending().Skip(tunables.PvpRaidsAWeek - 1).FirstOrDefault() + Week;

    /// <summary>A shield is shown to end so much early: nobody is raided while it still seems to hold.</summary>
    public static TimeSpan ShieldMargin(MetaConsts tunables) =>
        TimeSpan.FromSeconds(tunables.PvpGraceTime + tunables.PvpHeartbeatTime + tunables.PvpShieldTimeUITolerance);

    /// <summary>The price of a search for a captain, unless something pays for it.</summary>
    public static CommodityAmount SearchPrice(LeagueInfo? league, MetaConsts tunables) =>
        (tunables.PvpEnemyCostFromLeague ? league?.PvPCost : tunables.PvpNewEnemyShuffleCost2) is [var price, ..]
            ? price
            : CommodityAmount.Free;
}
