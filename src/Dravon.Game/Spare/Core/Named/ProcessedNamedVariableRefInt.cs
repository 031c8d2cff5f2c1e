namespace Dravon;

/// <summary>A named whole number whose value lives elsewhere, with modifiers on top.</summary>
public sealed class ProcessedNamedVariableRefInt(
    string? name = null, NamedVariableRefSet<int>? setFunction = null, NamedVariableRefGet<int>? getFunction = null)
    : ProcessedNamedVariableRef<int>(name, setFunction, getFunction)
{
    public static implicit operator ProcessedNamedVariableRefInt?(string name) =>
        (ProcessedNamedVariableRefInt?)Get(name);

    public override int Add(int a, int b) => a + b;

    public override int Subtract(int a, int b) => a - b;
}
