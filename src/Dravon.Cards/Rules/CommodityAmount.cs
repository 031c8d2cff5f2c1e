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

    /// <summary>
    /// The price of having something at once: of its goods what the player holds, and last the gems for what is
    /// lacking and for the time. So it is never dearer than buying the goods and ending the wait.
    /// </summary>
    public static List<CommodityAmount> AtOnce(IEnumerable<CommodityAmount> costs, TimeSpan time, RuleContext player)
    {
        var (price, gems) = (new List<CommodityAmount>(), GemPrices.OfTime(time, player.Tunables));
        foreach (var cost in costs)
        {
            var held = GemPrices.CanBuy(cost.Commodity, player.Tunables)
                ? Math.Min(cost.Amount, player.Commodity(cost.Commodity))
                : cost.Amount;
            price.Add(cost with { Amount = held });
            gems += GemPrices.OfShortfall(cost.Commodity, cost.Amount - held, player.Tunables);
        }

        price.RemoveAll(part => part.Amount == 0);
        return gems > 0 || price.Count == 0 ? [.. price, Gems(gems)] : price;
    }

    public static CommodityAmount Gems(int amount) => new(Commodities.Gem, amount);

    public override string ToString() => $"{Commodity}:{Amount}";
}
