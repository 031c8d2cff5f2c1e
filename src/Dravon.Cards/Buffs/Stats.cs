namespace Dravon.Cards;

/// <summary>The hashes of the stats that prices, times, stores and defences pass through.</summary>
public static class Stats
{
    public static readonly int BuildCost = Hash("BuildCost");
    public static readonly int BuildTime = Hash("BuildTime");
    public static readonly int ResearchCost = Hash("ResearchCost");
    public static readonly int ResearchTime = Hash("ResearchTime");
    public static readonly int PromotionCost = Hash("PromotionCost");
    public static readonly int PromotionTime = Hash("PromotionTime");
    public static readonly int AmmoCost = Hash("AmmoCost");
    public static readonly int TroopDonateCost = Hash("TroopDonateCost");
    public static readonly int ScoutCost = Hash("ScoutCost");
    public static readonly int XPBoost = Hash("XPBoost");
    public static readonly int BuildingHealth = Hash("BuildingHP");
    public static readonly int BuildingAttack = Hash("BuildingATK");
    public static readonly int MoreGuards = Hash("BoostTroop");
    public static readonly int GuardInterval = Hash("BoostTroopRate");

    public static int Hash(string stat) => GlobalStringCache.GetHashCode(stat);

    public static int StorageOf(string commodity) =>
        Hash(commodity == Commodities.Elixir ? "PinkStorage" : $"{commodity.Replace(Commodities.Prefix, "")}Storage");
}
