/*
 * Runs the back button that the screens share, and drives the level-up check once per step through
 * Populate. A screen calls ShowBackButton and later HideBackButton; the first saves the current
 * state on a stack, the second takes it back, and both write the result to the button through
 * Apply. A tap and the device's back key meet in OnButtonBack, which calls the screen's handler or
 * goes to the previous screen.
 */
namespace Dravon;

/// <summary>The strip along the top: it carries the back button, and sees to the hero's level-ups.</summary>
public sealed partial class ModalTopStripDialog : StripDialog
{
    readonly XUIButton buttonBack = new();
    readonly Stack<StateStackItem> stateStack = [];
    Action<UIControl>? onClickBackButton;
    bool backButtonIsActive;
    /// <summary>
    /// Stops the tap and the device's back key alike.
    /// </summary>
    bool ignoreButtons;

    protected override int RequiredZIndex => 100;

    /// <summary>Bound at first use: screens ask for it before the strip has ever been shown.</summary>
    UIButton? BackButton => field = field.Alive ?? BindBackButton();

    public static UIRoot? GetUIRoot() => CommonElements?.UiElement_topStrip as UIRoot;

    public static ModalTopStripDialog? GetDialog() => GetUIRoot().Alive?.Get<ModalTopStripDialog>();

    public static void Enable()
    {
        if (GetDialog().Alive is not { } strip)
            return;

        UIHelper.ShowRoot(strip.UiDialogRoot);
        strip.Depth = strip.RequiredZIndex;
    }

    public static void Disable() => GetUIRoot().Alive?.Host.Active = false;

    public static void SetLayer(int layer) => GetUIRoot().Alive?.Layer = layer;

    public static void PromoteDepth(int newDepth) => GetDialog().Alive?.PushDepth(newDepth);

    public static void RevertDepth() => GetDialog().Alive?.PopDepth();

    public static void SetIgnoreButtons(bool ignore) => GetDialog().Alive?.ignoreButtons = ignore;

    public static UIButton? GetUIBackButton() => GetDialog().Alive?.BackButton;

    /// <summary>Each call needs its <see cref="HideBackButton"/>, which brings back what was before.</summary>
    /// <param name="onClick">Null goes to the previous screen.</param>
    public static void ShowBackButton(Action<UIControl>? onClick, int backButtonOffsetX = 0, int backButtonOffsetY = 0)
    {
        if (GetDialog().Alive is not { } strip || strip.BackButton.Alive is not { Margin: var margin })
            return;

        // The offsets are kept in no field, so they are read back from the button's margin, where
        // Apply put them.
        strip.stateStack.Push(new(strip.backButtonIsActive, strip.onClickBackButton, margin.Left, margin.Top));
        strip.Apply(new(true, onClick, backButtonOffsetX, backButtonOffsetY));
    }

    public static void HideBackButton()
    {
        // With nothing saved, the default state applies: button hidden, no handler, offsets of
        // zero.
        if (GetDialog().Alive is { } strip)
            strip.Apply(strip.stateStack.TryPop(out var saved) ? saved : default);
    }

    public static void DisableBackButton(bool disable)
    {
        // Reading BackButton binds it if need be, so buttonBack has its control before it is
        // switched.
        if (GetDialog().Alive is { } strip && strip.BackButton != null)
            strip.buttonBack.EnableButton(!disable);
    }

    /// <summary>For a back key that no dialog or screen has claimed.</summary>
    public static void HandleAndroidBackButton()
    {
        if (GetDialog().Alive is not { ignoreButtons: false } strip)
            return;

        var button = strip.BackButton;
        // A disabled button swallows the key: neither the handler nor the quit dialog follows.
        if (button != null && !strip.buttonBack.IsEnabled())
            return;

        // A button that can be seen acts as if tapped. One that is hidden or missing leaves
        // nowhere to go back to, so the player is asked about quitting.
        if (button != null && button.Host.ActiveInHierarchy && button.GetIsVisibleInHierarchy())
            strip.OnButtonBack(button);
        else
            ModalQuitDialog.InvokeAsync();
    }

    protected override void OnStarted() => _ = BackButton;

    protected override void OnStep() => Populate();

    UIButton? BindBackButton()
    {
        // Null is not remembered as a result: the next read of BackButton searches again.
        if (Host.Below<UIButton>("Button: Back").Alive is not { } button)
            return null;

        buttonBack.Bind(button, OnButtonBack, XUIButton.StateType.AnimateBorderColours);
        buttonBack.InstallEventHandlers();
        // Stays hidden after binding until a screen asks for it through ShowBackButton.
        button.Visibility = UIElement.VisibilityType.Hidden;
        return button;
    }

    void Apply(StateStackItem state)
    {
        (backButtonIsActive, onClickBackButton, var x, var y) = state;
        // The handler and the flag are already stored by now, even when there is no button to
        // draw.
        if (BackButton.Alive is not { } button)
            return;

        button.Host.Active = backButtonIsActive;
        button.SetDrawn(backButtonIsActive);
        // Each offset goes in together with its negative: 20 and 5 give 20, -20, 5, -5.
        button.Margin = new Thickness(x, -x, y, -y);
    }

    void OnButtonBack(UIControl control)
    {
        if (ignoreButtons || !MenuController.IsOnAScreen)
            return;

        if (onClickBackButton != null)
            onClickBackButton(control);
        else
            MenuController.TransitionToPreviousMode();
    }

    readonly record struct StateStackItem(
        bool IsBackButtonActive, Action<UIControl>? BackButtonHandler, int BackButtonOffsetX, int BackButtonOffsetY);
}
