namespace Dravon;

/// <summary>What an owned building covers, reaches and has loaded.</summary>
public static partial class BuildingCardExtensions
{
    static readonly string[] ReloadBuildingTypes = [BuildingCardDefinition.BuildingSubTypeTurret];
    static readonly string[] PartialReloadBuildingTypes = [BuildingCardDefinition.BuildingSubTypeTurret];

    static RuleContext Rules => ProfileManager.Instance.Rules;

    static CardCatalog Catalog => CardDefinitionManager.Instance.Catalog;

    extension(MetaCard card)
    {
        public GridLocation GridLocation() => card.Location;

        /// <summary>The cells that it covers, the anchor first.</summary>
        public List<GridLocation> GridLocations() =>
            BuildingCardDefinition.Definition(card)?.Footprint(card.Location, card.GridA) ?? [card.Location];

        /// <summary>The id without level and amount, such as "buildingHQ".</summary>
        public string StrippedFID() => FriendlyIDs.Base(Pairs.Name(card.FID));

        /// <summary>The boost that gives a flak cannon its colour; empty for other buildings.</summary>
        public string BoostSuffix() =>
            card.FID.Contains(BuildingCardDefinition.FlakCannon)
                ? BuildingCardDefinition.Definition(card)?.GetBoost(card.ChosenBoost)?.Buff ?? ""
                : "";

        /// <summary>Whether any cell of this building lies in the band that the other attacks or boosts.</summary>
        public bool BuildingInAttackRadius(MetaCard attackerCard) =>
            BuildingCardDefinition.Definition(attackerCard) is { Range: > 0 } attacker
            && BuildingCardDefinition.Definition(card)
                ?.HasCellBetween(card, attackerCard.Location, attacker.InnerRange, attacker.Range) == true;

        public bool CanReArm() => card.CanReArm(Catalog);

        public bool AmmoConsumed() => card.AmmoConsumed(Catalog);

        public bool AmmoConsumed(string fid) => card.AmmoConsumed(fid, Catalog);

        public bool HasFullAmmo() => card.HasFullAmmo(Catalog);

        public int AssignedAmmo() => card.AssignedAmmo(Catalog);

        public string? AssignedAttribute() => card.AssignedAttribute(Catalog);

        public float AmmoDrain() => card.AmmoDrain(Catalog);

        public bool BuildingIsReloadType() => IsOf(card, ReloadBuildingTypes);

        public bool BuildingIsPartialReloadType() => IsOf(card, PartialReloadBuildingTypes);

        public List<CommodityAmount> ScaledReloadCosts() => card.ScaledReloadCosts(Rules);

        public string[] ProxyAttributes() => card.ProxyAttributes(Rules);

        public DamageElement Element() => card.Element(Rules);

        public List<string> AssignedAndProxyAttributes() => [.. card.AssignedFIDs ?? [], .. card.ProxyAttributes()];
    }

    static bool IsOf(MetaCard card, string[] subTypes) =>
        BuildingCardDefinition.Definition(card)?.BuildingSubType is { } subType && subTypes.Contains(subType);
}
