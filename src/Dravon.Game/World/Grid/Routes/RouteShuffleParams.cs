namespace Dravon;

/// <summary>How new routes are drawn for one pier.</summary>
public sealed class RouteShuffleParams(
    float lengthMin, float lengthMax, float widthMin, float widthMax, float angleSpanLimit, float exclusionHexRadius,
    int numWaypoints, int routeLengthMax, int routeLengthTolerance, int routeLengthAttempts)
{
    public float LengthMin = lengthMin, LengthMax = lengthMax;
    public float WidthMin = widthMin, WidthMax = widthMax;

    /// <summary>Half the angle of the cone, from the headquarters towards the pier, that holds the waypoints.</summary>
    public float AngleSpanLimit = angleSpanLimit;

    /// <summary>Waypoints lie further apart than this.</summary>
    public float ExclusionHexRadius = exclusionHexRadius;
    public int NumWaypoints = numWaypoints;

    /// <summary>The number of cells to aim for.</summary>
    public int RouteLengthMax = routeLengthMax;

    /// <summary>A route that misses the length by no more than this is taken at once.</summary>
    public int RouteLengthTolerance = routeLengthTolerance;
    public int RouteLengthAttempts = routeLengthAttempts;

    public RouteShuffleParams() : this(0, 0, 0, 0, 0, 0, 0, 0, 0, 0)
    {
    }
}
