namespace Dravon.Server;

/// <summary>How far the player has got in each mission, and what can be won anew as time passes.</summary>
static class StageProgress
{
    /// <summary>Each isle has its own day in a fortnight, so the sea always holds some prizes, and never all at once.</summary>
    const int DaysEmpty = 14;

    /// <summary>Until then there is enough to be won for the first time.</summary>
    const int RefillFromHQ = 10;

    public static void Win(MetaMissionStat stat, RunningMission raid, PlayerProfile profile)
    {
        // Another stage may have opened meanwhile, or during a replay the prize come back: that is still to be won.
        if (!raid.IsReplay && raid.Stage == stat.Stage)
            stat.Won++;
        stat.TotalWon++;
        MoveOn(stat, profile);
    }

    /// <summary>
    /// A larger Town Hut opens further stages. Where the player has won all that are open, the last one holds its prize again.
    /// </summary>
    public static void CatchUp(PlayerProfile profile, DateTime since)
    {
        var largeTown = profile.Context.GetHQLevel() >= RefillFromHQ;
        foreach (var stat in profile.MissionStats)
        {
            MoveOn(stat, profile);
            if (largeTown && profile.Data.Missions.Find(stat.Hash)?.GetStage(stat.Stage) is { } stage
                && stage.RePlayable(stat) && Fortnight(stage, since) != Fortnight(stage, profile.Now))
            {
                stat.BeginStage(stat.Stage);
                profile.State<RefilledStages>()[stat.Hash!] = stat.Stage;
            }
        }
    }

    /// <summary>
    /// From a stage that was won to the next, as soon as that is open to the player. Until then the won one can be
    /// raided again.
    /// </summary>
    static void MoveOn(MetaMissionStat stat, PlayerProfile profile)
    {
        if (profile.Data.Missions.Find(stat.Hash) is { } mission && mission.GetStage(stat.Stage) is { } stage
            && (!stage.Playable(stat) || HasRefilled(stat, profile))
            && mission.GetStage(stat.Stage + 1) is { } next && profile.Context.Criteria.Hold(next.VisRequirement))
            stat.BeginStage(stat.Stage + 1);
    }

    /// <summary>The stage can be played like a new one, but was won before.</summary>
    static bool HasRefilled(MetaMissionStat stat, PlayerProfile profile) =>
        profile.State<RefilledStages>().TryGetValue(stat.Hash!, out var stage) && stage == stat.Stage;

    static int Fortnight(MetaStageData isle, DateTime time) =>
        ((int)(time - DateTime.UnixEpoch).TotalDays + isle.IslandIndex) / DaysEmpty;

    /// <summary>For each isle the last stage that held its prize again.</summary>
    sealed class RefilledStages : Dictionary<string, int>;
}
