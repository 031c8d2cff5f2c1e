using static Dravon.Cards.BuildingCardDefinition;

namespace Dravon;

public sealed partial class RouteGenerator
{
    public enum PathFindingType
    {
        GreedyTSP,
        GreedyTSPMultiGoal,
        ScoredTSP,
    }

    const int MostGreedyPasses = 101;
    const string NoRoutesFound = "GenerateRoute: no routes found!";

    List<List<Waypoint>>? buildingSets;

    /// <summary>The anchors of all buildings, row by row.</summary>
    public static List<GridLocation>? GetAllBuildingLocations() =>
        Grid.Alive?.AllCells.Where(cell => cell.BuildingController != null).Select(cell => cell.Location).ToList();

    public static List<GridLocation>? GetBuildingLocationsFromPierHexes(List<Hex>? hexes) => Grid == null
        ? null
        : hexes?.ConvertAll(hex => hex.ToGridLocation())
            .FindAll(location =>
                CellAt(location).Alive is { Host.ActiveInHierarchy: true } cell && cell.BuildingObj != null);

    /// <summary>The open land next to the hexes, each once.</summary>
    public static List<Hex> SwellHexes(Grid grid, List<Hex> hexes) =>
    [
        .. hexes
            .SelectMany(hex => Enumerable.Range(0, Hex.Directions).Select(direction => hex.Neighbour(direction)))
            .Where(hex => grid.Cell(hex.ToGridLocation()).Alive is { Host.Active: true } cell && cell.GroundObj != null)
            .Distinct(),
    ];

    public static void InvalidateDuplicates(List<Hex> testHexes, List<Hex> referenceHexes)
    {
        for (var i = 0; i < testHexes.Count; i++)
        {
            var hex = testHexes[i];
            if (referenceHexes.Contains(hex))
                hex.Invalidate();
            testHexes[i] = hex;
        }
    }

    public void ClearBuildingSets() => buildingSets = null;

    public bool IsBuildingSetUnique(List<Waypoint>? bsSource) =>
        bsSource != null && buildingSets != null && !buildingSets.Exists(set =>
            set.Count == bsSource.Count
                && bsSource.TrueForAll(own => set.Exists(other => other.Location == own.Location)));

    /// <summary>Makes a route through the newest set of buildings the current one.</summary>
    public bool GenerateNewRouteFromBuildingSet(int pierID, IslandCards? islandCards, PathFindingType pfType)
    {
        if (buildingSets is not [.., var set]
            || GenerateRouteFromWaypoints(pierID, set, islandCards, pfType) is not { } route)
            return false;

        StoreRoute(pierID, route, islandCards);
        return true;
    }

    public List<GridLocation>? GenerateRouteFromWaypoints(
        int pierID, List<Waypoint>? waypoints, IslandCards? islandCards, PathFindingType pfType) => pfType switch
        {
            PathFindingType.GreedyTSPMultiGoal => GenerateRouteGreedyTSPMultiGoal(pierID, waypoints, islandCards),
            PathFindingType.ScoredTSP => GenerateRouteScoredTSP(pierID, waypoints, islandCards),
            _ => GenerateRouteGreedyTSP(pierID, waypoints, islandCards),
        };

    /// <summary>Always goes on to the nearest building that is left, and to the headquarters last.</summary>
    public List<GridLocation>? GenerateRouteGreedyTSP(
        int pierID, List<Waypoint>? waypoints, IslandCards? islandCards) =>
        WalkGreedily(pierID, waypoints, islandCards, LegToNearest);

    /// <summary>The same with one search for each leg; buildings that are passed on the way count as visited.</summary>
    public List<GridLocation>? GenerateRouteGreedyTSPMultiGoal(
        int pierID, List<Waypoint>? waypoints, IslandCards? islandCards) =>
        WalkGreedily(pierID, waypoints, islandCards, (from, stops) => LegToAny(from, stops, islandCards));

    /// <summary>The buildings that are worth a detour, with the headquarters last.</summary>
    public List<Waypoint>? GenerateValidBuildingsFromPier(int pierID)
    {
        if (GetPierInfoByID(pierID) is not { } pier
            || (pier.ValidBuildingLocations ?? GetAllBuildingLocations()) is not { } anchors)
            return null;

        List<Waypoint> waypoints = [];
        foreach (var anchor in anchors)
        {
            if (BuildingAt(anchor).Alive is { } building && building.GetBuildingCardDefinition() is { } definition
                && IsWorthADetour(definition) && building.IsBuildingAttackable())
                waypoints.Add(new Waypoint(anchor, definition));
        }

        return [.. waypoints.OrderBy(waypoint => waypoint.IsHQ)];
    }

    /// <summary>Gives each pier the land of its segment.</summary>
    public void GeneratePierHexesPvP()
    {
        if (Grid == null)
            return;

        var land = Grid.AllCells.Where(cell => cell.GetGroundCode().Length > 0).Select(cell => cell.Location).ToList();
        foreach (var pier in pierInfo ?? [])
        {
            pier.Hexes = land
                .FindAll(location => Builder.GridCenter.IsLocationInSegment(location, pier.ID, SafeRadius))
                .ConvertAll(location => location.ToHex());
        }
    }

    static bool IsWorthADetour(BuildingCardDefinition definition) => definition.BuildingSubType
        is BuildingSubTypeHomeBase or BuildingSubTypeStorage or BuildingSubTypeProduction or BuildingSubTypeBunker
        or BuildingSubTypeBooster or BuildingSubTypeBootcamp or BuildingSubTypeWarfactory or BuildingSubTypeSearchplane
        or BuildingSubTypeTurret;

    /// <summary>Whether the building that stands on a waypoint covers a cell.</summary>
    static bool Covers(Waypoint waypoint, GridCell cell, IslandCards? islandCards) =>
        BuildingAt(waypoint.Location).Alive is { } building
        && LevelBuilder.IsBuildingAtLocation(
            cell.Location, islandCards?.Card(building.BuildingCardMetaID), building.GetBuildingCardDefinition());

    static List<GridCell>? LegToNearest(GridCell from, List<Waypoint> waypoints)
    {
        List<List<GridCell>> paths = [];
        foreach (var waypoint in waypoints)
        {
            waypoint.RouteIndex = -1;
            if (waypoint.Visited || CellAt(waypoint.Location).Alive is not { } cell
                || AvoidingHQ(!waypoint.IsHQ, () => PathFinding.Instance.CalculatePath(from, cell)) is not { } path)
                continue;

            waypoint.RouteIndex = paths.Count;
            paths.Add(path);
        }

        var nearest = waypoints
            .Where(waypoint => waypoint.RouteIndex >= 0 && !(waypoint.IsHQ && paths.Count > 1))
            .MinBy(waypoint => paths[waypoint.RouteIndex].Count);
        if (nearest == null)
        {
            Log.Warn(paths.Count == 0 ? NoRoutesFound : "GenerateRoute: could not find route to any building");
            return null;
        }

        nearest.Visited = true;
        return paths[nearest.RouteIndex];
    }

    static List<GridCell>? LegToAny(GridCell from, List<Waypoint> waypoints, IslandCards? islandCards)
    {
        var goals = CellsOf(waypoint => !waypoint.Visited && !waypoint.IsHQ);
        if (goals.Count == 0)
            goals = CellsOf(waypoint => waypoint.IsHQ);

        if (AvoidingHQ(true, () => PathFinding.Instance.CalculatePathMultipleGoals(from, goals)) is not { } path)
        {
            Log.Warn(NoRoutesFound);
            return null;
        }

        foreach (var waypoint in waypoints)
            waypoint.Visited |= path.Exists(cell =>
                cell.Location == waypoint.Location || Covers(waypoint, cell, islandCards));
        return path;

        List<GridCell> CellsOf(Func<Waypoint, bool> test) =>
            Grid.Alive?.ExistingCells(waypoints.Where(test).Select(waypoint => waypoint.Location)) ?? [];
    }

    /// <summary>Joins one leg to the next until one touches the building on the last waypoint.</summary>
    List<GridLocation>? WalkGreedily(
        int pierID, List<Waypoint>? waypoints, IslandCards? islandCards,
        Func<GridCell, List<Waypoint>, List<GridCell>?> nextLeg)
    {
        if (waypoints is not [.., var goal] || PierCell(pierID).Alive is not { } current
            || CellAt(goal.Location).Alive is not { } goalCell || !Covers(goal, goalCell, islandCards))
            return null;

        waypoints.ForEach(waypoint => waypoint.Visited = false);
        List<GridLocation> route = [current.Location];
        for (var pass = 0; pass < MostGreedyPasses; pass++)
        {
            if (current == goalCell)
                return route;
            if (nextLeg(current, waypoints) is not { } leg)
                return null;

            foreach (var cell in leg.Skip(1))
            {
                route.Add(cell.Location);
                if (Covers(goal, cell, islandCards))
                    return route;
            }

            current = leg[^1];
        }

        Log.Warn("GenerateRoute: stuck in a loop!");
        return null;
    }
}
