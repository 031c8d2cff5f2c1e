using System.Runtime.InteropServices;

namespace Dravon;

/// <summary>
/// Turns the description of a frame into the lists of a mesh: solid, cut from a texture, or a nine-slice.
/// </summary>
/// <remarks>
/// A frame lies on a grid of five columns and five rows: outer edge, inner edge, middle, inner edge, outer edge.
/// The middle lines are used by mirrored sprites only.
/// </remarks>
public sealed partial class UIBorderDrawer
{
    public sealed class DataIN
    {
        public UIBorder.BorderType Type;

        /// <summary>In the element's own space, y down.</summary>
        public Rect Outer;

        public Thickness Border = new();
        public bool Fill;
        public Colour Colour;
        public UIAtlas? Atlas;
        public string? AtlasSprite;
        public Material? Material;

        /// <summary>When set, a nine-slice is cut from it and not from the atlas.</summary>
        public UISkin.UIStyle? Style;

        public bool GenerateUV2;
    }

    /// <summary>The lists belong to all drawers: read them before the next build, and do not change them.</summary>
    public sealed class DataOUT
    {
        public List<Vector3> MeshVertices = [];
        public List<Colour> MeshColours = [];
        public List<Vector2> MeshUVs = [];
        public List<Vector2> MeshUV2s = [];
        public List<int> MeshTriangles = [];
    }

    const int Near = 0, InnerNear = 1, Middle = 2, InnerFar = 3, Far = 4;

    /// <summary>Slices that had to shrink leave less than this between them.</summary>
    const float LeastMiddle = 2;

    static readonly UIMeshBuffer Buffer = new();
    static readonly List<Vector2> MeshUV2s = new(36);
    static readonly Vector2[] InputVertices = new Vector2[4];
    static readonly Vector2[] InputUVs = new Vector2[4];

    // The grid of the frame that is being built: positions with y down, texture lines with v down.
    static readonly float[] X = new float[5], Y = new float[5], U = new float[5], V = new float[5];

    public void BuildMesh(UIElement element, UIClipper.ClipStatus clipStatus, DataIN dataIN, ref DataOUT dataOUT)
    {
        Buffer.Cleared();
        MeshUV2s.Clear();
        dataOUT.MeshVertices = Buffer.MeshVertices;
        dataOUT.MeshColours = Buffer.MeshColours;
        dataOUT.MeshUVs = Buffer.MeshUVs;
        dataOUT.MeshUV2s = MeshUV2s;
        if (clipStatus == UIClipper.ClipStatus.Total)
            return;

        var mirrored = false;
        var solid = dataIN.Type == UIBorder.BorderType.Solid;
        if (!solid && !LayTextureLines(dataIN, out mirrored))
            return;

        LayGrid(element, dataIN);
        if (!solid && !mirrored)
        {
            JoinSlices(X, U);
            JoinSlices(Y, V);
        }

        if (clipStatus != UIClipper.ClipStatus.Partial)
        {
            dataOUT.MeshTriangles = solid ? BuildSolid(dataIN) : BuildSliced(element, dataIN, mirrored);
            return;
        }

        var area = UIClipper.AreaAround(element);
        if (solid)
            ClipSolid(dataIN, area);
        else
            ClipSliced(element, dataIN, mirrored, area);
        dataOUT.MeshTriangles = Buffer.MeshTriangles;
    }

    public static void SkewVertices(UIElement element, List<Vector3> vertices) =>
        element.SkewVertices(element.RenderTransform.Skew, CollectionsMarshal.AsSpan(vertices));

    public static void SkewVertices(UIElement element, Vector2[] vertices)
    {
        Span<Vector3> points = stackalloc Vector3[vertices.Length];
        for (var i = 0; i < points.Length; i++)
            points[i] = new(vertices[i], 0);

        element.SkewVertices(element.RenderTransform.Skew, points);
        for (var i = 0; i < points.Length; i++)
            vertices[i] = new(points[i].X, points[i].Y);
    }

    static void LayGrid(UIElement element, DataIN frame)
    {
        var root = element.Root;
        var scale = root != null && root.Is3DUI ? root.ZIndexScale : 1;
        Lay(X, frame.Outer.X, frame.Outer.Width, frame.Border.Left, frame.Border.Right);
        Lay(Y, frame.Outer.Y, frame.Outer.Height, frame.Border.Top, frame.Border.Bottom);

        void Lay(float[] lines, float start, float length, int near, int far)
        {
            lines[Near] = start;
            lines[InnerNear] = start + scale * near;
            lines[Middle] = lines[InnerNear] + (length - near - far) / 2;
            lines[InnerFar] = start + length - scale * far;
            lines[Far] = start + length;
        }
    }

    /// <returns>False when there is no picture to cut the frame from.</returns>
    static bool LayTextureLines(DataIN frame, out bool mirrored)
    {
        mirrored = false;
        if (frame.Type == UIBorder.BorderType.Material)
        {
            var texture = frame.Material.Alive?.MainTexture;
            if (texture == null)
                return false;

            LayPixelBorders(texture, frame.Border, mirrorH: false, mirrorV: false);
            return true;
        }

        if (frame.Type != UIBorder.BorderType.NineSlice)
            return false;

        if (frame.Style is { } style)
        {
            LayPixelBorders(style.Texture, style.Border, style.MirrorHorizontally, style.MirrorVertically);
            mirrored = style.MirrorHorizontally || style.MirrorVertically;
            return true;
        }

        if (frame.Atlas.Alive?.Find(frame.AtlasSprite) is not var (_, info, uvs))
            return false;

        // Borders are shares of the whole picture, of which a mirrored sprite stores half.
        var left = info.MirrorHorizontally ? 2 * info.BorderLeft : info.BorderLeft;
        var top = info.MirrorVertically ? 2 * info.BorderTop : info.BorderTop;
        LayTexture(U, uvs.Left, uvs.Right, left, info.BorderRight, info.MirrorHorizontally);
        LayTexture(V, uvs.Top, uvs.Bottom, top, info.BorderBottom, info.MirrorVertically);
        mirrored = info.MirrorHorizontally || info.MirrorVertically;
        return true;
    }

    static void LayPixelBorders(Texture? texture, Thickness border, bool mirrorH, bool mirrorV)
    {
        var texel = texture == null ? Vector2.Zero : new(1f / texture.Width, 1f / texture.Height);
        LayTexture(U, 0, 1, border.Left * texel.X, border.Right * texel.X, mirrorH);
        LayTexture(V, 0, 1, border.Top * texel.Y, border.Bottom * texel.Y, mirrorV);
    }

    /// <summary>On a mirrored axis the lines run to the end of the stored half and back again.</summary>
    static void LayTexture(float[] lines, float start, float end, float nearShare, float farShare, bool mirror)
    {
        lines[Near] = start;
        lines[InnerNear] = start + (end - start) * nearShare;
        lines[InnerFar] = mirror ? lines[InnerNear] : end - (end - start) * farShare;
        lines[Middle] = mirror ? end : (lines[InnerNear] + lines[InnerFar]) / 2;
        lines[Far] = mirror ? start : end;
    }

    /// <summary>
    /// Squeezed into a pixel between two slices, the middle of the picture would be a blurred line, so they share it.
    /// </summary>
    static void JoinSlices(float[] lines, float[] texture)
    {
        if (lines[InnerFar] - lines[InnerNear] is >= 0 and < LeastMiddle)
            texture[InnerNear] = texture[InnerFar] = texture[Middle];
    }

    static List<int> BuildSolid(DataIN frame)
    {
        foreach (var (column, row) in GridPoints.AsSpan(0, SolidPoints))
            AddPoint(column, row, Vector2.Zero, frame.Colour);
        return frame.Fill ? MeshSolidFilledTriangles : MeshSolidTriangles;
    }

    static List<int> BuildSliced(UIElement element, DataIN frame, bool mirrored)
    {
        foreach (var (column, row) in GridPoints.AsSpan(0, mirrored ? GridPoints.Length : SlicedPoints))
        {
            AddPoint(column, row, new(U[column], 1 - V[row]), frame.Colour);
            if (frame.GenerateUV2)
                MeshUV2s.Add(new(ShareOf(X, column, frame.Type), 1 - ShareOf(Y, row, frame.Type)));
        }

        Buffer.Skew(element);
        if (mirrored)
            return frame.Fill ? MeshMaterialFilledTrianglesMirrored : MeshMaterialTrianglesMirrored;
        return frame.Fill ? MeshMaterialFilledTriangles : MeshMaterialTriangles;
    }

    static void AddPoint(int column, int row, Vector2 uv, Colour colour)
    {
        Buffer.MeshVertices.Add(new(X[column], -Y[row], 0));
        Buffer.MeshUVs.Add(uv);
        Buffer.MeshColours.Add(colour);
    }

    /// <summary>
    /// How far across the frame a line lies. For a material the centre cell alone spans the whole range.
    /// </summary>
    static float ShareOf(float[] lines, int line, UIBorder.BorderType type)
    {
        if (type == UIBorder.BorderType.Material)
            return line < Middle ? 0 : 1;

        var length = lines[Far] - lines[Near];
        return length == 0 ? 0 : (lines[line] - lines[Near]) / length;
    }
}
