namespace Dravon.Cards;

// From what cards and cartel members have counted to levels and points.
public partial record TimedEvent
{
    static readonly string[] TiebreakerCommodities =
    [
        "commodityKilTroopRed", "commodityKilTroopGrn", "commodityKilTroopBlu", "commodityKilTroopYel",
        "commodityKilTroopPur",
    ];

    /// <summary>What a member's values must be stamped with to count: the start, in seconds since 1970.</summary>
    public long EventTS => (StartDate.Time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerSecond;

    /// <summary>A cartel's event is for those who were in it at the start.</summary>
    public bool Admits(MetaCartelMember? member) => member?.Joined?.IsInThePast(StartDate) == true;

    /// <summary>What the player has gained or used of a commodity in this event.</summary>
    public long GetEventCommodity(string commodity, TrackingSource source, RuleContext player)
    {
        if (player.FindCard(commodity) is not { EventTS: { } stamp } goods
            || (stamp.Time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerSecond != EventTS)
            return 0;

        return source switch
        {
            TrackingSource.Total => goods.ValueEvent,
            TrackingSource.PvP => goods.ValueEventPvP,
            TrackingSource.PvE => goods.ValueEventPvE,
            TrackingSource.RBase => goods.ValueEventIslands,
            TrackingSource.Build => goods.ValueEventBuildings,
            TrackingSource.Used => goods.ValueEventUsed,
            TrackingSource.Unknown => 0,
        };
    }

    /// <summary>The player's own part in each quest, as a cartel's member list carries it.</summary>
    public long[] ValuesOf(RuleContext player) =>
        [.. Quests.Select(quest => GetEventCommodity(quest.TrackCommodity, quest.TrackSource, player))];

    /// <summary>The guards that the player has beaten in this event.</summary>
    public long KillsOf(RuleContext player) =>
        TiebreakerCommodities.Sum(commodity => GetEventCommodity(commodity, TrackingSource.Total, player));

    /// <summary>The members' parts in each quest, added up.</summary>
    public long[] ValuesOf(IEnumerable<MetaCartelMember>? members) =>
    [
        .. Quests.Select((_, quest) => Counting(members).Sum(member => member.EventValues?.ElementAtOrDefault(quest) ?? 0)),
    ];

    public long KillsOf(IEnumerable<MetaCartelMember>? members) => Counting(members).Sum(member => member.EventKills);

    /// <param name="values">The progress of each quest.</param>
    public long PointsOf(long[] values) => Quests.Zip(values, (quest, progress) => quest.PointsEarned(progress)).Sum();

    /// <returns>The share, up to 1, of each member who has done something.</returns>
    public Dictionary<MetaID, float> CalculateContributions(IEnumerable<MetaCartelMember>? cartelMembers)
    {
        Dictionary<MetaID, float> shares = [];
        var parts = Counting(GetIsCartelEvent() ? cartelMembers : null)
            .Select(member => (member.ProfileID, Value: member.EventValues?.Take(Quests.Count).Sum() ?? 0))
            .ToList();
        var total = parts.Sum(part => part.Value);
        foreach (var (id, value) in parts)
        {
            if (total > 0 && value > 0 && id != null)
                shares[id] = (float)value / total;
        }

        return shares;
    }

    IEnumerable<MetaCartelMember> Counting(IEnumerable<MetaCartelMember>? members) =>
        members?.Where(member => member.EventTS == EventTS) ?? [];

    /// <summary>A commodity to gain. Thresholds and points of its levels lie on curves from base to target.</summary>
    public sealed record QuestInfo(
        string TrackCommodity, TrackingSource TrackSource, long BaseThreshold, long TargetThreshold,
        float ThresholdCurve, int BasePoints, int TargetPoints, float PointsCurve, string[] Decorators)
    {
        /// <summary>The level that has the target values. The curves go on beyond it.</summary>
        const int TargetLevel = 19;

        const int MostLevels = 99_999;

        /// <summary>Keeps two significant digits. A curve that has fallen to nothing gives 0.</summary>
        public static long CalculateCurve(float value, long cBase, long cTarget, float cCurve)
        {
            var exact = cBase + (cTarget - cBase) / MathF.Pow(TargetLevel, cCurve) * MathF.Pow(value, cCurve);
            if (exact <= 0)
                return 0;

            var unit = MathF.Pow(10, MathF.Floor(MathF.Log10(exact)) - 1);
            return (long)ServerRound(ServerRound(exact / unit) * unit);
        }

        public static float ServerRound(float value) => MathF.Floor(value + 0.5f);

        /// <summary>The progress that completes a level. Levels count from 0.</summary>
        public long CalculateThreshold(int level) =>
            CalculateCurve(level, BaseThreshold, TargetThreshold, ThresholdCurve);

        public long CalculatePoints(int level) => CalculateCurve(level, BasePoints, TargetPoints, PointsCurve);

        /// <returns>The number of thresholds reached; 0 on a curve that never gets above the progress.</returns>
        public int CalculateLevel(long progress)
        {
            for (var level = 0; level < MostLevels; level++)
            {
                if (CalculateThreshold(level) > progress)
                    return level;
            }

            return 0;
        }

        /// <summary>What all completed levels have paid.</summary>
        public long PointsEarned(long progress) => Enumerable.Range(0, CalculateLevel(progress)).Sum(CalculatePoints);
    }
}
