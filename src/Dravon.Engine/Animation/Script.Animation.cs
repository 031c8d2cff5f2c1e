namespace Dravon.Engine;

// The hooks of an animator come to the enabled scripts on its own object.
public abstract partial class Script
{
    internal void TellRootMotion() => OnRootMotion();

    internal void TellAnimatorIk(int layer) => OnAnimatorIk(layer);

    /// <summary>A notice after the step's root motion was found and, if the animator applies it, applied.</summary>
    protected virtual void OnRootMotion()
    {
    }

    /// <summary>The clips have posed the bones: the time to give goals for hands and head.</summary>
    protected virtual void OnAnimatorIk(int layer)
    {
    }
}
