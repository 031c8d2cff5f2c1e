namespace Dravon;

using Figure = (Dravon.Cards.DamageElement Element, float Value);

// How strong the buildings are with all their buffs, worked out without building the island.
public sealed partial class IslandCards
{
    public readonly record struct BuildingStat(DamageElement DpsElement, DamageElement HpElement, float Dps, float Hp);

    static readonly Figure NoFigure = (DamageElement.Undefined, 0);

    static RuleContext Rules => ProfileManager.Instance.Rules;

    public BuildingStat[] CalculateAllBuildingStats() =>
        Array.ConvertAll(Buildings, card => CalculateBuildingStats(card.IID));

    public BuildingStat CalculateBuildingStats(MetaID buildingID)
    {
        var (dps, hp) = CardFromMetaID(CardTypes.Building, buildingID) is { } card
            ? (CalculateBuildingDPS(card), CalculateBuildingHP(card))
            : (NoFigure, NoFigure);
        return new BuildingStat(dps.Element, hp.Element, dps.Value, hp.Value);
    }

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

    /// <summary>A garage is as strong as what stands in it.</summary>
    public Figure CalculateBuildingHP(MetaCard card) =>
        card.IsEmptyVehicleBunker() ? NoFigure
        : card.GetAssignedVehicleAttribute() is { } vehicle ? BuffedAttributeHP(vehicle, card)
        : BuffedBuildingHP(card);

    public Figure CalculateBuildingDPS(MetaCard card) =>
        card.IsEmptyVehicleBunker() ? NoFigure
        : card.GetAssignedVehicleAttribute() is { } vehicle ? BuffedAttributeDPS(vehicle, card)
        : BuffedBuildingDPS(card);

    public Figure BuffedBuildingHP(MetaCard card) => Definition(card) is { } building
        ? BuffedHP((building.GetDamageElement(), building.HitPoints), BuffManager.BuildingHPHash, card)
        : NoFigure;

    public Figure BuffedAttributeHP(string attributeFID, MetaCard card)
    {
        if (Catalog.CardDefinition<AttributeCardDefinition>(attributeFID) is not { } attribute)
            return NoFigure;

        var hp = BuffedHP((attribute.GetDeckColour(), attribute.GetHitPoints(card)), BuffManager.BuildingHPHash, card);
        return Definition(card)?.BuildingSubType == BuildingCardDefinition.BuildingSubTypeBunker
            ? BuffedHP(hp, BuffManager.VehicleHPHash, card)
            : hp;
    }

    public Figure BuffedBuildingDPS(MetaCard card) => Definition(card) is { } building
        ? (building.GetDamageElement(), ApplyBuffsByBuilding(card, building.GetDamagePerSecond(card.AssignedAttribute())))
        : NoFigure;

    public Figure BuffedAttributeDPS(string attributeFID, MetaCard card) =>
        Catalog.CardDefinition<AttributeCardDefinition>(attributeFID) is { } attribute
            ? (attribute.GetAttackType(), ApplyBuffsByBuilding(card, attribute.GetDamagePerSecond(card)))
            : NoFigure;

    public float ApplyBuffsByBuilding(MetaCard card, float damagePerSecond) => Definition(card) is { } building
        ? DefenceFigures.Damage(damagePerSecond, building.GetDamageElement(), building, attacker =>
            BuffManager.Instance.ModifyDamageString(
                "", BuffManager.BuildingATKHash, attacker, weapon: null, GeneralBuffs(forceAlive: true),
                BuildingBuffs(card.IID), EquippedBuff.SourceType.All))
        : damagePerSecond;

    Figure BuffedHP(Figure plain, int stat, MetaCard card)
    {
        var building = Definition(card);
        var receiver =
            DefenceFigures.Receiver(plain.Element, $"{building?.BuildingSubType}_ON{building?.BuildingType}_ON");
        return (plain.Element, BuffManager.Instance.ModifyStat(
            plain.Value, stat, receiver, GeneralBuffs(forceAlive: true), BuildingBuffs(card.IID),
            EquippedBuff.SourceType.All));
    }
}
