namespace Dravon;

/// <returns>The value as this modifier alone would have it.</returns>
public delegate T NamedVariableModifier<T>(string name, T value);

/// <summary>A variable with modifiers, whatever the type of its value.</summary>
public interface IProcessedNamedVariable
{
    /// <summary>A callback of another type removes nothing.</summary>
    void TryRemoveModifier(Delegate modifier);
}

/// <summary>A variable whose modifiers each see the raw value, so that their order does not count.</summary>
public interface IProcessedNamedVariable<T> : IProcessedNamedVariable
{
    void RegisterModifier(NamedVariableModifier<T> modifier);

    void RemoveModifier(NamedVariableModifier<T> modifier);

    T Add(T a, T b);

    T Subtract(T a, T b);

    /// <summary>The raw value plus the change that each modifier makes to it.</summary>
    internal T Process(NamedVariableType<T> variable, NamedVariableModifier<T>? modifiers)
    {
        var result = variable.Value;
        foreach (var modifier in Delegate.EnumerateInvocationList(modifiers))
            result = Add(result, Subtract(modifier(variable.Name, variable.Value), variable.Value));
        return result;
    }
}
