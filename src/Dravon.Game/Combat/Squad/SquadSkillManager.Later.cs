namespace Dravon;

public sealed partial class SquadSkillManager
{
    // Later: the skill of the member in this slot.
    public EquippedSkill? GetEquippedSkill(int slot) => null;

    // Later: whether the slot's skill has rested, has uses left and is not barred.
    public EquippedSkill? TimelineToSkill(SceneObject? timeline) => null;

    public bool BombardmentSuppressed(DamageElement colour) => false;

    public bool CanActivateSkillButton(int slot) => false;

    // Later: fires the slot's skill if it may, and says whether it did.
    public bool ActivateSkillButton(int slot) => false;

    // Later: whether a skill, or a stat of a passive skill's buff, is in force.
    public bool IsSkillActive(string skillID, bool skipUseCountCheck, bool buffActiveCheck) => false;

    // Later: spends one use of the passive skill that provides this stat.
    public void ConsumeSkill(string skillID)
    {
    }

    // Later: by which factor the skills slow the patterns of such enemies down.
    public float GetROF(DamageElement element, Weapon.OwnerType enemyType) => 1;

    // Later: the share of their bullets that the skills let leave.
    public float GetFireChance(DamageElement element, Weapon.OwnerType enemyType) => 1;

    public void EquipSquadSkills(IReadOnlyList<MetaCard> squadCards)
    {
        // Later: gives each member's skill its slot.
    }
}
