/*
 * Collects quad corners in parallel lists and uploads them to a mesh as two triangles per quad.
 * Begin empties the one shared instance and hands it out, the Add methods append to it, and Fill
 * uploads the result. A caller must reach Fill before anything else calls Begin, or its corners
 * are lost.
 */
using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>Gathers four-cornered shapes for a mesh, in buffers that all its users share.</summary>
sealed class QuadBuilder
{
    static readonly QuadBuilder Shared = new();

    readonly List<Vector3> points = [];
    readonly List<Vector2> uvs = [];
    readonly List<Colour> colours = [];
    /// <summary>
    /// Begin leaves these indices in place, because a quad's indices depend only on its position in
    /// the list and suit any later mesh.
    /// </summary>
    readonly List<int> corners = [];

    public static QuadBuilder Begin()
    {
        Shared.points.Clear();
        Shared.uvs.Clear();
        Shared.colours.Clear();
        return Shared;
    }

    /// <summary>Every four of these make a quad, in order around it.</summary>
    public void AddCorner(Vector3 point, Vector2 uv, Colour colour)
    {
        points.Add(point);
        uvs.Add(uv);
        colours.Add(colour);
    }

    /// <param name="right">Half its width.</param>
    /// <param name="up">Half its height.</param>
    public void Add(Vector3 centre, Vector3 right, Vector3 up, Rect uv, Colour colour)
    {
        AddCorner(centre - right - up, uv.Min, colour);
        AddCorner(centre - right + up, new Vector2(uv.X, uv.YMax), colour);
        AddCorner(centre + right + up, uv.Max, colour);
        AddCorner(centre + right - up, new Vector2(uv.XMax, uv.Y), colour);
    }

    public void Add(Rect area, Rect uv, Colour colour) =>
        Add(area.Center.WithZ(0), new Vector3(area.Width / 2, 0, 0), new Vector3(0, area.Height / 2, 0), uv, colour);

    public void Fill(Mesh mesh)
    {
        var quads = points.Count / 4;
        // Resumes after the quads already indexed: with 12 indices kept, first starts at 8, the
        // third quad.
        for (var first = corners.Count / 6 * 4; first < quads * 4; first += 4)
            corners.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);

        mesh.SetVertices(CollectionsMarshal.AsSpan(points));
        mesh.SetUv(0, CollectionsMarshal.AsSpan(uvs));
        mesh.SetColours(CollectionsMarshal.AsSpan(colours));
        // The list may hold indices from a larger mesh, so only this one's are taken.
        mesh.SetTriangles(CollectionsMarshal.AsSpan(corners)[..(quads * 6)]);
    }
}
