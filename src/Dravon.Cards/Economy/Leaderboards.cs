namespace Dravon.Cards;

/// <summary>What client and server must agree on about the leaderboards and their seasons.</summary>
public static class Leaderboards
{
    /// <summary>The board of the timed event that is on show.</summary>
    public const string EventPoints = "EP";

    /// <summary>Counters that only the boards are about.</summary>
    public const string LegendPoints = "commodityLegend", WonRaids = "commodityWinBattle",
        WonRevenges = "commodityWinRevenge";

    /// <summary>A season is a month of the calendar, in UTC.</summary>
    public static DateTime SeasonEnd(DateTime now) =>
        new DateTime(now.Year, now.Month, 1, 0, 0, 0, DateTimeKind.Utc).AddMonths(1);
}
