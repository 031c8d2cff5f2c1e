using SkiaSharp;
using static Dravon.Engine.OverlayLook;

namespace Dravon.Engine;

/// <summary>
/// Paints text line, spinner and question over the finished picture. Each is drawn anew only when it changes.
/// </summary>
static class Overlay
{
    const float SpinnerSize = 56;
    const int SpinnerDots = 10;

    /// <summary>Most waits are over before it shows, and so do not flash.</summary>
    const float SpinnerDelay = 0.25f, SpinnerFadeSeconds = 0.2f;

    static readonly Colour Fader = Colour.FromBytes(0x0C, 0x1B, 0x27, 180);
    static readonly Sheet<(string, int, bool, string, TextEntry, TextField)> Line = new();
    static readonly Sheet<(Question, int)> Box = new();
    static readonly Sheet<int> Dot = new();
    static Rect caret;
    static double typedAt;

    static Overlay() => GameLoop.OnReset(Reset);

    /// <summary>Pixels from the text line's left edge.</summary>
    public static float CaretX => caret.X;

    /// <param name="spinnerAge">Seconds since the spinner was asked for.</param>
    public static void Paint(TextEntry? entry, Vector2? spinner, double spinnerAge, Question? question)
    {
        if (entry != null && question?.Line == null)
            PaintLine(entry, entry.Field);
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
            PaintLine(question.Line, LineAt(question.LinePlace));
    }

    /// <summary>The gap between two letters that is nearest to this pixel.</summary>
    public static int CaretAt(TextEntry entry, Vector2 position)
    {
        var field = entry.Field;
        return new LineText(entry, field).GapAt(new(position.X - field.Place.X, field.Place.YMax - position.Y));
    }

    static void Reset()
    {
        Line.Release();
        Box.Release();
        Dot.Release();
    }

    static void PaintLine(TextEntry entry, TextField field)
    {
        var place = field.Place;
        if (place.Width <= 0 || place.Height <= 0)
            return;

        Line.Show(
            (entry.Text, entry.Caret, entry.AllMarked, entry.Composition, entry, field), place, Colour.White,
            static (canvas, _, shown) => DrawLine(canvas, new(shown.Item5, shown.Item6)));
        if ((Clock.Real - typedAt) % 1 < 0.6)
        {
            var bar = new Rect(place.X + caret.X, place.YMax - caret.YMax, caret.Width, caret.Height);
            Engine.Paint.Picture(null, bar, Colour.FromBytes(Ink.Red, Ink.Green, Ink.Blue));
        }
    }

    static void DrawLine(SKCanvas canvas, LineText typed)
    {
        (caret, typedAt) = (typed.Caret, Clock.Real);
        if (typed.Plate.Left > 0)
            canvas.Clear(new SKColor(0x1F, 0x3B, 0x52));
        Plate(canvas, typed.Plate, 14 * Unit, Paper);
        typed.Paint(canvas);
    }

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
