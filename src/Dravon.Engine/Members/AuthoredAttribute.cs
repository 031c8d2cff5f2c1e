namespace Dravon.Engine;

/// <summary>A member that content sets and copies take over although it is not public.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AuthoredAttribute : Attribute;
