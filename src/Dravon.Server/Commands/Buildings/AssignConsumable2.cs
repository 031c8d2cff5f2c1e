namespace Dravon.Server;

/// <summary>
/// Loads a building's slots with ammunition or machines. Slots after the last one named stay as they are.
/// </summary>
sealed class AssignConsumable2 : CardCommand
{
    const int MostSlots = 5;

    protected override string? Apply(MetaCard card, Request request, PlayerProfile profile)
    {
        var player = profile.Context;
        if (player.Building(card) is not { } building || request.Strs.Length is 0 or > MostSlots)
            return Refusals.WrongCard;

        // As the client has shown it: with its defaults, and each attribute at the player's level.
        card.ValidateAttributesCard(player.Cards(CardTypes.Attribute), player.Definitions);
        List<Slot> before =
            [.. (card.AF ?? []).Select((id, slot) => new Slot(id, card.AA?.ElementAtOrDefault(slot) ?? 0))];
        var untouched = before.Skip(request.Strs.Length).ToList();
        before.RemoveRange(before.Count - untouched.Count, untouched.Count); // what stays cannot also move

        List<Slot> after = [];
        List<CommodityAmount> price = [];
        foreach (var id in request.Strs)
        {
            if (id is AttributeCardDefinition.EmptySlot or "")
            {
                after.Add(new(AttributeCardDefinition.EmptySlot, 0));
                continue;
            }

            if (Loadable(id, building, player) is not { } attribute)
                return Refusals.Locked;

            // A gun is topped up, also with another kind. Elsewhere what is loaded already stays, in whichever slot.
            var isGun = building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeTurret;
            if (!isGun && TakeLoaded(before, id, building) is { } kept)
            {
                after.Add(kept);
                continue;
            }

            price.AddRange(
                BuildingAmmo.ReloadPrice(attribute, isGun ? before.ElementAtOrDefault(after.Count).Ammo : 0, player));
            after.Add(new(id, BuildingAmmo.Full));
        }

        after.AddRange(untouched);
        if (!HasRoomFor(after, building, player))
            return Refusals.NoRoom;

        (card.AF, card.AA) = ([.. after.Select(slot => slot.ID)], [.. after.Select(slot => slot.Ammo)]);
        return profile.Pay(price) ? null : Refusals.CannotPay;
    }

    /// <remarks>Research may have ended since the client read the slots, so it may name an earlier level.</remarks>
    static Slot? TakeLoaded(List<Slot> slots, string id, BuildingCardDefinition building)
    {
        // The headquarters names its spent slots again with every change, which is no order to refill them.
        var index = slots.FindIndex(slot =>
            FriendlyIDs.Base(slot.ID) == FriendlyIDs.Base(id) && (slot.Ammo > 0 || building.IsHeadquarters));
        if (index < 0)
            return null;

        var loaded = slots[index];
        slots.RemoveAt(index);
        return loaded;
    }

    static AttributeCardDefinition? Loadable(string id, BuildingCardDefinition building, RuleContext player)
    {
        var attribute = player.Definitions.CardDefinition<AttributeCardDefinition>(id);
        var owned =
            player.Definition<AttributeCardDefinition>(AttributeCardDefinition.GetCard(FriendlyIDs.Base(id), player));
        var isHeld = owned?.Level >= attribute?.Level || building.DefaultAttributes()?.Contains(id) == true;
        return isHeld && building.ValidAttributes()?.Contains(id) == true ? attribute : null;
    }

    static bool HasRoomFor(List<Slot> slots, BuildingCardDefinition building, RuleContext player)
    {
        var loaded = slots.Count(slot => slot.ID != AttributeCardDefinition.EmptySlot);
        if (!building.IsHeadquarters)
            return loaded <= building.AttributeSlots();

        var mechs = slots.Count(slot => slot.ID.HasPrefix(AttributeCardDefinition.Mech));
        return mechs <= 1
            && loaded - mechs <= AttributeCardDefinition.GetModValue(AttributeCardDefinition.Turrets, player);
    }

    readonly record struct Slot(string ID, int Ammo);
}
