namespace Dravon.Cards;

/// <summary>Adds up lists of "commodity:amount" and finds what a player lacks of them. No buff applies here.</summary>
/// <remarks>Every map has its commodities in the order in which they first appear.</remarks>
public static class CommodityLists
{
    public static Dictionary<string, int> Merge(IEnumerable<string?>? costs) =>
        Merge(Pairs.Numbers(costs).Select(cost => new CommodityAmount(cost.Name, cost.Number)));

    public static Dictionary<string, int> Merge(IEnumerable<CommodityAmount>? costs)
    {
        Dictionary<string, int> totals = [];
        foreach (var (commodity, amount) in costs ?? [])
            totals[commodity] = totals.GetValueOrDefault(commodity) + amount;
        return totals;
    }

    public static Dictionary<string, int> Missing(IEnumerable<string?>? costs, RuleContext player) =>
        Merge(costs)
            .Where(cost => cost.Value > player.Commodity(cost.Key))
            .ToDictionary(cost => cost.Key, cost => cost.Value - player.Commodity(cost.Key));

    /// <summary>The gems for each commodity that is lacking; 0 for one that gems cannot buy.</summary>
    public static Dictionary<string, int> MissingInGems(IEnumerable<string?>? costs, RuleContext player) =>
        Missing(costs, player)
            .ToDictionary(lack => lack.Key, lack => GemPrices.OfCommodity(lack.Key, lack.Value, player.Tunables));

    public static List<string> ToTexts(Dictionary<string, int> amounts) =>
        [.. amounts.Select(amount => $"{amount.Key}:{amount.Value}")];
}
