namespace Dravon.Cards;

/// <summary>The store takes no money: a crate of gems makes the player wait for the next, an offer is had once.</summary>
public static class StoreRule
{
    /// <summary>Counts the purchases; its time stamp is the end of the wait.</summary>
    public const string Receipts = "commodityIAPsBought";

    public static bool HasTaken(OfferData offer, RuleContext player) =>
        player.Profile.ConsumedOffers?.Contains(offer.FriendlyID) == true;

    /// <summary>
    /// A crate first opens after its own wait since the first login. After that all crates share the wait that the
    /// last one has brought. Offers neither have nor start one.
    /// </summary>
    public static TimeSpan WaitLeft(OfferData offer, RuleContext player)
    {
        if (!offer.GemStoreProxy)
            return TimeSpan.Zero;

        var opens = (player.Profile.FirstLogin?.Time ?? player.Now).AddDays(offer.WaitDays);
        if (player.FindCard(Receipts) is { TS: [{ } end, ..] } && end.Time > opens)
            opens = end.Time;
        return opens > player.Now ? opens - player.Now : TimeSpan.Zero;
    }

    public static bool CanTake(OfferData offer, RuleContext player) =>
        !HasTaken(offer, player) && WaitLeft(offer, player) == TimeSpan.Zero;
}
