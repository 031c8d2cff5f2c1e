namespace Dravon;

public abstract partial class UIGachaPanelBase
{
    /// <summary>A pack's name, its countdown, and its picture from the server.</summary>
    protected sealed class Header(UIButton uiHeader)
    {
        const float FadeInBannerDuration = 0.5f;

        readonly UIImage uiImageBanner = uiHeader.Host.Need<UIImage>("Image: Banner");
        readonly UIImage uiImageToggle = uiHeader.Host.Need<UIImage>("Image: Toggle");
        readonly UIElement uiElementTimer = uiHeader.Host.Need<UIElement>("Grid: Timer");
        readonly UITextBlock uiTextBlockTimer = uiHeader.Host.Need<UITextBlock>("TextBlock: Timer");
        readonly XUIButton buttonHeader = new(uiHeader, null, XUIButton.StateType.AnimateBorderColoursNotSize);
        readonly RemoteUIContentRef[] remoteContentList = uiHeader.Host.AllBelow<RemoteUIContentRef>();

        /// <summary>Each image that waits for a picture or has one: the template's material, and its own.</summary>
        readonly List<(UIImage Image, Material Original, Material Copy)> skinned = [];

        bool fadeInBanner;

        /// <param name="onClickHeader">Null for a header that takes no taps.</param>
        public void Populate(string title, string subTitle, string friendlyID, Action? onClickHeader)
        {
            buttonHeader.SetEventHandler(_ => onClickHeader?.Invoke());
            if (onClickHeader != null)
                buttonHeader.InstallEventHandlers();
            else
                buttonHeader.RemoveEventHandlers();

            uiHeader.Host.Need<UITextBlock>("TextBlock: Title").Text = title;
            uiHeader.Host.Need<UITextBlock>("TextBlock: SubTitle").Text = subTitle;
            HideTimer();
            CleanUp();
            foreach (var content in remoteContentList)
                LoadPicture(content, CardEventManager.CreateContentID(friendlyID, content.ContentID));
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
        }

        public void HideToggle() => uiImageToggle.SetDrawn(false);

        public void Update()
        {
            if (!fadeInBanner)
                return;

            var alpha = MathF.Min(1, uiImageBanner.VertexColour.A + Clock.Delta / FadeInBannerDuration);
            (uiImageBanner.VertexColour, fadeInBanner) = (Colour.White.WithAlpha(alpha), alpha < 1);
            uiImageBanner.SetDrawn(true);
        }

        public void CleanUp()
        {
            (uiImageBanner.VertexColour, fadeInBanner) = (Colour.White.WithAlpha(0), false);
            uiImageBanner.SetDrawn(false);
            foreach (var (image, original, copy) in skinned)
            {
                image.ImageMaterial = original;
                EngineObject.Destroy(copy);
            }

            skinned.Clear();
        }

        void LoadPicture(RemoteUIContentRef content, string id)
        {
            var pictures = RemoteContentManager.Instance;
            if (content.Get<UIImage>().Alive is not { ImageMaterial: { } original } image
                || !pictures.HasRemoteAsset(id))
                return;

            var copy = new Material(original);
            skinned.Add((image, original, copy));
            pictures.LoadRemoteTexture(id, error =>
            {
                // The screen may have ended meanwhile, or the next sale begun.
                if (error || !skinned.Contains((image, original, copy))
                    || pictures.GetRemoteTexture(id).Alive is not { } picture)
                    return;

                copy.Set(content.ContentTarget, picture);
                image.ImageMaterial = copy;
                fadeInBanner |= image == uiImageBanner;
            });
        }
    }
}
