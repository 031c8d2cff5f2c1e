using ButtonState = Dravon.XUIButtonHelper.ButtonState;

namespace Dravon;

/// <summary>Makes a menu button of a <see cref="UIButton"/>: handlers, click sound and a look for each state.</summary>
/// <remarks>Until it is bound, and when its element was missing, it does nothing.</remarks>
public class XUIButton
{
    /// <summary>How the button answers a finger. The first binding of an element decides for good.</summary>
    public enum StateType
    {
        Unknown,

        /// <summary>The border swaps its sprite.</summary>
        AnimateGraphics,

        /// <summary>The border lights up and the button shrinks.</summary>
        AnimateBorderColours,
        AnimateBorderColoursNotSize,
        AnimateBorderColoursTween,
        AnimateBorderColoursTweenLesserScale,

        /// <summary>The picture lights up and the button shrinks.</summary>
        AnimateImageBrightness,

        /// <summary>The picture lights up and shrinks by itself.</summary>
        AnimateImageBrightnessAndScale,
        AnimateMultiImageBrightness,
        AnimateSize,
        AnimateSizeTween,
    }

    public enum SFX { None, Select, Spend, InsufficientFunds }

    UIButton? uiButton;
    XUIButtonHelper? helper;

    public XUIButton()
    {
    }

    public XUIButton(
        UIButton? button, Action<UIControl>? onClick,
        StateType stateType = StateType.AnimateGraphics, bool hasMultipleBorders = false) =>
        Bind(button, onClick, stateType, hasMultipleBorders);

    /// <summary>Touches arrive only after <see cref="InstallEventHandlers"/>.</summary>
    public void Bind(
        UIButton? button, Action<UIControl>? onClick,
        StateType stateType = StateType.AnimateGraphics, bool hasMultipleBorders = false)
    {
        uiButton = button;
        helper = button.Alive?.Get<XUIButtonHelper>();
        if (button == null)
            return;

        if (helper == null)
            helper = button.Host.Add<XUIButtonHelper>();

        if (helper.IsBound)
            helper.RestoreToOriginal();
        else
            helper.Bind(button, stateType, hasMultipleBorders);

        helper.OnClickDelegate = onClick;
    }

    /// <summary>Replaces whatever else listened to the element.</summary>
    public void InstallEventHandlers() => helper.Alive?.InstallEventHandlers();

    public void RemoveEventHandlers() => uiButton.Alive?.ResetAllEvents();

    public void SetEventHandler(Action<UIControl>? handler) => helper.Alive?.OnClickDelegate = handler;

    /// <summary>Runs when the finger comes down.</summary>
    public void SetHoldEventHandler(Action<UIControl>? handler) => helper.Alive?.OnHoldDelegate = handler;

    public void SetDisabledEventHandler(Action<UIControl>? handler) => helper.Alive?.OnClickDisabled = handler;

    public void SetLongEventHandler(Action<UIControl>? handler) => helper.Alive?.OnLongClickDelegate = handler;

    public void SetLongDisabledEventHandler(Action<UIControl>? handler) => helper.Alive?.OnLongClickDisabled = handler;

    public void SetLeaveEventHandler(Action<UIControl>? handler) => helper.Alive?.OnLeaveDelegate = handler;

    /// <summary>After installing: the button then stays pressed, and only its hold handler runs.</summary>
    public void SetIsRadioButton() => helper.Alive?.SetIsRadioButton();

    public void DeselectRadioButton() => helper.Alive?.DeselectRadioButton();

    public void EnableButton(bool state = true) => helper.Alive?.IsEnabled = state;

    public void DisableButton() => EnableButton(false);

    public bool IsEnabled() => helper != null && helper.IsEnabled;

    public void SelectButton(bool state) => helper.Alive?.IsSelected = state;

    /// <summary>Shows a state at once, whatever the flags and delays say.</summary>
    public void Skin(ButtonState state) => helper.Alive?.Skin(state);

    public void RestoreToOriginal() => helper.Alive?.RestoreToOriginal();

    public void SetPressedStateDelay(float seconds) => helper.Alive?.PressedStateDelay = seconds;

    public void SetReleasedStateDelay(float seconds) => helper.Alive?.ReleasedStateDelay = seconds;

    public void SetTweenScaleValues(float pressedScale, float tweenDelay, float tweenTime) =>
        helper.Alive?.SetTweenScaleValues(pressedScale, tweenDelay, tweenTime);

    public void SetClickSFX(SFX sound) => helper.Alive?.ClickSFX = sound;

    public void SetText(string? text)
    {
        SetManagedText("");
        GetUITextBlock().Alive?.Text = text;
        GetUISystemText().Alive?.Text = text ?? "";
    }

    public void SetManagedText(string key)
    {
        GetUITextBlock().Alive?.TextManagerMessage = key;
        GetUISystemText().Alive?.TextManagerMessage = key;
    }

    public void SetTextColour(Colour colour) => helper.Alive?.SetTextColour(colour);

    /// <summary>The next change of state undoes it, unless <see cref="RefreshImageColour"/> follows.</summary>
    public void SetImageColour(Colour colour) => GetImage().Alive?.VertexColour = colour;

    public void RefreshImageColour() => helper.Alive?.RefreshImageColour();

    public void SetImageAtlasSprite(string sprite) => SetImageAtlasSprite(GetImage().Alive?.Atlas, sprite);

    public void SetImageAtlasSprite(UIAtlas? atlas, string sprite) => helper.Alive?.SetImageAtlasSprite(atlas, sprite);

    public void SetBorderColour(Colour colour) => helper.Alive?.SetBorderColour(colour);

    public void SetBorderSprite(string sprite) => helper.Alive?.SetBorderSprite(sprite);

    /// <summary>A green tick for on, a red cross for off.</summary>
    public void ShowSwitch(bool on)
    {
        SetImageAtlasSprite(on ? "Image_Tick" : "Image_Close");
        SetBorderSprite(on ? "Button_Green" : "Button_Red");
    }

    public UIButton? GetUIButton() => uiButton;

    public UIImage? GetImage() => helper.Alive?.UiImage;

    public UITextBlock? GetUITextBlock() => helper.Alive?.UiTextBlock;

    public UISystemText? GetUISystemText() => helper.Alive?.UiSystemText;

    public bool GetIsActive() => uiButton != null && uiButton.Host.ActiveInHierarchy;

    public void SetActive(bool state) => uiButton.Alive?.Host.Active = state;

    public UIElement.VisibilityType GetVisibility() => uiButton.Alive?.Visibility ?? UIElement.VisibilityType.Collapsed;

    public void SetVisibility(UIElement.VisibilityType visibility) => uiButton.Alive?.Visibility = visibility;
}
