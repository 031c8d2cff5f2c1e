namespace Dravon;

/// <summary>The side of a hit that takes the damage: a character's body part, a building, a destructible.</summary>
public sealed class DamageReceiver : DamageHandlerBase
{
    /// <summary>What becomes of the damage of each key. Null until a parse; so long, nothing can hurt.</summary>
    public Dictionary<string, ModifyValues>? Receivers { get; private set; }

    /// <summary>Decides between the parts of one character that the same ray passes through.</summary>
    public int RaycastSelectWeight { get; private set; }

    /// <summary>What hits on this receiver are marked as.</summary>
    public HitInfo.DamageType DamageType { get; private set; }

    public int Score { get; private set; }

    public void SetRaycastSelectWeight(int weight) => RaycastSelectWeight = weight;

    public void SetDamageType(HitInfo.DamageType type) => DamageType = type;

    public void SetScore(int score) => Score = score;

    /// <summary>Takes damage as its colour does, changed by the modifiers.</summary>
    public void ParseReceiver(DamageElement element, string modifiers)
    {
        Element = element;
        if (EnemyManager.Instance.ResolvedDamagedFactors(element) is { Length: > 0 } factors)
            ParseReceiver(factors + modifiers);
    }

    public void ParseReceiver(string damageString)
    {
        Receivers = [];
        ParseReceiverString(damageString);
    }

    /// <summary>Adds to what was parsed before. "ALL" changes the keys that are listed, and lists none.</summary>
    public void ParseReceiverString(string damageString)
    {
        Receivers ??= [];
        var parsed = Dravon.DamageString.OfReceiver(BeginParse(damageString));
        foreach (var key in parsed.SwitchedKeys)
            SetKeyActive(key);

        foreach (var (key, op, value, switchesKeyOn) in parsed.Modifiers)
        {
            ModifyValues.Change(Receivers, key, op, value);
            if (switchesKeyOn)
                SetKeyActive(key);
        }

        if (!Receivers.Remove(Dravon.DamageString.All, out var all))
            return;

        foreach (var record in Receivers.Values)
        {
            record.SetValue += all.SetValue;
            record.MulValue *= all.MulValue;
        }
    }
}
