namespace Dravon;

public sealed partial class IslandCards
{
    Dictionary<MetaID, List<EquippedBuff>>? buildingBuffMap;
    List<EquippedBuff>? generalBuffs;

    /// <summary>The buffs that boosters give this building, as they stood when first asked.</summary>
    public List<EquippedBuff> BuildingBuffs(MetaID buildingID) => BuildingBuffs().GetValueOrDefault(buildingID) ?? [];

    public Dictionary<MetaID, List<EquippedBuff>> BuildingBuffs() => buildingBuffMap ??= BuildBuildingBuffs();

    public Dictionary<MetaID, List<EquippedBuff>> BuildBuildingBuffs()
    {
        var efficiency = BuffManager.Instance.ModifyStat(
            1, BuffManager.BoosterEfficiencyHash, null, GeneralBuffs(), null, EquippedBuff.SourceType.All);
        Dictionary<MetaID, List<EquippedBuff>> map = [];
        foreach (var building in Buildings)
        {
            var boosters =
                CardsAtLocations(building.GetInfluenceCells(this), CardTypes.Building).Distinct().Where(IsBooster);
            List<EquippedBuff> buffs = [.. boosters.SelectMany(booster => BuffsFrom(booster, efficiency))];
            if (buffs.Count > 0)
                map[building.IID] = buffs;
        }

        return map;
    }

    /// <summary>What the owner's attributes do for the whole island.</summary>
    public List<EquippedBuff> GeneralBuffs() => generalBuffs ??= BuffManager.Instance.BuildHeroBuffs(Attributes);

    public void LogBuffs() => GeneralBuffs().ForEach(buff => Log.Error($"[BUFF] {buff}"));

    static bool IsBooster(MetaCard card) => Definition(card)?.BuildingSubType
        is BuildingCardDefinition.BuildingSubTypeBooster or BuildingCardDefinition.BuildingSubTypeTroopBooster;

    static IEnumerable<EquippedBuff> BuffsFrom(MetaCard booster, float efficiency)
    {
        var overloaded = booster.TimeStampIsValidAndInTheFuture(0);
        foreach (var boost in Definition(booster)?.GetBoosts(booster) ?? [])
        {
            if (boost is not (var id, { } value))
                continue;

            yield return new EquippedBuff(
                id, BuffManager.Instance.GetGeneralBuff(id), [efficiency * Boost.Granted(id, value, overloaded)], "",
                EquippedBuff.SourceType.BoosterBuilding, overloaded);
        }
    }
}
