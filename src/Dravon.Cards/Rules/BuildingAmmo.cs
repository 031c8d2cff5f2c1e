namespace Dravon.Cards;

/// <summary>What is loaded into a building, how much of it is left, and what filling it up costs.</summary>
public static class BuildingAmmo
{
    public const int Full = 100;

    extension(MetaCard card)
    {
        /// <summary>
        /// Gives an unloaded building its defaults, raises each attribute to the level that its owner has reached, and
        /// puts back what is locked to the building.
        /// </summary>
        public void ValidateAttributesCard(IReadOnlyList<MetaCard> ownedAttributes, CardCatalog catalog)
        {
            if (catalog.CardDefinition<BuildingCardDefinition>(card.FID) is not { } building)
                return;

            var defaults = building.DefaultAttributes();
            if (card.AssignedFIDs == null)
            {
                card.AssignedFIDs = defaults?.ToArray();
                card.AssignedAmmos ??= building.DefaultAmmos();
            }

            if (card.AssignedFIDs is not { } assigned)
                return;

            var repaired = Array.ConvertAll(assigned, id => AtOwnedLevel(id, ownedAttributes, catalog));
            for (var slot = 0; slot < repaired.Length && slot < defaults?.Length; slot++)
            {
                if (Attribute(repaired[slot], catalog) is { LockToBuilding: true })
                    repaired[slot] = defaults[slot];
            }

            if (!repaired.SequenceEqual(assigned))
                card.AssignedFIDs = repaired;
        }

        public bool CanReArm(CardCatalog catalog)
        {
            if (card is not { AF: { } ids, AA: { } ammo })
                return AnyIsReArmable(Defaults(card, catalog), catalog);

            for (var slot = 0; slot < ids.Length && slot < ammo.Length; slot++)
            {
                if (Attribute(ids[slot], catalog) is { } attribute)
                    return attribute.CanReArm;
            }

            return false;
        }

        public bool AmmoConsumed(CardCatalog catalog) => ReArmableSlot(card, catalog, withAmmo: 0) >= 0;

        public bool AmmoConsumed(string fid, CardCatalog catalog)
        {
            var slot = Array.IndexOf(card.AF ?? [], fid);
            return slot >= 0 && slot < card.AA?.Length && card.AA[slot] == 0 && IsReArmable(fid, catalog);
        }

        public bool HasFullAmmo(CardCatalog catalog) =>
            card.AF == null || card.AA == null || !card.CanReArm(catalog) || ReArmableSlot(card, catalog, Full) >= 0;

        /// <summary>In percent.</summary>
        public int AssignedAmmo(CardCatalog catalog)
        {
            if (!card.CanReArm(catalog))
                return 0;
            if (card.AF == null || card.AA == null)
                return Full;

            return ReArmableSlot(card, catalog) is >= 0 and var slot ? card.AA[slot] : 0;
        }

        public string? AssignedAttribute(CardCatalog catalog) =>
            (card is { AF: { } ids, AA: not null } ? ids : Defaults(card, catalog)) is [var first, ..] ? first : null;

        public float AmmoDrain(CardCatalog catalog) =>
            Attribute(card.AssignedAttribute(catalog), catalog)?.AmmoDrain ?? 0;

        /// <summary>The price of the ammunition that is missing.</summary>
        public List<CommodityAmount> ScaledReloadCosts(RuleContext player)
        {
            var attribute = Attribute(card.AssignedAttribute(player.Definitions), player.Definitions);
            return ReloadPrice(attribute, card.AssignedAmmo(player.Definitions), player);
        }

        /// <summary>The attributes that come with the boost which the building has chosen.</summary>
        public string[] ProxyAttributes(RuleContext player) =>
            player.Building(card)?.GetBoost(card.ChosenBoost) is { } boost
                ? player.BuffDefinitions.Find(boost.Buff)?.ProxyAttributes ?? []
                : [];

        /// <summary>
        /// Of the building itself and the guards that it always has. A flak cannon's is what its boost asks for.
        /// </summary>
        public DamageElement Element(RuleContext player)
        {
            if (player.Building(card) is not { } kind)
                return DamageElement.Undefined;

            return kind.BaseID == BuildingCardDefinition.FlakCannon
                && kind.GetBoost(card.ChosenBoost) is { } boost
                && player.BuffDefinitions.Find(boost.Buff)?.Condition is [var condition, ..]
                && condition.Split('$') is [_, var element]
                    ? DamageElementNames.FromName(element)
                    : kind.GetDamageElement();
        }

        /// <summary>Without a lambda: every hit on a building asks.</summary>
        public bool IsEmptyVehicleBunker()
        {
            for (var slot = 0; slot < card.AF?.Length && card.AA != null; slot++)
            {
                if (IsVehicle(card.AF[slot]) && (slot >= card.AA.Length || card.AA[slot] == 0))
                    return true;
            }

            return false;
        }

        public string? GetAssignedVehicleAttribute() =>
            card is { AF: { } ids, AA: not null } ? Array.Find(ids, IsVehicle) : null;
    }

    static bool IsVehicle(string id) => id.Contains(AttributeCardDefinition.Vehicle);

    /// <summary>What it costs to fill a slot that still holds so much of the attribute.</summary>
    public static List<CommodityAmount> ReloadPrice(AttributeCardDefinition? attribute, int ammo, RuleContext player) =>
    [
        .. CommodityLists.MergeCommoditiesMap(attribute?.Costs).Select(cost => new CommodityAmount(
            cost.Key,
            (int)MathF.Round(MissingShare(ammo) * player.ModifyAmount(cost.Value, Stats.AmmoCost)))),
    ];

    public static float MissingShare(int ammo) => 1 - (float)ammo / Full;

    /// <returns>The attribute at the level that its owner has reached, if that is higher.</returns>
    public static string AtOwnedLevel(string id, IReadOnlyList<MetaCard> ownedAttributes, CardCatalog catalog)
    {
        if (Attribute(id, catalog) is not { } loaded || !id.Contains('_'))
            return id;

        var kind = FriendlyIDs.WithoutLevel(id);
        return ownedAttributes
            .LastOrDefault(owned => owned.FID.Contains(kind) && Attribute(owned.FID, catalog)?.Level > loaded.Level)
            ?.FID ?? id;
    }

    static AttributeCardDefinition? Attribute(string? id, CardCatalog catalog) =>
        catalog.CardDefinition<AttributeCardDefinition>(id);

    static bool IsReArmable(string id, CardCatalog catalog) => Attribute(id, catalog) is { CanReArm: true };

    /// <summary>Without a lambda: every gun asks in every step.</summary>
    static bool AnyIsReArmable(string[] ids, CardCatalog catalog)
    {
        foreach (var id in ids)
        {
            if (IsReArmable(id, catalog))
                return true;
        }

        return false;
    }

    static string[] Defaults(MetaCard card, CardCatalog catalog) =>
        catalog.CardDefinition<BuildingCardDefinition>(card.FID)?.DefaultAttributes() ?? [];

    static int ReArmableSlot(MetaCard card, CardCatalog catalog, int? withAmmo = null)
    {
        for (var slot = 0; slot < card.AF?.Length && slot < card.AA?.Length; slot++)
        {
            if ((withAmmo == null || card.AA[slot] == withAmmo) && IsReArmable(card.AF[slot], catalog))
                return slot;
        }

        return -1;
    }
}
