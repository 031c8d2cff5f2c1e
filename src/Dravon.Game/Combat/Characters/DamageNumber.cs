namespace Dravon;

/// <summary>What floats up from a hit: in the attacker's colour, and the larger the better that colour bites.</summary>
/// <param name="Word">What the attacker says in place of the amount.</param>
public readonly record struct DamageNumber(
    string? Word, int Amount, KeyCurve Size, ColourBand Top, ColourBand Bottom)
{
    const int Neutral = 100;

    static readonly KeyCurve Weak = Shrinking(0.15f), Normal = Shrinking(0.2f), Strong = Shrinking(0.25f);
    static readonly ColourBand White = Fading(1, 1, 1), Sand = Fading(0.8f, 0.75f, 0.5f);

    /// <summary>By element.</summary>
    static readonly (ColourBand Top, ColourBand Bottom)[] Colours =
    [
        (Fading(0.6f, 0, 0), Fading(0.9f, 0.7f, 0.4f)),
        (Fading(0.2f, 0.6f, 0), Sand),
        (Fading(0, 0.2f, 0.6f), Fading(0.2f, 0.7f, 0.75f)),
        (Fading(0.5f, 0, 0.4f), Sand),
        (Fading(0.5f, 0.3f, 0), Sand),
    ];

    /// <param name="before">What the number has to say besides this hit.</param>
    /// <returns>Null for a hit that shows nothing.</returns>
    public static DamageNumber? Of(HitInfo hit, float before = 0)
    {
        if (hit.Damage < 1 || hit.AttackDamageHandler is not { HudDamageDisplayString: not "" } attacker)
            return null;

        var element = attacker.GetDamageElement();
        var (top, bottom) = element == DamageElement.Undefined ? (White, White) : Colours[(int)element];
        var size = Factor(element, hit.ReceiverDamageHandler?.GetDamageElement() ?? DamageElement.Undefined) switch
        {
            < Neutral => Weak,
            Neutral => Normal,
            > Neutral => Strong,
        };

        return new(attacker.HudDamageDisplayString, (int)(before + hit.Damage), size, top, bottom);
    }

    /// <returns>For <see cref="UIMeshSpawner.Remove"/>.</returns>
    public int Show(UITextSpawner spawner, Vector3 over)
    {
        Span<char> digits = stackalloc char[11];
        Amount.TryFormat(digits, out var length);
        ReadOnlySpan<char> text = Word != null ? Word : digits[..length];
        return spawner.SpawnText(text, over, new Vector3(0, 0.1f, 0), Size, Top, Bottom, lifeTime: 1);
    }

    static int Factor(DamageElement attacker, DamageElement receiver)
    {
        var factors = EnemyManager.DamageFactors(receiver);
        return attacker != DamageElement.Undefined && (int)attacker < factors.Length ? factors[(int)attacker] : Neutral;
    }

    static KeyCurve Shrinking(float size) => new(new(0, size), new(0.5f, 0.8f * size), new(1, 0));

    static ColourBand Fading(float r, float g, float b) => new(new(0, new(r, g, b)), new(1, new(r, g, b, 0.5f)));
}

/// <summary>
/// The number over one figure. Hits that follow closely add up in it, so that steady fire leaves no heap of numbers
/// behind which the fight goes on.
/// </summary>
sealed class DamageTally
{
    const float MostSecondsApart = 0.5f;

    float sum;
    double lastHit = double.NegativeInfinity;
    int shown;

    public void Add(HitInfo hit, UITextSpawner spawner, Vector3 over)
    {
        var goesOn = Clock.Now - lastHit < MostSecondsApart && hit.AttackDamageHandler?.HudDamageDisplayString == null;
        if (DamageNumber.Of(hit, goesOn ? sum : 0) is not { } number)
            return;

        spawner.Remove(shown);
        (sum, lastHit) = (goesOn ? sum + hit.Damage : hit.Damage, Clock.Now);
        shown = number.Show(spawner, over);
    }
}
