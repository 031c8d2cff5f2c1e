using System.Diagnostics.CodeAnalysis;
using Clipper2Lib;

namespace Dravon;

public static partial class UIClipper
{
    /// <summary>The polygon library works in whole numbers: tenths of a unit.</summary>
    const float ScaleFactor = 10;

    const float ThinnestQuad = 0.001f;

    static readonly Vector3[] SimpleClippedVertices = new Vector3[4];
    static readonly Vector2[] SimpleClippedUVs = new Vector2[4];
    static readonly int[] SimpleClippedTriangles = [0, 1, 2, 2, 3, 0];

    static readonly Clipper64 Library = new();
    static readonly Path64 Polygon = [];
    static readonly Path64 ClipPolygon = [];
    static readonly Paths64 Solution = [];

    /// <summary>Cuts one quad. All results are null when nothing is left, and valid only until the next call.</summary>
    /// <param name="vertices">Four corners in element clip space, in the order of their outline.</param>
    /// <param name="uvs">Their texture coordinates with v from the top; empty for none.</param>
    /// <param name="clipRect">The area, in element clip space.</param>
    /// <param name="clippedVertices">In mesh space.</param>
    /// <param name="clippedUVs">With v from the bottom, as a mesh wants them.</param>
    /// <param name="rotated90">Corner 1 lies above or below corner 0, not beside it.</param>
    /// <param name="uvFlipped">The picture lies transposed in its texture.</param>
    public static void ClipVertices(
        ReadOnlySpan<Vector2> vertices,
        ReadOnlySpan<Vector2> uvs,
        ReadOnlySpan<Vector2> clipRect,
        out Vector3[]? clippedVertices,
        out Vector2[]? clippedUVs,
        out int[]? clippedTriangles,
        bool rotated90,
        bool uvFlipped)
    {
        clippedUVs = null;
        var clamp = GetClipMethod() == ClipMethod.Simple && IsUpright(clipRect);
        var survived = clamp
            ? ClampQuad(vertices, clipRect, rotated90, out clippedVertices, out clippedTriangles)
            : CutPolygon(vertices, clipRect, out clippedVertices, out clippedTriangles);
        if (!survived || uvs.IsEmpty)
            return;

        var vertexSize = rotated90
            ? new Vector2(vertices[3].X, vertices[1].Y) - vertices[0]
            : new Vector2(vertices[1].X, vertices[3].Y) - vertices[0];
        var uvSize = uvFlipped
            ? new Vector2(uvs[3].X, uvs[1].Y) - uvs[0]
            : new Vector2(uvs[1].X, uvs[3].Y) - uvs[0];

        clippedUVs = clamp ? SimpleClippedUVs : new Vector2[clippedVertices!.Length];
        MapTexture(clippedVertices!, vertices[0], vertexSize, uvs[0], uvSize, rotated90 != uvFlipped, clippedUVs);
    }

    /// <summary>Cuts any polygon. Texture coordinates come from laying one rectangle onto the other.</summary>
    public static void ClipVerticesNonQuad(
        ReadOnlySpan<Vector2> vertices,
        ReadOnlySpan<Vector2> uvs,
        Rect vertexRect,
        Rect uvRect,
        ReadOnlySpan<Vector2> clipRect,
        out Vector3[]? clippedVertices,
        out Vector2[]? clippedUVs,
        out int[]? clippedTriangles)
    {
        clippedUVs = null;
        if (!CutPolygon(vertices, clipRect, out clippedVertices, out clippedTriangles) || uvs.IsEmpty)
            return;

        clippedUVs = new Vector2[clippedVertices.Length];
        MapTexture(
            clippedVertices,
            new(vertexRect.X, vertexRect.Y),
            new(vertexRect.Width, vertexRect.Height),
            new(uvRect.X, uvRect.Y),
            new(uvRect.Width, uvRect.Height),
            transposed: false,
            clippedUVs);
    }

    /// <summary>Cuts one convex polygon by another, edge by edge. Unlike the library, it makes no garbage.</summary>
    /// <param name="into">Room for the corners of both.</param>
    /// <returns>How many corners are left.</returns>
    public static int CutConvex(ReadOnlySpan<Vector2> outline, ReadOnlySpan<Vector2> area, Span<Vector2> into)
    {
        if (area.Length < 3)
            return 0;

        Span<Vector2> before = stackalloc Vector2[into.Length];
        var inward = MathF.Sign(Side(area[0], area[1], area[2]));
        var count = inward == 0 ? 0 : outline.Length;
        outline.CopyTo(into);
        for (var edge = 0; edge < area.Length; edge++)
        {
            var (from, to, corners) = (area[edge], area[(edge + 1) % area.Length], count);
            into[..corners].CopyTo(before);
            count = 0;
            for (var i = 0; i < corners; i++)
            {
                var (here, next) = (before[i], before[(i + 1) % corners]);
                var (hereIn, nextIn) = (inward * Side(from, to, here), inward * Side(from, to, next));
                if (hereIn >= 0 && count < into.Length)
                    into[count++] = here;
                if (hereIn * nextIn < 0 && count < into.Length)
                    into[count++] = Vector2.Lerp(here, next, hereIn / (hereIn - nextIn));
            }
        }

        return count;

        static float Side(Vector2 from, Vector2 to, Vector2 point) => Vector2.Cross(to - from, point - from);
    }

    /// <summary>The boundary counts as inside.</summary>
    public static bool PointInPolygon(Vector2 testPoint, ReadOnlySpan<Vector2> clipPolygon)
    {
        Fill(ClipPolygon, clipPolygon);
        return Clipper.PointInPolygon(ToWhole(testPoint), ClipPolygon) != PointInPolygonResult.IsOutside;
    }

    /// <summary>A turned element sees even a simple area as a polygon, unless it is turned by quarters.</summary>
    static bool IsUpright(ReadOnlySpan<Vector2> area)
    {
        if (area.Length != 4)
            return false;

        var edge = Vector2.Abs(area[1] - area[0]);
        return MathF.Min(edge.X, edge.Y) < 0.01f;
    }

    static bool ClampQuad(
        ReadOnlySpan<Vector2> quad,
        ReadOnlySpan<Vector2> area,
        bool rotated90,
        [NotNullWhen(true)] out Vector3[]? vertices,
        [NotNullWhen(true)] out int[]? triangles)
    {
        var min = Vector2.Min(area[0], area[2]);
        var max = Vector2.Max(area[0], area[2]);
        var cut = SimpleClippedVertices;
        for (var i = 0; i < 4; i++)
            cut[i] = UIQuad.ToMesh(Vector2.Clamp(quad[i], min, max));

        var (beside, below) = rotated90 ? (3, 1) : (1, 3);
        var collapsed = MathF.Abs(cut[0].X - cut[beside].X) < ThinnestQuad
            || MathF.Abs(cut[0].Y - cut[below].Y) < ThinnestQuad;
        vertices = collapsed ? null : cut;
        triangles = collapsed ? null : SimpleClippedTriangles;
        return !collapsed;
    }

    static bool CutPolygon(
        ReadOnlySpan<Vector2> outline,
        ReadOnlySpan<Vector2> area,
        [NotNullWhen(true)] out Vector3[]? vertices,
        [NotNullWhen(true)] out int[]? triangles)
    {
        vertices = null;
        triangles = null;
        if (Intersect(outline, area) != 1)
            return false;

        var points = FirstPath();
        triangles = Triangulator.Triangulate(points);
        vertices = Array.ConvertAll(points, UIQuad.ToMesh);
        return true;
    }

    static void MapTexture(
        Vector3[] points,
        Vector2 corner,
        Vector2 vertexSize,
        Vector2 uvCorner,
        Vector2 uvSize,
        bool transposed,
        Vector2[] uvs)
    {
        for (var i = 0; i < points.Length; i++)
        {
            var interp = (new Vector2(points[i].X, -points[i].Y) - corner) / vertexSize;
            uvs[i] = UIQuad.ToMeshUV(uvCorner + uvSize * (transposed ? new(interp.Y, interp.X) : interp));
        }
    }

    /// <returns>Into how many pieces the common part falls.</returns>
    static int Intersect(ReadOnlySpan<Vector2> subject, ReadOnlySpan<Vector2> area)
    {
        Fill(Polygon, subject);
        Fill(ClipPolygon, area);
        Solution.Clear();
        Library.Clear();
        Library.AddSubject(Polygon);
        Library.AddClip(ClipPolygon);
        Library.Execute(ClipType.Intersection, FillRule.NonZero, Solution);
        return Solution.Count;
    }

    static bool SubjectSurvivedWhole()
    {
        if (Solution[0].Count != Polygon.Count)
            return false;

        foreach (var corner in Polygon)
        {
            if (!Solution[0].Contains(corner))
                return false;
        }

        return true;
    }

    static Vector2[] FirstPath()
    {
        var points = new Vector2[Solution[0].Count];
        for (var i = 0; i < points.Length; i++)
            points[i] = ToFloat(Solution[0][i]);
        return points;
    }

    static void Fill(Path64 path, ReadOnlySpan<Vector2> points)
    {
        path.Clear();
        foreach (var point in points)
            path.Add(ToWhole(point));
    }

    static Point64 ToWhole(Vector2 point) => new((int)(point.X * ScaleFactor), (int)(point.Y * ScaleFactor));

    static Vector2 ToFloat(Point64 point) => new(point.X / ScaleFactor, point.Y / ScaleFactor);
}
