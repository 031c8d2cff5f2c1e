namespace Dravon;

public sealed partial class IslandCards
{
    /// <summary>Nobody knows how full a stranger's stores are.</summary>
    const float StrangersFill = 0.5f;

    static readonly string[] ResourceCommodities = [Commodities.Oil, Commodities.Gold, Commodities.Elixir];

    Dictionary<string, int> resourceCapacityMap = [];
    Dictionary<string, float> resourceNormalisedQuantityMap = [];

    /// <summary>How many stores there are of each resource.</summary>
    public Dictionary<string, int> ResourceCountMap { get; private set; } = [];

    public static Dictionary<string, float> CalculateNormalisedResourceQuantity(Dictionary<string, int> capacities) =>
        capacities.ToDictionary(
            store => store.Key, store =>
                store.Value < 1 ? 0 : (float)ProfileManager.Instance.Commodity(store.Key) / store.Value);

    public static Dictionary<string, float> SetDefaultNormalisedResourceQuantity(
        Dictionary<string, int> capacities, float defaultNormQuantity) =>
        capacities.ToDictionary(store => store.Key, _ => defaultNormQuantity);

    public void CalculateResourceQuantities(bool localBase)
    {
        ResourceCountMap = CountResourceStorage();
        resourceCapacityMap = CalculateResourceCapacity();
        resourceNormalisedQuantityMap = localBase
            ? CalculateNormalisedResourceQuantity(resourceCapacityMap)
            : SetDefaultNormalisedResourceQuantity(resourceCapacityMap, StrangersFill);
    }

    public Dictionary<string, int> CountResourceStorage() => SumStores(_ => 1);

    public Dictionary<string, int> CalculateResourceCapacity() => SumStores(capacity => capacity);

    public Dictionary<string, int> GetResourceCapacities() => resourceCapacityMap;

    /// <returns>Above 1 when the player holds more than fits.</returns>
    public float NormalisedCommodityResourceQuantity(string commodity) =>
        resourceNormalisedQuantityMap.GetValueOrDefault(commodity);

    public float NormalisedBuildingResourceQuantity(string buildingFID) =>
        Stores(buildingFID).Select(store => NormalisedCommodityResourceQuantity(store.Commodity)).FirstOrDefault();

    /// <summary>By commodity, per hour.</summary>
    public Dictionary<string, float> ProductionRates()
    {
        Dictionary<string, float> rates = [];
        foreach (var definition in BuildingCards(BuildingCardDefinition.BuildingSubTypeProduction).Select(Definition))
        {
            if (definition?.GetProductionCommodity() is { } commodity)
                rates[commodity] = rates.GetValueOrDefault(commodity) + definition.GetProductionRate();
        }

        return rates;
    }

    static IEnumerable<(string Commodity, int Capacity)> Stores(string buildingFID) =>
        from store in Catalog.CardDefinition<BuildingCardDefinition>(buildingFID)?.GetStorageCapacities() ?? []
        from commodity in ResourceCommodities
        where store.Key.Contains(commodity, StringComparison.Ordinal)
        select (commodity, store.Value);

    Dictionary<string, int> SumStores(Func<int, int> worth)
    {
        var sums = ResourceCommodities.ToDictionary(commodity => commodity, _ => 0);
        foreach (var (commodity, capacity) in Buildings.SelectMany(card => Stores(card.FID)))
            sums[commodity] += worth(capacity);
        return sums;
    }
}
