using System.Xml.Linq;
using SkiaSharp;

namespace Dravon.ContentTool;

/// <summary>
/// Draws the bitmap font of the floating damage numbers: white figures with an ink line, for the game to tint.
/// </summary>
public static class NumberFontBuilder
{
    const string Name = "Ingame_Numbers";
    const string Folder = "app/resources/fonts";
    const string Characters = "0123456789+-!.,%xk";

    // SD pixels. A spawned text is scaled by the width of the sheet: at 0.2, the size of a plain hit, these
    // figures come out 50 units high in a view of 1138.
    const int Sheet = 256;
    const int FontSize = 56;
    const int Outline = 4;
    const int Shadow = 3;
    const int CellHeight = 66;
    const int Baseline = 52;
    const int Gap = 4;

    static readonly SKColor Ink = SKColor.Parse("#14232f");

    public static void Build(string content)
    {
        using var face = SKTypeface.FromFile(Path.Combine(content, "fonts", "Dosis-ExtraBold.ttf"));
        var font = new XElement("font", new XAttribute("type", UIFont.FontType.Bitmap), new XAttribute("name", Name));
        foreach (var (definition, factor) in new[] { ("SD", 1), ("HD", 2) })
        {
            var image = $"{Folder}/{Name}_{definition}.png";
            font.SetAttributeValue("imageResource" + definition, image);
            font.SetAttributeValue("materialResource" + definition, $"{Folder}/Font_Bright.mat");
            font.Add(new XElement(
                "fontInfo" + definition,
                new XAttribute("lineHeight", CellHeight * factor),
                new XAttribute("scaleW", Sheet * factor),
                new XAttribute("scaleH", Sheet * factor),
                new XElement("characterInfo", DrawSheet(face, factor, Path.Combine(content, image)))));
        }

        var asset = new XElement(nameof(UIFontStyle), new XComment(" Made by art/build.sh atlases. "), font);
        File.WriteAllText(Path.Combine(content, Folder, Name + ".asset"), asset + "\n");
    }

    /// <summary>All cells are equally high, because a spawned text centres each glyph by itself.</summary>
    static List<XElement> DrawSheet(SKTypeface face, int factor, string file)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Sheet * factor, Sheet * factor));
        using var font = new SKFont(face, FontSize);
        using var line = new SKPaint
        {
            IsAntialias = true,
            Color = Ink,
            Style = SKPaintStyle.StrokeAndFill,
            StrokeWidth = 2 * Outline,
            StrokeJoin = SKStrokeJoin.Round,
        };
        using var fill = new SKPaint { IsAntialias = true, Color = SKColors.White };

        var glyphs = new List<XElement>();
        var packer = new ShelfPacker(Sheet, Sheet);
        foreach (var character in Characters)
        {
            using var shape = font.GetTextPath(character.ToString(), SKPoint.Empty);
            var width = (int)MathF.Ceiling(shape.TightBounds.Width) + 2 * Outline;
            var cell = packer.Place(width + Gap, CellHeight + Gap)!.Value;
            int left = cell.X + Gap / 2, top = cell.Y + Gap / 2;

            var canvas = surface.Canvas;
            canvas.ResetMatrix();
            canvas.Scale(factor);
            canvas.Translate(left + width / 2f - shape.TightBounds.MidX, top + Baseline + Shadow);
            canvas.DrawPath(shape, line);
            canvas.Translate(0, -Shadow);
            canvas.DrawPath(shape, line);
            canvas.DrawPath(shape, fill);

            glyphs.Add(new XElement(
                "Glyph",
                new XAttribute("charID", (int)character),
                new XAttribute("uvX", left * factor),
                new XAttribute("uvY", top * factor),
                new XAttribute("w", width * factor),
                new XAttribute("h", CellHeight * factor),
                new XAttribute("advanceX", (width - Outline) * factor)));
        }

        using var picture = surface.Snapshot();
        using var png = picture.Encode(SKEncodedImageFormat.Png, 100);
        File.WriteAllBytes(file, png.ToArray());
        return glyphs;
    }
}
