namespace Dravon;

/// <summary>Where a follower of the route is at this moment. Angles are in radians.</summary>
public record struct RouteLocation(Vector3 Pos, Vector3 Target, float Yaw, float Pitch, float MoveYaw, bool HasTarget);
