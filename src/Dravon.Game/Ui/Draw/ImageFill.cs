using static Dravon.UIElement;

namespace Dravon;

/// <summary>Cuts a picture down to a share of itself: from one edge, or as a pie from twelve o'clock.</summary>
/// <remarks>
/// Points are numbered like this, the plain quad having only the first four:
/// <code>
/// 0  4  1
/// 5  6  7
/// 2  8  3
/// </code>
/// </remarks>
static class ImageFill
{
    /// <summary>Position and texture coordinate move together, so the picture is cut off and not squeezed.</summary>
    public readonly record struct Point(Vector2 Position, Vector2 Uv)
    {
        public Point Towards(Point other, float share) =>
            new(Position + (other.Position - Position) * share, Uv + (other.Uv - Uv) * share);
    }

    /// <summary>The centre and the nine points of a full turn.</summary>
    public const int MostPoints = 10;

    const int Sectors = 8;
    const float SectorAngle = MathF.PI / 4;
    const int Centre = 6;

    static readonly int[] RadialOrder = [4, 1, 7, 3, 8, 2, 5, 0, 4];
    static readonly int[] RadialReverseOrder = [4, 0, 5, 2, 8, 3, 7, 1, 4];

    // For each direction the two outer lines of points and the middle one, from the edge where the fill starts.
    static readonly (int Near, int Middle, int Far)[] LeftToRight = [(0, 4, 1), (2, 8, 3), (5, 6, 7)];
    static readonly (int Near, int Middle, int Far)[] RightToLeft = [(1, 4, 0), (3, 8, 2), (7, 6, 5)];
    static readonly (int Near, int Middle, int Far)[] TopToBottom = [(0, 5, 2), (1, 7, 3), (4, 6, 8)];
    static readonly (int Near, int Middle, int Far)[] BottomToTop = [(2, 5, 0), (3, 7, 1), (8, 6, 4)];

    static readonly int[] FanForwards = [.. Enumerable.Range(1, Sectors).SelectMany(i => new[] { 0, i, i + 1 })];
    static readonly int[] FanBackwards = [.. Enumerable.Range(1, Sectors).SelectMany(i => new[] { 0, i + 1, i })];

    /// <summary>Fills the quad in the first four points, in place.</summary>
    /// <returns>For a pie the number of its points, the centre first; 0 when the points are still a quad.</returns>
    public static int ApplyFill(FillDirectionType type, float amount, Span<Point> points)
    {
        amount = float.Clamp(amount, 0, 1);
        if (type is not (FillDirectionType.Radial or FillDirectionType.RadialReverse))
        {
            foreach (var (near, _, far) in LinesOf(type))
            {
                if (far < 4)
                    points[far] = points[near].Towards(points[far], amount);
            }

            return 0;
        }

        points[4] = points[0].Towards(points[1], 0.5f);
        points[5] = points[0].Towards(points[2], 0.5f);
        points[6] = points[0].Towards(points[3], 0.5f);
        points[7] = points[1].Towards(points[3], 0.5f);
        points[8] = points[2].Towards(points[3], 0.5f);

        // Odd sectors start in the middle of an edge, even ones in a corner.
        var sectors = (int)MathF.Ceiling(Sectors * amount);
        var covered = Sectors * amount - (sectors - 1);
        var along = sectors % 2 == 1 ? MathF.Tan(covered * SectorAngle) : 1 - MathF.Tan((1 - covered) * SectorAngle);
        return Sweep(type, sectors, along, points);
    }

    /// <summary>Fills the grid of a mirrored picture in place, one half after the other.</summary>
    /// <returns>For a pie the number of its points, the centre first; 0 when the points are still a grid.</returns>
    public static int ApplyFillMirrored(FillDirectionType type, float amount, Span<Point> points)
    {
        amount = float.Clamp(amount, 0, 1);
        if (type is FillDirectionType.Radial or FillDirectionType.RadialReverse)
        {
            var whole = (int)(Sectors * amount);
            return whole == Sectors
                ? 0
                : Sweep(type, whole + 1, MathF.Tan((Sectors * amount - whole) * SectorAngle), points);
        }

        foreach (var (near, middle, far) in LinesOf(type))
        {
            if (amount <= 0.5f)
                points[far] = points[middle] = points[near].Towards(points[middle], 2 * amount);
            else
                points[far] = points[middle].Towards(points[far], 2 * amount - 1);
        }

        return 0;
    }

    /// <summary>The triangles of a pie of that many points, facing the same way whichever way it turns.</summary>
    public static ReadOnlySpan<int> Fan(int points, bool backwards) =>
        (backwards ? FanBackwards : FanForwards).AsSpan(0, 3 * (points - 2));

    /// <param name="along">How far along its edge the last sector reaches.</param>
    static int Sweep(FillDirectionType type, int sectors, float along, Span<Point> points)
    {
        var order = type == FillDirectionType.Radial ? RadialOrder : RadialReverseOrder;
        Span<Point> grid = stackalloc Point[9];
        points[..9].CopyTo(grid);

        points[0] = grid[Centre];
        for (var i = 0; i <= sectors; i++)
            points[i + 1] = grid[order[i]];
        if (sectors > 0)
            points[sectors + 1] = points[sectors].Towards(points[sectors + 1], along);
        return sectors + 2;
    }

    static (int Near, int Middle, int Far)[] LinesOf(FillDirectionType type) => type switch
    {
        FillDirectionType.LeftToRight => LeftToRight,
        FillDirectionType.RightToLeft => RightToLeft,
        FillDirectionType.TopToBottom => TopToBottom,
        FillDirectionType.BottomToTop => BottomToTop,
        FillDirectionType.Solid or FillDirectionType.Radial or FillDirectionType.RadialReverse => [],
    };
}
