namespace Dravon;

/// <summary>A dialog that puts a price before an action. It spends nothing: the caller's handlers do.</summary>
/// <remarks>Fetch it, set both handlers, then invoke it.</remarks>
public abstract class ModalPurchaseDialogBase() : ModalDialogBase(useBluescreenLayer: true)
{
    protected XUIPurchaseButton ButtonPurchase { get; } = new();

    protected Answer OnAction { get; private set; }

    protected Answer OnClose { get; private set; }

    /// <summary>Whether its button leaves it to the dialog to see that the player can pay.</summary>
    protected abstract bool PriceIsDisplayOnly { get; }

    /// <param name="autoDismissDialog">Whether the dialog closes by itself.</param>
    public void SetActionHandler(Action<UIControl>? onClick, bool autoDismissDialog = true) =>
        OnAction = new(onClick, autoDismissDialog);

    /// <summary>For the close button, the back key and a tap beside the dialog.</summary>
    public void SetCloseHandler(Action<UIControl>? onClick, bool autoDismissDialog = true) =>
        OnClose = new(onClick, autoDismissDialog);

    public void DismissDialog() => DismissDialogI();

    protected override void BindElements()
    {
        BindCloseButton();
        ButtonPurchase.Bind(Host.Need<UIButton>("Button: Purchase"), OnClickAction, PriceIsDisplayOnly);
        Buttons.Add(ButtonPurchase.GetButton());
    }

    protected override void OnAndroidBackButton() => Respond(OnClose, ButtonClose.GetUIButton()!);

    /// <summary>The handlers would keep in memory whatever screen has asked.</summary>
    protected override void OnHidden() => (OnAction, OnClose) = (default, default);

    protected virtual void OnClickAction(UIControl control) => Respond(OnAction, control);

    protected virtual void Respond(Answer answer, UIControl control)
    {
        if (answer.AutoDismiss)
            DismissDialogI();

        answer.Handler?.Invoke(control);
    }

    /// <summary>What one of the two buttons does.</summary>
    protected readonly record struct Answer(Action<UIControl>? Handler, bool AutoDismiss);
}
