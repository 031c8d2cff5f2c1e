using static Dravon.UIElement;

namespace Dravon;

/// <summary>The guides' conversations with the player: a character scrolls on, speaks its pages and scrolls off.</summary>
/// <remarks>What they say and when is in the files of the lessons: Island, Missions, Harbour, Squad, Hints, Nags.</remarks>
[StepOrder(700)] // after all who ask whether it is active: between two lines it is not, until the routines have run
public partial class TutorialDialog : Script
{
    const string FrontEndDialog = "UIRoot:TutorialDialog";
    const float UsualDelay = 0.5f, SwapDelay = 0.05f; // before the first speaker, and between two
    const float ScrollOnSeconds = 0.65f, ScrollOffSeconds = 0.35f, BubbleSeconds = 0.3f, CurtainSeconds = 0.4f;
    const int InputSlide = -300;

    /// <summary>A page or a card that nobody turns for so long says that it waits.</summary>
    public const float SecondsToCallOn = 1.5f;

    static GMode gMode;

    float gModeTimer;
    double onScreenSince;
    Action? onScrollOff;
    bool standsAside;

    /// <summary>Another speaker follows, and the screen stays dark until then.</summary>
    bool anotherFollows;

    /// <summary>The newest conversation, while it runs. Only it may go on, show the arrow and hide the dialog.</summary>
    object? conversation;

    static TutorialDialog() => GameLoop.OnReset(() => gMode = GMode.None);

    public enum GMode { None, WaitMainMenu, ScrollOnDelay, ScrollOn, ScrollOff, BubbleOn, BubbleOff, OnScreen }

    static TutorialDialog? Dialog => FindDialogObject(FrontEndDialog);

    static TutorialEventManager Lessons => TutorialEventManager.Instance;

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>True from the first line's delay until the last line has scrolled off.</summary>
    public static bool IsActiveCheap() => gMode != GMode.None;

    /// <summary>Also finds one that is switched off.</summary>
    public static TutorialDialog? FindDialogObject(string dlgName) =>
        Array.Find(SceneObject.All<TutorialDialog>(), dialog => dialog.Host.Name == dlgName);

    /// <param name="conversation">A text key, as are the captions of the two answers to its last line.</param>
    /// <param name="yesAction">An answer's action runs when the line has scrolled off, before the finish.</param>
    public static void OpenTutorialConversation(
        string conversation, Action? onFinish = null, float initialDelay = UsualDelay,
        string? yesMsg = null, string? noMsg = null, Action? yesAction = null, Action? noAction = null) =>
        Dialog.Alive?.OpenTutorialConversationI(conversation, onFinish, initialDelay, yesMsg, noMsg, yesAction, noAction);

    /// <param name="conversation">A text or key for each line. The right side speaks first.</param>
    public static void ShowCharacterConversation(string[] conversation, Action? onFinish)
    {
        if (Dialog.Alive is not { } dialog)
            return;

        dialog.StartRoutine(dialog.ShowCharacterConversation_Async(conversation, onFinish, 1, UsualDelay, null, null));
        SetDefaultDialogLayers();
    }

    /// <param name="closedAction">Runs when the line has scrolled off; at once if there is none.</param>
    public static void CloseTutorialDialog(Action? closedAction)
    {
        if (Dialog.Alive is not { } dialog || !IsActiveCheap())
        {
            closedAction?.Invoke();
            return;
        }

        dialog.SetGMode(GMode.ScrollOff);
        dialog.onScrollOff = closedAction;
    }

    /// <summary>Ends the line at once. A conversation goes on with its next.</summary>
    public static void ForceCloseTutorialDialog()
    {
        if (IsActiveCheap())
            Dialog.Alive?.EndLine();
    }

    public static void DismissDialog(string dlgName)
    {
        if (FindDialogObject(dlgName).Alive is not { bound: true } dialog)
            return;

        dialog.DismissDialogI();
        Array.ForEach(dialog.buttons, button => button.RemoveEventHandlers());
    }

    public static void SetDefaultDialogLayers() =>
        Dialog.Alive?.uiGridFader.Alive?.Host.SetLayer((int)Layers.User_QORUI, below: true);

    /// <inheritdoc cref="OpenTutorialConversation"/>
    public void OpenTutorialConversationI(
        string conversation, Action? onFinish = null, float initialDelay = UsualDelay,
        string? yesMsg = null, string? noMsg = null, Action? yesAction = null, Action? noAction = null)
    {
        var pieces = ConversationText.Pieces(TextManager.Msg(BeginTopic(conversation)));
        (onYes, onNo) = (yesAction, noAction);
        StartRoutine(ShowCharacterConversation_Async(pieces, onFinish, 0, initialDelay, yesMsg, noMsg));
        SetDefaultDialogLayers();
        TutorialEventManager.ResetNagInterval();
    }

    public Steps ShowCharacterConversation_Async(
        string[] pieces, Action? onFinish, int startSide, float initialDelay, string? yesMsg, string? noMsg)
    {
        Bind();
        if (pieces.Length == 0)
        {
            ShowDialogWithoutFader(false);
            yield break;
        }

        var own = conversation = new object();
        UITutorialArrow.SetVisibility(VisibilityType.Hidden);
        var lines = ConversationText.Script(pieces, startSide);
        for (var i = 0; i < lines.Count && conversation == own; i++)
        {
            var (done, last) = (false, i == lines.Count - 1);
            var untilDone = () => Wait.While(() => !done && IsActiveV() && conversation == own);
            OpenTutorialDialog_Character(
                lines[i].Text, lines[i].Side, lines[i].SkinID, () => done = true, scrollOn: true,
                i == 0 ? initialDelay : SwapDelay, last ? yesMsg : null, last ? noMsg : null);
            yield return untilDone();

            (done, anotherFollows) = (false, !last);
            if (conversation == own)
                CloseTutorialDialogV(() => done = true);
            yield return untilDone();
        }

        if (conversation == own)
        {
            conversation = null;
            UITutorialArrow.SetVisibility(VisibilityType.Visible);
            ShowDialogWithoutFader(false);
        }
        else if (conversation == null)
        {
            yield break; // the screen has gone from under it
        }
        else
        {
            yield return Wait.While(() => conversation != null);
        }

        if (this != null)
            onFinish?.Invoke();
    }

    public virtual GMode GetGMode() => gMode;

    public virtual bool IsActiveV() => IsActiveCheap();

    public void SetGMode(GMode mode)
    {
        var side = sides[tutorialCharacter];
        switch (mode)
        {
            case GMode.None:
                gModeTimer = 0;
                break;
            case GMode.ScrollOnDelay:
                Play("scrollon", UsualDelay);
                timelineController.GetTimeModifierComponent().TimeScale = 0;
                side.Show(false);
                break;
            case GMode.ScrollOn:
                Play("scrollon", ScrollOnSeconds);
                side.Enter(left: tutorialCharacter == 0);
                Audio.Post("Hud/Tutorial_CharacterAppear");
                break;
            case GMode.ScrollOff:
                Play("scrolloff", ScrollOffSeconds);
                side.Viewer.SetExitTutorialTrigger();
                break;
            case GMode.BubbleOn:
                Play("bubbleon", BubbleSeconds);
                break;
            case GMode.BubbleOff:
                Play("bubbleoff", BubbleSeconds);
                break;
        }

        SetGModeV(mode);
    }

    protected override void OnStarted() => Bind();

    protected override void OnStep()
    {
        var mode = GetGMode();
        if (GameFlowController.ForceRestart && mode is not (GMode.None or GMode.ScrollOff))
        {
            CloseTutorialDialogV(null);
            return;
        }

        MoveCurtain(mode is GMode.ScrollOn or GMode.OnScreen or GMode.BubbleOff or GMode.BubbleOn || anotherFollows);
        if (createCharacter != null)
        {
            CreateCharacter(createCharacter);
            return;
        }

        var waits = WaitsForTap && Clock.Now - onScreenSince > SecondsToCallOn;
        foreach (var side in sides)
            side.Update(callOn: waits);

        StandAside(mode == GMode.ScrollOnDelay && MainMenuIsProcessingOverlay());
        if (gModeTimer <= 0 || standsAside)
            return;

        gModeTimer = MathF.Max(0, gModeTimer - Clock.Delta);
        if (gModeTimer == 0)
            OnTimeUp(mode);
        else if (mode == GMode.ScrollOff && uiGridInput.Visibility == VisibilityType.Visible)
            SetInputMargin((int)((1 - (gModeTimer / ScrollOffSeconds)) * InputSlide));
    }

    /// <summary>The mode outlives the dialog, and would hold back all lessons and prompts for good.</summary>
    protected override void OnDisabled()
    {
        LiftCurtain();
        if (!IsActiveV())
            return;

        (conversation, onScrollOff, createCharacter, anotherFollows) = (null, null, null, false);
        TakeScreen(false);
        SetGMode(GMode.None);
        UITutorialArrow.SetVisibility(VisibilityType.Visible);
    }

    protected virtual void SetGModeV(GMode mode) => gMode = mode;

    protected virtual void PushBackButtonDelegate(MenuController.BackButtonDelegate del) =>
        MenuController.Instance.PushBackButtonDelegate(del);

    protected virtual void PopBackButtonDelegate(MenuController.BackButtonDelegate del) =>
        MenuController.CachedInstance.Alive?.PopBackButtonDelegate(del);

    protected virtual bool MainMenuIsProcessingOverlay() =>
        MenuMode_MainMenu.IsGreeting || Unasked.IsShowing(Unasked.Turn.LevelUp);

    protected virtual Layers GetDefaultLayer() => Layers.User_UIBluescreen;

    protected virtual void StartRoutine(Steps routine) => MenuController.Instance.StartCoroutine(routine);

    protected virtual void CloseTutorialDialogV(Action? closedAction) => CloseTutorialDialog(closedAction);

    /// <summary>Tells the analytics, and gives the key of the text for this player's kind of introduction.</summary>
    static string BeginTopic(string key)
    {
        var own = $"{key}_{Lessons.OnBoardingSet}";
        AnalyticsDataManager.Instance.SetGamePoint(own, "", 0, 0, "");
        return TextManager.GetHasMessage(own) ? own : key;
    }

    /// <summary>A line that waits for another dialog shows nothing yet, and must not take that one's touches.</summary>
    void StandAside(bool aside)
    {
        if (aside == standsAside)
            return;

        standsAside = aside;
        uiDialogRoot.Children[0]!.SetDrawn(!aside);
        if (GetGMode() != GMode.None)
            TakeScreen(!aside);
    }

    void Play(string range, float seconds)
    {
        timelineController.Host.Active = true;
        timelineController.GetTimeModifierComponent().TimeScale = 1;
        timelineController.PlayRange(tutorialCharacter == 0 ? range : $"Enemy{range}", forceUpdate: true);
        gModeTimer = seconds;
    }

    void OnTimeUp(GMode mode)
    {
        switch (mode)
        {
            case GMode.ScrollOnDelay:
                SetGMode(GMode.ScrollOn);
                break;
            case GMode.ScrollOn or GMode.BubbleOn:
                SetGMode(GMode.OnScreen);
                onScreenSince = Clock.Now;
                if (conversation != null && !anotherFollows && dialogMsgIndex == 0)
                    Press.Renew(uiDialogRoot, unasked: true);
                if (OnLastPage)
                    onLastLine?.Invoke();
                break;
            case GMode.BubbleOff:
                TurnPage();
                break;
            case GMode.ScrollOff:
                var closed = onScrollOff; // it may open the next line
                EndLine();
                closed?.Invoke();
                break;
        }
    }

    void EndLine()
    {
        DismissDialogI();
        SetGMode(GMode.None);
        (onScrollOff, createCharacter) = (null, null);
        ReleaseCharacters();

        // Its button over the whole screen would go on taking touches.
        if (conversation == null)
            ShowDialogWithoutFader(false);
    }
}
