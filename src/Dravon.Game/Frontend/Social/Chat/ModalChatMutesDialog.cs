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
            itemList.Add(new ChatMuteItem(id, name, uiStackPanel, OfferUpdate));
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

    void OfferUpdate() => buttonUpdate.EnableButton(itemList.Exists(item => !item.IsMuted));

    void OnClickUpdate(UIControl control)
    {
        ChatGlobalMessagePool.Instance.SetMutes(
            itemList.Where(item => item.IsMuted).ToDictionary(item => item.PlayerID, item => item.PlayerName));
        DismissDialogI();
    }

    sealed class ChatMuteItem
    {
        readonly XUIButton buttonToggle = new();

        public ChatMuteItem(MetaID id, string name, UIStackPanel uiParent, Action onToggled)
        {
            (PlayerID, PlayerName) = (id, name);
            var row = MenuController.Instance.UiPrefabs!.PrafabChatMuteItem!.Copy(uiParent.Host);
            row.Need<UISystemText>("SystemText: Name").Text = name;
            buttonToggle.Bind(row.Need<UIButton>("Button: Toggle"), Toggle, XUIButton.StateType.AnimateBorderColours);
            buttonToggle.InstallEventHandlers();
            buttonToggle.ShowSwitch(IsMuted);

            void Toggle(UIControl control)
            {
                IsMuted = !IsMuted;
                buttonToggle.ShowSwitch(IsMuted);
                onToggled();
            }
        }

        public MetaID PlayerID { get; }

        public string PlayerName { get; }

        public bool IsMuted { get; private set; } = true;
    }
}
