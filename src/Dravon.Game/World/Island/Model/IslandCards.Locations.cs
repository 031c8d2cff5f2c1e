namespace Dravon;

public sealed partial class IslandCards
{
    /// <summary>The card whose own cell this is: the other cells of a large building do not count.</summary>
    /// <param name="ignoreZeroLevel">Building sites are found either way.</param>
    public MetaCard? GetCardAtLocation(
        GridLocation location, string cardType, bool ignoreZeroLevel = false, MetaCard? ignoreCard = null)
    {
        foreach (var card in Cards(cardType) ?? [])
        {
            if (card.Location == location && !card.GetRemoved() && card.IID != ignoreCard?.IID)
                return card;
        }

        return null;
    }

    public MetaCard? GetCardAtLocation(
        int x, int y, string cardType, bool ignoreZeroLevel = false, MetaCard? ignoreCard = null) =>
        GetCardAtLocation(new GridLocation(y, x), cardType, ignoreZeroLevel, ignoreCard);

    /// <summary>The building that covers the cell with any part of its footprint.</summary>
    public MetaCard? GetBuildingCardFromLocation(GridLocation location, MetaID? ignoreCardID = null)
    {
        foreach (var card in Buildings)
        {
            if (card.IID != ignoreCardID && !card.GetRemoved() && Definition(card)?.Covers(card, location) == true)
                return card;
        }

        return null;
    }

    public MetaCard? GetBuildingCardAtLocation(GridLocation location, MetaID? ignoreCardID = null) =>
        GetBuildingCardFromLocation(location, ignoreCardID);

    public MetaCard? GetPlacementCardFromLocation(GridLocation location, MetaID? ignoreCardID = null)
    {
        foreach (var card in Placements)
        {
            if (card.Location == location && card.IID != ignoreCardID
                && PlacementCardDefinition.Definition(card) != null)
                return card;
        }

        return null;
    }

    public MetaCard? GetPlacementCardAtLocation(GridLocation location, MetaID? ignoreCardID = null) =>
        GetPlacementCardFromLocation(location, ignoreCardID);

    public string GetAssetKeyAtLocation(GridLocation location, string cardType) =>
        AssetKeyOf(GetCardAtLocation(location, cardType));

    public List<MetaCard> CardsAtLocations(IEnumerable<GridLocation> locations, string cardType) =>
        [.. locations.Select(location => GetCardAtLocation(location, cardType)).OfType<MetaCard>()];

    /// <summary>The cells in the sea on which the reward temple and the carrier stand.</summary>
    public List<GridLocation> ExtraGridLocations() => EditingLayout ? [] : [.. ExtraCells];

    /// <summary>What a raid along the current route meets or feels; every building if there is no route.</summary>
    public MetaCard[] RouteAndInfluenceBuildings(RouteGenerator? routeGen)
    {
        if (routeGen?.CurrentRoute?.Route is not { } route)
            return Buildings;

        List<MetaCard> met = [];
        foreach (var location in route)
        {
            if (GetBuildingCardFromLocation(location) is { } building)
                Meet(building);
        }

        // Guns beside the way count whether or not they reach another fight.
        foreach (var building in Buildings.Where(card => !card.GetRemoved()))
        {
            if (Definition(building)?.LiesAlong(route, building) == true)
                Meet(building);
        }

        return [.. met];

        void Meet(MetaCard building)
        {
            foreach (var cell in building.GetInfluenceCells(this))
            {
                if (GetBuildingCardFromLocation(cell) is { } influence)
                    met.AddUnique(influence);
            }

            met.AddUnique(building);
        }
    }

    /// <summary>Whether no obstacle stands under the building.</summary>
    public bool BuildingPositionValid(MetaCard card)
    {
        var footprint = card.GridLocations();
        return !Array.Exists(
            Placements, placement =>
                placement.FID != PlacementCardDefinition.Cleared && footprint.Contains(placement.Location));
    }
}
