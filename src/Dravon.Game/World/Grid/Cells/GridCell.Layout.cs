namespace Dravon;

public sealed partial class GridCell
{
    /// <summary>Halves go to the even level.</summary>
    public static int AverageGroundHeight(IReadOnlyList<GridCell>? layout) =>
        layout is { Count: > 0 } ? (int)MathF.Round((float)layout.Sum(cell => cell.height) / layout.Count) : 0;

    /// <summary>Whether the building on this cell may stay where it is.</summary>
    public bool IsLayoutValid() => IsLayoutValid(this, ActiveCards, null);

    /// <summary>Whether the building of the home cell may stand with its anchor on this one.</summary>
    /// <param name="layout">Receives the cells that it would cover, whatever the answer.</param>
    public bool IsLayoutValid(GridCell homeGridCell, IslandCards? islandCards, List<GridCell>? layout)
    {
        layout?.Clear();
        if (islandCards?.GetBuildingCardAtLocation(homeGridCell.Location) is not { } card
            || BuildingCardDefinition.Definition(card) is not { Layout: not null } definition)
            return true;

        var valid = true;
        foreach (var location in definition.Footprint(Location, card.GridA))
        {
            var cell = grid.Alive?.Cell(location);
            if (cell != null)
                layout?.Add(cell);

            valid = valid && cell != null && cell.IsFree(islandCards, card.IID);
        }

        return valid;
    }

    /// <param name="mover">A building that may be there, as it would go.</param>
    public bool IsFree(IslandCards? islandCards, MetaID? mover = null) =>
        Host.Active
        && height >= 0
        && PlacementObj == null
        && CanBuildOn()
        && islandCards?.GetBuildingCardAtLocation(Location, mover) == null;

    /// <summary>Turns the previewed height under the building into its real one.</summary>
    public void BakeGroundHeight() =>
        ChangeGroundHeightLayout(AverageGroundHeight(OwnFootprint(ActiveCards)), animate: false);

    public List<(GridCell Cell, int Height)> RecordGroundHeights() =>
        OwnFootprint(ActiveCards).ConvertAll(cell => (cell, cell.height));

    public void RestoreGroundHeights(List<(GridCell Cell, int Height)>? heights)
    {
        foreach (var (cell, level) in heights ?? [])
            cell.Alive?.ChangeGroundHeight(level, playSounds: false, animate: false);
    }

    /// <summary>Levels the ground while the island is built; the server does not hear of it.</summary>
    public void FlattenGroundUnderBuilding(IslandCards? islandCards)
    {
        var footprint = OwnFootprint(islandCards);
        var level = AverageGroundHeight(footprint);
        foreach (var cell in footprint)
        {
            if (cell.CanChangeHeight() && cell.height != level)
                cell.SetGroundHeightRaw(level, animate: false);
        }
    }

    /// <summary>The band that the building of the home cell attacks or boosts; both 0 if it has none.</summary>
    public void BuildingRange(GridCell homeGridCell, IslandCards? islandCards, out int innerRadius, out int outerRadius)
    {
        var definition =
            BuildingCardDefinition.Definition(islandCards?.GetBuildingCardAtLocation(homeGridCell.Location));
        (innerRadius, outerRadius) = definition is { Range: not 0 }
            ? (definition.InnerRange, definition.Range)
            : (0, 0);
    }

    List<GridCell> OwnFootprint(IslandCards? islandCards)
    {
        List<GridCell> footprint = [];
        IsLayoutValid(this, islandCards, footprint);
        return footprint;
    }
}
