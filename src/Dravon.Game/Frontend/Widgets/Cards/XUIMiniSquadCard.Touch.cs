namespace Dravon;

// Taps, long presses and the right button.
public sealed partial class XUIMiniSquadCard
{
    Action<UIControl>? onClickDelegate, onHoldDelegate, onLongClickDelegate, onPressureTouchDelegate;
    bool onClickPlaySFX = true;
    bool ignoreClickEvent;

    /// <summary>The picture's own tint, while a finger lights it up.</summary>
    Colour? defaultCardImageColor;

    /// <summary>What its large view says of the card.</summary>
    public string PreviewCaption { get; set; } = "";

    /// <summary>Takes away long click and pressure touch, so it comes before them.</summary>
    public void EnableClick(Action<UIControl>? onClick, bool playSFX = true)
    {
        ListenAfresh();
        (onClickDelegate, onClickPlaySFX) = (onClick, playSFX);
    }

    /// <summary>Runs when the finger comes down.</summary>
    public void EnableHold(Action<UIControl>? onHold)
    {
        ListenAfresh();
        onHoldDelegate = onHold;
    }

    /// <param name="longClickTime">Negative keeps the button's own.</param>
    /// <param name="lifts">The card can be dragged away, so a finger that goes sideways need not wait.</param>
    public void EnableLongClick(Action<UIControl>? onLongClick, float longClickTime, bool lifts = false)
    {
        onLongClickDelegate = onLongClick;
        if (uiButton == null)
            return;

        uiButton.OnLongClickEvent -= OnLongClick;
        uiButton.OnLongClickEvent += OnLongClick;
        uiButton.LongClickSideways = lifts;
        if (longClickTime >= 0)
            uiButton.LongClickTime = longClickTime;
    }

    public void EnablePressureTouch(Action<UIControl>? onPressureTouch)
    {
        onPressureTouchDelegate = onPressureTouch;
        uiButton.Alive?.OnPressureTouchEvent -= OnPressureTouch;
        uiButton.Alive?.OnPressureTouchEvent += OnPressureTouch;
    }

    public void DisableClick()
    {
        uiButton.Alive?.ResetAllEvents();
        onClickDelegate = null;
    }

    public void EnabledPreviewOnClick() => EnableClick(Preview);

    public void EnabledPreviewOnLongClick(float longClickTime) => EnableLongClick(Preview, longClickTime);

    public void EnabledPreviewOnPressureTouch() => EnablePressureTouch(Preview);

    void Preview(UIControl control)
    {
        if (metaCard != null)
            ModalFullCardDialog.InvokeAsync(metaCard, caption: PreviewCaption);
    }

    void ListenAfresh()
    {
        if (uiButton == null)
            return;

        uiButton.ResetAllEvents();
        uiButton.OnClickEvent += OnPress;
        uiButton.OnLeaveEvent += _ => RestoreTint();
        uiButton.OnReleaseEvent += OnRelease;
    }

    void OnPress(UIControl control)
    {
        ignoreClickEvent = false;
        RestoreTint();
        defaultCardImageColor = uiImageCard.Alive?.TintColour;
        uiImageCard.Alive?.TintColour *= 2;
        onHoldDelegate?.Invoke(control);
    }

    void OnRelease(UIControl control)
    {
        RestoreTint();
        if (ignoreClickEvent)
            return;

        if (onClickPlaySFX)
            Audio.Post("Hud/Select");

        onClickDelegate?.Invoke(control);
    }

    void OnLongClick(UIControl control)
    {
        ignoreClickEvent = true;
        RestoreTint();
        onLongClickDelegate?.Invoke(control);
    }

    void OnPressureTouch(UIControl control)
    {
        RestoreTint();
        onPressureTouchDelegate?.Invoke(control);
    }

    void RestoreTint()
    {
        if (defaultCardImageColor is { } tint)
            uiImageCard.Alive?.TintColour = tint;

        defaultCardImageColor = null;
    }
}
