namespace Dravon;

/// <summary>One thing that the store has.</summary>
public sealed record StoreProduct(string Id, StoreProduct.Kind Type, StoreProduct.Label Metadata)
{
    public enum Kind { Consumable, NonConsumable, Subscription }

    public bool AvailableToPurchase { get; init; } = true;

    /// <summary>Empty until it has been bought.</summary>
    public string TransactionId { get; init; } = "";

    /// <summary>How long the crate makes the player wait, in words.</summary>
    public static string WaitText(OfferData crate) =>
        TextManager.Msg(crate.WaitDays == 1 ? "TIMEREMAINING_Day" : "TIMEREMAINING_Days", ("<DAYS>", crate.WaitDays));

    /// <summary>What the store says of a product, in the player's language and as things stand now.</summary>
    public sealed class Label(OfferData offer)
    {
        public decimal LocalizedPrice => 0;

        /// <summary>The code that stands for no currency at all.</summary>
        public string IsoCurrencyCode => "XXX";

        public string LocalizedTitle => TextManager.Msg($"STORE_Title_{offer.IapID}");

        /// <summary>The wait is the price.</summary>
        public string LocalizedPriceString =>
            StoreRule.WaitLeft(offer, ProfileManager.Instance.Rules) is { Ticks: > 0 } wait
                ? TextManager.Msg("STORE_Price_Wait", ("<VALUE>", MenuMode_Helpers.FormatTimeShort(wait)))
                : TextManager.Msg("STORE_Price_Free");

        public string LocalizedDescription => offer.GemStoreProxy
            ? TextManager.Msg("STORE_Crate_Desc", ("<GEMS>", offer.Gems), ("<WAIT>", WaitText(offer)))
            : TextManager.Msg("STORE_Offer_Desc");
    }
}
