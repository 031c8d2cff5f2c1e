namespace Dravon;

/// <summary>
/// An island from above before a raid, where pier and squad are chosen; or another player's base on show.
/// </summary>
public sealed partial class MenuMode_IslandInspector : MenuMode
{
    /// <remarks><see cref="ChoosePath"/> is the launch: the choices are made, and the server is being asked.</remarks>
    public enum SelectionMode { ViewBase, ChooseEntry, ChoosePath, Attack, ViewPlayerBase }

    const string ModeScene = "MenuScene_IslandInspector";
    const int CullingMask =
        1 << (int)Layers.Default | 1 << (int)Layers.Water
        | 1 << (int)Layers.User_Enemy | 1 << (int)Layers.User_GridCell;

    static readonly Colour ColourAttackButtonDisabled = Colour.FromBytes(20, 20, 20);

    // The screen's object is only made when its scene loads, which may be after these are known.
    static string missionUID = "";
    static ShownPlayer? shownPlayer;

    readonly XUIButtonSet buttons = new();
    readonly SquadInfoPanelEx squadInfoPanel = new();
    readonly SquadSelectPanel squadSelectPanel = new();
    SceneObject uiScene = null!, quadrantRoot = null!;
    TouchCameraControl touchCameraControl = null!;
    XUIButton buttonAttack = null!, buttonMap = null!;
    UIElement topStrip = null!, buttonPanelL = null!;
    MissionRequirementSet requirementSet = new(null);
    SelectionMode selectionMode;

    static MenuMode_IslandInspector() => GameLoop.OnReset(() => (missionUID, shownPlayer) = ("", null));

    /// <summary>The player whose base is on show; null for any other island.</summary>
    public static MetaID? PlayerBaseID => shownPlayer?.ID;

    public static IslandCards? PlayerBaseIslandCards => shownPlayer?.Island;

    public static MissionDecks? PlayerBaseMissionDecks => shownPlayer?.Decks;

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static LevelBuilder Builder => LevelBuilder.Instance;

    static bool IsPvP => PVPManager.Instance.PVPSessionOpen;

    public static bool IsShowingIslandForPlayer() => shownPlayer != null;

    /// <summary>A league or a number of trophies below 0 is read from the player's cards.</summary>
    public static void ShowIslandForPlayer(MetaID playerID, int playerVisibleLeague, int playerVisibleTrophies) =>
        MenuMode_Helpers.AskServer(done => Profile.RequestPeekProfile(playerID, done), () =>
        {
            if (Profile.ProfilePeek is not { } peek)
                return;

            var league = playerVisibleLeague < 0 ? CardValue(peek, MiscCards.League) : playerVisibleLeague;
            var trophies = playerVisibleTrophies < 0 ? CardValue(peek, Commodities.Trophy) : playerVisibleTrophies;
            var (island, decks) =
                (new IslandCards(peek, null, assetLOD: 1, clearConsumables: false), new MissionDecks());
            EnemyDeckManager.Instance.BuildEnemyDecks(decks, island, useLoMemAssets: false);
            shownPlayer = new(playerID, peek, league, trophies, island, decks);
            MenuController.TransitionToMode(MenuModes.IslandInspector, playerID, league, trophies);
        });

    /// <summary>Names the target of the next visit, which may have been meant for a player's base.</summary>
    public static void SetMissionUID(string uid) => (missionUID, shownPlayer) = (uid, null);

    public static IslandCards? GetIslandCards() =>
        PlayerBaseIslandCards
        ?? (IsPvP ? PVPManager.Instance.PVPSessionContext!.IslandCards
            : RBaseManager.Instance.AtRBase ? RBaseManager.Instance.RBaseIslandCards
            : MissionManager.ActiveMissionInstance?.IslandCards);

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        uiScene = MenuController.GetSceneRootNode(ModeScene)!;
        quadrantRoot = uiScene.Need("QuadrantRoot");
        touchCameraControl = uiScene.Need<TouchCameraControl>("Island");
        (topStrip, buttonPanelL) = (uiScene.Need<UIElement>("TopStrip"), uiScene.Need<UIElement>("ButtonPanelL"));

        buttons.Clear();
        buttonAttack = buttons.Bind(uiScene, "Button: Attack", OnClickAttack);
        buttonMap = buttons.Bind(uiScene, "Button: Map", _ => HandleClickMapButton(forceCloseGenericDialog: true));
        squadInfoPanel.Bind(uiScene.Need<UIElement>("Grid: Squad Info Panel"));
        squadSelectPanel.Bind(uiScene.Need<UIElement>("Grid: Squad Select Panel"));
        wipeTimelineController = uiScene.Need<TimelineController>("CloudWipe TimelineController");
        BindPanels();
        BindRewards();
        BindEnemyButtons();
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        buttons.InstallEventHandlers();
        squadInfoPanel.AddButtonHandlers();
        (releaseEnemy, missionIsOff) = (null, false);

        if (shownPlayer != null)
            ModalTopStripDialog.ShowBackButton(_ => MenuController.TransitionToPreviousMode());
        else
            ModalTopStripDialog.HideBackButton();

        ModalBottomStripDialog.Disable();
        MenuController.ForceUIRootUpdate(ModeScene);
        TakeCamera();

        FetchMissionRequirements();
        SetSelectionMode(shownPlayer != null ? SelectionMode.ViewPlayerBase : SelectionMode.ChooseEntry);
        highlightPier = TutorialDialog.GetForcedPier();
        ShowPanelsAsLeft();
        menu.PushBackButtonDelegate(OnAndroidBackButton);
        if (GetIslandCards() is { } island)
            CreateIsland(island);

        if (shownPlayer == null && MissionManager.ActiveMissionInstance?.StageData?.IslandChat is [_, ..] chat)
            TutorialDialog.ShowCharacterConversation(chat, null);

        touchCameraControl.SelectionEvent += TouchSelectionEvent;
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        bottomStripTransition.Update();
        squadInfoPanel.Update();
        squadSelectPanel.Update();
        UpdateEnemyButtons();
        UpdateHexDisplay();
        FollowWindowShape();
    }

    public override void End(MenuController menu, int nextMode)
    {
        MapEditorManager.Instance.InvalidateIslandCards();
        touchCameraControl.SelectionEvent -= TouchSelectionEvent;
        buttons.RemoveEventHandlers();
        squadInfoPanel.RemoveButtonHandlers();
        squadInfoPanel.CleanUp();
        squadSelectPanel.CleanUp();
        ModalFullCardDialog.ForceDismissDialog();
        menu.PopBackButtonDelegate(OnAndroidBackButton);

        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.Enable();
        MenuController.EnableMapCamera(false);
        RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(RenderSettingsComponent.Mode.Day, true);
        ReleaseIsland();
        shownPlayer = null;
        if (missionIsOff)
            MissionManager.Instance.ClearMissionInstance(); // else the members' figures would be sought in its decks

        base.End(menu, nextMode);
    }

    public override void Shutdown(MenuController menu)
    {
        base.Shutdown(menu);
        if (ModeAwake)
            squadSelectPanel.Shutdown();
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    protected override void OnBeginTransitionOut()
    {
        base.OnBeginTransitionOut();
        ModalLeftStripDialog.HideChatButton();

        // From a shipmate's island on show the test of it leads to this screen again.
        if ((MenuModes)NextModeID is not (MenuModes.Exit or MenuModes.IslandInspector))
            CallOff();
    }

    static int CardValue(MetaProfilePeek peek, string prefix) =>
        peek.Cards?.FirstOrDefault(card => card.FID.HasPrefix(prefix))?.Value ?? 0;

    /// <summary>A player's base may bar a member; a mission says itself what it asks.</summary>
    void FetchMissionRequirements()
    {
        IReadOnlyList<MetaCard>? cards = missionUID == Tunables.MissionUID_pvpBaseTest ? Profile.GetCards()
            : missionUID == Tunables.MissionUID_pvpEnemy || missionUID == Tunables.MissionUID_remoteBaseTest
                ? Profile.ProfilePeek?.Cards ?? []
                : null;
        if (cards == null)
        {
            requirementSet = new(MissionManager.ActiveMissionInstance?.StageData?.SquadReq);
            return;
        }

        var barred = SquadSelectPanel.MemberOf(BuildingCardDefinition.GetBarredMember(cards));
        requirementSet = new(barred == null ? null : [$"barrackContains!={barred.CardDef.BaseID}"]);
    }

    void SetSelectionMode(SelectionMode mode)
    {
        selectionMode = mode;
        var choosing = mode == SelectionMode.ChooseEntry;
        buttonAttack.GetUIButton()!.SetDrawn(choosing);
        buttonMap.GetUIButton()!.SetDrawn(choosing);
        uiElementMapPin.SetDrawn(choosing || mode == SelectionMode.ViewPlayerBase);
        switch (mode)
        {
            case SelectionMode.ViewPlayerBase:
                ShowTargetControls(false);
                squadInfoPanel.Hide();
                playerInfoPanel.Show(shownPlayer!.ID, shownPlayer.Peek, shownPlayer.League);
                playerTrophyPanel.Show(shownPlayer.Trophies);
                break;
            case SelectionMode.ChooseEntry:
                ShowTargetControls(true);
                ShowChoices();
                break;
            case SelectionMode.ChoosePath:
                ShowEnemyButtons(false);
                ModalShopDialog.ForceDismissDialog();
                squadInfoPanel.BakeChanges(OrBackToChoice(Launch));
                break;
            case SelectionMode.ViewBase or SelectionMode.Attack:
                StartMission();
                break;
        }
    }

    void ShowTargetControls(bool shown)
    {
        topStrip.SetDrawn(shown);
        buttonPanelL.SetDrawn(shown);
        bottomStrip.SetDrawn(shown);
        ShowEnemyButtons(shown);
    }

    void ShowChoices()
    {
        squadInfoPanel.Show(
            requirementSet, MissionManager.Instance.BarracksIID,
            SquadBuilderHelper.ShowSquadBuilder() ? squadSelectPanel : null, OnBarrackChange);
        TintAttackButton();

        var (image, text) = GetReturnMode() switch
        {
            MenuModes.PvpBattleLog => ("Icon_Menu", "BATTLELOG_Title"),
            MenuModes.MainMenu => ("Hex_Home", "MAINMENU_Button_Base"),
            _ => ("Hex_Map", "MAINMENU_Button_Archipelago"),
        };
        buttonMap.SetImageAtlasSprite(image);
        buttonMap.SetManagedText(text);
        buttonPierInfo.GetUIButton()!.SetDrawn(CanShowPierInfo());

        playerTrophyPanel.Hide();
        if (PVPManager.Instance.PVPSessionContext?.ProfilePeek is { } enemy)
            playerInfoPanel.Show(null, enemy, -1);
        else if (RBaseManager.Instance.AttackingRBase && RBaseManager.Instance.AttackingRBaseCard is { } rBase)
            playerInfoPanel.Show(rBase, -1);
        else if (missionUID == Tunables.MissionUID_remoteBaseTest && Profile.ProfilePeek is { } friend)
            playerInfoPanel.Show(null, friend, -1);
        else
            playerInfoPanel.Hide();
    }

    void OnBarrackChange()
    {
        TintAttackButton();
        bottomStripInfoPanel.UpdateForBarrackChange(requirementSet, squadInfoPanel.GetRaidingSquad());
    }

    void TintAttackButton() => buttonAttack.GetUIButton()!.Host.Need<UIImage>("Image:Icon").VertexColour =
        squadInfoPanel.GetAreRequirementsMet() ? Colour.White : ColourAttackButtonDisabled;

    sealed record ShownPlayer(
        MetaID ID, MetaProfilePeek Peek, int League, int Trophies, IslandCards Island, MissionDecks Decks);
}
