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

    readonly Entry[] entries = [];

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
        var count = Math.Max(def.Condition?.Length ?? 0, def.Effect?.Length ?? 0);
        ConditionSub = new string[count];
        EffectSub = new string[count];
        for (var i = 0; i < count; i++)
        {
            var condition = def.Condition?.ElementAtOrDefault(i) ?? "";
            if (!string.IsNullOrEmpty(equipCondition))
                condition = condition.Length == 0 ? equipCondition : $"{condition}&&{equipCondition}";

            ConditionSub[i] = Substitute(condition);
            EffectSub[i] = Substitute(def.Effect?.ElementAtOrDefault(i) ?? "");
        }

        entries =
        [
            .. def.StatHashes.Take(count)
                .Select((stat, i) => new Entry(stat, ConditionSub[i], EffectSub[i]))
                .Where(entry => entry.Effect.Length > 0),
        ];
    }

    /// <summary>Those that name a stat and have an effect, in their order.</summary>
    public ReadOnlySpan<Entry> Entries => entries;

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
        foreach (var entry in entries)
        {
            if (entry.Stat == stat && (entry.Condition.Length == 0 || holds(entry.Condition, state)))
                value = entry.Apply(value);
        }

        return MathF.Max(value, 0);
    }

    /// <summary>How much more damage of a colour the buff's entries on the stat deal, such as 0.09 for "ALL%+9".</summary>
    public float DamageShare(int stat, DamageElement element)
    {
        var share = 0f;
        foreach (var entry in entries)
        {
            if (entry.Stat == stat && entry.Effect.Split("%+") is [var colour, var percent]
                && (colour == "ALL" || colour == element.ColourName) && float.TryParse(percent, out var more))
                share += more / 100;
        }

        return share;
    }

    public override string ToString() =>
        string.Concat(
            ((object[])[FriendlyID, Source, .. ConditionSub, .. EffectSub, .. Variables]).Select(part => $"{part} : "));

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

    /// <summary>One change to one stat or kind of damage string.</summary>
    public sealed class Entry(int stat, string condition, string effect)
    {
        readonly float? number =
            float.TryParse(effect.AsSpan().Trim("#%"), out var parsed) && float.IsFinite(parsed) ? parsed : null;

        public int Stat => stat;

        /// <summary>Empty for always.</summary>
        public string Condition => condition;

        public string Effect => effect;

        /// <summary>"#3" sets the value, "25%" and "%25" raise it by a quarter, a plain number is added.</summary>
        public float Apply(float value) => effect switch
        {
            ['#', ..] => number,
            ['%', ..] or [.., '%'] => value * (number + 100) / 100,
            _ => value + number,
        } ?? value;
    }
}
