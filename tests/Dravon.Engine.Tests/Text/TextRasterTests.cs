/*
 * Checks text from line breaking through measuring to drawn pixels, with the repository's content
 * as the source of the font. A Paragraph gives lines of letters that point back into the source
 * text, while TextRaster.Layout gives a size and OneChannel turns the layout into one byte per
 * pixel, row after row. The tests find a pixel at y * width + x, so they must reckon with the same
 * width they passed to OneChannel.
 */
using SkiaSharp;

namespace Dravon.Engine.Tests;

public sealed class TextRasterTests : IDisposable
{
    static readonly TextStyle Plain = new("Dosis-ExtraBold", 32);

    readonly LoopSession loop = GameLoop.Headless(new() { Content = [Repository.Content] });

    public void Dispose() => loop.Dispose();

    [Theory]
    [InlineData("one two three", 130, "one two|three")]
    [InlineData("Unbreakable", 90, "Unbre|akable")]
    [InlineData("島を守れ。今すぐ", 130, "島を|守れ。|今すぐ")] // no line begins with a full stop, and no word is cut
    [InlineData("これを受け取る", 200, "これを|受け取る")]
    [InlineData("道の真ん中だ", 130, "道の|真ん中だ")]
    [InlineData("雨だと思い出す", 200, "雨だと|思い出す")]
    [InlineData("何も失われるものはありません", 400, "何も失われるものは|ありません")]
    [InlineData("abc אבג 12.5 דה!", 999, "abc הד 12.5 גבא!")]
    [InlineData("אב (ok) 12", 999, "12 )ok( בא")] // the brackets are drawn mirrored
    public void Lines_break_and_run_as_their_script_wants(string text, int width, string seen)
    {
        // The letters come in the order they are drawn, from left to right, so Hebrew reads
        // backwards here while numbers and Latin words keep their order. The space at which a line
        // breaks belongs to neither line.
        var lines = new Paragraph(text, Plain).Lines(width)
            .Select(line => string.Concat(line.Select(letter => text.Substring(letter.Start, letter.Length))));
        Assert.Equal(seen, string.Join('|', lines));
    }

    [Fact]
    public void Every_script_finds_a_font_and_stays_within_its_limits()
    {
        const string Text = "Victory! Победа Νίκη Chiến thắng\nالنصر لنا 123 ניצחון ชัยชนะ\n勝利だ 胜利 승리 👩‍🚀🇫🇮😀👍🏽 1️⃣";
        // Glyph 0 is what a font shows for a character it lacks. The width of 9999 keeps each line
        // whole, as Single demands.
        foreach (var line in Text.Split('\n'))
            Assert.DoesNotContain(new Paragraph(line, Plain).Lines(9999).Single(),
                letter => letter.Glyphs.Exists(glyph => glyph.Id == 0));

        var style = Plain with { Outline = 3, Shadow = 2, MaxWidth = 400, Align = TextAlign.Centre };
        Assert.InRange(TextRaster.Measure(Text, style).Width, 300, 400);
        Assert.Equal(2, TextRaster.Measure(Text, style with { MaxHeight = 100 }).Lines);
        Save(Text, style, "text-outlined");
        Save(Text, style with { DistanceField = true }, "text-field");
    }

    [Theory]
    [InlineData("W")]
    [InlineData("j")]
    [InlineData("勝")]
    public void A_tight_image_holds_all_ink_and_little_else(string letter)
    {
        var layout = TextRaster.Layout(letter, Plain with { Tight = true, Outline = 3, Shadow = 2 });
        var (width, height) = (layout.Metrics.Width, layout.Metrics.Height);
        // Four spare pixels each way let ink beyond the measured size show up instead of being cut
        // off.
        var roomy = TextRaster.OneChannel(layout, width + 4, height + 4);
        var inked = Enumerable.Range(0, roomy.Length).Where(i => roomy[i] > 16).ToList();

        // With i as an index into the rows, the remainder is x and the quotient is y. The last
        // column of the tight size is width - 1, so at most two empty columns may remain at the
        // right, and likewise two rows at the bottom.
        Assert.InRange(inked.Max(i => i % (width + 4)), width - 3, width - 1);
        Assert.InRange(inked.Max(i => i / (width + 4)), height - 3, height - 1);
        Assert.Contains((byte)128, roomy);
        Assert.Contains((byte)255, roomy);
    }

    [Fact]
    public void A_distance_field_rises_evenly_towards_the_letter()
    {
        var layout = TextRaster.Layout("l", Plain with { Tight = true, DistanceField = true, Spread = 8 });
        var (width, height) = (layout.Metrics.Width, layout.Metrics.Height);
        // One row at half height, where the letter is a plain upright stroke.
        var row = TextRaster.OneChannel(layout, width, height).AsSpan(height / 2 * width, width);

        // Over a spread of 8 pixels a rise of 16 per pixel adds up to 128, half the range of a
        // byte; the limits allow 3 either way.
        for (var x = 2; x < 9; x++)
            Assert.InRange(row[x + 1] - row[x], 13, 19);
        Assert.True(row[0] < 20 && row[width / 2] > 140);
    }

    [Fact]
    public void Kerning_is_what_shaping_does_and_a_file_that_is_no_font_is_refused()
    {
        var apart = TextRaster.Measure("A", Plain).Advance + TextRaster.Measure("V", Plain).Advance;
        var kerning = TextRaster.Kerning(Plain.Font, Plain.Size, 'A', 'V');

        Assert.True(kerning < 0);
        // The pair is as wide as both letters alone plus the negative kerning, so Kerning and
        // Measure have to agree on the same shaping.
        Assert.Equal(apart + kerning, TextRaster.Measure("AV", Plain).Advance, 1e-3f);
        Assert.False(TextRaster.AddFont("Broken", Path.Combine(Repository.Root, "global.json")));
        Assert.Equal(0, TextRaster.Measure("", Plain).Width);
    }

    /// <summary>
    /// Lays the text out and writes it as a grey PNG into the pictures folder. The image info takes
    /// its size from the layout, and OneChannel gets that same size, because the pixel copy expects
    /// exactly one byte for each pixel of the info.
    /// </summary>
    static void Save(string text, TextStyle style, string name)
    {
        var layout = TextRaster.Layout(text, style);
        var info = new SKImageInfo(layout.Metrics.Width, layout.Metrics.Height, SKColorType.Gray8);
        using var image = SKImage.FromPixelCopy(info, TextRaster.OneChannel(layout, info.Width, info.Height));
        using var png = image.Encode();
        File.WriteAllBytes(Path.Combine(Repository.Pictures, $"{name}.png"), png.ToArray());
    }
}
