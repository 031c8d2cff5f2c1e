namespace Dravon.Engine;

/// <summary>A further name under which content finds the member.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property, AllowMultiple = true)]
public sealed class AlsoNamedAttribute(string name) : Attribute
{
    public string Name => name;
}
