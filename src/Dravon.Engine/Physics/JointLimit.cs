namespace Dravon.Engine;

/// <summary>How far a joint may turn one way, in degrees. Limits are hard: the other two values are only kept.</summary>
public record struct JointLimit(float Limit, float Bounciness = 0, float ContactDistance = 0);
