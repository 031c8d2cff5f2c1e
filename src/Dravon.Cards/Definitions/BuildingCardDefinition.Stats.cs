namespace Dravon.Cards;

public sealed partial class BuildingCardDefinition
{
    /// <summary>The seven digits that a float really has.</summary>
    const string RateFormat = "G7";

    /// <summary>The boosts that this level adds to those of the levels below.</summary>
    public Boost[] Boosts => field ??= Array.ConvertAll(AvailableBoosts ?? [], Boost.Parse);

    /// <summary>The boosts of levels 1 to this one, of which a card has chosen one by its place.</summary>
    public IReadOnlyList<Boost> OfferedBoosts => field ??=
    [
        .. Levels().Where(level => level.Level >= 1 && level.Level <= Level)
            .SelectMany(level => level.Boosts),
    ];

    public int GetHitPoints() => HitPoints;

    public string GetHitPointsAsString() => HitPoints.ToString();

    public string GetHitPointsNextLevelAsString() => $"{NextLevelDefinition()?.HitPoints}";

    public string GetHitPointsUpgradeAsString() => $"{NextLevelDefinition()?.HitPoints - HitPoints}";

    public DamageElement GetDamageElement() => DamageElementNames.FromName(BuildingColour());

    /// <summary>
    /// The element that one builds it for. A garage has none before it has a machine, and a flak cannon's changes with
    /// its boost.
    /// </summary>
    public DamageElement DefendsWith() =>
        BuildingType == BuildingTypeDefence && HasGuards() && Levels().All(level => level.Boosts.Length == 0)
            ? GetDamageElement()
            : DamageElement.Undefined;

    public string GetDefenceTroopsAsString() => InBuiltDefenceTroops.ToString();

    public string GetDefenceTroopsNextLevelAsString() => $"{NextLevelDefinition()?.InBuiltDefenceTroops}";

    public string GetDefenceTroopsUpgradeAsString() =>
        $"{NextLevelDefinition()?.InBuiltDefenceTroops - InBuiltDefenceTroops}";

    public string GetExperienceGainedUpgradeAsString(RuleContext player) =>
        GetLevelUpCommodityReward(Commodities.XP, out var reward, player) ? reward.ToString() : "";

    public string? GetProductionCommodity() => ProduceFID;

    /// <summary>Per hour.</summary>
    public float GetProductionRate() => ProduceRate / 24;

    public string GetProductionRateAsString() => GetProductionRate().ToString(RateFormat);

    public string GetProductionRateNextLevelAsString() => NextLevelDefinition()?.GetProductionRateAsString() ?? "";

    public string GetProductionRateUpgradeAsString() =>
        (NextLevelDefinition()?.GetProductionRate() - GetProductionRate())?.ToString(RateFormat) ?? "";

    public int GetProductionCap() => ProduceCap;

    /// <summary>How much it holds of the first commodity that it stores.</summary>
    public int GetStorageCapacity(bool buffed, RuleContext player) =>
        Storage is not [var (commodity, capacity), ..] ? 0
        : buffed ? BuffedCapacity(commodity, capacity, player)
        : capacity;

    public Dictionary<string, int> GetStorageCapacities(RuleContext player)
    {
        Dictionary<string, int> capacities = [];
        foreach (var (commodity, capacity) in Storage)
            capacities[commodity] = BuffedCapacity(commodity, capacity, player);
        return capacities;
    }

    /// <summary>
    /// The chosen boost, as strong as this level's newest. An index past the end gives the newest itself.
    /// </summary>
    public Boost? GetBoost(int index)
    {
        if (Boosts is not [.., var newest] || Level <= 0)
            return null;

        return OfferedBoosts.ElementAtOrDefault(Math.Max(index, 0)) is { } chosen
            ? chosen with { Strength = chosen.Strength == null ? null : newest.Strength ?? chosen.Strength }
            : newest;
    }

    /// <returns>The last place among the offered boosts that contains the text; -1 if none does.</returns>
    public int HighBoostIndex(string boost)
    {
        var index = OfferedBoosts.Count - 1;
        while (index >= 0 && !OfferedBoosts[index].Buff.Contains(boost))
            index--;
        return index;
    }

    public int GetNumAvailableBoosts() => OfferedBoosts.Count;

    /// <summary>
    /// The boosts that are at work: all of a troop booster's level, else the one that the card chose.
    /// </summary>
    public Boost[] GetBoosts(MetaCard? card)
    {
        if (BuildingSubType == BuildingSubTypeTroopBooster)
            return Boosts;

        return GetBoost(card?.ChosenBoost ?? 0) is { } boost ? [boost] : [];
    }

    /// <summary>The rarities of squad members that a blocker of this level can bar.</summary>
    public HashSet<CardRarity> GetBlockerRarities() =>
        [.. Enumerable.Range(1, Math.Clamp(Level, 0, (int)CardRarity.SuperLegendary)).Select(n => (CardRarity)n)];

    public CardRarity GetMaxBlockerRarity() =>
        (CardRarity)Math.Clamp(Level, (int)CardRarity.Common, (int)CardRarity.SuperLegendary);

    /// <summary>The member of the island's owner whose like raiders must leave at home, because its blocker says so.</summary>
    /// <param name="cards">All that the owner has.</param>
    public static MetaCard? GetBarredMember(IReadOnlyList<MetaCard> cards) =>
        cards.FirstOrDefault(card => card.FID.HasPrefix($"{Blocker}_"))?.AssignedIIDs is [var barred, ..]
            ? cards.FirstOrDefault(card => card.IID == barred)
            : null;

    static int BuffedCapacity(string commodity, int capacity, RuleContext player) =>
        player.ModifyDown(capacity, Stats.StorageOf(commodity));
}
