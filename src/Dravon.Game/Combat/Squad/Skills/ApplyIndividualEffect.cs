namespace Dravon;

/// <summary>A part of a skill's effect that tells the skill what to hang on its targets.</summary>
public sealed class ApplyIndividualEffect : Script
{
    public SceneObject? IndividualEffect;

    /// <summary>For one that does not lie directly in the skill's effect, or is on before that is placed.</summary>
    public string SkillName = "";

    EquippedSkill? skill;

    protected override void OnEnabled() =>
        skill = SquadSkillManager.Instance.TimelineToSkill(Host) ?? SquadSkillManager.Instance.SkillByName(SkillName);

    protected override void OnStep()
    {
        if (IndividualEffect != null && skill is { IndividualEffectPrefabs: [] templates })
            templates.Add(IndividualEffect);
    }
}
