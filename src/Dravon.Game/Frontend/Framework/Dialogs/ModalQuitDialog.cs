namespace Dravon;

/// <summary>Asks whether the player wants to leave the game.</summary>
public sealed class ModalQuitDialog : ModalDialogBase
{
    internal const string SceneGroupID = "Dialogs";

    readonly XUIButton buttonClose = new();
    readonly XUIButton buttonNo = new();
    readonly XUIButton buttonQuit = new();

    public static ModalQuitDialog? FetchDialog() => Fetch<ModalQuitDialog>("UIRoot:QuitDialog");

    public static void InvokeAsync() => MenuController.Instance.Alive?.StartCoroutine(LoadAndInvoke());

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
        const XUIButton.StateType Look = XUIButton.StateType.AnimateBorderColours;
        buttonClose.Bind(Host.Below<UIButton>("Button: Close"), OnClickClose, Look);
        buttonNo.Bind(Host.Below<UIButton>("Button: No"), OnClickNo, Look);
        buttonQuit.Bind(Host.Below<UIButton>("Button: Quit"), OnClickQuit, Look);
    }

    protected override void AddButtonHandlers()
    {
        buttonClose.InstallEventHandlers();
        buttonNo.InstallEventHandlers();
        buttonQuit.InstallEventHandlers();
    }

    protected override void RemoveButtonHandlers()
    {
        buttonClose.RemoveEventHandlers();
        buttonNo.RemoveEventHandlers();
        buttonQuit.RemoveEventHandlers();
    }

    protected override void OnAndroidBackButton() => DismissDialogI();

    protected override void OnShutDown() => UiDialogRoot.Modal = false;

    static Steps LoadAndInvoke()
    {
        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded(SceneGroupID));
        FetchDialog().Alive?.InvokeDialog();
    }

    static void OnClickQuit(UIControl control) => Window.Quit();

    void OnClickClose(UIControl control) => DismissDialogI();

    void OnClickNo(UIControl control) => DismissDialogI();
}
