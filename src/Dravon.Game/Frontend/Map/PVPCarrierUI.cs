namespace Dravon;

/// <summary>The panel above the carrier of the home island, from which raids on other players start.</summary>
public sealed class PVPCarrierUI : Script
{
    public enum Mode { Inactive, Locked, Unlocked }

    /// <summary>
    /// How far the home screen's buttons reach in from its sides, and the sign from its middle. The clip's button hangs on
    /// the right.
    /// </summary>
    const float ButtonColumn = 124, SignLeft = 150, SignRight = 200;

    /// <summary>How far the sign may lean, for a sign that has shrunk to nothing.</summary>
    const float MostLean = 900;

    /// <summary>It leans out bit by bit as the ship comes into the picture.</summary>
    const float LeanPerInside = 4;

    static readonly Vector2 PressedScale = new(0.8f);

    /// <summary>Unless set, that of the base view.</summary>
    public Camera? Camera;

    /// <summary>0 or less for none.</summary>
    public float InfoCanvasScaleLimit = 1;

    public float CanvasOffset = 3;

    readonly LogicControllerBase logicController = new();
    UICanvasDrawer? canvasDrawer;
    CarrierSign? sign;
    SceneObject? buildingGO;

    protected override void OnCreated()
    {
        if (UIGame.Instance == null)
            return;

        logicController.RegisterLogicMode((int)Mode.Inactive, null, null, null);
        logicController.RegisterLogicMode((int)Mode.Locked, _ => Initialise(), null, _ => DestroyCanvasDrawer());
        logicController.RegisterLogicMode(
            (int)Mode.Unlocked, _ => Initialise(), () => sign?.UpdateAttackCost(), _ => DestroyCanvasDrawer());
    }

    protected override void OnEnabled() => SetMode(Carrier.IsUnlocked ? Mode.Unlocked : Mode.Locked);

    protected override void OnStep()
    {
        if (LevelBuilder.Instance.IsEditorLevel())
            logicController.UpdateController();
    }

    protected override void OnLateStep()
    {
        IslandLabel.KeepSize(canvasDrawer, Camera, InfoCanvasScaleLimit);
        KeepClearOfButtons();

        // While the island turns by itself, the ship passes behind everything at the sides of the screen.
        var unlocked = GetMode() == Mode.Unlocked;
        IslandLabel.FadeWhereCut(
            canvasDrawer, unlocked ? sign?.ButtonAttack : sign?.GridBuy,
            rests: UIGame.CachedInstance.Alive?.Mode == UIGame.InputMode.Idle);
        if (unlocked)
            sign?.ButtonStars.SetDrawn(!IslandLabel.IsCut(sign.ButtonStars));
    }

    protected override void OnDisabled()
    {
        if (!GameLoop.Quitting)
            SetMode(Mode.Inactive);
    }

    public void LinkToGameObject(SceneObject carrier) => buildingGO = carrier;

    public Mode GetMode() => (Mode)Math.Max(logicController.CurrentMode, 0);

    /// <summary>Anywhere but on the player's home island the panel stays inactive.</summary>
    public void SetMode(Mode mode)
    {
        if (UIGame.Instance != null
            && (mode == Mode.Inactive || (buildingGO != null && MapEditorManager.Instance.MapEditorEnabled)))
            logicController.SetLogicMode((int)mode);
    }

    static void Wire(UIButton button, Action onRelease, params UIElement[] pressed)
    {
        button.OnClickEvent += _ => Scale(PressedScale);
        button.OnLeaveEvent += _ => Scale(Vector2.One);
        button.OnReleaseEvent += _ =>
        {
            Scale(Vector2.One);
            Audio.Post("Hud/Select");
            onRelease();
        };

        void Scale(Vector2 scale) => Array.ForEach(pressed, element => element.Scale = scale);
    }

    void Initialise()
    {
        canvasDrawer = IslandLabel.Attach(Host, UIGame.Instance.TemplatePvPCarrierUI, CanvasOffset);
        if (canvasDrawer.Alive?.DrawableElement.Alive is not { } panel)
            return;

        sign = new(panel.Host, offersClipToGuests: true);
        sign.Show(GetMode() == Mode.Unlocked);
        Wire(sign.ButtonMovie, Carrier.PlayMovie, sign.ButtonMovie);
        Wire(sign.ButtonAttack, StartPVP, sign.ButtonAttack);
        Wire(sign.ButtonBuy, BuyPVP, sign.GridBuy);
        Wire(sign.ButtonAction, BuyOrPlay, sign.ButtonAttack, sign.GridBuy);
        IslandLabel.FadeIn(panel);
    }

    /// <summary>
    /// From afar the ship may lie behind the buttons, and its sign leans out from under them. Near by it stays where it is:
    /// there the player looks at the ship, or at something else. Without the ship there is no sign.
    /// </summary>
    void KeepClearOfButtons()
    {
        if (canvasDrawer.Alive?.DrawableElement.Alive is not { } panel
            || (Camera.Alive ?? UIGame.Instance.Camera3D).Alive is not { } eye)
            return;

        var width = UIManager.AspectCorrecUIReferenceSize.Width / UIManager.DefinitionScalar;
        var place = eye.WorldToViewport(Transform.Position);
        var ship = place.X * width;
        var (first, last) =
            (ButtonColumn + SignLeft * panel.Scale.X, width - ButtonColumn - SignRight * panel.Scale.X);
        var inside = Math.Min(ship, width - ship);
        var lean = Math.Clamp(LeanPerInside * inside, 0, Math.Max(0, 1 - panel.Scale.X) * MostLean);
        panel.SetDrawn(place.Z > 0);
        panel.Offset = new(Math.Clamp(Math.Clamp(ship, first, last) - ship, -lean, lean), 0);
        sign?.Board.SetDrawn(UIGame.Instance.Shows(Transform.Position));
        sign?.ButtonAction.Offset = -panel.Offset / panel.Scale; // it lies over the ship, which does not lean
    }

    /// <summary>The panel fades out by itself, and must take no taps meanwhile.</summary>
    void DestroyCanvasDrawer()
    {
        foreach (var button in sign?.ButtonAction.Alive?.Parent.Alive?.Host.AllBelow<UIButton>() ?? [])
            button.ResetAllEvents();
        Destroy(canvasDrawer);
        (canvasDrawer, sign) = (null, null);
    }

    void BuyOrPlay()
    {
        if (Carrier.IsUnlocked)
            StartPVP();
        else
            BuyPVP();
    }

    void BuyPVP()
    {
        UIGame.PlayBuildingEffect(buildingGO, "Select");
        Carrier.OfferUnlock(() =>
        {
            SetMode(Mode.Unlocked);
            UIGame.Instance.CenterCameraOn(Transform.Position, tutorialZoom: false);
            Carrier.Celebrate(ResourceManager.PlayerStatTypes.MainMenu);
        });
    }

    void StartPVP()
    {
        var button = sign!.ButtonAttack;
        MenuMode_Helpers.PromptPlayerBeforePVPShieldLoss(() =>
        {
            UIGame.PlayBuildingEffect(buildingGO, "Select");
            Carrier.StartRaid(MenuModes.MainMenu, button);
        });
    }
}
