using System.Text.Json.Serialization;

namespace Dravon.Cards;

public sealed partial class BuildingCardDefinition
{
    /// <summary>Asks for the limit at the level that the player's headquarters has.</summary>
    public const int CurrentLevel = -1;

    static readonly TimeSpan ShortestJob = TimeSpan.FromSeconds(3);

    [JsonInclude] readonly string[]? buildingLimit = null;

    /// <summary>
    /// What a level of the headquarters brings, by level-0 id: "N:" and the limit of a building that is new,
    /// "U:" and how many more of a known one.
    /// </summary>
    public static Dictionary<string, string> GetHQBuildingsUnlockedAtLevel(int nextLevel, RuleContext player)
    {
        Dictionary<string, string> unlocked = [];
        if (nextLevel <= 1)
            return unlocked;

        foreach (var building in player.Definitions.CardDefinitions<BuildingCardDefinition>())
        {
            if (building is not { BaseID: not null, Level: 0, BuildingType: not BuildingTypeDecoration })
                continue;

            var before = building.BuildingLimit(nextLevel - 1, player);
            var after = building.BuildingLimit(nextLevel, player);
            if (Pairs.Numbers(building.Requirements).Contains((Headquarters, nextLevel)))
                unlocked[building.FriendlyID] = $"N:{after}";
            else if (before < after)
                unlocked[building.FriendlyID] = $"U:{after - before}";
        }

        return unlocked;
    }

    public Dictionary<string, string> GetDefinitionsUnlockedAtLevel(int nextLevel, RuleContext player) =>
        BaseID == Headquarters ? GetHQBuildingsUnlockedAtLevel(nextLevel, player) : [];

    public List<CommodityAmount> GetBuildCost(RuleContext player) =>
        CommodityAmount.CostStringToCommodityList(LevelUpCost, Stats.BuildCost, player);

    public List<CommodityAmount> GetImmediateBuildCost(RuleContext player) =>
        CommodityAmount.AtOnce(GetBuildCost(player), GetBuffedLevelUpTime(player), player);

    public TimeSpan GetLevelUpTime() => TimeSpan.FromSeconds(LevelUpTime);

    /// <summary>However much it is shortened, the player sees the builders come.</summary>
    public TimeSpan GetBuffedLevelUpTime(RuleContext player)
    {
        var time = player.ModifyTime(LevelUpTime, Stats.BuildTime);
        return LevelUpTime > 0 && time < ShortestJob ? ShortestJob : time;
    }

    public bool GetLevelUpCommodityReward(string commodity, out int reward, RuleContext player)
    {
        var amount = FirstNumber(LevelUpReward, commodity);
        reward = amount == null ? 0 : player.ModifyDown(amount.Value, Stats.XPBoost);
        return amount != null;
    }

    public bool CanAffordToBuild(RuleContext player) => player.CanAfford(GetBuildCost(player));

    /// <summary>Whether the player can begin one more of this building.</summary>
    public ResourceErrorType CanBuild(RuleContext player)
    {
        if (player.CountResources(FriendlyID, includeInProgress: true, includeBaseID: true)
            >= BuildingLimit(CurrentLevel, player))
            return ResourceErrorType.MaximumQuantityReached;
        if (MissingProgress(player) is not ResourceErrorType.None and var missing)
            return missing;
        if (!CanAffordToBuild(player))
            return ResourceErrorType.InsufficientFunds;
        if (HasMissingDependencies(player))
            return ResourceErrorType.MissingDependency;

        return player.BuildersAvailable() < 1 ? ResourceErrorType.InsufficientBuilders : ResourceErrorType.None;
    }

    /// <summary>How many of this building a level of the headquarters allows.</summary>
    public int BuildingLimit(int forLevel, RuleContext player)
    {
        var entries = BaseDefinition().buildingLimit;
        var limit = player.Tunables.BuildingGlobalMaxLimit;
        if (entries is [var only] && int.TryParse(only, out limit))
            return limit;

        if (forLevel == CurrentLevel)
            forLevel = player.GetHQ()?.Level ?? 1;

        // A lone "level:limit" has left the limit at 0; a longer list begins at the global one.
        foreach (var (level, allowed) in LimitSteps())
        {
            if (level <= forLevel)
                limit = allowed;
        }

        return limit;
    }

    /// <summary>The level of the headquarters at which its limits begin; null if it has one for all levels.</summary>
    public int? FirstAllowedAt => LimitSteps().Select(step => (int?)step.Level).FirstOrDefault();

    /// <returns>The next level of the headquarters that changes the limit; -1 if none does.</returns>
    public int BuildingLimitIncreasesAtLevel(RuleContext player)
    {
        if (BaseDefinition().buildingLimit is not { Length: > 1 })
            return -1;

        var current = player.GetHQLevel();
        return LimitSteps().Select(step => step.Level).FirstOrDefault(level => level > current, -1);
    }

    /// <returns>-1 if there is no such requirement.</returns>
    public int GetRequirementValue(string requirement) => FirstNumber(Requirements, requirement) ?? -1;

    public bool HasRequirement(string requirement) =>
        Array.Exists(Requirements ?? [], entry => Pairs.Name(entry) == requirement);

    public bool IsRequiredExperienceLevel(RuleContext player) =>
        player.GetHeroXPLevel() >= GetRequirementValue(Commodities.XP);

    public bool IsRequiredHeroLevel(RuleContext player) =>
        (HeroCardDefinition.GetHeroCardDefinition(player)?.Level ?? -1) >= GetRequirementValue("heroLevel");

    public bool IsRequiredMission(RuleContext player) =>
        Array.TrueForAll(Requirements ?? [], entry => !entry.HasPrefix("mission") || player.Criteria.Hold([entry]));

    /// <summary>
    /// The goods and buildings among the requirements that the player lacks, as the file writes them.
    /// </summary>
    public List<string> GetMissingDependencies(RuleContext player) =>
        [.. (Requirements ?? []).Where(entry => IsMissing(entry, player))];

    public bool HasMissingDependencies(RuleContext player) => GetMissingDependencies(player).Count > 0;

    /// <summary>The first that the player lacks of experience, captain's level and missions.</summary>
    internal ResourceErrorType MissingProgress(RuleContext player)
    {
        if (!IsRequiredExperienceLevel(player))
            return ResourceErrorType.InsufficientExperience;
        if (!IsRequiredHeroLevel(player))
            return ResourceErrorType.InsufficientHeroLevel;

        return IsRequiredMission(player) ? ResourceErrorType.None : ResourceErrorType.InsufficientMission;
    }

    static int? FirstNumber(string[]? entries, string name) =>
        Pairs.Numbers(entries).Where(pair => pair.Name == name).Select(pair => (int?)pair.Number).FirstOrDefault();

    bool IsMissing(string requirement, RuleContext player)
    {
        if (!Pairs.TryParse(requirement, out var name, out var needed))
            return false;
        if (Commodities.IsCommodity(name))
            return player.Commodity(name) < needed;

        return Find(name) != null && player.LevelOf(name) < needed;
    }

    IEnumerable<(int Level, int Limit)> LimitSteps()
    {
        foreach (var (name, limit) in Pairs.Numbers(BaseDefinition().buildingLimit))
        {
            if (int.TryParse(name, out var level))
                yield return (level, limit);
        }
    }
}
