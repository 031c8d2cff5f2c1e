namespace Dravon;

/// <summary>A building's costs, limits and requirements for the player of this device.</summary>
public static partial class BuildingDefinitionExtensions
{
    static RuleContext Rules => ProfileManager.Instance.Rules;

    static CardCatalog Catalog => CardDefinitionManager.Instance.Catalog;

    extension(BuildingCardDefinition building)
    {
        public static BuildingCardDefinition? Definition(MetaCard? card) =>
            Catalog.CardDefinition<BuildingCardDefinition>(card?.FID);

        public static CardDefinitionContainer? DefinitionContainer() =>
            Catalog.CardDefinitionsContainer<BuildingCardDefinition>();

        public static BuildingCardDefinition? NextLevelDefinition(MetaCard? card) =>
            Definition(card)?.NextLevelDefinition();

        public static IEnumerable<BuildingCardDefinition> DefinitionsByBuildingType(string type) =>
            BuildingCardDefinition.DefinitionsByBuildingType(type, Catalog);

        public static (List<string> Low, List<string> High) AllAssets() => BuildingCardDefinition.AllAssets(Catalog);

        public static Dictionary<string, string> GetHQBuildingsUnlockedAtLevel(int nextLevel) =>
            BuildingCardDefinition.GetHQBuildingsUnlockedAtLevel(nextLevel, Rules);

        public Dictionary<string, string> GetDefinitionsUnlockedAtLevel(int nextLevel) =>
            building.GetDefinitionsUnlockedAtLevel(nextLevel, Rules);

        public List<CommodityAmount> GetBuildCost() => building.GetBuildCost(Rules);

        public CommodityAmount GetImmediateBuildCost() => building.GetImmediateBuildCost(Rules);

        public TimeSpan GetBuffedLevelUpTime() => building.GetBuffedLevelUpTime(Rules);

        public bool GetLevelUpCommodityReward(string commodity, out int reward) =>
            building.GetLevelUpCommodityReward(commodity, out reward, Rules);

        public string GetExperienceGainedUpgradeAsString() => building.GetExperienceGainedUpgradeAsString(Rules);

        public bool CanAffordToBuild() => building.CanAffordToBuild(Rules);

        public ResourceErrorType CanBuild() => building.CanBuild(Rules);

        public int BuildingLimit(int forLevel = BuildingCardDefinition.CurrentLevel) =>
            building.BuildingLimit(forLevel, Rules);

        public int BuildingLimitIncreasesAtLevel() => building.BuildingLimitIncreasesAtLevel(Rules);

        public bool IsRequiredExperienceLevel() => building.IsRequiredExperienceLevel(Rules);

        public bool IsRequiredHeroLevel() => building.IsRequiredHeroLevel(Rules);

        public bool IsRequiredMission() => building.IsRequiredMission(Rules);

        public List<string> GetMissingDependencies() => building.GetMissingDependencies(Rules);

        public bool HasMissingDependencies() => building.HasMissingDependencies(Rules);

        public string GetMissingDependenciesAsText() =>
            string.Concat(
                Pairs.Numbers(building.GetMissingDependencies()).Select(lack => Describe(lack.Name, lack.Number)));

        public int GetStorageCapacity(bool buffed) => building.GetStorageCapacity(buffed, Rules);

        public Dictionary<string, int> GetStorageCapacities() => building.GetStorageCapacities(Rules);
    }

    static string Describe(string requirement, int needed)
    {
        if (Commodities.IsCommodity(requirement))
            return TextManager.Msg("BUILDREQUIREMENT_Commodity", needed, TextManager.Msg(requirement));
        if (Catalog.CardDefinition<BuildingCardDefinition>($"{requirement}_1") is not { } first)
            return "";

        var name = first.Name == null ? "???" : TextManager.Msg(first.Name);
        if (needed <= 1)
            return TextManager.Msg("BUILDREQUIREMENT_Base", name);
        if (Rules.CountResources(first.FriendlyID, includeInProgress: true, includeBaseID: true) == 0)
            return TextManager.Msg("BUILDREQUIREMENT_LevelFirst", name, needed);

        return TextManager.Msg(first.Level != 0 ? "BUILDREQUIREMENT_MaxLevel" : "BUILDREQUIREMENT_Level", name, needed);
    }
}
