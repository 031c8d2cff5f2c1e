namespace Dravon;

/// <summary>Remembers an object's clock, for a component that asks for it in every step.</summary>
public sealed class TimeModifierRef
{
    TimeModifier? cached;

    /// <summary>Brought up to date for this step.</summary>
    public ITimeModifier GetTimeModifier(SceneObject? go)
    {
        var clock = GetTimeModifierInterface(go);
        cached.Alive?.CalculateValues();
        return clock;
    }

    public ITimeModifier GetTimeModifier(Component component) => GetTimeModifier(component.Host);

    /// <summary>As it was last computed.</summary>
    public ITimeModifier GetTimeModifierInterface(SceneObject? go)
    {
        if (cached == null)
            cached = TimeModifier.Nearest(go);
        return cached != null ? cached : TimeModifierRoot.Shared;
    }

    public ITimeModifier GetTimeModifierInterface(Component component) => GetTimeModifierInterface(component.Host);

    public void Reset() => cached = null;
}
