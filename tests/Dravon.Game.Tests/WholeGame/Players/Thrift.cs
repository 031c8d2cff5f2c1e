namespace Dravon.Game.Tests;

/// <summary>
/// What the campaign's player spends her goods on. She builds whatever is new, raises what a quest asks for, saves for the
/// Town Hut, and spends what is of no use for that. While the hut is being raised, nothing is saved.
/// </summary>
/// <param name="player">As the game or as the server knows her.</param>
sealed class Thrift(RuleContext player)
{
    /// <summary>Up to this share of the Town Hut's next price is small change, if it is not a lot of money.</summary>
    const float SmallChange = 0.08f, LotOfMoney = 100_000;

    static readonly string[] Tabs =
    [
        BuildingCardDefinition.BuildingTypeEconomy, BuildingCardDefinition.BuildingTypeSupport,
        BuildingCardDefinition.BuildingTypeDefence,
    ];

    public MetaCard[] Buildings => [.. player.Cards(CardTypes.Building).Where(card => !card.IsFakeCard())];

    public MetaCard TownHut => Array.Find(Buildings, card => player.Building(card)!.IsHeadquarters)!;

    List<CommodityAmount> TownHutPrice => player.GetHQ() is { LevelUpID: not null } hut ? hut.GetBuildCost(player) : [];

    /// <summary>Whoever hires another builder, if she can pay them.</summary>
    public MetaCard? Hire() =>
        AttributeCardDefinition.GetCard(AttributeCardDefinition.Builders, player) is { } crew
        && player.Definition<AttributeCardDefinition>(crew) is { LevelUpID: not null } now && player.CanAfford(now.LevelUpCost)
            ? crew
            : null;

    public List<BuildingCardDefinition> ToBuild() =>
    [
        .. Tabs.SelectMany(tab => BuildingCardDefinition.DefinitionsByBuildingType(tab, player.Definitions))
            .Where(level => level.CanDisplayInBuildPanel())
            .Select(level => level.LevelZeroDefinition())
            .OfType<BuildingCardDefinition>()
            .Distinct()
            .Where(kind => kind.CanBuild(player) == ResourceErrorType.None),
    ];

    /// <summary>The most urgent first.</summary>
    /// <param name="leaving">No builder need be kept free for the Town Hut.</param>
    /// <param name="planeIsTooWeak">There is an island to be won that the Search Plane does not reach.</param>
    /// <param name="questKind">The kind of building of which her quest wants a higher one.</param>
    public List<MetaCard> ToRaise(bool leaving, bool planeIsTooWeak, string? questKind = null) =>
    [
        .. Buildings
            .Where(card => card.CanUpgrade(immediate: false, player) == ResourceErrorType.None
                && (player.Building(card)!.BaseID == questKind || IsWorthIt(player.Building(card)!, leaving, planeIsTooWeak)))
            .OrderByDescending(card => player.Building(card)!.IsHeadquarters)
            .ThenByDescending(card => player.Building(card) is { } kind && kind.BaseID == questKind ? kind.Level : 0)
            .ThenByDescending(card => Plenty(player.Building(card)!))
            .ThenBy(card => player.Building(card)!.Level)
            .ThenByDescending(card => player.Building(card)!.IsResourceBuilding()),
    ];

    public bool CanSpare(IEnumerable<CommodityAmount> price)
    {
        var saved = TownHut.UnderConstruction(player) ? [] : TownHutPrice;
        return price.All(part =>
        {
            var left = player.Commodity(part.Commodity) - part.Amount;
            var goal = saved.Find(saving => saving.Commodity == part.Commodity).Amount;
            return left >= goal || (left >= 0 && part.Amount <= MathF.Min(SmallChange * goal, LotOfMoney));
        });
    }

    /// <summary>What a boot camp or a war factory could study next.</summary>
    public string? Topic(MetaCard school) =>
        school.UnderConstruction(player) || school.GetContentUnderResearch(out _, player)
            ? null
            : Array.Find(school.ResearchList(player.Tunables), CanStudy);

    public MetaCard? Knowledge(string topic) => AttributeCardDefinition.GetCard(FriendlyIDs.Base(topic), player);

    /// <param name="boat">Limits their rank.</param>
    public bool CanTrain(MetaCard member, BarrackCardDefinition boat) =>
        !member.UnderConstruction(player) && player.Definition<SquadCardDefinition>(member) is { Next: { } next } step
        && step.GetMedalLevelUpCost(player) is { } price && player.CanAfford([price])
        && (next.Rank == step.Rank || (next.Rank <= boat.MaximumRank && player.GetUpgradeCard(CardTypes.Squad) == null));

    bool CanStudy(string topic) =>
        player.Definition<AttributeCardDefinition>(Knowledge(topic)) is { LevelUpID: not null } level
        && level.UnmetRequirement(player) == null && CanSpare(level.LevelUpCost);

    /// <summary>How full the store is that pays for the next level.</summary>
    float Plenty(BuildingCardDefinition building) => building.GetBuildCost(player)
        .Select(cost => (float)player.Commodity(cost.Commodity) / (player.StorageCapacity(cost.Commodity) ?? int.MaxValue))
        .DefaultIfEmpty().Min();

    bool IsWorthIt(BuildingCardDefinition building, bool leaving, bool planeIsTooWeak)
    {
        if (building.IsHeadquarters
            || TownHutPrice.Exists(part => building.GetStorageCapacities(player).ContainsKey(part.Commodity)
                && player.StorageCapacity(part.Commodity) < part.Amount)
            || (building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeSearchplane && planeIsTooWeak))
            return true;

        return building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeWall
            && (leaving || TownHut.UnderConstruction(player) || player.BuildersAvailable() > 1)
            && CanSpare(building.GetBuildCost(player));
    }
}
