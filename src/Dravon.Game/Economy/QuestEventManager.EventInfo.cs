namespace Dravon;

public sealed partial class QuestEventManager
{
    public enum TimerState
    {
        Unknown,
        None,
        Preview,
        Active,
        Ended,
    }

    /// <summary>A timed event as this player sees it: by the server's clock, their cards and their cartel.</summary>
    public sealed record EventInfo : TimedEvent
    {
        public EventInfo(TimedEvent read)
            : base(read)
        {
        }

        static RuleContext Player => ProfileManager.Instance.Rules;

        static IEnumerable<MetaCartelMember>? Members => CartelDataManager.Instance.GetCachedPlayerCartelMembers();

        /// <summary>Whoever is in no cartel, or joined theirs after the start, has no part in a cartel's event.</summary>
        public bool AdmitsPlayer => !GetIsCartelEvent()
            || (CartelHelpers.GetIsPlayerCartelValid() && Admits(ProfileManager.Instance.CartelMember));

        public bool HasTakenPart => GetIsCartelEvent() ? AdmitsPlayer : GetIsSoloEvent() && HasProgress();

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

        public long GetEventCommodity(string commodity, TrackingSource source) =>
            GetEventCommodity(commodity, source, Player);

        /// <summary>In a cartel's event that of all its members, as they were fetched last.</summary>
        public long CalculateProgress(QuestInfo questInfo) => GetIsCartelEvent()
            ? ValuesOf(Members).ElementAtOrDefault(Quests.FindIndex(quest => ReferenceEquals(quest, questInfo)))
            : GetEventCommodity(questInfo.TrackCommodity, questInfo.TrackSource);

        public long CalculateEventPointsEarned(QuestInfo questInfo) =>
            questInfo.PointsEarned(CalculateProgress(questInfo));

        /// <summary>Beaten guards: they decide between equal points in a war.</summary>
        public long GetTiebreakerCommodity() =>
            !GetIsWarEvent() ? 0 : GetIsSoloEvent() ? KillsOf(Player) : KillsOf(Members);

        bool HasProgress()
        {
            foreach (var quest in Quests) // the badge asks in each step
            {
                if (CalculateProgress(quest) > 0)
                    return true;
            }

            return false;
        }
    }
}

/// <summary>How the screens show the prizes of timed events.</summary>
public static class EventRewardExtensions
{
    /// <summary>One card for each reward; a pack stands as one of its best.</summary>
    public static List<FriendlyIDData> GetDisplayRewards(this TimedEvent.RewardInfo tier) =>
    [
        .. (tier.DisplayRewards.Length > 0 ? tier.DisplayRewards : tier.Rewards).SelectMany(id =>
            FriendlyIDData.DecodeCustomCard(id, out var card)
                ? [card]
                : MetaGachaManager.ExpandRewards(minimum: 1, maximum: 1, id, missionUID: "", addOnlyVisible: true).Take(1)),
    ];
}
