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

    public List<string> MetaTroopList() => [];
}
