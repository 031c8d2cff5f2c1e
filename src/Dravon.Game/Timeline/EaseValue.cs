using static QOR.EasingFunctions;

namespace QOR;

/// <summary>Holds one easing curve, chosen by its type.</summary>
public sealed class EaseValue(EaseType type = EaseType.Linear)
{
    static readonly Func<float, float, float, float, float>[] Functions =
    [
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
    ];

    public EaseType EaseType { get; private set; } = type;

    public void SetType(EaseType type) => EaseType = type;

    /// <summary>
    /// The value at time t of a change c from b over the duration d; 1 for a type that names no curve.
    /// </summary>
    public float Calculate(float t, float b, float c, float d)
    {
        if ((uint)EaseType >= Functions.Length)
            return 1;
        return d == 0 ? b + c : Functions[(int)EaseType](t, b, c, d);
    }

    public float Calculate(float t, float d) => Calculate(t, 0, 1, d);
}
