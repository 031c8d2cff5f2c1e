namespace Dravon;

/// <summary>Runs a mission's level from its loading to its exit, and tells the shell when it is over.</summary>
/// <remarks>
/// It stands on the level's root. All routines of the level run on it, so that the exit can wait for them.
/// </remarks>
public sealed class LevelController : ResourceController<LevelController>
{
    public enum Mode { Boot, Loading, LevelIntro, PlayerIntro, Playing, MissionComplete, GameOver, Quit, Exit }

    public enum LevelExitReason
    {
        None,
        GameQuit,
        MissionComplete,
        MissionFail,
        MissionFail_timeOut,
        MissionFail_squadDead,
        MissionFail_targets,
        MissionProgress,
        MissionProgress_raid,
    }

    /// <summary>Skins that the squad wears instead of its own, for trying them out.</summary>
    public List<string> DebugSquadSkinIDs = [];

    readonly LogicControllerBase logicController = new();
    SceneGroup? attachedSceneGroup;
    bool levelRunning = true;
    bool levelAwake, exitRequested, spinnerShowing;

    public static Mode CurrentMode => (Mode)Instance.logicController.CurrentMode;

    /// <summary>From the end of the loading on.</summary>
    public static bool LevelAwake
    {
        get => CachedInstance.Alive?.levelAwake ?? false;
        set => CachedInstance.Alive?.levelAwake = value;
    }

    /// <summary>Until the exit has done its work. False without a level.</summary>
    public static bool LevelRunning => CachedInstance.Alive?.levelRunning ?? false;

    /// <summary>The mission has ended, in whatever way.</summary>
    public static bool LevelExiting => CachedInstance.Alive?.logicController.CurrentMode > (int)Mode.Playing;

    public static bool LevelFailed => IsIn(Mode.GameOver);

    /// <summary>The further scenes that the level loads for itself.</summary>
    public static SceneGroup? AttachedSceneGroup => CachedInstance.Alive?.attachedSceneGroup;

    /// <summary>As the mission has settled it; <c>None</c> until the level is ended.</summary>
    public LevelExitReason ExitReason { get; private set; }

    public MissionInstance? LevelMissionInstance { get; private set; }

    /// <summary>How long the server has been silent about the mission's end.</summary>
    [Runtime]
    public float ExitTimer { get; set; }

    /// <summary>The request that ends the mission has been answered, well or badly.</summary>
    [Runtime]
    public bool ExitResponseValid { get; set; }

    public bool UseDebugSquadSkins => DebugSquadSkinIDs.Count > 0;

    /// <summary>The island is built below it.</summary>
    public SceneObject? MapRoot => Host.Below("Map Root");

    public static bool SetMode(Mode mode) => Instance.logicController.SetLogicMode((int)mode);

    public static bool IsLevelPlaying() => IsIn(Mode.Playing);

    /// <summary>Only the last mode counts; <see cref="LevelExiting"/> is true from the mission's end on.</summary>
    public static bool IsLevelExiting() => IsIn(Mode.Exit);

    public static void SetComplete() => Instance.levelRunning = false;

    public static void AwakeLevel()
    {
        LevelAwake = true;
        EventManager.BroadcastEvent("OnLevelAwake", Instance);
    }

    /// <summary>The first reason that is given counts.</summary>
    public static void EndLevel(LevelExitReason reason)
    {
        HUD_UI2D.ForceSlowMoOff(bInstant: true);
        if (!ValidInstance() || Instance.exitRequested || IsLevelExiting())
            return;

        MissionManager.AnalyticsFps = QORAnalyticsManager.AverageFPS;
        SquadSkillManager.Instance.ClearAllSkills();
        reason = MissionManager.EndMission(reason);
        (Instance.exitRequested, Instance.ExitReason, Instance.ExitResponseValid) = (true, reason, false);
        TutorialEventManager.Instance.PrevMissionExitReason = reason;

        var closing = ClosingMode(reason);
        if (closing == Mode.Quit)
            LevelAudio.Reset(LevelAudio.VictoryTunes);
        SetMode(closing);
    }

    public static void QuitGame() => EndLevel(LevelExitReason.GameQuit);

    /// <summary>The game is restarting: the level ends without a result.</summary>
    public static void PanicExit()
    {
        // A level that has not started yet notices the restart by itself, as soon as it begins to load.
        if (!ValidInstance() || Instance.logicController.CurrentMode == LogicModeBase.NoMode)
            return;

        HUD_UI2D.ForceSlowMoOff(bInstant: true);
        LevelAudio.Reset(LevelAudio.VictoryTunes);
        SetMode(Mode.Exit);
    }

    public static void EnableChildren(bool enabled) => Helper.SetChildrenActive(Instance.Transform, enabled);

    /// <summary>
    /// Switches what was kept off during the loading. Marked roots of the level's scenes always go on.
    /// </summary>
    public static void EnableLoadDisabledChildren(bool enabled)
    {
        foreach (var child in Instance.Transform.Children().Where(child => child.Get<DisabledOnLoad>() != null))
            Helper.SetChildrenActive(child, enabled);

        foreach (var root in AttachedSceneGroup.Alive?.RootObjectMap.Values.ToList() ?? [])
        {
            if (root != null && root.Get<DisabledOnLoad>() != null)
                root.Active = true;
        }
    }

    /// <summary>Logs how many components of each class are loaded, the most frequent first.</summary>
    public static void EnumerateBehaviours(string stage)
    {
        Log.Info($"Behaviours at {stage}");
        var counts = EngineObject.InMemory<Script>().CountBy(script => script.GetType().Name);
        foreach (var (name, count) in counts.OrderByDescending(kind => kind.Value))
            Log.Info($"{name} : {count}");
    }

    public void ShowSpinner(bool show)
    {
        if (!show)
            ActivityIndicatorView.StopActivityIndicator();
        else if (!spinnerShowing)
            ActivityIndicatorView.StartActivityIndicator(0.5f, 0.5f);
        spinnerShowing = show;
    }

    public void RequestEndMission()
    {
        ExitTimer = 0;
        MissionManager.Instance.RequestEndMission(error =>
        {
            ExitResponseValid = true;
            if (error)
                ServerErrorHandler.ProcessServerError();
        });
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        _ = Instance; // the queries above never search for it
        attachedSceneGroup = Get<SceneGroup>();
        Register(Mode.Boot, new LevelModeBoot());
        Register(Mode.Loading, new LevelModeLoading());
        Register(Mode.Playing, new LevelModePlaying());
        Register(Mode.MissionComplete, new LevelModeResults());
        Register(Mode.GameOver, new LevelModeGameOver());
        Register(Mode.Quit, new LevelModeQuit());
        Register(Mode.Exit, new LevelModeExit());

        void Register(Mode id, LevelMode mode) => logicController.RegisterLogicMode((int)id, mode);
    }

    protected override void OnStarted()
    {
        LevelMissionInstance = MissionManager.ActiveMissionInstance;
        if (!exitRequested)
            SetMode(Mode.Boot);

        foreach (var enemies in (Layers[])[Layers.User_Enemy, Layers.User_NearRenderEnemy])
        {
            foreach (var other in (Layers[])[enemies, Layers.User_CarSurface, Layers.User_DestroySurface])
                Physics.IgnoreLayers((int)enemies, (int)other);
        }
    }

    protected override void OnStep()
    {
        ExitTimer += Clock.Delta;
        logicController.UpdateController();
        RestartAfterLongAbsence();
    }

    /// <summary>
    /// Whoever leaves while the headquarters still falls has won, and what a closed window cuts short counts for a boss
    /// who is hurt, as if the player had given up.
    /// </summary>
    protected override void OnAppPause(bool paused)
    {
        if (paused && DravonGameController.Instance.IsRaidDecided)
            EndLevel(LevelExitReason.MissionComplete);
        else if (paused && Window.QuitAsked && MissionManager.ActiveMissionInstance is { BossIsHurt: true })
            QuitGame();
    }

    static bool IsIn(Mode mode) => CachedInstance.Alive?.logicController.CurrentMode == (int)mode;

    static Mode ClosingMode(LevelExitReason reason) => reason switch
    {
        < LevelExitReason.MissionComplete => Mode.Quit,
        >= LevelExitReason.MissionFail and <= LevelExitReason.MissionFail_targets => Mode.GameOver,
        _ => Mode.MissionComplete,
    };

    /// <summary>Being in a level counts as activity, so only time spent minimised can run out.</summary>
    static void RestartAfterLongAbsence()
    {
        GameFlowController.ResetInactivityTimeOut();
        var result = GameFlowController.TestInactivityTimeOut(MetaConstsManager.MetaConsts.InactivityTimeOutSeconds);
        if (result == GameFlowController.InactivityTimeOutResult.NoRestart
            || ServerDataManager.Instance.GetErrorType() != ServerErrorType.None)
            return;

        DravonGameController.Instance.SetMode(DravonGameController.GameMode.None);
        ServerDataManager.Instance.SetServerError(ServerErrorType.TimeOut, "");
        ServerErrorHandler.SilentRestart();
    }
}
