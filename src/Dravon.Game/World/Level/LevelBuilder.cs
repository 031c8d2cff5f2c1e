namespace Dravon;

/// <summary>Builds the scene of an island from its cards, for missions and for the front end alike.</summary>
/// <remarks>Run <see cref="LoadIslandAssets"/> to its end, then <c>BuildLevel</c>.</remarks>
public sealed partial class LevelBuilder : MonoSingletonAuto<LevelBuilder>
{
    public enum IslandType { Local, PvE, PvP }

    /// <summary>Missions show an island this many times as large as the front end does.</summary>
    public const float InGameGroundScalar = 3;

    const float CheckForRBaseRewardsTimerMax = 10;
    const string RandomLighting = "random";

    static readonly int[] PvpPierIDToRawIndex = [5, 4, 2, 0, 1, 3];
    static readonly int[] PvpPierIndexToID = [.. HomeLand.OpeningOrder];

    SceneObject? quadrantObj, coastlineObj, piersObj, pierChestsObj, rbaseChestsObj, skyBoxObj;
    Grid? grid;
    bool editorLevel;
    float checkForRBaseRewardsTimer = CheckForRBaseRewardsTimerMax;

    // A stage with random lighting keeps what it drew.
    string lastLightingConditionsUID = "";
    int lastLightingConditionsStage = -1;
    RenderSettingsComponent.Mode lastLightingConditionsMode;

    public SceneObject? QuadrantRoot => quadrantObj;

    public Grid? GetGrid => grid;

    public GridLocation GridCenter { get; private set; }

    public int IslandRadius { get; private set; }

    /// <summary>The island was built for the front end.</summary>
    public bool IsEditorLevel() => editorLevel;

    public float IslandScalar() => editorLevel ? 1 : InGameGroundScalar;

    /// <summary>The entered or attacked resource base, else the mission, else "none".</summary>
    public string BuiltIslandUID { get; private set; } = "";

    public SceneObject? PiersObj => piersObj;

    public SceneObject? PierChestsObj => pierChestsObj;

    public SceneObject? RBaseChestsObj => rbaseChestsObj;

    public bool ShowResourceLabels =>
        editorLevel && !RBaseManager.Instance.EnteredRBase && !MapEditorManager.LayoutEditorOpen;

    /// <summary>Missions build only what matters on the route.</summary>
    public static bool UseRestrictedBuildingSet =>
        DeviceSettings.PerfIsLessThan(ProjectGlobals.MinFullBuildingPerf)
            || MetaConstsManager.MetaConsts.AlwaysUseRestrictedBuildingSet;

    public List<int> PierUnlockOrder() => [.. PvpPierIndexToID];

    /// <summary>On the islands of players, piers are counted in the order in which they open.</summary>
    static bool PiersAreRemapped =>
        ActiveMission is { IsPVPMission: true } or { IsBaseTestMission: true } || PVPManager.Instance.PVPSessionOpen;

    static MissionInstance? ActiveMission => MissionManager.ActiveMissionInstance;

    protected override void OnStep()
    {
        if (building != null || !MapEditorManager.Instance.MapEditorEnabled || quadrantObj == null
            || !quadrantObj.ActiveInHierarchy)
            return;

        CheckForPierUpgrade();
        checkForRBaseRewardsTimer -= Clock.Delta;
        if (checkForRBaseRewardsTimer > 0)
            return;

        checkForRBaseRewardsTimer = CheckForRBaseRewardsTimerMax;
        CreateBargeRewards(initialise: false);
        CreateRBaseRewards(initialise: false);
    }

    protected override void OnLateStep()
    {
        if (building == null)
            RefreshGroundDetail();
    }

    public IslandType GetIslandType()
    {
        if (PVPManager.Instance.PVPSessionOpen)
            return IslandType.PvP;
        if (RBaseManager.Instance.AtRBase)
            return IslandType.PvE;
        if (MapEditorManager.Instance.MapEditorEnabled)
            return IslandType.Local;

        return ActiveMission switch
        {
            { IsRemoteBaseTestMission: true } => IslandType.PvP,
            { IsLocalBaseTestMission: false } => IslandType.PvE,
            _ => MenuMode_IslandInspector.PlayerBaseID is null ? IslandType.Local : IslandType.PvP,
        };
    }

    public RenderSettingsComponent.Mode GetRequiredRenderSettingsMode()
    {
        const RenderSettingsComponent.Mode Day = RenderSettingsComponent.Mode.Day;
        if (GetIslandType() != IslandType.PvE)
            return Enum.TryParse(ThemeManager.Instance.SelectedWeatherType(), out RenderSettingsComponent.Mode weather)
                ? weather
                : Day;
        if (ActiveMission
            is not { StageData.LightingConditions: { Length: > 0 } conditions, MissionStat: { } stat } mission)
            return Day;

        var modes = RenderSettingsComponent.GetStringToModeDictionary();
        var name = conditions.Trim().ToLowerInvariant();
        if (name != RandomLighting)
            lastLightingConditionsMode = modes.GetValueOrDefault(name, Day);
        else if (lastLightingConditionsUID != mission.MissionUID || lastLightingConditionsStage != stat.Stage)
            lastLightingConditionsMode = modes.Values.ElementAt(Rand.RandomInt(modes.Count));

        (lastLightingConditionsUID, lastLightingConditionsStage) = (mission.MissionUID, stat.Stage);
        return lastLightingConditionsMode;
    }

    public int PierRawIndex(int pierID, bool forceRemap = false) =>
        forceRemap || PiersAreRemapped ? PvpPierIDToRawIndex[pierID] : pierID;

    public int PierIDFromIndex(int pierIndex) => PiersAreRemapped ? PvpPierIndexToID[pierIndex] : pierIndex;

    /// <summary>What a mission hides while its camera looks straight down.</summary>
    public List<SceneObject> ExtraRoots() => [.. new[] { piersObj.Alive, skyBoxObj.Alive }.OfType<SceneObject>()];

    public void OnIslandEditorStartup()
    {
        Discard(ref pierChestsObj);
        Discard(ref rbaseChestsObj);
    }

    static void Discard(ref SceneObject? piece)
    {
        Destroy(piece);
        piece = null;
    }

    /// <summary>Where the neighbour of this index lies, seen from above.</summary>
    static Vector3 Direction(int neighbourIndex) => Turn(neighbourIndex) * Vector3.Forward;

    static Quaternion Turn(int sixths) => Quaternion.Euler(0, sixths * 60, 0);
}
