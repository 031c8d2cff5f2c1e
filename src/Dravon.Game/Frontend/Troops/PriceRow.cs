namespace Dravon;

/// <summary>The prices on a button that decides, side by side.</summary>
public static class PriceRow
{
    /// <summary>
    /// Whether to sell a job at once too. A short one ends for nothing once it has begun, so two buttons of one price would
    /// only be a riddle.
    /// </summary>
    public static bool IsChoice(IEnumerable<CommodityAmount> atOnce, IEnumerable<CommodityAmount> onTimer) =>
        !atOnce.SequenceEqual(onTimer);

    /// <summary>
    /// Several amounts stand below each other, and smaller. Rewrites the lines that are there, unless their number has
    /// changed.
    /// </summary>
    public static void Show(UIStackPanel row, params IReadOnlyList<CommodityAmount> costs)
    {
        var lines = row.Host.AllBelow<UICommodityAmount>();
        if (lines.Length != costs.Count)
        {
            row.DestroyChildElements();
            var (orientation, template) = costs.Count > 1
                ? (UIStackPanel.OrientationType.Vertical, UIGame.Instance.TemplateCurrencyAmount!)
                : (UIStackPanel.OrientationType.Horizontal, UIGame.Instance.TemplateCurrencyAmountLarge!);
            row.Orientation = orientation;
            lines = [.. costs.Select(_ => template.Copy(row.Host).Get<UICommodityAmount>()!)];
        }

        for (var i = 0; i < lines.Length; i++)
            lines[i].Commodity = costs[i];
    }
}
