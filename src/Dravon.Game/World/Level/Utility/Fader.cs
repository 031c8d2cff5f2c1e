using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>A value that glides between 0 and 1. Its owner updates it once a step.</summary>
public class Fader
{
    const float Epsilon = 0.0001f;

    readonly EaseValue ease = new();
    float easedFade;

    /// <summary>Which way it travels: true towards 1.</summary>
    public bool Enabled { get; set; }

    /// <summary>Seconds for the whole way. With 0 it stands still.</summary>
    public float FadeTime { get; set; } = 0.25f;

    /// <summary>The present journey takes <see cref="FastFadeTime"/>.</summary>
    public bool FastFade { get; set; }

    public float FastFadeTime { get; set; } = 0.1f;

    public float FadeRaw { get; private set; }

    /// <summary>Reads the eased value, sets the raw one.</summary>
    public float Fade
    {
        get => easedFade;
        set
        {
            if (value != FadeRaw)
                MoveTo(value);
        }
    }

    public EaseType EaseType
    {
        get => ease.EaseType;
        set => ease.SetType(value);
    }

    public virtual void Update()
    {
        var seconds = FastFade ? FastFadeTime : FadeTime;
        var step = seconds == 0 ? 0 : Clock.Delta / seconds;
        var fade = FadeRaw + (Enabled ? step : -step);
        if (Enabled ? fade > 1 - Epsilon : fade < Epsilon)
            (fade, FastFade) = (Enabled ? 1 : 0, false);
        MoveTo(fade);
    }

    void MoveTo(float fade) =>
        (FadeRaw, easedFade) = (fade, EaseType == EaseType.Linear ? fade : ease.Calculate(fade, 1));
}
