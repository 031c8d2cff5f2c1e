/*
 * Keeps the chat button on the left edge and slides the chat window in and out behind it. Each
 * step runs Populate, which moves the slide along, decides whether the section may be seen,
 * updates the chat and follows the lessons. Opening goes through OpenWindow, which for a cartel
 * member first asks the server, and then SlideIn; closing goes through CloseWindow, and both of
 * its ways end in OnChatWindowHidden. Bind must have run before the button or the window is used,
 * so Enable and OnStarted both call it. The static methods look the strip up first and leave
 * things alone when there is none.
 */
namespace Dravon;

/// <summary>The strip on the left: the chat button with its badge, and the window that slides in behind it.</summary>
public sealed class ModalLeftStripDialog : StripDialog
{
    const float SlideSeconds = 0.15f, OffScreenOffset = -550;

    readonly ChatWindow chatWindow = new();
    readonly XUIButton buttonChat = new();
    readonly XUIElementTransitionHelper chatTransitionHelper = new();
    /// <summary>
    /// Holds chatButtonIsActive as it was before each ShowChatButton. From a hidden button, two
    /// calls push false and then true; the first hide pops true and the button stays, the second
    /// pops false and it goes.
    /// </summary>
    readonly Stack<bool> stateStackIsChatActive = [];
    UIElement? uiElementChatSection, uiElementChatButtonScaler;
    /// <summary>
    /// Set from OpenWindow until ReleaseCancelButton, even where the slide has not begun.
    /// IsChatWindowActive relies on this to count the wait for the server as open.
    /// </summary>
    UIButton? buttonCancel;
    NotificationIcon? chatNotification;
    /// <summary>
    /// Minus one means that no fader is held; zero and above is the slot that has to be given back
    /// to HideFader.
    /// </summary>
    int backgroundFaderSlot = -1;
    bool chatButtonIsActive;
    bool bound;

    /// <summary>Counts the closings: an opening that still waits for the server gives up when it has changed.</summary>
    int closings;

    /// <summary>
    /// The tab is static and so outlives the strip; without the reset a wish from before would open
    /// the window afterwards.
    /// </summary>
    static ModalLeftStripDialog() => GameLoop.OnReset(() => AutoShowChatTab = ChatWindow.ActiveTab.None);

    /// <summary>The tab on which the window opens by itself when a screen next shows the chat button.</summary>
    public static ChatWindow.ActiveTab AutoShowChatTab { get; set; } = ChatWindow.ActiveTab.None;

    public static UIElement? ChatButton => GetDialog().Alive?.buttonChat.GetUIButton();

    protected override int RequiredZIndex => 90;

    public static UIRoot? GetUIRoot() => CommonElements?.UiElement_leftStrip as UIRoot;

    public static ModalLeftStripDialog? GetDialog() => GetUIRoot().Alive?.Get<ModalLeftStripDialog>();

    public static void Enable()
    {
        if (GetDialog().Alive is not { } strip)
            return;

        UIHelper.ShowRoot(strip.UiDialogRoot);
        // Puts the strip back at its own depth, whatever a promotion had left there. The saved
        // depths stay on their stack.
        strip.Depth = strip.RequiredZIndex;
        strip.Bind();
    }

    public static void Disable() => GetUIRoot().Alive?.Host.Active = false;

    public static void SetLayer(int layer) => GetUIRoot().Alive?.Layer = layer;

    public static void PromoteDepth(int newDepth) => GetDialog().Alive?.PushDepth(newDepth);

    public static void RevertDepth() => GetDialog().Alive?.PopDepth();

    /// <summary>Each call needs its <see cref="HideChatButton"/>.</summary>
    public static void ShowChatButton()
    {
        if (GetDialog().Alive is not { } strip)
            return;

        // The old state must be pushed before the next line overwrites it.
        strip.stateStackIsChatActive.Push(strip.chatButtonIsActive);
        strip.chatButtonIsActive = true;
        (var tab, AutoShowChatTab) = (AutoShowChatTab, ChatWindow.ActiveTab.None);
        // The wish was cleared as it was read, so it opens the window once. Without a strip the
        // method has returned earlier, and the wish is kept for the next call.
        if (tab != ChatWindow.ActiveTab.None)
            ShowChatWindow(tab);
    }

    public static void HideChatButton()
    {
        if (GetDialog().Alive is not { } strip)
            return;

        // An empty stack counts as false, so one hide too many leaves the button hidden instead of
        // throwing.
        strip.chatButtonIsActive = strip.stateStackIsChatActive.TryPop(out var wanted) && wanted;
        // The window goes at once even if the button stays for the screen beneath.
        strip.CloseWindow(immediately: true);
    }

    public static void ShowChatWindow(ChatWindow.ActiveTab tab)
    {
        if (GetDialog().Alive is not { } strip)
            return;

        // OpenWindow takes no tab, so the choice has to be made before it is called.
        ChatWindow.SetDefaultTab(tab);
        strip.OpenWindow();
    }

    public static void HideChatWindow() => GetDialog().Alive?.CloseWindow(immediately: true);

    /// <summary>From the tap that opens it, although its cartel may have to be fetched first, until it has slid out.</summary>
    public static bool IsChatWindowActive() =>
        GetDialog().Alive is { } strip && (strip.buttonCancel != null || strip.chatWindow.GetIsActive());

    /// <summary>The front end is left. Who comes back from a raid has other things to look at than the chat.</summary>
    public static void Shutdown()
    {
        AutoShowChatTab = ChatWindow.ActiveTab.None;
        GetDialog().Alive?.chatWindow.Shutdown();
    }

    public void Populate()
    {
        chatTransitionHelper.Update();
        // A screen asking for the button is not enough: until the lesson is learnt the whole
        // section stays inactive, and UpdateChat is not run.
        var available = chatButtonIsActive && Lesson.EnterName.IsLearnt;
        uiElementChatSection.Alive?.Host.Active = available;
        if (available)
            UpdateChat();
        FollowLesson();
    }

    protected override void OnStarted() => Bind();

    protected override void OnStep() => Populate();

    /// <summary>
    /// Runs its body once, whichever of Enable and OnStarted comes first. A second pass would
    /// install the handlers and add the transition again.
    /// </summary>
    void Bind()
    {
        if (bound)
            return;

        bound = true;
        var button = Host.Need<UIButton>("Button: Chat");
        buttonChat.Bind(button, OnButtonChat, XUIButton.StateType.AnimateImageBrightnessAndScale);
        buttonChat.InstallEventHandlers();
        uiElementChatButtonScaler = button.Alive?.Host.Below<UIElement>("Grid: Scaler");
        chatNotification = new NotificationIcon(Host.Below<UIElement>("Notify Icon"));
        chatWindow.Bind(this, Host.Need<UIElement>("Grid: Chat Dialog"));

        uiElementChatSection = Host.Below<UIElement>("Grid: Chat Section");
        // Inactive until Populate finds the chat available.
        uiElementChatSection.Alive?.Host.Active = false;
        // The two callbacks finish what the slide began: the window is filled only when it has
        // arrived, and hidden only when it has left.
        chatTransitionHelper.Add(new XUIElementTransitionHelper.Item(
            uiElementChatSection, XUIElementTransitionHelper.Orientation.Horizontal, SlideSeconds,
            OffScreenOffset, offScreenDelay: 0, OnChatWindowHidden,
            onScreenOffset: 0, onScreenDelay: 0, OnChatWindowShown,
            actionTransition: null, EasingFunctions.EaseType.CircEaseIn, EasingFunctions.EaseType.CircEaseOut));
        chatTransitionHelper.SetOffScreen();
    }

    void UpdateChat()
    {
        ChatCartelManager.Instance.DoUpdate();
        ChatInboxManager.Instance.DoUpdate();
        // Unseen inbox entries take precedence over the cartel. With 2 unseen the icon is Red and
        // Update gets true; with none unseen but something pending in the cartel it is Green and
        // still gets true; with neither, Update gets false.
        var unseen = ChatInboxManager.Instance.GetUnseenCount() > 0;
        chatNotification?.SetNotifyType(unseen ? NotificationIcon.NotifyType.Red : NotificationIcon.NotifyType.Green);
        chatNotification?.Update(unseen || ChatCartelManager.Instance.GetHasPending());
        if (chatWindow.GetIsActive())
            chatWindow.Update();
    }

    void OnButtonChat(UIControl control)
    {
        if (!MenuController.IsOnAScreen)
            return;

        if (chatWindow.GetIsActive())
            CloseWindow(immediately: false);
        else
            OpenWindow();
    }

    void OnButtonCancel(UIControl control) => CloseWindow(immediately: false);

    void OpenWindow()
    {
        // Lets go of the button of an earlier opening, so that OnButtonCancel is not subscribed
        // twice.
        ReleaseCancelButton();
        buttonCancel = Host.Below<UIButton>("Button:Cancel");
        if (buttonCancel != null)
        {
            buttonCancel.Visibility = UIElement.VisibilityType.Visible;
            buttonCancel.OnReleaseEvent += OnButtonCancel;
        }

        // Members see their cartel's data fresh from the server; for others there is nothing to
        // fetch, and the window slides in at once.
        if (CartelHelpers.GetIsPlayerCartelValid())
            MenuController.Instance.StartCoroutine(RefreshCartelThenSlideIn());
        else
            SlideIn();
    }

    /// <summary>
    /// Asks for the membership and then for the cartel's data, one after the other. The variable
    /// request is replaced for the second call, so the checks on Failed further down concern the
    /// last request made.
    /// </summary>
    Steps RefreshCartelThenSlideIn()
    {
        // Remembered before the first wait. If it was 4 and CloseWindow runs meanwhile, closings
        // is 5 when the replies are in, and the window does not slide in.
        var closingsBefore = closings;
        UIHelper.ShowServerWaitDialog(-1);
        var (profile, request) = (ProfileManager.Instance, new ServerWait());
        profile.RequestCartelMember(request.Done);
        yield return request;
        // Asked again because the reply may have changed the membership; the CartelUID used below
        // needs a valid cartel.
        if (!request.Failed && CartelHelpers.GetIsPlayerCartelValid())
        {
            request = new ServerWait();
            profile.RequestCartelData(profile.GetProfile().CartelUID!, request.Done);
            yield return request;
        }

        if (!request.Failed && closings == closingsBefore)
            SlideIn();
        // Reached after success, failure and a closing alike, so the wait dialog does not stay up.
        UIHelper.DismissServerWaitDialog();
        if (!request.Failed)
            yield break;

        // The window has not slid in, so nothing else would release the button, and
        // IsChatWindowActive would go on returning true.
        ReleaseCancelButton();
        ServerErrorHandler.ProcessServerError();
    }

    void SlideIn()
    {
        chatWindow.Show();
        chatTransitionHelper.TransitionOnScreen();
        // One fader serves until the window is hidden. Asking for another would overwrite the
        // slot, and the first could no longer be hidden.
        if (backgroundFaderSlot >= 0)
            return;

        // One below the strip's usual depth: with the root at 0 this is 0 + 90 - 1 = 89. A
        // promoted depth is not taken into account.
        var justBehind = UiDialogRoot.ZIndex + RequiredZIndex - 1;
        backgroundFaderSlot =
            MenuController.Instance.UIHelper.ShowFader(Layers.User_QORUI, justBehind, useDarkFader: false);
    }

    internal void CloseWindow(bool immediately)
    {
        // Counted first and on both ways, so that an opening still waiting for its replies is
        // called off too.
        closings++;
        ReleaseCancelButton();
        if (immediately)
        {
            chatTransitionHelper.SetOffScreen();
            // Called directly, so window, button and fader are back in their resting state when
            // the caller goes on. HideChatButton also comes here when the window was never open.
            OnChatWindowHidden();
            return;
        }

        // Here OnChatWindowHidden follows only when the slide is over. Until then the window still
        // counts as active.
        chatTransitionHelper.TransitionOffScreen();
        MenuMode_MainMenu.CheckForLessons();
    }

    void ReleaseCancelButton()
    {
        if (buttonCancel == null)
            return;

        buttonCancel.Visibility = UIElement.VisibilityType.Collapsed;
        buttonCancel.OnReleaseEvent -= OnButtonCancel;
        buttonCancel = null;
    }

    void OnChatWindowShown()
    {
        chatWindow.Populate();
        // A scale of -1 across mirrors the button while the window is out; OnChatWindowHidden
        // turns it back.
        uiElementChatButtonScaler.Alive?.Scale = new Vector2(-1, 1);
    }

    void OnChatWindowHidden()
    {
        uiElementChatButtonScaler.Alive?.Scale = Vector2.One;
        chatWindow.Hide();
        // Closing may happen with no fader held, and the slot is reset below so that it is not
        // given back twice.
        if (backgroundFaderSlot >= 0)
            MenuController.Instance.UIHelper.HideFader(backgroundFaderSlot);
        backgroundFaderSlot = -1;
    }

    /// <summary>The chat button, then the tab, then the first cartel.</summary>
    public static HandSpot? SpotFor(Lesson lesson)
    {
        if (GetDialog().Alive is not { } strip || (lesson != Lesson.JoinCartel && lesson != Lesson.InboxRewards))
            return null;
        // While the window is closed, either lesson has to begin at the chat button.
        if (!strip.chatWindow.GetIsActive())
            return new(strip.buttonChat.GetUIButton(), UITutorialArrow.Position.Right);

        // With JoinCartel and another tab open, the hand points at the Cartel tab; once that tab
        // shows, at the first cartel's button.
        var tab = lesson == Lesson.JoinCartel ? ChatWindow.ActiveTab.Cartel : ChatWindow.ActiveTab.Rewards;
        return new(
            ChatWindow.GetTab() == tab ? strip.chatWindow.GetFirstCartelButton() : strip.chatWindow.GetTabButton(tab),
            UITutorialArrow.Position.Below);
    }

    void FollowLesson()
    {
        if (!chatWindow.GetIsActive())
            return;

        // Having the rewards tab open is enough to end its lesson. For the cartel lesson the order
        // of the conditions matters: CheckAndSetDone also sets the mark, so it is asked last, when
        // the lesson is current and there is a cartel button to point at. Asked earlier, it would
        // use up the mark with no dialog shown.
        var tab = ChatWindow.GetTab();
        if (tab == ChatWindow.ActiveTab.Rewards)
            Lesson.InboxRewards.End();
        else if (tab == ChatWindow.ActiveTab.Cartel
            && Lesson.JoinCartel.IsCurrent && chatWindow.GetFirstCartelButton() != null
            && !TutorialEventManager.Instance.CheckAndSetDone("doneJoinCartel1"))
            TutorialDialog.DoJoinCartel1();
    }
}
