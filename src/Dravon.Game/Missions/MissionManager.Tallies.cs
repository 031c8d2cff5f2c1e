namespace Dravon;

// What is counted during a fight. Without an active mission the reports are ignored.
public sealed partial class MissionManager
{
    /// <summary>With no more health than this a building counts as destroyed.</summary>
    const float BuildingKillHealth = 0.5f;

    /// <summary>The damage that the squad has taken, and has dealt.</summary>
    [Runtime] public float Mission_dmgtk, Mission_dmgdt;

    /// <summary>While the leader fires: the touches that ended, and the steps without and with one.</summary>
    [Runtime] public int Mission_scntps, Mission_scntup, Mission_scntdn;

    /// <summary>How often time was slowed.</summary>
    [Runtime] public int Mission_slomo;

    readonly List<string> mission_abilused = [];

    /// <summary>The enemies beaten in each section of the route.</summary>
    readonly List<int> mission_nmekld = [];

    /// <summary>The shots of each member.</summary>
    public int[] Mission_shtf { get; } = new int[SquadController.MaxSquadMembers];

    /// <summary>How often each member has come in.</summary>
    public int[] Mission_sqdused { get; } = new int[SquadController.MaxSquadMembers];

    /// <summary>The percent of health that each member has at the end.</summary>
    public int[] Mission_sqdhplft { get; } = new int[SquadController.MaxSquadMembers];

    public IReadOnlyList<string> AbilitiesUsed => mission_abilused;

    /// <summary>The abilities stay: the level's buffs have been noted by now.</summary>
    public void ResetStats()
    {
        Mission_dmgtk = Mission_dmgdt = Mission_scntps = Mission_scntup = Mission_scntdn = Mission_slomo = 0;
        Array.Clear(Mission_shtf);
        Array.Clear(Mission_sqdused);
        Array.Fill(Mission_sqdhplft, 100);
        mission_nmekld.Clear();
    }

    public void RegisterAbilityUsed(string ability) => mission_abilused.Add(ability);

    public void ClearAbilityUsedList() => mission_abilused.Clear();

    public void OnNewCoverPoint() => mission_nmekld.Add(0);

    public void RegisterEnemyKill()
    {
        if (mission_nmekld.Count > 0)
            mission_nmekld[^1]++;
    }

    /// <param name="affinity">The attacker's colour. It is credited with all damage so far, at every hit.</param>
    public void RegisterBuildingHit(MetaID cardID, float maxHealth, float curHealth, string affinity)
    {
        if (activeMissionInstance is not { } mission)
            return;

        if (curHealth <= BuildingKillHealth && mission.BuildingHitPercent.GetValueOrDefault(cardID) < 100
            && cardID != PrevBuildingKillID && mission.IslandCards?.Card(cardID) is { } card)
            RegisterBuildingKill(mission, card);

        var damage = maxHealth - MathF.Max(0, curHealth);
        mission.BuildingHitPercent[cardID] = maxHealth > 0 ? Math.Max(0, (int)(damage * 100.0 / maxHealth)) : 100;
        Add(mission.BuildingDamageByColour, affinity,
            Buffed((int)damage, BuffManager.BuildingDamageHash, BuffManager.AffinityBuildingDamageHash, affinity));
    }

    /// <summary>Damage counts for the attacker's colour, a kill for the victim's.</summary>
    /// <param name="attrFID">The card of a hired troop; empty for others.</param>
    public void RegisterTroopHit(
        float damageToApply, string atkAffinity, string rcvAffinity, string? attrFID, bool isKill)
    {
        if (activeMissionInstance is not { } mission)
            return;

        Add(mission.TroopDamageByColour, atkAffinity,
            Buffed((int)damageToApply, BuffManager.TroopDamageHash, BuffManager.AffinityTroopDamageHash, atkAffinity));
        if (!isKill)
            return;

        Add(mission.TroopKillsOfColour, rcvAffinity,
            Buffed(1, BuffManager.TroopKillsHash, BuffManager.AffinityTroopKillsHash, rcvAffinity));
        if (!string.IsNullOrEmpty(attrFID))
            mission.TroopKillsByAttribute.Add(attrFID);
    }

    public void RegisterMedalReward(int count, string affinity)
    {
        if (activeMissionInstance is { } mission)
            Add(mission.MedalsOfColour, affinity, count);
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

    /// <summary>What is no colour counts as none.</summary>
    static void Add(Dictionary<string, long> tally, string colour, int amount) =>
        tally[tally.ContainsKey(colour) ? colour : ""] += amount;

    static int Buffed(int amount, int stat, Dictionary<string, int> statByColour, string colour)
    {
        var buffs = BuffManager.Instance;
        var buffed = MathF.Floor(buffs.ModifyStat(amount, stat));
        return (int)(statByColour.TryGetValue(colour, out var own) ? buffs.ModifyStat(buffed, own) : buffed);
    }

    void RegisterBuildingKill(MissionInstance mission, MetaCard card)
    {
        PrevBuildingKillID = card.IID;
        var building = BuildingCardDefinition.Definition(card);
        var colour = card.Element().ColourName;
        Add(mission.BuildingKillsOfColour, colour,
            Buffed(1, BuffManager.BuildingKillsHash, BuffManager.AffinityBuildingKillsHash, colour));

        if (!card.BuildingIsPartialReloadType())
            RegisterAbsBuildingAmmoPercent(card.IID, 0);
        if (building is { IsHeadquarters: true })
            mission.MechKillPoints = Buffed(1, BuffManager.MechKillsHash, BuffManager.AffinityMechKillsHash, colour);
    }
}
