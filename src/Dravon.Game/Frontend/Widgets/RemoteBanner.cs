namespace Dravon;

/// <summary>Dresses a header's images with pictures from the server. "Image: Banner" fades in.</summary>
public sealed class RemoteBanner(SceneObject header)
{
    const float FadeInBannerDuration = 0.5f;

    readonly UIImage uiImageBanner = header.Need<UIImage>("Image: Banner");
    readonly RemoteUIContentRef[] remoteContentList = header.AllBelow<RemoteUIContentRef>();

    /// <summary>Each image that waits for a picture or has one: the template's material, and its own.</summary>
    readonly List<(UIImage Image, Material Original, Material Copy)> skinned = [];

    bool fadeInBanner;

    /// <param name="idOfKey">Gives the id under which the picture of an image's key is registered.</param>
    public void Load(Func<string, string> idOfKey)
    {
        CleanUp();
        foreach (var content in remoteContentList)
            LoadPicture(content, idOfKey(content.ContentID));
    }

    public void Update()
    {
        if (!fadeInBanner)
            return;

        var alpha = MathF.Min(1, uiImageBanner.VertexColour.A + Clock.Delta / FadeInBannerDuration);
        (uiImageBanner.VertexColour, fadeInBanner) = (Colour.White.WithAlpha(alpha), alpha < 1);
    }

    public void CleanUp()
    {
        (uiImageBanner.VertexColour, fadeInBanner) = (Colour.White.WithAlpha(0), false);
        uiImageBanner.SetDrawn(false);
        foreach (var (image, original, copy) in skinned)
        {
            image.ImageMaterial = original;
            image.SetDrawn(false);
            EngineObject.Destroy(copy);
        }

        skinned.Clear();
    }

    void LoadPicture(RemoteUIContentRef content, string id)
    {
        var pictures = RemoteContentManager.Instance;
        if (content.Get<UIImage>().Alive is not { ImageMaterial: { } original } image || !pictures.HasRemoteAsset(id))
            return;

        var copy = new Material(original);
        skinned.Add((image, original, copy));
        pictures.LoadRemoteTexture(id, error =>
        {
            // The screen may have ended meanwhile, or the next sale or event begun.
            if (error || !skinned.Contains((image, original, copy))
                || pictures.GetRemoteTexture(id).Alive is not { } picture)
                return;

            copy.Set(content.ContentTarget, picture);
            image.ImageMaterial = copy;
            image.SetDrawn(true);
            fadeInBanner |= image == uiImageBanner;
        });
    }
}
