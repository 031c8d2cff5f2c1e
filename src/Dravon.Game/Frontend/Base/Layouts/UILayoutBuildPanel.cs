/*
 * Turns a held finger into a drag of the panel's picture and tells the tray when a building has
 * been pulled out. PanelHold starts the DragPanel mode, whose update moves the picture and calls
 * the callbacks; a click or a leaving finger sets None, in which the picture glides home. The tray
 * fills in Def, CardIDs and the callbacks after copying the template, and later changes the stock
 * through TakeFirst and Refill, which keep the count and the fading in step.
 */
namespace Dravon;

/// <summary>All waiting buildings of one kind in the layout editor's tray. A drag upward takes one out.</summary>
public sealed class UILayoutBuildPanel : UIBuildPanelBase
{
    public enum Mode { None, DragPanel }

    const float DragScrollLockVerticalOffsetTrigger = 7.5f, DragPanelReturnSpeed = 20;

    readonly LogicControllerBase logicController = new();

    UITextBlock textBlockQuantity = null!;
    Vector2 dragInitialPos;

    /// <summary>The first is the next to be placed.</summary>
    [Runtime]
    public List<MetaID> CardIDs { get; } = [];

    public bool FadingOut { get; private set; }

    [Runtime]
    public Func<bool>? OnDragAllowed { get; set; }

    /// <summary>Comes in every step in which the finger is clearly above or below where it began.</summary>
    [Runtime]
    public Action? OnDragStarted { get; set; }

    [Runtime]
    public Action? OnDragFinished { get; set; }

    [Runtime]
    public Action<UILayoutBuildPanel>? OnDraggedOffPanel { get; set; }

    static Vector2 Finger => InputManager.TouchPosition(0).XY;

    protected override void OnCreation()
    {
        base.OnCreation();
        textBlockQuantity = Host.Need<UITextBlock>("TextBlock:Quantity");
        logicController.RegisterLogicMode((int)Mode.None, null, () => DrawBack(GetUIImage()));
        logicController.RegisterLogicMode(
            (int)Mode.DragPanel, _ => dragInitialPos = Finger, DragPanel_Update, _ => OnDragFinished?.Invoke());
    }

    protected override void OnStep()
    {
        logicController.UpdateController();
        // The tray shifts the buttons behind a removed panel, and this brings them to their new
        // places. The picture is drawn back in None only, since in a drag it follows the finger.
        DrawBack(GetUIButton()!);
    }

    /// <param name="whenGone">Runs when the panel has faded after its last building, unless one comes back first.</param>
    public void TakeFirst(Action whenGone)
    {
        // At least one id must be left, as RemoveAt throws on an empty list.
        CardIDs.RemoveAt(0);
        RefreshQuantity();
        if (CardIDs.Count > 0)
            return;

        FadingOut = true;
        GetUIImage().Visibility = UIElement.VisibilityType.Hidden;
        StartFadeOut(whenGone);
    }

    public void Refill(IEnumerable<MetaID> cardIDs)
    {
        CardIDs.AddRange(cardIDs);
        RefreshQuantity();
        if (!FadingOut)
            return;

        FadingOut = false;
        GetUIImage().Visibility = UIElement.VisibilityType.Visible;
        FadeBackIn(null);
    }

    protected override bool CanBeBuilt() => true;

    protected override XUIButton.StateType GetButtonStateType() => XUIButton.StateType.Unknown;

    protected override void SetupPanel()
    {
        TextBlockName.Text = TextManager.Msg(Def!.Name);
        Host.Need<UITextBlock>("TextBlock:Level").Text = TextManager.Msg("CONTEXTPANEL_Level", Def.Level);
        RefreshQuantity();
        SetMode(Mode.None);
    }

    protected override void PanelHold()
    {
        // Only a plain false forbids the drag; without a callback the result is null and the drag
        // starts.
        if (OnDragAllowed?.Invoke() != false)
            SetMode(Mode.DragPanel);
    }

    protected override void PanelClicked() => SetMode(Mode.None);

    protected override void PanelLeave() => SetMode(Mode.None);

    /// <summary>
    /// Each step covers Delta times 20 of the remaining way: at 0.02 s an offset of 10 becomes 6,
    /// and from 0.05 s on the cap of 1 brings it home at once. Below about 0.03 units it snaps to
    /// zero, which Lerp alone would only approach.
    /// </summary>
    static void DrawBack(UIElement element) => element.Offset = element.Offset.LengthSquared() > 0.001f
        ? Vector2.Lerp(element.Offset, Vector2.Zero, MathF.Min(Clock.Delta * DragPanelReturnSpeed, 1))
        : Vector2.Zero;

    void SetMode(Mode mode) => logicController.SetLogicMode((int)mode);

    void RefreshQuantity() => textBlockQuantity.Text = $"x{CardIDs.Count}";

    void DragPanel_Update()
    {
        var drag = (Finger - dragInitialPos) / UIUtility.AdjustForDefinition(1f);
        if (MathF.Abs(drag.Y) > DragScrollLockVerticalOffsetTrigger)
            OnDragStarted?.Invoke();

        // Only an upward pull takes a building out: a button 120 high needs more than 60 units.
        if (drag.Y > GetUIButton()!.Height / 2)
        {
            SetMode(Mode.None);
            OnDraggedOffPanel?.Invoke(this);
        }

        // The finger's Y grows upward but the offset's downward, hence the changed sign.
        GetUIImage().Offset = drag with { Y = -drag.Y };
    }
}
