namespace Dravon;

public sealed partial class ModalBottomStripDialog
{
    /// <summary>One of the five buttons: an icon, a label that shows while it is chosen, and a badge.</summary>
    public sealed class XUIBottomStripButton
    {
        public enum NotifyType { None, Green, Red }

        enum AnimationState { Static, Expanding, Contracting }

        const float IconSideMargin = 8;

        static readonly Vector2 ScaleWhenPressed = new(0.9f);
        static readonly Colour ColourImageFullColour = Colour.White;
        static readonly Colour ColourImageFaded = Colour.FromBytes(20, 20, 20, 128);
        static readonly Colour ColourTextFullColour = Colour.White, ColourTextTransparent = new(1, 1, 1, 0);

        ModalBottomStripDialog owner = null!;
        UIButton uiButton = null!;
        UIGrid? uiGridImage;
        UIImage? uiImage, uiImageNotify;
        UITextBlock? uiTextBlock, uiTextBlockNotifyCount;
        SceneObject? goNotifyIcon;
        Action<UIControl>? onClickDelegate;
        bool isEnabled = true, isHighlighted, isPressed;
        float starWidth = 1;
        AnimationState animationState;

        public void Bind(ModalBottomStripDialog strip, UIButton button, Action<UIControl> onClick)
        {
            (owner, uiButton, onClickDelegate) = (strip, button, onClick);
            uiGridImage = button.Host.Need<UIGrid>("Grid: Image");
            uiImage = button.Host.Need<UIImage>("Image");
            uiImageNotify = button.Host.Below<UIImage>("Image: NI");
            uiTextBlock = button.Host.Need<UITextBlock>("TextBlock");
            uiTextBlockNotifyCount = button.Host.Below<UITextBlock>("TextBlock: NI");
            goNotifyIcon = button.Host.Below("Notification Icon");
            goNotifyIcon.Alive?.Active = false;
        }

        public void InstallEventHandlers()
        {
            RemoveEventHandlers();
            uiButton.OnClickEvent += OnHold;
            uiButton.OnReleaseEvent += OnClick;
            uiButton.OnLeaveEvent += OnLeave;
        }

        public void RemoveEventHandlers() => uiButton.ResetAllEvents();

        public UIButton GetUIButton() => uiButton;

        public float GetButtonStarWidth() => starWidth;

        public float GetTextWidth() => (uiTextBlock.Alive?.RenderSize.Width ?? 0) / UIManager.DefinitionScalar;

        public bool IsEnabled() => isEnabled;

        public void EnableButton(bool enable = true)
        {
            if (enable == isEnabled)
                return;

            (isEnabled, uiButton.Disabled) = (enable, !enable);
            Skin();
        }

        public void DisableButton() => EnableButton(false);

        public void SetActive(bool active) => uiButton.Host.Active = active;

        public UIElement.VisibilityType GetVisibility() => uiButton.Visibility;

        public void SetVisibility(UIElement.VisibilityType visibility) => uiButton.Visibility = visibility;

        public void HighlightButton(bool highlight, bool force)
        {
            if (highlight == isHighlighted && !force)
                return;

            isHighlighted = highlight;
            animationState = highlight ? AnimationState.Expanding : AnimationState.Contracting;
            Skin();
        }

        /// <returns>Whether the button takes part in this move.</returns>
        public bool Update(float normalisedAnimTime, bool lastFrame)
        {
            if (animationState == AnimationState.Static)
                return false;

            var t = normalisedAnimTime;
            var grows = animationState == AnimationState.Expanding;
            var change = owner.AnimCurveButtonWidth.At(t);
            starWidth = grows ? MathF.Min(2, 1 + change) : MathF.Max(1, 2 - change);

            var (fade, top, bottom) = grows
                ? (owner.AnimCurveButtonFade, owner.AnimCurveButtonIconTopMargin, owner.AnimCurveButtonIconBottomMargin)
                : (owner.AnimCurveOutButtonFade, owner.AnimCurveOutButtonIconTopMargin,
                    owner.AnimCurveOutButtonIconBottomMargin);
            uiTextBlock.Alive?.FontColour = Colour.Lerp(ColourTextTransparent, ColourTextFullColour, fade.At(t));
            uiGridImage.Alive?.MarginFloat = Margins(IconSideMargin, top.At(t), IconSideMargin, bottom.At(t));

            if (lastFrame)
                animationState = AnimationState.Static;
            return true;
        }

        public void ShowNotifyBadge(int count, NotifyType type)
        {
            var shown = type != NotifyType.None && count > 0;
            goNotifyIcon.Alive?.Active = shown;
            if (!shown)
                return;

            uiImageNotify.Alive?.AtlasSprite = NotificationIcon.SpriteFor(green: type == NotifyType.Green);
            uiTextBlockNotifyCount.Alive?.Text = NotificationIcon.TextFor(count);
        }

        void OnHold(UIControl control) => SetPressed(true);

        void OnLeave(UIControl control) => SetPressed(false);

        void OnClick(UIControl control)
        {
            SetPressed(false);
            if (!isEnabled)
                return;

            Audio.Post("Hud/Select");
            onClickDelegate?.Invoke(control);
        }

        void SetPressed(bool pressed)
        {
            isPressed = pressed;
            Skin();
        }

        void Skin()
        {
            uiImage.Alive?.VertexColour = isEnabled ? ColourImageFullColour : ColourImageFaded;
            uiGridImage.Alive?.Scale = isEnabled && isPressed ? ScaleWhenPressed : Vector2.One;
        }
    }
}
