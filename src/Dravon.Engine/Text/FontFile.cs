using HarfBuzzSharp;
using SkiaSharp;

namespace Dravon.Engine;

/// <summary>One font, open for shaping and for drawing. It stays open until the program ends.</summary>
sealed class FontFile
{
    const int FirstBoldWeight = 600;
    const float ItalicSlant = 0.2f;

    readonly SKTypeface typeface;
    readonly SKFont pen;
    readonly int unitsPerEm;
    readonly Font shaper;

    FontFile(SKData data, SKTypeface typeface)
    {
        this.typeface = typeface;
        pen = new SKFont(typeface) { Subpixel = true, Hinting = SKFontHinting.None, Edging = SKFontEdging.Antialias };

        // Both libraries read the same mapped bytes; the delegate keeps them alive.
        using var blob = new Blob(data.Data, (int)data.Size, MemoryMode.ReadOnly, data.Dispose);
        using var face = new Face(blob, 0);
        unitsPerEm = face.UnitsPerEm;
        shaper = new Font(face);
        shaper.SetFunctionsOpenType();
        shaper.SetScale(unitsPerEm, unitsPerEm);

        shaper.TryGetHorizontalFontExtents(out var extents);
        (Ascent, Descent) = ((float)extents.Ascender / unitsPerEm, (float)-extents.Descender / unitsPerEm);
        HasColours = typeface.GetTableSize(Tag.Parse("CBDT")) > 0;
    }

    /// <summary>As a share of the size; so is <see cref="Descent"/>.</summary>
    public float Ascent { get; }

    public float Descent { get; }

    /// <summary>Its glyphs are pictures.</summary>
    public bool HasColours { get; }

    /// <returns>Null if the bytes are no font.</returns>
    public static FontFile? Open(SKData? data) =>
        data is { IsEmpty: false } && SKTypeface.FromData(data) is { } typeface ? new FontFile(data, typeface) : null;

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
        using var pair = new HarfBuzzSharp.Buffer();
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

    /// <summary>Shared: good until the next call.</summary>
    public SKFont Pen(in TextStyle style)
    {
        pen.Size = style.Size;
        pen.Embolden = style.Bold && typeface.FontWeight < FirstBoldWeight;
        pen.SkewX = style.Italic && !HasColours ? -ItalicSlant : 0;
        return pen;
    }
}
