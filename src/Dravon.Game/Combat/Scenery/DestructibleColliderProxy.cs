namespace Dravon;

/// <summary>A collider that takes the hits for a destructible elsewhere.</summary>
public sealed class DestructibleColliderProxy : Script
{
    public SceneObject? RedirectObject;

    [Callable]
    public void Hit(HitInfo hit)
    {
        if (RedirectObject != null && RedirectObject != Host)
            RedirectObject.Send(nameof(Hit), hit);
    }
}
