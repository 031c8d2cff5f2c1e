namespace Dravon.Cards;

/// <summary>What time and missing goods cost in gems, by the price tables of the tunables.</summary>
public static class GemPrices
{
    public static int OfTime(TimeSpan duration, MetaConsts tunables)
    {
        var seconds = WholeSeconds(duration);
        return seconds < tunables.FreeUpgradeTime ? 0 : Price(seconds, tunables.TimeToHard);
    }

    public static int OfCoolDown(TimeSpan duration, MetaConsts tunables) =>
        Price(WholeSeconds(duration), tunables.CoolTimeToHard);

    /// <returns>0 for what gems cannot buy.</returns>
    public static int OfCommodity(string? commodity, int amount, MetaConsts tunables) =>
        Price(amount, TableOf(commodity, tunables) ?? []);

    /// <summary>What it costs to make up for goods that are lacking. A lacking gem costs a gem.</summary>
    public static int OfShortfall(string commodity, int lacking, MetaConsts tunables) =>
        commodity == Commodities.Gem ? lacking : OfCommodity(commodity, lacking, tunables);

    /// <summary>What it costs to make up for goods over several payments in a row: more than for their sum at once.</summary>
    public static int MissingCommoditiesToHard(IEnumerable<CommodityAmount> payments, RuleContext player)
    {
        Dictionary<string, int> spent = [];
        var gems = 0;
        foreach (var (commodity, amount) in payments)
        {
            var left = Math.Max(player.Commodity(commodity) - spent.GetValueOrDefault(commodity), 0);
            spent[commodity] = spent.GetValueOrDefault(commodity) + amount;
            if (amount > left)
                gems += OfShortfall(commodity, amount - left, player.Tunables);
        }

        return gems;
    }

    public static bool CanBuy(string commodity, MetaConsts tunables) => TableOf(commodity, tunables) != null;

    /// <summary>A started gem is a whole gem.</summary>
    public static int Price(int amount, int[] table) => (int)MathF.Ceiling(PieceWiseLinear(amount, table));

    public static float PieceWiseLinear(int value, int[] ranges)
    {
        Span<float> points = stackalloc float[Math.Min(ranges.Length, 256)];
        for (var i = 0; i < points.Length; i++)
            points[i] = ranges[i];
        return PieceWiseLinear(value, points);
    }

    /// <summary>
    /// Reads pairs of threshold and result. Beyond either end the nearest line goes on, never below 0.
    /// </summary>
    public static float PieceWiseLinear(float value, ReadOnlySpan<float> ranges)
    {
        if (ranges.Length < 4)
            return ranges.Length < 2 ? 0 : MathF.Max(ranges[1], 0);

        var k = 2;
        while (ranges[k] <= value && k + 3 < ranges.Length)
            k += 2;

        var (x0, y0, x1, y1) = (ranges[k - 2], ranges[k - 1], ranges[k], ranges[k + 1]);

        // The order of the operations decides the last digit, and so now and then a gem.
        return MathF.Max(x0 == x1 ? y1 : y1 + (value - x1) * (y0 - y1) / (x0 - x1), 0);
    }

    static int WholeSeconds(TimeSpan duration) => (int)MathF.Ceiling((float)duration.TotalSeconds);

    static int[]? TableOf(string? commodity, MetaConsts tunables) => commodity switch
    {
        Commodities.Gold => tunables.GoldToHard,
        Commodities.Oil => tunables.OilToHard,
        Commodities.Elixir => tunables.ElixirToHard,
        _ when Commodities.Medals.Contains(commodity) => tunables.MedalToHard,
        _ => null,
    };
}
