namespace Dravon;

/// <summary>The prices on a button that decides, side by side.</summary>
public static class PriceRow
{
    /// <summary>Rewrites the lines that are there, unless their number has changed.</summary>
    public static void Show(UIStackPanel row, params IReadOnlyList<CommodityAmount> costs)
    {
        var lines = row.Host.AllBelow<UICommodityAmount>();
        if (lines.Length != costs.Count)
        {
            row.DestroyChildElements();
            var template = UIGame.Instance.TemplateCurrencyAmountLarge!;
            lines = [.. costs.Select(_ => template.Copy(row.Host).Get<UICommodityAmount>()!)];
        }

        for (var i = 0; i < lines.Length; i++)
            lines[i].Commodity = costs[i];
    }
}
