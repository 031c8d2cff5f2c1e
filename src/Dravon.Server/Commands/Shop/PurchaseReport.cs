namespace Dravon.Server;

/// <summary>Pays out what the store has sold, once for each transaction however often it is reported.</summary>
sealed class PurchaseReport : Command
{
    public override void Run(Request request, PlayerProfile profile, Reply reply)
    {
        if (request.Strs is not [_, _, _, { Length: > 0 } transaction, var offerID, var product])
        {
            reply.Refuse("no transaction");
            return;
        }

        var till = profile.State<Till>();
        if (!till.Settled.Add(transaction))
            return;

        // A game that was restarted in between knows only the product.
        if (offerID.Length == 0)
            offerID = till.Opened.GetValueOrDefault(product, "");

        if (Till.Find(product, offerID, profile.Data) is not { } offer)
            reply.Refuse("no such product");
        else if (!MayTake(offer, profile))
            reply.Refuse(Refusals.Locked);
        else
            Deliver(offer, profile, reply);
    }

    static bool MayTake(OfferData offer, PlayerProfile profile) => StoreRule.CanTake(offer, profile.Context)
        && (offer.GemStoreProxy || profile.Context.Criteria.Holds(offer.ResolvedCriteria));

    static void Deliver(OfferData offer, PlayerProfile profile, Reply reply)
    {
        reply.Reveal(profile, offer.OfferItems is [_, ..] items ? items : [$"{Commodities.Gem}:{offer.Gems}"]);
        profile.Give(Commodities.VIP, (int)(offer.Gems * profile.Data.Rules.GuestPointsPerGem));
        profile.Give(StoreRule.Receipts, 1);
        if (offer.GemStoreProxy)
            profile.FindByFID(StoreRule.Receipts)!.TS = [new ServerTime(profile.Now.AddDays(offer.WaitDays))];
        else
            profile.Record.ConsumedOffers = [.. profile.Record.ConsumedOffers ?? [], offer.FriendlyID];

        if (offer.IapID == profile.Data.Tunables.OfferIAP_ProductID.For(profile.Record.Random))
            profile.State<Allowances>().MemberSince = profile.Now.Date;
    }
}
