namespace Dravon;

/// <summary>The label over a building, obstacle, chest or barge: a timer, goods to collect, advice or its figures.</summary>
/// <remarks>It has elements only while its mode shows something, and thinks only on an island that is edited.</remarks>
public sealed partial class ResourceItem : Script
{
    public enum Mode { Inactive, Upgrading, Collect, CollectXP, Info, Message, RetentionReward }

    /// <remarks>Any higher, the quest's panel hides the temple's sign in a wide window.</remarks>
    const float DefaultCanvasOffset = 3, TempleCanvasOffset = 2;

    readonly LogicControllerBase logicController = new();

    UICanvasDrawer? canvasDrawer;
    UIElement? shownPart;
    Camera? camera;
    string? buildingSubType;
    bool temporaryCollect, onShutdown;
    float infoCanvasScaleLimit = 1;

    public MetaID? CardID { get; private set; }

    /// <summary>Where the label floats besides its height, seen from its object.</summary>
    public Vector3 Aside { get; set; }

    /// <summary>Its sign would lie under the screen's buttons, and is not drawn.</summary>
    public bool IsCovered => IslandLabel.IsCovered(canvasDrawer);

    public bool IsProducer => buildingSubType != null && !IsRewardTemple;

    /// <summary>What waits here and would be missed, because neither it nor its sign is to be seen; null if nothing does.</summary>
    public string? GoodsOutOfSight => IsCovered || !UIGame.Instance.Shows(PlaceOfGoods)
        ? Get<UISelectable>().Alive?.GoodsToFetch ?? OwnGoodsToFetch
        : null;

    public Vector3 PlaceOfGoods => Get<UISelectable>().Alive?.PlaceOfGoods ?? Transform.Position;

    static ProfileManager Profile => ProfileManager.Instance;

    bool IsRewardTemple => buildingSubType == BuildingCardDefinition.BuildingSubTypeRewardTemple;

    bool Researches => buildingSubType
        is BuildingCardDefinition.BuildingSubTypeBootcamp or BuildingCardDefinition.BuildingSubTypeWarfactory;

    /// <summary>A Town Hut's roof is the emblem of the island, and its sign stands above it.</summary>
    float CanvasOffset => IsRewardTemple ? TempleCanvasOffset : MathF.Max(DefaultCanvasOffset, GetBuildingHeight());

    protected override void OnCreated()
    {
        if (UIGame.Instance == null)
            return;

        Register(Mode.Inactive, begin: null, InactiveUpdate);
        Register(Mode.Upgrading, UpgradingBegin, UpgradingUpdate, UpgradingEnd);
        Register(Mode.Collect, CollectBegin, CollectUpdate, DestroyCanvasDrawer);
        Register(Mode.CollectXP, CollectXPBegin, CollectXPUpdate, DestroyCanvasDrawer);
        Register(Mode.Info, InfoBegin, InfoUpdate, DestroyCanvasDrawer);
        Register(Mode.Message, MessageBegin, MessageUpdate, DestroyCanvasDrawer);
        Register(Mode.RetentionReward, RetentionRewardBegin, RetentionRewardUpdate, DestroyCanvasDrawer);
        SetMode(Mode.Inactive);
    }

    protected override void OnEnabled()
    {
        ResourceManager.Instance.Register(this);
        if (GetMode() is Mode.Upgrading or Mode.Collect or Mode.RetentionReward)
            logicController.ResetLogicMode();
        ForgetMessage();
    }

    protected override void OnStep()
    {
        if (!LevelBuilder.Instance.IsEditorLevel())
            return;

        if (GetMode() == Mode.Inactive && UpdateBuildMessage())
            SetMode(Mode.Message);
        FlyAmount();
        logicController.UpdateController();
    }

    protected override void OnLateStep()
    {
        var isAskedFor = GetMode() == Mode.Info;
        IslandLabel.KeepSize(canvasDrawer, camera, infoCanvasScaleLimit, leastScale: isAskedFor ? LeastInfoScale : 0);
        if (isAskedFor)
            IslandLabel.KeepInWindow(canvasDrawer, camera, shownPart);
        else if (camera == null)
            IslandLabel.FadeWhereCut(canvasDrawer, shownPart);
    }

    protected override void OnDisabled()
    {
        if (GameLoop.Quitting)
            return;

        collectInFlight = false;
        onShutdown = true;
        SetMode(Mode.Inactive);
        onShutdown = false;
        if (ResourceManager.ValidInstance)
            ResourceManager.Instance.DeRegister(this);
    }

    public void LinkToCard(MetaCard card)
    {
        (CardID, camera) = (card.IID, null);
        buildingSubType = BuildingCardDefinition.Definition(card)?.BuildingSubType;
        ForgetMessage();
    }

    /// <summary>For an island that another camera than the base view's looks at.</summary>
    public void LinkToCamera(Camera? viewer) => camera = viewer;

    /// <param name="limit">0 or less for none.</param>
    public void SetInfoCanvasScaleLimit(float limit) => infoCanvasScaleLimit = limit;

    /// <summary>A temporary label shows one earned amount, and never looks at its card.</summary>
    public void SetTemporaryCollect(bool temporary) => temporaryCollect = temporary;

    /// <summary>As the island on show has it.</summary>
    public MetaCard? GetCard() => MissionManager.GetIslandCards()?.Card(CardID);

    public Mode GetMode() => (Mode)Math.Max(logicController.CurrentMode, 0);

    /// <summary>Away from the player's own islands a label can only show its figures.</summary>
    public void SetMode(Mode mode)
    {
        if (mode is Mode.Inactive or Mode.Info || MapEditorManager.Instance.MapEditorEnabled)
            logicController.SetLogicMode((int)mode);
    }

    void Register(Mode mode, Action? begin, LogicModeBase.UpdateDelegate update, Action? end = null) =>
        logicController.RegisterLogicMode((int)mode, _ => begin?.Invoke(), update, _ => end?.Invoke());

    void InactiveUpdate()
    {
        if (temporaryCollect || !ResourceManager.Instance.IsMyUpdate(this) || GetCard() is not { } card)
            return;

        researchCardID = null;
        if (card.UnderConstruction() || (Researches && card.GetContentUnderResearch(out researchCardID)))
            SetMode(Mode.Upgrading);
        else if (card.FID == PlacementCardDefinition.Cleared || ShowsFormerLevel(card))
            UpgradingFinish(card);
        else if (IsRewardTemple && TempleGiftIsReady())
            SetMode(Mode.RetentionReward);
        else if (WaitingGoods(card, mustBeInvokable: true) != null)
            SetMode(Mode.Collect);
    }

    /// <summary>Short work can begin and end between two looks at the card.</summary>
    bool ShowsFormerLevel(MetaCard card) => Get<BuildingController>().Alive?.ShowsFormerLevel(card) == true;

    /// <summary>Makes the label's elements, of which only the named part shows.</summary>
    /// <returns>That part; null where labels cannot be drawn.</returns>
    T? AttachCanvasDrawer<T>(string part, float? height = null) where T : UIElement
    {
        canvasDrawer = IslandLabel.Attach(Host, UIGame.Instance.Alive?.TemplateResourceItem, height ?? CanvasOffset);
        canvasDrawer.Alive?.Offset += Aside;
        if (canvasDrawer.Alive?.DrawableElement.Alive is not { Host: var label } element)
            return null;

        var shown = label.Need<T>(part);
        shown.Visibility = UIElement.VisibilityType.Visible;
        shownPart = shown;
        textBlockCollectionAmount = label.Need<UITextBlock>("TextBlock:CollectionAmount");
        effectRoot = label.Need("EffectRoot");
        IslandLabel.FadeIn(element);
        return shown;
    }

    /// <summary>The elements fade out by themselves, and must take no taps meanwhile.</summary>
    void DestroyCanvasDrawer()
    {
        button.Alive?.ResetAllEvents();
        textBlockCollectionAmount.Alive?.Visibility = UIElement.VisibilityType.Hidden;
        KillPlayingEffects();
        Destroy(canvasDrawer);
        (canvasDrawer, shownPart, button, textBlockCollectionAmount, effectRoot) = (null, null, null, null, null);
    }
}
