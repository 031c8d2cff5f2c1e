/*
 * Supplies the stat numbers with which BuffManager looks up buffs. A caller hands one to
 * ModifyStat or ModifyDamageString, GetBuffList searches DefenderStats for it to pick the
 * opponent's buffs or the player's, and Collect compares it with the Stat of each buff entry. The
 * numbers are set once, when the class initialises, by hashing a name or by taking a number that
 * Stats already holds. Field initialisers run in the order they are written, so a field that reads
 * others has to stand below them.
 */
namespace Dravon;

public sealed partial class BuffManager
{
    /// <summary>
    /// A compile-time constant, so it can be a default argument or a case label; the hashes below
    /// are computed at run time and cannot.
    /// </summary>
    public const int NullHash = 0;

    // Damage strings
    public static readonly int BuildingATKHash = Stats.Hash("BuildingATK");
    /// <summary>
    /// The literal is the key: the GetBuffList overload for strings hashes what it is given, so a
    /// name changed here no longer meets callers that pass the old one.
    /// </summary>
    public static readonly int SkillAttackHash = Stats.Hash("SkillAttack");
    public static readonly int SquadAttackHash = Stats.Hash("SquadAttack");
    /// <summary>
    /// Listed in DefenderStats like BuildingATK, so without forceOwn its fragments come from the
    /// opponent's buffs, while the squad and hero attacks around it draw on the player's.
    /// </summary>
    public static readonly int MinefieldAttackHash = Stats.Hash("MinefieldAttack");
    public static readonly int SquadReceiverHash = Stats.Hash("SquadReceiver");
    public static readonly int SecondaryAttackHash = Stats.Hash("SecondaryAttack");
    public static readonly int EnemyAttackHash = Stats.Hash("EnemyAttack");
    public static readonly int HeroAttackHash = Stats.Hash("HeroAttack");

    // The defender's buildings, and what they deny the squad
    public static readonly int BuildingHPHash = Stats.Hash("BuildingHP");
    public static readonly int BoosterEfficiencyHash = Stats.Hash("BoosterEfficiency");
    public static readonly int BoostTroopHash = Stats.Hash("BoostTroop");
    public static readonly int BoostTroopRateHash = Stats.Hash("BoostTroopRate");
    public static readonly int BoostTroopCountHash = Stats.Hash("BoostTroopCount");
    public static readonly int DisableSuperweaponsHash = Stats.Hash("DisableSuperweapons");
    public static readonly int DisableSwapHash = Stats.Hash("DisableSwap");
    public static readonly int DisableSquadBuffsHash = Stats.Hash("DisableSquadBuffs");

    // Enemies
    public static readonly int EnemyHealthHash = Stats.Hash("EnemyHealth");
    /// <summary>
    /// Absent from DefenderStats, as is the rest of this group: although the stat is an enemy's,
    /// GetBuffList answers with the player's equipped buffs.
    /// </summary>
    public static readonly int VehicleHPHash = Stats.Hash("VehicleHP");
    public static readonly int VehicleATKHash = Stats.Hash("VehicleATK");
    public static readonly int MechHPHash = Stats.Hash("MechHP");
    public static readonly int MechATKHash = Stats.Hash("MechATK");
    public static readonly int EnemyROFHash = Stats.Hash("EnemyROF");
    public static readonly int EnemyFireChanceHash = Stats.Hash("EnemyFireChance");
    public static readonly int EnemyFireDelayHash = Stats.Hash("EnemyFireDelay");
    public static readonly int BombardmentHash = Stats.Hash("Bombardment");

    // The squad
    public static readonly int SquadHPHash = Stats.Hash("SquadHP");
    public static readonly int SquadROFHash = Stats.Hash("SquadROF");
    public static readonly int ClipSizeHash = Stats.Hash("ClipSize");
    public static readonly int AbilityClipSizeHash = Stats.Hash("AbilityClipSize");
    public static readonly int InfiniteAmmoHash = Stats.Hash("InfiniteAmmo");

    // What skills do
    public static readonly int AreaSquadHealthHash = Stats.Hash("AreaSquadHealth");
    public static readonly int SquadHealthHash = Stats.Hash("SquadHealth");
    public static readonly int DisableSkillsHash = Stats.Hash("DisableSkills");
    public static readonly int ResetSkillsHash = Stats.Hash("ResetSkills");
    public static readonly int ReviveSquadHash = Stats.Hash("ReviveSquad");
    public static readonly int OwnerHealthHash = Stats.Hash("OwnerHealth");

    // Missions and their tallies
    public static readonly int PVEMissionTimeHash = Stats.Hash("PVEMissionTime");
    public static readonly int TroopKillsHash = Stats.Hash("TroopKills");
    public static readonly int BuildingKillsHash = Stats.Hash("BuildingKills");
    public static readonly int MechKillsHash = Stats.Hash("MechKills");
    public static readonly int TroopDamageHash = Stats.Hash("TroopDamage");
    public static readonly int BuildingDamageHash = Stats.Hash("BuildingDamage");
    public static readonly int MechDamageHash = Stats.Hash("MechDamage");

    // Prices and times, which the server knows too
    public static readonly int BuildTimeHash = Stats.BuildTime;
    /// <summary>
    /// Taken from Stats and not hashed from a literal here, so this side cannot drift from the
    /// number defined there.
    /// </summary>
    public static readonly int BuildCostHash = Stats.BuildCost;
    public static readonly int ScoutCostHash = Stats.ScoutCost;
    public static readonly int ResearchCostHash = Stats.ResearchCost;
    public static readonly int ResearchTimeHash = Stats.ResearchTime;
    public static readonly int AmmoCostHash = Stats.AmmoCost;
    public static readonly int TroopDonateCostHash = Stats.TroopDonateCost;
    public static readonly int PromotionCostHash = Stats.PromotionCost;
    public static readonly int PromotionTimeHash = Stats.PromotionTime;
    public static readonly int XPBoostHash = Stats.XPBoost;

    // The tallies of one colour, by its name: "RED" gives the hash of "RedTroopKills"
    public static readonly Dictionary<string, int> AffinityTroopKillsHash = ByColour("TroopKills");
    /// <summary>
    /// Indexing with a colour that has no entry throws, and Undefined is given none, so check the
    /// element or use TryGetValue first.
    /// </summary>
    public static readonly Dictionary<string, int> AffinityTroopDamageHash = ByColour("TroopDamage");
    public static readonly Dictionary<string, int> AffinityBuildingKillsHash = ByColour("BuildingKills");
    public static readonly Dictionary<string, int> AffinityBuildingDamageHash = ByColour("BuildingDamage");
    public static readonly Dictionary<string, int> AffinityMechKillsHash = ByColour("MechKills");
    public static readonly Dictionary<string, int> AffinityMechDamageHash = ByColour("MechDamage");

    /// <summary>
    /// Membership decides whose buffs count. A defender's stat missing from here would silently be
    /// worked out from the player's buffs. The array copies the numbers when it is built: placed
    /// above BuildingHPHash it would hold 0 in that slot, and GetBuffList would no longer recognise
    /// the stat.
    /// </summary>
    static readonly int[] DefenderStats =
    [
        BuildingHPHash, BuildingATKHash, MinefieldAttackHash, BoosterEfficiencyHash, BoostTroopHash,
        BoostTroopRateHash, BoostTroopCountHash, DisableSuperweaponsHash, DisableSwapHash, DisableSquadBuffsHash,
    ];

    /// <summary>
    /// Keys come from ColourName and hashed names from ColourWord, so the two spellings must not be
    /// swapped. ToDictionary throws on a repeated key, so two elements sharing a ColourName would
    /// make the whole class fail to initialise.
    /// </summary>
    static Dictionary<string, int> ByColour(string stat) => Enum.GetValues<DamageElement>()
        .Where(element => element != DamageElement.Undefined)
        .ToDictionary(element => element.ColourName, element => Stats.Hash(element.ColourWord + stat));
}
