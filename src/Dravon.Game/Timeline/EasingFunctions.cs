namespace QOR;

/// <summary>Curves from a begin value b by a change c, at time t of a duration d. None of them clamps t.</summary>
public static class EasingFunctions
{
    /// <summary>Content stores these by number.</summary>
    public enum EaseType
    {
        Linear,
        QuadEaseOut, QuadEaseIn, QuadEaseInOut, QuadEaseOutIn,
        ExpoEaseOut, ExpoEaseIn, ExpoEaseInOut, ExpoEaseOutIn,
        CubicEaseOut, CubicEaseIn, CubicEaseInOut, CubicEaseOutIn,
        QuartEaseOut, QuartEaseIn, QuartEaseInOut, QuartEaseOutIn,
        QuintEaseOut, QuintEaseIn, QuintEaseInOut, QuintEaseOutIn,
        CircEaseOut, CircEaseIn, CircEaseInOut, CircEaseOutIn,
        SineEaseOut, SineEaseIn, SineEaseInOut, SineEaseOutIn,
        ElasticEaseOut, ElasticEaseIn, ElasticEaseInOut, ElasticEaseOutIn,
        BounceEaseOut, BounceEaseIn, BounceEaseInOut, BounceEaseOutIn,
        BackEaseOut, BackEaseIn, BackEaseInOut, BackEaseOutIn,
        FlickerIn,
    }

    const float BackOvershoot = 1.70158f;
    const float ElasticPeriod = 0.3f;

    // Each family is one curve from 0 to 1 that eases in. Its other three forms are that curve turned and joined.
    static readonly Func<float, float> Quad = Ease.InQuad;
    static readonly Func<float, float> Expo = Ease.InExpo;
    static readonly Func<float, float> Cubic = Ease.InCubic;
    static readonly Func<float, float> Quart = u => u * u * u * u;
    static readonly Func<float, float> Quint = Ease.InQuint;
    static readonly Func<float, float> Circ = Ease.InCirc;
    static readonly Func<float, float> Sine = Ease.InSine;
    static readonly Func<float, float> Elastic = u => Spring(u, ElasticPeriod);
    static readonly Func<float, float> Bounce = Ease.InBounce;
    static readonly Func<float, float> Back = Ease.InBack;

    public static float Linear(float t, float b, float c, float d) => c * t / d + b;

    public static float QuadEaseOut(float t, float b, float c, float d) => b + c * Out(Quad, t / d);

    public static float QuadEaseIn(float t, float b, float c, float d) => b + c * Quad(t / d);

    public static float QuadEaseInOut(float t, float b, float c, float d) => b + c * InOut(Quad, t / d);

    public static float QuadEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Quad, t / d);

    public static float ExpoEaseOut(float t, float b, float c, float d) => b + c * Out(Expo, t / d);

    public static float ExpoEaseIn(float t, float b, float c, float d) => b + c * Expo(t / d);

    public static float ExpoEaseInOut(float t, float b, float c, float d) => b + c * InOut(Expo, t / d);

    public static float ExpoEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Expo, t / d);

    public static float CubicEaseOut(float t, float b, float c, float d) => b + c * Out(Cubic, t / d);

    public static float CubicEaseIn(float t, float b, float c, float d) => b + c * Cubic(t / d);

    public static float CubicEaseInOut(float t, float b, float c, float d) => b + c * InOut(Cubic, t / d);

    public static float CubicEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Cubic, t / d);

    public static float QuartEaseOut(float t, float b, float c, float d) => b + c * Out(Quart, t / d);

    public static float QuartEaseIn(float t, float b, float c, float d) => b + c * Quart(t / d);

    public static float QuartEaseInOut(float t, float b, float c, float d) => b + c * InOut(Quart, t / d);

    public static float QuartEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Quart, t / d);

    public static float QuintEaseOut(float t, float b, float c, float d) => b + c * Out(Quint, t / d);

    public static float QuintEaseIn(float t, float b, float c, float d) => b + c * Quint(t / d);

    public static float QuintEaseInOut(float t, float b, float c, float d) => b + c * InOut(Quint, t / d);

    public static float QuintEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Quint, t / d);

    public static float CircEaseOut(float t, float b, float c, float d) => b + c * Out(Circ, t / d);

    public static float CircEaseIn(float t, float b, float c, float d) => b + c * Circ(t / d);

    public static float CircEaseInOut(float t, float b, float c, float d) => b + c * InOut(Circ, t / d);

    public static float CircEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Circ, t / d);

    public static float SineEaseOut(float t, float b, float c, float d) => b + c * Out(Sine, t / d);

    public static float SineEaseIn(float t, float b, float c, float d) => b + c * Sine(t / d);

    /// <summary>Unlike the other families it eases out first: content is tuned to that.</summary>
    public static float SineEaseInOut(float t, float b, float c, float d) => SineEaseOutIn(t, b, c, d);

    public static float SineEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Sine, t / d);

    public static float ElasticEaseOut(float t, float b, float c, float d) => b + c * Out(Elastic, t / d);

    public static float ElasticEaseIn(float t, float b, float c, float d) => b + c * Elastic(t / d);

    public static float ElasticEaseInOut(float t, float b, float c, float d) =>
        b + c * InOut(u => Spring(u, 1.5f * ElasticPeriod), t / d);

    public static float ElasticEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Elastic, t / d);

    public static float BounceEaseOut(float t, float b, float c, float d) => b + c * Out(Bounce, t / d);

    public static float BounceEaseIn(float t, float b, float c, float d) => b + c * Bounce(t / d);

    public static float BounceEaseInOut(float t, float b, float c, float d) => b + c * InOut(Bounce, t / d);

    public static float BounceEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Bounce, t / d);

    public static float BackEaseOut(float t, float b, float c, float d) => b + c * Out(Back, t / d);

    public static float BackEaseIn(float t, float b, float c, float d) => b + c * Back(t / d);

    public static float BackEaseInOut(float t, float b, float c, float d) =>
        b + c * InOut(u => Overshoot(u, 1.525f * BackOvershoot), t / d);

    public static float BackEaseOutIn(float t, float b, float c, float d) => b + c * OutIn(Back, t / d);

    /// <summary>Up, down, up, down and up for good, like a lamp that starts.</summary>
    public static float FlickerIn(float t, float b, float c, float d) => b + c * (10 * t / d) switch
    {
        < 1 and var tenths => tenths,
        < 2 and var tenths => 2 - tenths,
        < 4 and var tenths => (tenths - 2) / 2,
        < 6 and var tenths => (6 - tenths) / 2,
        var tenths => (tenths - 6) / 4,
    };

    static float Out(Func<float, float> curve, float u) => 1 - curve(1 - u);

    static float InOut(Func<float, float> curve, float u) => (u < 0.5f ? curve(2 * u) : 1 + Out(curve, 2 * u - 1)) / 2;

    static float OutIn(Func<float, float> curve, float u) => (u < 0.5f ? Out(curve, 2 * u) : 1 + curve(2 * u - 1)) / 2;

    static float Overshoot(float u, float amount) => u * u * ((amount + 1) * u - amount);

    static float Spring(float u, float period) =>
        u is 0 or 1 ? u : MathF.Pow(2, 10 * (u - 1)) * MathF.Cos((u - 1) * MathF.Tau / period);
}
