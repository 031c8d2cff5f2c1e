/*
 * Moves a value from InitialValue to TargetValue while running, with a tick for each step that
 * moves it and OnTimeUp on arrival. It is stopped until StartTimer is called.
 */
namespace Dravon;

/// <summary>Counts seconds up or down to a target.</summary>
/// <remarks>Links hear its ticks as "OnNotifyTime(Time)", not by the declared name.</remarks>
[TriggerEvent("OnNotifyTime(float)", typeof(float)), TriggerEvent("OnTimeUp")]
public sealed class TriggerTimer : Trigger
{
    public enum Mode
    {
        Stopped,
        Running,
    }

    public float InitialValue, TargetValue = 1;
    public bool Loop, ResetOnStart = true;

    public Mode State { get; private set; }

    public float CurrentValue { get; private set; }

    protected override void OnCreated() => ResetTimer();

    protected override void OnStep()
    {
        // A timer started at its target without a reset raises nothing.
        if (State != Mode.Running || CurrentValue == TargetValue)
            return;

        // The value lands on the target instead of passing it, from 0.95 to 1 with a step of 0.1,
        // so the exact comparisons hold.
        CurrentValue = Maths.MoveTowards(CurrentValue, TargetValue, Clock.Delta);
        TriggerLinksComponent.TriggerEvent("OnNotifyTime(Time)", CurrentValue);
        if (CurrentValue != TargetValue)
            return;

        TriggerLinksComponent.TriggerEvent("OnTimeUp");
        // Looping resets only the value and leaves the state alone.
        if (Loop)
            ResetTimer();
        else
            StopTimer();
    }

    [Callable, TriggerFunction]
    public void StartTimer()
    {
        State = Mode.Running;
        if (ResetOnStart)
            ResetTimer();
    }

    [Callable, TriggerFunction]
    public void StopTimer() => State = Mode.Stopped;

    [Callable, TriggerFunction]
    public void ResetTimer() => CurrentValue = InitialValue;
}
