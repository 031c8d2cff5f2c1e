namespace Dravon;

/// <summary>A piece of a wall that is shown only towards one neighbour.</summary>
public sealed class WallSectionMarker : Script
{
    /// <summary>The direction in the model's own frame; negative for a piece that is always shown.</summary>
    public int Neighbour = -1;
    public bool IsEndPillar;
}
