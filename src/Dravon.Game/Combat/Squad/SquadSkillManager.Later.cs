namespace Dravon;

public sealed partial class SquadSkillManager
{
    // Later: the skill of the member in this slot.
    public EquippedSkill? GetEquippedSkill(int slot) => null;

    // Later: whether the slot's skill has rested, has uses left and is not barred.
    public EquippedSkill? TimelineToSkill(SceneObject? timeline) => null;

    public bool CanActivateSkillButton(int slot) => false;

    // Later: fires the slot's skill if it may, and says whether it did.
    public bool ActivateSkillButton(int slot) => false;
}
