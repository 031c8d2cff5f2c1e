using SkiaSharp;

namespace Dravon.Engine;

/// <summary>A text set in lines: its glyphs at their places, ready to be measured or painted.</summary>
sealed class TextLayout
{
    // Places count from where the pen starts on the first baseline, y downwards.
    readonly List<(FontFile Font, ushort Id, SKPoint Place)> glyphs = [];
    readonly TextStyle style;

    public TextLayout(string text, in TextStyle style)
    {
        (Text, this.style) = (text, style);
        var font = FontShelf.Named(style.Font);
        var (ascent, descent) = (font.Ascent * style.Size, font.Descent * style.Size);
        var margin = (int)MathF.Ceiling(style.Margin);
        var spareWidth = 2 * margin + MathF.Ceiling(font.Overhang(style));
        var spareHeight = 2 * margin + MathF.Ceiling(style.Shadow);

        var lines = new List<List<Paragraph.Letter>>();
        var starts = new List<int>();
        var start = 0;
        var room = style.MaxWidth > 0 ? style.MaxWidth - spareWidth : float.MaxValue;
        foreach (var paragraph in text.Replace('\t', ' ').ReplaceLineEndings("\n").Split('\n'))
        {
            foreach (var line in new Paragraph(paragraph, style).Lines(room))
            {
                lines.Add(line);
                starts.Add(start + line.Select(letter => letter.Start).DefaultIfEmpty().Min());
            }

            start += paragraph.Length + 1;
        }

        LineStarts = starts;
        if (style.MaxHeight > 0)
            lines = [.. lines.Take(Math.Max(1, (int)((style.MaxHeight - spareHeight - 2) / (ascent + descent))))];

        var longest = lines.Max(WidthOf);
        for (var i = 0; i < lines.Count; i++)
        {
            var indent = (longest - WidthOf(lines[i])) * (int)style.Align / 2;
            Place(lines[i], new Vector2(indent, MathF.Round(i * (ascent + descent))));
        }

        var image = style.Tight ? InkBox(margin) : new SKRectI(
            -margin,
            -margin - (int)MathF.Ceiling(ascent),
            (int)MathF.Ceiling(longest + spareWidth) - margin,
            (int)MathF.Ceiling((lines.Count - 1) * (ascent + descent) + descent + spareHeight) - margin);
        Metrics = new(
            image.Width, image.Height, image.Left, -image.Top, lines.Count, ascent + descent, ascent, descent, longest);
    }

    public string Text { get; }

    public TextStyle Style => style;

    public TextMetrics Metrics { get; }

    /// <summary>Where in the text each line begins.</summary>
    public IReadOnlyList<int> LineStarts { get; }

    /// <summary>Paints the image with its top left corner at (x, y).</summary>
    /// <param name="pictures">Applied to emoji, which take no paint.</param>
    public void Paint(SKCanvas canvas, float x, float y, SKColor fill, SKColor edge, SKColorFilter? pictures = null)
    {
        var pen = new SKPoint(x - Metrics.BearingX, y + Metrics.BearingY);
        using var paint = Brush.Of(edge);
        if (style.HasEdge)
        {
            using var silhouette = SKColorFilter.CreateBlendMode(edge, SKBlendMode.SrcIn);
            paint.Style = style.Outline > 0 ? SKPaintStyle.StrokeAndFill : SKPaintStyle.Fill;
            (paint.StrokeWidth, paint.StrokeJoin) = (2 * style.Outline, SKStrokeJoin.Round);
            if (style.Shadow > 0)
                PaintGlyphs(canvas, pen + new SKPoint(0, style.Shadow), paint, silhouette);
            if (style.Outline > 0)
                PaintGlyphs(canvas, pen, paint, silhouette);
        }

        (paint.Style, paint.Color) = (SKPaintStyle.Fill, fill);
        PaintGlyphs(canvas, pen, paint, pictures);
    }

    static float WidthOf(List<Paragraph.Letter> line) => line.Sum(letter => letter.Advance);

    void Place(List<Paragraph.Letter> line, Vector2 pen)
    {
        foreach (var letter in line)
        {
            foreach (var (id, offset) in letter.Glyphs)
                glyphs.Add((letter.Font, id, new(pen.X + offset.X, pen.Y + offset.Y)));
            pen.X += letter.Advance;
        }
    }

    SKRectI InkBox(int margin)
    {
        var ink = SKRect.Empty;
        foreach (var (font, id, place) in glyphs)
        {
            if (font.InkBox(id, place, style) is { Width: > 0 } box)
                ink = ink.IsEmpty ? box : SKRect.Union(ink, box);
        }

        if (ink.IsEmpty)
            return SKRectI.Empty;

        ink.Inflate(margin, margin);
        ink.Bottom += style.HasEdge ? style.Shadow : 0;
        return SKRectI.Ceiling(ink, outwards: true);
    }

    void PaintGlyphs(SKCanvas canvas, SKPoint pen, SKPaint paint, SKColorFilter? pictures)
    {
        using var picturePaint = Brush.Of(SKColors.Black);
        picturePaint.ColorFilter = pictures;
        foreach (var (font, id, place) in glyphs)
            font.Draw(canvas, id, pen + place, style, font.HasColours ? picturePaint : paint);
    }
}
