namespace Dravon;

public abstract partial class UIGachaPanelBase
{
    /// <summary>A pack's name, its countdown, and its picture from the server.</summary>
    protected sealed class Header(UIButton uiHeader)
    {
        readonly UIElement uiElementPicture = uiHeader.Host.Need<UIElement>("Image: Banner");
        readonly UIImage uiImageToggle = uiHeader.Host.Need<UIImage>("Image: Toggle");
        readonly UIElement uiElementTimer = uiHeader.Host.Need<UIElement>("Grid: Timer");
        readonly UITextBlock uiTextBlockTimer = uiHeader.Host.Need<UITextBlock>("TextBlock: Timer");
        readonly XUIButton buttonHeader =
            new XUIButton(uiHeader, null, XUIButton.StateType.AnimateBorderColoursNotSize);

        readonly RemoteBanner banner = new(uiHeader.Host);

        /// <param name="onClickHeader">While its toggle shows.</param>
        public void Populate(string title, string subTitle, string friendlyID, Action? onClickHeader)
        {
            buttonHeader.SetEventHandler(_ => onClickHeader?.Invoke());
            uiHeader.Host.Need<UITextBlock>("TextBlock: Title").Text = title;
            uiHeader.Host.Need<UITextBlock>("TextBlock: SubTitle").Text = subTitle;
            HideTimer();
            banner.Load(key => CardEventManager.CreateContentID(friendlyID, key));
        }

        public void ShowTimer(string timer)
        {
            uiTextBlockTimer.Text = timer;
            uiElementTimer.SetDrawn(true);
        }

        public void HideTimer() => uiElementTimer.SetDrawn(false);

        public void ShowToggle(bool angleUp)
        {
            uiImageToggle.Scale = new(angleUp ? 1 : -1, 1);
            uiImageToggle.SetDrawn(true);
            buttonHeader.InstallEventHandlers();
        }

        public void HideToggle()
        {
            uiImageToggle.SetDrawn(false);
            buttonHeader.RemoveEventHandlers();
        }

        public void Update()
        {
            banner.Update();
            FillWithPicture();
        }

        public void CleanUp() => banner.CleanUp();

        /// <summary>The last headers reach down to the end of a wide page, further than their picture is high.</summary>
        void FillWithPicture()
        {
            var picture = uiElementPicture.RenderSize.Height / UIManager.DefinitionScalar;
            var room = uiHeader.RenderSize.Height / UIManager.DefinitionScalar - uiElementPicture.Margin.Top;
            uiElementPicture.Scale = new(picture > 0 ? MathF.Max(1, room / picture) : 1);
        }
    }
}
