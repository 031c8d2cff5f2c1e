namespace Dravon;

public delegate void NamedVariableChangedNotification<in T>(string name, T newValue, T oldValue);

/// <summary>A value that any code can find by its name and its type.</summary>
public abstract class NamedVariableBase(string name, Type variableType)
{
    /// <summary>Empty for a variable that is not registered.</summary>
    public string Name => name;

    public Type VariableType => variableType;
}
