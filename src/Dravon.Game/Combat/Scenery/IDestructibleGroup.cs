namespace Dravon;

/// <summary>What shares in the damage that its stages take.</summary>
public interface IDestructibleGroup
{
    int TypeBits { get; set; }

    /// <returns>Whether this damage destroyed the group.</returns>
    bool OnChildDamaged(DamageLevel child, float damage, HitInfo hit);
}
