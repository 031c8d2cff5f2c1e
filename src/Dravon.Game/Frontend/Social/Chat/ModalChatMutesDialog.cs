namespace Dravon;

/// <summary>Lists the players who are muted in the global chat, and lets them speak again.</summary>
public sealed class ModalChatMutesDialog : ModalDialogBase
{
    readonly List<ChatMuteItem> itemList = [];
    XUIButton buttonUpdate = new();
    UIStackPanel uiStackPanel = null!;
    Action? onClose;

    /// <summary>Its scene loads with the options.</summary>
    public static ModalChatMutesDialog? FetchDialog() => Fetch<ModalChatMutesDialog>("UIRoot:ChatMutes");

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog(Action? onClosed)
    {
        if (IsUp)
            return;

        onClose = onClosed;
        ShowDialog(true);
        foreach (var (id, name) in ChatGlobalMessagePool.Instance.GetMutes())
            itemList.Add(new(id, name, new(uiStackPanel, name, isOn: true, OfferUpdate)));
        OfferUpdate();
        UiDialogRoot.ForceUpdate();
    }

    protected override void BindElements()
    {
        BindCloseButton();
        buttonUpdate = BindButton("Button: Update", OnClickUpdate);
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel");
    }

    protected override void OnShutDown()
    {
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
