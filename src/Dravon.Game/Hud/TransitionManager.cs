namespace Dravon;

/// <summary>The fades between screens.</summary>
public sealed class TransitionManager : MonoSingletonAuto<TransitionManager>
{
    /// <summary>No transition shows until one is started.</summary>
    public void Init() => Helper.SetChildrenActive(Transform, false);
}
