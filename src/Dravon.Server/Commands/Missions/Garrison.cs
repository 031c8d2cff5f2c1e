namespace Dravon.Server;

/// <summary>The most health that an island can send into a fight, in each colour.</summary>
sealed class Garrison(RuleContext rules)
{
    /// <summary>
    /// Guards are drawn by chance and counted whole, so they come to more than their building's health.
    /// </summary>
    const int MostHealthPerHitPoint = 3;

    /// <summary>Boosters raise that health, and send reinforcements.</summary>
    const int BoostedFactor = 2;

    readonly Dictionary<DamageElement, long> health = [];
    bool boosted;

    public long HealthOf(DamageElement colour) =>
        health.GetValueOrDefault(colour) * MostHealthPerHitPoint * (boosted ? BoostedFactor : 1);

    /// <param name="helpers">The machines and hired guards that fight for it, each in a colour of its own.</param>
    public void Add(MetaCard card, IEnumerable<string> helpers)
    {
        if (rules.Building(card) is not { } building)
            return;

        boosted |= building.IsBooster;
        if (building.HasGuards())
            Add(card.Element(rules), building.HitPoints);
        foreach (var helper in helpers)
        {
            if (rules.Definitions.CardDefinition<AttributeCardDefinition>(helper) is { } attribute)
                Add(attribute.GetAttackType(), building.HitPoints);
        }
    }

    void Add(DamageElement colour, int hitPoints) => health[colour] = health.GetValueOrDefault(colour) + hitPoints;
}
