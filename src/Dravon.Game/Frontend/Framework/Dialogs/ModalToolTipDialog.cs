namespace Dravon;

/// <summary>
/// A bubble of text beside an element or a point. Any tap closes it, and counts all the same; a double click opens it.
/// </summary>
public sealed class ModalToolTipDialog : ModalDialogBase
{
    public enum HorizontalLayout { Auto, Centre, Right, DockLeft, DockRight, DockCentre, Beside }

    public enum VerticalLayout { Auto, Centre, Above, Below, At }

    /// <returns>The text as it is now; an empty one ends the tip.</returns>
    public delegate string? ToolTipUpdateDel();

    const float TransitionDuration = 0.15f;

    /// <summary>Enough for the longest.</summary>
    const float ReadingSeconds = 8;

    /// <summary>What a tip is about may have moved so far when it is asked again, with the button that shrinks.</summary>
    const float FocusTolerance = 10;

    static double shownSince;

    UIElement? uiCanvasItem;
    UITextBlock? uiTextBlockMessage;
    UIButton? uiButtonClose;
    ToolTipUpdateDel? updateDelegate;
    Action? closeDelegate;
    string? shownMessage;
    Vector2 shownAt;
    bool closing;

    /// <summary>The press that has closed it.</summary>
    int closedBy;

    /// <summary>Later it still stands there, but gives way to what comes by itself.</summary>
    public static bool IsBeingRead => UIRoot.IsAnyFloating() && Clock.UnscaledNow - shownSince < ReadingSeconds;

    public static ModalToolTipDialog? FetchDialog() => Fetch<ModalToolTipDialog>("UIRoot:ToolTip");

    public static ModalToolTipDialog? ShowTip(
        UIElement uiFocus, string tipText,
        HorizontalLayout hLayout = HorizontalLayout.Auto, VerticalLayout vLayout = VerticalLayout.Auto,
        ToolTipUpdateDel? updateDelegate = null, Action? closeDelegate = null)
    {
        var dialog = FetchDialog();
        dialog.Alive?.InvokeDialog(uiFocus, tipText, hLayout, vLayout, updateDelegate, closeDelegate);
        return dialog;
    }

    /// <param name="atPosition">In shares of the screen, from its top left corner.</param>
    public static ModalToolTipDialog? ShowTip(
        Vector2 atPosition, string tipText,
        HorizontalLayout hLayout = HorizontalLayout.Auto, VerticalLayout vLayout = VerticalLayout.Auto,
        ToolTipUpdateDel? updateDelegate = null, Action? closeDelegate = null)
    {
        var dialog = FetchDialog();
        dialog.Alive?.InvokeDialog(atPosition, tipText, hLayout, vLayout, updateDelegate, closeDelegate);
        return dialog;
    }

    /// <param name="place">In the world that the camera shows. The tip has its middle there, not beside a neighbour.</param>
    public static ModalToolTipDialog? ShowTip(
        Camera eye, Vector3 place, string tipText, VerticalLayout vLayout = VerticalLayout.Auto)
    {
        var seen = eye.WorldToViewport(place);
        return ShowTip(new Vector2(seen.X, 1 - seen.Y), tipText, HorizontalLayout.DockCentre, vLayout);
    }

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public static void SetLayer(Layers layer) =>
        (MenuController.CommonElements?.UiElement_toolTipDialog as UIRoot).Alive?.Layer = (int)layer;

    public void InvokeDialog(
        UIElement uiFocus, string message, HorizontalLayout hLayout, VerticalLayout vLayout,
        ToolTipUpdateDel? updateDelegate, Action? closeDelegate)
    {
        var focusRect = ScreenRoom.AreaOf(uiFocus);
        InvokeDialog(focusRect, message, hLayout, vLayout, updateDelegate, closeDelegate);
    }

    public void InvokeDialog(
        Vector2 atPosition, string message, HorizontalLayout hLayout, VerticalLayout vLayout,
        ToolTipUpdateDel? updateDelegate, Action? closeDelegate)
    {
        // Not the root's own size: it has none before it is first shown.
        var point = atPosition * UIManager.AspectCorrecUIReferenceSize.ToVector();
        InvokeDialog(new Rect(point - Vector2.One, new(2)), message, hLayout, vLayout, updateDelegate, closeDelegate);
    }

    public void InvokeDialog(
        Rect focusRect, string message, HorizontalLayout hLayout, VerticalLayout vLayout,
        ToolTipUpdateDel? updateDelegate, Action? closeDelegate)
    {
        // The press that has closed the tip was on what it is about, or is the second of the double click that opened it.
        if (message == shownMessage && Vector2.Distance(focusRect.Center, shownAt) < FocusTolerance
            && (closing ? closedBy == Press.Number : IsOpen))
            return;

        (this.updateDelegate, this.closeDelegate, closing, shownAt) =
            (updateDelegate, closeDelegate, false, focusRect.Center);
        shownSince = Clock.UnscaledNow;
        SetMessage(message);
        ShowDialogWithoutFader(true);
        if (uiCanvasItem != null)
            Place(uiCanvasItem, focusRect with { Height = MathF.Abs(focusRect.Height) }, hLayout, vLayout);

        Audio.Post("Hud/Tutorial_TextBubbleAppear");
        Animate(show: true, TransitionDuration, done: null);
        UiDialogRoot.ForceUpdate();
        uiButtonClose.Alive?.ResetAllEvents();
        uiButtonClose.Alive?.OnReleaseEvent += _ => OnClickClose();
    }

    public override void DismissDialogI()
    {
        if (!IsOpen)
            return;

        Audio.Post("Hud/Text_Tage_Away");
        ShowDialogWithoutFader(false);
        closeDelegate?.Invoke();
    }

    /// <returns>
    /// The bubble's distance from the side it is anchored to, and the share of its width it grows from.
    /// </returns>
    internal static (float Offset, float Pivot) PlaceAcross(
        HorizontalLayout layout, Rect focus, float bubble, float screen)
    {
        return layout switch
        {
            HorizontalLayout.Centre => ((screen - bubble) / 2, 0.5f),
            HorizontalLayout.Right => (focus.XMax, 0),
            HorizontalLayout.DockLeft => (0, 0),
            HorizontalLayout.DockRight => (0, 1),
            HorizontalLayout.DockCentre => (OnScreen(focus.Center.X - bubble / 2), 0.5f),
            HorizontalLayout.Beside => focus.Center.X < screen / 2 ? (focus.XMax, 0) : (focus.X - bubble, 1),
            _ => focus.Center.X < screen / 2 ? (OnScreen(focus.X), 0) : (OnScreen(focus.XMax - bubble), 1),
        };

        float OnScreen(float left) => MathF.Max(0, MathF.Min(left, screen - bubble));
    }

    internal static (float Offset, float Pivot) PlaceDown(
        VerticalLayout layout, Rect focus, float bubble, float screen) =>
        layout switch
        {
            VerticalLayout.Centre => ((screen - bubble) / 2, 0.5f),
            VerticalLayout.Above => (focus.Y - bubble, 1),
            VerticalLayout.Below => (focus.YMax, 0),
            VerticalLayout.At => (focus.Center.Y - bubble / 2, 0.5f),
            _ => focus.Center.Y < screen / 2 ? (focus.YMax, 0) : (focus.Y - bubble, 1),
        };

    protected override bool LetsTouchesPass => true;

    protected override void BindElements()
    {
        uiCanvasItem = Host.Need<UIElement>("Grid: Root");
        uiTextBlockMessage = Host.Need<UITextBlock>("TextBlock: Message");
        uiButtonClose = Host.Need<UIButton>("Button: Close");
    }

    protected override void OnStep()
    {
        base.OnStep();
        var viewMoves = Input.Wheel != 0 || Input.Turn != 0;
        if (!closing && ((InputManager.TouchBegan(0) && !Press.IsDouble) || viewMoves))
        {
            closedBy = Press.Number;
            OnClickClose();
        }

        if (updateDelegate == null)
            return;

        if (updateDelegate() is { Length: > 0 } message)
            SetMessage(message);
        else
            DismissDialogI();
    }

    protected override void OnAndroidBackButton() => OnClickClose();

    protected override void CloseForExit() => DismissDialogI();

    void SetMessage(string message)
    {
        if (message != shownMessage)
            uiTextBlockMessage.Alive?.Text = shownMessage = message;
    }

    void Place(UIElement bubble, Rect focus, HorizontalLayout hLayout, VerticalLayout vLayout)
    {
        var (size, screen) = (bubble.RenderSize, UiDialogRoot.RenderSize);
        var across = PlaceAcross(hLayout, focus, size.Width, screen.Width);
        var down = PlaceDown(vLayout, focus, size.Height, screen.Height);
        bubble.HorizontalOffset = hLayout == HorizontalLayout.DockRight
            ? UIElement.HorizontalOffsetType.Right
            : UIElement.HorizontalOffsetType.Left;
        bubble.OffsetXY = new(across.Offset, down.Offset);
        bubble.Pivot = new(across.Pivot, down.Pivot);
    }

    void OnClickClose()
    {
        uiButtonClose.Alive?.ResetAllEvents();
        closing = true;
        if (UiFader == null)
            DismissDialogI();
        else
            Animate(show: false, TransitionDuration, DismissDialogI);
    }
}
