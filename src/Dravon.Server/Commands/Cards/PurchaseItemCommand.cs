namespace Dravon.Server;

/// <summary>Sells an item for the game's own goods: land, a look, experience, card packs.</summary>
sealed class PurchaseItemCommand : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        var offer = Array.Find(profile.Data.Purchases, offered => offered.Id == request.Strs.FirstOrDefault());
        if (offer?.For(profile.Context) is not { Items: [_, ..] } item
            || !profile.Context.Criteria.Hold(item.VisibilityCriteria))
            reply.Refuse(Refusals.Locked);
        else if (Array.TrueForAll(item.Items, entry => HasForGood(entry, profile)))
            reply.Refuse("bought already");
        else if (SkipsLand(item, profile))
            reply.Refuse(Refusals.Locked);
        else if (!profile.Pay(item.Costs))
            reply.Refuse(Refusals.CannotPay);
        else
            Deliver(item, profile, reply);
    }

    /// <summary>An attribute is of use only once, so a second tap on its button must not cost again.</summary>
    static bool HasForGood(string entry, PlayerProfile profile) =>
        entry == HomeLand.DeedOf(HomeLand.FirstSegment)
        || profile.Context.CardByFriendlyID(CardTypes.Attribute, entry) != null;

    /// <summary>Land opens in one order, and its chests grow along it.</summary>
    static bool SkipsLand(PurchaseItem item, PlayerProfile profile) => HomeLand.OpeningOrder
        .Select(HomeLand.DeedOf)
        .Where(deed => !HasForGood(deed, profile))
        .SkipWhile(item.Items.Contains)
        .Any(item.Items.Contains);

    static void Deliver(PurchaseItem item, PlayerProfile profile, Reply reply)
    {
        List<string> doubles = [];
        reply.Reveal(profile.Grant(item.Items, doubles), doubles);

        // New land comes with obstacles, and with chests at its pier, whose ids name it by its place in the order.
        foreach (var (place, segment) in HomeLand.OpeningOrder.Index())
        {
            if (!item.Items.Contains(HomeLand.DeedOf(segment)))
                continue;

            foreach (var obstacle in profile.Data.Rules.LandObstacles.GetValueOrDefault(segment) ?? [])
                profile.Add(new MetaCard(obstacle));
            foreach (var chest in profile.Data.Definitions.CardDefinitions<MiscCardDefinition>())
            {
                if (chest.FriendlyID.HasPrefix($"{MiscCards.PierChestPrefix}{place}"))
                    profile.Add(chest.FriendlyID);
            }
        }
    }
}
