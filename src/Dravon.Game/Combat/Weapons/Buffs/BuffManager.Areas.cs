namespace Dravon;

public sealed partial class BuffManager
{
    /// <summary>How long areas and shields are authored to last; their clocks stretch that to the skill.</summary>
    public const float AuthoredEffectSeconds = 15;

    readonly List<BuffArea> buffAreas = [];

    /// <summary>Lays the skill's area at the feet of the member who leads the squad.</summary>
    public void CreateBuffArea(SquadSkillDefinition skill)
    {
        if (SquadController.Instance.GetActiveSquadMember().Alive?.Transform.Alive is not { } leader
            || BuffArea.Parse(skill.FriendlyID, skill.AreaType, leader.Position) is not { } area)
            return;

        buffAreas.Add(area);
        if (GameResourceHolder.Instance.Alive?.GetReferencedSpecialAttackPrefab(skill.AreaPrefab).Alive is { } template)
            area.Effect = SceneManager.ObjectPools?.Instantiate(template, leader.Position, leader.Rotation);
        if (area.Effect == null)
            return;

        area.Effect.Below<MaterialColorTintMessage>().Alive?.SetElement(skill.DamageElement);
        area.Effect.Transform.LocalScale = new Vector3(area.Size1, 1, area.Size2);
        if (skill.Duration > 0)
            area.Effect.Below<TimeModifier>().Alive?.TimeScale = AuthoredEffectSeconds / skill.Duration;
    }

    /// <summary>Takes away the oldest area of the skill.</summary>
    public void RemoveBuffArea(SquadSkillDefinition skill)
    {
        var index = buffAreas.FindIndex(area => area.BuffID == skill.FriendlyID);
        if (index < 0)
            return;

        Pooled.Release(buffAreas[index].Effect);
        buffAreas.RemoveAt(index);
    }

    public BuffArea? IsInBuffArea(string skillID, Vector3 position)
    {
        foreach (var area in buffAreas)
        {
            if (area.BuffID == skillID && area.Contains(position))
                return area;
        }

        return null;
    }
}
