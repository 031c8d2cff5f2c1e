namespace Dravon;

/// <summary>
/// Samples the engine's clock once a step, before anything else, and owns the root of all local clocks.
/// </summary>
[StepOrder(-1000)]
public sealed class TimeManager : MonoSingletonAuto<TimeManager>
{
    const float DefaultMaximumDeltaTime = 1 / 15f;

    TimeModifier? root;
    double realTimePreviousTime;
    bool pausedState;

    static TimeManager() => GameLoop.OnReset(() =>
        (Time, DeltaTime, RealtimeDeltaTime, FrameCount, MaximumDeltaTime) = (0, 0, 0, 0, DefaultMaximumDeltaTime));

    public static double Time { get; private set; }

    public static float DeltaTime { get; private set; }

    public static float RealtimeDeltaTime { get; private set; }

    public static int FrameCount { get; private set; }

    /// <summary>The longest step of a clock whose delta mode is Clamp.</summary>
    public static float MaximumDeltaTime { get; set; } = DefaultMaximumDeltaTime;

    /// <summary>Null while the manager does not exist.</summary>
    public static TimeModifier? RootTimeModifier => ValidInstance ? Instance.root : null;

    protected override void OnCreate()
    {
        root = Host.GetOrAdd<TimeModifier>();
        root.InheritMethod = TimeModifier.InheritMethods.Local;
    }

    protected override void OnStarted() => ForgetRealTime();

    protected override void OnStep()
    {
        (Time, DeltaTime, FrameCount) = (Clock.Now, Clock.Delta, Clock.Frame);
        if (pausedState)
            return;

        var now = Clock.Real;
        RealtimeDeltaTime = (float)(now - realTimePreviousTime);
        realTimePreviousTime = now;
    }

    protected override void OnAppPause(bool paused)
    {
        pausedState = paused;
        ForgetRealTime();
    }

    // The next sample finds one step gone, not the time spent minimised.
    void ForgetRealTime()
    {
        RealtimeDeltaTime = Clock.UnscaledDelta;
        realTimePreviousTime = Clock.Real - RealtimeDeltaTime;
    }
}
