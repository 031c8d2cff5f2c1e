namespace Dravon;

/// <summary>Declares that links may call a method. It must be callable by name, too.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class TriggerFunctionAttribute : Attribute;
