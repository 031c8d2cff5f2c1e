/*
 * Supplies easing functions that map 0 to 0 and 1 to 1, up to rounding. The slow-starting curves
 * are written out, and Out and InOut derive others from them by mirroring. Static fields
 * initialise from top to bottom, so a base curve must stand above those built from it, or they
 * would capture null.
 */
namespace Dravon.Engine;

/// <summary>Curves for tweens: each takes a share of the time and gives a share of the way.</summary>
public static class Ease
{
    public static readonly Func<float, float> Linear = t => t;

    public static readonly Func<float, float> InQuad = t => t * t;
    public static readonly Func<float, float> OutQuad = Out(InQuad);
    public static readonly Func<float, float> InOutQuad = InOut(InQuad);

    public static readonly Func<float, float> InCubic = t => t * t * t;
    public static readonly Func<float, float> OutCubic = Out(InCubic);
    public static readonly Func<float, float> InOutCubic = InOut(InCubic);

    public static readonly Func<float, float> InQuint = t => t * t * t * t * t;
    public static readonly Func<float, float> OutQuint = Out(InQuint);

    /// <summary>
    /// Without the test it would start at 2^-10, about 0.001, instead of 0.
    /// </summary>
    public static readonly Func<float, float> InExpo = t => t <= 0 ? 0 : MathF.Pow(2, 10 * (t - 1));
    public static readonly Func<float, float> OutExpo = Out(InExpo);

    public static readonly Func<float, float> InCirc = t => 1 - MathF.Sqrt(MathF.Max(0, 1 - t * t));

    /// <summary>
    /// Negative until t is about 0.63, so the value first backs away: at 0.5 it is about -0.088.
    /// </summary>
    public static readonly Func<float, float> InBack = t => t * t * (2.70158f * t - 1.70158f);
    public static readonly Func<float, float> OutBack = Out(InBack);

    public static readonly Func<float, float> InSine = t => 1 - MathF.Cos(t * MathF.PI / 2);

    public static readonly Func<float, float> OutBounce = Bounce;
    public static readonly Func<float, float> InBounce = Out(Bounce);

    static Func<float, float> Out(Func<float, float> easeIn) => t => 1 - easeIn(1 - t);

    /// <summary>
    /// The second half is the first turned about the middle: InOutQuad gives 0.125 at 0.25 and
    /// 0.875 at 0.75.
    /// </summary>
    static Func<float, float> InOut(Func<float, float> easeIn) =>
        t => t < 0.5f ? easeIn(2 * t) / 2 : 1 - easeIn(2 - 2 * t) / 2;

    // Four parabolas, each a quarter as high as the one before.
    static float Bounce(float t)
    {
        // For t = 0.5 the scaled time is 1.375, in the second parabola: (-0.125)² + 0.75 = 0.766.
        var (centre, floor) = (t * 2.75f) switch
        {
            < 1 => (0f, 0f),
            < 2 => (1.5f, 0.75f),
            < 2.5f => (2.25f, 0.9375f),
            _ => (2.625f, 0.984375f),
        };
        var x = t * 2.75f - centre;
        return x * x + floor;
    }
}
