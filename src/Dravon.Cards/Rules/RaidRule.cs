namespace Dravon.Cards;

/// <summary>What raids on captains cost, and what keeps theirs away.</summary>
public static class RaidRule
{
    static readonly TimeSpan Week = TimeSpan.FromDays(7);

    /// <summary>What keeps other captains away from an island.</summary>
    public enum Peace
    {
        None,

        /// <summary>It has a small headquarters, or no carrier to buy a shield and to strike back.</summary>
        Beginner,

        /// <summary>They have not noticed yet that the headquarters is worth a raid.</summary>
        Unnoticed,
        Shield,

        /// <summary>There have been enough raids in the last seven days.</summary>
        Rested,
    }

    /// <summary>
    /// When other captains can next raid the player's island, null for not before it has grown; and what keeps them away
    /// until then.
    /// </summary>
    /// <param name="after">Not before this time.</param>
    /// <param name="raids">When they have come already, in any order.</param>
    public static (DateTime? When, Peace Until) NextOnPlayer(
        DateTime after, RuleContext player, MetaTroops troops, IEnumerable<DateTime> raids)
    {
        var tunables = player.Tunables;
        var worthwhile = troops.NoticedHQs.Where(hq => hq.Key >= tunables.PvpRaidsFromHQ).ToList();
        if (worthwhile.Count == 0 || player.FindCard(AttributeCardDefinition.Carrier) == null)
            return (null, Peace.Beginner);

        (DateTime? When, Peace)[] reasons =
        [
            (after, Peace.None),
            (worthwhile.Min(hq => hq.Value.Time), Peace.Unnoticed),
            (troops.ShieldUntil?.Time, Peace.Shield),
            (raids.OrderDescending().Skip(tunables.PvpRaidsAWeek - 1).FirstOrDefault() + Week, Peace.Rested),
        ];
        return reasons.MaxBy(reason => reason.When);
    }

    /// <summary>A shield is shown to end so much early: nobody is raided while it still seems to hold.</summary>
    public static TimeSpan ShieldMargin(MetaConsts tunables) =>
        TimeSpan.FromSeconds(tunables.PvpGraceTime + tunables.PvpHeartbeatTime + tunables.PvpShieldTimeUITolerance);

    /// <summary>The price of a search for a captain, unless something pays for it.</summary>
    public static CommodityAmount SearchPrice(LeagueInfo? league, MetaConsts tunables) =>
        (tunables.PvpEnemyCostFromLeague ? league?.PvPCost : tunables.PvpNewEnemyShuffleCost2) is [var price, ..]
            ? price
            : CommodityAmount.Free;
}
