/*
 * Parses the condition of a damage buff into parts and answers whether a weapon or damage handler
 * meets a part now. BuffManager.CheckConditionalEffect walks PartsOf, skips each part for which
 * IsMet is true, and hands copies of the TestsAtHit of the others to the handler. The text is read
 * only in the constructor; IsMet then works on the strings kept there.
 */
using static Dravon.DamageHandlerBase;

namespace Dravon;

/// <summary>One part of the condition of a buff on damage: met by the weapon as it is, or left for the hit.</summary>
sealed class DamageStringCondition
{
    static readonly ParsedTexts<DamageStringCondition> Parts = new(text => new(text));

    /// <summary>
    /// Splits at "&amp;&amp;" only. Unlike in StatCondition, "||" has no meaning here and stays
    /// inside the part.
    /// </summary>
    static readonly ParsedTexts<DamageStringCondition[]> Conditions =
        new(text => Array.ConvertAll(text.Split("&&"), Of));

    readonly string? enemyWeaponType, weaponType, carrierKey, key;

    DamageStringCondition(string text)
    {
        enemyWeaponType = text.After("EnemyWeap=");
        weaponType = text.After("Weapon=");
        // "Enemy=tank" becomes "tank_ON", the form looked for in the carrier's
        // DamageReceiveString.
        carrierKey = text.After("Enemy=") is { } name ? name + DamageString.KeySwitch : null;
        key = text.SwitchedKey();
        // Has to come after key is set, because TestOf reads it for the _ON type; earlier, that
        // test would be lost.
        TestsAtHit = [.. Enum.GetValues<ConditionType>().Select(type => TestOf(type, text)).OfType<DamageCondition>()];
    }

    /// <summary>Patterns: whoever keeps a result in one takes a copy.</summary>
    public DamageCondition[] TestsAtHit { get; }

    public static DamageStringCondition Of(string part) => Parts[part];

    public static DamageStringCondition[] PartsOf(string condition) => Conditions[condition];

    public bool IsMet(Weapon? weapon, DamageHandlerBase? handler) =>
        (weapon != null && IsMetBy(weapon)) || HasKey(handler);

    bool IsMetBy(Weapon weapon)
    {
        if (weapon.WeaponDBInstance?.WeaponType is { } type)
        {
            // An assault rifle answers to "Weapon=automatic" in any casing. "EnemyWeap=" is
            // compared with the unchanged type instead, casing included.
            var kind = type.Equals("assaultrifle", StringComparison.OrdinalIgnoreCase) ? "automatic" : type;
            if (type == enemyWeaponType || kind.Equals(weaponType, StringComparison.OrdinalIgnoreCase))
                return true;
        }

        return HasKey(weapon.AttackDamageHandler)
            || (carrierKey != null && weapon.Host.Above<CharController>().Alive is EnemyBaseController carrier
                && carrier.DamageReceiveString.Contains(carrierKey));
    }

    bool HasKey(DamageHandlerBase? handler) => key != null && handler?.ActiveKeys.ContainsKey(key) == true;

    DamageCondition? TestOf(ConditionType type, string text)
    {
        if (type == ConditionType._ON)
            return key == null ? null : new DamageCondition(key);
        // Two characters are needed for the sign that is cut off next; a shorter rest gives no
        // test.
        if (type == ConditionType.None || text.After(type.ToString()) is not { Length: >= 2 } test)
            return null;

        var (sign, argument) = (test[..2], test[2..]);
        if (sign == "=$")
        {
            // A known element is stored by its number, any other argument as text.
            return DamageElementNames.FromName(argument) is >= 0 and var element
                ? new DamageCondition(type, ConditionComparison.EqualsString, (int)element)
                : new DamageCondition(type, ConditionComparison.EqualsString, argument);
        }

        var comparison = sign switch
        {
            ">%" => ConditionComparison.GreatherThan,
            "<%" => ConditionComparison.LessThan,
            "=%" => ConditionComparison.Equals,
            "//" => ConditionComparison.Modulus,
            _ => ConditionComparison.None,
        };
        // The whole argument must be a number: "<%30" gives LessThan 30, "<%30x" gives no test.
        return comparison != ConditionComparison.None && float.TryParse(argument, out var value)
            ? new DamageCondition(type, comparison, value)
            : null;
    }
}
