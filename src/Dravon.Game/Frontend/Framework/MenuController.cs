namespace Dravon;

/// <summary>
/// Runs the front end: every screen is one of its modes, and all that takes time one of its routines.
/// </summary>
public sealed partial class MenuController : ResourceController<MenuController>
{
    public enum MenuModes
    {
        Boot,
        MainMenu,
        LEGACY__chat,
        Options,
        LEGACY__optionsGameSettings,
        LEGACY__optionsHelpAndSupport,
        LEGACY__optionsSocial,
        LEGACY__optionsLanguage,
        OptionsLegal,
        Gacha,
        LEGACY__invite,
        LEGACY__backpack,
        LEGACY__hero,
        Squad,
        Attributes,
        LEGACY__craftItem,
        SquadMember,
        Archipelago,
        LEGACY__backpackItems,
        LEGACY__boosters,
        Cartel,
        CartelConfig,
        CartelUtils,
        CartelView,
        Leaderboards,
        LEGACY__cardCollection,
        IslandInspector,
        LEGACY__cinema,
        Rewards,
        PickSquadCard,
        LEGACY__squadBuilder,
        LEGACY__dailyLogin,
        RBaseEditor,
        LayoutEditor,
        PvpBattleLog,
        VIP,
        Offer,
        QuestEvent,
        Exit,
        Debug,
        NoMode,
    }

    const float DefaultSpinnerVisDelay = 2;
    const int ConnectivityFaderZIndex = 200;

    readonly ManagedMenuModeController menuModeController = new();
    readonly UIHelper uiHelper = new();
    bool menuRunning = true;
    MenuModes frameStartMenuMode;

    /// <summary>Negative while no countdown runs.</summary>
    float spinnerTimer = -1;
    readonly ControlHold connectivityHold = new();
    bool connectivityErrorActive;
    int connectivityFaderSlot = -1;

    static MenuController() => GameLoop.OnReset(() => SpinnerVisDelay = DefaultSpinnerVisDelay);

    /// <summary>A wait that is shorter shows no spinner.</summary>
    public static float SpinnerVisDelay { get; set; } = DefaultSpinnerVisDelay;

    public static bool MenuRunning => Live.Alive?.menuRunning ?? false;

    public UIHelper UIHelper => uiHelper;

    public UIPrefabContainer? UiPrefabs => MenuControllerAssets.Instance.Alive?.UiPrefabs;

    public UIAtlases? UiAtlases => MenuControllerAssets.Instance.Alive?.UiAtlases;

    public UIFontContainer? UiFonts => MenuControllerAssets.Instance.Alive?.UiFonts;

    public UIMaterialContainer? UiMaterials => MenuControllerAssets.Instance.Alive?.UiMaterials;

    [Runtime]
    public bool CrewCarouselActive { get; set; }

    [Runtime]
    public bool MissionStartInProgress { get; set; }

    [Runtime]
    public bool JobCardsUIEnabled { get; set; }

    internal ManagedMenuModeController ModeController => menuModeController;

    /// <summary>Null outside the front end.</summary>
    static MenuController? Live => Instance;

    public static void OnBeginBootFlow()
    {
        ModalTopStripDialog.OnBeginBootFlow();
        MenuMode_Archipelago.OnBeginBootFlow();
    }

    public static void Activate(bool active)
    {
        Live.Alive?.Host.Active = active;
        Live.Alive?.menuRunning = active;
    }

    public static void PlayUIMusic()
    {
        if (Audio.IsPlaying("Music/Menu"))
            return;

        // What was heard on the way here goes on until it is stopped.
        foreach (var earlier in (ReadOnlySpan<string>)
            ["Music/AttackOpponent", "Music/Mission_Complete", "Music/Mission_Fail", "Amb/Frontend"])
            Audio.Post(earlier, action: AudioAction.Stop);

        var afterBoss = Audio.IsPlaying("Music/Mission_Complete_BOSS");
        if (afterBoss)
            Audio.Post("Music/Mission_Complete_BOSS", action: AudioAction.Stop);

        Audio.Post("Music/Menu", action: AudioAction.Volume, value: 1); // a reveal cut short has left it hushed
        Audio.Post(afterBoss ? "Music/Menu_FadeIn" : "Music/Menu");
        Audio.Post("Amb/Island");
    }

    /// <param name="remoteProfile">The player whose base is to be tried.</param>
    public void ShowAttackDialog(string missionUID, MetaID? remoteProfile) =>
        ModalMissionPopupDialog.InvokeAsync(missionUID, remoteProfile);

    /// <param name="visibilityDelaySecs">Negative for the usual delay. A running countdown is not restarted.</param>
    public void ShowSpinner(bool makeVisible, float visibilityDelaySecs = -1)
    {
        if (!makeVisible)
        {
            spinnerTimer = -1;
            ActivityIndicatorView.StopActivityIndicator();
            UIHelper.SetWaitDialogBoxVisibility(false);
        }
        else if (spinnerTimer < 0)
        {
            spinnerTimer = visibilityDelaySecs < 0 ? SpinnerVisDelay : visibilityDelaySecs;
        }
    }

    public void Shutdown()
    {
        menuModeController.Shutdown();
        ModalLeftStripDialog.Shutdown();
    }

    protected override void OnCreated() => JobCardsUIEnabled = true;

    protected override void OnStarted()
    {
        RegisterLogicModes();
        menuModeController.SetLogicMode((int)MenuModes.Boot);
    }

    protected override void OnStep()
    {
        if (MenuMode_Helpers.TestForAndroidBackButton())
        {
            Audio.Post("Hud/Select"); // as the buttons do for which the key stands
            HandleBackButton();
        }
        else if (Input.YesPressed && IsFreeForInput)
        {
            YesKey.Strike();
        }

        PointerHint.Step();
        frameStartMenuMode = CurrentMode;
        menuModeController.UpdateController();
        Unasked.Step();
        UpdateConnectivityBanner();
        UpdateSpinner();
        UpdateInactivity();
    }

    protected override void OnLateStep()
    {
        menuModeController.LateUpdateController();
        if (CurrentMode != frameStartMenuMode)
            GameFlowController.ResetInactivityTimeOut();
    }

    protected override void OnAppPause(bool paused)
    {
        if (paused)
            RawLogicMode(CurrentMode)?.SaveForGood();
    }

    protected override void OnDestroyed()
    {
        menuModeController.Release();
        connectivityHold.GiveBack();
        Unasked.Clear();
        groupLoads.Clear(); // buttons of kept screens may know this controller until they are shown again
        base.OnDestroyed();
    }

    void UpdateConnectivityBanner()
    {
        if (CurrentMode is MenuModes.Boot or MenuModes.Exit or MenuModes.NoMode)
            return;

        var connected = ServerErrorHandler.UpdateConnectivity();
        if (!connected && !connectivityErrorActive)
        {
            connectivityErrorActive = true;
            connectivityFaderSlot = uiHelper.ShowFader(Layers.User_QORUI, ConnectivityFaderZIndex, useDarkFader: false);
            connectivityHold.Take();
        }
        else if (connected && connectivityErrorActive && !ServerErrorHandler.ConnectivityErrorOpen)
        {
            uiHelper.HideFader(connectivityFaderSlot);
            connectivityHold.GiveBack();
            (connectivityErrorActive, connectivityFaderSlot) = (false, -1);
        }
    }

    void UpdateSpinner()
    {
        if (spinnerTimer < 0 || (spinnerTimer -= Clock.Delta) > 0)
            return;

        spinnerTimer = -1;
        ActivityIndicatorView.StartActivityIndicator(0.5f, 0.5f);
        UIHelper.SetWaitDialogBoxVisibility(true);
    }

    void UpdateInactivity()
    {
        var result = GameFlowController.TestInactivityTimeOut(MetaConstsManager.MetaConsts.InactivityTimeOutSeconds);
        if (result == GameFlowController.InactivityTimeOutResult.NoRestart
            || CurrentMode == MenuModes.Boot
            || ServerDataManager.Instance.GetErrorType() != ServerErrorType.None)
            return;

        GameFlowController.ResetInactivityTimeOut();
        ServerDataManager.Instance.SetServerError(ServerErrorType.TimeOut, "");
        if (result == GameFlowController.InactivityTimeOutResult.NotifyRestart)
            ServerErrorHandler.ShowCustomPrompt("DLG_TITLE_Inactivity", "DLG_BODY_Inactivity", "DLG_BTN_Inactivity");
        else
            ServerErrorHandler.SilentRestart();
    }
}
