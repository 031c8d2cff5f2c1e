namespace Dravon;

/// <summary>The conversation that welcomes the player in the first mission, where there are no menus.</summary>
public sealed class GameTutorialDialog : TutorialDialog
{
    const string ObjectName = "UI GameTutorialDialog";

    GMode inGameGMode;

    /// <returns>Null for a player who comes back after a defeat, or if the mission's HUD has no such dialog.</returns>
    public static GameTutorialDialog? OpenFirstPlay()
    {
        if (FindDialogObject(ObjectName).Alive is not { } dialog
            || TutorialEventManager.Instance.CheckAndSetDone("doneWelcome"))
            return null;

        // Two cameras on one layer would draw everything twice.
        dialog.Get<UIRoot>()!.CameraUI = HUDManager.GetHUDElementObject("HUD_UI2D").Alive?.Below<Camera>("Camera:HUD");
        dialog.Host.Active = true;
        dialog.Bind();
        dialog.SilenceButtons();
        dialog.OpenTutorialConversationI("TUTORIALDIALOG_Welcome");
        return dialog;
    }

    public static void CloseTutorialDialog()
    {
        if (FindDialogObject(ObjectName).Alive is { inGameGMode: not GMode.None } dialog)
            dialog.SetGMode(GMode.ScrollOff);
    }

    public static new GameTutorialDialog? FindDialogObject(string dlgName) =>
        TutorialDialog.FindDialogObject(dlgName) as GameTutorialDialog;

    /// <summary>For a press anywhere on the screen.</summary>
    public void DoOnClick()
    {
        Audio.Post("Hud/Select");
        OnClickDialog();
    }

    public override GMode GetGMode() => inGameGMode;

    public override bool IsActiveV() => inGameGMode != GMode.None;

    protected override void SetGModeV(GMode mode) => inGameGMode = mode;

    protected override void PushBackButtonDelegate(MenuController.BackButtonDelegate del) { }

    protected override void PopBackButtonDelegate(MenuController.BackButtonDelegate del) { }

    protected override bool MainMenuIsProcessingOverlay() => false;

    protected override Layers GetDefaultLayer() => Layers.User_QORUI;

    protected override void StartRoutine(Steps routine) => LevelController.Instance.StartCoroutine(routine);

    /// <summary>The action is never called: the conversation goes on when the mode is back at none.</summary>
    protected override void CloseTutorialDialogV(Action? closedAction) => CloseTutorialDialog();

    /// <summary>The press has turned the page already; letting go late must not turn another.</summary>
    protected override void OnClickButton(UIControl button) { }
}
