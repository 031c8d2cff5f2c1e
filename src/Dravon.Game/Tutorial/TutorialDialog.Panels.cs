namespace Dravon;

// The elements, and how they are set up for a plain line or a question.
public partial class TutorialDialog
{
    const string ChatMessagePrefix = "<#433B2C>";
    const int TutorialZIndex = 150, BubbleZIndex = 10;
    const float CharacterScale = 50, CharacterPose = 2;

    readonly XUIButton buttonFullScreen = new(), buttonYes = new(), buttonNo = new();
    XUIButton[] buttons = [];
    Side[] sides = [];
    UIRoot uiDialogRoot = null!;
    UIGrid? uiGridFader;
    UIBorder? curtain;
    UIGrid uiGridYesNo = null!;
    TimelineController timelineController = null!;
    Camera uiOnboardingCharsCamera = null!;
    bool bound;

    /// <summary>The side that speaks.</summary>
    int tutorialCharacter;

    /// <summary>The skin that is still to be loaded. Time stands still until it has been asked for.</summary>
    string? createCharacter;

    string[] dialogMsgs = [];
    int dialogMsgIndex;
    bool selectionDialog, yesNoEnabled;
    Action? onComplete, onLastLine, onYes, onNo;

    /// <summary>What the bubble shows.</summary>
    public string PageText => sides[tutorialCharacter].Message.Text.Replace(ChatMessagePrefix, "", StringComparison.Ordinal);

    /// <summary>A page stands, and neither an answer nor a text is asked for.</summary>
    public bool WaitsForTap => GetGMode() == GMode.OnScreen && buttonFullScreen.IsEnabled();

    bool OnLastPage => dialogMsgIndex >= dialogMsgs.Length - 1;

    /// <summary>The dialog is switched off until its first line, so its start comes too late for that.</summary>
    public void Bind()
    {
        if (bound)
            return;

        bound = true;
        uiDialogRoot = Get<UIRoot>()!;
        uiGridFader = Host.Need<UIGrid>("Grid:DialogFade");
        curtain = Host.Need<UIBorder>("Border:DialogFade");
        LiftCurtain();
        uiGridYesNo = Host.Need<UIGrid>("Grid:SpeechButtons");
        timelineController = Host.Need<TimelineController>("Timeline Controller");
        uiOnboardingCharsCamera = Host.Need<Camera>("OnboardingCharsCamera");
        sides = [new(Host.Need<UIGrid>("Grid:Dialog"), ""), new(Host.Need<UIGrid>("Grid:DialogEnemy"), "Enemy")];

        foreach (var side in sides)
            side.Button.Bind(side.Panel.Host.Need<UIButton>("Button:Dialog"), OnClickButton, XUIButton.StateType.Unknown);
        buttonFullScreen.Bind(Host.Need<UIButton>("FullScreenButton"), OnClickButton, XUIButton.StateType.Unknown);
        buttonYes.Bind(Host.Need<UIButton>("Button:Yes"), _ => Answer(onYes));
        buttonNo.Bind(Host.Need<UIButton>("Button:No"), _ => Answer(onNo));
        BindInput();
        BindReward();
        buttons =
            [sides[0].Button, sides[1].Button, buttonFullScreen, buttonYes, buttonNo, buttonInputText, buttonInputAction];
    }

    /// <summary>For a dialog that answers to a press anywhere, with a sound of its own.</summary>
    protected void SilenceButtons() => Array.ForEach(buttons, button => button.SetClickSFX(XUIButton.SFX.None));

    /// <summary>Shows one line. With both captions it ends in a question.</summary>
    /// <param name="completeAction">Runs at a tap on the last page.</param>
    /// <param name="scrollOn">False if the character is there already.</param>
    /// <param name="delay">-1 for the usual.</param>
    public void OpenTutorialDialog_Character(
        string msg, int characterSkinIndex, string skinID, Action? completeAction, bool scrollOn, float delay,
        string? yesMsg, string? noMsg)
    {
        SetCharacter(characterSkinIndex);
        if (scrollOn)
            DismissDialogI();

        if (string.IsNullOrEmpty(yesMsg) || string.IsNullOrEmpty(noMsg))
            InvokeDialog(TextManager.Tokenise(msg));
        else
            InvokeDialogSelection(TextManager.Tokenise(msg), yesMsg, noMsg);

        if (skinID.Length > 0)
            createCharacter = skinID;
        onComplete = completeAction;

        delay = delay == -1 ? UsualDelay : delay;
        SetGMode(!scrollOn ? GMode.BubbleOn : delay > 0 ? GMode.ScrollOnDelay : GMode.ScrollOn);
        if (GetGMode() == GMode.ScrollOnDelay)
            gModeTimer = delay;
    }

    /// <summary>Turns the page, or ends the line. The back key does the same.</summary>
    protected void OnClickDialog()
    {
        if (GetGMode() is not (GMode.None or GMode.OnScreen))
            return;

        CollectOfferedReward();
        if (OnLastPage)
        {
            onComplete?.Invoke();
        }
        else
        {
            dialogMsgIndex++;
            SetGMode(GMode.BubbleOff);
        }
    }

    protected virtual void OnClickButton(UIControl button) => OnClickDialog();

    void SetCharacter(int characterIndex)
    {
        tutorialCharacter = characterIndex;
        for (var i = 0; i < sides.Length; i++)
            sides[i].Panel.SetDrawn(i == characterIndex);
    }

    void InvokeDialog(string text)
    {
        rewardID = null;
        Prepare(text, question: false);
        Say(ExtractReward(dialogMsgs.FirstOrDefault() ?? ""));
        PlaceBubble(GetDefaultLayer(), BubbleZIndex);
    }

    void InvokeDialogSelection(string text, string yesMsg, string noMsg)
    {
        Prepare(text, question: true);
        Say(dialogMsgs.FirstOrDefault() ?? "");
        PlaceBubble(Layers.User_UIBluescreen, 0);
        buttonYes.SetText(TextManager.Msg(yesMsg));
        buttonNo.SetText(TextManager.Msg(noMsg));
        yesNoEnabled = true;
        if (OnLastPage)
            EnableSelection();
    }

    /// <summary>What all kinds of line have in common.</summary>
    void Prepare(string text, bool question)
    {
        (dialogMsgs, dialogMsgIndex) = (ConversationText.ParseMessage(text), 0);
        (selectionDialog, onLastLine, onScrollOff) = (question, null, null);
        uiGridReward.SetShown(false);
        uiGridInput.SetDrawn(false);
        uiGridYesNo.SetShown(false);

        ShowDialogWithoutFader(true);
        StandAside(false);
        TakeScreen(true);
        foreach (var button in buttons)
        {
            button.RemoveEventHandlers();
            button.InstallEventHandlers();
        }

        EnableTaps(true);
        ReleaseCharacters();
        createCharacter = Tunables.OnboardingDefaultSkins.FirstOrDefault();
    }

    /// <summary>All touches, and the back key.</summary>
    void TakeScreen(bool take)
    {
        PopBackButtonDelegate(OnClickDialog);
        uiDialogRoot.Modal = take;
        if (!take)
            return;

        PushBackButtonDelegate(OnClickDialog);
        uiDialogRoot.ForceUpdate();
        uiDialogRoot.ZIndex = TutorialZIndex;
    }

    void EnableSelection()
    {
        uiGridInput.SetDrawn(false);
        uiGridYesNo.SetShown(true);
        (yesNoEnabled, onLastLine) = (true, null);
        EnableTaps(false);
        PlaceBubble(Layers.User_QORUI, BubbleZIndex);
    }

    void EnableTaps(bool enabled)
    {
        buttonFullScreen.EnableButton(enabled);
        buttonFullScreen.GetUIButton()!.SaysYes = enabled; // or else Enter would not reach the answers
        foreach (var side in sides)
            side.Button.EnableButton(enabled);
    }

    void PlaceBubble(Layers layer, int depth)
    {
        var bubble = sides[tutorialCharacter].Bubble;
        bubble.Host.SetLayer((int)layer, below: true);
        bubble.ZIndex = depth;
    }

    void Say(string page) => sides[tutorialCharacter].Message.Text = ChatMessagePrefix + page;

    void TurnPage()
    {
        Say(ExtractReward(dialogMsgs[dialogMsgIndex]));
        Audio.Post("Hud/Tutorial_TextBubbleAppear");
        if (selectionDialog && OnLastPage)
            EnableSelection();
        SetGMode(GMode.BubbleOn);
    }

    void Answer(Action? answer)
    {
        if (!yesNoEnabled || answer == null)
            return;

        yesNoEnabled = false;
        CloseTutorialDialogV(answer);
    }

    void CreateCharacter(string skinID)
    {
        uiOnboardingCharsCamera.Host.Active = true;
        var side = sides[tutorialCharacter];
        if (!side.Viewer.Host.ActiveInHierarchy)
            return;

        createCharacter = null;
        side.Viewer.SetSkin(skinID, colourSet: null, weaponID: null, _ =>
        {
            side.Viewer.SetSkinScale(new Vector3(CharacterScale));
            side.Viewer.SetSkinRotation(Vector3.Zero);
            side.Viewer.SetSkinLayer((int)Layers.User_OnboardingChars, recursive: true);
            side.Viewer.SetWeaponPose(CharacterPose, random: 0);
            if (GetGMode() == GMode.ScrollOnDelay)
                side.Show(false);
            else
                side.Enter(left: side == sides[0]); // it has missed its cue
            side.Viewer.SetTutorialShaderKeywords();
        });
    }

    void ReleaseCharacters()
    {
        foreach (var side in sides)
            side.Viewer.Release();
    }

    void ShowDialogWithoutFader(bool show) => Host.Active = show;

    void LiftCurtain() => curtain.Alive?.VertexColour = Colour.White with { A = 0 };

    void MoveCurtain(bool down)
    {
        var alpha = Maths.MoveTowards(curtain!.VertexColour.A, down ? 1 : 0, Clock.Delta / CurtainSeconds);
        if (alpha != curtain.VertexColour.A)
            curtain.VertexColour = Colour.White with { A = alpha };
    }

    void DismissDialogI()
    {
        TakeScreen(false);
        uiOnboardingCharsCamera.Host.Active = false;
    }

    /// <summary>One half of the stage: a character and its bubble.</summary>
    sealed class Side(UIGrid panel, string prefix)
    {
        /// <summary>Steps until the character shows: by then its panel is on the way.</summary>
        int visibilityDelay;

        public UIGrid Panel => panel;

        public UIGrid Bubble { get; } = panel.Host.Need<UIGrid>($"Grid:{prefix}AnimatedBubble");

        public UITextBlock Message { get; } = panel.Host.Need<UITextBlock>($"TextBlock: {prefix}Prompt");

        UITextBlock CallOn { get; } = panel.Host.Need<UITextBlock>($"TextBlock: {prefix}GoOn");

        public CharacterViewer Viewer { get; } = panel.Host.Need<CharacterViewer>("CharacterViewer");

        public XUIButton Button { get; } = new();

        public void Show(bool visible)
        {
            visibilityDelay = 0;
            Viewer.SetVisibility(visible);
        }

        public void Enter(bool left)
        {
            visibilityDelay = 1;
            Viewer.SetTutorialTrigger(left);
        }

        /// <param name="callOn">The page waits to be turned.</param>
        public void Update(bool callOn)
        {
            CallOn.SetDrawn(callOn);
            if (visibilityDelay > 0 && --visibilityDelay == 0)
                Show(true);

            // The figure is a model in a panel, and grows with the window as that does.
            var scale = new Vector3(UIManager.DefinitionScalar);
            if (Viewer.Transform.LocalScale != scale)
                Viewer.Transform.LocalScale = scale;
        }
    }
}
