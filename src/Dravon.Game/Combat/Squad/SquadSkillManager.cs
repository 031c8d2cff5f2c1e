namespace Dravon;

/// <summary>The skills of the squad's members.</summary>
public sealed partial class SquadSkillManager : MonoSingletonAuto<SquadSkillManager>
{
    Dictionary<string, SquadSkillDefinition> skillDefs = [];

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestRecords<ListSquadSkillDefinition>(
        "SquadSkills.JSON",
        file => skillDefs = file.FirstBy(skill => skill.FriendlyID));

    public SquadSkillDefinition? GetSkillDef(string? fid) => skillDefs.GetValueOrDefault(fid ?? "");

    /// <summary>No skill runs outside a fight.</summary>
    public bool IsSkillActive(string skillID) => false;

    /// <summary>
    /// Whether the squad's leader stands in the skill's area; without a leader, whether the hit lands there.
    /// </summary>
    public bool IsInSkillArea(DamageHandlerBase handler, string skillID)
    {
        var position = SquadController.Instance.GetActiveSquadMember().Alive?.Transform.Position ?? handler.Position;
        return BuffManager.Instance.IsInBuffArea(skillID, position) != null;
    }

    // Later: counts the skills that the mission has used.
    public int SkillsUsedCount => 0;

    public void OnNewCoverPoint()
    {
        // Later: sets off the skills that wait for a new fight.
    }

    public void UpdateSkillEffects()
    {
        // Later: moves the effects of running skills to the building under attack.
    }

    public void ClearAllSkills()
    {
    }

    sealed class ListSquadSkillDefinition : DataList<SquadSkillDefinition>;
}
