/*
 * Lays out the typed text for one state of the entry and works out where plate, letters and caret
 * stand. The constructor does all the measuring; Paint and GapAt then use the same layout and
 * corner, so a click finds the letters where they are drawn. How far the text has slid is kept in
 * the entry, not here, so the next LineText made for it goes on from there.
 */
using System.Globalization;
using SkiaSharp;
using static Dravon.Engine.OverlayLook;

namespace Dravon.Engine;

/// <summary>What is typed, set in its line. Places are pixels from the line's top left corner.</summary>
sealed class LineText
{
    /// <summary>A line without a field has a band around its plate.</summary>
    const float BandWidth = 12;

    const float Inset = 16;

    readonly TextEntry entry;
    readonly TextStyle style;
    readonly TextLayout layout;
    readonly string text;
    readonly SKRect room;
    readonly Vector2 corner;

    public LineText(TextEntry entry, TextField field)
    {
        this.entry = entry;
        var band = entry.Options.Field == null ? BandWidth * Unit : 0;
        Plate = new SKRect(band, band, field.Place.Width - band, field.Place.Height - band);
        room = Plate;
        room.Inflate(-Inset * Unit, -EdgeWidth * Unit);

        // The composition is shown at the caret though it is not yet in the entry's text. Gaps and
        // line starts count in this joined text.
        text = entry.Text.Insert(entry.Caret, entry.Composition);
        style = new(FontShelf.BuiltIn, field.TextSize * Unit);
        var lineHeight = TextRaster.Measure("", style).LineHeight;
        layout = TextRaster.Layout(
            IsEmpty ? entry.Options.Hint ?? "" : text, field.Wraps ? style with { MaxWidth = (int)room.Width } : style);

        var caret = entry.Caret + entry.Composition.Length;
        var line = LineOf(caret);
        var (before, caretWidth) = (LengthOf(layout.LineStarts[line], caret), MathF.Ceiling(2 * Unit));
        // Wrapped text slides up and down by lines, a single line sideways. The caret's width is
        // added so that it still fits behind the last letter.
        entry.Slide = field.Wraps
            ? Slid(layout.LineStarts.Count * lineHeight, line * lineHeight, lineHeight, room.Height, Inset / 2 * Unit)
            : Slid(LengthOf(0, text.Length) + caretWidth, before, caretWidth, room.Width, 0);
        var (left, top) = field.Wraps ? (0, entry.Slide) : (entry.Slide, (room.Height - lineHeight) / 2);
        corner = Vector2.Round(new Vector2(room.Left + left, room.Top + top));
        // Centred on its gap, but held inside the room's right edge, where the clip would cut it
        // off.
        Caret = new(
            MathF.Round(MathF.Min(corner.X + before - caretWidth / 2, room.Right - caretWidth)),
            MathF.Round(corner.Y + line * lineHeight), caretWidth, MathF.Round(lineHeight));
    }

    public SKRect Plate { get; }

    public Rect Caret { get; }

    bool IsEmpty => text.Length == 0;

    /// <summary>The gap between two letters that is nearest.</summary>
    public int GapAt(Vector2 place)
    {
        if (IsEmpty)
            return 0;

        var line = Math.Clamp((int)((place.Y - corner.Y) / layout.Metrics.LineHeight), 0, layout.LineStarts.Count - 1);
        // Gaps lie only between whole text elements, so the caret cannot land between a letter and
        // its combining accent. The end of the text is added as the last gap.
        int[] gaps = [.. StringInfo.ParseCombiningCharacters(text), text.Length];
        return gaps.Where(gap => LineOf(gap) == line)
            .MinBy(gap => MathF.Abs(corner.X + LengthOf(layout.LineStarts[line], gap) - place.X));
    }

    public void Paint(SKCanvas canvas)
    {
        canvas.ClipRect(room);
        if (entry.AllMarked && !IsEmpty)
        {
            using var marker = Brush.Of(Marker);
            var height = layout.Metrics.LineHeight;
            for (var line = 0; line < layout.LineStarts.Count; line++)
            {
                var end = line + 1 < layout.LineStarts.Count ? layout.LineStarts[line + 1] : text.Length;
                canvas.DrawRect(
                    corner.X, corner.Y + line * height, LengthOf(layout.LineStarts[line], end), height, marker);
            }
        }

        var colour = IsEmpty ? TextOnPaper.WithAlpha(100) : TextOnPaper;
        layout.Paint(canvas, corner.X, corner.Y, colour, colour);
    }

    /// <summary>A text that has outgrown its room moves only as far as the caret needs to stay in it.</summary>
    /// <param name="rest">Where a text begins that has room.</param>
    float Slid(float length, float caret, float caretLength, float room, float rest)
    {
        // With a room of 100, a text of 150 and a rest of 0, a slide of -80 comes back to -50,
        // where the text's end meets the room's end.
        var full = MathF.Max(entry.Slide, MathF.Min(rest, room - length)); // nothing is left free behind its end
        // Moves further left if the caret would pass the right edge. A result below -caret means
        // that it is hidden on the left: in that example, a caret of width 2 at 40 changes the
        // slide from -50 to about -6.7, which shows it a third of the way in.
        var slid = MathF.Min(full, MathF.Min(rest, room - caretLength - caret));

        // Who deletes backwards sees what goes next.
        return slid < -caret ? MathF.Min(rest, MathF.Min(room / 3, room - caretLength) - caret) : slid;
    }

    int LineOf(int gap)
    {
        var line = layout.LineStarts.Count - 1;
        while (line > 0 && layout.LineStarts[line] > gap)
            line--;
        return line;
    }

    /// <summary>
    /// Measures with the style that has no greatest width, so a piece of a wrapped line is not
    /// wrapped again.
    /// </summary>
    float LengthOf(int from, int to) => TextRaster.Measure(text[from..to], style).Advance;
}
