namespace Dravon;

/// <summary>Lets the player switch each kind of notification on or off.</summary>
public sealed class ModalNotifOptionsDialog : ModalDialogBase
{
    readonly List<NotificationItem> itemList = [];
    XUIButton buttonUpdate = new();
    UIStackPanel uiStackPanel = null!;
    PushNotifType serverNotifFlags;
    Action? onClose;

    public static ModalNotifOptionsDialog? FetchDialog() => Fetch<ModalNotifOptionsDialog>("UIRoot:NotifOptions");

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog(Action? onClosed)
    {
        if (IsUp)
            return;

        onClose = onClosed;
        serverNotifFlags =
            PushNotifType.OfPlayer == PushNotifType.None ? PushNotifType.Defaults : PushNotifType.OfPlayer;
        ShowDialog(true);

        var tunables = MetaConstsManager.MetaConsts;
        foreach (var kind in tunables.ServerNotifsUIOrder)
        {
            var flag = (PushNotifType)(1 << kind);
            if ((PushNotifType.Offered & ~PushNotifType.Permissions).HasFlag(flag)
                && tunables.ServerNotifsText.ElementAtOrDefault(kind) is { Length: > 0 } key)
                AddItem(flag, TextManager.Msg(key));
        }

        OfferUpdate();
        UiDialogRoot.ForceUpdate();
    }

    protected override void BindElements()
    {
        BindCloseButton();
        buttonUpdate = BindButton("Button: Update", _ => OnClickUpdate());
        uiStackPanel = Host.Need<UIStackPanel>("StackPanel");
    }

    protected override void OnAndroidBackButton() => SaveAndClose();

    protected override void OnShutDown()
    {
        itemList.Clear();
        uiStackPanel.DestroyChildElements();
        onClose?.Invoke();
    }

    void AddItem(PushNotifType flag, string name)
    {
        var isOn = !serverNotifFlags.HasFlag(flag);
        var row = new SwitchRow(uiStackPanel, name, isOn, OfferUpdate);
        row.Host.Name = $"Kind: {flag}";
        itemList.Add(new(flag, isOn, row));
    }

    void OfferUpdate() => buttonUpdate.EnableButton(itemList.Exists(item => item.HasChanged));

    void OnClickUpdate()
    {
        foreach (var item in itemList.Where(item => item.HasChanged))
            serverNotifFlags ^= item.Flag;
        SaveAndClose();
    }

    /// <summary>Also without a choice of the player's, the permissions may have something to save.</summary>
    void SaveAndClose()
    {
        var manager = QORNotificationManager.Instance;
        var flags =
            (serverNotifFlags & ~PushNotifType.Permissions) | (PushNotifType.OfPlayer & PushNotifType.Permissions);
        if (manager.HasUserPermission())
            flags |= PushNotifType.DevicePermission;
        if (flags == PushNotifType.OfPlayer)
        {
            DismissDialogI();
            return;
        }

        MenuMode_Helpers.SendBehindWait(
            (_ => DismissDialogI()) + MenuMode_Helpers.OrShowError(null),
            done => manager.RegisterServerNotificationFlags(flags, done));
    }

    sealed record NotificationItem(PushNotifType Flag, bool WasOn, SwitchRow Row)
    {
        public bool HasChanged => Row.IsOn != WasOn;
    }
}
