/*
 * Builds a ribbon that faces the camera, anew each time it is prepared for a view. Prepare walks
 * the segments and has AddEdge lay two corners at both ends of each, then fills the dynamic mesh
 * that is drawn. The mesh counts as lying in the world, so InWorld converts the points first, for
 * corners and Bounds alike.
 */
using System.Runtime.InteropServices;

namespace Dravon.Engine;

/// <summary>A ribbon through points that always shows its face to the camera. Its texture runs along it.</summary>
public sealed class LineStrip : Renderer
{
    public float StartWidth = 1, EndWidth = 1;
    public Colour StartColour = Colour.White, EndColour = Colour.White;

    /// <summary>Off, the points move with the object.</summary>
    public bool WorldSpace = true;

    public List<Vector3> Points = [];

    readonly Mesh ribbon = new() { Dynamic = true };

    public override Box Bounds
    {
        get
        {
            var box = new Box(Points.Count > 0 ? InWorld(0) : Transform.Position, default);
            for (var i = 0; i < Points.Count; i++)
                box.Enclose(new Box(InWorld(i), new Vector3(MathF.Max(StartWidth, EndWidth))));
            return box;
        }
    }

    internal override Mesh DrawnMesh => ribbon;

    internal override bool Prepares => true;

    internal override bool DrawnInWorld => true;

    public void SetPoints(ReadOnlySpan<Vector3> points)
    {
        // The count is set before the span is taken, because growing the list may replace the
        // array under a span.
        CollectionsMarshal.SetCount(Points, points.Length);
        points.CopyTo(CollectionsMarshal.AsSpan(Points));
    }

    internal override Material DrawnMaterial(int slot) => base.DrawnMaterial(slot).Alive ?? BuiltInMaterials.Flat;

    internal override void Prepare(in CameraView view)
    {
        var quads = QuadBuilder.Begin();
        for (var i = 1; i < Points.Count; i++)
        {
            // The far edge begins on the opposite side, so the four corners run round the quad
            // instead of crossing.
            AddEdge(quads, i - 1, view, side: 1);
            AddEdge(quads, i, view, side: -1);
        }

        quads.Fill(ribbon);
    }

    Vector3 InWorld(int point) => WorldSpace ? Points[point] : Transform.ToWorld(Points[point]);

    /// <summary>Adds the two corners across the ribbon at one point, beginning on the given side.</summary>
    void AddEdge(QuadBuilder quads, int point, in CameraView view, int side)
    {
        // Prepare calls this only with two points or more, so the divisor is at least 1; of five
        // points, point 1 gets 0.25.
        var (at, share) = (InWorld(point), point / (Points.Count - 1f));
        // Taken across both neighbours, so segments that meet at a point share one edge there; an
        // end point uses its only segment.
        var along = InWorld(Math.Min(point + 1, Points.Count - 1)) - InWorld(Math.Max(point - 1, 0));
        var across = Vector3.Cross(view.Orthographic ? view.Forward : at - view.Eye, along).Normalized
            * (side * Maths.Lerp(StartWidth, EndWidth, share) / 2);
        var colour = Colour.Lerp(StartColour, EndColour, share);
        quads.AddCorner(at - across, new Vector2(share, 0.5f - side * 0.5f), colour);
        quads.AddCorner(at + across, new Vector2(share, 0.5f + side * 0.5f), colour);
    }
}
