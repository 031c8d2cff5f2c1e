using HarfBuzzSharp;
using SkiaSharp;

namespace Dravon.Engine;

/// <summary>One font, open for shaping and for drawing. It stays open until the program ends.</summary>
sealed class FontFile
{
    const int FirstBoldWeight = 600;
    const float ItalicSlant = 0.2f, BoldShare = 1 / 32f;

    static readonly SKSamplingOptions Smooth = new(SKFilterMode.Linear, SKMipmapMode.Linear);

    readonly int unitsPerEm;
    readonly Font shaper, bold;
    readonly HarfBuzzSharp.Buffer pair = new();

    FontFile(Face face)
    {
        unitsPerEm = face.UnitsPerEm;
        shaper = bold = NewFont(face);
        if (GlyphReader.Weight(shaper) < FirstBoldWeight)
            GlyphReader.Embolden(bold = NewFont(face), BoldShare);

        shaper.TryGetHorizontalFontExtents(out var extents);
        (Ascent, Descent) = ((float)extents.Ascender / unitsPerEm, (float)-extents.Descender / unitsPerEm);
        HasColours = face.HasColorPng;
    }

    /// <summary>As a share of the size; so is <see cref="Descent"/>.</summary>
    public float Ascent { get; }

    public float Descent { get; }

    /// <summary>Its glyphs are pictures.</summary>
    public bool HasColours { get; }

    /// <returns>Null if the bytes are no font.</returns>
    public static FontFile? Open(SKData? data)
    {
        if (data is not { IsEmpty: false })
            return null;

        // The delegate keeps the mapped bytes alive.
        using var blob = new Blob(data.Data, (int)data.Size, MemoryMode.ReadOnly, data.Dispose);
        using var face = new Face(blob, 0);
        return face.GlyphCount > 0 ? new FontFile(face) : null;
    }

    /// <summary>How far the top of the tallest slanted letter leans to the right.</summary>
    public float Overhang(in TextStyle style) => style.Italic ? Ascent * style.Size * ItalicSlant : 0;

    public bool Has(int code) => shaper.TryGetNominalGlyph(code, out _);

    /// <summary>Shapes what the buffer holds.</summary>
    /// <returns>Pixels for each unit of the positions it then holds.</returns>
    public float Shape(HarfBuzzSharp.Buffer buffer, float size)
    {
        shaper.Shape(buffer);
        return size / unitsPerEm;
    }

    /// <summary>As a share of the size. 0 for a pair that melts into one glyph.</summary>
    public float Kerning(int left, int right)
    {
        pair.ClearContents();
        pair.AddUtf32([left, right]);
        pair.GuessSegmentProperties();
        shaper.Shape(pair);
        if (pair.Length != 2)
            return 0;

        var glyphs = pair.GetGlyphInfoSpan();
        var places = pair.GetGlyphPositionSpan();
        var units = 0;
        for (var i = 0; i < 2; i++)
            units += places[i].XAdvance - shaper.GetHorizontalGlyphAdvance(glyphs[i].Codepoint);
        return (float)units / unitsPerEm;
    }

    /// <summary>The pixels that a glyph covers if the pen stands at <paramref name="pen"/>, y downwards.</summary>
    public SKRect InkBox(ushort glyph, SKPoint pen, in TextStyle style)
    {
        if (!FontFor(style).TryGetGlyphExtents(glyph, out var ink) || ink.Width == 0)
            return SKRect.Empty;

        return ToPixels(pen, style).MapRect(SKRect.Create(ink.XBearing, ink.YBearing, ink.Width, ink.Height));
    }

    public void Draw(SKCanvas canvas, ushort glyph, SKPoint pen, in TextStyle style, SKPaint paint)
    {
        if (!HasColours)
        {
            using var outline = GlyphReader.Outline(FontFor(style), glyph);
            outline.Transform(ToPixels(pen, style));
            canvas.DrawPath(outline, paint);
            return;
        }

        using var picture = GlyphReader.Picture(shaper, glyph);
        if (picture != null)
            canvas.DrawImage(picture, InkBox(glyph, pen, style), Smooth, paint);
    }

    static Font NewFont(Face face)
    {
        var font = new Font(face);
        font.SetFunctionsOpenType();
        font.SetScale(face.UnitsPerEm, face.UnitsPerEm);
        return font;
    }

    Font FontFor(in TextStyle style) => style.Bold && !HasColours ? bold : shaper;

    SKMatrix ToPixels(SKPoint pen, in TextStyle style)
    {
        var scale = style.Size / unitsPerEm;
        var slant = style.Italic && !HasColours ? ItalicSlant : 0;
        return new SKMatrix(scale, slant * scale, pen.X, 0, -scale, pen.Y, 0, 0, 1);
    }
}
