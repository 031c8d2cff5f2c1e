/*
 * Holds a number that links or other code move by one or set outright. Increment and Decrement go
 * through UpdateValue, which clamps, raises the events for bounds and change, and stores the
 * number last.
 */
namespace Dravon;

/// <summary>Counts between two bounds, and tells when it reaches one.</summary>
[TriggerEvent("OnDecrement"), TriggerEvent("OnIncrement"), TriggerEvent("OnValueChanged(int)", typeof(int))]
[TriggerEvent("OnMinimum"), TriggerEvent("OnMaximum")]
public sealed class TriggerCounter : Trigger
{
    public int Value, Minimum, Maximum = 10;

    public int GetValue() => Value;

    [Callable, TriggerFunction]
    public void Increment()
    {
        UpdateValue(Value + 1);
        TriggerLinksComponent.TriggerEvent("OnIncrement");
    }

    [Callable, TriggerFunction]
    public void Decrement()
    {
        UpdateValue(Value - 1);
        TriggerLinksComponent.TriggerEvent("OnDecrement");
    }

    /// <summary>Whoever hears of the change and asks still gets the old value.</summary>
    [Callable]
    public void UpdateValue(int newValue)
    {
        newValue = Maths.Clamp(newValue, Minimum, Maximum);
        // With a maximum of 10, a step up from 10 is clamped to 10 and ends here, but Increment
        // still raises OnIncrement.
        if (newValue == Value)
            return;

        // Both tests run, so equal bounds raise both events.
        if (newValue == Maximum)
            TriggerLinksComponent.TriggerEvent("OnMaximum");
        if (newValue == Minimum)
            TriggerLinksComponent.TriggerEvent("OnMinimum");
        TriggerLinksComponent.TriggerEvent("OnValueChanged(int)", newValue);
        Value = newValue;
    }
}
