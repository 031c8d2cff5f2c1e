namespace Dravon;

/// <summary>The buffs that modify the figures of cards and characters.</summary>
public sealed class BuffManager : MonoSingletonAuto<BuffManager>
{
    public static readonly int BuildingATKHash = Stats.Hash("BuildingATK");
    public static readonly int BuildingHPHash = Stats.Hash("BuildingHP");
    public static readonly int MinefieldAttackHash = Stats.Hash("MinefieldAttack");
    public static readonly int SquadAttackHash = Stats.Hash("SquadAttack");
    public static readonly int SquadHPHash = Stats.Hash("SquadHP");
    public static readonly int VehicleATKHash = Stats.Hash("VehicleATK");
    public static readonly int VehicleHPHash = Stats.Hash("VehicleHP");
    public static readonly int BoosterEfficiencyHash = Stats.Hash("BoosterEfficiency");
    public static readonly int BoostTroopCountHash = Stats.Hash("BoostTroopCount");
    public static readonly int BoostTroopHash = Stats.Hash("BoostTroop");
    public static readonly int BoostTroopRateHash = Stats.Hash("BoostTroopRate");
    public static readonly int MechATKHash = Stats.Hash("MechATK");
    public static readonly int MechHPHash = Stats.Hash("MechHP");

    /// <summary>Empty until the boot has read their file.</summary>
    public BuffCatalog Definitions { get; private set; } = new();

    public BuffDefinition? GetGeneralBuff(string? buffID) => Definitions.Find(buffID);

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestDataFile(BuffCatalog.FileName, json => Definitions = BuffCatalog.Parse(json));

    /// <param name="forceOwn">For a defender's stat, use the player's own buffs and not the opponent's.</param>
    public float ModifyStat(
        float value, int stat, bool flash, DamageReceiver? receiver, bool forceOwn, BuildingController? building,
        EquippedBuff.SourceType sources) =>
        ProfileManager.Instance.Rules.ModifyStat(value, stat);

    public string ModifyDamageString(
        string damage, int modifyType, DamageHandlerBase handler, bool forceOwn, BuildingController? building,
        EquippedBuff.SourceType sources) =>
        damage;

    public bool CheckStatCondition(string condition, DamageReceiver? receiver) => true;

    public void RefreshFrontendBuffs()
    {
    }
}
