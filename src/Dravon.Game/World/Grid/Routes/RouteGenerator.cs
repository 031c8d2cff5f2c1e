namespace Dravon;

/// <summary>
/// An island's piers, the way from each to the headquarters, and the one way that the squad will take.
/// </summary>
/// <remarks>Every build of a level makes its own.</remarks>
public sealed partial class RouteGenerator
{
    /// <summary>A pier and its route.</summary>
    public sealed class PierInfo(int id, GridLocation location, int neighbourIndex, int pierNumberUI)
        : IComparable<PierInfo>
    {
        /// <summary>Its place in the island definition's list.</summary>
        public readonly int ID = id;
        public readonly GridLocation Location = location;

        /// <summary>The direction that leads out to sea.</summary>
        public readonly int NeighbourIndex = neighbourIndex;
        public readonly int PierNumberUI = pierNumberUI;

        /// <summary>From the pier to the headquarters; never empty.</summary>
        public List<GridLocation>? Route;
        public float CellMarkerHighlightStepTime;
        public int CellMarkerHighlightStep;
        public bool WasShuffled;

        /// <summary>The land of its segment.</summary>
        public List<Hex>? Hexes;
        public List<Hex>? BaseRouteHexes;
        public int Shuffles, ShuffleSwells;
        public List<GridLocation>? ValidBuildingLocations;

        public int CompareTo(PierInfo? other) => other == null ? 1 : ID.CompareTo(other.ID);
    }

    /// <summary>The route that was chosen, with what stands on it.</summary>
    public sealed class RouteInfo
    {
        public int PierID = -1;
        public GridLocation StartLocation, EndLocation;

        /// <summary>The pier's own list, not a copy.</summary>
        public List<GridLocation> Route = [];

        /// <summary>The anchors of the buildings that touch the route.</summary>
        public List<GridLocation> BuildingsOnRoute = [];

        public int PierRawIndex => Builder.PierRawIndex(PierID, forceRemap: false);

        public void Clear()
        {
            (PierID, StartLocation, EndLocation) = (-1, NullLocation, NullLocation);
            Route.Clear();
            BuildingsOnRoute.Clear();
        }
    }

    public static readonly GridLocation NullLocation = new(-1, -1);

    const int LongestStoredRoute = 1000;

    /// <summary>The land around the headquarters that belongs to the player from the start.</summary>
    const int SafeRadius = 2;

    List<PierInfo>? pierInfo;

    public RouteInfo? CurrentRoute { get; private set; }

    public GridLocation StartLocation => CurrentRoute?.StartLocation ?? NullLocation;

    public GridLocation EndLocation => CurrentRoute?.EndLocation ?? NullLocation;

    public List<PierInfo>? Piers => pierInfo;

    static LevelBuilder Builder => LevelBuilder.Instance;

    static Grid? Grid => Builder.GetGrid.Alive;

    public static GridCell? FindHQGridCell(IslandCards? islandCards)
    {
        Builder.GetGridCellByBuildingCategory(
            BuildingCardDefinition.BuildingSubTypeHomeBase, islandCards, out var cell, out _);
        return cell;
    }

    public void Initialise() => (pierInfo, buildingSets, CurrentRoute) = (null, null, null);

    /// <summary>Finds the piers that are open. They have no routes yet.</summary>
    public bool GeneratePierInfo(IslandCards? islandCards)
    {
        pierInfo = null;
        var island = islandCards?.FirstCard(CardTypes.Island);
        if (Grid == null
            || CardDefinitionManager.Instance.CardDefinition<IslandCardDefinition>(island?.FID) is not { } definition)
            return false;

        var middle = FindHQGridCell(islandCards);
        if (middle == null)
        {
            Log.Warn("GeneratePierInfo: could not find HQ! Using MapCenter instead!");
            middle = CellAt(Grid.Info.MapCentre);
        }

        var inland = (middle.Alive?.Transform).Alive ?? Grid.Transform;
        var isPvE = Builder.GetIslandType() == LevelBuilder.IslandType.PvE;
        var allOpen = isPvE || MapEditorManager.Instance.MapEditorEnabled;
        var segments = Builder.GetUnlockedSegments(islandCards);
        pierInfo = [];
        foreach (var (id, text) in (definition.PierLocation ?? []).Index())
        {
            if (PierCell(text).Alive is not { } cell
                || !(allOpen || Builder.GridCenter.IsLocationInSegments(cell.Location, segments, SafeRadius)))
                continue;

            var seaward = SeawardDirection(inland.Position - cell.Transform.Position);
            pierInfo.Add(new PierInfo(id, cell.Location, seaward, isPvE ? id + 1 : NumberAtHome(id)));
        }

        return true;
    }

    /// <summary>Gives each pier its stored route, or the cheapest if the headquarters has moved away from that.</summary>
    public void GeneratePierRoutes(IslandCards? islandCards)
    {
        if (pierInfo == null || islandCards?.GetPierPathCard() is not { } pathCard
            || FindHQGridCell(islandCards).Alive is not { } headquarters)
            return;

        var layout = IslandManager.GetPierPathLayout(islandCards);
        foreach (var pier in pierInfo)
        {
            pier.WasShuffled = false;
            var known = QueuedRoute(pier.ID) ?? pathCard.GetPierPath(layout, pier.ID) ?? [];
            var stored = ValidatePierRoute(known) is [_, ..] route ? route : null;

            // While a pier's land is closed there is no way across it, and nobody needs one.
            pier.Route = stored != null && IsAt(headquarters, stored[^1])
                ? stored
                : GeneratePierRouteDefault(pier.Location, headquarters.Location) ?? stored;
        }
    }

    /// <returns>The locations that this island has; null for a list too long to be a route.</returns>
    public List<GridLocation>? ValidatePierRoute(List<GridLocation> locations) =>
        locations.Count > LongestStoredRoute ? null : Locations(Grid.Alive?.ExistingCells(locations));

    public List<GridLocation>? GeneratePierRouteDefault(GridLocation start, GridLocation end) =>
        CellAt(start).Alive is { } from && CellAt(end).Alive is { } to
            ? Locations(PathFinding.Instance.CalculatePath(from, to))
            : null;

    public void SelectPierRoute(int pierID, IslandCards? islandCards)
    {
        if (GetPierInfoByID(pierID) is not { Route: { } route } pier)
            return;

        StoreRoute(pier.ID, route, islandCards);
        (pier.CellMarkerHighlightStepTime, pier.CellMarkerHighlightStep) = (0, 0);
    }

    /// <summary>Makes a route the current one, and turns the buildings on it to face it.</summary>
    public void StoreRoute(int pierID, List<GridLocation> route, IslandCards? islandCards)
    {
        if (Builder.RouteSettings is not { } settings || Grid == null)
            return;

        CurrentRoute =
            new RouteInfo { PierID = pierID, StartLocation = route[0], EndLocation = route[^1], Route = route };
        Builder.RefreshBuildingsOnRouteChange(islandCards, CurrentRoute.BuildingsOnRoute);
        ScatterPathCosts(route, settings);
        (cellMarkerHighlightStepTime, cellMarkerHighlightStep) = (0, 0);
    }

    /// <returns>The pier's id; -1 without piers.</returns>
    public int PickFurthestPierInDirection(Vector3 direction)
    {
        var (furthest, reach) = (-1, float.NegativeInfinity);
        foreach (var pier in pierInfo ?? [])
        {
            if (CellAt(pier.Location).Alive is { } cell && Vector3.Dot(cell.Transform.Position, direction) is var along
                && along > reach)
                (furthest, reach) = (pier.ID, along);
        }

        return furthest;
    }

    public PierInfo? GetPierInfoByID(int id) => GetPierInfoByIndex(RemapPierIDToIndex(id));

    public PierInfo? GetPierInfoByIndex(int index) =>
        pierInfo != null && (uint)index < pierInfo.Count ? pierInfo[index] : null;

    public int RemapPierIDToIndex(int id)
    {
        for (var i = 0; i < pierInfo?.Count; i++)
        {
            if (pierInfo[i].ID == id)
                return i;
        }

        return -1;
    }

    public int RemapPierUINumberToIndex(int number) => pierInfo?.FindIndex(pier => pier.PierNumberUI == number) ?? -1;

    /// <summary>Only the islands that the player edits have any.</summary>
    static List<GridLocation>? QueuedRoute(int pierID) => MapEditorManager.Instance.MapEditorEnabled
        ? RouteCommitManager.Instance.QueuedRoute(pierID, RBaseManager.Instance.EnteredRBase)
        : null;

    static GridCell? CellAt(GridLocation location) => Grid.Alive?.Cell(location);

    static BuildingController? BuildingAt(GridLocation location) => CellAt(location).Alive?.BuildingController;

    static List<GridLocation>? Locations(List<GridCell>? cells) => cells?.ConvertAll(cell => cell.Location);

    static bool IsAt(GridCell headquarters, GridLocation location) =>
        location == headquarters.Location || CellAt(location).Alive?.Has(GridCell.FlagsType.PathHQ) == true;

    /// <param name="text">"column,row"</param>
    static GridCell? PierCell(string? text) =>
        text?.Split(',') is [var x, var y] && int.TryParse(x, out var column) && int.TryParse(y, out var row)
            ? CellAt(new GridLocation(row, column))
            : null;

    static int SeawardDirection(Vector3 toHeadquarters) =>
        ((int)(Maths.Repeat(toHeadquarters.Heading, 360) / 60 + 0.5f) + 3) % Hex.Directions;

    static int NumberAtHome(int id) => Builder.PierUnlockOrder().IndexOf(id) is >= 0 and var place ? place + 1 : id + 1;

    /// <summary>
    /// Makes each cell of a route dearer or cheaper by chance, so that the next search finds another.
    /// </summary>
    static void ScatterPathCosts(List<GridLocation>? route, RouteGenerationSettings settings)
    {
        Grid.Alive?.ClearPathCostExtra();
        foreach (var location in route ?? [])
            CellAt(location).Alive?.PathCostExtra =
                Rand.RandomFloat(settings.NextPathCostAdjustMin, settings.NextPathCostAdjustMax);
    }
}
