namespace Dravon;

/// <summary>The side of a hit that deals the damage: a weapon, a skill, an explosion.</summary>
public sealed class DamageAttacker : DamageHandlerBase
{
    readonly Dictionary<string, float> resolvedDamage = [];
    readonly Dictionary<string, float> appliedDamage = [];

    /// <summary>Changes by keys without damage of their own: they count against those who have the key on.</summary>
    readonly Dictionary<string, ModifyValues> boostedProperties = [];

    Owner owner;

    /// <summary>Floats over the target in place of the number.</summary>
    public string? HudDamageDisplayString { get; set; }

    public Owner GetOwner() => owner;

    public void SetOwner(Owner side) => owner = side;

    /// <summary>Keys, colour and owner stay.</summary>
    public void Clear()
    {
        resolvedDamage.Clear();
        appliedDamage.Clear();
        boostedProperties.Clear();
        Conditions.Clear();
    }

    /// <summary>Adds to what was parsed before: use a new or cleared attacker.</summary>
    /// <param name="weapon">Gives the colour.</param>
    public void ParseAttacker(string? damageString, WeaponDatabase.WeaponDBItem? weapon = null)
    {
        var parsed = Dravon.DamageString.OfAttacker(BeginParse(damageString));
        Element = weapon?.GetDamageElement() ?? Element;
        foreach (var key in parsed.SwitchedKeys)
            SetKeyActive(key);

        foreach (var (key, op, value, switchesKeyOn) in parsed.Modifiers)
        {
            if (key == Dravon.DamageString.All)
            {
                ChangeAllElements(op, value);
                continue;
            }

            AddToResolvedDamage(key, op, value);
            if (switchesKeyOn)
                SetKeyActive(key);
        }
    }

    public void ParseAttacker(DamageElement element, float attack, string? modifiers)
    {
        ParseAttacker(
            string.IsNullOrEmpty(modifiers) ? $"{element}={attack:G7}" : $"{element}={attack:G7} {modifiers}");
        Element = element;
    }

    /// <summary>Unlike on a record, each percentage acts on the amount that has been reached.</summary>
    public void AddToResolvedDamage(string key, string op, float value)
    {
        if (!resolvedDamage.TryGetValue(key, out var damage) && op != "=")
        {
            ModifyValues.Change(boostedProperties, key, op, value);
            return;
        }

        resolvedDamage[key] = op switch
        {
            "=" => value,
            "#+" => damage + value,
            "#-" => damage - value,
            "%%" => value * damage / 100,
            "%+" => damage + value * damage / 100,
            "%-" => damage + value * damage / -100,
            _ => damage,
        };
    }

    /// <param name="damageKey">In upper case.</param>
    public float GetResolvedDamage(string damageKey) => resolvedDamage.GetValueOrDefault(damageKey);

    /// <summary>Does nothing for a key that has no damage.</summary>
    public void SetResolvedDamage(string damageKey, float value)
    {
        if (resolvedDamage.ContainsKey(damageKey))
            resolvedDamage[damageKey] = value;
    }

    /// <summary>The damage of one hit: not rounded, and negative if the receiver takes off more than comes.</summary>
    public float ApplyToReceiver(DamageReceiver receiver)
    {
        appliedDamage.Clear();
        foreach (var (key, damage) in resolvedDamage)
            appliedDamage[key] = damage;

        SetConditionProperty(ConditionType.receiverElement, (int)receiver.GetDamageElement());
        receiver.SetConditionProperty(ConditionType.attackerElement, (int)Element);
        UpdateKeyConditions(receiver);
        receiver.UpdateKeyConditions(this);
        if (receiver.Receivers is not { } factors)
            return 0;

        ApplyFactors(receiver, factors);
        foreach (var (key, boost) in boostedProperties)
        {
            if (IsKeyActive(key, receiver) && !factors.ContainsKey(key))
                ApplyBoost(receiver, boost);
        }

        var sum = 0f;
        foreach (var damage in appliedDamage.Values)
            sum += damage;

        return owner switch
        {
            Owner.Enemy => sum * MetaConstsManager.MetaConsts.DamageEnemyScale,
            Owner.Player => sum * MetaConstsManager.MetaConsts.DamagePlayerScale,
            Owner.Unknown => sum,
        };
    }

    void ChangeAllElements(string op, float value)
    {
        foreach (var element in ElementNames)
        {
            if (resolvedDamage.ContainsKey(element))
                AddToResolvedDamage(element, op, value);
        }
    }

    /// <summary>A colour that the receiver does not list passes unchanged.</summary>
    void ApplyFactors(DamageReceiver receiver, Dictionary<string, ModifyValues> factors)
    {
        foreach (var element in ElementNames)
        {
            if (!Deals(element, receiver, out var damage) || !factors.TryGetValue(element, out var factor))
                continue;

            GetConditionalModifaction(element, out var ownAdd, out var ownMul);
            receiver.GetConditionalModifaction(element, out var theirAdd, out var theirMul);
            appliedDamage[element] =
                factor.SetValue + theirAdd + (damage * ownMul + ownAdd) * (factor.MulValue * theirMul);
        }
    }

    void ApplyBoost(DamageReceiver receiver, ModifyValues boost)
    {
        foreach (var element in ElementNames)
        {
            if (Deals(element, receiver, out var damage))
                appliedDamage[element] = damage * boost.MulValue + boost.SetValue;
        }
    }

    bool Deals(string element, DamageReceiver receiver, out float damage) =>
        appliedDamage.TryGetValue(element, out damage) && IsKeyActive(element, receiver);
}
