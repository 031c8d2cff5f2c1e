namespace Dravon;

/// <summary>While it is on, the world is heard from its object.</summary>
public sealed class AudioListenerProxy : Script
{
    protected override void OnEnabled() => AudioListenerManager.Instance.AddListenerProxy(this);

    protected override void OnDisabled()
    {
        if (AudioListenerManager.ValidInstance)
            AudioListenerManager.Instance.RemoveListenerProxy(this);
    }
}
