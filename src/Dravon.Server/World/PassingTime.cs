namespace Dravon.Server;

/// <summary>The one place where the time that has passed since a player's last command is caught up.</summary>
/// <remarks>
/// Nothing on the server runs by itself. Before a command, each rule lets happen what was due by now. A rule works out
/// the result for the whole span, so that a month away costs no more than an hour.
/// </remarks>
static class PassingTime
{
    /// <summary>How often at most the world's rules run. They may open stored records, which costs a write.</summary>
    public static readonly TimeSpan Beat = TimeSpan.FromMinutes(1);

    /// <summary>What others do. Each is given the moment up to which it has run before.</summary>
    static readonly Action<PlayerProfile, DateTime>[] WorldRules =
        [ResourceBases.Lose, CartelLife.CatchUp, StageProgress.CatchUp];

    public static void CatchUp(PlayerProfile profile)
    {
        // First all are found, because the rules let cards go and come.
        foreach (var card in profile.Cards.Where(IsUnderway).ToArray())
            ApplyCardRules(card, profile);
        ResourceBases.Deliver(profile);

        // Seasons and events end at midnight, and somebody may be watching.
        if (profile.LastBeat is { } beat && (profile.Now - beat).Duration() < Beat && beat.Date == profile.Now.Date)
            return;

        // A clock that was set back must not let the same hours happen twice.
        var mark = profile.State<CaughtUp>();
        var since = mark.Until ??= profile.Now;
        profile.LastBeat = profile.Now;
        if (since > profile.Now)
            return;

        mark.Until = profile.Now;
        LetPass(since, profile);
    }

    /// <summary>
    /// Halts where the season and the event end in which the player was last seen: their prizes go by how everybody
    /// stood then, whatever has happened since.
    /// </summary>
    static void LetPass(DateTime lastSeen, PlayerProfile profile)
    {
        var (now, since, raids) = (profile.Now, lastSeen, new RaidsOnPlayer(profile, lastSeen));
        DateTime?[] ends = [Leaderboards.SeasonEnd(lastSeen), EventStandings.Begun(profile, lastSeen)?.Event.End, now];
        foreach (var moment in ends.OfType<DateTime>().Where(end => end > lastSeen && end <= now).Distinct().Order())
        {
            profile.Now = moment;
            raids.CatchUp();
            foreach (var rule in WorldRules)
                rule(profile, since);
            Seasons.CatchUp(profile, since, lastSeen);
            EventPrizes.PostDue(profile, lastSeen);
            since = moment;
        }

        EventPrizes.PostDue(profile, now);
        DailyStar.PostForgotten(profile);
    }

    /// <summary>Asked of every card before every command. Most are trees and rocks, which no rule below changes.</summary>
    static bool IsUnderway(MetaCard card) =>
        card.LevelUpTime != null || card.LastCollectTime != null || card.FID == PlacementCardDefinition.Cleared;

    static void ApplyCardRules(MetaCard card, PlayerProfile profile)
    {
        profile.SettleUpgrade(card);
        SeaFinds.Settle(card, profile);
    }

    sealed class CaughtUp
    {
        public DateTime? Until;
    }
}
