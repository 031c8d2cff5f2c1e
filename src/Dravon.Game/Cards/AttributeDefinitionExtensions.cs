namespace Dravon;

/// <summary>An attribute's level, prices and texts for the player of this device.</summary>
public static partial class AttributeDefinitionExtensions
{
    static RuleContext Rules => ProfileManager.Instance.Rules;

    extension(AttributeCardDefinition attribute)
    {
        /// <summary>The level of the building that brings this attribute; 0 if none does.</summary>
        /// <param name="reward">Its id, or only the base id for any of its levels.</param>
        /// <param name="building">Such as "buildingBootCamp_".</param>
        public static int BroughtAt(string reward, string building) =>
            Buildings.FirstOrDefault(level => level.FriendlyID.HasPrefix(building)
                && Array.Exists(level.LevelUpReward ?? [], brought => brought.HasPrefix(reward)))?.Level + 1 ?? 0;

        public static string GetCardName(string friendlyID) => CardDefinitionManager.TitleOf(friendlyID);

        public static string GetCardDescription(string friendlyID) => TextManager.Msg($"CBODY_{friendlyID}");

        public static MetaCard? GetCard(string baseID) => AttributeCardDefinition.GetCard(baseID, Rules);

        public static string GetCurrentFID(string baseID) => AttributeCardDefinition.GetCurrentFID(baseID, Rules);

        /// <param name="value">-1 if there is no such attribute.</param>
        public static void GetModValue(string baseID, out float value) =>
            value = AttributeCardDefinition.GetModValue(baseID, Rules);

        public static void GetModValue(string baseID, out int value) =>
            value = (int)MathF.Round(AttributeCardDefinition.GetModValue(baseID, Rules));

        /// <param name="maximum">What the last level grants; the present value if the chain is broken.</param>
        public static void GetModValues(string baseID, out float current, out float maximum)
        {
            current = AttributeCardDefinition.GetModValue(baseID, Rules);
            maximum = AttributeCardDefinition.GetMaximumModValue(baseID, Rules.Definitions) ?? current;
        }

        public static void GetModValues(string baseID, out int current, out int maximum)
        {
            GetModValues(baseID, out float exactCurrent, out var exactMaximum);
            (current, maximum) = ((int)MathF.Round(exactCurrent), (int)MathF.Round(exactMaximum));
        }

        public string CardTitle() => GetCardName(FriendlyIDs.WithoutLevel(attribute.FriendlyID));

        public string CardDesc() => TextManager.Msg($"CDESC_{FriendlyIDs.WithoutLevel(attribute.FriendlyID)}");

        public CommodityAmount? GetResearchCost() => attribute.GetResearchCost(Rules);

        public int GetResearchTime() => attribute.GetResearchTime(Rules);

        public List<CommodityAmount> GetAmmoCosts() => attribute.GetAmmoCosts(Rules);

        public List<CommodityAmount> GetTroopDonateCosts() => attribute.GetTroopDonateCosts(Rules);

        /// <summary>What stands between the player and the next level; empty if nothing does.</summary>
        /// <param name="unlockBuildingPrefix">The building whose levels bring this attribute.</param>
        /// <param name="held">The player has the attribute's card already.</param>
        public string UpgradeAlertText(string unlockBuildingPrefix, bool held)
        {
            if (attribute.Level != 0)
            {
                return attribute.UnmetRequirement(Rules) is var (building, needed)
                    ? Alert("TROOPS_Info_AlertText_RequirementUpgrade", building, needed)
                    : "";
            }

            if (held)
                return TextManager.Msg("DEFENCES_ResearchAt");

            return BroughtAt(FriendlyIDs.Base(attribute.FriendlyID), unlockBuildingPrefix) is > 0 and var level
                ? Alert("TROOPS_Info_AlertText_RequirementUnlock", unlockBuildingPrefix, level)
                : "";
        }

        /// <summary>From which level on a building can load this attribute; empty if none can.</summary>
        public string LoadableBuildingLevelText() =>
            Buildings.Where(level => level.Level > 0 && level.LoadableAttributes().Contains(attribute.FriendlyID))
                .MinBy(level => level.Level) is { } lowest
                ? TextManager.Msg("ATTRIB_LoadableBuildingLevel", ("<LEVEL>", lowest.Level))
                : "";
    }

    static IEnumerable<BuildingCardDefinition> Buildings =>
        Rules.Definitions.CardDefinitions<BuildingCardDefinition>().Where(level => level.BaseID != null);

    static string Alert(string key, string building, int level) =>
        TextManager.Msg(key, ("<LEVEL>", level), ("<NAME>", GetCardName(building.Trim('_'))));
}
