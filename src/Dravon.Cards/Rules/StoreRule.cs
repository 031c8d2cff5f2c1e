namespace Dravon.Cards;

/// <summary>The store takes no money: a crate of gems makes the player wait for the next, an offer is had once.</summary>
public static class StoreRule
{
    /// <summary>Counts the purchases; its time stamp is the end of the wait.</summary>
    public const string Receipts = "commodityIAPsBought";

    public static bool HasTaken(OfferData offer, RuleContext player) =>
        player.Profile.ConsumedOffers?.Contains(offer.FriendlyID) == true;

    /// <summary>All crates share one wait. Offers neither have nor start one.</summary>
    public static TimeSpan WaitLeft(OfferData offer, RuleContext player) =>
        offer.GemStoreProxy && player.FindCard(Receipts) is { TS: [{ } end, ..] } && end.Time > player.Now
            ? end.Time - player.Now
            : TimeSpan.Zero;

    public static bool CanTake(OfferData offer, RuleContext player) =>
        !HasTaken(offer, player) && WaitLeft(offer, player) == TimeSpan.Zero;
}
