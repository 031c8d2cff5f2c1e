namespace Dravon.Cards;

/// <summary>Something that is counted: goods, medals, points, and the server's counters.</summary>
public sealed class CommodityCardDefinition : CardDefinition
{
    public string? Type;
    public string? ProduceFID;

    /// <summary>Per day.</summary>
    public float ProduceRate;

    public int ProduceCap;
    public string[]? Costs;

    /// <summary>Red, green and blue, 0 to 255.</summary>
    public int[]? Colour;

    public string? CardIcon;
    public string? CardModel;
    public string? BuildingModel;

    public static MetaCard CardInstanceDelegate(CardDefinition definition, MetaCard card, string initialiser)
    {
        card.FID = Pairs.Name(initialiser);
        if (Pairs.TryParse(initialiser, out _, out var amount))
            card.Value = amount;
        return card;
    }

    public override void AfterRead()
    {
        PoolBaseStrings();
        Pool(ref Type);
        Pool(ref ProduceFID);
        Pool(ref CardIcon);
        Pool(ref CardModel);
        Pool(ref BuildingModel);
    }
}
