namespace Dravon;

/// <summary>A cell's new height, waiting to be sent.</summary>
public sealed class LandscapingRequest
{
    public int Row, Column;
    public int NewHeight, OldHeight;

    /// <summary>The cell is one of the entered resource base, not of the home island.</summary>
    public bool EditRBase;

    public void GetChangeData(List<int> changes) => changes.AddRange([Column, Row, NewHeight]);
}
