namespace Dravon;

// Why nobody can be met on an island yet.
public sealed partial class ArchipelagoManager
{
    const string TownHutCondition = "hqLevel:", OutgrownCondition = "hqLevel<", CartelCondition = "inClan:";
    const string WonPrefix = "mission", WonSuffix = "_TotalWon:1";

    /// <summary>What the player can first meet on that island, whatever it still takes.</summary>
    public static Opening WhatOpens(int plotIndex) => MetaMissionsGlobalManager.Missions
        .SelectMany(mission => mission.Stages
            .Where(stage => stage.IslandIndex == plotIndex && !IsOutgrown(stage))
            .Select(stage => OpeningOf(mission, stage)))
        .OrderBy(opening => opening.TownHut).ThenBy(opening => opening.In)
        .FirstOrDefault();

    /// <summary>Weaker guards don't come back once the Town Hut has passed their time.</summary>
    static bool IsOutgrown(MetaStageData stage) => Array.Exists(
        stage.VisRequirement,
        condition => condition.HasPrefix(OutgrownCondition) && !ProfileManager.Instance.EvaluateExpressionBool([condition]));

    static Opening OpeningOf(MetaMissionData mission, MetaStageData stage)
    {
        var opening = new Opening(0, null, NeedsCartel: false, mission.TimeUntilVisible());
        foreach (var condition in stage.VisRequirement)
        {
            if (ProfileManager.Instance.EvaluateExpressionBool([condition]))
                continue;

            if (condition.HasPrefix(TownHutCondition))
                opening = opening with { TownHut = int.Parse(condition.AsSpan(TownHutCondition.Length)) };
            else if (condition.HasPrefix(CartelCondition))
                opening = opening with { NeedsCartel = true };
            else if (condition.HasPrefix(WonPrefix) && condition.EndsWith(WonSuffix, StringComparison.Ordinal))
                opening = opening with { First = MetaMissionsGlobalManager.Find(condition[WonPrefix.Length..^WonSuffix.Length]) };
        }

        return opening;
    }

    /// <summary>What the player lacks, or waits for, to meet somebody on an island.</summary>
    /// <param name="TownHut">The level that is still to be built; 0 if it stands.</param>
    /// <param name="First">Is still to be won before.</param>
    /// <param name="In">How long the calendar keeps everybody away.</param>
    public readonly record struct Opening(int TownHut, MetaMissionData? First, bool NeedsCartel, TimeSpan In);
}
