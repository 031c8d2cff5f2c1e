namespace Dravon;

/// <summary>One member's skill during a mission.</summary>
public sealed class EquippedSkill(SquadSkillDefinition def)
{
    /// <summary>What is left of its running and of its rest.</summary>
    public float DurationTimer, CooldownTimer;

    public int UsedCount;

    /// <summary>A skill that is a switch is on.</summary>
    public bool SwitchActive;

    /// <summary>The attack of its owner when it was equipped.</summary>
    public float SquadAttack;

    public bool IncludeSkillDefScale = true;

    public SquadSkillDefinition Def => def;
}
