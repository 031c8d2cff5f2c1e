using System.Globalization;
using SkiaSharp;
using static Dravon.Engine.OverlayLook;

namespace Dravon.Engine;

/// <summary>
/// Paints text line, spinner and question over the finished picture. Each is drawn anew only when it changes.
/// </summary>
static class Overlay
{
    const float LineMargin = 12, SpinnerSize = 56;
    const int SpinnerDots = 10;

    /// <summary>Most waits are over before it shows, and so do not flash.</summary>
    const float SpinnerDelay = 0.25f, SpinnerFadeSeconds = 0.2f;

    static readonly Colour Fader = Colour.FromBytes(0x0C, 0x1B, 0x27, 180);
    static readonly Sheet<(string, int, bool, string, TextEntry)> Line = new();
    static readonly Sheet<(Question, int)> Box = new();
    static readonly Sheet<int> Dot = new();
    static float caretX;
    static double typedAt;

    static Overlay() => GameLoop.OnReset(Reset);

    static TextStyle LineStyle => new(FontShelf.BuiltIn, 28 * Unit);

    /// <param name="spinnerAge">Seconds since the spinner was asked for.</param>
    public static void Paint(TextEntry? entry, Vector2? spinner, double spinnerAge, Question? question)
    {
        if (entry != null && question?.Line == null)
            PaintLine(entry, LinePlace);
        if (spinner is { } share)
            PaintSpinner(
                share * new Vector2(Window.Width, Window.Height),
                Maths.Clamp01(((float)spinnerAge - SpinnerDelay) / SpinnerFadeSeconds));
        if (question == null)
            return;

        Engine.Paint.Picture(null, new Rect(0, 0, Window.Width, Window.Height), Fader);
        Box.Show((question, question.Pressed), question.Box, Colour.White,
            static (canvas, _, shown) => shown.Item1.Paint(canvas));
        if (question.Line != null)
            PaintLine(question.Line, question.LinePlace);
    }

    /// <summary>The gap between two letters that is nearest to this pixel of the text line.</summary>
    public static int CaretAt(TextEntry entry, float x)
    {
        var left = TextLeft(entry, LinePlace.Width);
        int[] gaps = [.. StringInfo.ParseCombiningCharacters(entry.Text), entry.Text.Length];
        return gaps.MinBy(gap => MathF.Abs(left + LengthOf(entry.Text[..gap]) - x));
    }

    static void Reset()
    {
        Line.Release();
        Box.Release();
        Dot.Release();
    }

    static void PaintLine(TextEntry entry, Rect place)
    {
        Line.Show(
            (entry.Text, entry.Caret, entry.AllMarked, entry.Composition, entry), place, Colour.White,
            static (canvas, size, shown) => DrawLine(canvas, size, shown.Item5));
        if ((Clock.Real - typedAt) % 1 < 0.6)
        {
            var caret = new Rect(
                place.X + caretX, place.Y + place.Height * 0.3f, MathF.Ceiling(2 * Unit), place.Height * 0.4f);
            Engine.Paint.Picture(null, caret, Colour.FromBytes(Ink.Red, Ink.Green, Ink.Blue));
        }
    }

    static void DrawLine(SKCanvas canvas, Vector2 size, TextEntry entry)
    {
        var margin = LineMargin * Unit;
        var field = new SKRect(margin, margin, size.X - margin, size.Y - margin);
        canvas.Clear(new SKColor(0x1F, 0x3B, 0x52));
        Plate(canvas, field, 14 * Unit, Paper);
        field.Inflate(-margin, 0);
        canvas.ClipRect(field);

        var left = TextLeft(entry, size.X);
        (caretX, typedAt) = (MathF.Round(left + LengthToCaret(entry)), Clock.Real);

        var text = entry.Text.Insert(entry.Caret, entry.Composition);
        var layout = TextRaster.Layout(text.Length > 0 ? text : entry.Options.Hint ?? "", LineStyle);
        if (entry.AllMarked)
        {
            using var marker = Brush.Of(Marker);
            canvas.DrawRect(left, field.Top + margin, LengthOf(entry.Text), field.Height - 2 * margin, marker);
        }

        var colour = text.Length > 0 ? TextOnPaper : TextOnPaper.WithAlpha(100);
        layout.Paint(canvas, left, MathF.Round(field.MidY - layout.Metrics.Height / 2f), colour, colour);
    }

    /// <summary>A text longer than the line slides so that the caret stays in it.</summary>
    static float TextLeft(TextEntry entry, float lineWidth)
    {
        var margin = LineMargin * Unit;
        return MathF.Round(MathF.Min(2 * margin, lineWidth - 3 * margin - LengthToCaret(entry)));
    }

    static float LengthToCaret(TextEntry entry) => LengthOf(entry.Text[..entry.Caret] + entry.Composition);

    static float LengthOf(string text) => TextRaster.Measure(text, LineStyle).Advance;

    static void PaintSpinner(Vector2 centre, float strength)
    {
        if (strength == 0)
            return;

        var size = new Vector2(MathF.Ceiling(SpinnerSize * Unit / 4));
        for (var i = 0; i < SpinnerDots; i++)
        {
            var share = (float)i / SpinnerDots;
            var (sin, cos) = MathF.SinCos(share * MathF.Tau);
            var place = new Rect(centre + new Vector2(sin, cos) * SpinnerSize * Unit / 2 - size / 2, size);
            var age = Maths.Repeat((float)(Clock.Real % 1) - share, 1);
            Dot.Show(0, place, Colour.White.WithAlpha(strength * (1 - 0.85f * age)), static (canvas, size, _) =>
                Plate(canvas, new SKRect(0, 0, size.X, size.Y), size.X / 2, SKColors.White));
        }
    }

    /// <summary>A texture that shows some state, and is drawn again when that or its size changes.</summary>
    sealed class Sheet<TState>
    {
        Texture? texture;
        TState? shown;

        public void Show(TState state, Rect place, Colour tint, Action<SKCanvas, Vector2, TState> draw)
        {
            var (width, height) = (Math.Max(1, (int)place.Width), Math.Max(1, (int)place.Height));
            if (texture != null && (texture.Width != width || texture.Height != height))
                Release();

            if (texture == null || !EqualityComparer<TState>.Default.Equals(shown, state))
            {
                using var bitmap = new SKBitmap(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
                using var canvas = new SKCanvas(bitmap);
                canvas.Clear();
                canvas.Scale(1, -1, 0, height / 2f); // a picture's first row is its lowest
                draw(canvas, place.Size, state);
                texture = texture.Alive ?? new Texture(width, height, PixelFormat.Rgba32);
                texture.SetBytes(new RectInt(0, 0, width, height), bitmap.GetPixelSpan());
                texture.Apply();
                shown = state;
            }

            Engine.Paint.Picture(texture, place, tint);
        }

        public void Release()
        {
            EngineObject.DestroyNow(texture);
            (texture, shown) = (null, default);
        }
    }
}
