namespace Dravon.Engine;

/// <summary>Two colliders have begun to touch.</summary>
/// <param name="Normal">Points from the other collider towards the own one.</param>
/// <param name="RelativeVelocity">The other's less the own, just before they met.</param>
public record struct Contact(Collider Own, Collider Other, Vector3 Point, Vector3 Normal, Vector3 RelativeVelocity);
