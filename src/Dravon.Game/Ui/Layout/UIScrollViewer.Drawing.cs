/*
 * Builds the mesh of a scroll viewer's indicators from atlas sprites. BuildMesh collects the quads
 * in the shared UIMeshBuffer, through AddPageDots or AddBars, and then writes them to the viewer's
 * drawing. The geometry comes from the scroll state: bars follow ScrollPosition, dots follow
 * targetPos. A change of atlas, bar sprite or bar adjustment runs RecalculateScrollBarSizes, which
 * also asks for a new measure, while changes to the dots only rebuild the mesh. The drawer, its
 * input and its output are static, so each bar piece must be copied into the buffer before the
 * next is built.
 */
using System.Runtime.InteropServices;

namespace Dravon;

// The viewer's own mesh: a row of dots if its content is pages, else its bars. Without an atlas it has neither.
public partial class UIScrollViewer
{
    /// <summary>The dots lie over the pages.</summary>
    const float PageDotDepth = -20;

    static readonly UIBorderDrawer BorderDrawer = new();
    /// <summary>
    /// AddPiece refills the bounds, border, atlas and sprite of this one object for each piece;
    /// type, fill and colour stay as set here.
    /// </summary>
    static readonly UIBorderDrawer.DataIN Piece =
        new() { Type = UIBorder.BorderType.NineSlice, Fill = true, Colour = Colour.White };
    static UIBorderDrawer.DataOUT pieceMesh = new();

    readonly UIDrawing drawing;

    /// <summary>Holds the sprites of the bars and the dots.</summary>
    public UIAtlas? Atlas { get; set => Set(ref field, value); }

    [RefersTo(NameKind.Sprite)]
    public string VerticalBackground { get; set => Set(ref field, value); } = "";

    [RefersTo(NameKind.Sprite)]
    public string VerticalSlider { get; set => Set(ref field, value); } = "";

    [RefersTo(NameKind.Sprite)]
    public string HorizontalBackground { get; set => Set(ref field, value); } = "";

    [RefersTo(NameKind.Sprite)]
    public string HorizontalSlider { get; set => Set(ref field, value); } = "";

    /// <summary>Shortens the background at both ends.</summary>
    public float VerticalBackgroundAdjust { get; set => Set(ref field, value); }

    /// <summary>Lengthens the slider's track at both ends.</summary>
    public float VerticalSliderAdjust { get; set => Set(ref field, value); }

    /// <summary>
    /// Reference units, scaled in AddBar; a negative value lengthens the background.
    /// </summary>
    public float HorizontalBackgroundAdjust { get; set => Set(ref field, value); }

    public float HorizontalSliderAdjust { get; set => Set(ref field, value); }

    /// <summary>The sprite of one page dot.</summary>
    [RefersTo(NameKind.Sprite)]
    public string PageIndicator { get; set => Set(ref field, value); } = "";

    /// <summary>How far the dots stand above the lower edge.</summary>
    public float PageIndicatorAdjust { get; set => Set(ref field, value); }

    public override bool HasMesh => true;

    public void RecalculateScrollBarSizes()
    {
        // The wider sprite decides. A missing one counts as zero, so a bar with neither sprite has
        // no width.
        verticalScrollBarWidth = MathF.Max(SizeOf(VerticalBackground).Width, SizeOf(VerticalSlider).Width);
        horizontalScrollBarHeight = MathF.Max(SizeOf(HorizontalBackground).Height, SizeOf(HorizontalSlider).Height);
        Invalidate(InvalidateFlags.Measure | InvalidateFlags.Render | InvalidateFlags.Mesh);
    }

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        var material = Atlas.Alive?.GetActiveMaterial(panicLoad: true);
        if (Child == null || material == null)
        {
            // Without this, the indicators of an earlier build would stay on screen.
            drawing.SharedMesh.Alive?.Clear();
            return;
        }

        var buffer = UIMeshBuffer.Shared.Cleared();
        if (Pages == null)
            AddBars(buffer, clipStatus);
        else if (clipStatus != UIClipper.ClipStatus.Total)
            AddPageDots(buffer, Pages, clipStatus == UIClipper.ClipStatus.Partial ? UIClipper.AreaAround(this) : null);

        // Runs also when nothing was added, as for dots that are clipped totally.
        buffer.WriteTo(drawing.Obtain(batchingGroup: 0, castShadows: false, receiveShadows: false));
        drawing.Use(material, group: 0, Colour.White, material.MainTexture);
    }

    void InvalidateIndicators()
    {
        // Skips the rebuild when there is no atlas to draw from, or neither a bar nor a dot sprite
        // to show.
        if (Atlas != null && (ShowsHorizontalBar || ShowsVerticalBar || PageIndicator != ""))
            InvalidateMesh();
    }

    void AddPageDots(UIMeshBuffer buffer, UIStackPanel pages, Vector2[]? clipArea)
    {
        if (Atlas.Alive?.GetNamedSpriteUVs(PageIndicator) is not { } sprite)
            return;

        Span<Vector2> corners = stackalloc Vector2[4];
        Span<Vector2> uvs = stackalloc Vector2[4];
        UIQuad.Corners(uvs, sprite.Left, sprite.Top, sprite.Right, sprite.Bottom);

        var count = pages.Children.Length;
        // Fractional index of the page that the view is heading for. With 4 pages over an extent
        // of 1600 and a target of 600 it is 1.5, so dots 1 and 2 get alpha 0.75 and the others
        // 0.5. The lower bound of 1 avoids dividing by an empty extent.
        var page = count * pages.Along(new(targetPos.X, -targetPos.Y))
            / MathF.Max(1, pages.Along(ExtentSize.ToVector()));
        var (dot, box) = (SizeOf(PageIndicator), UIQuad.BoxOf(this));
        // Gaps are as wide as a dot: 3 dots of 10 make a row of 50, which begins 25 left of the
        // centre.
        var left = box.Center.X - (2 * count - 1) * dot.Width / 2;
        var top = box.YMax - dot.Height - UIUtility.AdjustForDefinition(PageIndicatorAdjust);
        for (var i = 0; i < count; i++)
        {
            UIQuad.Corners(corners, new(left + 2 * i * dot.Width, top, dot.Width, dot.Height));
            var alpha = 1 - 0.5f * MathF.Min(1, MathF.Abs(i - page));
            buffer.AddQuad(corners, uvs, UIShaders.Halved(Colour.White.WithAlpha(alpha)), clipArea);
        }

        // Moves every vertex in the buffer, which is right only because the buffer was cleared for
        // this build and holds nothing but dots.
        foreach (ref var vertex in CollectionsMarshal.AsSpan(buffer.MeshVertices))
            vertex.Z = PageDotDepth;
    }

    void AddBars(UIMeshBuffer buffer, UIClipper.ClipStatus clipStatus)
    {
        if (ShowsHorizontalBar)
            AddBar(buffer, clipStatus, vertical: false);

        if (ShowsVerticalBar)
            AddBar(buffer, clipStatus, vertical: true);
    }

    void AddBar(UIMeshBuffer buffer, UIClipper.ClipStatus clipStatus, bool vertical)
    {
        var (background, slider, backgroundAdjust, sliderAdjust) = vertical
            ? (VerticalBackground, VerticalSlider, VerticalBackgroundAdjust, VerticalSliderAdjust)
            : (HorizontalBackground, HorizontalSlider, HorizontalBackgroundAdjust, HorizontalSliderAdjust);
        // Vertical scroll positions run from 0 down to negative values, so the sign is turned to
        // make progress grow toward the end on both axes.
        var (view, extent, scrolled) = vertical
            ? (ViewportSize.Height, ExtentSize.Height, -ScrollPosition.Y)
            : (ViewportSize.Width, ExtentSize.Width, ScrollPosition.X);
        // Also keeps the division for the slider's length from becoming 0 / 0.
        if (view <= 0)
            return;

        backgroundAdjust = UIUtility.AdjustForDefinition(backgroundAdjust);
        sliderAdjust = UIUtility.AdjustForDefinition(sliderAdjust);

        // The slider runs between the background's end caps, and is cut into slices as the background is.
        var caps = AddPiece(background, backgroundAdjust, view - 2 * backgroundAdjust);
        // The caps are copied out here because AddPiece returns the shared Piece.Border, which the
        // slider's call fills again. Without a background sprite they are zero, and the slider can
        // still be drawn.
        var (nearCap, farCap) = caps == null ? (0, 0) : vertical ? (caps.Top, caps.Bottom) : (caps.Left, caps.Right);
        // With a view of 400, caps of 10, a background adjustment of 5 and a slider adjustment of
        // 3, the track is 376 long, from 12 to 388.
        var track = view - nearCap - farCap + 2 * (sliderAdjust - backgroundAdjust);

        // However long the list is, the slider keeps room for its own caps.
        var sliderLength = Limit(view / MathF.Max(view, extent) * track, nearCap + farCap, track);
        // Clamped because an elastic drag can take the position beyond the limits; the slider then
        // rests at the track's end. Content that fits gives 0.
        var progress = extent > view ? Maths.Clamp01(scrolled / (extent - view)) : 0;
        // With a view of 400, an extent of 1000, caps of 10 and no adjustments, the slider is 152
        // long on a track of 380. Scrolled by 300 of 600, it starts at 10 + 0.5 * 228 = 124.
        AddPiece(slider, backgroundAdjust + nearCap - sliderAdjust + progress * (track - sliderLength), sliderLength);

        Thickness? AddPiece(string sprite, float start, float length)
        {
            if (Atlas.Alive?.Find(sprite) is not var (atlas, info, uvs))
                return null;

            // The sprite's own size sets the bar's thickness; only the length is stretched.
            var (box, size) = (UIQuad.BoxOf(this), atlas.GetSizeInPixels(uvs));
            var barY = HorizontalScrollBarLocation == ScrollBarLocationType.Top ? box.Y : box.YMax - size.Height;
            Piece.Outer = vertical
                ? new(box.XMax - size.Width, box.Y + TopBarHeight + start, size.Width, length)
                : new(box.X + start, barY, length, size.Height);
            // The slider takes the background's border too, and its own only if the background is
            // not found.
            atlas.GetBorderSizeInPixels(atlas.GetNamedSpriteInfo(background) ?? info, uvs, into: Piece.Border);
            (Piece.Atlas, Piece.AtlasSprite) = (atlas, sprite);
            BorderDrawer.BuildMesh(this, clipStatus, Piece, ref pieceMesh);
            if (pieceMesh.MeshVertices.Count > 0)
            {
                buffer.Add(
                    CollectionsMarshal.AsSpan(pieceMesh.MeshVertices),
                    CollectionsMarshal.AsSpan(pieceMesh.MeshUVs),
                    CollectionsMarshal.AsSpan(pieceMesh.MeshTriangles),
                    UIShaders.Halved(Colour.White));
            }

            return Piece.Border;
        }
    }

    Size SizeOf(string sprite) =>
        Atlas.Alive?.GetNamedSpriteUVs(sprite) is { } uvs ? Atlas!.GetSizeInPixels(uvs) : Size.Zero;

    static void SubscribeToSprites()
    {
        Subscribe<UIScrollViewer>(
            [
                nameof(Atlas),
                nameof(VerticalBackground), nameof(VerticalSlider),
                nameof(HorizontalBackground), nameof(HorizontalSlider),
                nameof(VerticalBackgroundAdjust), nameof(VerticalSliderAdjust),
                nameof(HorizontalBackgroundAdjust), nameof(HorizontalSliderAdjust),
            ],
            viewer => viewer.RecalculateScrollBarSizes());
        // The dots take no part in the bar sizes, so no measure is needed.
        Subscribe<UIScrollViewer>([nameof(PageIndicator), nameof(PageIndicatorAdjust)], InvalidateFlags.Mesh);
    }
}
