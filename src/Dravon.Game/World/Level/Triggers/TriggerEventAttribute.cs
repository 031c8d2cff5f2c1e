namespace Dravon;

/// <summary>Declares an event that the links on a component's object can answer.</summary>
[AttributeUsage(AttributeTargets.Class, AllowMultiple = true)]
public sealed class TriggerEventAttribute(string eventName, Type? parameterType = null) : Attribute
{
    public string EventName => eventName;

    public Type? ParameterType => parameterType;
}
