namespace Dravon.Server;

/// <summary>Sends the prizes of timed events to the inbox, each once: for points at once, for places at the end.</summary>
public sealed class EventPrizes
{
    /// <summary>The latest event that has been looked at.</summary>
    public long EventTS;

    /// <summary>The thresholds whose prizes have been sent.</summary>
    public List<int> Paid = [];

    public bool Closed;

    /// <summary>
    /// For the event that was on show at that moment. One that began and went while the player was away pays nothing.
    /// </summary>
    public static void PostDue(PlayerProfile profile, DateTime moment)
    {
        if (EventStandings.Begun(profile, moment) is { } standings)
            profile.State<EventPrizes>().Settle(standings, profile);
    }

    void Settle(EventStandings standings, PlayerProfile profile)
    {
        var info = standings.Event;
        if (info.EventTS != EventTS)
            (EventTS, Paid, Closed) = (info.EventTS, [], false);
        if (Closed)
            return;

        Closed = profile.Now >= info.End;
        if (info.GetIsStandardEvent())
        {
            var points = standings.OwnPoints();
            foreach (var tier in info.Rewards)
            {
                if (tier.RewardThreshold <= points && !Paid.Contains(tier.RewardThreshold))
                    Post(tier, "Points", tier.RewardThreshold);
            }
        }
        else if (Closed && standings.OwnPoints() > 0)
        {
            var rank = (info.GetIsSoloEvent() ? standings.OfCaptains() : standings.OfCartels()).OwnPosition + 1;
            if (info.Rewards.Find(tier => rank <= tier.RewardThreshold) is { } prize)
                Post(prize, info.GetIsWarEvent() ? "Rank" : rank == 1 ? "Won" : "Lost", rank);
        }

        void Post(TimedEvent.RewardInfo tier, string reason, int number)
        {
            var letter = Inbox.Letter.Gift(
                $"QUESTEVENT_Quest_Title_{info.FriendlyID}", $"INBOX_EventPrize_{reason}", tier.Rewards, $"{number}");
            Inbox.Of(profile).Post(letter, profile);
            Paid.Add(tier.RewardThreshold);
        }
    }
}
