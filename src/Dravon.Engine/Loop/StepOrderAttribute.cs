namespace Dravon.Engine;

/// <summary>Within a phase, classes with a lower number step first. Without the attribute it is 0.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class StepOrderAttribute(int order) : Attribute
{
    public int Order => order;
}
