namespace Dravon;

// From the choice of a mission to the moment when its level can be loaded.
public sealed partial class MissionManager
{
    const float StartingHealth = 1000;

    /// <summary>Tests of a base are played without the server, which has nothing to book for them.</summary>
    public bool SpoofBaseTestResponses { get; set; } = true;

    static ProfileManager Profile => ProfileManager.Instance;

    static AnalyticsDataManager Analytics => AnalyticsDataManager.Instance;

    /// <summary>Asks the server to let the player in, for the stage's price.</summary>
    public void RequestStartMission(string missionUID, ServerResponseDel del)
    {
        if (SpoofBaseTestResponses && activeMissionInstance is { IsBaseTestMission: true })
            del(false);
        else
            StartCoroutine(Ask(done => Profile.RequestStartMission(missionUID, GetMissionStartValues(), done), del));
    }

    public void RequestStartPVPMission(string? missionUID, ServerResponseDel del) =>
        StartCoroutine(Ask(done => Profile.RequestPvPAttackStart(GetMissionStartValues(), Pier, done), del));

    /// <summary>Makes the mission the active one, with its island and decks, and names its level as the next.</summary>
    /// <remarks>An error leaves it active if only the news of the player's cartel could not be had.</remarks>
    public void RequestProceedMission(string missionUID, ServerResponseDel? del) =>
        StartCoroutine(ProceedMission(missionUID, del));

    /// <summary>Both requests in a row, for a level that is started by itself.</summary>
    public Steps EDITOR_TryStartStandaloneMission(string missionUID)
    {
        var (started, proceeded) = (new ServerWait(), new ServerWait());
        RequestStartMission(missionUID, started.Done);
        yield return started;
        RequestProceedMission(missionUID, proceeded.Done);
        yield return proceeded;
    }

    /// <summary>What a cartel plays together may have been moved on by another member.</summary>
    public void TryRefreshMissionStats_Async(string missionUID, ServerResponseDel del)
    {
        var mission = FindMission(missionUID);
        if (mission?.IsCartelMission() == true)
            Profile.RequestMissionData([missionUID], del);
        else
            del(mission == null);
    }

    /// <summary>
    /// Shows the boss as the server last told of him. While the squad is chosen others strike him, or a new week brings
    /// another.
    /// </summary>
    public static void MeetBoss(MissionInstance mission, MetaStageData stage)
    {
        mission.MissionStat = Profile.GetMissionStatOrBlank(mission.MissionUID);
        (mission.BossHealth, mission.CurrentRaidDamage) = (stage.BossHealth, mission.MissionStat.BossDamage);
        mission.InitialBossHealth = stage.BossHealth - mission.CurrentRaidDamage;
        mission.BossHealthLeft = mission.InitialBossHealth;
    }

    /// <summary>The route is chosen: only those who can meet the squad on it need decks.</summary>
    public void FinalizeMission() => RebuildDecks(filterByRoute: true);

    public void RefreshMissionInstance(IslandCards? islandCards, bool applyRouteFiltering)
    {
        activeMissionInstance?.IslandCards = islandCards;
        RebuildDecks(applyRouteFiltering);
    }

    public void BuildMissionDecks(MissionInstance mission, bool filterByRoute, bool useLoMemAssets)
    {
        var (decks, island) = (mission.MissionDecks, mission.IslandCards);
        var buildings = filterByRoute
            ? island?.RouteAndInfluenceBuildings(LevelBuilder.Instance.Route)
            : island?.Buildings;
        EnemyDeckManager.Instance.ClearCaches();
        EnemyDeckManager.Instance.BuildEnemyDecks(decks, buildings ?? [], useLoMemAssets, island);

        var (squad, gold) = (SquadManager.Instance, SelectSquad());
        var sidekicks = EnemyManager.Instance.GetTokenizedImportEnemyDeck("squadSidekick", "enemy", 0);
        AddDeck(SquadManager.SquadDeck, squad.BuildSquadDeck(SelectedSquadCards, gold));
        AddDeck(SquadManager.SidekickDeck, squad.BuildSideKickDeck(SelectedSquadCards, sidekicks));

        void AddDeck(string name, List<string> cards)
        {
            decks.AddEnemyDeck(name, new EnemyDeck(name, cards, doShuffle: false, canUseLoMemAssets: false));
            decks.AddEnemyAssetDeck(name);
        }
    }

    public string GetMissionStartValues()
    {
        if (Analytics.SA_Skip(AnalyticsDataManager.EventMask.PlayerStartsMission))
            return "";

        Mission_dmgtk = Mission_dmgdt = 0;
        return MissionValues(
            AnalyticsDataManager.EventMask.PlayerStartsMission, ("opbsc", 0), ("opmsc", 0), ("opmtp", ""),
            ("opmtIDs", ""));
    }

    static string MissionValues(
        AnalyticsDataManager.EventMask kind, params ReadOnlySpan<(string Key, object Value)> values)
    {
        Analytics.ClearMissionValues();
        foreach (var (key, value) in values)
            Analytics.SetMissionValue(key, value);
        return Analytics.GetMissionValues(kind);
    }

    static Steps Ask(Action<ServerResponseDel> request, ServerResponseDel del)
    {
        var answer = new ServerWait();
        request(answer.Done);
        yield return answer;
        del(answer.Failed);
    }

    static (float Factor, bool ByRank) NextLootBoost(bool isOnCaptain)
    {
        VIPManager.Instance.GetHasBuff(VIPManager.RewardBuff.MissionLootBoost, out var share);
        return ClipRule.NextLootBoost(isOnCaptain, share, Profile.Rules);
    }

    static MissionInstance NewInstance(MetaMissionData data, MetaMissionStat stat, MetaStageData stage)
    {
        var (tunables, uid, now) = (MetaConstsManager.MetaConsts, data.Hash, Profile.GetServerTime());
        var today = RewardManager.QuantiseToDay(now);
        var mission = new MissionInstance
        {
            MissionUID = uid,
            MissionData = data,
            MissionStat = stat,
            StageData = stage,
            MissionStageIndex = stat.Stage,
            StageTypeName = data.RaidType,
            StageType = GetMissionTypeFromTypeName(data.RaidType),
            IsPVPMission = uid == tunables.MissionUID_pvpEnemy,
            IsLocalBaseTestMission = uid == tunables.MissionUID_pvpBaseTest,
            IsRemoteBaseTestMission = uid == tunables.MissionUID_remoteBaseTest,
            IsRBaseTestMission = uid == tunables.MissionUID_rBaseTest,
            IsRBaseMission = uid == tunables.MissionUID_rBaseEnemy,
            MissionPlays = 1,
            StartTime = now,
            StartingHealth = StartingHealth,
            PlayerStartingXP = Profile.XP,
            PlayerPersonalLeague = Profile.PersonalLeague,
            PlayerPvpStarsDT = today,
            PlayerPvPStars = Profile.Rules.StarsOn(today),
        };
        mission.LootBoost = NextLootBoost(mission.IsPVPMission);
        mission.IsPVEMission = !(mission.IsPVPMission || mission.IsRBaseMission || mission.IsBaseTestMission);
        (mission.IslandCards, mission.ClanIndex) = ChooseIsland(mission, data);
        mission.IslandCards?.SetMinimumBuildingLevel(1);
        return mission;
    }

    /// <returns>No island if the opponent is not known.</returns>
    static (IslandCards? Island, int Emblem) ChooseIsland(MissionInstance mission, MetaMissionData data)
    {
        const int Detail = 1, NoEmblem = -1;
        var peek = Profile.ProfilePeek;
        return mission switch
        {
            { IsPVEMission: true } => (new IslandCards(data, mission.MissionStageIndex, Detail), NoEmblem),
            { IsLocalBaseTestMission: true } =>
                (new IslandCards(Detail), LevelBuilder.PlayerClanIndex),
            { IsRBaseMission: true } or { IsRBaseTestMission: true } =>
                (RBaseManager.Instance.BuildRBaseMissionCards(), peek?.Icon ?? NoEmblem),
            _ => peek == null
                ? (null, NoEmblem)
                : (new IslandCards(peek, extraCardIDs: null, Detail, clearConsumables: false), peek.Icon),
        };
    }

    Steps ProceedMission(string missionUID, ServerResponseDel? del)
    {
        var refresh = new ServerWait();
        TryRefreshMissionStats_Async(missionUID, refresh.Done);
        if (refresh.Holds)
            yield return refresh;

        var (data, stat) = (FindMission(missionUID), Profile.GetMissionStatOrBlank(missionUID));
        if (data?.GetStage(stat.Stage) is not { } stage
            || NewInstance(data, stat, stage) is not { IslandCards: not null } mission)
        {
            Log.Error($"Mission \"{missionUID}\" has no island to play at stage {stat.Stage}");
            del?.Invoke(true);
            yield break;
        }

        HUDManager.Instance.Alive?.CreateHUDGroup("InGameCommon");
        HUDManager.Instance.Alive?.CreateHUDGroup("InGameSpecific");
        (activeMissionInstance, DebugForceCompletionCriteria) = (mission, false);
        RebuildDecks(filterByRoute: false);
        GameFlowController.LevelToLoad = LevelData.MissionShell;
        WeaponStatManager.ResetWeaponStats();
        if (mission.IsRaidType)
            MeetBoss(mission, stage);

        del?.Invoke(refresh.Failed);
        mission.SessionOpen = true;
    }

    void RebuildDecks(bool filterByRoute)
    {
        if (activeMissionInstance is not { } mission)
            return;

        mission.MissionDecks = new MissionDecks();
        BuildMissionDecks(mission, filterByRoute, GameAssetManager.Instance.UseLoMemAssets);
    }

    /// <returns>How many of those who go sit on gold squares.</returns>
    int SelectSquad()
    {
        var boat = Profile.FindCard(BarracksIID) ?? Profile.FindCard(SquadManager.DefaultBarracksID());
        SelectedSquadCards.Clear();
        SelectedSquadCards.AddRange(BarrackCardDefinition.ActiveBank(boat, Profile.Rules));
        if (boat?.AssignedIIDs is not { } seats)
            return 0;

        var goldSeats = seats
            .Skip(BarrackCardDefinition.RaidingBank(boat) * SquadManager.CardsPerBank)
            .Take(Math.Min(BarrackCardDefinition.GoldSquares(boat), SquadManager.CardsPerBank));
        return Profile.Cards(goldSeats).Count;
    }
}
