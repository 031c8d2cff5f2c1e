namespace Dravon;

/// <summary>Marks the object at which the island is built.</summary>
public sealed class GridAlignment : Script;
