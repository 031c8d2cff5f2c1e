/*
 * Reads and writes a value through two delegates. Only a write through Value is announced; a
 * change made directly where the value lives goes unnoticed.
 */
namespace Dravon;

public delegate void NamedVariableRefSet<in T>(T value);

public delegate T NamedVariableRefGet<out T>();

/// <summary>A named variable whose value lives elsewhere. Without a setter it cannot be written.</summary>
public class NamedVariableRef<T>(
    string? name = null, NamedVariableRefSet<T>? setFunction = null, NamedVariableRefGet<T>? getFunction = null)
    : NamedVariableType<T>(name)
{
    public override T Value
    {
        get => getFunction == null ? default! : getFunction();
        set
        {
            if (setFunction == null || Holds(value))
                return;

            // Must be read before the setter runs, since the getter would afterwards return the
            // new value.
            var oldValue = Value;
            setFunction(value);
            NotifyChanged(oldValue);
        }
    }

    public static implicit operator NamedVariableRef<T>?(string name) => (NamedVariableRef<T>?)Get(name);
}
