namespace Dravon;

public sealed partial class LevelBuilder
{
    /// <summary>For the routes of even and of odd piers, so that neighbours can be told apart.</summary>
    public static readonly string[] RouteGroundCodes = ["P01", "P02"];

    const int FirstNewPathVersion = 2;

    /// <summary>It outlives the build: the route that the player chose in the front end is the mission's.</summary>
    public RouteGenerator? Route { get; private set; }

    public RouteGenerationSettings RouteSettings { get => field ??= new RouteGenerationSettings(); private set; }

    public GridLocation StartLocation => Route?.StartLocation ?? Nowhere;

    public GridLocation EndLocation => Route?.EndLocation ?? Nowhere;

    /// <summary>Whether routes are laid into the ground of the island on show.</summary>
    public bool ShowsRoutes => GetIslandType() != IslandType.PvE || RBaseManager.Instance.AtRBase;

    /// <summary>A pier's route needs no object of its own: the cells' markers and the paved ground show it.</summary>
    public void CreatePierRouteSatNavObject(int pierID) { }

    /// <inheritdoc cref="CreatePierRouteSatNavObject"/>
    public void ShowPierRouteSatNavObject(int pierID, bool visible) { }

    public void ClearRoute() => Route = null;

    /// <summary>Gives each pier its route, and chooses the pier nearest to the viewer.</summary>
    public void CreateDefaultRoute(IslandCards islandCards)
    {
        Route = new RouteGenerator();
        if (grid == null)
            return;

        grid.InitCellFlags(islandCards);
        grid.ClearPathCostExtra();
        Route.GeneratePierInfo(islandCards);
        Route.GeneratePierRoutes(islandCards);
        if (Route.PickFurthestPierInDirection(Vector3.Back) is >= 0 and var pierID)
            Route.SelectPierRoute(pierID, islandCards);
    }

    /// <summary>For a headquarters that has moved: the routes find their way to it, and the chosen pier stays chosen.</summary>
    public void RenewRoutes(IslandCards islandCards)
    {
        var chosen = Route?.CurrentRoute?.PierID;
        CreateDefaultRoute(islandCards);
        if (chosen is { } pierID)
            Route!.SelectPierRoute(pierID, islandCards);
        ShowRoutesByGroundOverride(islandCards);
    }

    /// <summary>Routes that were stored in an old form are shuffled anew.</summary>
    public void CheckForceRouteShuffle(IslandCards? islandCards)
    {
        if (!MetaConstsManager.MetaConsts.RouteDataNewFormat || Route == null || !editorLevel
            || islandCards?.GetPierPathCard() is not { } card || card.PathVersion() >= FirstNewPathVersion)
            return;

        IslandManager.SendForcePathShuffleAnalyticsEvent(IslandManager.ShuffledForNewFormat, card, false, -1);
        foreach (var segment in GetUnlockedSegments(islandCards))
            Route.ShufflePierRoute(segment, false, islandCards);
        ShowRoutesByGroundOverride(islandCards);
    }

    /// <summary>Lays paths along the routes of the open piers. Only cells that change get new ground.</summary>
    public void ShowRoutesByGroundOverride(IslandCards islandCards)
    {
        if (grid == null || Route?.Piers is not { } piers || !ShowsRoutes)
            return;

        Dictionary<GridLocation, string> routeCodes = new(64);
        var open = GetIslandType() == IslandType.PvE ? piers.Select(pier => pier.ID) : GetUnlockedSegments(islandCards);
        foreach (var pierID in open)
        {
            if (Route.GetPierInfoByID(pierID)?.Route is not { } route)
                return;

            foreach (var location in route)
                routeCodes[location] = RouteGroundCodes[pierID % RouteGroundCodes.Length];
        }

        foreach (var cell in AllCells())
        {
            var code = routeCodes.GetValueOrDefault(cell.Location);
            if (cell.GroundObj == null || code == cell.GetRouteGroundCode())
                continue;

            var building = BuildingCardDefinition.Definition(islandCards.GetBuildingCardFromLocation(cell.Location));
            cell.SetRouteGroundCode(code);
            CreateGround(cell, cell.GetGroundCode() + (building?.Level > 0 ? building.GroundCodeSuffix() : ""), false);
        }
    }

    /// <returns>The route that decides which buildings are left out, if any are.</returns>
    RouteGenerator? RestrictingRoute(bool isEditorLevel) => !isEditorLevel && UseRestrictedBuildingSet ? Route : null;

    /// <summary>
    /// Missions can follow each other without a front end between: then the route is another island's.
    /// </summary>
    bool RouteFits(IslandCards islandCards) =>
        Route?.CurrentRoute?.Route is [var first, ..] route
        && islandCards.IslandDefinition is { } island
        && route.TrueForAll(island.Heights.ContainsKey)
        && island.PierLocations().Contains(first)
        && BuildingCardDefinition.Definition(islandCards.GetBuildingCardFromLocation(route[^1]))?.BuildingSubType
            == BuildingCardDefinition.BuildingSubTypeHomeBase;
}
