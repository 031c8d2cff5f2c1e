namespace Dravon;

/// <summary>The named variables, by the type of their value and their name. It owns none of them.</summary>
public sealed class NamedVariableManager : MonoSingletonAuto<NamedVariableManager>
{
    readonly Dictionary<(Type Type, string Name), NamedVariableBase> variables = [];

    /// <summary>The first variable of a name keeps it.</summary>
    public void Register<T>(NamedVariableType<T> variable) => variables.TryAdd((typeof(T), variable.Name), variable);

    /// <summary>Leaves another variable of the same name alone.</summary>
    public void DeRegister<T>(NamedVariableType<T> variable)
    {
        if (Get<T>(variable.Name) == variable)
            variables.Remove((typeof(T), variable.Name));
    }

    public NamedVariableType<T>? Get<T>(string name) =>
        (NamedVariableType<T>?)variables.GetValueOrDefault((typeof(T), name));

    /// <summary>Withdraws a modifier from all variables at once.</summary>
    public void RemoveModifier(Delegate target)
    {
        foreach (var variable in variables.Values.OfType<IProcessedNamedVariable>())
            variable.TryRemoveModifier(target);
    }
}
