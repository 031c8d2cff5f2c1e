/*
 * Keeps the pieces of damage text that count only under conditions, together with the last result
 * of each test. Pieces are added first, then parsed once into changes and switched keys.
 * UpdateConditions tests them before a shot and UpdateKeyConditions when the hit lands;
 * GetConditionalModifaction and HasConditionalKey then only read the stored results. A condition
 * that no test has reached counts as not met, and a result stays until the next test of its kind,
 * so test before reading.
 */
namespace Dravon;

public abstract partial class DamageHandlerBase
{
    /// <summary>Spelled as the conditions of buffs spell them.</summary>
    public enum ConditionType
    {
        None,
        HP,
        Shotnum,
        Rand,
        HpChance,
        KeyActive,
        attackerElement,
        receiverElement,
        _ON,
        SkillActive,
        BoosterActive,
        SquadAlive,
        SquadActive,
        Rank,
        AreaActive,
        Rarity,
    }

    public enum ConditionComparison
    {
        None,
        Equals,
        LessThan,
        GreatherThan,
        NotEqual,
        Modulus,
        EqualsString,
    }

    public List<ConditionalSubString> Conditions { get; } = [];

    /// <summary>
    /// The list is kept, not copied: tests write their results into the caller's own condition
    /// objects, so handlers given the same list share them.
    /// </summary>
    public void AddConditionList(List<DamageCondition> conditions, string damageString, string friendlyID) =>
        Conditions.Add(new ConditionalSubString(conditions, damageString, friendlyID));

    /// <summary>Once for each handler, after its own parse: a second call doubles every change.</summary>
    public void ParseConditionStrings()
    {
        foreach (var subString in Conditions)
            ParseConditionalAttack(subString);
    }

    public static void ParseConditionalAttack(ConditionalSubString subString)
    {
        // The parsed text comes from a cache and is shared by all who use the same text, so it is
        // only read here; changes go into the piece's own dictionaries.
        var parsed = Dravon.DamageString.OfAttacker(subString.ConditionDamageString);
        subString.ActiveKeys.Clear();
        foreach (var key in parsed.SwitchedKeys)
            subString.ActiveKeys[key] = true;

        foreach (var (key, op, value, switchesKeyOn) in parsed.Modifiers)
        {
            // Changes to one key gather in one record: "RED%+50 RED#+10" gives a factor of 1.5 and
            // 10 to add.
            ModifyValues.Change(subString.ModifyProperties, key, op, value);
            // Capitals matter: "RED%+50" also switches RED on while the piece holds, "red%+50"
            // only changes its damage.
            if (switchesKeyOn)
                subString.ActiveKeys[key] = true;
        }
    }

    /// <summary>Tests all conditions of the type against the value. For chance, a negative value draws one.</summary>
    public void SetConditionProperty(ConditionType type, float value)
    {
        foreach (var subString in Conditions)
        {
            foreach (var condition in subString.Conditions)
            {
                if (condition.ConditionType != type)
                    continue;

                // The draw replaces the parameter, so all Rand conditions of this call test the
                // same number: at 25, LessThan 30 holds and GreatherThan 30 fails.
                if (type == ConditionType.Rand && value < 0)
                    value = Rng.Range(0f, 100f);
                // HpChance needs a second draw of 50 or more, made separately for each condition
                // and only once the health itself is accepted.
                condition.ConditionSatisfied =
                    condition.Accepts(value) && (type != ConditionType.HpChance || Rng.Range(0f, 100f) >= 50);
            }
        }
    }

    /// <summary>Tests what can be known before a shot leaves.</summary>
    /// <param name="shotNumber">Counted from 0.</param>
    /// <param name="rank">0 for that of the active squad member.</param>
    /// <param name="rarity">-1 for that of the active squad member.</param>
    /// <param name="forcedRandom">-1 to draw a number.</param>
    public void UpdateConditions(int shotNumber, Vector3 position, int rank, int rarity, float forcedRandom)
    {
        // Stored before the early return, so that a handler without conditions gets its position
        // too.
        Position = position;
        if (Conditions.Count == 0)
            return;

        // Conditions count shots from 1: Modulus 3 holds for shotNumber 2, 5 and 8.
        SetConditionProperty(ConditionType.Shotnum, shotNumber + 1);
        SetConditionProperty(ConditionType.Rand, forcedRandom);

        var member = SquadController.Instance.GetActiveSquadMember();
        // Without health to read, or with a maximum of 0, the member counts as unhurt, so LessThan
        // 50 fails and nothing is divided by 0.
        var healthPercent = member.Alive?.Get<Health>().Alive is { MaxHealth: > 0 } health
            ? health.GetHealth() * 100 / health.MaxHealth
            : 100;
        // Only the marker values 0 and -1 give way to the card's; without a card they are tested
        // as they are.
        if (ProfileManager.Instance.Rules.Definition<SquadCardDefinition>(member.Alive?.MetaCard) is { } card)
            (rank, rarity) = (rank == 0 ? card.Rank : rank, rarity == -1 ? card.RarityInt : rarity);

        SetConditionProperty(ConditionType.Rank, rank);
        SetConditionProperty(ConditionType.HP, healthPercent);
        SetConditionProperty(ConditionType.HpChance, healthPercent);
        SetConditionProperty(ConditionType.Rarity, rarity);
    }

    /// <summary>Tests what is known only when the hit lands.</summary>
    public void UpdateKeyConditions(DamageHandlerBase other)
    {
        foreach (var subString in Conditions)
        {
            // Null keeps the earlier result, so number tests made before the shot survive. A
            // KeyActive test may read keys switched by other pieces: new results from those
            // earlier in the list, previous ones from those later.
            foreach (var condition in subString.Conditions)
                condition.ConditionSatisfied = TestByKey(condition, other) ?? condition.ConditionSatisfied;
        }
    }

    /// <summary>What the conditions that hold do to the damage of one key.</summary>
    public void GetConditionalModifaction(string damageKey, out float add, out float mul)
    {
        (add, mul) = (0, 1);
        // Pieces multiply where changes within one piece add up: "%+50" in two pieces gives 2.25,
        // twice in one piece 2.
        foreach (var subString in Conditions)
        {
            if (!subString.ConditionSatisfied())
                continue;

            foreach (var key in (ReadOnlySpan<string>)[damageKey, Dravon.DamageString.All])
            {
                if (subString.ModifyProperties.TryGetValue(key, out var record))
                    (add, mul) = (add + record.SetValue, mul * record.MulValue);
            }
        }
    }

    bool HasConditionalKey(string key)
    {
        foreach (var subString in Conditions)
        {
            if (subString.ActiveKeys.GetValueOrDefault(key) && subString.ConditionSatisfied())
                return true;
        }

        return false;
    }

    /// <returns>Null for a condition that names no key.</returns>
    bool? TestByKey(DamageCondition condition, DamageHandlerBase other)
    {
        var key = condition.ConditionKey;
        if (condition.ConditionType == ConditionType.KeyActive)
            return IsKeyActive(key, other);
        // Conditions that compare numbers are left to SetConditionProperty.
        if (condition.ConditionComparison != ConditionComparison.EqualsString)
            return null;

        return condition.ConditionType switch
        {
            ConditionType.SkillActive => SquadSkillManager.Instance.IsSkillActive(key),
            ConditionType.BoosterActive => BuildingController.IsBoosterActive(key),
            ConditionType.SquadAlive => SquadController.Instance.IsSquadAliveAndSkilled(key),
            ConditionType.SquadActive => SquadController.Instance.IsSquadActiveAndSkilled(key),
            ConditionType.AreaActive => SquadSkillManager.Instance.IsInSkillArea(this, key),
            _ => null,
        };
    }

    /// <summary>One test, and how it last came out.</summary>
    public sealed record DamageCondition(
        ConditionType ConditionType, ConditionComparison ConditionComparison, float ConditionValue)
    {
        /// <summary>
        /// The key stays as written; the constructor below raises its key to upper case because
        /// active keys are looked up that way.
        /// </summary>
        public DamageCondition(ConditionType type, ConditionComparison comparison, string key)
            : this(type, comparison, 0) => ConditionKey = key;

        /// <summary>Holds while the key is on.</summary>
        public DamageCondition(string key)
            : this(ConditionType.KeyActive, ConditionComparison.Equals, key.ToUpperInvariant())
        {
        }

        public string ConditionKey { get; } = "";

        public bool ConditionSatisfied { get; set; }

        /// <summary>
        /// Modulus cuts both numbers to whole ones and refuses a divisor of 0, which would throw.
        /// </summary>
        internal bool Accepts(float value) => ConditionComparison switch
        {
            ConditionComparison.Equals or ConditionComparison.EqualsString => value == ConditionValue,
            ConditionComparison.LessThan => value < ConditionValue,
            ConditionComparison.GreatherThan => value > ConditionValue,
            ConditionComparison.Modulus => (int)ConditionValue != 0 && (int)value % (int)ConditionValue == 0,
            ConditionComparison.None or ConditionComparison.NotEqual => true,
        };
    }

    /// <summary>A piece of a damage string that counts only while all its conditions hold.</summary>
    /// <param name="friendlyID">The buff or skill that it comes from.</param>
    public sealed class ConditionalSubString(List<DamageCondition> conditions, string damageString, string friendlyID)
    {
        public List<DamageCondition> Conditions => conditions;

        public string FriendlyID => friendlyID;

        public string ConditionDamageString => damageString;

        public Dictionary<string, ModifyValues> ModifyProperties { get; } = [];

        public Dictionary<string, bool> ActiveKeys { get; } = [];

        /// <summary>
        /// Also true for an empty list, so a piece without conditions counts at once.
        /// </summary>
        public bool ConditionSatisfied() => conditions.TrueForAll(static condition => condition.ConditionSatisfied);
    }
}
