/*
 * Turns one step of a store purchase into a log event: BuildIapDic joins the caller's outcome to
 * the details that PurchaseManager holds, and IapAction sends the result through SA_Iap. The
 * details are read during the call, so report a step while its purchase is still the current one.
 */
using static Dravon.PurchaseManager;

namespace Dravon;

// The steps of a purchase in the store.
public sealed partial class AnalyticsDataManager
{
    public void IapAction(string actionSource, PurchaseErrorCodes errorCode, string errorText, string transactionId) =>
        SA_Iap(BuildIapDic(actionSource, errorCode, errorText, transactionId));

    public Dictionary<string, object> BuildIapDic(
        string actionSource, PurchaseErrorCodes errorCode, string errorText, string transactionId)
    {
        var purchase = PurchaseManager.Instance;
        // None counts as success, like Completed. After "PlayGame" and then "uiDialog_Shop",
        // "luip" is "PlayGame".
        return new()
        {
            ["actsor"] = actionSource,
            ["actsuc"] = errorCode is PurchaseErrorCodes.Completed or PurchaseErrorCodes.None,
            ["errco"] = $"{errorCode}".ToLowerInvariant(),
            ["errtx"] = errorText,
            ["uid"] = purchase.PurchaseUid,
            ["stnam"] = purchase.PurchaseStoreName,
            ["iapID"] = purchase.PurchaseIapId,
            ["prmqt"] = purchase.PurchaseGoldQuantity,
            ["tprip"] = purchase.PurchaseTotalPricePaid,
            ["curr"] = purchase.PurchaseCurrencyCode,
            ["luip"] = lastGamePoint2,
            ["txid"] = transactionId,
            ["oid"] = purchase.PurchaseOfferFID,
        };
    }
}
