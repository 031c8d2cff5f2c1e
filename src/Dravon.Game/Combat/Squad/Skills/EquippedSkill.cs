namespace Dravon;

/// <summary>One member's skill during a mission.</summary>
public sealed partial class EquippedSkill
{
    public enum TriggerCondition
    {
        None,
        OnCoverPoint,
        OnSquadHealth,
    }

    /// <summary>What is left of its running, and of the rest that follows.</summary>
    public float DurationTimer, CooldownTimer;

    public int UsedCount;

    /// <summary>A skill that is a switch is on.</summary>
    public bool SwitchActive;

    /// <summary>What its latest use has placed at the building.</summary>
    public SceneObject? Timeline;

    public EquippedSkill(SquadSkillDefinition def, float attack, MetaID ownerID, int hudSlot)
    {
        (Def, SquadAttack, OwnerID, HudSlot) = (def, attack, ownerID, hudSlot);
        if (float.TryParse(def.TriggerCondition.After("OnSquadHealth<"), out var threshold))
            (Trigger, TriggerConditionValue) = (TriggerCondition.OnSquadHealth, threshold);
        else if (def.TriggerCondition.Contains("OnCoverPoint"))
            Trigger = TriggerCondition.OnCoverPoint;

        ExtraEffects = Array.ConvertAll(def.ExtraEffects, ExtraEffect.Parse);
        if (IsSwitch)
            DurationTimer = def.Duration;
        if (def is { RepeatDamageCount: > 0, RepeatDamageInterval: <= 0 })
            Log.Error($"{def.FriendlyID} repeats its damage without an interval, so it deals none");
    }

    public SquadSkillDefinition Def { get; }

    public string FriendlyID => Def.FriendlyID;

    /// <summary>The attack of its owner when it was equipped.</summary>
    public float SquadAttack { get; }

    /// <summary>Its owner's card.</summary>
    public MetaID OwnerID { get; }

    /// <summary>The same, as the squad's controller asks for it.</summary>
    public string OwnerKey => OwnerID.ID ?? "";

    /// <summary>Its owner's place in the squad.</summary>
    public int HudSlot { get; }

    public TriggerCondition Trigger { get; }

    /// <summary>The owner's health, in per cent, at which it fires by itself.</summary>
    public float TriggerConditionValue { get; }

    public ExtraEffect[] ExtraEffects { get; }

    /// <summary>A switch runs, on or off, until its time is spent.</summary>
    public bool IsRunning => DurationTimer > 0;

    public bool HasUsesLeft => Def.Uses == 0 || UsedCount < Def.Uses;

    public bool IsSwitch => Def.Tense == "activeSwitch";

    public bool IsArea => Def.Tense == "area";

    public bool NeedsOwnerInField => Def.ActivationCondition == "currentSquad";

    public bool Has(int extraEffect)
    {
        foreach (var extra in ExtraEffects)
        {
            if (extra.Name == extraEffect)
                return true;
        }

        return false;
    }

    /// <param name="Name">A hash, like <see cref="BuffManager.SquadHealthHash"/>.</param>
    public readonly record struct ExtraEffect(int Name, float Value)
    {
        /// <param name="entry">"SquadHealth:30". Anything but a whole number counts as 0.</param>
        public static ExtraEffect Parse(string entry)
        {
            var pieces = entry.Split(':');
            return new(Stats.Hash(pieces[0]), int.TryParse(pieces.ElementAtOrDefault(1), out var value) ? value : 0);
        }
    }
}
