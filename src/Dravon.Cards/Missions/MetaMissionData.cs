namespace Dravon.Cards;

/// <summary>A mission: its stages, and the calendar by which it shows, opens and begins anew.</summary>
public sealed class MetaMissionData(RawMissionData row)
{
    public string Name = row.Name;
    public string Hash = row.Hash;
    public string HashGroup = row.HashGroup;
    public string MissionDescription = row.MissionDescription;
    public string MissionType = row.MissionType;
    public string ModeType = row.ModeType;
    public string RaidType = row.RaidType;
    public ServerTime StartDate = Midnight(row.StartDate);
    public ServerTime EndDate = Midnight(row.EndDate);
    public int MissionTime = row.MissionTime;

    /// <summary>Seconds after which the player's progress begins anew; never if 0 or less.</summary>
    public int CycleTime = row.CycleTime * 60;

    /// <summary>
    /// The borders between open and closed periods, in seconds into their cycle; the first period is open.
    /// </summary>
    public List<int> VisSched = [0], PlaySched = [0];

    public List<MetaStageData> Stages = [];

    public int VisCycle => VisSched[^1];

    public int PlayCycle => PlaySched[^1];

    public bool IsSingle => MissionType == "single";

    public bool IsCartel => MissionType == "cartel";

    public bool IsModeSingle => ModeType == "single";

    public bool IsModeCycling => ModeType == "cycling";

    public bool IsModeLadder => ModeType == "ladder";

    public bool IsRaidMission => RaidType.Length > 0;

    public bool IsRaidMissionBossHealth => RaidType == "bossHealth";

    public bool HasResetPeriod => CycleTime > 0;

    /// <returns>The first border that lies after the moment; -1 if none does.</returns>
    public static int GetIndex(List<int> schedule, double secondsIntoCycle)
    {
        for (var i = 0; i < schedule.Count; i++)
        {
            if (schedule[i] > secondsIntoCycle)
                return i;
        }

        return -1;
    }

    public static double SecondsFromCycle(int cycle, double secondsFromStart) => secondsFromStart % cycle;

    public MetaStageData? GetStage(int index) => index >= 0 && index < Stages.Count ? Stages[index] : null;

    public double SecondsFromStart(DateTime now) => (now - StartDate.Time).TotalSeconds;

    public bool IsBetweenStartAndEndDate(DateTime now) => StartDate.Time < now && now < EndDate.Time;

    /// <summary>A cycle of no length has no borders, and counts as always open.</summary>
    public bool IsActive(int cycle, List<int> schedule, DateTime now) =>
        IsBetweenStartAndEndDate(now) && (GetIndex(schedule, SecondsFromCycle(cycle, SecondsFromStart(now))) & 1) != 0;

    public bool IsVisible(DateTime now) => IsActive(VisCycle, VisSched, now);

    /// <summary>In whole seconds; zero while it is visible, and after its end.</summary>
    public TimeSpan TimeUntilVisible(DateTime now)
    {
        // Rounded up, or it would stop a hair before a border.
        var at = now;
        while (at < EndDate.Time && !IsVisible(at) && GetPeriodLeft(VisCycle, VisSched, at) is { Ticks: > 0 } left)
            at = at.AddSeconds(Math.Ceiling(left.TotalSeconds));
        return at - now;
    }

    public bool IsPlayable(DateTime now) => IsActive(PlayCycle, PlaySched, now);

    /// <summary>Zero outside any period.</summary>
    public TimeSpan GetPeriodElapsed(int cycle, List<int> schedule, DateTime now) =>
        -UntilBorder(-1, cycle, schedule, now);

    /// <summary>Zero outside any period.</summary>
    public TimeSpan GetPeriodLeft(int cycle, List<int> schedule, DateTime now) => UntilBorder(0, cycle, schedule, now);

    public ServerTime GetPeriodStart(int cycle, List<int> schedule, DateTime now) =>
        new(now - GetPeriodElapsed(cycle, schedule, now));

    /// <summary>The start of the cycle that is running.</summary>
    public ServerTime CycleTimeStamp(DateTime now) =>
        HasResetPeriod
            ? new ServerTime(StartDate.Time.AddSeconds(CycleTime * Math.Floor(SecondsFromStart(now) / CycleTime)))
            : StartDate;

    public TimeSpan CycleTimeLeft(DateTime now) =>
        HasResetPeriod ? TimeSpan.FromSeconds(CycleTime - SecondsFromStart(now) % CycleTime) : TimeSpan.Zero;

    /// <summary>Lets a record of an earlier cycle begin anew; its totals stay.</summary>
    public void BringIntoCycle(MetaMissionStat stat, DateTime now)
    {
        if (!HasResetPeriod)
            return;

        var cycle = CycleTimeStamp(now);
        if (new ServerTimeEqualityComparer().Equals(cycle, stat.Cycle))
            return;

        stat.Cycle = cycle;
        stat.BeginStage(0);
    }

    static ServerTime Midnight(string date)
    {
        var time = new ServerTime(0);
        time.SetFromDorvDate(date);
        return time;
    }

    TimeSpan UntilBorder(int offset, int cycle, List<int> schedule, DateTime now)
    {
        var seconds = SecondsFromCycle(cycle, SecondsFromStart(now));
        var end = GetIndex(schedule, seconds);
        return end < 1 ? TimeSpan.Zero : TimeSpan.FromSeconds(schedule[end + offset] - seconds);
    }
}
