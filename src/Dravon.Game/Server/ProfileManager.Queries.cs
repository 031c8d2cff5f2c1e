/*
 * Answers questions about the player's cards: by type, by id, by place on the grid, and about what
 * follows from them, such as builders, headquarters level or research. Nearly all of it forwards
 * to Rules, one object that is built from this manager on first use and then kept, so the answers
 * come from the same code that the conditions and commodity counts use. GetCards and
 * GetFriendlyCards instead scan the manager's own card list, and ResolveCompressedResources is
 * static and needs no player at all.
 */
namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// Being constants, these are copied into whatever is compiled against them, so a changed value
    /// reaches another assembly only when that is built again too.
    /// </summary>
    public const string BuildingCardType = CardTypes.Building;
    public const string CommodityCardType = CardTypes.Commodity;
    public const string HeroCardType = CardTypes.Hero;
    public const string HeroItemCardType = CardTypes.HeroItem;
    public const string AttributeCardType = CardTypes.Attribute;
    public const string BoosterCardType = CardTypes.Booster;
    public const string SquadCardType = CardTypes.Squad;
    public const string CollectionCardType = CardTypes.Collection;
    public const string PlacementCardType = CardTypes.Placement;
    public const string BarrackCardType = CardTypes.Barrack;
    public const string RBaseCardType = CardTypes.RBase;

    /// <summary>This player as the rules see them that client and server share.</summary>
    public RuleContext Rules => field ??= new ProfileRules(this);

    /// <summary>
    /// This and the similar getters after it ask Cards anew at each read. An array kept from an
    /// earlier read can be out of date once a card has changed, so read the property again after a
    /// reply.
    /// </summary>
    public MetaCard[] BuildingCards => Cards(BuildingCardType);

    public MetaCard[] PlacementCards => Cards(PlacementCardType);

    public MetaCard[] CommodityCards => Cards(CommodityCardType);

    public MetaCard[] HeroCardCards => Cards(HeroCardType);

    public MetaCard[] HeroItemCards => Cards(HeroItemCardType);

    public MetaCard[] AttributeCards => Cards(AttributeCardType);

    public MetaCard[] BoosterCards => Cards(BoosterCardType);

    public MetaCard[] SquadCards => Cards(SquadCardType);

    public MetaCard[] CollectionCards => Cards(CollectionCardType);

    public MetaCard[] BarrackCards => Cards(BarrackCardType);

    public MetaCard[] RBaseCards => Cards(RBaseCardType);

    /// <summary>Adds the amounts of a text like "G:100;O:20;E:5" to the three totals.</summary>
    public static void ResolveCompressedResources(string? combined, ref int elixir, ref int gold, ref int oil)
    {
        // The totals are added to, not reset, so the caller sets their starting values. From 0,
        // "G:100;O:20;E:5" leaves gold at 100, oil at 20 and elixir at 5. All three are ref int in
        // the order elixir, gold, oil, so swapped arguments would still compile.
        foreach (var (letter, amount) in Pairs.Numbers(combined?.Split(';')))
        {
            // A pair can match only one of the three tests and adds 0 to the other totals; one
            // with a different letter changes nothing.
            elixir += letter is "E" or "e" ? amount : 0;
            gold += letter is "G" or "g" ? amount : 0;
            oil += letter is "O" or "o" ? amount : 0;
        }
    }

    /// <summary>The captain wears no items.</summary>
    public static List<MetaCard> EquippedHeroItemCards(string itemType) => [];

    public MetaCard? FindCard(string friendlyID) => Rules.FindCard(friendlyID);

    public MetaCard? FindCard(MetaID? internalID) => Rules.FindCard(internalID);

    /// <summary>
    /// The same lookup as FindCard with a text; CachedCommodity takes the Value from its result and
    /// counts a missing card as 0.
    /// </summary>
    public MetaCard? CachedCard(string friendlyID) => Rules.FindCard(friendlyID);

    /// <summary>
    /// Asks only whether the card exists, not how much it holds: a commodity card with a Value of 0
    /// counts as well.
    /// </summary>
    public bool HasCard(string friendlyID) => FindCard(friendlyID) != null;

    /// <summary>The same array until a card changes. Callers must not change it.</summary>
    public MetaCard[] Cards(string type) => Rules.Cards(type);

    /// <summary>In the order of the ids; those that name no card are left out.</summary>
    public List<MetaCard> Cards(IEnumerable<MetaID?> internalIDs) => Rules.Cards(internalIDs);

    /// <summary>
    /// An id that belongs to a card of another type gives null, just as an unknown one does.
    /// </summary>
    public MetaCard? Card(string type, MetaID? internalID) =>
        FindCard(internalID) is { } card && card.Type == type ? card : null;

    public MetaCard? CardByFriendlyID(string type, string friendlyID) => Rules.CardByFriendlyID(type, friendlyID);

    /// <summary>A list that the caller may change.</summary>
    public List<MetaCard> GetCards(string type) => cards.FindAll(card => card.Type == type);

    /// <summary>
    /// The list is a new one at each call, and empty if nothing matches, but its cards are the
    /// manager's own objects: changing one changes the player's card.
    /// </summary>
    public List<MetaCard> GetFriendlyCards(string friendlyID) => cards.FindAll(card => card.FID == friendlyID);

    public MetaCard? GetUpgradeCard(string type) => Rules.GetUpgradeCard(type);

    public BuildingCardDefinition? GetHQ() => Rules.GetHQ();

    public int GetHQLevel() => Rules.GetHQLevel();

    public bool HasResourceOfRequiredLevel(string friendlyID) => Rules.HasResourceOfRequiredLevel(friendlyID);

    public int CountResources(string friendlyID, bool includeInProgress, bool includeBaseID) =>
        Rules.CountResources(friendlyID, includeInProgress, includeBaseID);

    public int NumBuilders() => Rules.NumBuilders();

    public int BuildersInUse() => Rules.BuildersInUse();

    public int BuildersAvailable() => Rules.BuildersAvailable();

    public MetaCard? GetPlacementAtLocation(GridLocation location) => Rules.GetPlacementAtLocation(location);

    public MetaCard? GetPlacementCardAtLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        Rules.GetPlacementCardAtLocation(location, ignoreCard);

    public MetaCard? GetBuildingCardAtLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        Rules.GetBuildingCardAtLocation(location, ignoreCard);

    public MetaCard? GetBuildingCardFromLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        Rules.GetBuildingCardFromLocation(location, ignoreCard);

    public List<MetaCard> GetAllBuildingCardsFromLocation(GridLocation location, MetaCard? ignoreCard = null) =>
        Rules.GetAllBuildingCardsFromLocation(location, ignoreCard);

    public int GetHeroXPLevel() => Rules.GetHeroXPLevel();

    public int VIP() => Rules.VIP();

    /// <summary>
    /// Troops is the record from the latest reply about troops. It is null before the first one and
    /// after ClearRecords, so the result is only as fresh as that reply.
    /// </summary>
    public bool GetHQTroopInfo(out int troopSlotsUsed, out int troopSlotsLimit) =>
        Rules.GetHQTroopInfo(Troops, out troopSlotsUsed, out troopSlotsLimit);

    public void GetResearchInfo(string[] cardFilter, out int numUnlocked, out int numLocked, out int numUpgrading) =>
        Rules.GetResearchInfo(cardFilter, out numUnlocked, out numLocked, out numUpgrading);

    /// <summary>
    /// Without a definition there is nothing unmet, so null yields false and a level of 0.
    /// </summary>
    public bool AttributeLockedByRequirement(AttributeCardDefinition? attribDef, out int isLockedByRequirementLevel)
    {
        var unmet = attribDef?.UnmetRequirement(Rules);
        // An unmet requirement of level 5 gives 5 and true. Decide by the returned value and use
        // the level only when that is true, as 0 is merely the filler for no unmet requirement.
        isLockedByRequirementLevel = unmet?.Level ?? 0;
        return unmet != null;
    }
}
