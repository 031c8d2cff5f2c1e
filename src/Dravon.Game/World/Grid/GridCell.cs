namespace Dravon;

/// <summary>One hex of an island, and what stands on it.</summary>
public sealed partial class GridCell : Script
{
    public BuildingController? BuildingController { get; private set; }
}
