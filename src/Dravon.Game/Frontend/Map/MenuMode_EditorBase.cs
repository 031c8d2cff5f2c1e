namespace Dravon;

/// <summary>A screen that shows an island of the player's to work on: home, a captured base, a layout.</summary>
/// <remarks>All of them share one scene, and differ in the parts of it that they show.</remarks>
public abstract class MenuMode_EditorBase : MenuMode
{
    protected const string ModeScene = "MenuScene_MainMenu";

    /// <summary>A freshly built island is drawn this often before it is uncovered.</summary>
    protected const int SettleFrames = 8;

    const string HomeContext = "Home";

    static readonly Vector3 StepBackForShip = new(0, 0, -10);

    protected MapEditor? BaseEditor => field = field.Alive ?? SceneRoot.Alive?.Below<MapEditor>();

    protected SceneObject? MenuRoot { get; private set; }

    protected SceneObject? EditorRoot { get; private set; }

    protected UIRoot? MenuUIRoot { get; private set; }

    protected UIRoot? EditorUIRoot { get; private set; }

    protected Camera? EditorCameraHome { get; private set; }

    /// <summary>The island is built below it.</summary>
    public SceneObject? QuadrantRoot { get; private set; }

    protected UIGrid? RbaseInfoRoot { get; private set; }

    protected UIGrid? LayoutEditorRoot { get; private set; }

    protected UIButton? ButtonMap { get; private set; }

    protected UIButton? ButtonAttack { get; private set; }

    protected UIButton? ButtonSpinRBase { get; private set; }

    protected TimelineController? CapturedVFXTimeline { get; private set; }

    protected UICommodityAmount? CommodityProduction { get; private set; }

    protected UIElement? UiElementMapPin { get; private set; }

    static SceneObject? SceneRoot => MenuController.GetSceneRootNode(ModeScene);

    public SceneObject? BaseEditorRoot() => BaseEditor.Alive?.Host;

    protected static void ReleaseBaseEditor() => IslandManager.Instance.ReleaseUIIsland();

    protected static void InitMenuScene() => MenuController.UseSceneCamera(ModeScene);

    /// <summary>Sends the queued routes, then the land and the moves. The answer has come when this ends.</summary>
    protected static Steps FlushEdits(int layout, ServerWait answer)
    {
        var routes = new ServerWait();
        if (RouteCommitManager.Instance.UpdateFlushRequests(force: true, routes.Done))
            yield return routes;

        if (routes.Failed)
            answer.Done(true);
        else
            yield return Wait.For(LandscapingManager.Instance.FlushWhenFree(answer, [layout]));
    }

    protected sealed override string[] DoEnumerateScenes() => [ModeScene];

    /// <summary>For a screen that has its own controls in place of the strips and buttons of home.</summary>
    protected void TakeOverScreen(MenuController.BackButtonDelegate onBack)
    {
        InitMenuScene();
        ModalTopStripDialog.Disable();
        ModalBottomStripDialog.Disable();
        MenuController.Instance.PushBackButtonDelegate(onBack);
        MenuController.PlayUIMusic();
        ShowMainMenu(false);
        GameFlowController.ShowDefaultCamera(false);
        MenuController.EnableSkyboxCamera(true);
    }

    protected void HandBackScreen(MenuController.BackButtonDelegate onBack)
    {
        ReleaseBaseEditor();
        ShowBaseEditor(false, mainMenu: false);
        ModalTopStripDialog.HideBackButton();
        ModalTopStripDialog.Enable(); // the next screen may have no other way back
        ModalBottomStripDialog.Enable();
        MenuController.Instance.PopBackButtonDelegate(onBack);
    }

    protected void BindScene()
    {
        if (SceneRoot.Alive is not { } scene)
            return;

        MenuRoot = scene.Need("MenuRoot");
        EditorRoot = scene.Need("EditorRoot");
        MenuUIRoot = MenuRoot.Alive?.Below<UIRoot>("UI");
        EditorUIRoot = EditorRoot.Alive?.Below<UIRoot>("Root");
        EditorCameraHome = scene.Need<Camera>("EditorCamera");
        QuadrantRoot = scene.Need("QuadrantRoot");
        RbaseInfoRoot = EditorUIRoot.Alive?.Host.Below<UIGrid>("Grid:ResourceBaseEditor");
        LayoutEditorRoot = EditorUIRoot.Alive?.Host.Below<UIGrid>("Grid:LayoutEditor");
        ButtonMap = scene.Below<UIButton>("Button: Map");
        ButtonAttack = scene.Below<UIButton>("Button: Attack");
        ButtonSpinRBase = scene.Below<UIButton>("Button: SpinRBase");
        CapturedVFXTimeline = scene.Below<TimelineController>("PF_HUD_CapturedEffect");
        CommodityProduction = scene.Below<UICommodityAmount>("ProductionRate");
        UiElementMapPin = scene.Below<UIElement>("Grid: MapPin");

        CapturedVFXTimeline.Alive?.Host.Active = false;
        MenuUIRoot.Alive?.CameraUI = MenuController.MainUICamera;
        EditorUIRoot.Alive?.CameraUI = MenuController.MainUICamera;
        if (EditorUIRoot != null && MenuUIRoot != null)
            EditorUIRoot.FixedSize = MenuUIRoot.FixedSize;
    }

    /// <summary>Switches the island with its camera, light and touches on or off.</summary>
    /// <param name="mainMenu">Whether it is the home island, which alone has the counters above it.</param>
    protected void ShowBaseEditor(bool state, bool mainMenu)
    {
        BaseEditorRoot().Alive?.Active = state;
        ResourceManager.Instance.EnableStats(state && mainMenu ? HomeStats() : ResourceManager.PlayerStatTypes.None, 0);
        EditorCameraHome.Alive?.Host.Active = true;
        if (state)
            ChooseCameraContext(mainMenu);

        RenderSettingsController.Instance.Alive?.SetRenderSettingsMode(
            state ? LevelBuilder.Instance.GetRequiredRenderSettingsMode() : RenderSettingsComponent.Mode.None, true);
        SceneManager.GetPartition(PartitionID.Map).Active = state;
        MapEditorManager.Instance.SetMapEditorEnabled(state);
    }

    protected void ShowMainMenu(bool show)
    {
        MenuRoot.Alive?.Below("Grid:HomeButtons").Alive?.Active = show;
        if (show)
            SetRBaseButtons(UIElement.VisibilityType.Collapsed);
    }

    protected void ShowRBaseEditor(bool show)
    {
        RbaseInfoRoot.Alive?.Host.Active = show;
        if (show)
            SetRBaseButtons(UIElement.VisibilityType.Visible);
    }

    protected void ShowLayoutEditor(bool show)
    {
        LayoutEditorRoot.Alive?.Host.Active = show;
        if (show)
            SetRBaseButtons(UIElement.VisibilityType.Collapsed);
    }

    static ResourceManager.PlayerStatTypes HomeStats() =>
        Carrier.IsUnlocked
            ? ResourceManager.PlayerStatTypes.MainMenu | ResourceManager.PlayerStatTypes.PVP
            : ResourceManager.PlayerStatTypes.MainMenu;

    void ChooseCameraContext(bool mainMenu)
    {
        if (UIGame.Instance.Alive is not { } view || EditorCameraHome.Alive is not { } camera)
            return;

        var bases = RBaseManager.Instance;
        if (mainMenu || bases.RBaseIslandCards is not { } cards
            || !IslandManager.GetPierCameraPosRot(
                camera, cards, 0, 0, out var position, out var rotation, out var farthest))
        {
            // An upright window has no room for the ship beside the island's foot, a wide one has.
            var upright = IslandView.Of(camera.Transform.Position, camera.Transform.Rotation, UIGame.GroundLevel);
            var wide = upright.Moved(StepBackForShip);
            view.SetCameraContext(HomeContext, camera, () => Window.Width > Window.Height ? wide : upright);
            return;
        }

        var first = IslandView.Of(position, rotation, UIGame.GroundLevel);
        view.SetCameraContext(bases.EnteredRBaseCard?.FID ?? HomeContext, camera, () => first, farthest);
    }

    void SetRBaseButtons(UIElement.VisibilityType visibility)
    {
        ButtonMap.Alive?.Visibility = visibility;
        ButtonAttack.Alive?.Visibility = visibility;
        ButtonSpinRBase.Alive?.Visibility = visibility;
    }
}
