namespace Dravon;

/// <summary>Whom cards and dialogs let attack and be attacked, to tell what buffs make of a figure.</summary>
static class DefenceFigures
{
    public static DamageReceiver Receiver(DamageElement element, string modifiers = "")
    {
        var receiver = new DamageReceiver();
        receiver.ParseReceiver(element, modifiers);
        return receiver;
    }

    /// <summary>A building, for the buffs that ask for its type or its kind.</summary>
    public static DamageReceiver Receiver(DamageElement element, BuildingCardDefinition? building) =>
        Receiver(element, $"{building?.BuildingSubType}_ON {building?.BuildingType}_ON");

    /// <summary>Of this colour, for the buffs that ask, but it takes attacks in full, as cards and dialogs count them.</summary>
    public static DamageReceiver Target(DamageElement element)
    {
        // Every colour is listed: what a buff adds to one that a target doesn't list would strengthen all attacks on it.
        var receiver = Receiver(element);
        receiver.ParseReceiver(
            string.Concat(MetaConstsManager.MetaConsts.DamageElementNames.Select(colour => $"{colour}%%100 ")));
        return receiver;
    }

    /// <summary>What an attack does to a target that takes it in full.</summary>
    /// <param name="kind">Its type and subtype are what conditions of buffs can ask for.</param>
    /// <param name="modifiersFor">What buffs add to this attacker's damage.</param>
    public static float Damage(
        float attack, DamageElement element, BuildingCardDefinition? kind, Func<DamageAttacker, string> modifiersFor)
    {
        var attacker = new DamageAttacker();
        attacker.SetOwner(DamageHandlerBase.Owner.Enemy);
        if (kind is { BuildingSubType: { } subType, BuildingType: { } type })
        {
            attacker.SetKeyActive(subType.ToUpperInvariant());
            attacker.SetKeyActive(type.ToUpperInvariant());
        }

        attacker.ParseAttacker(element, attack, modifiersFor(attacker));
        attacker.ParseConditionStrings();
        attacker.UpdateConditions(0, Vector3.Zero, 0, -1, -1);
        return attacker.ApplyToReceiver(Target(element));
    }

    /// <summary>The enemy decks of a building that stands nowhere.</summary>
    public static MissionDecks DecksOf(MetaCard proxy)
    {
        (proxy.X, proxy.Y) = ([1000], [1000]);
        var decks = new MissionDecks();
        EnemyDeckManager.Instance.BuildEnemyDecks(decks, [proxy], false);
        return decks;
    }
}
