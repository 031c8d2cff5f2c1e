namespace Dravon;

/// <summary>The store itself. It asks the player, hands out transactions, and keeps each until it is confirmed.</summary>
/// <remarks>A transaction is on the disk before anybody hears of it, so no end of the program can lose one.</remarks>
public sealed class DesktopStore(IAPManager listener)
{
    public enum InitializationFailureReason { PurchasingUnavailable, NoProductsAvailable, AppNotKnown }

    public enum PurchaseFailureReason { UserCancelled, PaymentDeclined, ExistingPurchasePending }

    /// <summary>The profile's one open transaction, as "product|transaction".</summary>
    const string PendingKey = "Store_Pending";

    readonly List<StoreProduct> products = [];

    public IReadOnlyList<StoreProduct> Products => products;

    StoreProduct? Pending => PlayerPrefsHelper.ReadString(PendingKey, "").Split('|') is [var id, var transaction]
        && Find(id) is { } product
            ? product with { TransactionId = transaction }
            : null;

    public void Initialise(IEnumerable<(string Id, StoreProduct.Kind Type)> wanted)
    {
        if (!Fetch(wanted))
        {
            listener.OnInitializeFailed(InitializationFailureReason.NoProductsAvailable);
            return;
        }

        listener.OnInitialized();
        RestoreTransactions();
    }

    /// <summary>The store has the products that an offer names.</summary>
    /// <returns>False if it has none at all.</returns>
    public bool Fetch(IEnumerable<(string Id, StoreProduct.Kind Type)> wanted)
    {
        foreach (var (id, type) in wanted)
        {
            if (Find(id) == null && OfferManager.Instance.GetOfferByIAP(id) is { } offer)
                products.Add(new(id, type, new(offer)));
        }

        return products.Count > 0;
    }

    public void InitiatePurchase(string productId)
    {
        var (product, player) = (Find(productId)!, ProfileManager.Instance.Rules);
        var offer = OfferManager.Instance.GetOfferByIAP(productId)!;
        if (Pending != null)
            Decline(product, PurchaseFailureReason.ExistingPurchasePending, TextManager.Msg("STORE_Declined_Pending"));
        else if (StoreRule.HasTaken(offer, player))
            Decline(product, PurchaseFailureReason.PaymentDeclined, TextManager.Msg("STORE_Declined_Taken"));
        else if (StoreRule.WaitLeft(offer, player) is { Ticks: > 0 } wait)
            Decline(
                product, PurchaseFailureReason.PaymentDeclined,
                TextManager.Msg("STORE_Declined_Wait", ("<VALUE>", MenuMode_Helpers.FormatTime(wait))));
        else
            StorePrompt.Ask(product.Metadata.LocalizedTitle, product.Metadata.LocalizedDescription, agreed =>
            {
                if (agreed)
                    Sell(product);
                else
                    listener.OnPurchaseFailed(product, PurchaseFailureReason.UserCancelled);
            });
    }

    /// <summary>A purchase that failed has no transaction, and so closes none.</summary>
    public void ConfirmPendingPurchase(StoreProduct product)
    {
        if (Pending?.TransactionId == product.TransactionId)
            KeepPending("");
    }

    /// <summary>Reports again what was never confirmed.</summary>
    public void RestoreTransactions()
    {
        if (Pending is { } bought)
            Report(bought);
    }

    static void KeepPending(string transaction)
    {
        PlayerPrefsHelper.WriteString(PendingKey, transaction);
        Prefs.Save();
    }

    StoreProduct? Find(string id) => products.Find(product => product.Id == id);

    void Decline(StoreProduct product, PurchaseFailureReason reason, string why) =>
        StorePrompt.Tell(product.Metadata.LocalizedTitle, why, () => listener.OnPurchaseFailed(product, reason, why));

    void Sell(StoreProduct product)
    {
        var bought = product with { TransactionId = Guid.NewGuid().ToString("N") };
        KeepPending($"{bought.Id}|{bought.TransactionId}");
        Report(bought);
    }

    void Report(StoreProduct bought)
    {
        if (listener.ProcessPurchase(bought))
            ConfirmPendingPurchase(bought);
    }
}
