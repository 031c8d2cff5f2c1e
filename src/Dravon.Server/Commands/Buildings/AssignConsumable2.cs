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
        List<(string ID, int Ammo)> before =
            [.. (card.AF ?? []).Select((id, slot) => (id, card.AA?.ElementAtOrDefault(slot) ?? 0))];
        var untouched = before.Skip(request.Strs.Length).ToList();
        before.RemoveRange(before.Count - untouched.Count, untouched.Count); // what stays cannot also move
        var isGun = building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeTurret;

        List<(string ID, int Ammo)> after = [];
        List<CommodityAmount> price = [];
        foreach (var id in request.Strs)
        {
            if (id is AttributeCardDefinition.EmptySlot or "")
            {
                after.Add((AttributeCardDefinition.EmptySlot, 0));
                continue;
            }

            if (Loadable(id, building, player) is not { } attribute)
                return Refusals.Locked;

            // A gun is topped up, also with another kind. Elsewhere what is loaded already stays, in whichever slot.
            // The headquarters names its spent slots again with every change, which is no order to refill them.
            // Research may have ended since the client read the slots, so it may name an earlier level.
            var kind = FriendlyIDs.Base(id);
            var kept = isGun
                ? -1
                : before.FindIndex(slot =>
                    FriendlyIDs.Base(slot.ID) == kind && (slot.Ammo > 0 || building.IsHeadquarters));
            if (kept >= 0)
            {
                after.Add(before[kept]);
                before.RemoveAt(kept);
                continue;
            }

            price.AddRange(
                BuildingAmmo.ReloadPrice(attribute, isGun ? before.ElementAtOrDefault(after.Count).Ammo : 0, player));
            after.Add((id, BuildingAmmo.Full));
        }

        after.AddRange(untouched);
        if (!HasRoomFor(after.ConvertAll(slot => slot.ID), building, player))
            return Refusals.NoRoom;

        (card.AF, card.AA) = ([.. after.Select(slot => slot.ID)], [.. after.Select(slot => slot.Ammo)]);
        return profile.Pay(price) ? null : Refusals.CannotPay;
    }

    static AttributeCardDefinition? Loadable(string id, BuildingCardDefinition building, RuleContext player)
    {
        var attribute = player.Definitions.CardDefinition<AttributeCardDefinition>(id);
        var owned =
            player.Definition<AttributeCardDefinition>(AttributeCardDefinition.GetCard(FriendlyIDs.Base(id), player));
        var isHeld = owned?.Level >= attribute?.Level || building.DefaultAttributes()?.Contains(id) == true;
        return isHeld && building.ValidAttributes()?.Contains(id) == true ? attribute : null;
    }

    static bool HasRoomFor(List<string> slots, BuildingCardDefinition building, RuleContext player)
    {
        var loaded = slots.Count(id => id != AttributeCardDefinition.EmptySlot);
        if (!building.IsHeadquarters)
            return loaded <= building.AttributeSlots();

        var mechs = slots.Count(id => id.HasPrefix(AttributeCardDefinition.Mech));
        return mechs <= 1
            && loaded - mechs <= AttributeCardDefinition.GetModValue(AttributeCardDefinition.Turrets, player);
    }
}
