namespace Dravon;

/// <summary>The state of one menu button, shared by every <see cref="XUIButton"/> that is bound to it.</summary>
public sealed partial class XUIButtonHelper : Script
{
    public enum ButtonState { Default, Pressed, Disabled, Selected, __NumberOf }

    UIButton? uiButton;
    UIBorder? uiBorder;
    bool isEnabled = true;
    bool isSelected;
    bool isHeld;
    float activePressedStateDelay;
    float activeReleasedStateDelay;

    /// <summary>Not so in the copy of a bound button, which has to be bound itself.</summary>
    internal bool IsBound => uiButton != null;

    internal UIImage? UiImage { get; private set; }

    internal UITextBlock? UiTextBlock { get; private set; }

    internal UISystemText? UiSystemText { get; private set; }

    internal Action<UIControl>? OnHoldDelegate { get; set; }

    internal Action<UIControl>? OnClickDelegate { get; set; }

    internal Action<UIControl>? OnClickDisabled { get; set; }

    internal Action<UIControl>? OnLongClickDelegate { get; set; }

    internal Action<UIControl>? OnLongClickDisabled { get; set; }

    internal Action<UIControl>? OnLeaveDelegate { get; set; }

    internal float PressedStateDelay { get; set; }

    internal float ReleasedStateDelay { get; set; }

    internal XUIButton.SFX ClickSFX { get; set; } = XUIButton.SFX.Select;

    internal bool IsEnabled
    {
        get => isEnabled;
        set
        {
            isHeld &= value; // while it is disabled it does not hear the finger go
            SetFlag(ref isEnabled, value);
        }
    }

    internal bool IsSelected
    {
        get => isSelected;
        set => SetFlag(ref isSelected, value);
    }

    ButtonState RestingState =>
        !isEnabled ? ButtonState.Disabled : isSelected ? ButtonState.Selected : ButtonState.Default;

    public void Skin(ButtonState state)
    {
        foreach (var item in fxItemList)
            item.Apply(state);
    }

    public void RestoreToOriginal()
    {
        (isEnabled, isSelected, isHeld) = (true, false, false);
        foreach (var item in fxItemList)
            item.Revert();
    }

    internal void InstallEventHandlers()
    {
        if (uiButton == null)
            return;

        uiButton.ResetAllEvents();
        uiButton.OnReleaseEvent += OnRelease;
        uiButton.OnClickEvent += OnPress;
        uiButton.OnLeaveEvent += OnLeave;
        uiButton.OnLongClickEvent += OnLongClick;

        // A dialog that closed under the finger never told its button that the finger had gone.
        SetFlag(ref isHeld, false);
    }

    internal void SetIsRadioButton()
    {
        uiButton.Alive?.OnReleaseEvent -= OnRelease;
        uiButton.Alive?.OnLeaveEvent -= OnLeave;
    }

    internal void DeselectRadioButton()
    {
        if (isEnabled)
            SetHeld(false);
    }

    protected override void OnStep()
    {
        if (activePressedStateDelay > 0 && (activePressedStateDelay -= Clock.Delta) <= 0)
            Skin(ButtonState.Pressed);

        if (activeReleasedStateDelay > 0 && (activeReleasedStateDelay -= Clock.Delta) <= 0)
            Skin(RestingState);

        // A screen has dozens of buttons, and hardly ever one with a delay running.
        Enabled = activePressedStateDelay > 0 || activeReleasedStateDelay > 0;
    }

    void SetFlag(ref bool flag, bool value)
    {
        if (flag == value)
            return;

        flag = value;
        ReSkin();
    }

    void SetHeld(bool held)
    {
        isHeld = held;
        ReSkin();
    }

    void ReSkin()
    {
        var pressed = isEnabled && isHeld;
        activePressedStateDelay = pressed ? PressedStateDelay : 0;
        activeReleasedStateDelay = isEnabled && !isHeld ? ReleasedStateDelay : 0;
        if (activePressedStateDelay > 0 || activeReleasedStateDelay > 0)
            Enabled = true;
        else
            Skin(pressed ? ButtonState.Pressed : RestingState);
    }

    void OnPress(UIControl control)
    {
        if (!isEnabled)
            return;

        SetHeld(true);
        OnHoldDelegate?.Invoke(control);
    }

    void OnRelease(UIControl control)
    {
        if (isEnabled)
            Click(OnClickDelegate, control);
        else
            OnClickDisabled?.Invoke(control);
    }

    void OnLeave(UIControl control)
    {
        if (!isEnabled)
            return;

        SetHeld(false);
        OnLeaveDelegate?.Invoke(control);
    }

    void OnLongClick(UIControl control)
    {
        if (!isEnabled)
            OnLongClickDisabled?.Invoke(control);
        else if (OnLongClickDelegate != null)
            Click(OnLongClickDelegate, control);
    }

    void Click(Action<UIControl>? handler, UIControl control)
    {
        SetHeld(false);
        if (ClickSFX != XUIButton.SFX.None)
            Audio.Post(ClickSFX == XUIButton.SFX.InsufficientFunds ? "Hud/InsufficientFunds" : "Hud/Select");

        handler?.Invoke(control);
    }
}
