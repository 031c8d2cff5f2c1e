namespace Dravon;

// Other players on the ladder: those of the cartel, or without one the best of the leaderboard.
public sealed partial class ModalMissionPopupDialogLadder
{
    const int MissionStatsMaxMemberCount = 10;

    static readonly TimeSpan MissionStatsValidFor = TimeSpan.FromMinutes(5);

    readonly Dictionary<string, MissionStats> missionStatsTable = [];

    static List<SquadCardDefinition> Portraits()
    {
        var visible = MenuMode_Helpers.ExtractIndicesFromCommaSeparatedString(Tunables.SquadVisibleCardIndices)
            .Select(index => $"squad{index:D4}")
            .ToHashSet();
        return
        [
            .. CardDefinitionManager.Instance.CardDefinitions<SquadCardDefinition>()
                .Where(step => !string.IsNullOrEmpty(step.BaseID) && visible.Remove(step.FriendlyID.Split('_')[0])),
        ];
    }

    static IEnumerable<MemberStats> CartelMembers()
    {
        var (name, id, icon) = CartelDataManager.Instance.GetCachedPlayerCartelData();
        return (CartelDataManager.Instance.GetCachedPlayerCartelMembers() ?? []).Select(member =>
            new MemberStats(member.ProfileID ?? MetaID.None, $"{member.Name}", member.XP, id, name, icon)
            {
                League = member.League,
                Trophies = member.Trophies,
                CartelRank = member.Rank,
            });
    }

    static IEnumerable<MemberStats> Leaders() => (Profile.LBPersonal?.TopN ?? []).Select(slot =>
        new MemberStats(slot.ProfileID ?? MetaID.None, $"{slot.Name}", slot.Value, slot.CartelID, $"{slot.CartelName}",
            slot.CartelIcon));

    /// <summary>
    /// The routine is the dialog's own, so closing it ends the run, and a late reply finds nobody waiting.
    /// </summary>
    void ShowCartelMemberStages()
    {
        if (!MissionData.IsRaidMissionBossHealth)
            Run(ShowCartelMemberStages_AsyncI(MissionUID));
    }

    Steps ShowCartelMemberStages_AsyncI(string missionUID)
    {
        if (missionStatsTable.GetValueOrDefault(missionUID) is not { } known
            || (Clock.UtcNow - known.Timestamp).Duration() > MissionStatsValidFor)
        {
            missionStatsTable.Remove(missionUID);
            yield return Wait.For(FetchMissionStats(missionUID));
        }

        if (!missionStatsTable.TryGetValue(missionUID, out var stats))
            yield break;

        var portraits = Portraits();
        foreach (var member in stats.MemberList.DistinctBy(member => member.Stage))
            stageItemList.ElementAtOrDefault(member.Stage)?.ShowPlayer(member, portraits);
    }

    Steps FetchMissionStats(string missionUID)
    {
        var inCartel = CartelHelpers.GetIsPlayerCartelValid();
        var reply = new ServerWait();
        if (!inCartel)
        {
            Profile.RequestPersonalLB("XP", reply.Done);
            yield return reply;
        }

        var members =
            (inCartel ? CartelMembers() : Leaders()).Where(member => member.ProfileID != Profile.GetAnalID()).ToList();
        while (members.Count > MissionStatsMaxMemberCount)
            members.RemoveAt(Rng.Range(0, members.Count));

        if (!reply.Failed && members.Count > 0)
        {
            reply = new ServerWait();
            Profile.RequestCartelMissionData(missionUID, members.Select(member => member.ProfileID), reply.Done);
            yield return reply;
        }

        if (reply.Failed)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else if (members.Count > 0)
        {
            missionStatsTable[missionUID] = new(Clock.UtcNow, [.. members.Select((member, index) =>
                Profile.CartelMissionStats.ElementAtOrDefault(index) is { } stat
                    ? member with { Stage = stat.Stage, PlayCount = stat.Played }
                    : member)]);
        }
    }

    /// <summary>Another player, and how far they have climbed. What is not known is -1.</summary>
    public sealed record MemberStats(
        MetaID ProfileID, string Name, long XP, MetaID? CartelID, string CartelName, int CartelIcon)
    {
        public int League { get; init; } = -1;

        public int Trophies { get; init; } = -1;

        public MetaCartelRank CartelRank { get; init; } = MetaCartelRank.Unknown;

        public int PlayCount { get; init; }

        public int Stage { get; init; } = -1;
    }

    sealed record MissionStats(DateTime Timestamp, List<MemberStats> MemberList);
}
