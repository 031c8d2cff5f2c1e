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

    /// <summary>Each is given the moment up to which it has run before.</summary>
    static readonly Action<PlayerProfile, DateTime>[] WorldRules =
    [
        RaidsOnPlayer.CatchUp,
        ResourceBases.Lose,
        CartelLife.CatchUp,
        Seasons.CatchUp,
        EventPrizes.CatchUp,
    ];

    public static void CatchUp(PlayerProfile profile)
    {
        // A copy, because cards may go and come.
        foreach (var card in profile.Cards.ToArray())
            ApplyCardRules(card, profile);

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
        foreach (var rule in WorldRules)
            rule(profile, since);
    }

    /// <summary>Before every command, so each rule begins with what most cards lack.</summary>
    static void ApplyCardRules(MetaCard card, PlayerProfile profile)
    {
        profile.SettleUpgrade(card);
        if (card.LastCollectTime == null)
            return;

        ResourceBases.Deliver(card, profile);
        SeaFinds.Settle(card, profile);
    }

    sealed class CaughtUp
    {
        public DateTime? Until;
    }
}
