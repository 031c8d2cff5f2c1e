/*
 * Counts wins and fails by mission and stage in memory, and mirrors them in the player preferences
 * under numbered slots. ReadFromPlayerPrefs fills the map from there; OnPlayerCompletesMission
 * raises one count and writes that stage back. Read before the first result is recorded, because a
 * count that starts from zero would overwrite the stored one.
 */
namespace Dravon;

/// <summary>How often this profile has won and lost each stage on this machine.</summary>
public sealed class LocalMissionStats
{
    public const int MaxStageIndices = 4;
    public const int MaxMissionIndices = 512;

    readonly Dictionary<string, List<StageCompletionData>> missionStatsMap = [];

    public static string ConstructKeyBase(int slot) => $"_lmd_{slot}";

    public static string ConstructUIDKey(int slot) => $"{ConstructKeyBase(slot)}_uid";

    public static string ConstructStageKey(int slot, int stage) => $"{ConstructKeyBase(slot)}_stage{stage}";

    /// <summary>
    /// Slot 3 and stage 1 give "_lmd_3_stage1_wins".
    /// </summary>
    public static string ConstructStageWinsKey(int slot, int stage) => $"{ConstructStageKey(slot, stage)}_wins";

    public static string ConstructStageFailsKey(int slot, int stage) => $"{ConstructStageKey(slot, stage)}_fails";

    /// <summary>The first slot or stage that is missing ends the reading.</summary>
    public void ReadFromPlayerPrefs()
    {
        for (var slot = 0; slot < MaxMissionIndices && PlayerPrefsHelper.ContainsKey(ConstructUIDKey(slot)); slot++)
        {
            // A fresh list replaces what the map held for this mission, so reading twice does not
            // double the counts.
            var stages = missionStatsMap[PlayerPrefsHelper.ReadString(ConstructUIDKey(slot), "")] = [];
            for (var n = 0; n < MaxStageIndices && PlayerPrefsHelper.ContainsKey(ConstructStageKey(slot, n)); n++)
            {
                stages.Add(new StageCompletionData(n)
                {
                    Wins = PlayerPrefsHelper.ReadInt(ConstructStageWinsKey(slot, n)),
                    Fails = PlayerPrefsHelper.ReadInt(ConstructStageFailsKey(slot, n)),
                });
            }
        }
    }

    public void OnPlayerCompletesMission(bool won, MissionInstance mission)
    {
        var (uid, index) = (mission.MissionUID, mission.MissionStageIndex);
        if (!missionStatsMap.TryGetValue(uid, out var stages))
            missionStatsMap[uid] = stages = [];
        // Searched by StageIndex and not by position, as stages join the list in the order in
        // which they are first finished.
        if (stages.Find(known => known.StageIndex == index) is not { } stage)
            stages.Add(stage = new StageCompletionData(index));

        if (won)
            stage.Wins++;
        else
            stage.Fails++;

        // With no slot left the result still counts in memory, but it is not stored.
        if (GetMissionStorageIndex(uid) is not (>= 0 and var slot))
            return;

        PlayerPrefsHelper.WriteString(ConstructUIDKey(slot), uid);
        // The 0 is only a marker: reading checks that this key exists and ignores its value.
        PlayerPrefsHelper.WriteInt(ConstructStageKey(slot, index), 0);
        PlayerPrefsHelper.WriteInt(ConstructStageWinsKey(slot, index), stage.Wins);
        PlayerPrefsHelper.WriteInt(ConstructStageFailsKey(slot, index), stage.Fails);
    }

    /// <returns>The mission's slot, which it gets at the first call; -1 when all are taken.</returns>
    public int GetMissionStorageIndex(string missionUID)
    {
        // This key leads from the mission to its slot, the reverse of the uid key, and spares
        // later calls the search.
        var key = $"_lmd_uidi_{missionUID}";
        if (PlayerPrefsHelper.ContainsKey(key))
            return PlayerPrefsHelper.ReadInt(key);

        // The default of -1 keeps "none free" apart from slot 0. If slots 0 and 1 have a uid key,
        // the result is 2. A slot counts as taken once its uid key is written, which
        // OnPlayerCompletesMission does right after this call.
        var free = Enumerable.Range(0, MaxMissionIndices)
            .FirstOrDefault(slot => !PlayerPrefsHelper.ContainsKey(ConstructUIDKey(slot)), -1);
        if (free >= 0)
            PlayerPrefsHelper.WriteInt(key, free);
        return free;
    }

    /// <summary>
    /// Sums the counts in memory: 3 wins and 1 fail on one stage and 2 fails on another make 6. An
    /// unknown mission gives 0.
    /// </summary>
    public int TotalPlays(string missionUID) =>
        missionStatsMap.GetValueOrDefault(missionUID)?.Sum(stage => stage.Wins + stage.Fails) ?? 0;

    sealed class StageCompletionData(int stageIndex)
    {
        public int Wins, Fails;

        public int StageIndex => stageIndex;
    }
}
