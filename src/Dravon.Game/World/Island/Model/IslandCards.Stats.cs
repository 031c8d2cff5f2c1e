namespace Dravon;

using Figure = (Dravon.Cards.DamageElement Element, float Value);

// How strong the buildings are with all their buffs, worked out without building the island.
public sealed partial class IslandCards
{
    public readonly record struct BuildingStat(DamageElement DpsElement, DamageElement HpElement, float Dps, float Hp);

    static readonly Figure NoFigure = (DamageElement.Undefined, 0);

    public BuildingStat[] CalculateAllBuildingStats() =>
        Array.ConvertAll(Buildings, card => CalculateBuildingStats(card.IID));

    public BuildingStat CalculateBuildingStats(MetaID buildingID)
    {
        var (dps, hp) = CardFromMetaID(CardTypes.Building, buildingID) is { } card
            ? (CalculateBuildingDPS(card), CalculateBuildingHP(card))
            : (NoFigure, NoFigure);
        return new BuildingStat(dps.Element, hp.Element, dps.Value, hp.Value);
    }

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

        var hp = BuffedHP((attribute.GetDeckColour(), attribute.GetHitPoints()), BuffManager.BuildingHPHash, card);
        return Definition(card)?.BuildingSubType == BuildingCardDefinition.BuildingSubTypeBunker
            ? BuffedHP(hp, BuffManager.VehicleHPHash, card)
            : hp;
    }

    public Figure BuffedBuildingDPS(MetaCard card) => Definition(card) is { } building
        ? (building.GetDamageElement(), ApplyBuffsByBuilding(card, building.GetDamagePerSecond()))
        : NoFigure;

    public Figure BuffedAttributeDPS(string attributeFID, MetaCard card) =>
        Catalog.CardDefinition<AttributeCardDefinition>(attributeFID) is { } attribute
            ? (attribute.GetAttackType(), ApplyBuffsByBuilding(card, attribute.GetDamagePerSecond()))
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
