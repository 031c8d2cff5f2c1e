namespace Dravon;

/// <summary>Sits beside an animator, and passes on its notices and the events of its clips.</summary>
public sealed class IKProxy : Script
{
    /// <summary>Hands and looks can be set now. Comes with the number of the layer.</summary>
    public event Action<int>? OnAnimatorIKEvent;

    public event Action? OnAnimatorMoveEvent;

    public event Action<int>? OnEvent_ThrowGrenade;

    public event Action<string>? OnEvent_PlaySound;

    protected override void OnAnimatorIk(int layer) => OnAnimatorIKEvent?.Invoke(layer);

    protected override void OnRootMotion() => OnAnimatorMoveEvent?.Invoke();

    [Callable]
    public void Event_ThrowGrenade(int i) => OnEvent_ThrowGrenade?.Invoke(i);

    [Callable]
    public void AnimEventPlaySound(string s) => OnEvent_PlaySound?.Invoke(s);
}
