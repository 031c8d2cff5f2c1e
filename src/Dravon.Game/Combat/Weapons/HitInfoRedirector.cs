namespace Dravon;

/// <summary>Passes the hits on its object to another.</summary>
public sealed class HitInfoRedirector : Script
{
    public SceneObject? Target;

    [Callable]
    public void Hit(HitInfo hit)
    {
        if (Target != null && Enabled && Target != Host)
            Target.Send(nameof(Hit), hit);
    }

    /// <summary>Whoever aims at this object then aims at the target, too.</summary>
    public void SetTargetMarkerRedirect(SceneObject target)
    {
        Target = target;
        if (Get<TargetMarker>().Alive is not { } marker)
            return;

        marker.SetOwnerObject(target);
        marker.RedirectOwnerObj = target;
    }
}
