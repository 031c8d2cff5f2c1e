using SkiaSharp;

namespace Dravon.Engine;

/// <summary>The game's colours and measures, for what the window draws by itself.</summary>
static class OverlayLook
{
    public static readonly SKColor Ink = new(0x14, 0x23, 0x2F);
    public static readonly SKColor Paper = new(0xF4, 0xF4, 0xE1);
    public static readonly SKColor TextOnPaper = new(0x36, 0x30, 0x24);
    public static readonly SKColor Marker = new(0x9F, 0xD0, 0xF0);

    /// <summary>In units of the interface, whose screens stand in a column so wide.</summary>
    const float ColumnWidth = 640, LineHeight = 84, LineTextSize = 28;

    /// <summary>A plate's ink line.</summary>
    public const float EdgeWidth = 3;

    /// <summary>Pixels for each unit of the interface.</summary>
    public static float Unit => MathF.Min(Window.Width, Window.Height * Window.Narrowest) / ColumnWidth;

    /// <summary>Where a text line lies that has no field.</summary>
    public static TextField LowerLine
    {
        get
        {
            var width = MathF.Round(ColumnWidth * Unit);
            return LineAt(new((Window.Width - width) / 2, 0, width, MathF.Round(LineHeight * Unit)));
        }
    }

    public static TextField LineAt(Rect place) => new(place, LineTextSize);

    /// <summary>A rounded plate with the ink line inside its edge.</summary>
    public static void Plate(SKCanvas canvas, SKRect place, float radius, SKColor colour)
    {
        using var paint = Brush.Of(Ink);
        canvas.DrawRoundRect(place, radius, radius, paint);
        var line = EdgeWidth * Unit;
        place.Inflate(-line, -line);
        paint.Color = colour;
        canvas.DrawRoundRect(place, radius - line, radius - line, paint);
    }
}
