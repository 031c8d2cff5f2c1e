/*
 * Keeps the value in a field and announces a write only if it changes that value.
 */
namespace Dravon;

/// <summary>A named variable that holds its value itself.</summary>
public class NamedVariable<T>(string? name = null) : NamedVariableType<T>(name)
{
    T stored = default!;

    public override T Value
    {
        get => stored;
        set
        {
            if (Holds(value))
                return;

            // The new value must be stored before the call, because NotifyChanged reads it back
            // through Value.
            var oldValue = stored;
            stored = value;
            NotifyChanged(oldValue);
        }
    }

    public static implicit operator NamedVariable<T>?(string name) => (NamedVariable<T>?)Get(name);
}
