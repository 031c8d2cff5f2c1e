namespace Dravon.Cards;

/// <summary>Something that is bought with the game's own currencies.</summary>
public sealed class PurchaseItem
{
    public string Id = "";

    /// <summary>Cards and "commodity:amount"; a card pack has one entry for each pull.</summary>
    public string[] Items = [];

    public CommodityAmount[] Costs = [];

    public string[] VisibilityCriteria = [];

    /// <summary>Where it is offered.</summary>
    public string Context = "";

    public bool DiscountWeapon;
    public string CardIcon = "";

    /// <summary>The price on its button.</summary>
    public CommodityAmount Price => Costs.FirstOrDefault(CommodityAmount.Free);
}
