namespace Dravon;

/// <summary>
/// The numbers behind routes: built-in values, which the tunables may replace with texts "key:value".
/// </summary>
public sealed class RouteGenerationSettings
{
    public delegate void ShuffleParamDelegateFloat(int pierID, float value);

    public delegate void ShuffleParamDelegateInt(int pierID, int value);

    public int LEGACYminBuildings = 5;
    public int LEGACYmaxBuildings = 5;
    public int LEGACYbuildingSetGenerateAttempts = 10;
    public int LEGACYbuildingSetMaxEntries = 5;
    public int LEGACYinitialSwells = 2;
    public int LEGACYmaxShufflesPerSwell = 2;
    public int LEGACYmaxShuffleSwells = 5;

    public float PathCostGround = 1;
    public float PathCostWall = 5;
    public float PathCostBuilding = 1;

    /// <summary>The cells of a route get a random extra cost between these, so that the next route differs.</summary>
    public float NextPathCostAdjustMin = -2, NextPathCostAdjustMax = 2;

    public RouteGenerationSettings()
    {
        var tunables = MetaConstsManager.MetaConsts;
        var map = Pairs.ToMap(tunables.RouteGenerationSettings, ignoreRest: true);

        ReadCosts(map);
        if (tunables.RouteDataNewFormat)
            ReadShuffles(map);
    }

    /// <summary>By pier. The later a pier opens, the longer its route.</summary>
    public Dictionary<int, RouteShuffleParams> ShuffleParams { get; } = new()
    {
        [3] = new(0.1f, 0.9f, -2, 2, 30, 1, 2, 12, 2, 4),
        [4] = new(0.1f, 0.9f, -3.2f, 3.2f, 30, 1, 2, 15, 2, 4),
        [2] = new(0, 1, -4.4f, 4.4f, 30, 1, 3, 18, 2, 4),
        [5] = new(0, 1, -5.6f, 5.6f, 30, 1, 3, 21, 2, 4),
        [1] = new(0, 1.1f, -6.8f, 6.8f, 30, 2, 3, 24, 2, 4),
        [0] = new(0, 1.2f, -8, 8, 30, 2, 4, 27, 2, 4),
    };

    static void GetMappingInt(string key, ref int target, Dictionary<string, string> map)
    {
        if (int.TryParse(map.GetValueOrDefault(key), out var value))
            target = value;
    }

    static void GetMappingFloat(string key, ref float target, Dictionary<string, string> map)
    {
        if (float.TryParse(map.GetValueOrDefault(key), out var value))
            target = value;
    }

    static void GetShuffleParamsFloat(string key, Dictionary<string, string> map, ShuffleParamDelegateFloat set)
    {
        foreach (var (pier, item) in ItemsByPier(key, map))
        {
            if (float.TryParse(item, out var value))
                set(pier, value);
        }
    }

    static void GetShuffleParamsInt(string key, Dictionary<string, string> map, ShuffleParamDelegateInt set)
    {
        foreach (var (pier, item) in ItemsByPier(key, map))
        {
            if (int.TryParse(item, out var value))
                set(pier, value);
        }
    }

    /// <summary>A list has one item for each pier, in the order in which they open; any other is ignored.</summary>
    static IEnumerable<(int Pier, string Item)> ItemsByPier(string key, Dictionary<string, string> map)
    {
        var piers = LevelBuilder.Instance.PierUnlockOrder();
        var items = map.GetValueOrDefault(key, "").Split(',');
        return items.Length == piers.Count ? piers.Zip(items) : [];
    }

    void ReadCosts(Dictionary<string, string> map)
    {
        GetMappingInt("minBuildings", ref LEGACYminBuildings, map);
        GetMappingInt("maxBuildings", ref LEGACYmaxBuildings, map);
        GetMappingInt("buildingSetGenerateAttempts", ref LEGACYbuildingSetGenerateAttempts, map);
        GetMappingInt("buildingSetMaxEntries", ref LEGACYbuildingSetMaxEntries, map);
        GetMappingInt("initialSwells", ref LEGACYinitialSwells, map);
        GetMappingInt("maxShufflesPerSwell", ref LEGACYmaxShufflesPerSwell, map);
        GetMappingInt("maxShuffleSwells", ref LEGACYmaxShuffleSwells, map);
        GetMappingFloat("pathCostGround", ref PathCostGround, map);
        GetMappingFloat("pathCostWall", ref PathCostWall, map);
        GetMappingFloat("pathCostBuilding", ref PathCostBuilding, map);
        GetMappingFloat("nextPathCostAdjustMin", ref NextPathCostAdjustMin, map);
        GetMappingFloat("nextPathCostAdjustMax", ref NextPathCostAdjustMax, map);
    }

    void ReadShuffles(Dictionary<string, string> map)
    {
        GetShuffleParamsFloat("shuffleSpan", map, (pier, value) => ShuffleParams[pier].AngleSpanLimit = value);
        GetShuffleParamsFloat("shuffleExclusion", map, (pier, value) => ShuffleParams[pier].ExclusionHexRadius = value);
        GetShuffleParamsInt("shuffleWaypoints", map, (pier, value) => ShuffleParams[pier].NumWaypoints = value);
        GetShuffleParamsInt("shuffleLength", map, (pier, value) => ShuffleParams[pier].RouteLengthMax = value);
        GetShuffleParamsInt("shuffleTolerance", map, (pier, value) => ShuffleParams[pier].RouteLengthTolerance = value);
        GetShuffleParamsInt("shuffleAttempts", map, (pier, value) => ShuffleParams[pier].RouteLengthAttempts = value);
    }
}
