namespace Dravon.Cards;

/// <summary>The address of a cell as cards, routes and messages keep it.</summary>
/// <remarks>
/// Columns grow towards +x, rows towards -z, and odd columns sit half a cell towards the lower rows. A segment is one
/// of the six sectors around a centre, numbered like the direction that runs through its middle.
/// </remarks>
public record struct GridLocation(int Row, int Column)
{
    /// <summary>A little more than half a segment, so that a cell on a border belongs to both sides.</summary>
    const double SegmentReach = 30.05;

    /// <summary>Reads "row:column"; what is not a number counts as 0.</summary>
    public static GridLocation Parse(string text)
    {
        if (text.Split(':', StringSplitOptions.RemoveEmptyEntries) is not [var row, var column])
            return default;

        return new GridLocation(int.TryParse(row, out var y) ? y : 0, int.TryParse(column, out var x) ? x : 0);
    }

    /// <summary>Reads "column:row", as the ways in data files have it.</summary>
    public static GridLocation ParseColumnFirst(string text)
    {
        var (column, row) = Parse(text);
        return new GridLocation(row, column);
    }

    public static bool Equals(GridLocation a, GridLocation b) => a == b;

    public readonly Hex ToHex() => new(this);

    public readonly GridLocation GetNeighbour(int n) => ToHex().Neighbour(n).ToGridLocation();

    /// <returns>The direction in which the location lies next to this one; -1 if it does not.</returns>
    public readonly int GetIndexFromNeighbour(GridLocation location)
    {
        for (var n = 0; n < Hex.Directions; n++)
        {
            if (GetNeighbour(n) == location)
                return n;
        }

        return -1;
    }

    public readonly int DistanceTo(GridLocation location) => Hex.Distance(ToHex(), location.ToHex());

    /// <summary>A cell on a border counts for the segment clockwise of it.</summary>
    public readonly int GetSegmentForLocation(GridLocation location) =>
        (int)Math.Floor((BearingOf(location) + 390) / 60) % Hex.Directions;

    public readonly bool IsLocationInSegment(GridLocation location, int segment) =>
        Math.Abs(Math.IEEERemainder(BearingOf(location) - segment * 60.0, 360)) <= SegmentReach;

    public readonly bool IsLocationInSegment(GridLocation location, int segment, int safeRadius) =>
        DistanceTo(location) <= safeRadius || IsLocationInSegment(location, segment);

    public readonly bool IsLocationInSegments(GridLocation location, IReadOnlyList<int> segments, int safeRadius)
    {
        for (var i = 0; i < segments.Count; i++)
        {
            if (IsLocationInSegment(location, segments[i]))
                return true;
        }

        return DistanceTo(location) <= safeRadius;
    }

    /// <summary>The wedge of one segment from this centre outwards; it may reach beyond any grid.</summary>
    public readonly List<GridLocation> GetAllGridLocationsForSegment(int segment, int radius)
    {
        List<GridLocation> wedge = [];
        var spine = this;
        for (var ring = 0; ring <= radius; ring++)
        {
            wedge.Add(spine);
            var (right, left) = (spine, spine);
            for (var i = 0; i < ring / 2; i++)
            {
                right = right.GetNeighbour(segment + 2);
                left = left.GetNeighbour(segment - 2);
                wedge.Add(right);
                wedge.Add(left);
            }

            spine = spine.GetNeighbour(segment);
        }

        return wedge;
    }

    public override readonly int GetHashCode() => Row ^ Column;

    public override readonly string ToString() => $"{Row}:{Column}";

    /// <summary>Degrees from +z towards +x. The size of the cells makes no difference to an angle.</summary>
    readonly double BearingOf(GridLocation location)
    {
        var offset = location.ToHex() - ToHex();
        var radians = Math.Atan2(Math.Sqrt(3) * offset.Q, offset.R - offset.S);

        // Rounded, so that a border is exactly a border.
        return Math.Round(double.RadiansToDegrees(radians), 6);
    }
}
