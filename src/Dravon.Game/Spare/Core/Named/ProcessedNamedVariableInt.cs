namespace Dravon;

/// <summary>A named whole number that holds its value, with modifiers on top.</summary>
public sealed class ProcessedNamedVariableInt(string? name = null)
    : ProcessedNamedVariable<int>(name)
{
    public static implicit operator ProcessedNamedVariableInt?(string name) =>
        (ProcessedNamedVariableInt?)Get(name);

    public override int Add(int a, int b) => a + b;

    public override int Subtract(int a, int b) => a - b;
}
