namespace Dravon.Cards;

/// <summary>What raids on captains cost, and what keeps theirs away.</summary>
public static class RaidRule
{
    /// <summary>A shield is shown to end so much early: nobody is raided while it still seems to hold.</summary>
    public static TimeSpan ShieldMargin(MetaConsts tunables) =>
        TimeSpan.FromSeconds(tunables.PvpGraceTime + tunables.PvpHeartbeatTime + tunables.PvpShieldTimeUITolerance);

    /// <summary>The price of a search for a captain, unless something pays for it.</summary>
    public static CommodityAmount SearchPrice(LeagueInfo? league, MetaConsts tunables) =>
        (tunables.PvpEnemyCostFromLeague ? league?.PvPCost : tunables.PvpNewEnemyShuffleCost2) is [var price, ..]
            ? price
            : CommodityAmount.Free;
}
