namespace Dravon;

public sealed partial class IslandCards
{
    const string NotVIP = "FALSE";

    /// <summary>Everything that must be loaded before this island is built.</summary>
    /// <param name="routeGen">With a current route, only the buildings that matter on it.</param>
    public List<IslandAssetKey> GetIslandAssetKeys(RouteGenerator? routeGen)
    {
        var buildings = RouteAndInfluenceBuildings(routeGen);
        var suffixes =
            buildings.Select(card => Definition(card)?.GroundCodeSuffix() ?? "").Where(suffix => suffix != "");
        List<IslandAssetKey> keys = [.. KeysOf(buildings), .. GetIslandAssetKeysGround([.. suffixes.Distinct()])];

        var islandType = GetDecorationConditions(out var island, out var lighting, out var vip);
        Dictionary<string, bool> typesMet = [];
        keys.AddRange(GetIslandAssetKeysIslandDecorations(null, island, lighting, vip, typesMet));
        if (IsVIP && !typesMet.ContainsKey(IslandDecorationDef.Pier))
            keys.AddRange(
                GetIslandAssetKeysIslandDecorations(IslandDecorationDef.Pier, island, lighting, NotVIP, typesMet));

        keys.AddRange(DressingKeys(islandType));
        keys.AddRange(ObstacleKeys());
        if (assetLOD == 1)
            keys.Add(new IslandAssetKey(HUD_MissionComplete.Hud0AssetKey, HUD_MissionComplete.Hud0AssetValue));
        return [.. keys.Distinct(IslandAssetKeyComparer.Instance)];
    }

    public IEnumerable<IslandAssetKey> ObstacleKeys() => KeysOf(Placements);

    public List<IslandAssetKey> GetIslandAssetKeysGround(List<string> suffixes)
    {
        var codes = cardMap[CardTypes.Island].Cards
            .SelectMany(card => MapCell.AllOf(Catalog.CardDefinition<IslandCardDefinition>(card.FID)))
            .Select(cell => cell.GroundCode);
        if (LevelBuilder.Instance.ShowsRoutes)
            codes = codes.Concat(LevelBuilder.RouteGroundCodes);
        return [.. codes.Distinct().SelectMany(code => GetGroundAssetKeys(code, suffixes))];
    }

    public List<IslandAssetKey> GetGroundAssetKeys(string groundCode, List<string> suffixes) =>
        GroundKey(groundCode) is { } plain
            ? [plain, .. suffixes.Distinct().Select(suffix => GroundKey(groundCode + suffix)).OfType<IslandAssetKey>()]
            : [];

    public LevelBuilder.IslandType GetDecorationConditions(
        out string islandCondition, out string lightingCondition, out string vipCondition)
    {
        var islandType = LevelBuilder.Instance.GetIslandType();
        islandCondition = islandType == LevelBuilder.IslandType.PvE ? "PvE" : "PvP";
        lightingCondition = LevelBuilder.Instance.GetRequiredRenderSettingsMode().ToString();
        vipCondition = IsVIP ? "TRUE" : NotVIP;
        return islandType;
    }

    /// <param name="typesMet">Comes back with the types of the chosen decorations.</param>
    public List<IslandAssetKey> GetIslandAssetKeysIslandDecorations(
        string? typeFilter, string islandCondition, string lightingCondition, string vipCondition,
        Dictionary<string, bool> typesMet)
    {
        List<IslandAssetKey> keys = [];
        typesMet.Clear();
        foreach (var decoration in LevelBuilder.Instance.IslandDecorationDefs)
        {
            var wanted = Allows(typeFilter, decoration.TypeID)
                && Allows(decoration.IslandType, islandCondition)
                && Allows(decoration.LightingConditions, lightingCondition)
                && Allows(decoration.Vip, vipCondition)
                && !(decoration.TypeID == IslandDecorationDef.Cover && CountPiers() == PierCount);
            if (!wanted || decoration.AssetKey(assetLOD) is not { Length: > 0 } key)
                continue;

            if (!IsUsable(key))
            {
                Log.Error("Asset Doesn't Exist : " + key);
                continue;
            }

            keys.AddUnique(new IslandAssetKey(decoration.FriendlyID, key));
            typesMet[decoration.TypeID ?? ""] = true;
        }

        return keys;

        static bool Allows(string? condition, string? value) =>
            condition == null || condition.Equals(value, StringComparison.OrdinalIgnoreCase);
    }

    static bool IsUsable(string assetKey) => LevelBuilder.FactoryOf(assetKey)?.AssetExists() ?? true;

    string AssetKeyOf(MetaCard? card) =>
        Definition(card)?.AssetKey(assetLOD) ?? PlacementCardDefinition.Definition(card)?.AssetKey(assetLOD) ?? "";

    IEnumerable<IslandAssetKey> KeysOf(MetaCard[] cards) =>
        cards.Select(card => new IslandAssetKey(card.FID, AssetKeyOf(card))).Where(key => key.Value != "");

    IslandAssetKey? GroundKey(string code)
    {
        if (LevelBuilder.Instance.FindKitPieceGround(code) is not { } piece
            || piece.AssetKey(assetLOD) is not { Length: > 0 } key)
            return null;

        if (!IsUsable(key))
            key = piece.AssetKeyFallback(assetLOD);
        return key == "" ? null : new IslandAssetKey(piece.ShortID, key);
    }

    List<IslandAssetKey> DressingKeys(LevelBuilder.IslandType islandType)
    {
        if (Definition(HQCard()) is not { } hq)
            return [];

        // At home the headquarters may grow while the island is on show.
        var levels = assetLOD == 0 && islandType == LevelBuilder.IslandType.Local ? Catalog.Chain(hq) : [hq];
        return ThemeManager.Instance.DressingAssetKeys(
            assetLOD, [.. levels.Select(level => level.DressingFilter).OfType<string>()]);
    }
}
