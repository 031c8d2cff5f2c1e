namespace Dravon;

/// <summary>A named number that holds its value, with modifiers on top.</summary>
public sealed class ProcessedNamedVariableFloat(string? name = null)
    : ProcessedNamedVariable<float>(name)
{
    public static implicit operator ProcessedNamedVariableFloat?(string name) =>
        (ProcessedNamedVariableFloat?)Get(name);

    public override float Add(float a, float b) => a + b;

    public override float Subtract(float a, float b) => a - b;
}
