using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

/// <summary>The way of a panel that comes up from below the screen and goes back there.</summary>
/// <remarks>A slide starts where the last one was meant to end, also if that was cut short.</remarks>
public sealed class Slide(float hiddenOffset, EaseType easeIn, EaseType easeOut)
{
    public const float Seconds = 0.5f;

    readonly EaseValue ease = new();
    float from, time = Seconds;

    /// <summary>It is up, or on its way there.</summary>
    public bool IsShowing { get; private set; }

    public bool IsRunning => time < Seconds;

    public float SecondsLeft => Seconds - time;

    float Destination => IsShowing ? 0 : hiddenOffset;

    public void Begin(bool show)
    {
        (from, IsShowing, time) = (Destination, show, 0);
        ease.SetType(show ? easeIn : easeOut);
    }

    /// <returns>Whether it has arrived in this step.</returns>
    public bool Advance(UIElement panel)
    {
        if (!IsRunning)
            return false;

        time = MathF.Min(time + Clock.Delta, Seconds);
        panel.Offset = panel.Offset with { Y = ease.Calculate(time, from, Destination - from, Seconds) };
        return !IsRunning;
    }
}
