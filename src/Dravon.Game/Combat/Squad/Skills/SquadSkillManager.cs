using static Dravon.EquippedSkill;

namespace Dravon;

/// <summary>The skills of the squad's members: who has which, when each may fire, and how long it runs.</summary>
public sealed partial class SquadSkillManager : MonoSingletonAuto<SquadSkillManager>
{
    /// <summary>A stat that is a switch is on above this.</summary>
    const float StatIsOnAbove = 50;

    /// <summary>The player has asked for a reload; the active member's reload action takes it up.</summary>
    [Runtime] public bool ManualReloadRequested;

    readonly List<EquippedSkill> equippedSkills = [];
    Dictionary<string, SquadSkillDefinition> squadSkillDefs = [];

    /// <summary>In this mission, all skills together.</summary>
    public int SkillsUsedCount { get; private set; }

    /// <summary>An attack strikes all who stand before the building. One within an area does not.</summary>
    public bool SweepsThePlace
    {
        get
        {
            foreach (var skill in equippedSkills)
            {
                if (skill is { IsRunning: true, Def: { Tense: "active", AttackScale: > 0 } })
                    return true;
            }

            return false;
        }
    }

    static SquadController Squad => SquadController.Instance;

    protected override void OnCreate()
    {
        EventManager.AddListener("OnLevelReady", (_, _) =>
        {
            EquipSquadSkills(MissionManager.Instance.SelectedSquadCards);
            UpdateSkillEffects();
        });
        EventManager.AddListener("OnLevelExit", (_, _) => equippedSkills.Clear()); // they know their last targets
    }

    protected override void OnStep()
    {
        foreach (var skill in equippedSkills)
        {
            if (skill.IsRunning)
                Advance(skill);
            else if (skill.CooldownTimer > 0)
                skill.CooldownTimer -= Clock.Delta;
            else if (skill is { Trigger: TriggerCondition.OnSquadHealth, HasUsesLeft: true } && !Squad.GetForceKillSquad()
                && Squad.GetSquadMemberHealthPercent(skill.OwnerKey) <= skill.TriggerConditionValue)
                ActivateSkill(skill);
        }
    }

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<ListSquadSkillDefinition>(
        "SquadSkills.JSON",
        file => squadSkillDefs = file.FirstBy(skill => skill.FriendlyID));

    public SquadSkillDefinition? GetSkillDef(string? fid) => squadSkillDefs.GetValueOrDefault(fid ?? "");

    /// <summary>Replaces all skills by those of these members, each in its owner's slot.</summary>
    public void EquipSquadSkills(IEnumerable<MetaCard> squadCards)
    {
        equippedSkills.Clear();
        foreach (var (slot, card) in squadCards.Index())
        {
            if (GetSkillDef(card.Skill) is { } def)
                equippedSkills.Add(new EquippedSkill(def, AttackOf(card), card.IID, slot));
        }

        SkillsUsedCount = 0;
    }

    public EquippedSkill? GetEquippedSkill(int slot)
    {
        foreach (var skill in equippedSkills)
        {
            if (skill.HudSlot == slot)
                return skill;
        }

        return null;
    }

    public EquippedSkill? SkillByName(string skillID) => equippedSkills.Find(skill => skill.FriendlyID == skillID);

    /// <summary>The skill that has placed this object, or its parent.</summary>
    public EquippedSkill? TimelineToSkill(SceneObject? part) => part == null ? null : equippedSkills.Find(
        skill => skill.Timeline != null && (skill.Timeline == part || skill.Timeline == part.Transform.Parent.Alive?.Host));

    public bool CanActivateSkillButton(int slot)
    {
        if (GetEquippedSkill(slot) is not { CooldownTimer: <= 0, HasUsesLeft: true, Trigger: TriggerCondition.None } skill)
            return false;

        var building = DravonGameController.Instance.GetActiveBuilding(nullIfDestroyed: true);
        if (BuffManager.Instance.ModifyStat(0, BuffManager.DisableSuperweaponsHash, building: building) > StatIsOnAbove)
            return false;
        if (skill.NeedsOwnerInField)
            return OwnerIsInField(skill);
        if ((skill.Has(BuffManager.ReviveSquadHash) && !Squad.GetSquad().Exists(HasFallen))
            || (skill.Has(BuffManager.SquadHealthHash) && !Squad.GetSquad().Exists(IsHurt)))
            return false;
        return skill.IsRunning == skill.IsSwitch;
    }

    /// <returns>Whether the slot's skill has fired.</returns>
    public bool ActivateSkillButton(int slot) => CanActivateSkillButton(slot) && ActivateSkill(GetEquippedSkill(slot)!);

    /// <summary>Sets off the skills that wait for a new fight, however often they have been used.</summary>
    public void OnNewCoverPoint()
    {
        foreach (var skill in equippedSkills)
        {
            if (skill is { CooldownTimer: <= 0, Trigger: TriggerCondition.OnCoverPoint }
                && Squad.IsSquadAliveAndSkilled(skill.OwnerKey) && (!skill.NeedsOwnerInField || OwnerIsInField(skill)))
                ActivateSkill(skill);
        }
    }

    public void ClearAllSkills()
    {
        foreach (var skill in equippedSkills)
        {
            if (!skill.IsRunning)
                continue;

            (skill.DurationTimer, skill.CooldownTimer) = (0, 0);
            KillEffects(skill);
        }
    }

    public bool IsAlternateFireActive(int slot) => GetEquippedSkill(slot) is { SwitchActive: true };

    /// <param name="skillID">A skill, which must run; or a stat that a passive buff of the active member changes.</param>
    /// <param name="skipUseCountCheck">The stat counts also when its skill is used up.</param>
    /// <param name="buffActiveCheck">The stat does not count while the building denies the member his skills.</param>
    public bool IsSkillActive(string skillID, bool skipUseCountCheck = false, bool buffActiveCheck = false)
    {
        foreach (var skill in equippedSkills)
        {
            // Two members may have the same skill, so one that rests does not settle it.
            if (skill.FriendlyID == skillID ? skill.IsRunning : Provides(skill))
                return true;
        }

        return false;

        bool Provides(EquippedSkill skill) => Modifies(skill, skillID) && (skipUseCountCheck || skill.HasUsesLeft)
            && (buffActiveCheck ? Squad.IsSquadActiveAndSkilled(skill.OwnerKey) : Squad.IsSquadActive(skill.OwnerKey));
    }

    /// <summary>Whether this member's own skill of that id runs.</summary>
    public bool IsSkillActive(string skillID, SceneObject mainPlayer) =>
        mainPlayer.Get<EnemyBaseController>().Alive?.MetaCard is { } card
        && equippedSkills.Find(skill => skill.OwnerID == card.IID && skill.FriendlyID == skillID) is { IsRunning: true };

    /// <summary>Spends one use of the active member's passive skill that provides this stat.</summary>
    public void ConsumeSkill(string skillID) => equippedSkills
        .Find(skill => skill is { Def.Tense: "passiveThis", HasUsesLeft: true }
            && Squad.IsSquadActive(skill.OwnerKey) && Modifies(skill, skillID))
        ?.UsedCount += 1;

    /// <summary>
    /// Whether the squad's leader stands in the skill's area; without a leader, whether the hit lands there.
    /// </summary>
    public bool IsInSkillArea(DamageHandlerBase handler, string skillID)
    {
        var position = Squad.GetActiveSquadMember().Alive?.Transform.Position ?? handler.Position;
        return BuffManager.Instance.IsInBuffArea(skillID, position) != null;
    }

    static float AttackOf(MetaCard card)
    {
        var definitions = CardDefinitionManager.Instance;
        return definitions.CardDefinition<SquadCardDefinition>(card.FID) is { } member
            ? member.GetATK(card, definitions.CardDefinition<SquadCardDefinition>(member.BaseDefinitionFriendlyID))
            : 0;
    }

    static bool OwnerIsInField(EquippedSkill skill) => Squad.GetActiveSquadMember().Alive?.MetaCard?.IID == skill.OwnerID;

    static bool Modifies(EquippedSkill skill, string stat)
    {
        foreach (var buff in skill.Def.PassiveBuffs)
        {
            if (BuffManager.Instance.GetGeneralBuff(buff)?.ModifyStat?.Contains(stat) == true)
                return true;
        }

        return false;
    }

    void Advance(EquippedSkill skill)
    {
        if (!skill.IsSwitch || skill.SwitchActive)
            skill.DurationTimer -= Clock.Delta;
        if (!skill.IsRunning)
        {
            KillEffects(skill);
            return;
        }

        skill.FindIndividualEffects();
        if (skill.ExtraEffects.Length > 0)
            skill.KeepEffectsOn(ApplyLastingEffects(skill));
        else if (skill.IndividualEffectPrefabs.Count > 0)
            skill.DoIndividualEffects();
    }

    void KillEffects(EquippedSkill skill)
    {
        skill.KillIndividualEffects();
        skill.IndividualEffectPrefabs.Clear();
        skill.SwitchActive = false;
        if (skill.IsArea)
            BuffManager.Instance.RemoveBuffArea(skill.Def);
        UpdateSkillEffects();
    }

    sealed class ListSquadSkillDefinition : DataList<SquadSkillDefinition>;
}
