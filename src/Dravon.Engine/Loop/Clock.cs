using System.Diagnostics;

namespace Dravon.Engine;

/// <summary>The game's time. It moves only with the loop's steps.</summary>
public static class Clock
{
    public const int Rate = 60;

    // Sums of single-precision steps miss a round deadline by a hair.
    const double Tolerance = 1e-5;

    static long startTimestamp;
    static double steppedReal;
    static DateTime? setStart;

    static Clock() => Reset(null);

    /// <summary>Scaled length of this step; during a fixed step, <see cref="FixedDelta"/>.</summary>
    public static float Delta { get; internal set; }

    public static float UnscaledDelta { get; private set; }

    public static float SmoothDelta { get; private set; }

    /// <summary>
    /// Scaled seconds since the start. Keep them in double precision: in a game that stays open for days, single
    /// precision no longer tells two steps apart. Differences are small again.
    /// </summary>
    public static double Now { get; private set; }

    /// <summary>The same, whatever the scale.</summary>
    public static double UnscaledNow { get; private set; }

    /// <summary>Seconds since the start, whatever the scale and however slow a step was. It never goes back.</summary>
    public static double Real => setStart == null ? Stopwatch.GetElapsedTime(startTimestamp).TotalSeconds : steppedReal;

    /// <summary>The machine's calendar; in a headless run one that moves with the steps.</summary>
    public static DateTime UtcNow => setStart?.AddSeconds(steppedReal) ?? TimeProvider.System.GetUtcNow().UtcDateTime;

    /// <summary>What the player's own clock shows.</summary>
    public static DateTime LocalNow => UtcNow.ToLocalTime();

    public static int Frame { get; private set; }

    public static float Scale { get; set => field = MathF.Max(value, 0); }

    public static float FixedDelta { get; set => field = MathF.Max(value, 0.0001f); }

    public static float MaxDelta { get; set; }

    /// <summary>Time moves only with the steps, as in a headless run.</summary>
    public static bool IsSet => setStart != null;

    public static bool Reached(double now, double deadline) => now >= deadline - Tolerance;

    internal static void Advance(float seconds)
    {
        Frame++;
        steppedReal += seconds;
        UnscaledDelta = MathF.Min(seconds, MaxDelta);
        Delta = UnscaledDelta * Scale;
        SmoothDelta += (Delta - SmoothDelta) * 0.2f;
        UnscaledNow += UnscaledDelta;
        Now += Delta;
    }

    /// <summary>Moves a set clock's real time on, as a machine's sleep would.</summary>
    internal static void Skip(TimeSpan time) => steppedReal += time.TotalSeconds;

    /// <summary>Sets the calendar of a set clock on or back, as its owner might. No time passes.</summary>
    internal static void Adjust(TimeSpan change) => setStart += change;

    /// <param name="start">The date at which a set clock begins; null for the machine's own.</param>
    internal static void Reset(DateTime? start)
    {
        setStart = start;
        startTimestamp = Stopwatch.GetTimestamp();
        Now = UnscaledNow = steppedReal = 0;
        Delta = UnscaledDelta = SmoothDelta = 1f / Rate;
        Frame = 0;
        Scale = 1;
        FixedDelta = 0.02f;
        MaxDelta = 1 / 3f;
    }
}
