namespace Dravon.Cards;

/// <summary>Adds up lists of "commodity:amount" and finds what a player lacks of them. No buff applies here.</summary>
/// <remarks>Every map has its commodities in the order in which they first appear.</remarks>
public static class CommodityLists
{
    public static Dictionary<string, int> MergeCommoditiesMap(IEnumerable<string?>? costs) =>
        MergeCommoditiesMap(Pairs.Numbers(costs).Select(cost => new CommodityAmount(cost.Name, cost.Number)));

    public static Dictionary<string, int> MergeCommoditiesMap(IEnumerable<CommodityAmount>? costs)
    {
        Dictionary<string, int> totals = [];
        foreach (var (commodity, amount) in costs ?? [])
            totals[commodity] = totals.GetValueOrDefault(commodity) + amount;
        return totals;
    }

    public static List<CommodityAmount> MissingCommoditiesList(IEnumerable<CommodityAmount> costs, RuleContext player) =>
    [
        .. MergeCommoditiesMap(costs)
            .Select(cost => new CommodityAmount(cost.Key, cost.Value - player.Commodity(cost.Key)))
            .Where(lack => lack.Amount > 0),
    ];
}
