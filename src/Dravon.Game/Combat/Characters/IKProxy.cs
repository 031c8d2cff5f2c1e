namespace Dravon;

/// <summary>Sits beside an animator and tells others when hands and looks can be set.</summary>
public sealed class IKProxy : Script
{
    /// <summary>Comes with the number of the layer.</summary>
    public event Action<int>? OnAnimatorIKEvent;

    protected override void OnAnimatorIk(int layer) => OnAnimatorIKEvent?.Invoke(layer);
}
