using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>A dialog that waits in a menu scene, and pops up over a darkened screen until it is answered.</summary>
/// <remarks>
/// It stands on the object of its <see cref="UIRoot"/>, which is named "UIRoot:" and the dialog's name.
/// </remarks>
/// <param name="useBluescreenLayer">Draws it over all that the main camera shows, models included.</param>
public abstract class ModalDialogBase(bool useBluescreenLayer = false) : Script
{
    bool bound;
    bool inStartup;
    bool inShutdown;
    int backgroundFaderSlot = -1;
    CardsWatch cards;
    Action? userUpdateDelegate;
    Action? dialogDismissedDelegate;

    /// <summary>From the start of its showing to the start of its hiding.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>Also while it fades out.</summary>
    public bool Showing => GetIsVisible();

    /// <summary>
    /// What takes no press before it could be read: the root of a dialog that comes unasked, or a button that costs.
    /// </summary>
    protected virtual UIElement? ToBeRead => null;

    /// <summary>It asks nothing: touches beside it reach what they are on.</summary>
    protected virtual bool LetsTouchesPass => false;

    /// <summary>Open, or being filled to open.</summary>
    protected virtual bool IsInUse => IsOpen;

    /// <summary>From the start of its showing until it has faded out. Most dialogs cannot be invoked meanwhile.</summary>
    protected bool IsUp => UiDialogRoot.Modal;

    protected UIRoot UiDialogRoot => field = field.Alive ?? Host.GetOrAdd<UIRoot>();

    /// <summary>They answer from the end of its showing to the start of its hiding.</summary>
    protected XUIButtonSet Buttons { get; } = new();

    /// <summary>Unbound in a dialog without one.</summary>
    protected XUIButton ButtonClose { get; private set; } = new();

    protected UIFader? UiFader { get; private set; }

    protected UIScaler? UiScaler { get; private set; }

    protected Layers DialogLayer { get; set; } = useBluescreenLayer ? Layers.User_UIBluescreen : Layers.User_QORUI;

    /// <summary>Whether showing moves the whole tree to <see cref="DialogLayer"/>.</summary>
    protected bool SetRequiredUILayer { get; set; } = useBluescreenLayer;

    /// <summary>Left at its default, the fader lies on the dialog's layer.</summary>
    protected Layers BackgroundFaderLayer { get; set; }

    protected float DefFadeDuration { get; set; } = 0.15f;

    protected bool InStartup => inStartup;

    protected bool InShutdown => inShutdown;

    /// <summary>Finds it in any loaded scene, whether it shows or not.</summary>
    public static T? FindDialogObject<T>(string dlgName)
        where T : ModalDialogBase => Array.Find(SceneObject.All<T>(), dialog => dialog.Host.Name == dlgName);

    /// <summary>Puts the close button on the side of the player's hand.</summary>
    public static void LayoutCloseButton(UIButton? buttonClose) =>
        buttonClose.Alive?.Column = MissionManager.Instance.LeftHandOn ? 0 : 2;

    /// <summary>The one that lies over all others.</summary>
    public static ModalDialogBase? InFront => UIRoot.FrontDialog.Alive?.Get<ModalDialogBase>();

    /// <summary>The dialog that it stands in fades out, and shows until the end what it has shown.</summary>
    public static bool IsLeaving(SceneObject part) =>
        part.Above<ModalDialogBase>().Alive?.inShutdown == true || part.Above<UISimpleDialogBase>().Alive?.Hiding == true;

    /// <summary>What the hand points at here for that lesson; null if that is not this dialog's affair.</summary>
    public virtual HandSpot? SpotFor(Lesson lesson) => null;

    public UIRoot FindDialogRoot()
    {
        UiFader = Helper.FindInChildren<UIFader>(Host);
        UiScaler = Helper.FindInChildren<UIScaler>(Host);
        return UiDialogRoot;
    }

    public Camera? GetCameraFromLayer() => DialogLayer switch
    {
        Layers.User_Shop2DOverlay => MenuController.UIShop2DOverlayCamera,
        Layers.User_UIBluescreen => MenuController.UIBluescreenCamera,
        _ => MenuController.MainUICamera,
    };

    /// <returns>False if the dialog's layer has no camera.</returns>
    public bool SetDialogCamera()
    {
        var camera = GetCameraFromLayer();
        if (camera == null)
            return false;

        UiDialogRoot.CameraUI = camera;
        if (SetRequiredUILayer)
        {
            UiDialogRoot.Layer = (int)DialogLayer;
            Helper.SetLayer(Host, (int)DialogLayer, recursive: true);
        }

        return true;
    }

    /// <summary>A dialog that shows is laid out at once, and takes all touches until it has gone.</summary>
    /// <remarks>Hiding one that is not open changes nothing.</remarks>
    public void ShowDialog(bool state, bool applyContentFade = true, bool useDarkFader = false)
    {
        EnsureBound();
        var animated = applyContentFade && (UiFader != null || UiScaler != null);
        if (!state)
        {
            Close(animated);
            return;
        }

        Open(animated);
        if (backgroundFaderSlot >= 0)
            return;

        var layer = BackgroundFaderLayer == Layers.Default ? DialogLayer : BackgroundFaderLayer;
        var behind = GetDialogRootZIndex() - 1;
        backgroundFaderSlot = MenuController.Instance.UIHelper.ShowFader(layer, behind, useDarkFader);
    }

    /// <summary>At once, and without darkening the screen.</summary>
    public void ShowDialogWithoutFader(bool state)
    {
        EnsureBound();
        if (state)
            Open(animated: false);
        else
            Close(animated: false);
    }

    public virtual void DismissDialogI() => ShowDialog(false);

    /// <summary>Acts as the back key, even during an animation.</summary>
    /// <param name="onDialogDismissed">Runs when the dialog next begins to close.</param>
    public void DoAndroidBackButton(Action? onDialogDismissed = null)
    {
        dialogDismissedDelegate = onDialogDismissed;
        OnAndroidBackButton();
    }

    public bool GetIsVisible() => this != null && Host.ActiveInHierarchy;

    public int GetDialogRootZIndex() => UiDialogRoot.ZIndex;

    /// <summary>Runs in every step until the dialog has closed.</summary>
    public virtual void SetUserUpdateDelegate(Action? update) => userUpdateDelegate = update;

    /// <summary>Makes the content as high as the screen, and so many times as wide.</summary>
    public void SetAspectAndExpandToFit(float aspect)
    {
        var content = Transform.ChildCount > 0 ? Transform.Child(0).Get<UIElement>() : null;
        if (content == null)
            return;

        content.Height = UiDialogRoot.Height;
        content.Width = UiDialogRoot.Height * aspect;
        content.HorizontalAlignment = UIElement.HorizontalAlignmentType.Center;
        content.VerticalAlignment = UIElement.VerticalAlignmentType.Center;
    }

    /// <summary>Lays it out unseen, so that its first showing finds its letters drawn and its meshes built.</summary>
    internal void WarmUp()
    {
        UIHelper.ShowRoot(UiDialogRoot);
        UiDialogRoot.ForceUpdate();
        SwitchOff();
    }

    /// <summary>At once: the scenes are kept for the next visit, which must find no dialog half closed.</summary>
    internal static void CloseAllForExit()
    {
        ModalShopDialog.CloseForExit();
        foreach (var dialog in SceneObject.All<ModalDialogBase>())
        {
            // One that ends its fade may open again, with a message that was waiting.
            if (dialog.inShutdown)
                dialog.FinishHide();

            if (dialog.IsInUse)
                dialog.CloseForExit();

            if (dialog.inShutdown)
                dialog.FinishHide();
        }
    }

    /// <summary>The body of every dialog's <c>FetchDialog</c>.</summary>
    /// <returns>Null if its scene is not loaded, or nothing could draw it.</returns>
    protected static T? Fetch<T>(string dlgName)
        where T : ModalDialogBase
    {
        var dialog = FindDialogObject<T>(dlgName);
        if (dialog == null && SceneObject.All<T>() is [var other, ..])
            Log.WrongName("dialog", dlgName, $"{typeof(T).Name}, which stands on \"{other.Host.Name}\"");

        dialog.Alive?.EnsureBound();
        return dialog != null && dialog.SetDialogCamera() ? dialog : null;
    }

    /// <summary>The body of a dialog's <c>InvokeAsync</c>: loads its group first, unless it is there.</summary>
    /// <param name="invoke">Gets null if it cannot be shown.</param>
    protected static void InvokeWhenLoaded<T>(string groupID, Func<T?> fetch, Action<T?> invoke)
        where T : ModalDialogBase
    {
        MenuController.Instance.Alive?.StartCoroutine(LoadAndInvoke());

        Steps LoadAndInvoke()
        {
            yield return Wait.For(MenuController.Instance.EnsureGroupLoaded(groupID));
            if (SceneObject.All<T>().Length == 0)
                Log.WrongName("dialog", typeof(T).Name, $"the group \"{groupID}\"");

            invoke(fetch());
        }
    }

    /// <summary>Runs once, before the dialog is first used; it may never have been active by then.</summary>
    protected virtual void BindElements()
    {
    }

    /// <summary>Adds a button that must be there to <see cref="Buttons"/>.</summary>
    protected XUIButton BindButton(
        string name, Action<UIControl>? onClick, XUIButton.StateType look = XUIButton.StateType.AnimateBorderColours) =>
        Buttons.Bind(Host, name, onClick, look);

    /// <summary>It does as the back key, and stands on the side of the player's hand.</summary>
    protected void BindCloseButton(string name = "Button: Close") =>
        ButtonClose = BindButton(name, _ => OnAndroidBackButton());

    /// <summary>The dialog has finished showing.</summary>
    protected virtual void AddButtonHandlers() => Buttons.InstallEventHandlers();

    /// <summary>The dialog begins to close.</summary>
    protected virtual void RemoveButtonHandlers() => Buttons.RemoveEventHandlers();

    /// <summary>The back key, the close button, or a tap that no control has taken.</summary>
    protected virtual void OnAndroidBackButton() => DismissDialogI();

    /// <summary>The dialog has finished hiding, and is about to be switched off.</summary>
    protected virtual void OnShutDown()
    {
    }

    /// <summary>The dialog is off, and may be shown again.</summary>
    protected virtual void OnHidden()
    {
    }

    /// <summary>The player's cards have changed while the dialog is open: what it shows of them may be out of date.</summary>
    protected virtual void OnCardsChanged()
    {
    }

    /// <summary>The front end is being left: close, and release whoever waits for an answer.</summary>
    protected virtual void CloseForExit() => ShowDialog(false);

    protected override void OnStarted() => EnsureBound();

    protected override void OnStep()
    {
        userUpdateDelegate?.Invoke();
        if (IsOpen && cards.Changes())
            OnCardsChanged();
    }

    /// <summary>Fades and scales whichever the dialog can. <paramref name="done"/> runs once, at the end.</summary>
    protected void Animate(bool show, float seconds, Action? done)
    {
        UiFader.Alive?.Fade(show, seconds, done, show ? EaseType.CubicEaseOut : EaseType.CubicEaseIn);
        UiScaler.Alive?.OnComplete(UiFader == null ? done : null);
        if (show)
            UiScaler.Alive?.BeginScaleIn(seconds);
        else
            UiScaler.Alive?.BeginScaleOut(seconds);
    }

    void EnsureBound()
    {
        if (bound)
            return;

        bound = true;
        FindDialogRoot();
        BindElements();
    }

    void Open(bool animated)
    {
        SetDialogCamera();
        (UiDialogRoot.Modal, UiDialogRoot.Floats) = (!LetsTouchesPass, LetsTouchesPass);
        UiDialogRoot.ExcludeFromModalDepth = false;
        UIHelper.ShowRoot(UiDialogRoot);
        if (!IsOpen && ToBeRead.Alive is { } unread)
            Press.Renew(unread, unasked: true);
        if (!IsOpen && !LetsTouchesPass)
            TextEntry.Current?.Close(); // what is typed from now on would go to a field below the dialog
        LayoutCloseButton(ButtonClose.GetUIButton());
        (IsOpen, inStartup, inShutdown) = (true, animated, false);
        cards.Changes();
        Animate(show: true, animated ? DefFadeDuration : 0, animated ? FinishShow : null);
        if (!animated)
            AddButtonHandlers();

        UIUtility.AddClickEvent(Host, OnClick);

        // One entry, however often it is shown.
        MenuController.Instance.PopBackButtonDelegate(OnAndroidBackButtonI);
        MenuController.Instance.PushBackButtonDelegate(OnAndroidBackButtonI, this);
        UiDialogRoot.ForceUpdate();
    }

    void FinishShow()
    {
        AddButtonHandlers();
        inStartup = false;
    }

    void Close(bool animated)
    {
        if (!IsOpen)
            return;

        var dismissed = dialogDismissedDelegate;
        (IsOpen, inStartup, inShutdown, dialogDismissedDelegate) = (false, false, true, null);
        UiDialogRoot.ExcludeFromModalDepth = true; // or two that take turns would climb over each other, past the camera
        UIUtility.RemoveClickEvent(Host, OnClick);
        MenuController.Instance.Alive?.PopBackButtonDelegate(OnAndroidBackButtonI);
        RemoveButtonHandlers();

        // A dialog whose scene was hidden gets no steps in which to fade.
        if (animated && Showing)
            Animate(show: false, DefFadeDuration, FinishHide);
        else
            FinishHide();

        dismissed?.Invoke();
    }

    void FinishHide()
    {
        var faderSlot = backgroundFaderSlot;
        (inShutdown, userUpdateDelegate, backgroundFaderSlot) = (false, null, -1);
        MenuController.Instance.Alive?.UIHelper.HideFader(faderSlot);

        UiDialogRoot.Modal = false;
        OnShutDown();
        if (IsOpen)
            return; // it has shown itself again

        SwitchOff();
        OnHidden();
    }

    void SwitchOff()
    {
        UiDialogRoot.Deactivate(setActiveState: false);
        Host.Active = false;
    }

    void OnAndroidBackButtonI()
    {
        if (!inStartup && !inShutdown)
            OnAndroidBackButton();
    }

    void OnClick(Vector2 clickPosition)
    {
        if (!UIRoot.IsAnyFloating()) // beside a tip, the click was meant for that
            OnAndroidBackButtonI();
    }
}
