namespace Dravon;

/// <summary>The sea map: the islands that the player can raid, and the clouds that hide the rest.</summary>
public sealed partial class MenuMode_Archipelago : MenuMode
{
    const string ModeScene = "MenuScene_Archipelago";

    /// <summary>Plots without a number of their own are counted from here.</summary>
    const int FirstFreeKey = 1000;

    readonly Dictionary<int, UIPlotBase> plotUIs = [];
    readonly SignRoom signRoom = new();

    /// <summary>The nearest to the player come first. They have the first choice of room for their signs.</summary>
    UIPlotBase[] nearestPlots = [];

    bool isInitialised;

    /// <summary>What the map shows when it next opens.</summary>
    static Destination? destination;

    /// <summary>Shows the player what they have come for.</summary>
    static Routine? guidance;

    /// <summary>Outlives the screen, which makes room for each raid.</summary>
    static IslandView? viewLeft;

    /// <summary>Sets the map up before the screen is uncovered.</summary>
    Routine? setUp;

    /// <summary>Shows what has changed since, while the player looks at the map.</summary>
    Routine? update;

    CardsWatch shownCards;

    SceneObject uiScene = null!, cloudCircle = null!;
    UIRoot uiRoot = null!;
    UIElement signs = null!;

    static MenuMode_Archipelago() => GameLoop.OnReset(() => (destination, guidance) = (null, null));

    /// <summary>The popup of an island is to come or is open, and a guide who spoke up now would speak under it.</summary>
    public static bool ShowsIsland =>
        destination != null || guidance is { Running: true } || ModalMissionPopupDialog.IsAsking;

    static ArchipelagoManager Map => ArchipelagoManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    bool IsSetUp => setUp is { Running: false };

    IEnumerable<UIPlotBase> Plots => plotUIs.Values.Where(plot => plot != null);

    /// <summary>Another player may come, whose map opens at home.</summary>
    public static void OnBeginBootFlow() => viewLeft = null;

    /// <summary>Leads there from any screen.</summary>
    public static void Open(Destination to)
    {
        destination = to;
        if (MenuController.GetMode() != MenuModes.Archipelago)
        {
            MenuController.ResetModeStack(); // else the way back from the next island could lead to an old battle log
            MenuController.TransitionToMode(MenuModes.Archipelago);
        }
        else if (MenuController.Instance.RawLogicMode<MenuMode_Archipelago>() is { IsSetUp: true } screen)
        {
            screen.ShowDestination();
        }
    }

    /// <summary>For who leaves the map and will be back.</summary>
    public static void ReturnTo(Destination? to) => destination = to;

    /// <summary>Brings the plot that the hand points at to the middle, if it is out of sight.</summary>
    /// <param name="keepsView">The player has asked about an island, and only the Carrier's lesson may lead away from it.</param>
    public static void ShowLesson(bool keepsView = false)
    {
        UITutorialArrowHelpers.CheckForCarrierLesson();
        if (ShowsIsland || Lesson.Current is not { } lesson
            || MenuController.Instance.RawLogicMode<MenuMode_Archipelago>() is not { } screen
            || screen.PlotOf(lesson).Alive is not { } plot
            || (keepsView && plot is UIPlotPVE) || screen.IsWellSeen(plot.Transform.Position))
            return;

        screen.FocusOnPlot(plot, openDialog: false);
        if (!screen.TransitionInActive) // or the map is only opening, and nothing else has been under the pointer
            Press.Renew(null, unasked: true);
    }

    public override HandSpot? SpotFor(Lesson lesson)
    {
        // The carrier's sign stands over the ship, where a hand from above would cover the price.
        var sign = PlotOf(lesson).Alive?.GetUIRoot().Alive?.Host;
        return sign.Alive?.Below<UIElement>("Holder: Icon").Alive is { } icon ? new(icon, UITutorialArrow.Position.Above)
            : sign.Alive?.Below<UIButton>("Button:Buy").Alive is { } price ? new(price, UITutorialArrow.Position.Below)
            : null;
    }

    public override Steps Awake_Async(MenuController menu)
    {
        if (isInitialised)
            yield break;

        yield return Wait.For(Map.LoadPlotPrefabs());
        yield return Wait.For(Map.LoadBuildingPrefabs());
    }

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        uiScene = MenuController.GetSceneRootNode(ModeScene)!;
        uiRoot = uiScene.Need<UIRoot>("UI");
        signs = uiScene.Need<UIElement>("Grid: Signs");
        cloudCircle = uiScene.Need("CloudCircle");
        var first = new IslandView(uiScene.Need("LookAt").Transform.Position, OpeningDistance, Pitch, Yaw: 180);
        view ??= new(() => first, IsOpenAt, KeepOverSea)
        {
            Own = viewLeft ?? first,
            Nearest = Nearest,
        };
        uiScene.Need("Scenery").SetLayer((int)Layers.User_UI3D, below: true);
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        setUp = null;
        base.Begin(menu, previousMode);
        PVPManager.Instance.ClosePVPSession();
        MissionManager.Instance.ClearMissionInstance();
        MissionManager.Instance.ReleasePvPEntryMode(); // a search from home may have been refused
        MenuController.UseSceneCamera(ModeScene);
        TakeCamera();
        ShowInterface(menu);
        setUp = menu.Run(SetUpMap(menu));
    }

    public override void Update(MenuController menu)
    {
        if (!IsSetUp)
            return;

        if (update is not { Running: true }
            && (Map.MissionsNeedUpdate() || Map.ArchipelagoChanged() || shownCards.HaveChanged))
            update = menu.Run(UpdateMap());

        UpdateTouches();
        PlaceSigns();
    }

    public override void End(MenuController menu, int nextMode)
    {
        setUp?.Stop();
        update?.Stop();
        guidance?.Stop();
        ModalMissionPopupDialog.FetchDialog().Alive?.CloseDialogImmediately();
        Lesson.EndThoseOfScreen();
        ModalTopStripDialog.HideBackButton();
        MenuController.EnableMapCamera(false);
        view.Leave();
        viewLeft = view.Own;
        OnMoveMap();
        foreach (var plot in Plots)
            plot.KillPlayingEffects();

        plotUIs.Clear();
        nearestPlots = [];
        menu.PopBackButtonDelegate(OnAndroidBackButton);
        ResourceManager.Instance.EnableStats(ResourceManager.PlayerStatTypes.None, 0);
    }

    public override void Shutdown(MenuController menu)
    {
        plotUIs.Clear();
        isInitialised = false;
        Map.DestroyGrid();
        Map.UnloadPlotPrefabs();
        Map.UnloadBuildingPrefabs();
    }

    public override void ProcessExit_Async(Action done) => MenuController.Instance.StartCoroutine(Exit_Async(done));

    /// <summary>Finds the plots anew, after cells have changed.</summary>
    public void EnumeratePlots()
    {
        plotUIs.Clear();
        var freeKey = FirstFreeKey;
        foreach (var plot in uiScene.AllBelow<UIPlotBase>())
            plotUIs.TryAdd(plot.PlotIndex == UIPlotBase.NoIndex ? freeKey++ : plot.PlotIndex, plot);

        nearestPlots =
        [
            .. plotUIs.Values.OrderByDescending(plot => plot.Transform.Position.Z)
                .ThenByDescending(plot => plot.Transform.Position.X),
        ];
        signRoom.IsMoving = true;
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    protected override bool CanBeginTransitionIn() => IsSetUp;

    protected override void OnBeginTransitionOut()
    {
        base.OnBeginTransitionOut();
        ModalLeftStripDialog.HideChatButton();
    }

    static void OnAndroidBackButton() => MenuController.TransitionToMode(MenuModes.MainMenu);

    static Steps Exit_Async(Action done)
    {
        yield return Wait.While(() => Map.RequestUncoverCount > 0);
        done();
    }

    static void ShowInterface(MenuController menu)
    {
        ModalTopStripDialog.Enable();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.Enable();
        ModalLeftStripDialog.Enable();
        ModalLeftStripDialog.ShowChatButton();
        MenuController.ForceUIRootUpdate(ModeScene);
        MenuController.PlayUIMusic();

        RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(RenderSettingsComponent.Mode.Day, true);
        GameFlowController.ShowDefaultCamera(false);
        MenuController.EnableSkyboxCamera(true);
        MenuController.EnableMapCamera(true);
        menu.PushBackButtonDelegate(OnAndroidBackButton);

        var stats = ResourceManager.PlayerStatTypes.Archipelago;
        if (Carrier.IsUnlocked)
            stats |= ResourceManager.PlayerStatTypes.PVP;
        ResourceManager.Instance.EnableStats(stats, 0);
    }

    Steps SetUpMap(MenuController menu)
    {
        yield return Packaged.RoomToShow;
        var grid = uiScene.Need<ArchGrid>("Grid");
        if (!isInitialised)
            yield return Wait.For(Map.CreateGrid(grid));

        isInitialised = true;
        yield return Wait.For(ShowCards());
        foreach (var plot in Plots.ToList())
        {
            yield return Packaged.RoomToShow;
            plot.Alive?.Bind(grid);
        }

        yield return Wait.For(SetupAllMissions());
        yield return Packaged.RoomToShow;
        Map.BuildPreviousMissionStages();

        // The last visit may have led to an island under the clouds, and who comes back would see nothing else.
        LookAt(view.Own.Within(MostStray, NearestKnown(view.Own.Focus)).Focus);
        ShowDestination();
        menu.RawLogicMode<MenuMode_MainMenu>()?.CheckForOverlays(() => ShowLesson());
        MenuMode_Helpers.AskServer(Map.ValidateRBases);
    }

    /// <summary>A search plane may have grown, a crate have fallen, or another day have begun.</summary>
    Steps UpdateMap()
    {
        yield return Wait.For(ShowCards());
        foreach (var plot in Plots)
            plot.PlotChanged();

        yield return Wait.For(SetupAllMissions());
    }

    /// <summary>The cells that are open or in reach, and what is afloat on them.</summary>
    Steps ShowCards()
    {
        shownCards.Note();
        yield return Packaged.RoomToShow;
        Map.UpdateGrid();
        yield return Packaged.RoomToShow;
        Map.AttachChests();

        var reach = ArchipelagoManager.SearchPlaneLevel * 0.042f + 0.12f;
        cloudCircle.Transform.LocalScale = new(reach, 0.08f, reach);
        known = [.. uiScene.Need<ArchGrid>("Grid").Cells
            .Where(cell => cell.Flags != ArchGridCell.FlagsType.NotAvailable).Select(cell => cell.Transform.Position)];
        view.Farthest = MathF.Min(OpenSeaWidth() + CloudsAround, Farthest);
        EnumeratePlots();
    }

    /// <summary>A cycling mission takes only a plot that is still free.</summary>
    Steps SetupAllMissions()
    {
        Map.CollectPVEMissions();
        HashSet<int> populated = [];
        foreach (var mission in Map.CurrentVisibleMissions.Concat(Map.CurrentCyclingMissions))
        {
            yield return Packaged.RoomToShow;
            var key = mission.GetStage(ProfileManager.Instance.GetMissionStatOrBlank(mission.Hash).Stage)!.IslandIndex;
            if (plotUIs.GetValueOrDefault(key).Alive is UIPlotPVE plot
                && (populated.Add(key) || !mission.HasResetPeriod))
                plot.SetMissionUID(mission.Hash, Map.PreviousMissionStage(mission));
        }

        foreach (var (key, plot) in plotUIs)
        {
            if (!populated.Contains(key))
                plot.Alive?.ClearMissionUID();
        }
    }

    UIPlotBase? PlotOf(Lesson lesson) =>
        lesson.Screen == Mode && UITutorialArrowHelpers.GetFocusOn_Archipelago() is { } mission
            ? PlotsOf(mission).FirstOrDefault()
            : null;

    IEnumerable<UIPlotBase> PlotsOf(string missionUID) =>
        Plots.Where(
            plot => missionUID == Tunables.MissionUID_pvpEnemy ? plot is UIPlotPVP : plot.MissionUID == missionUID);

    /// <summary>
    /// Where the mission is, will be or has been: the last two tell a visitor why nothing is to be won. Or where that
    /// resource base lies.
    /// </summary>
    UIPlotBase? IslandOf(string id)
    {
        if (PlotsOf(id).FirstOrDefault().Alive is { } plot)
            return plot;

        var index = RBaseOf(id)?.ArchipelagoIsland
            ?? MissionManager.Instance.FindMission(id)?.Stages.FirstOrDefault()?.IslandIndex;
        return index == null ? null : plotUIs.GetValueOrDefault(index.Value);
    }

    static RBaseCardDefinition? RBaseOf(string id) =>
        CardDefinitionManager.Instance.CardDefinition<RBaseCardDefinition>(id);

    /// <summary>
    /// The first of the campaign that is not won yet comes to the middle, unless it is in the picture anyway. Who has won
    /// all that are open finds the Carrier there.
    /// </summary>
    void BringNextIsland()
    {
        var next = Map.CurrentVisibleMissions
            .Where(mission => !mission.IsModeLadder && !IsWon(mission))
            .SelectMany(mission => PlotsOf(mission.Hash))
            .Where(plot => plot is UIPlotPVE { ActiveAndEnabled: true })
            .Concat(PlotsOf(Tunables.MissionUID_pvpEnemy))
            .FirstOrDefault();
        if (next != null && !IsWellSeen(next.Transform.Position))
            FocusOnPlot(next, openDialog: false);

        // A won island stays on the map, to be raided again for its loot.
        static bool IsWon(MetaMissionData mission) =>
            ProfileManager.Instance.GetMissionStatOrBlank(mission.Hash) is var stat
            && mission.GetStage(stat.Stage)!.RePlayable(stat);
    }

    /// <summary>
    /// Of the open islands that the player may attack, the first that yields most, its prize included. Those that are
    /// made for a stronger squad come only if there is no other, the weakest first, for a lost raid yields nothing.
    /// </summary>
    UIPlotBase? BestPlotFor(string commodity)
    {
        var squadLevel = BarrackCardDefinition.Squad(ProfileManager.Instance.Rules)
            .Select(member => SquadCardDefinition.GetLevel(member)).DefaultIfEmpty().Average();
        return Plots.Where(plot => plot is UIPlotPVE { ActiveAndEnabled: true })
            .Select(plot => (Plot: plot, Yield: Yield(plot.MissionUID)))
            .Where(offer => offer.Yield != null)
            .OrderByDescending(offer => offer.Yield)
            .FirstOrDefault().Plot;

        (double Balance, int Amount)? Yield(string missionUID)
        {
            var stat = ProfileManager.Instance.GetMissionStatOrBlank(missionUID);
            if (Tunables.MissionUID_VIP.Contains(missionUID)
                || MissionManager.Instance.FindMission(missionUID) is not { } mission
                || mission.GetStage(stat.Stage) is not { } stage || !mission.MayAttack(stage, stat))
                return null;

            var island = new IslandCards(mission, stat.Stage, assetLOD: 1);
            var loot = Commodities.Medals.Contains(commodity) ? island.MostMedals(commodity) : Sum(island.MaxPathRewards());
            var amount = loot + Sum(CommodityAmount.Parse(stage.Rewards(stat)));
            return amount > 0 ? (Math.Min(squadLevel - stage.SquadLevel, 0), amount) : null;
        }

        int Sum(List<CommodityAmount> rewards) =>
            rewards.Where(reward => reward.Commodity == commodity).Sum(reward => reward.Amount);
    }

    void ShowDestination()
    {
        guidance?.Stop();
        guidance = destination == null ? null : MenuController.Instance.StartCoroutine(Show(destination));
        destination = null;
    }

    /// <summary>An island is in the picture before the map is uncovered. What moves or opens waits for the greetings.</summary>
    Steps Show(Destination to)
    {
        var untilFree = Wait.While(() => !IsSetUp || !IsFree);
        switch (to)
        {
            case Destination.Island(var id):
                var plot = IslandOf(id);
                FocusOnPlot(plot, openDialog: false);
                yield return untilFree;

                // A ladder that is won to its end gives way to a resource base, which its winner has not asked for.
                FocusOnPlot(plot, openDialog: plot is not UIPlotRBase || RBaseOf(id) != null);
                break;
            case Destination.Goods(var commodity):
                var best = BestPlotFor(commodity);
                FocusOnPlot(best, openDialog: false);
                yield return untilFree;
                if (best != null)
                    FocusOnPlot(best, openDialog: true);
                else
                    ModalToolTipDialog.ShowTip(
                        new Vector2(0.5f), TextManager.Msg("TOOLTIP_NoIslandHasAny"),
                        ModalToolTipDialog.HorizontalLayout.DockCentre);
                break;
            case Destination.NextIsland:
                BringNextIsland();
                break;
            case Destination.NextCloud:
                yield return untilFree;
                BringNear(NextCloud());
                break;
            case Destination.Rivals:
                yield return untilFree;
                BringNear(PlotsOf(Tunables.MissionUID_pvpEnemy).FirstOrDefault());
                break;
        }
    }

    UIPlotBase? NextCloud() => Plots.OfType<UIPlotHome>().FirstOrDefault().Alive is { } home
        ? Plots.OfType<UIPlotAvailable>()
            .MinBy(cloud => Vector3.DistanceSquared(cloud.Transform.Position, home.Transform.Position))
        : null;

    /// <summary>So near that its price finds room: among the islands' signs it would be hard to find.</summary>
    void BringNear(UIPlotBase? plot)
    {
        if (plot != null)
            view.FlyTo(view.Own with
            {
                Focus = plot.Transform.Position with { Y = view.Own.Focus.Y },
                Distance = MathF.Min(view.Own.Distance, OpeningDistance),
            });
    }

    void FocusOnPlot(UIPlotBase? plot, bool openDialog)
    {
        if (plot != null)
            LookAt(plot.Transform.Position);

        if (!openDialog)
            return;

        var underClouds = TextManager.Msg("TOOLTIP_UnderClouds");
        if (plot == null)
            ModalToolTipDialog.ShowTip(new Vector2(0.5f), underClouds);
        else if (plot.ActiveAndEnabled)
            plot.OnRelease(null);
        else // right above its cloud, whose price stays in view
            ModalToolTipDialog.ShowTip(
                mapCamera, plot.Transform.Position, underClouds, ModalToolTipDialog.VerticalLayout.Above);
    }
}
