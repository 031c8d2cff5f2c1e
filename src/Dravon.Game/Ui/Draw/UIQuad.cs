namespace Dravon;

/// <summary>
/// Boxes and corners in the two spaces of a drawn element: clip space with y down, mesh space with y up.
/// </summary>
static class UIQuad
{
    /// <summary>The element's arranged box around its pivot, y down.</summary>
    public static Rect BoxOf(UIElement element) => new(-element.PivotPoint, element.RenderSize.ToVector());

    /// <summary>Writes top left, top right, bottom right, bottom left.</summary>
    public static void Corners(Span<Vector2> into, float left, float top, float right, float bottom)
    {
        into[0] = new(left, top);
        into[1] = new(right, top);
        into[2] = new(right, bottom);
        into[3] = new(left, bottom);
    }

    public static void Corners(Span<Vector2> into, Rect box) =>
        Corners(into, box.X, box.Y, box.XMax, box.YMax);

    public static Vector3 ToMesh(Vector2 point) => new(point.X, -point.Y, 0);

    /// <summary>Atlases and fonts count v from the top, meshes from the bottom.</summary>
    public static Vector2 ToMeshUV(Vector2 uv) => new(uv.X, 1 - uv.Y);
}
