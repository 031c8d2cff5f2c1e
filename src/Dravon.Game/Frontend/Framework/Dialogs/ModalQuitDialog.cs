namespace Dravon;

/// <summary>Asks whether the player wants to leave the game.</summary>
public sealed class ModalQuitDialog : ModalDialogBase
{
    internal const string SceneGroupID = "Dialogs";

    XUIButton buttonClose = new();

    public static ModalQuitDialog? FetchDialog() => Fetch<ModalQuitDialog>("UIRoot:QuitDialog");

    public static void InvokeAsync() => InvokeWhenLoaded(SceneGroupID, () => FetchDialog().Alive?.InvokeDialog());

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog()
    {
        if (UiDialogRoot.Modal)
            return;

        UiDialogRoot.Modal = true;
        LayoutCloseButton(buttonClose);
        ShowDialog(true);
        UiDialogRoot.ForceUpdate();
    }

    public void DismissDialogI() => ShowDialog(false);

    protected override void BindElements()
    {
        buttonClose = BindButton("Button: Close", OnClickClose);
        BindButton("Button: No", OnClickNo);
        BindButton("Button: Quit", OnClickQuit);
    }

    protected override void OnAndroidBackButton() => DismissDialogI();

    protected override void OnShutDown() => UiDialogRoot.Modal = false;

    static void OnClickQuit(UIControl control) => Window.Quit();

    void OnClickClose(UIControl control) => DismissDialogI();

    void OnClickNo(UIControl control) => DismissDialogI();
}
