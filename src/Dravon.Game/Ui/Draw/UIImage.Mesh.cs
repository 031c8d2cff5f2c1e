/*
 * Builds the mesh of an image each time BuildMesh runs. FindPicture settles which part of the
 * texture to show, and one of three builders puts the geometry into a buffer: BuildClipped when
 * the clip area cuts the image, BuildTight for a sprite's own outline, BuildWhole otherwise. The
 * buffer is shared, so it is cleared first, then skewed and written to the element's mesh before
 * the method returns. GridPoint gives positions and texture coordinates that run down from the
 * top, so they still have to be turned into mesh space.
 */
namespace Dravon;

public sealed partial class UIImage
{
    /// <summary>
    /// The part of a texture that an image shows, v from the top. Along a mirrored axis it is the first half.
    /// </summary>
    readonly record struct Picture(
        Rect Uvs, bool MirrorH = false, bool MirrorV = false, UIAtlas.SpriteUVs? Tight = null)
    {
        public bool Mirrored => MirrorH || MirrorV;
    }

    // The points of the plain quad and of the grid that a mirrored picture is drawn on:
    //   0  4  1
    //   5  6  7
    //   2  8  3
    static readonly Vector2[] GridShares =
    [
        new(0, 0), new(1, 0), new(0, 1), new(1, 1),
        new(0.5f, 0), new(0, 0.5f), new(0.5f, 0.5f), new(1, 0.5f), new(0.5f, 1),
    ];

    /// <summary>
    /// Both triangles run clockwise as the grid above is drawn, and so do the eight of the mirrored
    /// grid. Another order would turn a face round.
    /// </summary>
    static readonly int[] MeshTriangles = [0, 1, 2, 3, 2, 1];
    static readonly int[] MeshTrianglesMirrored =
        [0, 4, 5, 6, 5, 4, 4, 1, 6, 7, 6, 1, 5, 6, 2, 8, 2, 6, 6, 7, 8, 3, 8, 7];
    /// <summary>
    /// Corners in order round the edge, with 3 before 2. Taken as 0, 1, 2, 3 the outline would
    /// cross itself.
    /// </summary>
    static readonly int[] QuadOutline = [0, 1, 3, 2];
    static readonly int[][] GridCellOutlines = [[0, 4, 6, 5], [4, 1, 7, 6], [5, 6, 8, 2], [6, 7, 3, 8]];

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        // Mesh and material go while nothing is to be seen, but the components stay with the
        // element for its return.
        if (!drawing.IsShown(clipStatus))
        {
            CleanUp(releaseComponents: false, immediate: false);
            return;
        }

        // Hiding, disabling or losing a source leaves no material, so it is fetched again here.
        if (drawing.SharedMaterial == null)
            Initialise();

        var buffer = UIMeshBuffer.Shared.Cleared();
        if (FindPicture() is { } picture)
        {
            // Clipping is tested first, so a tight sprite loses its outline and is drawn from its
            // rectangle when it is partly clipped, as it also is with a fill.
            if (clipStatus == UIClipper.ClipStatus.Partial)
                BuildClipped(buffer, picture);
            else if (picture.Tight != null && FillType == FillDirectionType.Solid)
                BuildTight(buffer, picture.Tight);
            else
                BuildWhole(buffer, picture);
        }

        buffer.Skew(this);
        buffer.WriteTo(drawing.Obtain(BatchingGroup, CastShadows, ReceiveShadows));
    }

    /// <summary>
    /// Null means that the source is missing. The buffer then stays empty, and that is what gets
    /// written to the mesh.
    /// </summary>
    Picture? FindPicture()
    {
        if (Type == ImageType.Material)
            return ImageMaterial == null ? null : new(new(UVOffset.X, UVOffset.Y, UVScale.X, UVScale.Y));
        if (Type == ImageType.Style)
            return GetStyle() is { } style
                ? new(new(0, 0, 1, 1), style.MirrorHorizontally, style.MirrorVertically)
                : null;
        if (FindSprite() is not var (_, info, uvs))
            return null;

        // Offset and scale are shares of the sprite, not of the atlas: for a sprite from 0.5 with
        // width 0.25, an offset and scale of 0.5 give 0.625 and 0.125.
        var part = new Rect(
            uvs.Left + UVOffset.X * uvs.Width,
            uvs.Top + UVOffset.Y * uvs.Height,
            UVScale.X * uvs.Width,
            UVScale.Y * uvs.Height);
        var tight = Type == ImageType.Sprite && info.SpriteType == UIAtlasSprite.SpriteType.Tight;
        return new(part, info.MirrorHorizontally, info.MirrorVertically, tight ? uvs : null);
    }

    /// <summary>A point of the grid in element clip space, with its texture coordinate from the top.</summary>
    static ImageFill.Point GridPoint(int index, Rect box, in Picture picture)
    {
        var share = GridShares[index];
        // Folds the share at the middle: 0, 0.5 and 1 become 0, 1 and 0, so the second half runs
        // back over the first.
        var u = picture.MirrorH ? 1 - MathF.Abs(2 * share.X - 1) : share.X;
        var v = picture.MirrorV ? 1 - MathF.Abs(2 * share.Y - 1) : share.Y;
        return new(
            new(box.X + share.X * box.Width, box.Y + share.Y * box.Height),
            new(picture.Uvs.X + u * picture.Uvs.Width, picture.Uvs.Y + v * picture.Uvs.Height));
    }

    void BuildWhole(UIMeshBuffer buffer, in Picture picture)
    {
        var box = UIQuad.BoxOf(this);
        Span<ImageFill.Point> points = stackalloc ImageFill.Point[ImageFill.MostPoints];
        var count = picture.Mirrored ? 9 : 4;
        for (var i = 0; i < count; i++)
            points[i] = GridPoint(i, box, picture);

        ReadOnlySpan<int> triangles = picture.Mirrored ? MeshTrianglesMirrored : MeshTriangles;
        if (FillType != FillDirectionType.Solid)
        {
            var fan = picture.Mirrored
                ? ImageFill.ApplyFillMirrored(FillType, FillAmount, points)
                : ImageFill.ApplyFill(FillType, FillAmount, points);
            // Zero means that the fill made no fan, and the quad or grid triangles are kept over
            // the points as the fill left them.
            if (fan > 0)
            {
                count = fan;
                triangles = ImageFill.Fan(fan, FillType == FillDirectionType.RadialReverse);
            }
        }

        // Only a fan can come without triangles. Nothing is added then, and the image shows
        // nothing.
        if (triangles.IsEmpty)
            return;

        Span<Vector3> meshVertices = stackalloc Vector3[count];
        Span<Vector2> resolvedUVs = stackalloc Vector2[count];
        for (var i = 0; i < count; i++)
            (meshVertices[i], resolvedUVs[i]) = (UIQuad.ToMesh(points[i].Position), UIQuad.ToMeshUV(points[i].Uv));
        buffer.Add(meshVertices, resolvedUVs, triangles, UIShaders.Halved(VertexColour));
    }

    void BuildTight(UIMeshBuffer buffer, UIAtlas.SpriteUVs sprite)
    {
        var box = UIQuad.BoxOf(this);
        var bottomLeft = new Vector3(box.X, -box.Y - box.Height, 0);
        // Sprite vertices count in percent of the box from its bottom left: in 200 by 100 at (0,
        // 0), the vertex (50, 50) lands on (100, -50).
        var percent = new Vector3(box.Width, box.Height, 1) / 100;
        buffer.Add(sprite.Vertices, sprite.Uvs, sprite.Indices, UIShaders.Halved(VertexColour));
        // Writing from index 0 relies on the buffer having been empty before this sprite was
        // added.
        for (var i = 0; i < sprite.Vertices.Length; i++)
            buffer.MeshVertices[i] = bottomLeft + sprite.Vertices[i] * percent;
    }

    void BuildClipped(UIMeshBuffer buffer, in Picture picture)
    {
        var area = UIClipper.AreaAround(this);
        var box = UIQuad.BoxOf(this);
        var colour = UIShaders.Halved(VertexColour);
        Span<ImageFill.Point> points = stackalloc ImageFill.Point[ImageFill.MostPoints];
        for (var i = 0; i < GridShares.Length; i++)
            points[i] = GridPoint(i, box, picture);

        // Under clipping a mirrored picture is drawn without its fill.
        if (picture.Mirrored)
        {
            // The texture coordinate turns back at the middle lines, so one quad could not carry
            // it; each cell is clipped by itself.
            foreach (var cell in GridCellOutlines)
                AddCell(points, cell);
            return;
        }

        var fan = FillAmount >= 1 ? 0 : ImageFill.ApplyFill(FillType, FillAmount, points);
        if (fan == 0)
        {
            AddCell(points, QuadOutline);
            return;
        }

        // Slice by slice: what the area leaves of a whole pie can fall into two pieces.
        for (var i = 2; i < fan; i++)
        {
            // Point 0 is the centre of the fan, so five points give three slices: 0 1 2, 0 2 3 and
            // 0 3 4.
            ReadOnlySpan<Vector2> slice = [points[0].Position, points[i - 1].Position, points[i].Position];
            if (UIClipper.GetClipMethod() == UIClipper.ClipMethod.Simple)
            {
                buffer.AddConvex(slice, box, picture.Uvs, colour, area);
                continue;
            }

            UIClipper.ClipVerticesNonQuad(
                slice, slice, box, picture.Uvs, area, out var cut, out var uvs, out var triangles);
            // No vertices come back for a slice with nothing left to draw.
            if (cut != null)
                buffer.Add(cut, uvs, triangles, colour);
        }

        // The points are passed in because a local function cannot capture a span.
        void AddCell(ReadOnlySpan<ImageFill.Point> grid, int[] outline)
        {
            Span<Vector2> corners = stackalloc Vector2[4];
            Span<Vector2> uvs = stackalloc Vector2[4];
            for (var i = 0; i < 4; i++)
                (corners[i], uvs[i]) = grid[outline[i]];
            buffer.AddQuad(corners, uvs, colour, area);
        }
    }
}
