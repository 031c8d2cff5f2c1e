namespace Dravon;

/// <summary>A copy of a plain template.</summary>
public sealed class PrefabInstance : Script, IGameAssetInstance
{
    Renderer[]? myRenderers;

    public Animator? Animator => null;

    public SceneObject GameObject => Host;

    /// <summary>As they were at the first call, inactive ones included.</summary>
    public Renderer[] Renderers => myRenderers ??= Host.AllBelow<Renderer>();

    public void Show(bool state)
    {
        foreach (var renderer in Renderers)
            renderer.Alive?.Enabled = state;
    }

    public void SetShadowCastReceive(bool cast, bool receive)
    {
        foreach (var renderer in Renderers)
        {
            if (renderer != null)
                (renderer.CastShadows, renderer.ReceiveShadows) = (cast, receive);
        }
    }
}
