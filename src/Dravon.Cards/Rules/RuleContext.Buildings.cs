namespace Dravon.Cards;

public abstract partial class RuleContext
{
    public BuildingCardDefinition? Building(MetaCard? card) => Definition<BuildingCardDefinition>(card);

    public BuildingCardDefinition? GetHQ()
    {
        foreach (var card in Cards(CardTypes.Building))
        {
            if (Building(card) is { IsHeadquarters: true } headquarters)
                return headquarters;
        }

        return null;
    }

    public int GetHQLevel() => GetHQ()?.Level ?? 0;

    /// <returns>The highest level among the player's buildings of a kind; -1 without one.</returns>
    public int LevelOf(string? baseID)
    {
        var highest = -1;
        foreach (var card in Cards(CardTypes.Building))
        {
            if (Building(card) is { } building && building.BaseID == baseID)
                highest = Math.Max(highest, building.Level);
        }

        return highest;
    }

    /// <summary>Whether the player has this building at this level or a higher one.</summary>
    public bool HasResourceOfRequiredLevel(string friendlyID) =>
        Definitions.CardDefinition<BuildingCardDefinition>(friendlyID) is { BaseID: not null } wanted
        && LevelOf(wanted.BaseID) >= wanted.Level;

    /// <param name="includeInProgress">Also count those whose level-up is running.</param>
    /// <param name="includeBaseID">Count every level, not only this one and the higher ones.</param>
    public int CountResources(string friendlyID, bool includeInProgress, bool includeBaseID)
    {
        if (Definitions.CardDefinition<BuildingCardDefinition>(friendlyID) is not { } wanted)
            return 0;

        var count = 0;
        foreach (var card in Cards(CardTypes.Building))
        {
            if (card.IsFakeCard() || Building(card) is not { } building)
                continue;

            var sameKind = building.BaseID == wanted.BaseID;
            var matches = includeBaseID
                ? sameKind || building.BaseID == friendlyID
                : sameKind && building.Level >= wanted.Level;
            if (matches && (includeInProgress || !card.UnderConstruction(this)))
                count++;
        }

        return count;
    }

    /// <summary>How much of a commodity the player's buildings can hold; null if none of them stores it.</summary>
    public int? StorageCapacity(string commodity)
    {
        int? total = null;
        foreach (var card in Cards(CardTypes.Building))
        {
            if (Building(card) is { Storage.Length: > 0 } building
                && building.GetStorageCapacities(this).TryGetValue(commodity, out var capacity))
                total = (total ?? 0) + capacity;
        }

        return total;
    }

    /// <summary>Whether the player's buildings can hold so much more. What none of them stores has room without end.</summary>
    public bool HasRoomFor(string commodity, int amount) =>
        !(Commodity(commodity) + amount > StorageCapacity(commodity));

    public int NumBuilders() =>
        (int)MathF.Round(AttributeCardDefinition.GetModValue(AttributeCardDefinition.Builders, this));

    public int BuildersInUse() =>
        CountUnderConstruction(CardTypes.Building) + CountUnderConstruction(CardTypes.Placement);

    public int BuildersAvailable() => NumBuilders() - BuildersInUse();

    /// <summary>The obstacle on a cell; one that has been cleared is none.</summary>
    public MetaCard? GetPlacementAtLocation(GridLocation location) =>
        Array.Find(
            Cards(CardTypes.Placement),
            card => card.Location == location && card.FID != PlacementCardDefinition.Cleared);

    public MetaCard? GetPlacementCardAtLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        AnchoredAt(CardTypes.Placement, location, ignoreCard);

    /// <summary>The building whose anchor is the cell.</summary>
    public MetaCard? GetBuildingCardAtLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        AnchoredAt(CardTypes.Building, location, ignoreCard);

    /// <summary>The building that covers the cell with any part.</summary>
    public MetaCard? GetBuildingCardFromLocation(GridLocation location, MetaCard? ignoreCard = null)
    {
        foreach (var card in Cards(CardTypes.Building))
        {
            if (Covers(card, location, ignoreCard))
                return card;
        }

        return null;
    }

    public List<MetaCard> GetAllBuildingCardsFromLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        [.. Cards(CardTypes.Building).Where(card => Covers(card, location, ignoreCard))];

    /// <returns>False until the player has a cartel, a headquarters and a finished boot camp.</returns>
    public bool GetHQTroopInfo(MetaTroops? troops, out int troopSlotsUsed, out int troopSlotsLimit)
    {
        (troopSlotsUsed, troopSlotsLimit) = (0, 0);
        var campCard = CardWithPrefix(CardTypes.Building, MetaCard.BootCampPrefix);
        if (!InCartel || Building(CardWithPrefix(CardTypes.Building, "buildingHQ_")) is not { } headquarters
            || Building(campCard) is not { } camp || (camp.Level == 0 && campCard!.UnderConstruction(this)))
            return false;

        foreach (var (id, count) in (troops?.Troops ?? []).Zip(troops?.TroopCount ?? []))
            troopSlotsUsed += Math.Max(count, 0) * (
                Definitions.CardDefinition<AttributeCardDefinition>(id)?.TroopSlots ?? 0);

        troopSlotsLimit = headquarters.TroopSlots;
        return true;
    }

    /// <summary>Counts the listed research by its state; what has reached its last level counts nowhere.</summary>
    public void GetResearchInfo(string[] cardFilter, out int numUnlocked, out int numLocked, out int numUpgrading)
    {
        (numUnlocked, numLocked, numUpgrading) = (0, 0, 0);
        foreach (var id in cardFilter)
        {
            if (Definitions.CardDefinition<AttributeCardDefinition>(id) == null)
                continue;

            var card = CardWithPrefix(CardTypes.Attribute, FriendlyIDs.Base(id));
            var attribute = Definition<AttributeCardDefinition>(card);
            if (card?.UnderConstruction(this) == true)
                numUpgrading++;
            else if (card == null || attribute?.UnmetRequirement(this) != null)
                numLocked++;
            else if (attribute?.LevelUpCost.Length > 0)
                numUnlocked++;
        }
    }

    bool Covers(MetaCard card, GridLocation location, MetaCard? ignoreCard) =>
        card.IID != ignoreCard?.IID && Building(card)?.Covers(card, location) == true;

    MetaCard? AnchoredAt(string type, GridLocation location, MetaCard? ignoreCard)
    {
        foreach (var card in Cards(type))
        {
            if (card.IID != ignoreCard?.IID && card.Location == location)
                return card;
        }

        return null;
    }

    int CountUnderConstruction(string type)
    {
        var count = 0;
        foreach (var card in Cards(type))
            count += card.UnderConstruction(this) ? 1 : 0;
        return count;
    }
}
