using System.Text.Json.Serialization;

namespace Dravon.Cards;

/// <summary>One level of one building; the base definition holds what its levels share, and need not repeat.</summary>
/// <remarks>Costs, times and requirements are those of leaving the level: on level 0, of the construction.</remarks>
public sealed partial class BuildingCardDefinition : CardDefinition
{
    public const string BuildingTypeDefence = "Defence";
    public const string BuildingTypeSupport = "Support";
    public const string BuildingTypeEconomy = "Economy";
    public const string BuildingTypeDecoration = "Decoration";

    public const string BuildingSubTypeHomeBase = "HomeBase";
    public const string BuildingSubTypeWall = "Wall";
    public const string BuildingSubTypeStorage = "Storage";
    public const string BuildingSubTypeProduction = "Production";
    public const string BuildingSubTypeBunker = "Bunker";
    public const string BuildingSubTypeBooster = "Booster";
    public const string BuildingSubTypeBootcamp = "Bootcamp";
    public const string BuildingSubTypeWarfactory = "Warfactory";
    public const string BuildingSubTypeSearchplane = "Searchplane";
    public const string BuildingSubTypeTurret = "Turret";
    public const string BuildingSubTypeRewardTemple = "RewardTemple";
    public const string BuildingSubTypePvPCarrier = "PvPCarrier";
    public const string BuildingSubTypeTroopBooster = "TroopBooster";

    public const string Headquarters = "buildingHQ";
    public const string FlakCannon = "buildingFlakCanon";
    public const string Minefield = "buildingMinefield";
    public const string Blocker = "buildingBlocker";

    const string ModelKey = "PF:";
    const int InitialSortKey = -12345;

    public int Level;
    public string? BaseID;
    public int LevelUpTime;
    public string[]? Requirements;
    public string? BuildingType;
    public string? BuildingSubType;

    /// <summary>Text keys.</summary>
    public string? Name, SubName, Description;

    [RefersTo(NameKind.Sprite)]
    public string? Icon;

    public int HitPoints;
    public int AttackPoints;

    /// <summary>The band of hex distances in which it attacks or boosts; none if the range is 0.</summary>
    public int InnerRange, Range;

    public int InBuiltDefenceTroops;
    public int AssignableEliteTroops;
    public bool Repositionable;

    /// <summary>The footprint as a walk from the anchor: each entry a direction, -1 for staying.</summary>
    public int[]? Layout;

    public int[]? RotationRules;
    public string? ProduceFID;

    /// <summary>Per day.</summary>
    public float ProduceRate;

    public int ProduceCap;
    public string? AssetPath;

    /// <summary>On the base "token:value" pairs, on a level the paths that use them: low detail, then high.</summary>
    public string[]? TokenizedAssetPath;

    public string? DressingFilter;
    public string? IconAssetPath;
    public CommodityAmount[] Storage = [];
    public bool Reloadable;
    public bool Consumable;
    public int ModelSize;
    public string? AttackableType;
    public string? Element;
    public int TroopSlots;

    /// <summary><see cref="Boosts"/> as the file has them.</summary>
    public string[]? AvailableBoosts;

    public CommodityAmount[] BoostShuffleCost = [];
    public CommodityAmount[] OverloadCost = [];

    /// <summary>True unless they say "false"; a level that says nothing does as its base does.</summary>
    public string? DisplayBuildingStats, DisplayInBuildPanel, DisplayInBattleMode;

    public float StealableMult;

    [JsonInclude] readonly bool canFaceRoute = false;
    [JsonInclude] readonly bool canCollapse = false;
    [JsonInclude] readonly string? groundCodeSuffix = null;

    BuildingCardDefinition? baseDefinition;
    string[]? resolvedAssetPath;
    string[]? vfxHitKeys;
    int levelUpCostSortKey = InitialSortKey;
    string? genericSortKey;

    public bool IsHeadquarters => BuildingSubType == BuildingSubTypeHomeBase;

    public bool IsBooster => BuildingSubType is BuildingSubTypeBooster or BuildingSubTypeTroopBooster;

    public static IEnumerable<BuildingCardDefinition> DefinitionsByBuildingType(string type, CardCatalog catalog) =>
        catalog.CardDefinitions<BuildingCardDefinition>().Where(definition => definition.BuildingType == type);

    /// <summary>The model keys of every building that can stand on an island, in low and in high detail.</summary>
    public static (List<string> Low, List<string> High) AllAssets(CardCatalog catalog)
    {
        var built = catalog.CardDefinitions<BuildingCardDefinition>().Where(level => level.Level != 0).ToList();
        return (built.ConvertAll(level => level.AssetKey(0)), built.ConvertAll(level => level.AssetKey(1)));
    }

    public BuildingCardDefinition? NextLevelDefinition() => Find(LevelUpID);

    public BuildingCardDefinition? PrevLevelDefinition() =>
        Catalog.CardDefinitions<BuildingCardDefinition>().FirstOrDefault(level => level.LevelUpID == FriendlyID);

    /// <summary>This definition itself if it names no base, or one that does not exist.</summary>
    public BuildingCardDefinition BaseDefinition() => baseDefinition ??= Find(BaseID) ?? this;

    public BuildingCardDefinition? LevelZeroDefinition() => Find(FriendlyIDs.LevelZero(FriendlyID));

    public BuildingCardDefinition? GetDefinitionForLevel(int level) =>
        Levels().FirstOrDefault(definition => definition.Level == level);

    public bool CanFaceRoute() => BaseDefinition().canFaceRoute;

    public bool CanCollapse() => BaseDefinition().canCollapse;

    public string GroundCodeSuffix() => BaseDefinition().groundCodeSuffix ?? "";

    public Attackable Attackable() => (AttackableType ?? BaseDefinition().AttackableType) switch
    {
        null or "RouteOnly" => Cards.Attackable.RouteOnly,
        "RouteAndAdjacent" => Cards.Attackable.RouteAndAdjacent,
        "Undefined" => Cards.Attackable.Undefined,
        _ => Cards.Attackable.None,
    };

    /// <summary>How many cells beside their route raiders still stop at it.</summary>
    public int FurthestFromRoute() => Attackable() == Cards.Attackable.RouteAndAdjacent ? 1 : 0;

    public bool CanDisplayBuildingStats() => IsOn(DisplayBuildingStats ?? BaseDefinition().DisplayBuildingStats);

    public bool CanDisplayInBuildPanel() => IsOn(DisplayInBuildPanel ?? BaseDefinition().DisplayInBuildPanel);

    public bool CanDisplayInBattleMode() => IsOn(DisplayInBattleMode ?? BaseDefinition().DisplayInBattleMode);

    public bool IsResourceBuilding() => BuildingSubType is BuildingSubTypeProduction or BuildingSubTypeStorage;

    /// <summary>What a producer makes or a store holds; empty for other buildings.</summary>
    public string ResourceCommodity() => BuildingSubType switch
    {
        BuildingSubTypeProduction => ProduceFID ?? "",
        BuildingSubTypeStorage when Storage is [var first, ..] => first.Commodity,
        _ => "",
    };

    public bool IsVehicleBunker() => BuildingSubType == BuildingSubTypeBunker && GroundCodeSuffix() == "V";

    /// <summary>Whether guards come out of it until it falls, so that a boost can send more.</summary>
    public bool CanGetMoreGuards() =>
        BuildingSubType is not (BuildingSubTypeHomeBase or BuildingSubTypeTurret or BuildingSubTypeWall)
        && !IsVehicleBunker();

    public int NumTiles() => Layout?.Length switch
    {
        null or 1 => 1,
        7 => 7,
        _ => 3,
    };

    public string? BuildingColour() => FriendlyIDs.Or(Element, BaseDefinition().Element);

    /// <param name="loHi">0 for the model in low detail, 1 for high.</param>
    public string AssetKey(int loHi)
    {
        resolvedAssetPath ??= ResolveAssetPaths();
        return resolvedAssetPath[Math.Clamp(loHi, 0, resolvedAssetPath.Length - 1)];
    }

    public string LegacyAssetKey() => ModelKey + FriendlyIDs.Or(AssetPath, BaseDefinition().AssetPath);

    public string IconAssetKey() => IconAssetPath is { Length: > 0 } own ? ModelKey + own : AssetKey(0);

    public string UpgradeVFXResourceKey() => $"BuildingUpgrade{NumTiles()}";

    /// <param name="level">0 a small hit, 1 a large one, 2 the explosion.</param>
    public string ResolveHitFXKey(int level)
    {
        vfxHitKeys ??= [$"{ResourceCommodity()}Small", $"{ResourceCommodity()}Large", $"{ResourceCommodity()}Explode"];
        return vfxHitKeys[(uint)level < vfxHitKeys.Length ? level : 0];
    }

    public int LevelUpCostSortKey()
    {
        if (levelUpCostSortKey == InitialSortKey)
            levelUpCostSortKey = LevelUpCost.Sum(cost => cost.Amount);
        return levelUpCostSortKey;
    }

    public string GenericSortKey() => genericSortKey ??= $"{BuildingSubType}_{Name}_{Level:D2}";

    public override void AfterRead()
    {
        TakeFrom(BaseDefinition());
        PoolBaseStrings();
        Pool(ref BuildingType);
        Pool(ref BuildingSubType);
        Pool(ref IconAssetPath);
        Pool(ref BaseID);
        Pool(ref Name);
        Pool(ref SubName);
        Pool(TokenizedAssetPath);
    }

    void TakeFrom(BuildingCardDefinition shared)
    {
        BuildingType ??= shared.BuildingType;
        BuildingSubType ??= shared.BuildingSubType;
        Name ??= shared.Name;
        SubName ??= shared.SubName;
        Description ??= shared.Description;
        Icon ??= shared.Icon;
        Layout ??= shared.Layout;
        Repositionable |= shared.Repositionable;
        if (ModelSize == 0)
            ModelSize = shared.ModelSize;
        if (Range == 0)
            (InnerRange, Range) = (shared.InnerRange, shared.Range);
    }

    static bool IsOn(string? flag) => !bool.TryParse(flag, out var on) || on;

    BuildingCardDefinition? Find(string? friendlyID) => Catalog.CardDefinition<BuildingCardDefinition>(friendlyID);

    IEnumerable<BuildingCardDefinition> Levels() => Catalog.Chain(LevelZeroDefinition());

    string[] ResolveAssetPaths()
    {
        if (TokenizedAssetPath is not { Length: > 0 })
            return [LegacyAssetKey()];

        Dictionary<string, string> tokens = [];
        foreach (var (token, value) in Pairs.Texts(BaseDefinition().TokenizedAssetPath, ignoreRest: true))
            tokens[$"<{token}>"] = value;

        return Array.ConvertAll(
            TokenizedAssetPath,
            template => ModelKey + tokens.Aggregate(template, (path, token) => path.Replace(token.Key, token.Value)));
    }
}
