namespace Dravon;

/// <summary>Shakes a vehicle when this part of it is hit.</summary>
public sealed class HitInfoCarRedirector : Script
{
    public SceneObject? Target;

    [Callable]
    public void Hit(HitInfo hit)
    {
        if (Target != null && Enabled)
            Target.Send("WobbleCar", hit);
    }
}
