namespace Dravon;

public sealed partial class BuildingController
{
    public enum BuildingMode
    {
        None,
        Asleep,
        Awake,

        /// <summary>Beaten; the dust rises before it falls.</summary>
        FatalHit,
        Destroying,
        Destroyed,

        /// <summary>Falling on the cue of a timeline, while the fight may go on.</summary>
        CollapseActive,
    }

    const float CollapseDelayMaxTime = 0.5f;

    /// <summary>Plays "AsleepRange" and "AwakeRange". If it is not set, it is looked for by its name.</summary>
    public TimelineController? LogicTimeline;
    public string LogicTimelineName = "";

    readonly LogicControllerBase logicController = new();
    float timer;

    /// <summary>Until the camera has arrived, the cells around must stay in the picture.</summary>
    float cameraSettleTimer = 1.5f;

    public BuildingMode Mode => (BuildingMode)Math.Max(logicController.CurrentMode, 0);

    /// <summary>From waking until it has fallen.</summary>
    public bool IsActive => Mode is not (BuildingMode.None or BuildingMode.Asleep or BuildingMode.Destroyed);

    public bool Destroying { get; private set; }

    public bool Destroyed { get; private set; }

    /// <summary>Where the focal point was when the building woke.</summary>
    public Vector3 FocalPointOriginal { get; private set; }

    /// <summary>It sinks with the model.</summary>
    public Vector3 FocalPoint => FocalPointOriginal + Vector3.Up * collapseOffset;

    public bool CanTargetFocalPoint => FocalPointObject != null && mainIntactObj != null && !Destroying && !Destroyed;

    bool HasBegunToFall => Mode is BuildingMode.Destroying or BuildingMode.Destroyed or BuildingMode.CollapseActive;

    public void WakeUp()
    {
        if (Mode == BuildingMode.Asleep)
            SetMode(BuildingMode.Awake);
    }

    /// <summary>Its defenders stay.</summary>
    public void Sleep()
    {
        if (!HasBegunToFall)
            SetMode(BuildingMode.Asleep);
    }

    public void InstantDestroy()
    {
        if (Mode != BuildingMode.Destroyed)
            SetMode(BuildingMode.Destroyed);
    }

    /// <summary>Changes the answer of <see cref="Destroyed"/>, and not the mode.</summary>
    public void SetDestroyed(bool destroyed) => Destroyed = destroyed;

    public void ProcessBuildingEvent(string eventID)
    {
        if (eventID == nameof(BuildingMode.CollapseActive))
            SetMode(BuildingMode.CollapseActive);
    }

    /// <param name="scope">True when the squad turns to this building, false when it leaves it behind.</param>
    public void EnterScope(bool scope)
    {
        if (!scope)
            SetObjectVisibility(!CanCollapse, true);
        else if (OnRoute && mainIntactObj != null)
            hitTint = mainIntactObj.GetOrAdd<TintChildMaterials>();
    }

    static bool CameraIsReady() =>
        CameraManager.GetMode() == CameraManager.CameraMode.FollowRoute
        && !CameraManager.Instance.IsBlendingBetweenModes();

    void SetMode(BuildingMode mode) => logicController.SetLogicMode((int)mode);

    void RegisterModes()
    {
        logicController.RegisterLogicMode((int)BuildingMode.None, null, null);
        logicController.RegisterLogicMode((int)BuildingMode.Asleep, Asleep_Begin, Asleep_Update);
        logicController.RegisterLogicMode((int)BuildingMode.Awake, Awake_Begin, Awake_Update, Awake_End);
        logicController.RegisterLogicMode((int)BuildingMode.FatalHit, FatalHit_Begin, FatalHit_Update);
        logicController.RegisterLogicMode(
            (int)BuildingMode.Destroying, Destroying_Begin, Destroying_Update, Destroying_End);
        logicController.RegisterLogicMode((int)BuildingMode.Destroyed, Destroyed_Begin, null);
        logicController.RegisterLogicMode(
            (int)BuildingMode.CollapseActive, CollapseActive_Begin, CollapseActive_Update);
    }

    void FindLogicTimeline()
    {
        if (LogicTimeline == null && LogicTimelineName.Length > 0)
            LogicTimeline = Host.Below<TimelineController>(LogicTimelineName);
    }

    void Asleep_Begin(int previousMode)
    {
        GetIntactInitialPosRotLocal(out var position, out var rotation);
        Seat(mainIntactObj, position, rotation);
        timer = collapseOffset = 0;
        Destroying = Destroyed = doneBoostEffects = false;
        SetEditorColliderActive(false);
        FindLogicTimeline();
        LogicTimeline.Alive?.PlayRange("AsleepRange");
        DestructibleGroup.Alive?.Invulnerable = true;
    }

    void Asleep_Update()
    {
        if (!doneBoostEffects
            && CombatMode is DravonGameController.GameMode.Start or DravonGameController.GameMode.SectionTransition)
            doneBoostEffects = SetFlakCannonEffects();
    }

    void Awake_Begin(int previousMode)
    {
        SetupDynamicParts();
        FocalPointOriginal = (FocalPointObject.Alive ?? Host).Transform.Position;
        foreach (var brain in AIBrainManager.Instance.BrainList.ToArray())
            brain.OnNewCoverPoint(this);

        ActionScene.Alive?.EnableScene();
        LogicTimeline.Alive?.PlayRange("AwakeRange");
        DestructibleGroup.Alive?.Invulnerable = false;

        Hud.Alive?.ShowEnemyKillsHUD(null);
        if (TakeDirectDamage)
        {
            hitTint.Alive?.IsActiveTarget = true;
            return;
        }

        if (Defenders.Left > 1)
            Hud.Alive?.ShowEnemyKillsHUD(Defenders);
        foreach (var wobble in Host.AllBelow<CarWobble>())
            wobble.WobbleActive = false;
    }

    void Awake_Update()
    {
        if (cameraSettleTimer > 0)
        {
            cameraSettleTimer -= Clock.Delta;
            if (cameraSettleTimer <= 0 && ActiveCard is { } card)
                CullingManager.Instance.Alive?.LockBuilding(card, GetCameraViewType());
        }

        if (!IsBuildingDead())
            return;

        // A skill hurts a gun and not its building, which then falls with it.
        if (TakeDirectDamage && GetCurrentHealth() > BuildingDeadHealth)
            LoseHealth(GetCurrentHealth());

        if (GetCurrentHealth() <= BuildingDeadHealth)
        {
            UnparentActiveEnemies();
            ActionScene.Alive?.Host.Active = false;
        }

        buildingHealth.Alive?.ClearHealthBar();
        buildingHealth.Alive?.DestroyHudIcons();
        KillActiveEnemies();
        CullingManager.Instance.Alive?.ReleaseBuilding();

        // There is no way on from the headquarters, so the camera never steps back from it.
        if (IsHeadquarters || CameraIsReady())
            SetMode(BuildingMode.FatalHit);
    }

    void Awake_End(int nextMode)
    {
        Destroy(boosterEffect);
        boosterEffect = null;
    }

    void FatalHit_Begin(int previousMode)
    {
        (Destroying, timer) = (true, CollapseDelayMaxTime);
        if (IsHeadquarters)
            Audio.Post("Music/Mission_FinalStage", action: AudioAction.Stop); // its fall is heard alone
        CreateCollapseVFX();
    }

    void FatalHit_Update()
    {
        timer -= Clock.Delta;
        if (timer < 0)
            SetMode(BuildingMode.Destroying);
    }

    void Destroying_Begin(int previousMode)
    {
        Destroying = true;
        Collapse_Start();
    }

    void Destroying_Update()
    {
        if (!Collapse_Update())
            SetMode(BuildingMode.Destroyed);
    }

    void Destroying_End(int nextMode)
    {
        Destroying = false;
        if (BuildingCardMetaID != null)
            Hud.Alive?.AddLocationRewards(BuildingCardMetaID);
        DustSettle_Start();
    }

    void Destroyed_Begin(int previousMode)
    {
        Destroyed = true;
        if (BuildingSubType == BuildingCardDefinition.BuildingSubTypeBooster)
            ForceRefreshAllBoosters();
        Hud.Alive?.ShowEnemyKillsHUD(null);
    }
}
