namespace Dravon;

// What each pier offers. The more piers an island has, the smaller is the share of its first ones.
public sealed partial class IslandCards
{
    List<CommodityAmount>[] pathRewards = ForEachPier<List<CommodityAmount>>(_ => []);
    List<CommodityAmount>[] buildingPathRewards = ForEachPier<List<CommodityAmount>>(_ => []);
    List<CommodityAmount>[] hqPathRewards = ForEachPier<List<CommodityAmount>>(_ => []);
    readonly int[] pathTrophiesWin = ForEachPier(_ => -1), pathTrophiesLoss = ForEachPier(_ => -1);
    int[] pathStars = ForEachPier(_ => 1);
    List<CommodityAmount>? maxPathRewards;
    List<MetaID>[]? resolvedPathBuildings;

    /// <summary>The six reward lists of a text like "G:100;O:40;E:0;".</summary>
    public static List<CommodityAmount>[] ResolvePathRewards(
        string? compressed, int shunt, bool includeHQ, bool includeOther)
    {
        var (elixir, gold, oil) = (0, 0, 0);
        ProfileManager.ResolveCompressedResources(compressed, ref elixir, ref gold, ref oil);
        return ForEachPier<List<CommodityAmount>>(pier =>
            [Reward(Commodities.Gold, gold, pier), Reward(Commodities.Elixir, elixir, pier),
                Reward(Commodities.Oil, oil, pier)]);

        CommodityAmount Reward(string commodity, int total, int pier) => new(
            commodity,
            new PierShare(pier, shunt).Loot(total, includeHQ, includeOther, MetaConstsManager.MetaConsts));
    }

    /// <summary>Adds up the rewards of each id, and divides the sums.</summary>
    public static List<CommodityAmount> FinalizeRewards(IEnumerable<CommodityAmount>? rewards, int divisor) =>
    [
        .. CommodityLists.MergeCommoditiesMap(rewards)
            .Select(total => new CommodityAmount(total.Key, total.Value / divisor)),
    ];

    public List<CommodityAmount> PathRewards(int pierIndex) => pathRewards[pierIndex];

    public List<CommodityAmount> HQPathRewards(int pierIndex) => hqPathRewards[pierIndex];

    /// <summary>The share of a building. One beside the way has none, though it may fall too.</summary>
    public List<CommodityAmount> BuildingPathRewards(int pierIndex, MetaCard card) =>
        Definition(card)?.IsHeadquarters == true ? hqPathRewards[pierIndex]
        : PathBuildings(pierIndex).Contains(card.IID) ? buildingPathRewards[pierIndex]
        : [];

    public int PathTrophiesWin(int pierIndex) => pierIndex is >= 0 and < PierCount ? pathTrophiesWin[pierIndex] : -1;

    public int PathTrophiesLoss(int pierIndex) => pierIndex is >= 0 and < PierCount ? pathTrophiesLoss[pierIndex] : -1;

    public int PathStars(int pierIndex) => pathStars.ElementAtOrDefault(pierIndex);

    public List<CommodityAmount> MaxPathRewards() =>
        maxPathRewards ??= pathRewards.MaxBy(rewards => Math.Max(rewards.Sum(reward => (long)reward.Amount), 0))!;

    /// <summary>
    /// How many such medals the defenders can leave, beside those of the headquarters, which every island has. Only the
    /// first pier's way counts, which a raid takes unless the player chooses another.
    /// </summary>
    public int MostMedals(string medal)
    {
        var way = WayFrom(0);
        return (int)MetaConstsManager.MetaConsts.MostMedals(Buildings
            .Where(card => DefendersOf(card).Any(element => Commodities.Medal(element) == medal))
            .Where(card => Definition(card) is { IsHeadquarters: false } kind && kind.LiesAlong(way, card))
            .Sum(card => Definition(card)!.HitPoints));
    }

    /// <summary>What a raider could take from the player's own island.</summary>
    public string CompressedRewards()
    {
        if (Definition(HQCard()) is not { } hq)
            return "";

        return $"G:{Total(Commodities.Gold)};O:{Total(Commodities.Oil)};E:{Total(Commodities.Elixir)};";

        int Total(string commodity) => (int)((hq.StealableMult * ProfileManager.Instance.Commodity(commodity))
            + BuildingCards(BuildingCardDefinition.BuildingSubTypeProduction)
                .Where(card => Definition(card)!.GetProductionCommodity() == commodity)
                .Sum(card => card.ProductionValue() * MetaConstsManager.MetaConsts.PvpProduceMult));
    }

    public int PierRewardShunt() => PierShare.ShuntOf(CountPiers());

    public List<MetaID> PathBuildings(int pierIndex) =>
        (resolvedPathBuildings ??= ForEachPier(ResolvePathBuildings))[pierIndex];

    static T[] ForEachPier<T>(Func<int, T> value) => [.. Enumerable.Range(0, PierCount).Select(value)];

    MetaCard? HQCard() => CardsByPartialID(CardTypes.Building, BuildingCardDefinition.Headquarters).FirstOrDefault();

    void ResolveRewards(string? compressed)
    {
        var shunt = PierRewardShunt();
        pathRewards = ResolvePathRewards(compressed, shunt, includeHQ: true, includeOther: true);
        hqPathRewards = ResolvePathRewards(compressed, shunt, includeHQ: true, includeOther: false);
        buildingPathRewards = ResolvePathRewards(compressed, shunt, includeHQ: false, includeOther: true);
    }

    void SplitBuildingRewards() => buildingPathRewards =
        ForEachPier(pier => FinalizeRewards(buildingPathRewards[pier], Math.Max(PathBuildings(pier).Count, 1)));

    void ResolveRewards(MetaStageData stage)
    {
        pathRewards = ForEachPier(pier =>
            FinalizeRewards([.. stage.PathRewards(pier) ?? [], .. stage.HQRewards(pier) ?? []], 1));
        ResolvePathBuildingRewards(stage);
        ResolvePathHQRewards(stage);
    }

    void ResolvePathBuildingRewards(MetaStageData stage) => buildingPathRewards =
        ForEachPier(pier => FinalizeRewards(stage.PathRewards(pier), Math.Max(stage.NumPathBuildings(pier), 1)));

    void ResolvePathHQRewards(MetaStageData stage) =>
        hqPathRewards = ForEachPier(pier => FinalizeRewards(stage.HQRewards(pier), 1));

    void ResolvePathStars() => pathStars = ForEachPier(pier => new PierShare(pier, PierRewardShunt()).HalfStars);

    /// <summary>Empty where no pier is.</summary>
    List<GridLocation> WayFrom(int pierIndex) => GetPierPathCard()?.GetPierPath(
        IslandManager.GetPierPathLayout(this), LevelBuilder.Instance.PierIDFromIndex(pierIndex)) ?? [];

    List<MetaID> ResolvePathBuildings(int pierIndex)
    {
        var path = WayFrom(pierIndex);
        var crossed = Buildings.Where(
            card => path.Exists(cell => LevelBuilder.IsBuildingAtLocation(cell, card, Definition(card))));
        return [.. CardsAtLocations(path, CardTypes.Building).Union(crossed).Select(card => card.IID)];
    }
}
