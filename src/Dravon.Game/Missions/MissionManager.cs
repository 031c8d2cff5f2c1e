namespace Dravon;

/// <summary>Holds the mission that is being played and the one before, and knows which island is in view.</summary>
public sealed partial class MissionManager : ResourceControllerAuto<MissionManager>
{
    static readonly MetaID NoBuilding = new(-1);

    MissionInstance? activeMissionInstance;
    MissionInstance? previousMissionInstance;
    MenuModes pvpEntryMode;
    double missionStartTime;

    static MissionManager() => GameLoop.OnReset(() => (ShowDebugMenu, AnalyticsFps) = (false, 0));

    /// <summary>The mission that is being prepared, played or ended.</summary>
    public static MissionInstance? ActiveMissionInstance
    {
        get => Instance.activeMissionInstance;
        set => Instance.activeMissionInstance = value;
    }

    /// <summary>The mission that ended last: the screens of results read this one.</summary>
    public static MissionInstance? PreviousMissionInstance => Instance.previousMissionInstance;

    /// <summary>Where the front end returns to after an attack on a player.</summary>
    public static MenuModes PvPEntryMode => Instance.pvpEntryMode;

    public MetaMissionType CurrentMissionType => activeMissionInstance?.StageType ?? MetaMissionType.None;

    /// <summary>The barracks whose squad goes on the next mission.</summary>
    public MetaID? BarracksIID { get; set; }

    /// <summary>Those who went on the last mission, or are about to.</summary>
    public List<MetaCard> SelectedSquadCards { get; } = [];

    /// <summary>A watched advert gives the next mission more loot.</summary>
    public bool RewardBoostActive => ClipRule.RewardWaits(Commodities.LootClip, Profile.Rules);

    /// <summary>What an amount of loot comes to, with what a clip or the guest's rank adds.</summary>
    /// <remarks>The mission begins only when the pier is chosen; what there is to win must be known before.</remarks>
    public static int BoostedLoot(int amount) =>
        (int)MathF.Round(amount * NextLootBoost(PVPManager.Instance.PVPSessionOpen).Factor);

    /// <summary>The same for all that a victory brings: on a captain the league adds its bonus.</summary>
    public static int LootOfVictory(string commodity, int amount)
    {
        var league = PVPManager.Instance.PVPSessionOpen
            ? LeaderboardUIManager.Instance.GetLeagueInfo(Profile.PersonalLeague)
            : null;
        return BoostedLoot(amount) + (league?.BonusOf(commodity) ?? 0);
    }

    /// <summary>Then a raid on a captain brings trophies but no goods.</summary>
    public static bool AllDocksTaken =>
        Profile.GetCards().Count(UIRewardBarge.IsBargeCard) >= MetaConstsManager.MetaConsts.BargeMax;

    public bool FreePvPSpinActive => ClipRule.RewardWaits(Commodities.SearchClip, Profile.Rules)
        || VIPManager.Instance.GetHasBuff(VIPManager.RewardBuff.PvPFreeEnemy);

    public LevelController.LevelExitReason ExitReason { get; set; }

    public bool MissionGameRunning { get; private set; }

    /// <summary>The building whose fall was counted last.</summary>
    public MetaID PrevBuildingKillID { get; private set; } = NoBuilding;

    public LocalMissionStats LocalMissionStats { get; } = new();

    public int XPReward { get; set; }

    public int CashReward { get; set; }

    public float CashSaverDisplayCash { get; set; }

    public float CashSaverMaxCash { get; set; }

    public int PlayingTierIndex { get; set; }

    public int PlayingMissionIndex { get; set; }

    public int CurrentSelectedTierIndex { get; set; } = -1;

    public float NormalisedProgression { get; set; }

    public uint AllowedMissionTypeMask { get; set; } = uint.MaxValue;

    public static bool ShowDebugMenu { get; set; }

    /// <summary>The frame rate that is reported with the mission's end.</summary>
    public static float AnalyticsFps { get; set; }

    public bool DebugForceCompletionCriteria { get; set; }

    protected override void OnCreate()
    {
        EventManager.AddListener("OnLevelAwake", (_, _) => OnLevelAwake());
        EventManager.AddListener("OnLevelReady", (_, _) => PrevBuildingKillID = NoBuilding);
        EventManager.AddListener("OnBootResourcesLoaded", (_, _) =>
        {
            LocalMissionStats.ReadFromPlayerPrefs();
            ClearMissionStageCache();
        });
    }

    /// <summary>The shared generator has a fixed seed: only the time that a player takes makes raids differ.</summary>
    protected override void OnStep() => Rand.RandomInt();

    /// <summary>The active mission becomes the previous one.</summary>
    public static void ReleaseMissionInstance() =>
        (Instance.previousMissionInstance, ActiveMissionInstance) = (ActiveMissionInstance, null);

    /// <summary>Seconds of game time since the mission's level awoke.</summary>
    public static float MissionTimeElapsed() => (float)(Clock.Now - Instance.missionStartTime);

    /// <summary>The island in view, whatever the screen; the home island when there is no other.</summary>
    public static IslandCards? GetIslandCards()
    {
        var (editor, rBase) = (MapEditorManager.Instance, RBaseManager.Instance);
        if (editor.MapEditorEnabled)
            return rBase.EnteredRBase ? rBase.RBaseIslandCards : editor.EditorIslandCards(true);
        if (rBase.AttackingRBase)
            return rBase.RBaseIslandCards;

        // The level keeps its mission while the results are shown, when that is no longer the active one.
        if ((LevelController.CachedInstance.Alive?.LevelMissionInstance ?? ActiveMissionInstance) is { } mission)
            return mission.IslandCards;
        if (PVPManager.Instance.PVPSessionContext is { } session)
            return session.IslandCards;

        return MenuMode_IslandInspector.PlayerBaseID != null
            ? MenuMode_IslandInspector.PlayerBaseIslandCards
            : editor.EditorIslandCards(true);
    }

    public void PreBoot() => (activeMissionInstance, previousMissionInstance) = (null, null);

    public void OnBoot()
    {
        UpdateAudio_Boot();
        TutorialEventManager.Instance.Hints = Hints;
    }

    /// <summary>Missions need nothing fetched, so it answers within the call.</summary>
    public void OnBoot_Async(ServerResponseDel del) => del(false);

    /// <summary>Drops the active mission without a result; the previous one stays.</summary>
    public void ClearMissionInstance() => activeMissionInstance = null;

    public void SetPvPEntryMode(MenuModes mode) => pvpEntryMode = mode;

    public void ReleasePvPEntryMode() => pvpEntryMode = MenuModes.NoMode;

    /// <summary>The next enemy from the decks of the island in view.</summary>
    public EnemyCard? PullEnemyCard(string deckName)
    {
        if (activeMissionInstance != null)
            return activeMissionInstance.MissionDecks.PullEnemyCard(deckName);
        if (RBaseManager.Instance.EnteredRBase)
            return RBaseManager.Instance.PullEnemyCard(deckName);
        if (MapEditorManager.Instance.EditorCardsEnabled)
            return MapEditorManager.Instance.PullEnemyCard(deckName);
        if (MenuMode_IslandInspector.PlayerBaseIslandCards != null)
            return MenuMode_IslandInspector.PlayerBaseMissionDecks?.PullEnemyCard(deckName);

        var pvp = PVPManager.Instance;
        return pvp.PVPSessionValid ? pvp.PVPSessionContext?.PullEnemyCard(deckName) : null;
    }

    /// <summary>Only a mission uses cards up; the islands of the front end never run out.</summary>
    public void ConsumeEnemyCard(EnemyCard card, string deckName) =>
        activeMissionInstance?.MissionDecks.ConsumeCard(deckName, card);

    public bool EnemyDeckConsumed(string deckName) =>
        activeMissionInstance?.MissionDecks.DeckConsumed(deckName) ?? false;

    public int AssetLOD() => GetIslandCards()?.GetAssetLOD() ?? 0;

    public int MaxActiveEnemies() => 8;

    public int MinActiveEnemies() => 5;

    void OnLevelAwake()
    {
        Clock.Scale = 1;
        (missionStartTime, MissionGameRunning) = (Clock.Now, true);
        HUD_UI2D.ForceSlowMoOff(true);
        ResetStats();
    }
}
