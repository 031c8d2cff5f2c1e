namespace Dravon.Server;

/// <summary>What the server remembers of a player's purchases in the store.</summary>
public sealed class Till
{
    /// <summary>By product: the offer for which a purchase was last opened.</summary>
    public Dictionary<string, string> Opened = [];

    /// <summary>The transactions that have been paid out.</summary>
    public HashSet<string> Settled = [];

    /// <param name="offerID">Empty for the first offer of the product.</param>
    public static OfferData? Find(string product, string offerID, GameData data) => Array.Find(data.Offers, offer =>
        product.Length > 0 && offer.IapID == product && (offerID.Length == 0 || offer.FriendlyID == offerID));
}
