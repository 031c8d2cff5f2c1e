/*
 * Supplies the float arithmetic by which the base class turns each modifier's answer into a change
 * and sums the changes.
 */
namespace Dravon;

/// <summary>A named number whose value lives elsewhere, with modifiers on top.</summary>
public sealed class ProcessedNamedVariableRefFloat(
    string? name = null, NamedVariableRefSet<float>? setFunction = null, NamedVariableRefGet<float>? getFunction = null)
    : ProcessedNamedVariableRef<float>(name, setFunction, getFunction)
{
    /// <summary>
    /// An unknown name gives null; a variable of another class under that name makes the cast
    /// throw.
    /// </summary>
    public static implicit operator ProcessedNamedVariableRefFloat?(string name) =>
        (ProcessedNamedVariableRefFloat?)Get(name);

    public override float Add(float a, float b) => a + b;

    public override float Subtract(float a, float b) => a - b;
}
