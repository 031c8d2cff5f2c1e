namespace Dravon.Cards;

/// <summary>A buff at work: its definition with the values filled in.</summary>
public sealed class EquippedBuff
{
    [Flags]
    public enum SourceType
    {
        None = 0,
        HeroAttribute = 1,
        BoosterBuilding = 4,
        GeneralSkill = 8,
        SpecialAttack = 16,
        SquadPassiveSkill = 32,
        BarrackSkill = 64,
        Test = 512,
        All = 65535,
    }

    /// <param name="def">Null for an id that nothing defines: such a buff changes nothing.</param>
    /// <param name="values">Null for the definition's own.</param>
    /// <param name="equipCondition">Must hold besides each entry's own condition.</param>
    public EquippedBuff(
        string friendlyID, BuffDefinition? def, float[]? values, string? equipCondition, SourceType source,
        bool overloaded = false)
    {
        (FriendlyID, Def, Source, Overloaded) = (friendlyID, def, source, overloaded);
        if (def == null)
            return;

        Variables = values ?? def.Values ?? [];
        var entries = Math.Max(def.Condition?.Length ?? 0, def.Effect?.Length ?? 0);
        ConditionSub = new string[entries];
        EffectSub = new string[entries];
        for (var i = 0; i < entries; i++)
        {
            var condition = def.Condition?.ElementAtOrDefault(i) ?? "";
            if (!string.IsNullOrEmpty(equipCondition))
                condition = condition.Length == 0 ? equipCondition : $"{condition}&&{equipCondition}";

            ConditionSub[i] = Substitute(condition);
            EffectSub[i] = Substitute(def.Effect?.ElementAtOrDefault(i) ?? "");
        }
    }

    public string FriendlyID { get; }

    public BuffDefinition? Def { get; }

    public float[] Variables { get; } = [];

    public string[] ConditionSub { get; } = [];

    public string[] EffectSub { get; } = [];

    public bool Overloaded { get; set; }

    public SourceType Source { get; }

    /// <summary>The value after the entries on this stat that have no condition.</summary>
    public float Modify(float value, int stat) => Modify(value, stat, 0, static (_, _) => false);

    /// <summary>The value after this buff's entries on the stat, in their order, and never below 0.</summary>
    /// <param name="holds">Tests an entry's condition; it gets the state, so that it need not capture anything.</param>
    public float Modify<TState>(float value, int stat, TState state, Func<string, TState, bool> holds)
    {
        var stats = Def?.StatHashes ?? [];
        for (var i = 0; i < stats.Length && i < EffectSub.Length; i++)
        {
            if (stats[i] == stat && EffectSub[i].Length > 0
                && (ConditionSub[i].Length == 0 || holds(ConditionSub[i], state)))
                value = Apply(EffectSub[i], value);
        }

        return MathF.Max(value, 0);
    }

    public override string ToString() =>
        string.Concat(
            ((object[])[FriendlyID, Source, .. ConditionSub, .. EffectSub, .. Variables]).Select(part => $"{part} : "));

    /// <summary>"#3" sets the value, "25%" and "%25" raise it by a quarter, a plain number is added.</summary>
    static float Apply(ReadOnlySpan<char> effect, float value)
    {
        if (!float.TryParse(effect.Trim("#%"), out var number))
            return value;

        return effect switch
        {
            ['#', ..] => number,
            ['%', ..] or [.., '%'] => value * (number + 100) / 100,
            _ => value + number,
        };
    }

    string Substitute(string text)
    {
        for (var j = 0; j < Variables.Length; j++)
        {
            var number = Variables[j].ToString("G7");
            if (Variables[j] < 0)
                text = text.Replace($"+[{j}]", number);
            text = text.Replace($"[{j}]", number);
        }

        return text;
    }
}
