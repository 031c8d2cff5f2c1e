namespace Dravon;

/// <summary>Nothing below it casts a shadow, and only what is on the layer for it receives one.</summary>
public sealed class ShadowCastReceiveOff : Script
{
    public static void Apply(SceneObject root)
    {
        foreach (var renderer in root.AllBelow<Renderer>())
            (renderer.CastShadows, renderer.ReceiveShadows) =
                (false, renderer.Host.Layer == (int)Layers.User_ShadowReceive);
    }

    protected override void OnStarted() => Apply(Host);
}
