namespace Dravon.Engine;

/// <summary>
/// A public member that is state of the running game: content cannot set it and copies start without it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RuntimeAttribute : Attribute;
