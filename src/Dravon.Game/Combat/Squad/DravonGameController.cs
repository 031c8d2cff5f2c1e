namespace Dravon;

/// <summary>Runs the fight of a mission: its modes, its place on the route, and who may take part in it.</summary>
public sealed partial class DravonGameController : MonoSingletonAuto<DravonGameController>
{
    public enum GameMode
    {
        None,
        Start,
        Tutorial,
        SectionTransition,
        SectionAttackTransition,
        SectionPlay,
        Complete,
        Editor,
    }

    /// <summary>Whether a brain may fight in this step.</summary>
    public enum AliveState
    {
        Unset = -1,
        Inactive,

        /// <summary>Its building is not attacked, but has the squad in range.</summary>
        Attack_Wall,
        Attack,
        FrontEnd,

        /// <summary>Its building is attacked, but it holds its fire, as a flak does.</summary>
        Attack_Silent,
    }

    const float BuildingTargetScore = 30000;

    readonly LogicControllerBase logicController = new();
    BuildingController? activeBuilding;
    int buildingActivationCount;

    /// <summary>The boat that has brought the squad.</summary>
    [Runtime] public SceneObject? DropOffHelicopter { get; set; }

    /// <summary>The headquarters is beaten, and only has to fall.</summary>
    public bool IsRaidDecided => activeBuilding.Alive is { } building
        && building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeHomeBase && building.IsBuildingDead();

    /// <summary>The mission is decided, or its time has run out.</summary>
    public bool FightIsOver => GetMode() is GameMode.Complete or GameMode.None;

    static LevelBuilder Builder => LevelBuilder.Instance;

    static IslandCards? Island => MissionManager.ActiveMissionInstance?.IslandCards;

    protected override void OnCreate()
    {
        EventManager.AddListener("OnLevelAwake", (_, _) => OnLevelAwake());
        Register(GameMode.None, new GameMode_None(this));
        Register(GameMode.Start, new GameMode_Start(this));
        Register(GameMode.Tutorial, new GameMode_Tutorial(this));
        Register(GameMode.SectionTransition, new GameMode_SectionTransition(this));
        Register(GameMode.SectionAttackTransition, new GameMode_SectionAttackTransition(this));
        Register(GameMode.SectionPlay, new GameMode_SectionPlay(this));
        Register(GameMode.Complete, new GameMode_Complete(this));
        Register(GameMode.Editor, new GameMode_Editor(this));
        SetMode(GameMode.None);

        void Register(GameMode id, GameLogicMode mode) => logicController.RegisterLogicMode((int)id, mode);
    }

    protected override void OnStep() => logicController.UpdateController();

    protected override void OnLateStep() => logicController.LateUpdateController();

    public void OnLevelAwake() => SetMode(GameMode.Start);

    public GameMode GetMode() => (GameMode)logicController.CurrentMode;

    /// <returns>False if it is the mode already.</returns>
    public bool SetMode(GameMode mode) => logicController.SetLogicMode((int)mode);

    /// <summary>Begins the mode, also if it is running.</summary>
    public void ResetMode(GameMode mode)
    {
        if (!SetMode(mode))
            logicController.RestartLogicMode();
    }

    public void EndMission(LevelController.LevelExitReason exitReason) => LevelController.EndLevel(exitReason);

    public BuildingController? GetActiveBuilding(bool nullIfDestroyed) =>
        activeBuilding == null || (nullIfDestroyed && activeBuilding.Destroyed) ? null : activeBuilding;

    public void SetActiveBuilding(BuildingController? building)
    {
        activeBuilding.Alive?.EnterScope(false);
        activeBuilding = building;
        activeBuilding.Alive?.EnterScope(true);
    }

    /// <summary>Wakes the building of the current attack.</summary>
    /// <returns>Null if none stands there any more.</returns>
    public BuildingController? ActivateAttack()
    {
        var building = GetSectionBuilding(destroyedCheck: true);
        if (building == null || building == activeBuilding)
            return building;

        SetActiveBuilding(building);
        building.WakeUp();
        if (building.GetBuildingCardDefinition() is { } definition)
        {
            AnalyticsDataManager.Instance.SetGamePoint(
                "InGame_Point", building.BuildingSubType, definition.Level, buildingActivationCount++,
                MissionManager.ActiveMissionInstance?.MissionUID ?? "");
        }

        return building;
    }

    /// <summary>Without an active building the caller's target and score stay as they are.</summary>
    public void GetBestBuildingTarget(SceneObject? sourceObj, ref TargetMarker? newTarget, ref float newTargetScore)
    {
        if (activeBuilding != null)
            (newTarget, newTargetScore) = (activeBuilding.Get<TargetMarker>(), BuildingTargetScore);
    }

    public AliveState GetAIBrainAliveState(AIBrain? brain)
    {
        if (MenuController.CachedInstance != null)
            return AliveState.FrontEnd;
        if (brain == null)
            return AliveState.Inactive;
        if (brain.OwnerBuilding.Alive is not { } owner)
            return AliveState.Attack;

        // Flak shoots at the landing and at nothing else, not even at those who attack it.
        var active = GetActiveBuilding(nullIfDestroyed: true);
        var isFlak = brain.Type == AIBrain.EnemyType.Turret && owner.IsFlakCannon;
        if (isFlak && IsEnemyInRangeOfHelicopter(owner))
            return AliveState.Attack_Wall;
        if (owner == active)
            return isFlak ? AliveState.Attack_Silent : AliveState.Attack;
        if (isFlak || active == null)
            return AliveState.Inactive;
        return IsEnemyWithinWallAttackRadiusOfSquad(owner) ? AliveState.Attack_Wall : AliveState.Inactive;
    }

    /// <summary>Only while the landing is shown. What counts is the water off the pier.</summary>
    public bool IsEnemyInRangeOfHelicopter(BuildingController? enemyOwnerBuilding) =>
        CameraManager.GetMode() == CameraManager.CameraMode.Proxy && enemyOwnerBuilding != null
        && Island?.Card(enemyOwnerBuilding.BuildingCardMetaID)?.BuildingInPierRadius() == true;

    public bool IsEnemyWithinWallAttackRadiusOfSquad(BuildingController? enemyOwnerBuilding) =>
        enemyOwnerBuilding != null
        && Island?.Card(enemyOwnerBuilding.BuildingCardMetaID) is { } card
        && GetCurrentRouteSection() is { } section
        && enemyOwnerBuilding.GetBuildingCardDefinition()?.Reaches(card.Location, section.Location) == true;

    /// <summary>Nobody is left whom the player controls.</summary>
    public bool IsHeroDead()
    {
        foreach (var member in SquadController.Instance.GetSquad())
        {
            if (member.Alive?.AiBrain.Alive is { IsPlayerControlled: true } && !member.IsDead())
                return false;
        }

        return true;
    }
}
