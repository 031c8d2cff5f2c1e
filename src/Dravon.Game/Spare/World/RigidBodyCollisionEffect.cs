namespace Dravon;

/// <summary>Shows an effect where its body strikes something.</summary>
public sealed class RigidBodyCollisionEffect : Script
{
    const int AnyLayer = -1;

    public SceneObject? CollisionEffect;

    /// <summary>Only the first blow counts, and it ends the countdown of a <see cref="DestroyDelayed"/>.</summary>
    public bool OnetimeCollision = true;

    public int LayerToCollide = AnyLayer;

    bool bFirstCollision = true;

    protected override void OnContact(Contact contact)
    {
        if (LayerToCollide != AnyLayer && contact.Other.Host.Layer != LayerToCollide)
            return;
        if (OnetimeCollision && !bFirstCollision)
            return;

        if (CollisionEffect != null)
        {
            var effects = SceneManager.GetPartition(PartitionID.VFX).Transform;
            SceneManager.ObjectPools?.Instantiate(CollisionEffect, Transform.Position, Quaternion.Identity, effects);
        }

        bFirstCollision = false;
        if (OnetimeCollision)
            Get<DestroyDelayed>().Alive?.ForceTimeout();
    }
}
