namespace Dravon;

/// <summary>The message box: a title, a text, and one or two buttons.</summary>
/// <remarks>Set the handlers, then invoke. A message that comes while another shows waits for its turn.</remarks>
public sealed class ModalGenericDialog() : ModalDialogBase(useBluescreenLayer: true)
{
    /// <summary>A message keeps its cards as one text, so that equal messages are equal.</summary>
    const char CardSeparator = '\n';

    XUIButton buttonAction = new();
    XUIButton buttonAction2 = new();

    readonly XUIMiniSquadCard[] miniCards = [new(), new(), new(), new()];

    /// <summary>The first one shows.</summary>
    readonly List<Message> messages = [];
    UITextBlock? uiTextBlockTitle;
    UITextBlock? uiTextBlockPrompt;
    UIGrid? uiGridButtonRow;
    UIGrid? uiGridCardRow;

    // For the next invocation. The message that shows keeps those that it came with.
    Answer onClickAction = Answer.Dismiss;
    Answer onClickAction2 = Answer.Dismiss;
    Answer onClickClose = Answer.Dismiss;

    public static ModalGenericDialog? FetchDialog() => Fetch<ModalGenericDialog>("UIRoot:GenericDialog");

    /// <summary>As the back key would: the close handler runs.</summary>
    public static void ForceCloseDialog()
    {
        var dialog = FetchDialog();
        if (dialog != null && dialog.IsOpen)
            dialog.DoAndroidBackButton();
    }

    public static void SetLayer(Layers layer) =>
        (MenuController.CommonElements?.UiElement_commonDialog as UIRoot).Alive?.Layer = (int)layer;

    /// <param name="autoDismissOnAction">Whether the dialog closes before the handler runs.</param>
    /// <param name="grave">Something is lost by it, so its button is red.</param>
    public void SetActionHandler(Action<UIControl>? handler, bool autoDismissOnAction = true, bool grave = false) =>
        onClickAction = new(handler, autoDismissOnAction, grave);

    public void SetAction2Handler(Action<UIControl>? handler, bool autoDismissOnAction2 = true) =>
        onClickAction2 = new(handler, autoDismissOnAction2);

    /// <summary>For the close button, the back key and a tap beside the dialog.</summary>
    public void SetCloseHandler(Action<UIControl>? handler, bool autoDismissOnClose = true) =>
        onClickClose = new(handler, autoDismissOnClose);

    public void InvokeDialog(
        string title, string prompt, string action,
        string[]? cards = null, Layers defaultLayer = Layers.User_UIBluescreen) =>
        Post(title, prompt, action, action2: null, cards, defaultLayer);

    /// <param name="action2">The lesser choice, which stands on the left.</param>
    public void InvokeDialog(
        string title, string prompt, string action, string action2,
        string[]? cards, Layers defaultLayer = Layers.User_UIBluescreen) =>
        Post(title, prompt, action, action2, cards, defaultLayer);

    public void SetBodyText(string text) => uiTextBlockPrompt.Alive?.Text = text;

    /// <summary>Belongs to the message that was invoked last, also if that is still waiting.</summary>
    public override void SetUserUpdateDelegate(Action? update)
    {
        if (messages is [_, .., var waiting])
            messages[^1] = waiting with { Update = update };
        else
            base.SetUserUpdateDelegate(update);
    }

    public UIButton? GetActionButton() => buttonAction.GetUIButton();

    public void DismissDialog() => DismissDialogI();

    protected override void BindElements()
    {
        uiTextBlockTitle = Host.Need<UITextBlock>("TextBlock:Title");
        uiTextBlockPrompt = Host.Need<UITextBlock>("TextBlock:Prompt");
        uiGridButtonRow = Host.Need<UIGrid>("Grid: Buttons Row");
        uiGridCardRow = Host.Need<UIGrid>("Grid: Cards");
        foreach (var (index, tile) in miniCards.Index())
        {
            tile.Bind(Host.Need($"Card {index + 1}"));
            tile.EnabledPreviewOnClick();
            tile.EnabledPreviewOnPressureTouch();
        }

        BindCloseButton();
        buttonAction = BindButton("Button: Action", OnClickAction);
        buttonAction2 = BindButton("Button: Action2", OnClickAction2);
    }

    protected override void OnAndroidBackButton() => Respond(static message => message.OnClose, ButtonClose.GetUIButton()!);

    protected override void OnShutDown()
    {
        foreach (var tile in miniCards)
            tile.CleanUp();
    }

    protected override void OnHidden()
    {
        if (messages.Count > 0)
            messages.RemoveAt(0);

        if (messages is [var next, ..])
            Show(next);
    }

    protected override void CloseForExit()
    {
        Message[] unanswered = [.. messages];
        messages.Clear();
        ShowDialog(false, applyContentFade: false);
        foreach (var message in unanswered)
            message.OnClose.Handler?.Invoke(ButtonClose.GetUIButton()!);
    }

    void Post(string title, string prompt, string action, string? action2, string[]? cards, Layers defaultLayer)
    {
        // Cards bring models with them, which the main camera draws.
        var layer = cards is { Length: > 0 } ? Layers.User_QORUI : defaultLayer;
        var message = new Message(
            title, prompt, action, action2, string.Join(CardSeparator, cards ?? []), layer,
            onClickAction, onClickAction2, onClickClose);

        // The very same question is not asked twice in a row, unless it has been answered.
        if (messages.LastIndexOf(message) >= (IsOpen ? 0 : 1))
            return;

        messages.Add(message);
        if (messages.Count == 1)
            Show(message);
    }

    void Show(Message message)
    {
        // One that had to wait may have outlived the shop, whose cameras went with it.
        DialogLayer = message.Layer == Layers.User_Shop2DOverlay && !ModalShopDialog.GetIsActive()
            ? Layers.User_UIBluescreen
            : message.Layer;
        uiTextBlockTitle.Alive?.Text = message.Title;
        SetBodyText(message.Prompt);
        ShowCards(message.Cards.Split(CardSeparator, StringSplitOptions.RemoveEmptyEntries));

        var twoButtons = message.Action2 != null;
        buttonAction.SetText(message.Action);
        buttonAction.SetBorderSprite(message.OnAction.Grave ? "Button_Red" : "Button_Green");
        buttonAction2.SetText(message.Action2);
        buttonAction2.GetUIButton().Alive?.SetDrawn(twoButtons);
        uiGridButtonRow.Alive?.SetStarColumns(twoButtons ? 1 : 0, 1);

        base.SetUserUpdateDelegate(message.Update);
        ShowDialog(true);
    }

    void ShowCards(string[] cards)
    {
        uiGridCardRow.Alive?.SetShown(cards.Length > 0);
        foreach (var (index, tile) in miniCards.Index())
        {
            tile.GetUIElement().Alive?.SetShown(index < cards.Length);
            if (index < cards.Length)
                tile.Populate(cards[index], prestigeLevel: 0, generalStar: 0);
        }
    }

    void OnClickAction(UIControl control) => Respond(static message => message.OnAction, control);

    void OnClickAction2(UIControl control) => Respond(static message => message.OnAction2, control);

    void Respond(Func<Message, Answer> choose, UIControl control)
    {
        if (!IsOpen || messages.Count == 0)
            return;

        var answer = choose(messages[0]);
        if (answer.AutoDismiss)
            DismissDialogI();

        answer.Handler?.Invoke(control);
    }

    readonly record struct Answer(Action<UIControl>? Handler, bool AutoDismiss, bool Grave = false)
    {
        public static readonly Answer Dismiss = new(null, AutoDismiss: true);
    }

    sealed record Message(
        string Title, string Prompt, string Action, string? Action2, string Cards, Layers Layer,
        Answer OnAction, Answer OnAction2, Answer OnClose, Action? Update = null);
}
