namespace Dravon;

/// <summary>Decides where the world is heard from: at the proxy that was switched on last.</summary>
public sealed class AudioListenerManager : MonoSingletonAuto<AudioListenerManager>
{
    /// <summary>The newest first.</summary>
    readonly List<AudioListenerProxy> listenerProxies = [];

    protected override void OnStarted() => Audio.Listener = Transform;

    protected override void OnStep() => UpdateListener();

    public void AddListenerProxy(AudioListenerProxy proxy) => listenerProxies.Insert(0, proxy);

    public void RemoveListenerProxy(AudioListenerProxy proxy) => listenerProxies.Remove(proxy);

    public void UpdateListener() => (Transform.Position, Transform.Rotation) = listenerProxies is [var ear, ..]
        ? (ear.Transform.Position, ear.Transform.Rotation)
        : (Vector3.Zero, Quaternion.Identity);
}
