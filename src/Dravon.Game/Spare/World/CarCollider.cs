namespace Dravon;

/// <summary>Marks the collider of a vehicle.</summary>
public sealed class CarCollider : Component
{
    public bool TurnoffCollision;
}
