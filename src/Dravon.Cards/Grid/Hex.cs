using System.Numerics;

namespace Dravon.Cards;

/// <summary>A cell of a hex grid in cube coordinates, the form to calculate with.</summary>
/// <remarks>Q is the column, S carries the row, R follows from both. Directions run clockwise from +z.</remarks>
public record struct Hex(int Q, int R, int S)
{
    public const int Directions = 6;

    static readonly Hex[] Neighbours =
        [new(0, 1, -1), new(1, 0, -1), new(1, -1, 0), new(0, -1, 1), new(-1, 0, 1), new(-1, 1, 0)];

    public Hex(GridLocation location) : this(location.Column, 0, location.Row - RowShift(location.Column)) =>
        R = -Q - S;

    public readonly bool IsValid => S == -Q - R;

    public readonly int Length => (Math.Abs(Q) + Math.Abs(R) + Math.Abs(S)) / 2;

    public static Hex operator +(Hex a, Hex b) => new(a.Q + b.Q, a.R + b.R, a.S + b.S);

    public static Hex operator -(Hex a, Hex b) => new(a.Q - b.Q, a.R - b.R, a.S - b.S);

    public static int Distance(Hex a, Hex b) => (a - b).Length;

    /// <param name="direction">Any integer: -1 is 5, 7 is 1.</param>
    public static Hex Direction(int direction) => Neighbours[(direction % Directions + Directions) % Directions];

    /// <summary>A key of thirty bits, ten for each coordinate.</summary>
    public static int ID(Hex hex) => ((hex.Q + 512) & 1023) << 20 | ((hex.R + 512) & 1023) << 10 | (hex.S + 512) & 1023;

    public static Hex Scale(Hex hex, int k) => new(hex.Q * k, hex.R * k, hex.S * k);

    /// <summary>The hex nearest to a point between hexes.</summary>
    public static Hex Round(float x, float y, float z)
    {
        var (q, r, s) = ((int)MathF.Round(x), (int)MathF.Round(y), (int)MathF.Round(z));
        var (dx, dy, dz) = (MathF.Abs(q - x), MathF.Abs(r - y), MathF.Abs(s - z));

        if (dx > dy && dx > dz)
            return new Hex(-r - s, r, s);
        return dy > dz ? new Hex(q, -q - s, s) : new Hex(q, r, -q - r);
    }

    /// <param name="tileSize">From the centre of a flat-topped hex to its corners.</param>
    public static Hex PointToHex(Vector2 point, float tileSize)
    {
        var q = point.X * 0.6666667f / tileSize;
        var s = (point.Y * 0.57735026f + point.X / -3) / tileSize;
        return Round(q, -q - s, s);
    }

    /// <summary>The hexes on the straight line, both ends included.</summary>
    public static List<Hex> Line(Hex a, Hex b)
    {
        var steps = Distance(a, b);
        if (steps == 0)
            return [a];

        var line = new List<Hex>(steps + 1);
        for (var i = 0; i <= steps; i++)
        {
            var t = MathF.Min(i * (1f / steps), 1);
            line.Add(Round(a.Q + (b.Q - a.Q) * t, a.R + (b.R - a.R) * t, a.S + (b.S - a.S) * t));
        }

        return line;
    }

    /// <summary>All hexes within the radius, column by column.</summary>
    public static List<Hex> Range(Hex center, int radius)
    {
        List<Hex> hexes = [];
        for (var dq = -radius; dq <= radius; dq++)
        {
            for (var dr = Math.Max(-radius, -dq - radius); dr <= Math.Min(radius, -dq + radius); dr++)
                hexes.Add(center + new Hex(dq, dr, -dq - dr));
        }

        return hexes;
    }

    /// <summary>The hexes at exactly the radius, clockwise from direction 0.</summary>
    public static List<Hex> Ring(Hex center, int radius) => InnerOuterRing(center, radius, radius);

    /// <summary>All hexes within the radius, ring by ring from the centre.</summary>
    public static List<Hex> Spiral(Hex center, int radius) => InnerOuterRing(center, 0, radius);

    public static List<Hex> InnerOuterRing(Hex center, int innerRadius, int outerRadius)
    {
        List<Hex> hexes = innerRadius == 0 ? [center] : [];
        for (var radius = Math.Max(innerRadius, 1); radius <= outerRadius; radius++)
        {
            var hex = center + Scale(Direction(0), radius);
            for (var step = 0; step < Directions * radius; step++)
            {
                hexes.Add(hex);
                hex = hex.Neighbour(step / radius + 2);
            }
        }

        return hexes;
    }

    public void Invalidate() => this = new Hex(-1, -1, -1);

    public readonly int DistanceTo(Hex other) => Distance(this, other);

    public readonly Hex Neighbour(int direction) => this + Direction(direction);

    /// <summary>Turned clockwise around the origin by so many sixths of a circle.</summary>
    public readonly Hex Turned(int sixths) => sixths <= 0 ? this : new Hex(-S, -Q, -R).Turned(sixths - 1);

    public readonly GridLocation ToGridLocation() => new(S + RowShift(Q), Q);

    public override readonly int GetHashCode() => Q ^ R ^ S;

    public override readonly string ToString() => $"({Q}, {R}, {S})";

    static int RowShift(int column) => (column + (column & 1)) / 2;
}
