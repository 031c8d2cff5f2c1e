namespace Dravon.Cards;

/// <summary>Something that is bought with the game's own currencies.</summary>
public sealed class PurchaseItem
{
    /// <summary>The cost in a currency that does not buy the item.</summary>
    public const int GoldCostNotFound = 99_999_999, CashCostNotFound = 99_999_999, TokenCostNotFound = 99_999_999;

    public string Id = "";

    /// <summary>Cards and "commodity:amount"; a card pack has one entry for each pull.</summary>
    public string[] Items = [];

    public CommodityAmount[] Costs = [];

    public string[] VisibilityCriteria = [];

    /// <summary>Where it is offered.</summary>
    public string Context = "";

    public bool DiscountWeapon;
    public string CardIcon = "";

    public int GoldCost => CommodityCost(Commodities.Gold, GoldCostNotFound);

    public int CashCost => CommodityCost("commodityCash", CashCostNotFound);

    public int TokenCost => CommodityCost("commodityToken", TokenCostNotFound);

    public bool CanBuyWithGold => GoldCost != GoldCostNotFound;

    public bool CanBuyWithCash => CashCost != CashCostNotFound;

    public bool CanBuyWithTokens => TokenCost != TokenCostNotFound;

    /// <summary>The price on its button; empty for an item that costs nothing.</summary>
    public string Commodity() => Costs is [var price, ..] ? $"{price}" : "";

    public bool ExtractCommodityTypeAndValue(out string commodity, out int value) =>
        Pairs.TryParse(Commodity(), out commodity, out value);

    /// <summary>The amount of the first cost that contains the commodity's id.</summary>
    public int CommodityCost(string commodity, int notFound) =>
        Array.Find(Costs, cost => cost.Commodity.Contains(commodity)) is (not null, var amount) ? amount : notFound;
}
