namespace Dravon;

/// <summary>A place on the route where the squad stands, and the way it faces there.</summary>
public record struct RouteSectionPositioner
{
    public Vector3 Pos;

    /// <summary>The point that the camera looks at.</summary>
    public Vector3 Target;

    /// <summary>The heading, in radians.</summary>
    public float Rot;

    /// <summary>Which points of the two camera paths these are; -1 for none.</summary>
    public int RouteStepIndexPos, RouteStepIndexTarget;
}
