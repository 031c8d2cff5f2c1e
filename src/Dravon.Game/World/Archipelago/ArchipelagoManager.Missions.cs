namespace Dravon;

public sealed partial class ArchipelagoManager
{
    /// <summary>The server's clock is corrected now and then, which is no new cycle.</summary>
    static readonly TimeSpan ClockSlack = TimeSpan.FromSeconds(5);

    readonly Dictionary<string, int> previousMissionStages = [];
    TimeSpan currentCycleLeft;
    DateTime shownDay;

    /// <summary>Those on the map that never begin anew.</summary>
    public List<MetaMissionData> CurrentVisibleMissions { get; private set; } = [];

    /// <summary>Those that do, the one whose cycle ends next first.</summary>
    public List<MetaMissionData> CurrentCyclingMissions { get; private set; } = [];

    public void CollectPVEMissions()
    {
        shownDay = Today;
        var onMap = MetaMissionsGlobalManager.Missions
            .Where(mission => MissionManager.Instance.IsMissionVisible(mission.Hash)
                && mission.GetStage(StatOf(mission).Stage) is { IslandIndex: not 0 })
            .ToLookup(mission => mission.HasResetPeriod);
        CurrentVisibleMissions = [.. onMap[false]];
        CurrentCyclingMissions = [.. onMap[true].OrderBy(mission => mission.CycleTimeLeft())];
        currentCycleLeft = CurrentCyclingMissions.FirstOrDefault()?.CycleTimeLeft() ?? TimeSpan.Zero;
    }

    /// <summary>
    /// True once whenever a day or the first of the cycling missions has begun anew, and while the day of one is over. Ask
    /// in every step.
    /// </summary>
    public bool MissionsNeedUpdate()
    {
        var (dayBefore, leftBefore) = (shownDay, currentCycleLeft);
        (shownDay, currentCycleLeft) = (Today, CurrentCyclingMissions is [var first, ..] ? first.CycleTimeLeft() : TimeSpan.Zero);
        return shownDay != dayBefore || currentCycleLeft > leftBefore + ClockSlack
            || CurrentCyclingMissions.Exists(static mission => !mission.IsVisible());
    }

    /// <summary>Notes where the player stands, so that the map can show the progress when it next opens.</summary>
    public void BuildPreviousMissionStages()
    {
        previousMissionStages.Clear();
        foreach (var mission in CurrentVisibleMissions)
            previousMissionStages[mission.Hash] = StatOf(mission).Stage;
    }

    public int PreviousMissionStage(MetaMissionData mission) =>
        previousMissionStages.GetValueOrDefault(mission.Hash, StatOf(mission).Stage);

    /// <summary>What the player has won on an island that has nothing more to offer, or not today.</summary>
    public static MetaMissionData? FindWonMission(int plotIndex) => MetaMissionsGlobalManager.Missions.LastOrDefault(
        mission => mission.Stages is [.., var last] && last.IslandIndex == plotIndex
            && (mission.HasResetPeriod
                ? mission.IsVisible() && last.WinsLeft(StatOf(mission)) == 0
                : StatOf(mission).TotalWon > 0));

    static DateTime Today => ProfileManager.Instance.GetServerTime().Date;

    static MetaMissionStat StatOf(MetaMissionData mission) =>
        ProfileManager.Instance.GetMissionStatOrBlank(mission.Hash);

    /// <summary>Wins are counted for each stage, and a finished ladder may have left the map.</summary>
    static bool IsLadderWon(int plotIndex) => MetaMissionsGlobalManager.Missions.Any(mission =>
        mission is { IsModeLadder: true, Stages: [.., var top] }
        && top.IslandIndex == plotIndex
        && StatOf(mission) is { Won: > 0 } stat
        && stat.Stage == mission.Stages.Count - 1);
}
