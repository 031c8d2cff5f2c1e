namespace QOR.Utilities;

/// <summary>A typed reference that keeps nothing alive. A destroyed engine object counts as gone.</summary>
public sealed class WeakReference<T>(T? target, bool trackResurrection = false)
    : WeakReference(target, trackResurrection) where T : class
{
    public new T? Target
    {
        get => base.Target switch
        {
            EngineObject engineObject when engineObject == null => null,
            var held => (T?)held,
        };
        set => base.Target = value;
    }

    public override bool IsAlive => Target != null;
}
