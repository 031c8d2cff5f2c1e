namespace Dravon;

/// <summary>One squad member on a stage in the boathouse, with its figures and the ways to make it stronger.</summary>
/// <remarks>Whoever opens it sets <see cref="SquadCardList"/> and <see cref="CurrSquadIdx"/> first.</remarks>
public partial class MenuMode_SquadMember : MenuMode
{
    const string ModeScene = "MenuScene_SquadMember";

    readonly XUIHeaderStrip headerStrip = new();
    readonly List<Routine> stageLoads = [];
    XUIRankStrip rankStrip = null!;
    RarityBadge rarityBadge = null!;
    UIButton uiButtonRarityTooltip = null!;
    UIElement uiGridHint = null!, uiGridNeighbours = null!, uiGridSigns = null!;
    UITextBlock uiTextBlockHint = null!;

    /// <summary>The card whose details show.</summary>
    MetaID? showingIID;

    bool closeButtonPressed;

    static MenuMode_SquadMember() => GameLoop.OnReset(() => (SquadCardList, CurrSquadIdx) = ([], 0));

    /// <summary>The cards that the player can swipe through.</summary>
    public static List<MetaID> SquadCardList { get; set; } = [];

    public static int CurrSquadIdx { get; set; }

    protected static SceneObject UiScene => MenuController.GetSceneRootNode(ModeScene)!;

    protected XUISquadMemberInfoStrip ItemInfoStrip { get; } = new();

    protected CharacterStages Stages { get; private set; } = null!;

    protected StageCamera View { get; private set; } = null!;

    /// <summary>Covers the stage, and so gets every touch that no other control takes.</summary>
    protected UIButton UiButtonFireToggle { get; private set; } = null!;

    bool IsBusy => promotion.IsShowing || prestige.IsShowing || Stages.IsLoading;

    public static void RefreshInfoBar() =>
        MenuController.Instance.RawLogicMode<MenuMode_SquadMember>()?.RefillDetails();

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var scene = UiScene;
        headerStrip.Bind(scene.Need<UIElement>("Grid: Header Strip"));
        rarityBadge = new(scene.Need("Grid: Rarity Icon"));
        uiButtonRarityTooltip = scene.Need<UIButton>("Button: RarityTooltip");
        UiButtonFireToggle = scene.Need<UIButton>("Button:FireToggle");
        uiGridNeighbours = scene.Need<UIElement>("Grid: Neighbours");
        uiGridSigns = scene.Need<UIElement>("Grid: Signs");
        uiGridHint = scene.Need<UIElement>("Grid: Hint");
        uiTextBlockHint = scene.Need<UITextBlock>("TextBlock: Hint");
        Stages = new(scene);
        View = new(scene);
        generalBuffs = new(scene);
        BindEffects(scene);
    }

    public override Steps Awake_Async(MenuController menu)
    {
        yield return menu.StartCoroutine(LoadEnvironment());
        EnvironmentIsShowing = true;
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        (closeButtonPressed, showingIID) = (false, null);
        testFireCount = PlayerPrefsHelper.ReadInt(TestFireKey);
        Stages.Reset();
        touch.Reset();
        isWhitening = false;
        base.Begin(menu, previousMode);

        // Two screens share the scene, so whatever holds a handler is bound at each visit.
        rankStrip = new(UiScene.Need("Grid: Rank Strip"));
        ItemInfoStrip.OnBegin(previousMode);
        ItemInfoStrip.Bind(
            UiScene.Need("UI Item Info Strip"), OnClickLevelUp, OnClickFinishNow,
            onFinishedPromotion: () => due = Due.Celebration, onMaxLevel: null, showHP: true);
        ItemInfoStrip.GetPurchaseButtonLevelUp().SetDisabledClickHandler(OnClickDisabledLevelUp);
        generalBuffs.Bind(OnKeepBuff, OnChangeBuff);
        PopulateFirstTime(refreshCharacterModel: true);
        AddButtonHandlers();

        ModalTopStripDialog.ShowBackButton(OnClickClose);
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        IslandPhysicsManager.Instance.EnablePhysics();
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);

        ItemInfoStrip.Update();
        SetNormalCamera();
        View.Update();
        UpdateRotation();
        UpdateStreaming();
        Stages.UpdateStagePosition(touch.StageOffset, IsFiring);
        UpdateEffects();

        // The buff is drawn when the promotion begins, but can be exchanged only at its end.
        if (GetSquadCard(-1) is { BuffCount: > 0 } card && !card.UnderConstruction() && CanBeginTransitionIn())
            TutorialDialog.DoGeneralBuff();

        ShowWhatIsDue();
        if (!IsFiring && CanMoveCharacter())
            touch.UpdateSwipe();
    }

    public override void End(MenuController menu, int nextMode)
    {
        FireEnd();
        StopLoads();
        Stages.Clear();
        View.ResetShake();
        floor?.Show(false);
        EndEffects();
        Lesson.GeneralBuff.End();
        Lesson.EquipSquad.End(); // who opens cards instead of dragging one would be led back here again and again
        EndPromotionLesson();
        PlayerPrefsHelper.WriteInt(TestFireKey, testFireCount);
        ItemInfoStrip.CleanUp();
        RemoveButtonHandlers();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        IslandPhysicsManager.Instance.DisablePhysics();
        if (!closeButtonPressed)
            menu.RawLogicMode<MenuMode_Squad>()?.DropCardGrids();

        base.End(menu, nextMode);
    }

    public override void Shutdown(MenuController menu)
    {
        ReleaseEnvironment();
        base.Shutdown(menu);
    }

    /// <summary>A switch that <see cref="Change"/> refuses would still cut the history.</summary>
    public override bool IsChangeAllowed(MenuController menu, int nextMode) => !IsBusy;

    public override bool Change(MenuController menu, int nextMode)
    {
        if (!IsBusy || nextMode == (int)MenuModes.Exit)
            base.Change(menu, nextMode);

        return false;
    }

    protected static SquadCardDefinition? StepOf(MetaCard? card) => StepOf(card?.FID);

    protected static SquadCardDefinition? StepOf(string? friendlyID) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(friendlyID);

    protected override string[] DoEnumerateScenes() => [ModeScene];

    protected override void OnCardsChanged()
    {
        base.OnCardsChanged();
        ItemInfoStrip.CountMedals();
    }

    protected override bool CanBeginTransitionIn() => Stages.AllStand && EnvironmentIsShowing;

    protected virtual void SetNormalCamera()
    {
        if (!View.IsCloseUp && !IsFiring)
            View.CurrentCameraTarget = StageCamera.NormalCameraName;
    }

    protected virtual CharacterViewer? GetCharacterViewer(int num) => Stages.Current;

    /// <param name="squadIdx">Below 0 for the current one.</param>
    protected virtual MetaCard? GetSquadCard(int squadIdx) => CardAt(squadIdx < 0 ? CurrSquadIdx : squadIdx);

    protected virtual void AddButtonHandlers()
    {
        ItemInfoStrip.AddButtonHandlers();
        uiButtonRarityTooltip.OnReleaseEvent += OnReleaseRarityTooltip;
        UiButtonFireToggle.OnClickEvent += OnHoldCharacterPanel;
        UiButtonFireToggle.OnLeaveEvent += OnLeaveCharacterPanel;
        UiButtonFireToggle.OnReleaseEvent += OnClickCharacterPanel;
    }

    /// <summary>Runs a load that must not outlast the visit.</summary>
    protected void StartLoad(Steps load)
    {
        stageLoads.RemoveAll(static routine => !routine.Running);
        stageLoads.Add(MenuController.Instance.StartCoroutine(load));
    }

    /// <param name="text">Null hides the hint.</param>
    protected void ShowHint(string? text)
    {
        uiGridHint.SetDrawn(text != null);
        if (text != null)
            uiTextBlockHint.Text = text;
    }

    /// <param name="promoted">A promotion or a prestige has just been granted.</param>
    protected void PopulateSquadMemberDetailsFromCard(
        MetaCard card, bool promoted, bool pickSquad, int maxHP, float maxATK)
    {
        if (StepOf(card) is not { } step)
            return;

        NotifyIcon_Squad.RemoveNewCard(card);
        rarityBadge.Show(CardDefinitionManager.Instance.GetRarity(card.FID, CardRarity.Common));
        var pitch = $"DESC_{step.BaseID}";
        headerStrip.ShowNumber(TextManager.Msg($"CNUMBER_{step.BaseID}"));
        headerStrip.SetName(CardDefinitionManager.TitleOf(step.BaseID), useSystemFont: false);
        headerStrip.ShowType(
            TextManager.Msg(pickSquad && TextManager.GetHasMessage(pitch) ? pitch : $"CBODY_{step.BaseID}"));
        headerStrip.ShowPrestigeImage(card.PrestigeLevel);
        rankStrip.Populate(step.Rank, SquadCardDefinition.GetMaxRank(step), card);

        // Only a prestige ends in the first rank. Whoever starts again has not become weaker.
        var prestiged = promoted && step.Rank == 1 && !card.UnderConstruction();
        ItemInfoStrip.Populate(card, showDeltas: !pickSquad && !prestiged, maxHP, maxATK, pickSquad);
        ItemInfoStrip.ShowMaxLevel(false);
        ItemInfoStrip.ShowMedals(!pickSquad);

        if (prestiged)
            StartLoad(PlayPrestigeEffect(card, step));

        generalBuffs.Hide();
    }

    protected static float GripOf(MetaCard card) =>
        WeaponDatabase.GetWeaponByID(card.Weapon)?.GetWeaponAnimIndex() ?? 0;

    static MetaCard? CardAt(int index) =>
        index >= 0 && index < SquadCardList.Count ? ProfileManager.Instance.FindCard(SquadCardList[index]) : null;

    /// <returns>The index so many cards further on, in a list that begins again at its end.</returns>
    static int Neighbour(int steps)
    {
        var count = SquadCardList.Count;
        return steps == 0 || count == 0 ? CurrSquadIdx : ((CurrSquadIdx + steps) % count + count) % count;
    }

    static bool IsPlainLevelUp(SquadCardDefinition step, SquadCardDefinition next) =>
        next.Rank == step.Rank && next.Level > step.Level;

    static string BuffText(MetaCard card, int index) => TextManager.Msg($"BUFFDESC_{card.Buff(index)}");

    void RemoveButtonHandlers()
    {
        ItemInfoStrip.RemoveButtonHandlers();
        uiButtonRarityTooltip.ResetAllEvents();
        UiButtonFireToggle.ResetAllEvents();
    }

    void PopulateFirstTime(bool refreshCharacterModel)
    {
        PopulateSquadMemberDetails(promoted: false);
        if (refreshCharacterModel)
            StopLoads();

        StartLoad(Stages.Fill(refreshCharacterModel));
        MenuController.ForceUIRootUpdate(ModeScene);
        View.CutTo(StageCamera.NormalCameraName);
        floor?.Show(true);
        ShowTestFireHint();
    }

    /// <summary>During a swipe, of the card that is coming.</summary>
    void PopulateSquadMemberDetails(bool promoted)
    {
        var card = GetSquadCard(Stages.ShownSquadIdx);
        if (card == null || (card.IID == showingIID && !promoted))
            return;

        showingIID = card.IID;
        PopulateSquadMemberDetailsFromCard(card, promoted, pickSquad: false, maxHP: -1, maxATK: -1);
        due = DueOf(card);
    }

    void RefillDetails()
    {
        showingIID = null;
        PopulateSquadMemberDetails(promoted: false);
    }

    void StopLoads()
    {
        stageLoads.ForEach(static routine => routine.Stop());
        stageLoads.Clear();
    }

    void OnReleaseRarityTooltip(UIControl button)
    {
        if (StepOf(GetSquadCard(-1))?.Rarity is { Length: > 0 } rarity)
            ModalToolTipDialog.ShowTip(button, TextManager.Msg($"TOOLTIP_SquadRarity_{rarity}"));
    }

    void OnClickClose(UIControl button)
    {
        closeButtonPressed = !IsBusy;
        MenuController.TransitionToPreviousMode();
    }
}
