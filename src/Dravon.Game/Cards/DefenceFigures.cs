using static Dravon.Cards.EquippedBuff;

namespace Dravon;

/// <summary>
/// A defence's damage and health with the player's own buffs, and the texts that show where they come from.
/// </summary>
static class DefenceFigures
{
    public static DamageReceiver Receiver(DamageElement element, string modifiers = "")
    {
        var receiver = new DamageReceiver();
        receiver.ParseReceiver(element, modifiers);
        return receiver;
    }

    /// <summary>Of this colour, for the buffs that ask, but it takes attacks in full, as cards and dialogs count them.</summary>
    public static DamageReceiver Target(DamageElement element)
    {
        var receiver = Receiver(element);
        if (element != DamageElement.Undefined)
            receiver.ParseReceiver($"{element}%%100");
        return receiver;
    }

    public static float Health(
        float hitPoints, int stat, DamageReceiver receiver, BuildingController? building, SourceType sources) =>
        BuffManager.Instance.ModifyStat(hitPoints, stat, receiver, forceOwn: true, building, sources);

    /// <summary>What an attack does to a target that takes it in full.</summary>
    /// <param name="kind">Its type and subtype are what conditions of buffs can ask for.</param>
    /// <param name="stats">The kinds of attack whose buffs apply.</param>
    public static float Damage(
        float attack, DamageElement element, BuildingCardDefinition? kind, BuildingController? building, int[] stats,
        SourceType sources) =>
        Damage(attack, element, kind, attacker => stats.Aggregate("", (modifiers, stat) =>
            BuffManager.Instance.ModifyDamageString(
                modifiers, stat, attacker, weapon: null, forceOwn: true, building, sources)));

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

    /// <summary>The plain figure, then what skills add and what boosters add, each in its colour.</summary>
    /// <param name="buffed">The figure with the buffs of the given sources.</param>
    public static string WithBonuses(float plain, Func<SourceType, float> buffed)
    {
        var tunables = MetaConstsManager.MetaConsts;
        var withSkills = buffed(SourceType.HeroAttribute);
        return $"{plain:0.##}"
            + Bonus(withSkills - plain, tunables.BuildingInfoAttributeColour)
            + Bonus(buffed(SourceType.All) - withSkills, tunables.BuildingInfoBoosterColour);
    }

    /// <summary>The enemy decks of a building that stands nowhere.</summary>
    public static MissionDecks DecksOf(MetaCard proxy)
    {
        (proxy.X, proxy.Y) = ([1000], [1000]);
        var decks = new MissionDecks();
        EnemyDeckManager.Instance.BuildEnemyDecks(decks, [proxy], false);
        return decks;
    }

    static string Bonus(float amount, string colour) => amount > 0 ? $"{colour} +{amount:0.##}" : "";
}
