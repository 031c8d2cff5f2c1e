namespace Dravon;

/// <summary>The pictures of offers and events. Each is downloaded when a screen first asks.</summary>
public sealed class RemoteContentManager : MonoSingletonAuto<RemoteContentManager>
{
    readonly Dictionary<string, RemoteContentInfo> remoteContentMap = [];
    readonly Dictionary<string, Texture> remoteTextureMap = [];

    public enum ContentType
    {
        Texture,
    }

    /// <summary>A texture that is held under the id already stays until it is released.</summary>
    public void RegisterRemoteAsset(string id, ContentType type, string srcAsset, string url, bool mipMap) =>
        remoteContentMap[id] = new RemoteContentInfo(id, type, srcAsset, url, mipMap);

    public bool HasRemoteAsset(string id) => remoteContentMap.ContainsKey(id);

    /// <param name="del">Gets true after an error; a later load tries again.</param>
    public void LoadRemoteTexture(string id, Action<bool>? del) => Run(LoadRemoteTexture_Async(id, del));

    public Steps LoadRemoteTexture_Async(string id, Action<bool>? del)
    {
        var info = remoteContentMap.GetValueOrDefault(id);
        if (info != null && !remoteTextureMap.ContainsKey(id))
        {
            using var www = WebCall.Get(info.Url);
            yield return www;

            var picture = Task.Run(() => www.Error == null ? Texture.FromImage(www.Bytes, info.MipMap) : null);
            yield return Wait.For(picture);

            // A second load of the same picture may have been quicker.
            if (remoteTextureMap.ContainsKey(id))
                Destroy(picture.Result);
            else
                Keep(info, picture.Result, www.Error);
        }

        del?.Invoke(!remoteTextureMap.ContainsKey(id));
    }

    /// <summary>Null until it has been downloaded.</summary>
    public Texture? GetRemoteTexture(string id) => remoteTextureMap.GetValueOrDefault(id);

    public void ReleaseRemoteTexture(string id)
    {
        if (remoteTextureMap.Remove(id, out var texture))
            Destroy(texture);
    }

    void Keep(RemoteContentInfo info, Texture? texture, string? error)
    {
        if (texture == null)
        {
            Log.Error($"WWW ERROR : {error ?? "it is no picture"} [URL:{info.Url}]");
            return;
        }

        (texture.Wrap, texture.Name) = (Wrap.Clamp, info.Id);
        remoteTextureMap[info.Id] = texture;
    }

    /// <summary>Where a picture lies.</summary>
    public sealed record RemoteContentInfo(string Id, ContentType Type, string SrcAsset, string Url, bool MipMap);
}
