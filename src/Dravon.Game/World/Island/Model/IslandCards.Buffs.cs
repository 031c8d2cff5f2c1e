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
        var standing = Array.FindAll(Buildings, card => !card.GetRemoved());
        var boosters = BoostersAmong(standing);
        Dictionary<MetaID, List<EquippedBuff>> map = [];
        foreach (var card in standing)
            map[card.IID] = [.. boosters.BuffsOf(card)];
        return map;
    }

    /// <param name="standing">The island's buildings, without those that have fallen.</param>
    public Boosters BoostersAmong(IEnumerable<MetaCard> standing) => new(standing, Rules, BuffManager.Instance.ModifyStat(
        1, BuffManager.BoosterEfficiencyHash, null, GeneralBuffs(), null, EquippedBuff.SourceType.All));

    /// <summary>What the owner's attributes do for the whole island.</summary>
    public List<EquippedBuff> GeneralBuffs() => generalBuffs ??= BuffManager.Instance.BuildHeroBuffs(Attributes);

    public void LogBuffs() => GeneralBuffs().ForEach(buff => Log.Error($"[BUFF] {buff}"));
}
