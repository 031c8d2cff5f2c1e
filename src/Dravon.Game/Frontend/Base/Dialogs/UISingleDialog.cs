namespace Dravon;

/// <summary>An island dialog of which there is at most one. Its cross, a tap beside it and the back key cancel it.</summary>
public abstract class UISingleDialog<T> : UISimpleDialogBase where T : UISingleDialog<T>
{
    /// <summary>The wait dialog only holds taps off while it opens; its spinner is not meant to be seen.</summary>
    const float SpinnerDelay = 5;

    CardsWatch cards;

    protected static T? Dialog { get; private set; }

    protected static ProfileManager Profile => ProfileManager.Instance;

    protected XUIButtonSet Buttons { get; } = new();

    protected XUIButton ButtonCancel { get; private set; } = null!;

    /// <summary>The button that lies behind the paper.</summary>
    protected virtual string BackgroundName => "Button:Background";

    public static bool IsShowing() => Dialog.Alive is { Host.ActiveInHierarchy: true, Hiding: false };

    protected sealed override void OnCreated()
    {
        Dialog = (T)this;
        ButtonCancel = Buttons.Bind(Host, "Button:Cancel", _ => Cancel());
        ModalDialogBase.LayoutCloseButton(ButtonCancel.GetUIButton());
        Host.Need<UIButton>(BackgroundName).OnReleaseEvent += _ => Cancel();
        cards.Changes();
        SetUp();
        Buttons.InstallEventHandlers();
    }

    protected override void OnStep()
    {
        if (!Hiding && cards.Changes())
            OnCardsChanged();
    }

    protected override void OnDestroyed()
    {
        MenuController.CachedInstance.Alive?.PopBackButtonDelegate(OnAndroidBackButton);
        if (ReferenceEquals(Dialog, this))
            Dialog = null; // or it would keep the card file of a session that is over
    }

    /// <summary>Makes the dialog, or turns round the one that is closing.</summary>
    /// <param name="fill">Runs before the fade, which would miss what is added or coloured later.</param>
    protected static void Open(SceneObject? template, Action<T>? fill = null, bool holdTaps = false)
    {
        // One that was switched off with the front end is about something else by now.
        if (Dialog.Alive is { Host.ActiveInHierarchy: false } stale)
            DestroyNow(stale.Host);

        var dialog = Dialog.Alive ?? InstantiateDialog(template!).Get<T>()!;
        fill?.Invoke(dialog);
        MenuController.Instance.PopBackButtonDelegate(dialog.OnAndroidBackButton);
        MenuController.Instance.PushBackButtonDelegate(dialog.OnAndroidBackButton, isDialog: true);
        dialog.PlayOpening(holdTaps ? UIHelper.DismissServerWaitDialog : null);
        if (holdTaps)
            UIHelper.ShowServerWaitDialog(SpinnerDelay);
    }

    /// <summary>Runs inside the call that shows the dialog, while the selection that it is about still stands.</summary>
    protected abstract void SetUp();

    protected abstract void OnCancel();

    /// <summary>Work can be finished while the dialog is open, and raiders can come while the machine sleeps.</summary>
    protected virtual void OnCardsChanged()
    {
    }

    void Cancel()
    {
        if (!Hiding)
            OnCancel();
    }

    void OnAndroidBackButton()
    {
        MenuController.Instance.PopBackButtonDelegate(OnAndroidBackButton);
        Cancel();
    }
}
