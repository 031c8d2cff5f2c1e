/*
 * Answers questions about one island by filtering the captured sequence of cards. No index is
 * kept, so a query runs through the sequence anew and also sees what InsertCard has added. Lookups
 * of one card give the first match or null; those of several give a new array, empty when nothing
 * matches.
 */
namespace Dravon;

/// <summary>The cards that make up one island.</summary>
public sealed partial class IslandCards(IEnumerable<MetaCard> cards)
{
    public MetaCard[] Cards(string type) => [.. cards.Where(card => card.Type == type)];

    public MetaCard? Card(MetaID? internalID) => cards.FirstOrDefault(card => card.IID == internalID);

    public MetaCard[] CardsByPartialID(string type, string partialID) =>
        Array.FindAll(Cards(type), card => card.FID.Contains(partialID));

    public MetaCard[] BuildingCardsByCommonBase(MetaCard card) =>
        Array.FindAll(Cards(CardTypes.Building), other => other.StrippedFID() == card.StrippedFID());

    public List<string> MetaTroopList => [];

    public string CreateContext => "";

    public int GetAssetLOD() => 1;

    public MetaCard? FirstCard(string type) => Cards(type).FirstOrDefault();

    public MetaCard? GetPierPathCard() => cards.FirstOrDefault(card => card.FID == PierPaths.CardID);

    public MetaCard? GetCardAtLocation(GridLocation location, string cardType, bool ignoreZeroLevel, MetaCard? ignoreCard) =>
        Array.Find(Cards(cardType), card => card.Location == location);

    /// <summary>
    /// Tests all the cells from GridLocations, where GetCardAtLocation compares only the card's own
    /// Location. The card named by ignoreCardID is passed over.
    /// </summary>
    public MetaCard? GetBuildingCardAtLocation(GridLocation location, MetaID? ignoreCardID = null) =>
        Array.Find(Cards(CardTypes.Building), card => card.IID != ignoreCardID && card.GridLocations().Contains(location));

    public string GetAssetKeyAtLocation(GridLocation location, string cardType) => "";

    public List<IslandAssetKey> GetIslandAssetKeysGround(List<string> suffixes) => [];

    public int[,]? GetShuffleZones() => null;

    public float NormalisedBuildingResourceQuantity(string buildingFID) => 0;

    public float NormalisedCommodityResourceQuantity(string commodity) => 0;

    public List<EquippedBuff> BuildingBuffs(MetaID buildingID) => [];

    /// <summary>
    /// Wraps the sequence, so the collection given to the constructor stays as it was. The new card
    /// comes last: an earlier match still wins in FirstCard.
    /// </summary>
    public void InsertCard(MetaCard card) => cards = cards.Append(card);
}
