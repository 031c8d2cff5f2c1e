/*
 * While enabled, it listens to the event of rendered cameras and plots only for the one on its own
 * object. Each plot samples the curve afresh, fits it to a square and draws it as dashes made of
 * small dots.
 */
namespace Dravon;

/// <summary>
/// Plots an easing curve over the picture of the camera on its object, for whoever has to choose one.
/// </summary>
public sealed class EasingFuncDisp : Script
{
    const int Samples = 100;
    const float Stroke = 2;

    public EasingFunctions.EaseType EaseType;

    readonly EaseValue ease = new();

    protected override void OnEnabled() => Camera.Rendered += Plot;

    protected override void OnDisabled() => Camera.Rendered -= Plot;

    void Plot(Camera camera)
    {
        if (camera.Host != Host)
            return;

        ease.SetType(EaseType);
        Span<Vector2> points = stackalloc Vector2[Samples];
        var (low, high) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (var i = 0; i < Samples; i++)
        {
            points[i] = new(i, ease.Calculate(i, Samples));
            (low, high) = (Vector2.Min(low, points[i]), Vector2.Max(high, points[i]));
        }

        // Each axis is stretched on its own to the window's shorter side. The floor of 0.001
        // avoids dividing by zero when a curve is flat.
        var scale = new Vector2(Math.Min(Window.Width, Window.Height)) / Vector2.Max(high - low, new(0.001f));
        // Points are joined in pairs, which leaves the gaps; Samples must therefore be even.
        for (var i = 0; i < Samples; i += 2)
            Dash((points[i] - low) * scale, (points[i + 1] - low) * scale);
    }

    static void Dash(Vector2 from, Vector2 to)
    {
        // At least 1, so the division below holds even for two equal points. A distance of 10
        // gives 6, and so seven dots.
        var dots = 1 + (int)(Vector2.Distance(from, to) / Stroke);
        for (var i = 0; i <= dots; i++)
            Paint.Picture(null, new Rect(Vector2.Lerp(from, to, (float)i / dots), new Vector2(Stroke)), Colour.Red);
    }
}
