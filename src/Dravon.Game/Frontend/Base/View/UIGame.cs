namespace Dravon;

/// <summary>The player's hand on an island: what a touch does, what is selected, where the camera is.</summary>
/// <remarks>It lives on a control below all others, and so gets the touches that they leave.</remarks>
public sealed partial class UIGame : MonoSingleton<UIGame>
{
    public enum InputMode
    {
        Inactive,
        Intro,
        Idle,
        DetectIntent,
        DragView,
        ZoomView,
        Relocate,
        Landscape,
        Paint,
        BuildInactive,
        BuildRelocate,
        PierInfo,
        Locked,
        TrackRewardShip,

        /// <summary>The camera glides back to where the player had left it.</summary>
        Return,
        LayoutRelocate,
    }

    public SceneObject? TemplateDialogFinishNow { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogInfo { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogUpgrade { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogBuild { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogLayoutBuild { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogBuilders { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateCurrencyAmount { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateCurrencyAmountLarge { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateVariableDecorator { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplatePanelBuild { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplatePanelLayoutBuild { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateBuildConfirmation { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateMovementArrows { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateResourceItem { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplatePvPCarrierUI { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateBuildingUnlocked { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogRearm { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogRearmAll { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogRemove { get => UITemplates.Slot(ref field); set; }
    public SceneObject? TemplateDialogBooster { get => UITemplates.Slot(ref field); set; }
    public List<CommodityEffectInfo> CommodityEffects = [];

    readonly LogicControllerBase inputLogicController = new();

    public InputMode Mode => (InputMode)inputLogicController.CurrentMode;

    /// <summary>Nobody moves the view: it circles the island, follows a barge, or glides back.</summary>
    public bool MovesByItself => Mode is InputMode.Idle or InputMode.TrackRewardShip or InputMode.Return;

    static LevelBuilder Builder => LevelBuilder.Instance;

    static MenuMode_MainMenu? HomeScreen => MenuController.CachedInstance.Alive?.RawLogicMode<MenuMode_MainMenu>();

    protected override void OnCreated()
    {
        Register(InputMode.Inactive, BeginInactive, UpdateInactive, EndInactive);
        Register(InputMode.Intro, _ => introTweenID = NoTween, UpdateIntro);
        Register(InputMode.Idle, BeginIdle, UpdateIdle, Land);
        Register(InputMode.DetectIntent, BeginDetectIntent, UpdateDetectIntent, EndDetectIntent);
        Register(InputMode.DragView, BeginDragView, UpdateDragView);
        Register(InputMode.ZoomView, BeginZoomView, UpdateZoomView);
        Register(InputMode.Relocate, BeginRelocate, UpdateRelocate, EndRelocate);
        Register(InputMode.LayoutRelocate, BeginLayoutRelocate, UpdateRelocate, EndLayoutRelocate);
        Register(InputMode.Landscape, null, UpdateLandscape, _ => MoveBrush(null));
        Register(InputMode.BuildInactive);
        Register(InputMode.BuildRelocate);
        Register(InputMode.PierInfo, BeginPierInfo, UpdatePierInfo, _ => tooltipDialog = null);
        Register(InputMode.Locked);
        Register(InputMode.TrackRewardShip, BeginTrackRewardShip, UpdateTrackRewardShip, Land);
        Register(InputMode.Return, _ => BeginReturn(), UpdateReturn, Land);
        SetLogicMode(InputMode.Intro);
        IslandLocator.ServeDriver();
    }

    protected override void OnEnabled()
    {
        LockSelection = false;
        for (var pier = 0; pier < showPierPath.Length; pier++)
            Builder.ShowPierRouteSatNavObject(pier, showPierPath[pier]);
        UIUtility.AddClickEvent(Host, OnClick);
        SetLogicMode(InputMode.Inactive);
        SetCheckForTrackRewardShip(cameraCut: true);
    }

    protected override void OnStarted() => UIContextPanel.Hide(showBottomStrip: true);

    protected override void OnStep()
    {
        if (Camera3D == null)
            return;

        if (Wheel.Offer())
            OnClick(default);
        inputLogicController.UpdateController();
        CheckForRewardShip();
        if (Mode is not (InputMode.Intro or InputMode.TrackRewardShip))
            LimitCamera();

        if (SelectedPier != null)
            Builder.Route?.DisplayRouteCellMarkers(SelectedPier.PierID, selectedPier: true, time: -1);
        UpdateCameraContext(currentCameraContext);
    }

    protected override void OnDisabled()
    {
        Input.PinchWithWheel = false;
        UIUtility.RemoveClickEvent(Host, OnClick);
        if (!GameLoop.Quitting)
            LeaveIsland();
    }

    /// <summary>Puts a carried building back and lets the selection go.</summary>
    /// <remarks>To be called while the island's cards are still those on show: what is marked is found through them.</remarks>
    public void LeaveIsland()
    {
        buildingRelocator.Alive?.PutBack();
        buildingRelocator = null;

        // Leaving a touch half-way must not count as a tap.
        SetLogicMode(InputMode.Locked);
        SetLogicMode(InputMode.Inactive);
        HideSelection();
    }

    /// <summary>Does nothing for the current mode and for one that is not registered.</summary>
    public void SetLogicMode(InputMode mode) => inputLogicController.SetLogicMode((int)mode);

    public void LockUI()
    {
        SetLogicMode(InputMode.Locked);
        HideSelection();
    }

    public void UnlockUI() => SetLogicMode(InputMode.Inactive);

    void Register(
        InputMode mode,
        LogicModeBase.BeginDelegate? begin = null,
        LogicModeBase.UpdateDelegate? update = null,
        LogicModeBase.EndDelegate? end = null) => inputLogicController.RegisterLogicMode((int)mode, begin, update, end);
}
