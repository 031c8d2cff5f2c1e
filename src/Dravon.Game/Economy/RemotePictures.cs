namespace Dravon;

/// <summary>
/// The pictures of events and offers, which the server keeps and a screen fetches when it needs them.
/// </summary>
static class RemotePictures
{
    /// <summary>A large screen gets the file of double size.</summary>
    public static void Register(string id, string folderURL, string file, bool mipMap = false)
    {
        if (UIManager.Definition == UIDefinition.HD)
            file = file.Replace(".png", "@2x.png").Replace(".jpg", "@2x.jpg");

        RemoteContentManager.Instance.RegisterRemoteAsset(
            id, RemoteContentManager.ContentType.Texture, "", $"{folderURL}/{file}", mipMap);
    }
}
