namespace Dravon;

/// <summary>The texts of commodity cards that are shown as items.</summary>
public sealed class ItemManager : MonoSingletonAuto<ItemManager>
{
    public List<GachaCardDefinition> GachaCardDefs { get; } = [];

    public List<CommodityCardDefinition> CommodityCardDefs { get; } = [];

    public List<PropertyCardDefinition> PropertyCardDefs { get; } = [];

    public List<AccessCardDefinition> AccessCardDefs { get; } = [];

    public static string GetCommodityCardBodyText(MetaCard? card) =>
        card == null
            ? ""
            : CardDefinitionManager.GenericCardBodyText(card).Replace("<VALUE>", card.CommodityCardAmount().ToString());

    /// <param name="initialiser">"commodity:amount"</param>
    public static MetaCard OnCommodityCardInstanced(CardDefinition definition, MetaCard card, string? initialiser)
    {
        if (initialiser != null)
            card.SetCommodityCardAmount(Pairs.TryParse(initialiser, out _, out var amount) ? amount : 0);
        return card;
    }
}
