namespace Dravon;

/// <summary>An eased value that travels towards 1 while it is enabled, and towards 0 while it is not.</summary>
public class Fader
{
    readonly EaseValue ease = new();

    public bool Enabled { get; set; }

    public float FadeTime { get; set; } = 0.25f;

    public float FadeRaw { get; private set; }

    public EasingFunctions.EaseType EaseType { get => ease.EaseType; set => ease.SetType(value); }

    public float Fade { get => ease.Calculate(FadeRaw, 1); set => FadeRaw = value; }

    public virtual void Update() => FadeRaw = Maths.MoveTowards(FadeRaw, Enabled ? 1 : 0, Clock.Delta / FadeTime);
}
