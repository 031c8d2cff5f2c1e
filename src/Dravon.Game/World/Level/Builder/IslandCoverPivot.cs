namespace Dravon;

/// <summary>Marks the point about which a segment's cover collapses.</summary>
public sealed class IslandCoverPivot : Component;
