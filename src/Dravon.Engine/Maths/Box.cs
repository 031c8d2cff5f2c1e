/*
 * Keeps a box as its two corners and works out centre and size on each read. Nothing sorts the
 * corners, so whoever sets them must keep Min at or below Max for the tests to hold.
 */
namespace Dravon.Engine;

/// <summary>A box along the axes.</summary>
public record struct Box
{
    public Box(Vector3 center, Vector3 size) => (Min, Max) = (center - size / 2, center + size / 2);

    public Vector3 Min { get; set; }

    public Vector3 Max { get; set; }

    public readonly Vector3 Center => (Min + Max) * 0.5f;

    public readonly Vector3 Size => Max - Min;

    /// <summary>Half its size.</summary>
    public readonly Vector3 Extents => Size * 0.5f;

    public static Box FromCorners(Vector3 min, Vector3 max) => new() { Min = min, Max = max };

    /// <summary>Reads six numbers: the centre, then the size.</summary>
    public static Box Parse(string text)
    {
        var n = NumberList.Parse(text, 6);
        return new Box(new Vector3(n), new Vector3(n.AsSpan(3)));
    }

    /// <summary>
    /// It grows from the present corners, so a default box keeps the origin inside. Begin with
    /// FromCorners(point, point) instead.
    /// </summary>
    public void Enclose(Vector3 point) => (Min, Max) = (Vector3.Min(Min, point), Vector3.Max(Max, point));

    public void Enclose(Box other) => (Min, Max) = (Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));

    /// <summary>
    /// A point inside is its own closest point, so the faces belong to the box.
    /// </summary>
    public readonly bool Contains(Vector3 point) => ClosestPoint(point) == point;

    public readonly bool Overlaps(Box other) =>
        Vector3.LessThanOrEqualAll(Min, other.Max) && Vector3.LessThanOrEqualAll(other.Min, Max);

    public readonly Vector3 ClosestPoint(Vector3 point) => Vector3.Min(Vector3.Max(point, Min), Max);

    /// <summary>The box along the axes that holds this one after it was moved.</summary>
    public readonly Box Transformed(in Matrix4x4 matrix)
    {
        var (center, half) = (Vector3.Transform(Center, matrix), Extents);
        // Each half side reaches as far as its turned axis does, whatever the sign. A half size of
        // 1, turned 45 degrees about z, reaches 1.41 along x and y.
        var reach = Vector4.Abs(matrix.X) * half.X + Vector4.Abs(matrix.Y) * half.Y + Vector4.Abs(matrix.Z) * half.Z;
        return FromCorners(center - reach.AsVector3(), center + reach.AsVector3());
    }
}
