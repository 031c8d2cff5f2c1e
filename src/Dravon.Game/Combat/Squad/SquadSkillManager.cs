namespace Dravon;

/// <summary>The skills of squad members.</summary>
public sealed partial class SquadSkillManager : MonoSingletonAuto<SquadSkillManager>
{
    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("SquadSkills.JSON", _ => { });

    public void ClearAllSkills()
    {
    }
}
