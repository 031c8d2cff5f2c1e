namespace Dravon;

/// <summary>The player's hand on an island: what a touch does, what is selected, where the camera is.</summary>
/// <remarks>It lives on a control below all others, and so gets the touches that they leave.</remarks>
public sealed partial class UIGame : MonoSingleton<UIGame>
{
    public enum InputMode
    {
        Inactive,
        Idle,
        DetectIntent,
        DragView,
        Relocate,
        Landscape,
        Paint,
        BuildInactive,
        BuildRelocate,
        PierInfo,
        Locked,
        TrackRewardShip,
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

    static LevelBuilder Builder => LevelBuilder.Instance;

    static MenuMode_MainMenu? HomeScreen => MenuController.CachedInstance.Alive?.RawLogicMode<MenuMode_MainMenu>();

    protected override void OnCreated()
    {
        Register(InputMode.Inactive, _ => inactiveTime = 0, UpdateInactive);
        Register(InputMode.Idle, null, UpdateIdle, _ => view?.Halt());
        Register(InputMode.DetectIntent, BeginDetectIntent, UpdateDetectIntent, EndDetectIntent);
        Register(InputMode.DragView, _ => view!.Take(), UpdateDragView);
        Register(InputMode.Relocate, BeginRelocate, UpdateRelocate, EndRelocate);
        Register(InputMode.LayoutRelocate, BeginLayoutRelocate, UpdateRelocate, EndLayoutRelocate);
        Register(InputMode.Landscape, null, UpdateLandscape, _ => MoveBrush(null));
        Register(InputMode.BuildInactive);
        Register(InputMode.BuildRelocate);
        Register(InputMode.PierInfo, BeginPierInfo, UpdatePierInfo, _ => tooltipDialog = null);
        Register(InputMode.Locked);
        Register(InputMode.TrackRewardShip, null, UpdateTrackRewardShip, _ => view?.Halt());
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

        inputLogicController.UpdateController();
        CheckForRewardShip();
        StepCamera();
        if (SelectedPier != null)
            Builder.Route?.DisplayRouteCellMarkers(SelectedPier.PierID, selectedPier: true, time: -1);
    }

    protected override void OnDisabled()
    {
        view?.Leave();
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

    /// <summary>Lends the camera to a show, which begins and ends with the player's view.</summary>
    public void LockUI()
    {
        SetLogicMode(InputMode.Locked);
        HideSelection();
        view?.Leave();
    }

    public void UnlockUI()
    {
        SetLogicMode(InputMode.Inactive);
        if (Camera3D == null || !ActiveAndEnabled)
            return;

        Camera3D.FieldOfView = fieldOfView;
        view?.Show(Camera3D);
    }

    void Register(
        InputMode mode,
        LogicModeBase.BeginDelegate? begin = null,
        LogicModeBase.UpdateDelegate? update = null,
        LogicModeBase.EndDelegate? end = null) => inputLogicController.RegisterLogicMode((int)mode, begin, update, end);
}
