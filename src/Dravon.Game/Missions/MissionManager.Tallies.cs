namespace Dravon;

public sealed partial class MissionManager
{
    readonly List<string> mission_abilused = [];

    /// <summary>The enemies beaten in each section of the route.</summary>
    readonly List<int> mission_nmekld = [];

    public IReadOnlyList<string> AbilitiesUsed => mission_abilused;

    public void RegisterAbilityUsed(string ability) => mission_abilused.Add(ability);

    public void ClearAbilityUsedList() => mission_abilused.Clear();

    public void OnNewCoverPoint() => mission_nmekld.Add(0);

    public void ResetStats() => mission_nmekld.Clear();

    public void RegisterBuildingHit(MetaID cardID, float maxHealth, float curHealth, string affinity)
    {
    }

    /// <summary>What a gun has left; until it has fired, what its owner loaded.</summary>
    public float GetAbsBuildingAmmoPercent(MetaID cardID)
    {
        if (activeMissionInstance is not { } mission)
            return BuildingAmmo.Full;
        if (mission.BuildingAmmoPercent.TryGetValue(cardID, out var left))
            return left;

        return mission.IslandCards?.Card(cardID)?.AssignedAmmos is [var loaded, ..] ? loaded : BuildingAmmo.Full;
    }

    public void RegisterAbsBuildingAmmoPercent(MetaID cardID, float percent) =>
        activeMissionInstance?.BuildingAmmoPercent[cardID] = percent;
}
