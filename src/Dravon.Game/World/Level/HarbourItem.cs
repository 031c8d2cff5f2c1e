/*
 * Watches the barge cards and hangs a text bubble over the harbour while there is something to
 * say. Waiting polls UpdateMessage until there is a key, Message owns the bubble and keeps its
 * text current, and Tooltip lasts as long as the harbour's dialog; both fall back to Waiting. The
 * modes run through logicController, which is updated only on the front end's island.
 */
namespace Dravon;

/// <summary>The message over a harbour, which tells what its barges want.</summary>
public sealed class HarbourItem : Script
{
    public enum Mode { Waiting, Message, Tooltip }

    /// <summary>Above the timers of the barges in its docks.</summary>
    const float CanvasOffset = 7;

    readonly LogicControllerBase logicController = new();
    UICanvasDrawer? canvasDrawer;
    Camera? camera;
    UITextBlock? textBlockMessage;
    ModalToolTipDialog? tooltipDialog;

    /// <summary>The key of the text; null while there is nothing to say.</summary>
    string? message;

    CardsWatch lastVersion;

    protected override void OnCreated()
    {
        logicController.RegisterLogicMode((int)Mode.Waiting, null, WaitingUpdate, null);
        logicController.RegisterLogicMode((int)Mode.Message, _ => MessageBegin(), MessageUpdate, _ => MessageEnd());
        logicController.RegisterLogicMode(
            (int)Mode.Tooltip, _ => tooltipDialog = Host.Above<HarbourController>().Alive?.ShowTip(), TooltipUpdate, null);
        SetMode(Mode.Waiting);
    }

    protected override void OnEnabled() => lastVersion = default;

    protected override void OnStep()
    {
        if (LevelBuilder.Instance.IsEditorLevel())
            logicController.UpdateController();
    }

    protected override void OnLateStep()
    {
        IslandLabel.KeepSize(canvasDrawer, camera, scaleLimit: 1);
        if (camera == null)
            IslandLabel.FadeWhereCut(canvasDrawer, textBlockMessage);
    }

    protected override void OnDisabled()
    {
        // Leaving Message for Waiting lets MessageEnd remove the bubble, which would otherwise
        // outlast the disabled item.
        if (!GameLoop.Quitting)
            SetMode(Mode.Waiting);
    }

    /// <summary>
    /// A negative CurrentMode reads as Waiting, which is 0.
    /// </summary>
    public Mode GetMode() => (Mode)Math.Max(logicController.CurrentMode, 0);

    public void SetMode(Mode mode) => logicController.SetLogicMode((int)mode);

    public void LinkToCamera(Camera? viewer) => camera = viewer;

    /// <returns>Whether it has changed.</returns>
    bool UpdateMessage()
    {
        if (!lastVersion.Changes())
            return false;

        ModalShipLootDialog.GetMiscBargeCardCounts(out var total, out var unlocking, out var unlocked);
        var before = message;
        // The first case that holds wins. With 3 cards, 1 unlocking, none unlocked and a dock
        // free, the text is InProgress; once 1 is unlocked it is Collect, even if the docks are
        // full.
        message = total == 0 ? null
            : unlocked > 0 ? "HARBOURINFO_Collect"
            : MissionManager.AllDocksTaken ? "HARBOURINFO_Full" // also while one is unloaded
            : unlocking > 0 ? "HARBOURINFO_InProgress"
            : "HARBOURINFO_Tap";
        return message != before;
    }

    void WaitingUpdate()
    {
        // The result is not used: after a tooltip the cards may be unchanged while message still
        // holds a key, and the bubble must come back.
        UpdateMessage();
        if (message != null)
            SetMode(Mode.Message);
    }

    void MessageBegin()
    {
        canvasDrawer = IslandLabel.Attach(Host, UIGame.Instance.Alive?.TemplateResourceItem, CanvasOffset);
        if (canvasDrawer.Alive?.DrawableElement.Alive is not { } label)
            return;

        var bubble = label.Host.Need<UIGrid>("Grid:Message");
        bubble.SetShown(true);
        textBlockMessage = bubble.Host.Need<UITextBlock>("TextBlock:Message");
        // The message must not be null here; WaitingUpdate enters this mode only after checking
        // it.
        textBlockMessage.Text = TextManager.Msg(message!);
        IslandLabel.FadeIn(label);
    }

    void MessageUpdate()
    {
        if (!UpdateMessage())
            return;

        if (message == null)
            SetMode(Mode.Waiting);
        else
            textBlockMessage.Alive?.Text = TextManager.Msg(message);
    }

    void MessageEnd()
    {
        Destroy(canvasDrawer);
        (canvasDrawer, textBlockMessage) = (null, null);
    }

    void TooltipUpdate()
    {
        // There is no dialog if no HarbourController stands above or ShowTip gave null; the mode
        // then ends at its first update.
        if (tooltipDialog == null || !tooltipDialog.Showing)
            SetMode(Mode.Waiting);
    }
}
