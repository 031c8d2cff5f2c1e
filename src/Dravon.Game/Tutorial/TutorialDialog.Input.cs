using static Dravon.UIElement;

namespace Dravon;

// A line that asks the player to type something.
public partial class TutorialDialog
{
    readonly XUIButton buttonInputText = new(), buttonInputAction = new();
    UIGrid uiGridInput = null!;
    UISystemText uiTextInputPrompt = null!;
    string inputTextPrompt = "";
    Action? onUIInput;

    /// <summary>What the player has typed.</summary>
    public string InputText { get; private set; } = "";

    /// <param name="msg">A text key. With "_NamePrompt" it labels the empty field, with "_Action" the button.</param>
    /// <param name="complete">Runs when a text is confirmed. The dialog stays until it is closed.</param>
    public static void OpenTutorialDialogInput(string msg, Action complete)
    {
        var key = BeginTopic(msg);
        if (Dialog.Alive is not { } dialog)
            return;

        dialog.Bind();
        dialog.SetCharacter(key.HasPrefix("TUTORIALDIALOG_Enemy_") ? 1 : 0);
        dialog.DismissDialogI();
        dialog.InvokeDialogInput(
            TextManager.TokenisedMsg(key), TextManager.TokenisedMsg($"{msg}_NamePrompt"),
            TextManager.TokenisedMsg($"{msg}_Action"));
        (dialog.onUIInput, dialog.onComplete) = (complete, null);
        dialog.SetGMode(GMode.ScrollOnDelay);
    }

    /// <summary>
    /// The field, and then the button that confirms what was typed there. While the player types, the caret shows where.
    /// </summary>
    public static HandSpot? SpotFor(Lesson lesson) =>
        lesson == Lesson.EnterName && Dialog.Alive is { uiGridInput.Visibility: VisibilityType.Visible } dialog
            && IsActiveCheap() && !OSKHelper.Instance.GetIsActive()
            ? new(
                (dialog.InputText.IsInvisible ? dialog.buttonInputText : dialog.buttonInputAction).GetUIButton(),
                UITutorialArrow.Position.Above)
            : null;

    void BindInput()
    {
        uiGridInput = Host.Need<UIGrid>("Grid:Input");
        uiTextInputPrompt = uiGridInput.Host.Need<UISystemText>("SystemText");
        buttonInputText.Bind(
            uiGridInput.Host.Need<UIButton>("Button: Text"), _ => OnClickInputText(),
            XUIButton.StateType.AnimateBorderColoursNotSize);
        buttonInputAction.Bind(
            uiGridInput.Host.Need<UIButton>("Button: Action"), _ => OnClickInputAction(),
            XUIButton.StateType.AnimateBorderColours);
    }

    void InvokeDialogInput(string text, string prompt, string action)
    {
        Prepare(text, question: false);
        Say(ExtractReward(dialogMsgs.FirstOrDefault() ?? ""));
        inputTextPrompt = prompt;
        buttonInputAction.SetText(action);
        onLastLine = ShowUIInput;
    }

    void ShowUIInput()
    {
        if (uiGridInput.Visibility == VisibilityType.Visible)
            return;

        SetInputMargin(0);
        uiGridInput.SetDrawn(true);
        EnableTaps(false);
        ShowIdleText();
        OnClickInputText(); // whoever is asked for a name types
    }

    void SetInputMargin(int bottom) => uiGridInput.Margin = new Thickness(0, 0, 0, bottom);

    void ShowIdleText() => uiTextInputPrompt.Text = InputText.Length > 0 ? InputText : inputTextPrompt;

    void ShowTypedText(string text)
    {
        if (!text.IsInvisible)
            Say(ExtractReward(dialogMsgs[dialogMsgIndex])); // the question, if an empty field has been complained of

        uiTextInputPrompt.Text = text;
    }

    void OnClickInputText()
    {
        if (OSKHelper.Instance.GetIsActive())
            return;

        ShowTypedText(InputText);
        OSKHelper.Instance.BeginEdit(
            uiTextInputPrompt, InputText, forceUpperCase: false, digitsOnly: false,
            Tunables.PlayerMaxNameLength, Tunables.LanguageTextEntryMaxWordLength,
            ShowTypedText, End, _ => End(InputText), Accept);

        void Accept(string text)
        {
            InputText = text;
            ShowIdleText();
        }

        // Without a name, neither Enter nor Escape ends the typing, but a restart does.
        void End(string text)
        {
            Accept(text);
            if (text.IsInvisible && GetGMode() != GMode.ScrollOff && !GameFlowController.PendingRestart)
                OnClickInputText();
        }
    }

    void OnClickInputAction()
    {
        OSKHelper.Instance.Finish(accept: true);
        InputText = InputText.Trim();
        if (GetGMode() == GMode.ScrollOff)
            return;

        if (!InputText.IsInvisible)
        {
            onUIInput?.Invoke();
            return;
        }

        Say(TextManager.Msg("TUTORIALDIALOG_EnterName_Empty"));
        Audio.Post("Hud/InsufficientFunds");
    }
}
