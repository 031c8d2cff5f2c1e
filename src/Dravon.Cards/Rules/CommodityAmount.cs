namespace Dravon.Cards;

/// <summary>So many units of one commodity.</summary>
public readonly record struct CommodityAmount(string Commodity, int Amount)
{
    /// <summary>The price of what costs nothing.</summary>
    public static CommodityAmount Free => new(Commodities.Gold, 0);

    /// <param name="entry">
    /// "commodity:amount". What is no such pair, as the id of a card, stays whole and has the amount 0.
    /// </param>
    public static CommodityAmount Parse(string entry) =>
        Pairs.TryParse(entry, out var commodity, out var amount)
            ? new(GlobalStringCache.String(commodity), amount)
            : new(entry, 0);

    /// <summary>The amounts of a cost list after the player's buffs on a stat; order and repeats stay.</summary>
    public static List<CommodityAmount> CostStringToCommodityList(
        CommodityAmount[] costs, int stat, RuleContext player) =>
        [.. costs.Select(cost => cost with { Amount = player.ModifyAmount(cost.Amount, stat) })];

    /// <summary>The entries of a list that name a commodity and a whole number.</summary>
    public static List<CommodityAmount> Parse(IEnumerable<string>? costs) =>
    [
        .. Pairs.Numbers(costs)
            .Where(cost => Commodities.IsCommodity(cost.Name))
            .Select(cost => new CommodityAmount(cost.Name, cost.Number)),
    ];

    /// <summary>The gems for the whole time and the whole cost, whatever the player holds.</summary>
    public static CommodityAmount GetImmediateLevelUpCost(
        CommodityAmount[] costs, int stat, TimeSpan time, RuleContext player) =>
        InGems(CostStringToCommodityList(costs, stat, player), time, player.Tunables);

    public static CommodityAmount InGems(IEnumerable<CommodityAmount> costs, TimeSpan time, MetaConsts tunables) =>
        Gems(GemPrices.OfTime(time, tunables)
            + costs.Sum(cost => GemPrices.OfCommodity(cost.Commodity, cost.Amount, tunables)));

    public static CommodityAmount Gems(int amount) => new(Commodities.Gem, amount);

    public override string ToString() => $"{Commodity}:{Amount}";
}
