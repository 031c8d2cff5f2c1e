/*
 * Puts modifiers over a value that is reached through delegates. The modifiers never write to it;
 * they only shape ProcessedValue.
 */
namespace Dravon;

/// <summary>A named variable whose value lives elsewhere, with modifiers on top.</summary>
public abstract class ProcessedNamedVariableRef<T>(
    string? name = null, NamedVariableRefSet<T>? setFunction = null, NamedVariableRefGet<T>? getFunction = null)
    : NamedVariableRef<T>(name, setFunction, getFunction), IProcessedNamedVariable<T>
{
    public event NamedVariableModifier<T>? Modifiers;

    /// <summary>
    /// Process reads Value once, and twice more for each modifier, so two modifiers mean five calls
    /// of the getter. It should be cheap and give the same answer throughout.
    /// </summary>
    public T ProcessedValue => ((IProcessedNamedVariable<T>)this).Process(this, Modifiers);

    public static implicit operator ProcessedNamedVariableRef<T>?(string name) =>
        (ProcessedNamedVariableRef<T>?)Get(name);

    /// <summary>
    /// Removing first keeps a callback from counting twice, and moves it to the end.
    /// </summary>
    public virtual void RegisterModifier(NamedVariableModifier<T> modifier) =>
        Modifiers = Modifiers - modifier + modifier;

    public virtual void RemoveModifier(NamedVariableModifier<T> modifier) => Modifiers -= modifier;

    public virtual void TryRemoveModifier(Delegate modifier) =>
        Modifiers = (NamedVariableModifier<T>?)Delegate.RemoveAll(Modifiers, modifier as NamedVariableModifier<T>);

    public abstract T Add(T a, T b);

    public abstract T Subtract(T a, T b);
}
