using SkiaSharp;
using static Dravon.Engine.OverlayLook;

namespace Dravon.Engine;

/// <summary>A message box in the game's colours: its layout, its picture and its buttons.</summary>
sealed class Question(string title, string text, string[] buttons, Action<string?> answered)
{
    // In the units of the interface, of which the picture is 640 wide.
    const float BoxWidth = 560, Padding = 28, Gap = 16, ButtonHeight = 76, Lip = 6, LineHeight = 88;
    const int MostTextHeight = 640;

    static readonly SKColor Title = new(0x0F, 0x68, 0x75), Blue = new(0x35, 0xA4, 0xEA), Navy = new(0x2F, 0x58, 0x76);

    TextLayout? heading, body;
    int laidOutWidth;

    public string[] Buttons { get; } = buttons.Length > 0 ? [.. buttons] : ["OK"];

    public string Text => text;

    public Action<string?> Answered => answered;

    public bool Declines { get; init; }

    /// <summary>Between text and buttons, if the question wants something typed.</summary>
    public TextEntry? Line { get; init; }

    public Rect LinePlace => Box is var box && Line != null
        ? new Rect(
            Vector2.Round(box.Min + new Vector2(Padding, Padding + ButtonsHeight + Gap) * Unit),
            Vector2.Round(new Vector2(box.Width - 2 * Padding * Unit, LineHeight * Unit)))
        : default;

    /// <summary>The button under the finger, or -1.</summary>
    public int Pressed { get; private set; } = -1;

    /// <summary>In pixels from the bottom left.</summary>
    public Rect Box
    {
        get
        {
            LayOut();
            var height = heading!.Metrics.Height + body!.Metrics.Height
                + (2 * Padding + 2.5f * Gap + ButtonsHeight + (Line == null ? 0 : LineHeight)) * Unit;
            var size = Vector2.Round(new Vector2(BoxWidth * Unit, height));
            return new Rect(Vector2.Round((new Vector2(Window.Width, Window.Height) - size) / 2), size);
        }
    }

    /// <summary>Captions stay readable with three buttons beside each other; more of them stand in pairs.</summary>
    int Columns => Buttons.Length > 3 ? 2 : Buttons.Length;

    int Rows => (Buttons.Length + Columns - 1) / Columns;

    float ButtonsHeight => Rows * (ButtonHeight + Gap) - Gap;

    public Rect? Locate(string caption) =>
        Array.IndexOf(Buttons, caption) is >= 0 and var index ? ButtonAt(index) : null;

    /// <returns>The number of the button there, or -1.</returns>
    public int Find(Vector2 position) =>
        Enumerable.Range(0, Buttons.Length).FirstOrDefault(i => ButtonAt(i).Contains(position), -1);

    /// <returns>The caption of a button that was pressed and is now let go.</returns>
    public string? Touch(Vector2 position, TouchPhase phase)
    {
        if (phase == TouchPhase.Began)
            Pressed = Find(position);
        else if (phase == TouchPhase.Canceled || (Pressed >= 0 && !ButtonAt(Pressed).Contains(position)))
            Pressed = -1;
        return phase == TouchPhase.Ended && Pressed >= 0 ? Buttons[Pressed] : null;
    }

    /// <summary>Paints the box with its top left corner at the canvas's origin.</summary>
    public void Paint(SKCanvas canvas)
    {
        var box = Box;
        Plate(canvas, new SKRect(0, 0, box.Width, box.Height), 24 * Unit, Paper);
        var top = MathF.Round(Padding * Unit);
        heading!.Paint(canvas, MathF.Round((box.Width - heading.Metrics.Width) / 2), top, Title, Title);
        top += MathF.Round(heading.Metrics.Height + Gap * Unit);
        body!.Paint(canvas, MathF.Round((box.Width - body.Metrics.Width) / 2), top, TextOnPaper, TextOnPaper);

        for (var i = 0; i < Buttons.Length; i++)
        {
            var place = ButtonAt(i);
            var plate = SKRect.Create(place.X - box.X, box.YMax - place.YMax, place.Width, place.Height);
            PaintButton(canvas, plate, i);
        }
    }

    void PaintButton(SKCanvas canvas, SKRect plate, int index)
    {
        Plate(canvas, plate, 16 * Unit, Ink);
        var sunk = index == Pressed ? Lip * Unit : 0;
        var face = new SKRect(plate.Left, plate.Top + sunk, plate.Right, plate.Bottom - Lip * Unit + sunk);
        Plate(canvas, face, 16 * Unit, index == Buttons.Length - 1 ? Blue : Navy);

        var style = new TextStyle(FontShelf.BuiltIn, 28 * Unit) { Outline = 2.5f * Unit };
        var fit = MathF.Min(1, (face.Width - Gap * Unit) / TextRaster.Measure(Buttons[index], style).Width);
        var caption = TextRaster.Layout(Buttons[index], style with { Size = style.Size * fit });
        var (x, y) = (face.MidX - caption.Metrics.Width / 2f, face.MidY - caption.Metrics.Height / 2f);
        caption.Paint(canvas, MathF.Round(x), MathF.Round(y), SKColors.White, Ink);
    }

    Rect ButtonAt(int index)
    {
        var box = Box;
        var width = (box.Width - (2 * Padding + (Columns - 1) * Gap) * Unit) / Columns;
        var (column, rowsBelow) = (index % Columns, Rows - 1 - index / Columns);
        return new Rect(
            box.X + Padding * Unit + column * (width + Gap * Unit),
            box.Y + (Padding + rowsBelow * (ButtonHeight + Gap)) * Unit,
            width, ButtonHeight * Unit);
    }

    void LayOut()
    {
        if (laidOutWidth == Window.Width)
            return;

        laidOutWidth = Window.Width;
        var style = new TextStyle(FontShelf.BuiltIn, 25 * Unit)
        {
            Align = TextAlign.Centre,
            MaxWidth = (int)((BoxWidth - 2 * Padding) * Unit),
            MaxHeight = (int)(MostTextHeight * Unit),
        };
        body = new TextLayout(text, style);
        heading = new TextLayout(title, style with { Size = 38 * Unit, MaxHeight = style.MaxHeight / 4 });
    }
}
