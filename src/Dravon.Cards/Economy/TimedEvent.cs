namespace Dravon.Cards;

public enum EventType
{
    Unknown,
    Solo,
    Clan,
    SoloWar,
    ClanWar,
    CvC,
}

/// <summary>Which gains of a commodity count for a quest.</summary>
public enum TrackingSource
{
    Unknown,
    Total,
    PvP,
    PvE,
    RBase,
    Build,
    Used,
}

/// <summary>A competition of a few days. Its durations are whole days.</summary>
/// <param name="RemoteContent">Its pictures, each "key:file".</param>
/// <param name="GachaPacks">The card events that it offers.</param>
public partial record TimedEvent(
    string FriendlyID, EventType EventType, ServerTime StartDate, int PreviewDuration, int ActiveDuration,
    int EndedDuration, string[] RemoteContent, string[] GachaPacks)
{
    public const string FileName = "Events.JSON";

    const int Week = 7;

    public List<QuestInfo> Quests { get; } = [];

    public List<RewardInfo> Rewards { get; } = [];

    /// <summary>When it is announced.</summary>
    public DateTime Preview => StartDate.Time.AddDays(-PreviewDuration);

    /// <summary>The last moment for points is just before this.</summary>
    public DateTime End => StartDate.Time.AddDays(ActiveDuration);

    /// <summary>When its results are no longer shown.</summary>
    public DateTime Over => End.AddDays(EndedDuration);

    /// <summary>A row with an id begins an event. Those without a quest or a prize are dropped.</summary>
    public static IEnumerable<TimedEvent> Read(IEnumerable<RawEventInfo> rows)
    {
        List<TimedEvent?> events = [null];
        foreach (var row in rows)
        {
            if (row.FriendlyID.Length > 0)
                events.Add(Create(row));
            events[^1]?.AddQuest(row);
            events[^1]?.AddReward(row);
        }

        return events.OfType<TimedEvent>().Where(info => info.GetIsValid());
    }

    /// <summary>After so many days, a whole number of weeks, each of these events has its next turn.</summary>
    public static int DaysOfRound(IReadOnlyCollection<TimedEvent> turns)
    {
        var days = turns.Count == 0 ? 0 : (turns.Max(turn => turn.Over) - turns.Min(turn => turn.Preview)).Days;
        return Math.Max(1, (days + Week - 1) / Week) * Week;
    }

    /// <returns>When its first turn begins, from this one on, that is not over.</returns>
    public ServerTime NextStart(DateTime now, int daysOfRound)
    {
        var rounds = Over > now ? 0 : (now - Over).Days / daysOfRound + 1;
        return new ServerTime(StartDate.Time.AddDays(rounds * daysOfRound));
    }

    /// <returns>When the turn began that is running or was the last. The first must have begun.</returns>
    public ServerTime LastStart(DateTime now, int daysOfRound) =>
        new(StartDate.Time.AddDays((now - StartDate.Time).Days / daysOfRound * daysOfRound));

    public bool GetIsValid() => Quests.Count > 0 && Rewards.Count > 0;

    public bool GetIsSoloEvent() => EventType is EventType.Solo or EventType.SoloWar;

    public bool GetIsCartelEvent() => EventType is EventType.Clan or EventType.ClanWar or EventType.CvC;

    public bool GetIsStandardEvent() => EventType is EventType.Solo or EventType.Clan;

    public bool GetIsWarEvent() => EventType is EventType.SoloWar or EventType.ClanWar;

    public bool GetIsVsEvent() => EventType == EventType.CvC;

    /// <returns>Null for a row that lacks a date, a duration or a known type.</returns>
    static TimedEvent? Create(RawEventInfo row)
    {
        if (row.StartDate.Length == 0 || row.Duration < 1 || !EnumHelper.Contains<EventType>(row.EventType))
            return null;

        var start = new ServerTime(0);
        start.SetFromDorvDate(row.StartDate);
        return new TimedEvent(
            row.FriendlyID, Enum.Parse<EventType>(row.EventType), start, row.PreviewDuration, row.Duration,
            row.EndedDuration, row.RemoteContent, row.GachaPacks);
    }

    /// <summary>Does nothing for a row that holds no quest.</summary>
    void AddQuest(RawEventInfo row)
    {
        if (row.TrackCommodity.Length == 0 || !EnumHelper.Contains<TrackingSource>(row.TrackSource))
            return;

        Quests.Add(new QuestInfo(
            row.TrackCommodity, Enum.Parse<TrackingSource>(row.TrackSource), row.BaseThreshold, row.TargetThreshold,
            row.ThresholdCurve, row.BasePoints, row.TargetPoints, row.PointsCurve, row.Decorators));
    }

    /// <summary>Does nothing for a row that holds no prize.</summary>
    void AddReward(RawEventInfo row)
    {
        if (row.Rewards.Length > 0)
            Rewards.Add(new RewardInfo(row.RewardThreshold, row.Rewards, row.DisplayRewards));
    }

    /// <param name="RewardThreshold">The points that it takes; in a war, the last rank that gets it.</param>
    /// <param name="DisplayRewards">Shown in place of the rewards, if there are any.</param>
    public sealed record RewardInfo(int RewardThreshold, string[] Rewards, string[] DisplayRewards);
}
