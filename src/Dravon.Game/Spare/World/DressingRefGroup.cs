namespace Dravon;

/// <summary>Marks an object whose children are dressings.</summary>
public sealed class DressingRefGroup : Component;
