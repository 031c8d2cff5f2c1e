namespace Dravon;

/// <summary>A special ability that a member of the squad brings into a mission. Times are in seconds.</summary>
public sealed class SquadSkillDefinition
{
    public string FriendlyID = "", Category = "";

    /// <summary>In one mission; 0 for no limit.</summary>
    public int Uses;

    public float Duration, Cooldown;

    /// <summary>"active", "activeThis", "activeSwitch", "area", "passive", "passiveThis" or "passiveAlive".</summary>
    public string Tense = "";

    /// <summary>
    /// Empty for a skill with a button; else "OnCoverPoint", or "OnSquadHealth&lt;" and a percentage.
    /// </summary>
    public string TriggerCondition = "";

    /// <summary>"currentSquad" if its owner must lead the squad.</summary>
    public string ActivationCondition = "";

    public string DamageElement = "";
    public string[] ActiveBuffs = [], PassiveBuffs = [], PassiveThisBuffs = [];

    /// <summary>One for each buff: the passive ones first, then those for the owner alone, then the active.</summary>
    public float[] BuffValues = [];

    /// <summary>Its damage, as a multiple of its owner's attack.</summary>
    public float AttackScale;

    /// <summary>Condition i decides whether effect i changes the repeated damage.</summary>
    public string[] Conditions = [], Effects = [];

    /// <summary>Any of "enemy", "building" and "squad".</summary>
    public string[] Targets = [];

    /// <summary>The special attack that appears, and the one that lends its icon if none does.</summary>
    [RefersTo(NameKind.SpecialAttack)] public string EffectName = "", IconRef = "";

    /// <summary>The special attacks that sit on each target.</summary>
    [RefersTo(NameKind.SpecialAttack)] public string[] IndividualEffectNames = [];

    /// <summary>Names with an optional number, like "SquadHealth:30".</summary>
    public string[] ExtraEffects = [];

    public int RepeatDamageCount;
    public float RepeatDamageInterval;

    /// <summary>The special attack that shows the area.</summary>
    [RefersTo(NameKind.SpecialAttack)] public string AreaPrefab = "";

    /// <summary>The area's shape: "circle:5", "square:4:2".</summary>
    public string AreaType = "";
}
