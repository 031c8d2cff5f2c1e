using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>
/// The lists in which a drawn element gathers its mesh. They are reused, so a build makes no garbage.
/// </summary>
sealed class UIMeshBuffer
{
    static readonly int[] QuadTriangles = [0, 1, 2, 2, 3, 0];

    /// <summary>For whoever hands its result to a mesh before anything else is built.</summary>
    public static readonly UIMeshBuffer Shared = new();

    public readonly List<Vector3> MeshVertices = new(36);
    public readonly List<Vector2> MeshUVs = new(36);
    public readonly List<Colour> MeshColours = new(36);
    public readonly List<int> MeshTriangles = new(72);

    public void MakeRoom(int quads)
    {
        MeshVertices.EnsureCapacity(4 * quads);
        MeshUVs.EnsureCapacity(4 * quads);
        MeshColours.EnsureCapacity(4 * quads);
        MeshTriangles.EnsureCapacity(6 * quads);
    }

    public UIMeshBuffer Cleared()
    {
        MeshVertices.Clear();
        MeshUVs.Clear();
        MeshColours.Clear();
        MeshTriangles.Clear();
        return this;
    }

    /// <summary>Adds vertices in mesh space. Without texture coordinates all get (0, 0).</summary>
    public void Add(
        ReadOnlySpan<Vector3> vertices, ReadOnlySpan<Vector2> uvs, ReadOnlySpan<int> triangles, Colour colour)
    {
        var first = MeshVertices.Count;
        foreach (var index in triangles)
            MeshTriangles.Add(first + index);

        MeshVertices.AddRange(vertices);
        for (var i = 0; i < vertices.Length; i++)
        {
            MeshUVs.Add(uvs.IsEmpty ? Vector2.Zero : uvs[i]);
            MeshColours.Add(colour);
        }
    }

    /// <summary>
    /// Adds a quad given as <see cref="UIClipper.ClipVertices"/> takes it: cut to the area, or whole without one.
    /// </summary>
    public void AddQuad(
        ReadOnlySpan<Vector2> corners,
        ReadOnlySpan<Vector2> uvs,
        Colour colour,
        Vector2[]? area,
        bool rotated90 = false,
        bool uvFlipped = false)
    {
        if (area != null)
        {
            UIClipper.ClipVertices(
                corners, uvs, area, out var cut, out var cutUVs, out var triangles, rotated90, uvFlipped);
            if (cut != null)
                Add(cut, cutUVs, triangles, colour);
            return;
        }

        var first = MeshVertices.Count;
        foreach (var index in QuadTriangles)
            MeshTriangles.Add(first + index);

        for (var i = 0; i < 4; i++)
        {
            MeshVertices.Add(UIQuad.ToMesh(corners[i]));
            MeshUVs.Add(uvs.IsEmpty ? Vector2.Zero : UIQuad.ToMeshUV(uvs[i]));
            MeshColours.Add(colour);
        }
    }

    /// <summary>Adds what a convex area leaves of a convex piece of the picture that fills the box.</summary>
    public void AddConvex(ReadOnlySpan<Vector2> outline, Rect box, Rect uvBox, Colour colour, Vector2[] area)
    {
        Span<Vector2> cut = stackalloc Vector2[outline.Length + area.Length];
        cut = cut[..UIClipper.CutConvex(outline, area, cut)];
        if (cut.Length < 3)
            return;

        var first = MeshVertices.Count;
        for (var i = 2; i < cut.Length; i++)
            MeshTriangles.AddRange(first, first + i - 1, first + i);

        foreach (var point in cut)
        {
            MeshVertices.Add(UIQuad.ToMesh(point));
            MeshUVs.Add(UIQuad.ToMeshUV(uvBox.Min + uvBox.Size * (point - box.Min) / box.Size));
            MeshColours.Add(colour);
        }
    }

    public void Skew(UIElement element)
    {
        var skew = element.RenderTransform.Skew;
        if (skew != Vector2.Zero)
            element.SkewVertices(skew, CollectionsMarshal.AsSpan(MeshVertices));
    }

    public void WriteTo(Mesh mesh) => Write(mesh, MeshVertices, MeshUVs, MeshColours, MeshTriangles);

    /// <summary>
    /// The whole mesh of an element that is one upright quad. The texture's box counts v from the top.
    /// </summary>
    public static void WriteBox(
        Mesh mesh, UIElement element, UIClipper.ClipStatus status, Rect box, Rect uvBox, Colour colour)
    {
        Span<Vector2> corners = stackalloc Vector2[4];
        Span<Vector2> uvs = stackalloc Vector2[4];
        UIQuad.Corners(corners, box);
        UIQuad.Corners(uvs, uvBox);

        Shared.Cleared();
        if (status != UIClipper.ClipStatus.Total)
            Shared.AddQuad(
                corners, uvs, colour, status == UIClipper.ClipStatus.Partial ? UIClipper.AreaAround(element) : null);
        Shared.WriteTo(mesh);
    }

    public static void Write(
        Mesh mesh, List<Vector3> vertices, List<Vector2> uvs, List<Colour> colours, List<int> triangles)
    {
        mesh.Clear();
        if (vertices.Count == 0)
            return;

        mesh.SetVertices(CollectionsMarshal.AsSpan(vertices));
        mesh.SetUv(0, CollectionsMarshal.AsSpan(uvs));
        mesh.SetColours(CollectionsMarshal.AsSpan(colours));
        mesh.SetTriangles(CollectionsMarshal.AsSpan(triangles));
    }
}
