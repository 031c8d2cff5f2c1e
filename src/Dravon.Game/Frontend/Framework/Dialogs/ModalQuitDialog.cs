namespace Dravon;

/// <summary>Asks whether the player wants to leave the game.</summary>
public sealed class ModalQuitDialog : ModalDialogBase
{
    internal const string SceneGroupID = "Dialogs";

    UITextBlock Prompt => Host.Need<UITextBlock>("TextBlock:Prompt");

    public static ModalQuitDialog? FetchDialog() => Fetch<ModalQuitDialog>("UIRoot:QuitDialog");

    public static void InvokeAsync() =>
        InvokeWhenLoaded(SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog());

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog()
    {
        if (IsUp)
            return;

        Prompt.Text = PromptText(ProfileManager.Instance.BuildersAvailable());
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        BindButton("Button: No", OnClickNo);
        BindButton("Button: Quit", OnClickQuit);
        Prompt.Text = PromptText(freeBuilders: 1); // has its letters drawn while the game starts
    }

    /// <summary>Who leaves for long can still give the free builders something to do.</summary>
    static string PromptText(int freeBuilders) => freeBuilders > 0
        ? TextManager.Msg("QUITDIALOG_PromptFreeBuilders", ("<VALUE>", $"{freeBuilders}"))
        : TextManager.Msg("QUITDIALOG_Prompt");

    static void OnClickQuit(UIControl control) => Window.Quit();

    void OnClickNo(UIControl control) => DismissDialogI();
}
