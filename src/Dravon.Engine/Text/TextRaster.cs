using System.Runtime.InteropServices;
using System.Text;
using SkiaSharp;

namespace Dravon.Engine;

/// <summary>Sets text of any script and draws it into textures. Measuring needs no device.</summary>
public static class TextRaster
{
    const int MostPixels = 1 << 25;
    const int FieldScale = 3, MostFinePixels = 1 << 20;

    // In one channel an emoji keeps its dark features as holes; inside an outline they take the outline's value.
    static readonly SKColorFilter EmojiAlone = Brightness(gain: 3, floor: -0.6f);
    static readonly SKColorFilter EmojiOutlined = Brightness(gain: 0.6f, floor: 0.5f);

    // Whoever draws has measured just before.
    static TextLayout? last;

    static TextRaster() => GameLoop.OnReset(() =>
    {
        Language = "";
        FontShelf.ForgetMissing();
    });

    /// <summary>
    /// The player's, as "ja" or "zh-TW". It decides which font draws the characters that Asian scripts share.
    /// </summary>
    public static string Language
    {
        get => FontShelf.Language;
        set => (FontShelf.Language, last) = (value, null);
    }

    /// <summary>For fonts outside content/fonts: those inside are known by the names of their files.</summary>
    /// <returns>False if the file is missing or no font.</returns>
    public static bool AddFont(string name, string file)
    {
        last = null;
        return FontShelf.Add(name, file);
    }

    /// <summary>Whether this very font has the character, without help from others.</summary>
    public static bool Has(string font, int code) => FontShelf.Named(font).Has(code);

    /// <summary>Pixels to add to the advance of the left character when the right one follows.</summary>
    public static float Kerning(string font, float size, int left, int right)
    {
        if (!Rune.IsValid(left) || !Rune.IsValid(right))
            return 0;

        return FontShelf.Named(font).Kerning(left, right) * size;
    }

    public static TextMetrics Measure(string text, in TextStyle style) => Layout(text, style).Metrics;

    /// <summary>
    /// Replaces a block of the texture by the text's image, whose top line goes into row <paramref name="y"/>.
    /// In one channel, a text with outline or shadow has them at 0.5 and its letters at 1.
    /// </summary>
    public static void Draw(Texture into, int x, int y, string text, in TextStyle style)
    {
        var layout = Layout(text, style);
        var width = Math.Min(layout.Metrics.Width, into.Width - x);
        var height = Math.Min(layout.Metrics.Height, into.Height - y);
        if (x < 0 || y < 0 || width <= 0 || height <= 0 || (long)width * height > MostPixels)
            return;

        var pixels = into.Format == PixelFormat.Alpha8
            ? OneChannel(layout, width, height)
            : Coloured(layout, width, height);
        into.SetBytes(new RectInt(x, y, width, height), pixels);
        into.Apply();
    }

    internal static TextLayout Layout(string text, in TextStyle style) =>
        last != null && last.Text == text && last.Style == style ? last : last = new TextLayout(text, style);

    internal static byte[] OneChannel(TextLayout layout, int width, int height)
    {
        var style = layout.Style;
        var scale = style.DistanceField && width * height * FieldScale * FieldScale <= MostFinePixels ? FieldScale : 1;
        using var bitmap = new SKBitmap(width * scale, height * scale, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear(SKColors.Black);
        canvas.Scale(scale);
        layout.Paint(canvas, 0, 0, SKColors.White, new SKColor(128, 128, 128),
            style.HasEdge ? EmojiOutlined : EmojiAlone);

        var colours = bitmap.GetPixelSpan();
        var values = new byte[colours.Length / 4];
        for (var i = 0; i < values.Length; i++)
            values[i] = colours[i * 4];
        return style.DistanceField ? DistanceField.FromCoverage(values, width, height, scale, style.Spread) : values;
    }

    internal static SKColor ToSkia(Colour colour) => (SKColor)new SKColorF(colour.R, colour.G, colour.B, colour.A);

    static byte[] Coloured(TextLayout layout, int width, int height)
    {
        var style = layout.Style;
        using var bitmap = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear();
        layout.Paint(canvas, 0, 0, ToSkia(style.Fill), ToSkia(style.Edge));

        // Empty pixels take the rim's colour, or filtering would draw a dark line around the letters.
        var pixels = bitmap.Bytes;
        var rim = (style.HasEdge ? style.Edge : style.Fill).WithAlpha(0).ToRgba8();
        MemoryMarshal.Cast<byte, uint>(pixels.AsSpan()).Replace(0u, rim);
        return pixels;
    }

    static SKColorFilter Brightness(float gain, float floor)
    {
        float[] grey = [0.3f * gain, 0.59f * gain, 0.11f * gain, 0, floor];
        return SKColorFilter.CreateColorMatrix([.. grey, .. grey, .. grey, 0, 0, 0, 1, 0]);
    }
}
