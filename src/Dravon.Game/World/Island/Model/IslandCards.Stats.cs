using static Dravon.Cards.EquippedBuff;

namespace Dravon;

// How strong the buildings are with the skills of the island's owner and the boosters beside them, built or not.
public sealed partial class IslandCards
{
    static RuleContext Rules => ProfileManager.Instance.Rules;

    /// <summary>What the building takes; a garage, what its machine does.</summary>
    public BuildingFigure CalculateBuildingHP(MetaCard card) =>
        DefenceChoice.Definition(card.GetAssignedVehicleAttribute()) is { } machine ? MachineHP(card, machine)
        : Definition(card) is { } building
            ? BuffedHP(card, card.Element(), building.HitPoints, BuffManager.BuildingHPHash)
        : BuildingFigure.None;

    /// <summary>What a machine or mech takes in this building.</summary>
    public BuildingFigure MachineHP(MetaCard card, AttributeCardDefinition machine)
    {
        int[] stats = machine.FriendlyID.HasPrefix(AttributeCardDefinition.Mech)
            ? [BuffManager.MechHPHash]
            : [BuffManager.BuildingHPHash, BuffManager.VehicleHPHash];
        return BuffedHP(card, machine.GetDeckColour(), machine.GetHitPoints(card), stats);
    }

    /// <summary>What the building deals in a second; a garage, what its machine does.</summary>
    public BuildingFigure CalculateBuildingDPS(MetaCard card)
    {
        if (DefenceChoice.Definition(card.GetAssignedVehicleAttribute()) is { } machine)
        {
            var plain = BuffedDamage(
                card, machine.GetAttackType(), machine.GetDamagePerSecond(card), BuffManager.BuildingATKHash);
            return plain with { With = sources => Buffed(plain.With(sources), BuffManager.VehicleATKHash, null, card, sources) };
        }

        return Definition(card) is not { } building ? BuildingFigure.None
            : AttackOf(card, building, building.GetDamagePerSecond(card.AssignedAttribute()));
    }

    /// <summary>The elements of those who defend it: a headquarters is loaded with several.</summary>
    public static IEnumerable<DamageElement> DefendersOf(MetaCard card) => Definition(card) is not { } building
        ? []
        : (card.AssignedFIDs ?? []).Select(loaded => DefenceChoice.Definition(loaded)?.GetAttackType())
            .Prepend(building.HasGuards() ? card.Element() : null)
            .OfType<DamageElement>().Where(element => element != DamageElement.Undefined).Distinct();

    /// <summary>What stepping on one of its mines costs each member.</summary>
    public BuildingFigure MineBlast(MetaCard card) =>
        Definition(card) is { } minefield ? AttackOf(card, minefield, minefield.AttackPoints) : BuildingFigure.None;

    /// <summary>What those guns of a headquarters and its mech deal together that are of this colour.</summary>
    public BuildingFigure HeadquartersDamage(MetaCard card, DamageElement element, float damage) =>
        BuffedDamage(card, element, damage, BuffManager.BuildingATKHash, BuffManager.MechATKHash);

    /// <summary>How many raids in a hundred the player's island, or the base they are in, holds on a pier's way.</summary>
    /// <param name="loaded">With all that can be loaded full; a base always is.</param>
    /// <param name="noticed">Once raiders know of a new Town Hut.</param>
    public int HoldPercent(int pier, bool loaded = false, bool noticed = false)
    {
        // A new way is sent to the server, and put into the cards, only after a while.
        var inView = MissionManager.GetIslandCards() == this;
        var shown = inView ? LevelBuilder.Instance.Route?.GetPierInfoByID(pier)?.Route : null;
        List<MetaCard> cards = [.. AllCards()];
        var bases = RBaseManager.Instance;
        if (bases.EnteredRBase)
        {
            var (mission, stage) = RBaseManager.RBaseMissionAndStage(bases.CurrentRBaseFID);
            return mission == null ? 0 : (int)Muster.BaseHoldPercent(cards, mission.Stages[stage], Rules, shown);
        }

        if (loaded)
            cards = cards.ConvertAll(Filled);
        var island = new StoredPlayer(Catalog, Rules.BuffDefinitions, Rules.Tunables, cards, Rules.Now);
        var troops = ProfileManager.Instance.Troops;
        var muster = new Muster(island, troops);
        var raider = !noticed && troops?.KnownHQ(Rules.Now) is > 0 and var known ? known : Rules.GetHQLevel();
        return (int)Muster.HoldPercent(muster.Along(shown ?? muster.WayFrom(pier)), raider, Rules.Tunables);
    }

    /// <summary>The mean of all ways that raiders can take.</summary>
    public int HoldPercent() =>
        (int)HomeLand.OpeningOrder.Where(segment => HomeLand.IsOpened(segment, Rules)).Average(pier => HoldPercent(pier));

    static MetaCard Filled(MetaCard card) =>
        card.AA == null ? card : new(card) { AA = Array.ConvertAll(card.AA, _ => BuildingAmmo.Full) };

    BuildingFigure AttackOf(MetaCard card, BuildingCardDefinition building, float damage)
    {
        int[] stats = building.BaseID?.HasPrefix(BuildingCardDefinition.Minefield) == true
            ? [BuffManager.BuildingATKHash, BuffManager.MinefieldAttackHash]
            : [BuffManager.BuildingATKHash];
        return BuffedDamage(card, card.Element(), damage, stats);
    }

    BuildingFigure BuffedDamage(MetaCard card, DamageElement element, float damage, params int[] stats) =>
        new(element, damage, sources => DefenceFigures.Damage(damage, element, Definition(card), attacker =>
            string.Concat(stats.Select(stat => BuffManager.Instance.ModifyDamageString(
                "", stat, attacker, weapon: null, GeneralBuffs(), BuildingBuffs(card.IID), sources)))));

    BuildingFigure BuffedHP(MetaCard card, DamageElement element, float hitPoints, params int[] stats)
    {
        var receiver = DefenceFigures.Receiver(element, Definition(card));
        return new(element, hitPoints, sources =>
            (int)stats.Aggregate(hitPoints, (health, stat) => Buffed(health, stat, receiver, card, sources)));
    }

    float Buffed(float value, int stat, DamageReceiver? receiver, MetaCard card, SourceType sources) =>
        BuffManager.Instance.ModifyStat(value, stat, receiver, GeneralBuffs(), BuildingBuffs(card.IID), sources);
}
