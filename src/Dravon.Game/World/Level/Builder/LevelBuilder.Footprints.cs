using System.Diagnostics.CodeAnalysis;

namespace Dravon;

// Where a building is, and what it touches.
public sealed partial class LevelBuilder
{
    /// <summary>A building at which the squad may have to stop.</summary>
    public sealed record AdjacentBuildingEntry(
        GridCell Cell, MetaCard Card, BuildingCardDefinition Definition, BuildingController Building, string? Category,
        Attackable Attackable)
    {
        /// <summary>The route has reached it: it is no second stop.</summary>
        public bool Encountered { get; set; }
    }

    static readonly GridLocation Nowhere = new(-1, -1);

    public static List<GridLocation>? GetBuildingLocations(MetaCard? card, BuildingCardDefinition? definition) =>
        card == null ? null : definition?.Footprint(card.Location, card.GridA);

    public static bool IsBuildingAtLocation(
        GridLocation location, MetaCard? card, BuildingCardDefinition? definition) =>
        card != null && definition?.Covers(card, location) == true;

    public static bool IsBuildingOnCellOrNext(
        GridCell cell, GridCell? nextCell, MetaCard? card, BuildingCardDefinition? definition,
        out GridLocation buildingLocation) =>
        FindInFootprint(card, definition, under => under == cell.Location || under == nextCell.Alive?.Location,
            out buildingLocation);

    /// <summary>The building's own cells count as adjacent too.</summary>
    public static bool IsBuildingAdjacentToCell(
        GridLocation location, MetaCard? card, BuildingCardDefinition? definition, out GridLocation buildingLocation) =>
        FindInFootprint(card, definition, under => under.DistanceTo(location) <= 1, out buildingLocation);

    /// <summary>From the headquarters' own ground none is fought: the raid ends there.</summary>
    public static bool IsGunFoughtFrom(
        GridCell cell, MetaCard? card, BuildingCardDefinition? definition, out GridLocation buildingLocation)
    {
        buildingLocation = Nowhere;
        return definition?.Attackable() == Attackable.RouteAndAdjacent && !cell.Has(GridCell.FlagsType.PathHQ)
            && IsBuildingAdjacentToCell(cell.Location, card, definition, out buildingLocation);
    }

    /// <summary>
    /// Finds the buildings that the route first reaches at this cell, and marks them. What stands on the cell comes first:
    /// the squad fights the others from there.
    /// </summary>
    /// <param name="buildingPlacementLocation">Comes back with their own cells.</param>
    /// <param name="buildingAdjacentLocation">Comes back with the cells by which they are reached.</param>
    public static bool IsActiveBuildingAdjacent(
        GridCell cell, List<AdjacentBuildingEntry> entries, List<GridLocation> buildingPlacementLocation,
        List<GridLocation> buildingAdjacentLocation)
    {
        buildingPlacementLocation.Clear();
        buildingAdjacentLocation.Clear();
        foreach (var entry in entries.Where(entry => !entry.Encountered)
            .OrderByDescending(entry => IsBuildingAtLocation(cell.Location, entry.Card, entry.Definition)))
        {
            var reached = Nowhere;
            entry.Encountered = entry.Attackable == Attackable.RouteAndAdjacent
                ? IsGunFoughtFrom(cell, entry.Card, entry.Definition, out reached)
                : entry.Building.OnRoute
                    && IsBuildingOnCellOrNext(cell, null, entry.Card, entry.Definition, out reached);
            if (!entry.Encountered)
                continue;

            buildingPlacementLocation.Add(entry.Cell.Location);
            buildingAdjacentLocation.Add(reached);
        }

        return buildingPlacementLocation.Count > 0;
    }

    /// <summary>The buildings that can be attacked; null without a grid.</summary>
    public List<AdjacentBuildingEntry>? GetAllValidBuildings(IslandCards islandCards)
    {
        if (grid == null)
            return null;

        List<AdjacentBuildingEntry> entries = [];
        foreach (var card in islandCards.Buildings)
        {
            if (BuildingCardDefinition.Definition(card) is { Layout: not null } definition && !card.GetRemoved()
                && definition.Attackable() is Attackable.RouteOnly or Attackable.RouteAndAdjacent
                && GetGridCell(card).Alive is { } cell && cell.BuildingController.Alive is { } building
                && building.IsBuildingAttackable())
                entries.Add(new(cell, card, definition, building, definition.BuildingSubType, definition.Attackable()));
        }

        return entries;
    }

    /// <summary>For walls: in which directions the same kind of building stands, and where on the same level.</summary>
    /// <returns>How many there are.</returns>
    public int CellSurroundedByStructure(
        GridCell? targetCell, string cat, IslandCards? islandCards, bool[] hasStructure, bool[] canJoin)
    {
        var count = 0;
        for (var n = 0; n < Hex.Directions && targetCell != null; n++)
        {
            if (GetGridCell(targetCell.Location.GetNeighbour(n)).Alive is not { } neighbour
                || neighbour.BuildingController.Alive?.BuildingSubType != cat)
                continue;

            (hasStructure[n], canJoin[n]) = (true, neighbour.GetGroundHeight() == targetCell.GetGroundHeight());
            count++;
        }

        return count;
    }

    /// <summary>For a lone wall: the two directions that lie most nearly across the way to a building.</summary>
    public bool GetNeighboursPerpendicularToBuilding(
        GridCell? cell, string cat, IslandCards? islandCards, bool[] hasStructure)
    {
        if (cell == null || !GetGridCellByBuildingCategory(cat, islandCards, out var building, out _))
            return false;

        if (CellsAt(Neighbours(cell.Location)).MinBy(other => MathF.Abs(Vector3.Dot(WayTo(other), WayTo(building))))
            .Alive is not { } across)
            return false;

        var n = cell.Location.GetIndexFromNeighbour(across.Location);
        hasStructure[n] = hasStructure[Opposite(n)] = true;
        return true;

        Vector3 WayTo(GridCell other) => (other.Transform.Position - cell.Transform.Position).Flat.Normalized;
    }

    public bool GetGridCellByBuildingCategory(
        string cat, IslandCards? islandCards, [NotNullWhen(true)] out GridCell? cell,
        out BuildingCardDefinition? definition)
    {
        var card = islandCards?.BuildingCards(cat).FirstOrDefault(card => GetGridCell(card) != null);
        (cell, definition) = (card == null ? null : GetGridCell(card), BuildingCardDefinition.Definition(card));
        return cell != null;
    }

    public GridCell? GetNearestBuildingCellToPosXZ(
        Vector3 position, MetaCard? card, BuildingCardDefinition? definition) =>
        NearestCell(position, GetBuildingLocations(card, definition));

    public GridCell? GetNearestNeighbourCellToPosXZ(Vector3 position, GridLocation location) =>
        NearestCell(position, WithNeighbours(location));

    static int Opposite(int neighbourIndex) => (neighbourIndex + 3) % Hex.Directions;

    static bool FindInFootprint(
        MetaCard? card, BuildingCardDefinition? definition, Predicate<GridLocation> test, out GridLocation found)
    {
        var footprint = GetBuildingLocations(card, definition) ?? [];
        var index = footprint.FindIndex(test);
        found = index < 0 ? Nowhere : footprint[index];
        return index >= 0;
    }

    IEnumerable<GridCell> CellsAt(IEnumerable<GridLocation>? locations) =>
        (locations ?? []).Select(GetGridCell).OfType<GridCell>();

    GridCell? NearestCell(Vector3 position, IEnumerable<GridLocation>? among) =>
        CellsAt(among).MinBy(cell => QOR.Math.SqrMagnitudeXZ(cell.Transform.Position - position));
}
