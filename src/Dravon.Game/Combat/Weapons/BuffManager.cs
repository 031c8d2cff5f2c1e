using static Dravon.Cards.EquippedBuff;

namespace Dravon;

/// <summary>The buffs at work on either side. Every figure that a buff may change passes through here.</summary>
public sealed partial class BuffManager : MonoSingletonAuto<BuffManager>
{
    readonly List<EquippedBuff> equippedGeneralBuffs = [];
    readonly List<EquippedBuff> opponentBuffs = [];

    /// <summary>Empty until the boot has read their file.</summary>
    public BuffCatalog Definitions { get; set; } = new();

    protected override void OnCreate()
    {
        EventManager.AddListener("OnLevelLoadBegin", (_, _) => OnLevelLoadBegin());
        EventManager.AddListener("OnLevelReady", (_, _) => OnLevelReady());
        EventManager.AddListener("OnLevelExit", (_, _) => RefreshFrontendBuffs());
    }

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<ListBuffDefinition>(
        BuffCatalog.FileName,
        file => Definitions = new BuffCatalog(file.Data));

    public BuffDefinition? GetGeneralBuff(string? buffID) => Definitions.Find(buffID);

    /// <summary>Between missions only the player's own skills count. Call it when they may have changed.</summary>
    public void RefreshFrontendBuffs()
    {
        equippedGeneralBuffs.Clear();
        buffAreas.Clear();
        equippedGeneralBuffs.AddRange(BuildHeroBuffs(ProfileManager.Instance.AttributeCards));
    }

    /// <summary>Equips all that the player's side carries into a mission.</summary>
    /// <param name="forceAlive">Buffs that would end with their owner's life last for good.</param>
    public void EquipLevelBuffs(IEnumerable<MetaCard> squadCards, bool forceAlive)
    {
        MissionManager.Instance.ClearAbilityUsedList();
        RefreshFrontendBuffs();
        foreach (var buff in BuildSquadBuffs(squadCards, forceAlive))
            Equip(buff, isAbility: buff.Source == SourceType.SquadPassiveSkill);
    }

    /// <param name="cards">Of these the attributes count; null for an opponent without buffs.</param>
    public void SetupOpponentBuffCards(IEnumerable<MetaCard>? cards)
    {
        opponentBuffs.Clear();
        opponentBuffs.AddRange(BuildOpponentBuffs(cards ?? []));
    }

    public void EquipOpponentBuff(string buffID, float[]? values, SourceType source) =>
        opponentBuffs.Add(CreateOpponentBuff(buffID, values, source));

    public void EquipGeneralBuff(string buffID)
    {
        if (CreateGeneralBuff(buffID) is { } buff)
            Equip(buff, isAbility: false);
    }

    public void EquipHeroItemBuff(
        string buffID, float[]? values, SourceType source, float goldBoost = 0, string? skillID = null,
        bool inArea = false, MetaID? squadID = null) =>
        Equip(CreateHeroItemBuff(buffID, values, source, goldBoost, skillID, inArea, squadID), isAbility: false);

    public void EquipSquadPassiveThisBuff(string buffID, float[]? values, MetaID squadID) =>
        Equip(CreateSquadPassiveThisBuff(buffID, values, squadID), isAbility: true);

    public void EquipSquadPassiveBuff(string buffID, float[]? values, MetaID? squadID, SourceType source) =>
        Equip(CreateSquadPassiveBuff(buffID, values, source), isAbility: squadID != null);

    public void EquipSquadPassiveAliveBuff(string buffID, float[]? values, MetaID squadID) =>
        Equip(CreateSquadPassiveAliveBuff(buffID, values, squadID), isAbility: true);

    /// <summary>Takes off the own side's buffs of exactly this source.</summary>
    public void RemoveBuffs(SourceType source) => equippedGeneralBuffs.RemoveAll(buff => buff.Source == source);

    public void LogBuffs()
    {
        Write("EQUIPPED GENERAL BUFFS", equippedGeneralBuffs);
        Write("OPPONENT BUFFS", opponentBuffs);

        static void Write(string title, List<EquippedBuff> buffs)
        {
            Log.Error($"[BUFF] {title}");
            buffs.ForEach(buff => Log.Error($"[BUFF] {buff}"));
        }
    }

    void Equip(EquippedBuff buff, bool isAbility)
    {
        equippedGeneralBuffs.Add(buff);
        if (isAbility)
            MissionManager.Instance.RegisterAbilityUsed(buff.FriendlyID);
    }

    void OnLevelReady() => EquipLevelBuffs(MissionManager.Instance.SelectedSquadCards, forceAlive: false);

    void OnLevelLoadBegin()
    {
        if (PVPManager.Instance.PVPSessionContext is { } session)
        {
            if (session.ProfilePeek?.Cards is { } cards)
                SetupOpponentBuffCards(cards);
            return;
        }

        var mission = MissionManager.ActiveMissionInstance;
        SetupOpponentBuffCards(
            mission is { IsLocalBaseTestMission: true } ? ProfileManager.Instance.GetCards() : mission?.IslandCards?.Attributes);
    }

    sealed class ListBuffDefinition : DataList<BuffDefinition>;
}
