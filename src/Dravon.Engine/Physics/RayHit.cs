namespace Dravon.Engine;

/// <summary>Where a ray enters a collider.</summary>
public record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance);
