namespace Dravon;

public sealed partial class QuestEventManager
{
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

    public enum TimerState
    {
        Unknown,
        None,
        Preview,
        Active,
        Ended,
    }

    /// <summary>A competition of a few days. Its durations are whole days.</summary>
    /// <param name="RemoteContent">Its pictures, each "key:file".</param>
    /// <param name="GachaPacks">The card events that it offers.</param>
    public sealed partial record EventInfo(
        string FriendlyID, EventType EventType, ServerTime StartDate, int PreviewDuration, int ActiveDuration,
        int EndedDuration, string[] RemoteContent, string[] GachaPacks)
    {
        public List<QuestInfo> Quests { get; } = [];

        public List<RewardInfo> Rewards { get; } = [];

        /// <returns>Null for a row that lacks a date, a duration or a known type.</returns>
        public static EventInfo? Create(RawEventInfo row)
        {
            if (row.StartDate.Length == 0 || row.Duration < 1 || !EnumHelper.Contains<EventType>(row.EventType))
                return null;

            var start = new ServerTime(0);
            start.SetFromDorvDate(row.StartDate);
            return new EventInfo(
                row.FriendlyID, Enum.Parse<EventType>(row.EventType), start, row.PreviewDuration, row.Duration,
                row.EndedDuration, row.RemoteContent, row.GachaPacks);
        }

        /// <summary>Does nothing for a row that holds no quest.</summary>
        public void AddQuest(RawEventInfo row)
        {
            if (row.TrackCommodity.Length == 0 || !EnumHelper.Contains<TrackingSource>(row.TrackSource))
                return;

            Quests.Add(new QuestInfo(
                row.TrackCommodity, Enum.Parse<TrackingSource>(row.TrackSource), row.BaseThreshold, row.TargetThreshold,
                row.ThresholdCurve, row.BasePoints, row.TargetPoints, row.PointsCurve, row.Decorators));
        }

        /// <summary>Does nothing for a row that holds no prize.</summary>
        public void AddReward(RawEventInfo row)
        {
            if (row.Rewards.Length > 0)
                Rewards.Add(new RewardInfo(row.RewardThreshold, row.Rewards, row.DisplayRewards));
        }

        public bool GetIsValid() => Quests.Count > 0 && Rewards.Count > 0;

        public bool GetIsSoloEvent() => EventType is EventType.Solo or EventType.SoloWar;

        public bool GetIsCartelEvent() => EventType is EventType.Clan or EventType.ClanWar or EventType.CvC;

        public bool GetIsStandardEvent() => EventType is EventType.Solo or EventType.Clan;

        public bool GetIsWarEvent() => EventType is EventType.SoloWar or EventType.ClanWar;

        public bool GetIsVsEvent() => EventType == EventType.CvC;

        public TimerState GetTimerState() => GetTimerState(out _);

        /// <param name="span">Until it starts or, while it runs, until it ends; else zero.</param>
        public TimerState GetTimerState(out TimeSpan span)
        {
            var since = StartDate.SpanFromServer();
            (var state, span) = since.TotalDays switch
            {
                var days when days < 0 && days <= -PreviewDuration => (TimerState.None, TimeSpan.Zero),
                var days when days >= ActiveDuration + EndedDuration => (TimerState.None, TimeSpan.Zero),
                < 0 => (TimerState.Preview, -since),
                var days when days >= ActiveDuration => (TimerState.Ended, TimeSpan.Zero),
                _ => (TimerState.Active, TimeSpan.FromDays(ActiveDuration) - since),
            };
            return state;
        }

        /// <summary>
        /// A commodity to gain. Thresholds and points of its levels lie on curves from base to target.
        /// </summary>
        public sealed partial record QuestInfo(
            string TrackCommodity, TrackingSource TrackSource, long BaseThreshold, long TargetThreshold,
            float ThresholdCurve, int BasePoints, int TargetPoints, float PointsCurve, string[] Decorators);

        /// <param name="RewardThreshold">The points that it takes; in a war, the last rank that gets it.</param>
        /// <param name="DisplayRewards">Shown in place of the rewards, if there are any.</param>
        public sealed partial record RewardInfo(int RewardThreshold, string[] Rewards, string[] DisplayRewards);
    }
}
