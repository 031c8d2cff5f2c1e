namespace Dravon;

public sealed partial class ProfileManager
{
    /// <summary>
    /// What was spent on this device and is not yet confirmed: one list for each purchase on its way.
    /// </summary>
    readonly List<IReadOnlyList<CommodityAmount>> laggedCommodities = [];

    /// <summary>Counters on the screen watch it beside the card version.</summary>
    public static int LaggedCommoditiesVersion => ValidInstance ? Instance.laggedCommodities.Count : 0;

    public int Gems => CachedCommodity(Commodities.Gem);

    public int HeroPoints => CachedCommodity(Commodities.Hero);

    public int Trophies => CachedCommodity(Commodities.Trophy);

    public int CachedXP => CachedCommodity(Commodities.XP);

    public int CachedGold => CachedCommodity(Commodities.Gold);

    public int Gold => Commodity(Commodities.Gold);

    public int XP => Commodity(Commodities.XP);

    /// <summary>Nothing is held in quantities but commodities, which <see cref="Commodity"/> counts.</summary>
    public static int GetQuantity(string friendlyID) => 0;

    public static int GetQuantityHeld(string friendlyID) => 0;

    public int Commodity(string friendlyID) => Rules.Commodity(friendlyID);

    public int CachedCommodity(string friendlyID) => CachedCard(friendlyID)?.Value ?? 0;

    public void PushLaggedCommodity(IReadOnlyList<CommodityAmount> spent) => laggedCommodities.Add(spent);

    /// <summary>Takes back the latest push, when the reply to a purchase has brought the real amounts.</summary>
    public void PopLaggedCommodity() => laggedCommodities.RemoveAt(laggedCommodities.Count - 1);

    /// <summary>Takes back that very push, for purchases of which several can be under way.</summary>
    public void PopLaggedCommodity(IReadOnlyList<CommodityAmount> spent) => laggedCommodities.Remove(spent);

    /// <summary>
    /// The amount as the player expects it: less what is on its way to the server. It may be negative.
    /// </summary>
    public int LaggedCommodity(string friendlyID)
    {
        var amount = CachedCommodity(friendlyID);
        foreach (var purchase in laggedCommodities)
        {
            for (var i = 0; i < purchase.Count; i++)
                amount -= purchase[i].Commodity == friendlyID ? purchase[i].Amount : 0;
        }

        return amount;
    }
}
