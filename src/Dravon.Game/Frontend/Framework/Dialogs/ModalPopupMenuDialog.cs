/*
 * Shows up to eight choices near a given point and runs the action of the one that is clicked.
 * BindElements collects the option buttons once, and InvokeDialog gives them labels and actions
 * for each menu. The panel opens far off screen, and OnStep moves it into view from its measured
 * rectangle. A click closes the menu before its action runs, and OnHidden drops the actions.
 */
namespace Dravon;

/// <summary>A short list of choices over the button that opened it.</summary>
public sealed class ModalPopupMenuDialog : ModalDialogBase
{
    const int MostOptions = 8;

    /// <summary>Where the panel waits until it has been measured and moved inside the screen.</summary>
    const float OffscreenCanvasOffsetX = -10000;

    readonly List<OptionInfo> options = [];
    UIElement? uiCanvasItem;
    UISystemText? uiSystemTextTitle;
    UITextBlock? uiTextBlockFooter;
    /// <summary>
    /// Both are inputs to the placement in OnStep: the panel's own offset as bound, which is the
    /// smallest it may get, and the point to centre on.
    /// </summary>
    float defaultCanvasOffsetX, targetX;

    public static ModalPopupMenuDialog? FetchDialog() => Fetch<ModalPopupMenuDialog>("UIRoot:PopupMenu");

    public static void ForceDismissDialog() => FetchDialog().Alive?.DismissDialogI();

    /// <param name="targetPosition">As render rectangles count.</param>
    public void InvokeDialog(
        Vector2 targetPosition, string title, IReadOnlyList<(string Label, Action<UIControl>? Action)> optionList,
        string? footer = null)
    {
        if (optionList.Count == 0)
            return;

        uiSystemTextTitle.Alive?.Text = title;
        // Runs over the buttons, not the choices: with three choices, the fourth button and later
        // ones get a null label and action and are hidden.
        for (var i = 0; i < options.Count; i++)
        {
            var (label, action) = optionList.ElementAtOrDefault(i);
            options[i].Button.SetText(label);
            options[i].Button.GetUIButton().Alive?.SetShown(i < optionList.Count);
            options[i].Action = action;
        }

        uiTextBlockFooter.Alive?.Text = footer;
        uiTextBlockFooter.Alive?.SetShown(!string.IsNullOrEmpty(footer));
        targetX = targetPosition.X;
        uiCanvasItem.Alive?.OffsetXY = new(OffscreenCanvasOffsetX, targetPosition.Y);
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        uiCanvasItem = Host.Need<UIElement>("Grid: Root");
        defaultCanvasOffsetX = uiCanvasItem.Alive?.OffsetX ?? 0;
        uiSystemTextTitle = Host.Need<UISystemText>("SystemText: Title");
        uiTextBlockFooter = Host.Need<UITextBlock>("TextBlock: Footer");
        for (var n = 1; n <= MostOptions; n++)
        {
            var element = Host.Below<UIButton>($"Button: Option {n}");
            if (element == null)
                continue;

            // The index into options, not n: if Option 3 is missing, Option 4 gets index 2.
            element.UserData = options.Count;
            var button = new XUIButton(element, OnClickOption, XUIButton.StateType.AnimateBorderColours);
            button.InstallEventHandlers();
            options.Add(new(button));
        }
    }

    /// <summary>The actions know whatever the menu was about, which may be gone before the next menu comes.</summary>
    protected override void OnHidden() => options.ForEach(option => option.Action = null);

    protected override void OnStep()
    {
        base.OnStep();
        if (uiCanvasItem == null || uiCanvasItem.Parent == null)
            return;

        var (bounds, panel) = (uiCanvasItem.Parent.FinalRect, uiCanvasItem.FinalRect);
        // Pushes the panel back by as much as it sticks out: 20 above the top adds 20, 20 below
        // the bottom subtracts 20.
        uiCanvasItem.OffsetY += MathF.Max(0, bounds.Y - panel.Y) - MathF.Max(0, panel.YMax - bounds.YMax);
        // X is set once per invocation; after that the offset no longer equals the waiting value.
        if (uiCanvasItem.OffsetX != OffscreenCanvasOffsetX)
            return;

        // Distance from the right edge that centres the panel on targetX, capped so that its left
        // side stays inside. With bounds 1000 and panel 300, targetX 400 gives 450, while 100
        // gives 750, capped to 700.
        var fromRight = MathF.Min(bounds.Width - targetX - panel.Width / 2, bounds.Width - panel.Width);
        uiCanvasItem.OffsetX = MathF.Max(defaultCanvasOffsetX, fromRight / UIManager.DefinitionScalar);
    }

    void OnClickOption(UIControl control)
    {
        // The buttons stay live while the menu fades out.
        if (!IsOpen || control is not UIButton { UserData: var index } || (uint)index >= options.Count)
            return;

        // Read before the dismissal, because OnHidden clears it.
        var action = options[index].Action;
        DismissDialogI();
        action?.Invoke(control);
    }

    sealed record OptionInfo(XUIButton Button)
    {
        public Action<UIControl>? Action { get; set; }
    }
}
