namespace Dravon;

/// <summary>What hides one segment of land.</summary>
public sealed class IslandCoverSegment
{
    public SceneObject? Segment;

    /// <summary>The cells on its two borders, which open with either neighbour.</summary>
    public SceneObject?[] Filler = new SceneObject?[2];
}
