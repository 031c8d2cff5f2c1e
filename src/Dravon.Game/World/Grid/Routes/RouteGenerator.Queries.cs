using System.Diagnostics.CodeAnalysis;

namespace Dravon;

public sealed partial class RouteGenerator
{
    public bool IsLocationOnRoute(int row, int column) => IsLocationOnRoute(new GridLocation(row, column));

    public bool IsLocationOnRoute(GridLocation location) => CurrentRoute?.Route.Contains(location) == true;

    /// <summary>
    /// Whether the card's building still stands, and touches the route with its anchor at the location.
    /// </summary>
    public bool IsBuildingOnRoute(GridLocation location, MetaCard? card, BuildingCardDefinition? definition) =>
        card != null && BuildingAt(card.Location).Alive is { Destroyed: false }
            && TouchesRoute(location, card, definition);

    /// <summary>The same for a building that need not be there.</summary>
    public bool IsBuildingLocationOnRoute(GridLocation location, MetaCard? card, BuildingCardDefinition? definition) =>
        card != null && CellAt(location) != null && TouchesRoute(location, card, definition);

    /// <summary>The building that covers the cell at this place in the route.</summary>
    public bool GetBuildingAtRouteLocation(
        int routeIndex,
        IslandCards? islandCards,
        [NotNullWhen(true)] out BuildingController? building,
        [NotNullWhen(true)] out MetaCard? card,
        [NotNullWhen(true)] out BuildingCardDefinition? definition)
    {
        (building, card, definition) = (null, null, null);
        if (islandCards == null || CurrentRoute is not { } current || (uint)routeIndex >= current.Route.Count)
            return false;

        foreach (var anchor in current.BuildingsOnRoute)
        {
            building = BuildingAt(anchor);
            card = islandCards.Card(building.Alive?.BuildingCardMetaID);
            definition = building.Alive?.GetBuildingCardDefinition();
            if (building == null || card == null || definition == null)
                continue;

            if (card.A == null)
                Log.Error($"card.A == null : fid={card.FID},iid={card.IID},typ={card.Type}");
            if (definition.Footprint(anchor, card.GridA).Contains(current.Route[routeIndex]))
                return true;
        }

        return false;
    }

    public List<GridCell>? GetCells() => CurrentRoute == null ? null : Grid.Alive?.ExistingCells(CurrentRoute.Route);

    public List<GridLocation>? GetRouteLocationsUnique() => CurrentRoute?.BuildingsOnRoute.Distinct().ToList();

    public List<BuildingController>? GetBuildingsOnRoute() =>
        GetRouteLocationsUnique()?.Select(BuildingAt).OfType<BuildingController>().ToList();

    public List<BuildingController> GetAttackableBuildingsOnRoute() =>
        (GetBuildingsOnRoute() ?? []).FindAll(building =>
            building.GetBuildingCardDefinition()?.Attackable() is Attackable.RouteOnly or Attackable.RouteAndAdjacent);

    /// <summary>Where a raid stops: also at the guns beside its way.</summary>
    public List<BuildingController> GetBuildingsToFight() =>
        [.. GetAttackableBuildingsOnRoute().Union((Grid.Alive?.AllCells ?? [])
            .Select(cell => cell.BuildingController).OfType<BuildingController>().Where(IsGunToFight))];

    public List<BuildingController> GetAttackableBuildingsOnRouteExcludeEmptyVehicleBunkers(IslandCards? islandCards) =>
        GetAttackableBuildingsOnRoute().FindAll(building =>
            islandCards?.Card(building.BuildingCardMetaID)?.IsEmptyVehicleBunker() != true);

    public List<ResourceItem>? GetResourceItemsOnRoute() =>
        GetBuildingsOnRoute()?.Select(building => building.Get<ResourceItem>()).OfType<ResourceItem>().ToList();

    /// <returns>1 for a route on which nothing can be attacked.</returns>
    public float NormalisedRouteHealth() => MeanHealth(GetAttackableBuildingsOnRoute());

    public float NormalisedRouteHealthExcludeEmptyVehicleBunkers(IslandCards? islandCards) =>
        MeanHealth(GetAttackableBuildingsOnRouteExcludeEmptyVehicleBunkers(islandCards));

    static float MeanHealth(List<BuildingController> buildings) =>
        buildings.Count == 0 ? 1 : buildings.Average(building => building.GetNormalisedHealth());

    bool IsGunToFight(BuildingController building) =>
        !building.Destroyed && GetCells()?.Exists(cell => LevelBuilder.IsGunFoughtFrom(
            cell, building.ActiveCard, building.GetBuildingCardDefinition(), out _)) == true;

    bool TouchesRoute(GridLocation anchor, MetaCard card, BuildingCardDefinition? definition) =>
        CurrentRoute != null && definition != null
            && definition.Footprint(anchor, card.GridA).Exists(IsLocationOnRoute);
}
