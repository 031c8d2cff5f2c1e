/*
 * Answers what a building costs, allows and requires by handing the local player's rules, or the
 * current card catalog, to the definition classes. Most members share their name with a method
 * that takes one argument more, and that extra argument is what makes the inner call reach the
 * definition's own method instead of this extension again. The rules thus stay in the definitions,
 * and callers need not fetch a context. A few members go further: they combine limits with counts,
 * gather what is on offer, or put missing requirements into words.
 */
namespace Dravon;

/// <summary>A building's costs, limits and requirements for the player of this device.</summary>
public static partial class BuildingDefinitionExtensions
{
    /// <summary>
    /// Asked of the profile manager at each use and not kept, so answers follow whatever rules it
    /// holds at the time.
    /// </summary>
    static RuleContext Rules => ProfileManager.Instance.Rules;

    /// <summary>
    /// Loading a new card file replaces the manager's whole catalog, so it is looked up at each
    /// use. A stored reference would go on giving the old definitions.
    /// </summary>
    static CardCatalog Catalog => CardDefinitionManager.Instance.Catalog;

    extension(BuildingCardDefinition building)
    {
        // A null card is looked up by a null id. Callers must expect null, as the dialogs do when
        // they return no rows for a card that is no building.
        public static BuildingCardDefinition? Definition(MetaCard? card) =>
            Catalog.CardDefinition<BuildingCardDefinition>(card?.FID);

        public static CardDefinitionContainer? DefinitionContainer() =>
            Catalog.CardDefinitionsContainer<BuildingCardDefinition>();

        public static BuildingCardDefinition? NextLevelDefinition(MetaCard? card) =>
            Definition(card)?.NextLevelDefinition();

        public static IEnumerable<BuildingCardDefinition> DefinitionsByBuildingType(string type) =>
            BuildingCardDefinition.DefinitionsByBuildingType(type, Catalog);

        /// <summary>Level 0 of each building that the build menu lists under a type.</summary>
        public static IEnumerable<BuildingCardDefinition> OnOffer(string type) => DefinitionsByBuildingType(type)
            .Where(level => level.CanDisplayInBuildPanel())
            .Select(level => level.LevelZeroDefinition())
            .OfType<BuildingCardDefinition>()
            .Distinct();

        public static (List<string> Low, List<string> High) AllAssets() => BuildingCardDefinition.AllAssets(Catalog);

        public static Dictionary<string, string> GetHQBuildingsUnlockedAtLevel(int nextLevel) =>
            BuildingCardDefinition.GetHQBuildingsUnlockedAtLevel(nextLevel, Rules);

        public Dictionary<string, string> GetDefinitionsUnlockedAtLevel(int nextLevel) =>
            building.GetDefinitionsUnlockedAtLevel(nextLevel, Rules);

        public List<CommodityAmount> GetBuildCost() => building.GetBuildCost(Rules);

        public List<CommodityAmount> GetImmediateBuildCost() => building.GetImmediateBuildCost(Rules);

        public TimeSpan GetBuffedLevelUpTime() => building.GetBuffedLevelUpTime(Rules);

        public bool GetLevelUpCommodityReward(string commodity, out int reward) =>
            building.GetLevelUpCommodityReward(commodity, out reward, Rules);

        public string GetExperienceGainedUpgradeAsString() => building.GetExperienceGainedUpgradeAsString(Rules);

        public bool CanAffordToBuild() => building.CanAffordToBuild(Rules);

        public ResourceErrorType CanBuild() => building.CanBuild(Rules);

        public int BuildingLimit(int forLevel = BuildingCardDefinition.CurrentLevel) =>
            building.BuildingLimit(forLevel, Rules);

        public int BuildingLimitIncreasesAtLevel() => building.BuildingLimitIncreasesAtLevel(Rules);

        /// <summary>How many of its kind the player has, at any level and finished or not.</summary>
        public int CountOwned() => Rules.CountResources(building.FriendlyID, includeInProgress: true, includeBaseID: true);

        /// <summary>Whether the player may have one more. Funds and builders are asked for later.</summary>
        public bool CanBeAdded() => building.CountOwned() < building.BuildingLimit() && !building.HasMissingDependencies();

        public bool IsRequiredExperienceLevel() => building.IsRequiredExperienceLevel(Rules);

        public bool IsRequiredHeroLevel() => building.IsRequiredHeroLevel(Rules);

        public bool IsRequiredMission() => building.IsRequiredMission(Rules);

        public List<string> GetMissingDependencies() => building.GetMissingDependencies(Rules);

        public bool HasMissingDependencies() => building.HasMissingDependencies(Rules);

        // The sentences are joined without a separator, so any space or line break has to come
        // with the texts themselves. A requirement that Describe can't name adds nothing.
        public string GetMissingDependenciesAsText() =>
            string.Concat(
                Pairs.Numbers(building.GetMissingDependencies()).Select(lack => Describe(building, lack.Name, lack.Number)));

        public int GetStorageCapacity(bool buffed) => building.GetStorageCapacity(buffed, Rules);

        public Dictionary<string, int> GetStorageCapacities() => building.GetStorageCapacities(Rules);
    }

    /// <summary>
    /// The order of the cases matters: commodities are sorted out first, and what remains is taken
    /// for the base id of a building.
    /// </summary>
    static string Describe(BuildingCardDefinition asked, string requirement, int needed)
    {
        if (Commodities.IsCommodity(requirement))
            return TextManager.Msg("BUILDREQUIREMENT_Commodity", needed, TextManager.Msg(requirement));
        // A requirement has no level in its id, so the name is taken from level 1: "wall" would be
        // looked up as "wall_1". Without such a definition the text is empty.
        if (Catalog.CardDefinition<BuildingCardDefinition>($"{requirement}_1") is not { } first)
            return "";

        var name = first.Name == null ? "???" : TextManager.Msg(first.Name);
        // Having the building at all meets a need of 1 or less, so the text names no level.
        if (needed <= 1)
            return TextManager.Msg("BUILDREQUIREMENT_Base", name);
        // This counts the building that is asked for, not the required one: the wording differs
        // for a player who has none of it yet.
        if (asked.CountOwned() == 0)
            return TextManager.Msg("BUILDREQUIREMENT_LevelFirst", name, needed);

        // Asked for at level 0 with one already owned and a need of 3, this gives the plain level
        // text with the name and 3. From level 1 up it is the text about the maximum level.
        return TextManager.Msg(asked.Level != 0 ? "BUILDREQUIREMENT_MaxLevel" : "BUILDREQUIREMENT_Level", name, needed);
    }
}
