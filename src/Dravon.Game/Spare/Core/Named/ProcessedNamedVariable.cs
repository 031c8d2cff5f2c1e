/*
 * Adds modifiers to a stored value without altering it: Value stays raw, and ProcessedValue is
 * worked out anew at each read.
 */
namespace Dravon;

/// <summary>A named variable that holds its value, with modifiers on top.</summary>
public abstract class ProcessedNamedVariable<T>(string? name = null)
    : NamedVariable<T>(name), IProcessedNamedVariable<T>
{
    public event NamedVariableModifier<T>? Modifiers;

    /// <summary>
    /// With a raw value of 10, a modifier that doubles and one that adds 5 give 10 + 10 + 5 = 25.
    /// </summary>
    public T ProcessedValue => ((IProcessedNamedVariable<T>)this).Process(this, Modifiers);

    public static implicit operator ProcessedNamedVariable<T>?(string name) =>
        (ProcessedNamedVariable<T>?)Get(name);

    public virtual void RegisterModifier(NamedVariableModifier<T> modifier) =>
        Modifiers = Modifiers - modifier + modifier;

    public virtual void RemoveModifier(NamedVariableModifier<T> modifier) => Modifiers -= modifier;

    /// <summary>
    /// A delegate of another type becomes null in the cast, and removing null leaves the list as it
    /// was.
    /// </summary>
    public virtual void TryRemoveModifier(Delegate modifier) =>
        Modifiers = (NamedVariableModifier<T>?)Delegate.RemoveAll(Modifiers, modifier as NamedVariableModifier<T>);

    public abstract T Add(T a, T b);

    public abstract T Subtract(T a, T b);
}
