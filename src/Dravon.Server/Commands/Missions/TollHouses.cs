namespace Dravon.Server;

/// <summary>What can be won anew on the isles as time passes.</summary>
static class TollHouses
{
    /// <summary>Each isle has its own day in a fortnight, so the sea always holds some prizes, and never all at once.</summary>
    const int DaysEmpty = 14;

    /// <summary>Until then there is enough to be won for the first time.</summary>
    const int RefillFromHQ = 10;

    /// <summary>
    /// A larger Town Hut opens further stages. Where the player has won all that are open, the last one holds its prize again.
    /// </summary>
    public static void Refill(PlayerProfile profile, DateTime since)
    {
        var largeTown = profile.Context.GetHQLevel() >= RefillFromHQ;
        foreach (var stat in profile.MissionStats)
        {
            profile.MoveOn(stat);
            if (largeTown && profile.Data.Missions.Find(stat.Hash)?.GetStage(stat.Stage) is { } stage
                && stage.RePlayable(stat) && Fortnight(stage, since) != Fortnight(stage, profile.Now))
            {
                stat.BeginStage(stat.Stage);
                profile.State<RefilledStages>()[stat.Hash!] = stat.Stage;
            }
        }
    }

    /// <summary>The stage can be played like a new one, but was won before.</summary>
    public static bool HasRefilled(MetaMissionStat stat, PlayerProfile profile) =>
        profile.State<RefilledStages>().TryGetValue(stat.Hash!, out var stage) && stage == stat.Stage;

    static int Fortnight(MetaStageData isle, DateTime time) =>
        ((int)(time - DateTime.UnixEpoch).TotalDays + isle.IslandIndex) / DaysEmpty;

    /// <summary>For each isle the last stage that held its prize again.</summary>
    sealed class RefilledStages : Dictionary<string, int>;
}
