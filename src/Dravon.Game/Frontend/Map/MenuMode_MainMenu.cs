namespace Dravon;

/// <summary>The home island: the first screen of the game.</summary>
public sealed partial class MenuMode_MainMenu : MenuMode_EditorBase
{
    const float HomeLodBias = 4;

    /// <summary>Fewer than elsewhere: the start of the game waits for them.</summary>
    const int HomeSettleFrames = 4;

    /// <summary>What the menus draw, beyond an island.</summary>
    static readonly string[] LaterShaders = ["shaders/MenuShaders", "shaders/RaidShaders"];

    readonly ServerResponseDel routesFlushed;
    bool routeCommitInFlight;
    bool canBeginTransitionIn;
    Routine? preparing;
    UIElement? sideButtons;

    static MenuMode_MainMenu() =>
        GameLoop.OnReset(() => FocusOnBuildingType = FocusOnBuildingBaseID = FocusOnUpgradeBaseID = "");

    public MenuMode_MainMenu() => routesFlushed = OnRoutesFlushed;

    /// <summary>With <see cref="FocusOnBuildingBaseID"/>: opens the build menu there, once.</summary>
    public static string FocusOnBuildingType { get; set; } = "";

    public static string FocusOnBuildingBaseID { get; set; } = "";

    /// <summary>Offers the upgrade of a building whose id begins so, once.</summary>
    public static string FocusOnUpgradeBaseID { get; set; } = "";

    static MapEditorManager Editor => MapEditorManager.Instance;

    public override Steps Awake_Async(MenuController menu)
    {
        BindScene();
        sideButtons = MenuRoot.Alive?.Need<UIElement>("Grid:SideButtons");
        QuadrantRoot.Alive?.Active = false;
        if (RBaseManager.Instance.EnteredRBase)
            yield break;

        ThemeManager.Instance.BindThemePVP();
        var islandCards = Editor.EditorIslandCards(refresh: true);
        Editor.SetMapEditorEnabled(true);
        yield return BuildIsland(islandCards, whileShown: false);
        Editor.SetMapEditorEnabled(false);
        LevelBuilder.Instance.CheckForceRouteShuffle(islandCards);
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        canBeginTransitionIn = guidesHadTheirTurn = false;
        OfferManager.Instance.OnReturnToMainMenu();
        var islandCards = FreshIslandCards();
        QuadrantRoot.Alive?.Active = true;
        Editor.SetMapEditorEnabled(true);
        DravonGameController.Instance.SetMode(DravonGameController.GameMode.Editor);
        base.Begin(menu, previousMode);

        ShowInterface();
        MenuController.PlayUIMusic();
        BuffManager.Instance.RefreshFrontendBuffs();
        if (DeviceSettings.PerfIsAtLeast(Hardware.iDevice.iPadAir1))
            Quality.LodBias = HomeLodBias;
        MenuController.ForceUIRootUpdate(ModeScene);

        if (IslandManager.Instance.ValidUIIsland(QuadrantRoot))
        {
            LevelBuilder.Instance.ValidateBuildingsAndPlacements(islandCards);
            ShowBaseEditor(true, mainMenu: true);
            OnIslandShown();
        }
        else
        {
            BeginCreateIsland();
        }

        QORNotificationManager.Instance.Alive?.TrySyncNotificationSettings();
        if (QORVessaSocialHelper.Instance.Alive is { AppShouldAutoSignIn: true } services
            && services.IsFirstTimeSignIn())
            QORVessaSocialUserMonitor.TryStartSocialLogin();

        QuestManager.Instance.TryCheckMissingQuestAchievements();
        ModalTopStripDialog.BlockLevelUps(false);
    }

    public override void Update(MenuController menu)
    {
        ClearViewWhilePlacing();
        if (!InProcessingOverlay)
        {
            FocusOnNewBuilding();
            FocusOnUpgrade();
            TellOfNewRaids();
        }

        if (!routeCommitInFlight)
            FlushRoutes(force: false);
    }

    public override void End(MenuController menu, int nextMode)
    {
        ShowBaseEditor(false, mainMenu: true);
        Editor.InvalidateIslandCards();
        Quality.LodBias = 1;
        MenuController.EnableSkyboxCamera(true);
        Lesson.EndThoseOfScreen();
    }

    public override void Shutdown(MenuController menu) => ReleaseBaseEditor();

    public override void ProcessExit_Async(Action done) =>
        MenuController.Instance.StartCoroutine(FlushRoutesThen(done));

    /// <summary>Builds the island anew, behind the wait dialog.</summary>
    public void BeginCreateIsland() => MenuController.Instance.StartCoroutine(CreateIslandAndShow_Async());

    protected override bool CanBeginTransitionIn() => canBeginTransitionIn;

    protected override void OnBeginTransitionOut()
    {
        base.OnBeginTransitionOut();
        UIContextPanel.Hide(showBottomStrip: true);
        ModalLeftStripDialog.HideChatButton();
        MenuController.EnableSkyboxCamera(true);
    }

    static IslandCards? FreshIslandCards()
    {
        Editor.InvalidateIslandCards();
        return Editor.EditorIslandCards(refresh: true);
    }

    /// <summary>While the player only looks, what he may open next is read and compiled, a piece at a time.</summary>
    static Steps PrepareMenus()
    {
        if (!GameLoop.EvensSteps)
            yield break;

        foreach (var list in LaterShaders)
        {
            if (Packaged.Load<ShaderList>(list) is var shaders && shaders != null)
                yield return Wait.For(Shader.WarmSlowly(shaders, Packaged.Rest));
        }

        foreach (var path in Packaged.List(UITemplates.Folder, ".prefab").Append(GameAssetManager.AnimResourcesPath))
        {
            yield return Wait.For(Packaged.ReadAhead(path, Packaged.Rest));
            Packaged.Load<SceneObject>(path);
        }
    }

    /// <summary>Nothing may lie over the buttons that confirm a building.</summary>
    void ClearViewWhilePlacing()
    {
        var isFree = !UIGame.IsPlacingBuilding;
        sideButtons.Alive?.SetDrawn(isFree);
        ResourceManager.Instance.Badges.Alive?.Host.Active = isFree; // their models would stay
    }

    static void FocusOnNewBuilding()
    {
        if (FocusOnBuildingType.Length == 0 || FocusOnBuildingBaseID.Length == 0)
            return;

        var (type, baseID) = (FocusOnBuildingType, FocusOnBuildingBaseID);
        FocusOnBuildingType = FocusOnBuildingBaseID = "";
        UIBuildDialog.ShowAndFocus(type, baseID);
    }

    static void FocusOnUpgrade()
    {
        if (FocusOnUpgradeBaseID.Length == 0)
            return;

        // Quests count the highest level. Another that is being raised does not bring it nearer.
        var wanted = Owned(FocusOnUpgradeBaseID)
            .OrderByDescending(card => BuildingCardDefinition.Definition(card)?.Level)
            .ThenBy(card => card.UnderConstruction(out var left) ? left : TimeSpan.MaxValue)
            .FirstOrDefault();
        FocusOnUpgradeBaseID = "";
        if (wanted == null || LevelBuilder.Instance.GetGridCell(wanted.Location).Alive is not { } cell)
            return;

        UIGame.Instance.HideSelection(); // what was just built stays selected, and would keep the dialog away
        if (UIContextPanel.OffersUpgrade(wanted))
            UIContextPanel.ShowUpgrade(cell);
        else
            UIGame.Instance.ShowSelection(cell); // tells what it is busy with
    }

    static MetaCard[] Owned(string baseID) =>
        Array.FindAll(ProfileManager.Instance.BuildingCards,
            card => card.FID.StartsWith(baseID, StringComparison.Ordinal));

    void ShowInterface()
    {
        InitMenuScene();
        ModalTopStripDialog.Enable();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.Enable();
        ModalLeftStripDialog.Enable();
        ModalLeftStripDialog.ShowChatButton();

        GameFlowController.ShowDefaultCamera(false);
        MenuController.EnableSkyboxCamera(false);
        ShowMainMenu(true);
        ShowRBaseEditor(false);
        ShowLayoutEditor(false);
    }

    Wait? BuildIsland(IslandCards? islandCards, bool whileShown) => islandCards == null
        ? null
        : Wait.For(IslandManager.Instance.BuildUIIsland(
            QuadrantRoot, islandCards, LevelBuilder.PlayerClanIndex,
            delayedSpawn: whileShown, placementResourceLabels: true));

    Steps CreateIslandAndShow_Async()
    {
        UIHelper.ShowServerWaitDialog(0);
        canBeginTransitionIn = false;

        var own = FreshIslandCards();
        var bases = RBaseManager.Instance;
        yield return BuildIsland(bases.EnteredRBase ? bases.RBaseIslandCards : own, whileShown: true);

        yield return Packaged.Room;
        QuadrantRoot.Alive?.Active = true;
        yield return Packaged.Room;
        ShowBaseEditor(true, mainMenu: true);
        yield return Core.WaitForEndOfFrames(HomeSettleFrames);

        UIHelper.DismissServerWaitDialog();
        OnIslandShown();
    }

    void OnIslandShown()
    {
        CheckForOverlays(null);
        canBeginTransitionIn = true;
        if (preparing is not { Running: true })
            preparing = MenuController.Instance.Run(PrepareMenus());
    }

    void FlushRoutes(bool force)
    {
        // Set first: the answer may come inside the call.
        routeCommitInFlight = true;
        if (!RouteCommitManager.Instance.UpdateFlushRequests(force, routesFlushed))
            routeCommitInFlight = false;
    }

    void OnRoutesFlushed(bool error)
    {
        routeCommitInFlight = false;
        if (error)
            ServerErrorHandler.ProcessServerError();
    }

    Steps FlushRoutesThen(Action done)
    {
        if (!routeCommitInFlight)
            FlushRoutes(force: true);

        yield return Wait.While(() => routeCommitInFlight);
        done();
    }
}
