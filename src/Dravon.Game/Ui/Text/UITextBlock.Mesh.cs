namespace Dravon;

public partial class UITextBlock
{
    /// <summary>
    /// A glyph at its place in the unturned text: x along the line, y down the lines, from the top left.
    /// </summary>
    /// <param name="Uvs">With v from the top of the texture.</param>
    readonly record struct GlyphSlot(Rect Vertices, Rect Uvs, Colour Colour, bool Flipped);

    /// <summary>Added to u, it tells the text shader to draw outline and shadow in place of the letter.</summary>
    const float BackLayer = 2;

    /// <summary>The glyphs of whichever block is being built.</summary>
    static readonly List<GlyphSlot> Slots = [];

    protected override void RenderOverride()
    {
        if (!ReadFlag(CoreFlags.RenderDirty))
            return;

        decomposedStackPanel.Alive?.InvalidateRender();
        decomposedGrid.Alive?.InvalidateRender();
    }

    protected override void BuildMesh(UIClipper.ClipStatus clipStatus)
    {
        var buffer = UIMeshBuffer.Shared.Cleared();
        var decomposed = DecomposeMethod == DecomposeMethodType.Callback || decomposedGrid != null;
        if (decomposed || !drawing.IsShown(UIClipper.ClipStatus.None))
        {
            CleanUp(releaseComponents: false, immediate: false);
            return;
        }

        if (FontStyle.Alive?.ReadyFont() is not { } font)
            return;

        if (clipStatus is not (UIClipper.ClipStatus.None or UIClipper.ClipStatus.Partial))
        {
            drawing.SharedMesh.Alive?.Clear();
            return;
        }

        // A wipe in the middle of the text takes its first glyphs away again.
        var generation = UIFontManager.Generation;
        ProcessDynamicFontCharacters(font);
        if (generation != UIFontManager.Generation)
            ProcessDynamicFontCharacters(font);

        if (drawing.SharedMaterial == null)
            Initialise();
        PlaceGlyphs(font);

        // All outlines go below all letters. Glyph by glyph, each would bite into the letter before it.
        var area = clipStatus == UIClipper.ClipStatus.Partial ? UIClipper.AreaAround(this) : null;
        if (font.IsDistanceField && (font.OutlineSize > 0 || font.DropShadowSize > 0 || MaterialOutline))
            AddQuads(buffer, area, BackLayer);
        AddQuads(buffer, area, 0);
        buffer.Skew(this);
        buffer.WriteTo(drawing.Obtain(BatchingGroup, CastShadows, ReceiveShadows));
    }

    /// <summary>Has the font render what it lacks of the text.</summary>
    void ProcessDynamicFontCharacters(UIFont font)
    {
        if (font.Type == UIFont.FontType.Bitmap)
            return;

        var last = Shown.Length - 1;
        for (var i = 0; i <= last; i++)
        {
            var glyph = GetCharacter(ref i, out var code, last);
            if (code is 0 or SpecialCharacterImage || UIFont.IsControl(code)
                || font.GetCharacterInformation(code, out _))
                continue;

            font.FontInfo!.RequestString.Append(glyph);
            font.RequestCharactersInTexture(FontStyle!);
        }
    }

    void PlaceGlyphs(UIFont font)
    {
        Slots.Clear();
        ColourStack.Clear();

        var run = IsSideways ? RenderSize.Height : RenderSize.Width;
        var depth = IsSideways ? RenderSize.Width : RenderSize.Height;
        var shareBefore = TextPlacement.ShareBefore(TextHorizontalAlignment);
        var top = (depth - SizeOfLines().Height) * TextPlacement.ShareAbove(TextVerticalAlignment);
        var read = 0;
        foreach (var line in lineInfo)
        {
            // Tags among the spaces at a break lie in no line, and still count.
            for (var gapEnd = int.Min(line.StartIndex, Shown.Length) - 1; read <= gapEnd; read++)
                _ = GetCharacter(ref read, out _, gapEnd);

            var justify = TextHorizontalAlignment == TextHorizontalAlignmentType.Justify && line.Words > 1;
            var wordGap = justify ? (run - line.Width) / (line.Words - 1) : 0;
            read = PlaceLine(font, line, new((run - line.Width) * shareBefore, top), wordGap);
            top += line.Height;
        }
    }

    /// <returns>The index after the line.</returns>
    int PlaceLine(UIFont font, in TextLineInfo line, Vector2 start, float wordGap)
    {
        var info = font.FontInfo!;
        var scale = calculatedScale;
        var pen = start.X;
        var baseline = start.Y + GlyphDrop(font, line);
        var previous = 0;
        var afterDigit = false;
        var end = int.Min(line.EndIndex, Shown.Length - 1);
        var i = line.StartIndex;
        for (; i <= end; i++)
        {
            var characters = GetCharacter(ref i, out var code, end);
            if (code == 0)
                continue;

            var digit = FontSpacing == UIFont.FontSpacing.ForcedProportionalNumericOnly && char.IsDigit(characters[0]);
            if (code == SpecialCharacterImage && TextOrientation == TextOrientationType.Normal)
            {
                pen += PlacePicture(line, i, new(pen, start.Y));
            }
            else if (font.GetCharacterInformation(code, out var glyph))
            {
                // The image of a rendered glyph has an empty rim, so its advance is what says how wide it is.
                var spare =
                    (info.MaxNumericWidth - (font.Type == UIFont.FontType.System ? glyph.AdvanceX : glyph.W)) / 2;
                if (previous == 0)
                    pen -= glyph.OffsetX * scale;
                else if (afterDigit)
                    pen += digit ? spare * scale : 0;
                else if (FontSpacing != UIFont.FontSpacing.ForcedProportional)
                    pen += font.Kerning(previous, code) * scale;

                if (characters.Length > 1 || !char.IsWhiteSpace(characters[0]))
                    AddSlot(font, glyph, new(pen, baseline));

                var advance = FontSpacing == UIFont.FontSpacing.ForcedProportional
                    ? info.MaxCharacterWidth
                    : glyph.AdvanceX;
                pen += (digit ? info.MaxNumericWidth - spare : advance) * scale + (code == ' ' ? wordGap : 0);
            }

            (previous, afterDigit) = (code, digit);
        }

        return i;
    }

    /// <summary>From the top of the line down to where its glyphs' offsets count from.</summary>
    float GlyphDrop(UIFont font, in TextLineInfo line)
    {
        // A system font's offsets count from the baseline, those of the others from the top of the line.
        var fromBaseline = font.Type == UIFont.FontType.System;
        if (fromBaseline && VerticalPack)
            return line.YAdjust * calculatedScale;
        if (!fromBaseline && TextOrientation != TextOrientationType.Normal)
            return line.YAdjust;

        var padding = PaddingAbove(font);
        var drop = line.YAdjust + (padding + font.FontInfo!.Ascent) * calculatedScale;
        if (DecomposeMethod != DecomposeMethodType.Native)
            return drop;

        var besidePictures = line.Height - (padding + font.FontInfo.LineHeight) * calculatedScale;
        return drop + besidePictures * TextPlacement.ShareAbove(TextVerticalAlignment);
    }

    /// <returns>How far the pen moves.</returns>
    float PlacePicture(in TextLineInfo line, int lastIndex, Vector2 place)
    {
        foreach (var token in line.TokenInfo)
        {
            if (token.LastIndex != lastIndex)
                continue;

            // The picture is this block's sibling, and starts in the corner of the grid that they share.
            token.Element.Alive?.Offset = (RenderOffset + place) / UIManager.DefinitionScalar + Offset;
            return token.Width * fitScale;
        }

        return 0;
    }

    void AddSlot(UIFont font, UIFont.CharInformation glyph, Vector2 pen)
    {
        var texture = new Vector2(font.FontInfo!.ScaleW, font.FontInfo.ScaleH);
        var size = new Vector2(glyph.W, glyph.H);
        var bitmap = font.Type == UIFont.FontType.Bitmap;

        // Rendered glyphs lie upside down in their texture.
        var texels = bitmap
            ? new Rect(glyph.UvX, glyph.UvY, glyph.W, glyph.H)
            : new Rect(glyph.UvX, glyph.UvY + glyph.UvH, glyph.UvW, -glyph.UvH);
        var uvs = new Rect(texels.Min / texture, texels.Size / texture);
        var box = new Rect(pen + new Vector2(glyph.OffsetX, glyph.OffsetY) * calculatedScale, size * calculatedScale);
        Slots.Add(new(box, uvs, ColourStack.TryPeek(out var colour) ? colour : Colour.White, !bitmap && glyph.Flipped));
    }

    void AddQuads(UIMeshBuffer buffer, Vector2[]? area, float layer)
    {
        var box = UIQuad.BoxOf(this);
        var (origin, along, down) = TextOrientation switch
        {
            TextOrientationType.Normal => (box.Min, Vector2.UnitX, Vector2.UnitY),
            TextOrientationType.Right => (new Vector2(box.XMax, box.Y), Vector2.UnitY, -Vector2.UnitX),
            TextOrientationType.Left => (new Vector2(box.X, box.YMax), -Vector2.UnitY, Vector2.UnitX),
            TextOrientationType.UpsideDown => (box.Max, -Vector2.UnitX, -Vector2.UnitY),
        };

        Span<Vector2> corners = stackalloc Vector2[4];
        Span<Vector2> uvs = stackalloc Vector2[4];
        foreach (var slot in Slots)
        {
            UIQuad.Corners(corners, slot.Vertices);
            foreach (ref var corner in corners)
                corner = origin + along * corner.X + down * corner.Y;

            UIQuad.Corners(uvs, slot.Uvs with { X = slot.Uvs.X + layer });
            if (slot.Flipped)
                (uvs[0], uvs[2]) = (uvs[2], uvs[0]);
            buffer.AddQuad(corners, uvs, slot.Colour, area, IsSideways, slot.Flipped);
        }
    }
}
