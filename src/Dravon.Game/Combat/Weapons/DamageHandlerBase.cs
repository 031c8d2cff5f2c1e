namespace Dravon;

/// <summary>What the two sides of a hit have in common: a colour, keys, and changes that wait for conditions.</summary>
public abstract partial class DamageHandlerBase
{
    public enum Owner
    {
        Unknown,
        Player,
        Enemy,
    }

    /// <summary>Keys that name a member of the squad count only while that member lives.</summary>
    const string SquadKeyPrefix = "SQUAD0";

    protected static readonly string[] ElementNames = ["RED", "GREEN", "BLUE", "PURPLE", "YELLOW"];

    /// <summary>The last text that was parsed; parsing an empty one takes this again.</summary>
    public string? DamageString { get; set; }

    /// <summary>In upper case. Each parse starts them afresh.</summary>
    public Dictionary<string, bool> ActiveKeys { get; } = [];

    /// <summary>For each damage key, in lower case, the cards that contributed to it.</summary>
    public Dictionary<string, List<string>> DamageKeyToFriendlyIDs => field ??= [];

    public Dictionary<string, List<string>> TempDamageKeyToFriendlyIDs => field ??= [];

    /// <summary>Where the hit that is being resolved lands.</summary>
    public Vector3 Position { get; set; }

    /// <summary>The squad card that this handler belongs to.</summary>
    public string? OwnerFID { get; set; }

    protected DamageElement Element { get; set; } = DamageElement.Undefined;

    public DamageElement GetDamageElement() => Element;

    /// <summary>Without a colour a handler counts as red.</summary>
    public string GetDamageElementString() => (Element.ColourName.Length > 0 ? Element : DamageElement.RED).ColourName;

    /// <param name="key">In upper case.</param>
    public void SetKeyActive(string key) => ActiveKeys[key] = true;

    public void AddDamageToFriendlyID(string damageKey, string friendlyID, bool temporary)
    {
        var contributors = temporary ? TempDamageKeyToFriendlyIDs : DamageKeyToFriendlyIDs;
        var key = damageKey.ToLowerInvariant();
        if (!contributors.TryGetValue(key, out var ids))
            contributors[key] = ids = [];
        ids.AddUnique(friendlyID);
    }

    /// <summary>Whether either side of the hit has the key on, by itself or by a condition that holds.</summary>
    public bool IsKeyActive(string key, DamageHandlerBase other)
    {
        var known = other.ActiveKeys.TryGetValue(key, out var on) || ActiveKeys.TryGetValue(key, out on);
        return (known && on && !NamesFallenMember(key)) || other.HasConditionalKey(key) || HasConditionalKey(key);
    }

    /// <summary>Starts a parse: remembers the text, and returns the one that is to be read.</summary>
    protected string BeginParse(string? text)
    {
        if (!string.IsNullOrEmpty(text))
            DamageString = text;
        ActiveKeys.Clear();
        return DamageString ?? "";
    }

    static bool NamesFallenMember(string key) =>
        key.HasPrefix(SquadKeyPrefix) && SquadController.Instance.IsSquadIDDead(key.ToLowerInvariant());

    /// <summary>A change to an amount of damage: a part that is added and a factor.</summary>
    public sealed class ModifyValues(float setValue = 0, float mulValue = 1)
    {
        public float SetValue = setValue;
        public float MulValue = mulValue;

        /// <summary>Percentages add up: "%+50" twice doubles.</summary>
        public void AddModValue(string op, float value) => (SetValue, MulValue) = op switch
        {
            "=" => (value, MulValue),
            "#+" => (SetValue + value, MulValue),
            "#-" => (SetValue - value, MulValue),
            "%%" => (SetValue, value / 100),
            "%+" => (SetValue, MulValue + value / 100),
            "%-" => (SetValue, MulValue + value / -100),
            _ => (SetValue, MulValue),
        };

        internal static void Change(Dictionary<string, ModifyValues> records, string key, string op, float value)
        {
            if (!records.TryGetValue(key, out var record))
                records[key] = record = new ModifyValues();
            record.AddModValue(op, value);
        }
    }
}
