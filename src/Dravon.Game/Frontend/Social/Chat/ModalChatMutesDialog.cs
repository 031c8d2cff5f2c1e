namespace Dravon;

/// <summary>Lists the players who are muted in the global chat, and lets them speak again.</summary>
public sealed class ModalChatMutesDialog : ModalDialogBase
{
    readonly List<ChatMuteItem> itemList = [];
    XUIButton buttonClose = new(), buttonUpdate = new();
    UIStackPanel uiStackPanel = null!;
    Action? onClose;

    /// <summary>Its scene loads with the options.</summary>
    public static ModalChatMutesDialog? FetchDialog() => Fetch<ModalChatMutesDialog>("UIRoot:ChatMutes");

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog(Action? onClosed)
    {
        if (UiDialogRoot.Modal)
            return;

        (UiDialogRoot.Modal, onClose) = (true, onClosed);
        LayoutCloseButton(buttonClose);
        ShowDialog(true);
        foreach (var (id, name) in ChatGlobalMessagePool.Instance.GetMutes())
            itemList.Add(new(id, name, new(uiStackPanel, name, isOn: true, OfferUpdate)));
        OfferUpdate();
        UiDialogRoot.ForceUpdate();
    }

    public void DismissDialogI() => ShowDialog(false);

    protected override void BindElements()
    {
        buttonClose = BindButton("Button: Close", _ => DismissDialogI());
        buttonUpdate = BindButton("Button: Update", OnClickUpdate);
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel");
    }

    protected override void OnAndroidBackButton() => DismissDialogI();

    protected override void OnShutDown()
    {
        UiDialogRoot.Modal = false;
        itemList.Clear();
        uiStackPanel.DestroyChildElements();
        onClose?.Invoke();
    }

    void OfferUpdate() => buttonUpdate.EnableButton(itemList.Exists(item => !item.Row.IsOn));

    void OnClickUpdate(UIControl control)
    {
        ChatGlobalMessagePool.Instance.SetMutes(
            itemList.Where(item => item.Row.IsOn).ToDictionary(item => item.PlayerID, item => item.PlayerName));
        DismissDialogI();
    }

    sealed record ChatMuteItem(MetaID PlayerID, string PlayerName, SwitchRow Row);
}
