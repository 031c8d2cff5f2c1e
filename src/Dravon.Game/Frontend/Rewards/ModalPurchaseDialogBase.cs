namespace Dravon;

/// <summary>A dialog that puts a price before an action. It spends nothing: the caller's handlers do.</summary>
/// <remarks>Fetch it, set both handlers and the reason, then invoke it.</remarks>
public abstract class ModalPurchaseDialogBase() : ModalDialogBase(useBluescreenLayer: true)
{
    Func<bool>? isStillAsked;
    Action? onAskedInVain;

    protected XUIPurchaseButton ButtonPurchase { get; } = new();

    protected Answer OnAction { get; private set; }

    protected Answer OnClose { get; private set; }

    /// <summary>Whether its button leaves it to the dialog to see that the player can pay.</summary>
    protected abstract bool PriceIsDisplayOnly { get; }

    /// <summary>
    /// Where the price is only shown, a click on another price has opened the dialog, and a second one is no yes to gems.
    /// </summary>
    protected override UIElement? ToBeRead => PriceIsDisplayOnly ? ButtonPurchase.GetButton().GetUIButton() : null;

    /// <param name="autoDismissDialog">Whether the dialog closes by itself.</param>
    public void SetActionHandler(Action<UIControl>? onClick, bool autoDismissDialog = true)
    {
        OnAction = new(onClick, autoDismissDialog);
        SetReason(null); // the last question's, if this one takes its place
    }

    /// <summary>For the close button, the back key and a tap beside the dialog.</summary>
    public void SetCloseHandler(Action<UIControl>? onClick, bool autoDismissDialog = true) =>
        OnClose = new(onClick, autoDismissDialog);

    /// <summary>The reason of the next question. When it has gone, the question closes by itself.</summary>
    /// <param name="onGone">Runs then; without it, the question counts as declined.</param>
    public void SetReason(Func<bool>? isStillAsked, Action? onGone = null) =>
        (this.isStillAsked, onAskedInVain) = (isStillAsked, onGone);

    protected override void BindElements()
    {
        BindCloseButton();
        ButtonPurchase.Bind(Host.Need<UIButton>("Button: Purchase"), OnClickAction, PriceIsDisplayOnly);
        Buttons.Add(ButtonPurchase.GetButton());
    }

    protected override void OnAndroidBackButton() => Respond(OnClose, ButtonClose.GetUIButton()!);

    protected override void OnStep()
    {
        WithdrawIfInVain();
        base.OnStep();
    }

    /// <summary>The handlers would keep in memory whatever screen has asked.</summary>
    protected override void OnHidden()
    {
        (OnAction, OnClose) = (default, default);
        SetReason(null);
    }

    protected virtual void OnClickAction(UIControl control)
    {
        if (!WithdrawIfInVain())
            Respond(OnAction, control);
    }

    protected virtual void Respond(Answer answer, UIControl control)
    {
        if (answer.AutoDismiss)
            DismissDialogI();

        answer.Handler?.Invoke(control);
    }

    bool WithdrawIfInVain()
    {
        if (!IsOpen || isStillAsked?.Invoke() != false)
            return false;

        var onGone = onAskedInVain;
        SetReason(null);
        Respond(onGone == null ? OnClose with { AutoDismiss = true } : new(_ => onGone(), true), ButtonClose.GetUIButton()!);
        return true;
    }

    /// <summary>What one of the two buttons does.</summary>
    protected readonly record struct Answer(Action<UIControl>? Handler, bool AutoDismiss);
}
