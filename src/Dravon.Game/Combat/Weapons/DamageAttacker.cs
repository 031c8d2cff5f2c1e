namespace Dravon;

/// <summary>The side of a hit that deals the damage.</summary>
public sealed partial class DamageAttacker : DamageHandlerBase
{
    Owner owner;
    float damage;

    public Owner GetOwner() => owner;

    public void SetOwner(Owner side) => owner = side;

    public void ParseAttacker(DamageElement element, float attack, string modifiers) =>
        (Element, damage) = (element, attack);

    public float GetResolvedDamage(string damageType) => damageType == Element.ColourName ? damage : 0;

    public float ApplyToReceiver(DamageReceiver receiver) => damage;
}
