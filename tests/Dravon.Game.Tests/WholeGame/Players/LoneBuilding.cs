namespace Dravon.Game.Tests;

/// <summary>An island with one building before its headquarters, to see how that fights.</summary>
static class LoneBuilding
{
    public const string Isle = "isle01";

    /// <summary>Leaves the headquarters and one building before it, and puts the one that is meant in its place.</summary>
    /// <param name="equipment">What it is loaded with.</param>
    public static void Furnish(string building, string[] equipment)
    {
        var stage = MetaMissionsGlobalManager.Find(Isle)!.Stages[0];
        var places = stage.Placements.Where(place => place.CardFID.HasPrefix("building")).ToLookup(IsHeadquarters);
        var (last, before) = (places[true].First(), places[false].First());
        var place = building.HasPrefix(BuildingCardDefinition.Headquarters) ? last : before;
        place.CardFID = building;
        stage.Placements = [.. stage.Placements.Except(places[false]), .. place == last ? [] : new[] { before }];
        stage.Attributes =
            [.. equipment.Select((card, slot) => new MetaIslandPlacementData(card, place.Xya[0], place.Xya[1], slot))];
    }

    static bool IsHeadquarters(MetaIslandPlacementData place) => place.CardFID.HasPrefix(BuildingCardDefinition.Headquarters);
}
