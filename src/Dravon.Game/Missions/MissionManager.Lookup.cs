namespace Dravon;

public sealed partial class MissionManager
{
    const string EntryRequirementsRequestPrefix = "MREQREQ";
    const string EntryRequirementsRequestSeparator = " ";

    readonly Dictionary<string, List<DEPRECATED_MetaStage>> missionStageCache = [];

    /// <summary>For each version of the client, the versions of missions that it cannot play.</summary>
    ILookup<string, int>? clientVersionMissionExcludeMap;

    /// <summary>A name that is no type is reported, and counts as none.</summary>
    public static MetaMissionType GetMissionTypeFromTypeName(string typeName)
    {
        if (EnumHelper.Contains<MetaMissionType>(typeName))
            return Enum.Parse<MetaMissionType>(typeName);

        if (typeName.Length > 0)
            Log.Error($"\"{typeName}\" is no type of mission");
        return MetaMissionType.None;
    }

    public static bool IsRaidType(MetaMissionType type) => type == MetaMissionType.bossHealth;

    public static bool IsRaidType(string gameType) => IsRaidType(GetMissionTypeFromTypeName(gameType));

    public static bool TestMissionType(MetaMissionType missionType) => missionType == Instance.CurrentMissionType;

    /// <summary>No type of mission sets targets to meet.</summary>
    public static bool IsTargetMission(MetaMissionType missionType) => false;

    public static bool IsTargetMission() => IsTargetMission(Instance.CurrentMissionType);

    /// <summary>
    /// The player's record of it, <see cref="ProfileManager.GetMissionStat"/>, is always that of the running cycle.
    /// </summary>
    public MetaMissionData? FindMission(string? uid) => MetaMissionsGlobalManager.Find(uid);

    /// <summary>Whether the map shows it to this player now.</summary>
    public bool IsMissionVisible(string missionUID)
    {
        var profile = ProfileManager.Instance;
        if (FindMission(missionUID) is not { } mission
            || MetaConstsManager.MetaConsts.MissionUID_excludeFilter.Contains(mission.Hash)
            || !mission.IsVisible()
            || (mission.IsRaidMission && !CartelHelpers.GetIsPlayerCartelValid()))
            return false;

        var stat = profile.GetMissionStat(mission.Hash);
        if (mission.GetStage(stat?.Stage ?? 0) is not { } stage
            || !profile.EvaluateExpressionBool(stage.VisRequirement))
            return false;

        // A beaten boss stays on the map, for the cartel to see.
        return stat == null || mission.IsRaidMission || IsOpen(stage, stat);
    }

    /// <summary>Those in their time that have a stage left to play, whatever the player's own standing.</summary>
    /// <param name="missionType">"single" or "cartel".</param>
    public List<string> GetVisibleMissionUIDs(string missionType)
    {
        var tunables = MetaConstsManager.MetaConsts;
        List<string> uids = [];
        foreach (var mission in MetaMissionsGlobalManager.Missions)
        {
            if (mission.Hash == tunables.MissionUID_pvpBaseTest || mission.Hash == tunables.MissionUID_pvpEnemy
                || mission.MissionType != missionType || !mission.IsVisible())
                continue;

            var stat = ProfileManager.Instance.GetMissionStatOrBlank(mission.Hash);
            if (mission.GetStage(stat.Stage) is { } stage && IsOpen(stage, stat))
                uids.Add(mission.Hash);
        }

        return uids;
    }

    public List<string> GetCyclingMissionUIDs(string hashGroupUID) =>
    [
        .. MetaMissionsGlobalManager.Missions
            .Where(mission => mission.HashGroup == hashGroupUID)
            .Select(mission => mission.Hash),
    ];

    public string EntryRequirementsRequestKey(string missionUID, int stageIndex) => string.Join(
        EntryRequirementsRequestSeparator,
        EntryRequirementsRequestPrefix,
        ProfileManager.Instance.GetUID(),
        missionUID,
        stageIndex);

    /// <summary>Notes, beyond a restart, that the player has asked for help with the stage's requirements.</summary>
    public void RecordEntryRequirementsRequest(string missionUID, int stageIndex) => Prefs.Set(
        EntryRequirementsRequestKey(missionUID, stageIndex),
        ProfileManager.Instance.GetServerTime().ToString());

    public bool PendingEntryRequirementsRequest(string missionUID, int stageIndex) =>
        Prefs.Has(EntryRequirementsRequestKey(missionUID, stageIndex));

    public void ReleaseEntryRequirementsRequest(string missionUID, int stageIndex) =>
        Prefs.Delete(EntryRequirementsRequestKey(missionUID, stageIndex));

    public bool CheckClientMissionCompatibility(int checkMissionVersion)
    {
        clientVersionMissionExcludeMap ??= ReadExcludedVersions();
        return !clientVersionMissionExcludeMap[ProfileManager.ClientVersion].Contains(checkMissionVersion);
    }

    public void ClearMissionStageCache() => missionStageCache.Clear();

    /// <summary>The callback is called only if the mission's stages are known.</summary>
    public void RequestCachedStagesData(string uid, Action<List<DEPRECATED_MetaStage>, bool> callback)
    {
        if (missionStageCache.TryGetValue(uid, out var stages))
            callback(stages, false);
    }

    /// <summary>Replaces the player's record of a stage; what the stage is stays.</summary>
    public void RefreshStageCache(string uid, int stage, DEPRECATED_MetaStage updateStage)
    {
        if (!missionStageCache.TryGetValue(uid, out var stages))
            Log.Error("ERROR! Attempting to update nonexistant stage cache");
        else if ((uint)stage >= stages.Count)
            Log.Error("ERROR! Stage cache index out of range");
        else
            (updateStage.StageSS, stages[stage]) = (stages[stage].StageSS, updateStage);
    }

    static bool IsOpen(MetaStageData stage, MetaMissionStat stat) => stage.Playable(stat) || stage.RePlayable(stat);

    static ILookup<string, int> ReadExcludedVersions()
    {
        var entries = MetaConstsManager.MetaConsts.ExcludeClientMissionVersions;
        var excluded = Pairs.Numbers(entries).ToList();
        if (excluded.Count < entries.Length)
            Log.Error("Malformed client / mission version exclude setting");
        return excluded.ToLookup(entry => entry.Name, entry => entry.Number);
    }
}
