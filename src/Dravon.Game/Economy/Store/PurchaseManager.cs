/*
 * Takes a purchase through a fixed chain. RequestPurchase stores the order's details and both
 * handlers, refuses at once if a check fails, and otherwise asks the server to pre-validate.
 * OnPreValidated then starts the store, whose answer arrives in PurchaseEventHandler; a success is
 * sent to the server by Report, and its reply confirms the product with the store. Two fields
 * carry the state: postPurchaseHandler is set while a request awaits its result, and
 * reportingProduct while a report awaits its reply. A boot clears both.
 */
namespace Dravon;

/// <summary>One purchase at a time, from the tap on its button through the store to the server's delivery.</summary>
public sealed class PurchaseManager : MonoSingletonAuto<PurchaseManager>
{
    public enum PurchaseErrorCodes
    {
        Populate,
        Cache,
        Restricted,
        Network,
        Reporting,
        Completed,
        Cancelled,
        PreFailed,
        Failed,
        Invalid,
        InvalidCanRetry,
        None,
    }

    public delegate void PostPurchaseHandlerDel(PurchaseErrorCodes code, string errorText);

    public delegate void ReportedDel(bool serverError, bool gracefulFail);

    const string PreBuyStart = "PreBuyStart", PreBuyEnd = "PreBuyEnd", BuyEnd = "BuyEnd";

    /// <summary>Taken until the store speaks, whose question covers the screen.</summary>
    readonly ControlHold hold = new();
    PostPurchaseHandlerDel? postPurchaseHandler;
    ReportedDel? reportedHandler;
    StoreProduct? reportingProduct;

    /// <summary>Whether a transaction is closed without waiting for the server to deliver.</summary>
    public static bool CloseNow => !MetaConstsManager.Loaded || MetaConstsManager.MetaConsts.PurchaseCloseNow;

    public static bool IsProfileAccessible =>
        ProfileManager.ValidInstance && ServerDataManager.ValidInstance && ProfileManager.Instance.SafeToRequest();

    /// <summary>
    /// The setter lower-cases, so it must not be given null, and comparisons have to use lower case
    /// too.
    /// </summary>
    public string PurchaseStoreName { get; private set => field = value.ToLowerInvariant(); } = "";

    /// <summary>
    /// The lower-cased id goes to pre-validation and to StartPurchase, while the report sends the
    /// product's own Id unchanged.
    /// </summary>
    public string PurchaseIapId { get; private set => field = value.ToLowerInvariant(); } = "";

    /// <summary>In gems.</summary>
    public int PurchaseGoldQuantity { get; private set; }

    public float PurchaseTotalPricePaid { get; private set; }

    public string PurchaseCurrencyCode { get; private set => field = value.ToLowerInvariant(); } = "";

    /// <summary>
    /// The server time at the request in round-trip format, lower-cased by the setter: the "T"
    /// between date and time becomes "t".
    /// </summary>
    public string PurchaseUid { get; private set => field = value.ToLowerInvariant(); } = "";

    /// <summary>
    /// Keeps its case, unlike the other texts of the order.
    /// </summary>
    public string PurchaseOfferFID { get; private set; } = "";

    public bool IsReporting => reportingProduct != null;

    static IAPManager Store => IAPManager.Instance;

    static AnalyticsDataManager Analytics => AnalyticsDataManager.Instance;

    /// <summary>
    /// Uses empty texts rather than null, because the lower-casing setters would throw on null.
    /// </summary>
    public void PrepareToPurchase()
    {
        PurchaseStoreName = PurchaseIapId = PurchaseCurrencyCode = PurchaseUid = PurchaseOfferFID = "";
        (PurchaseGoldQuantity, PurchaseTotalPricePaid) = (0, 0);
    }

    /// <summary>Gives each offer's product the gems that its button is to show.</summary>
    public void UpdateIapQuantities(IEnumerable<string> offerIDs)
    {
        // OfType drops the ids for which GetOffer returns null, so an unknown offer is skipped and
        // the rest still get their gems.
        foreach (var offer in offerIDs.Select(OfferManager.Instance.GetOffer).OfType<OfferData>())
            Store.SetVirtualData(offer.IapID, offer.Gems, offer.GemsPrevious);
    }

    /// <param name="onResult">Always runs, and once.</param>
    /// <param name="onReported">Runs after a completed purchase, when the server has answered its report.</param>
    public void RequestPurchase(
        string offerFID, IAPManager.IapItem item, PostPurchaseHandlerDel onResult, ReportedDel? onReported = null)
    {
        // The store's question about the last order may lie behind another message, which the shop covers.
        if (postPurchaseHandler != null)
        {
            // Only the new caller is answered. The fields are left alone, since the purchase under
            // way still needs its own handler, price and uid.
            onResult(PurchaseErrorCodes.Cancelled, "");
            return;
        }

        UIHelper.DismissServerWaitDialog();
        (PurchaseStoreName, PurchaseIapId, PurchaseOfferFID) = (Store.StoreName, item.ProductId, offerFID);
        (PurchaseGoldQuantity, PurchaseTotalPricePaid) = (item.Quantity, (float)item.LocalizedPrice);
        (PurchaseCurrencyCode, PurchaseUid) = (item.IsoCurrencyCode, Analytics.GetServerTime().ToString("o"));
        (postPurchaseHandler, reportedHandler) = (onResult, onReported);

        // The first failing check wins: if the store cannot be used and a report is also open, the
        // code is Cache and not Reporting. None means that all four passed.
        var refusal = !Store.CanPurchase ? PurchaseErrorCodes.Restricted
            : !Store.CanUse ? PurchaseErrorCodes.Cache
            : IsReporting ? PurchaseErrorCodes.Reporting
            : !IsProfileAccessible ? PurchaseErrorCodes.Network
            : PurchaseErrorCodes.None;
        if (refusal != PurchaseErrorCodes.None)
        {
            // Only Cache has a further reason, the store's init error, and it goes to the
            // analytics alone; the caller gets the code with an empty text.
            var why = refusal == PurchaseErrorCodes.Cache ? $"{Store.GetInitErrorCode()}" : "";
            Analytics.IapAction(PreBuyStart, refusal, why, "");
            PostPurchaseHandler(refusal, "");
            return;
        }

        // Given back in OnPreValidated, or by a boot, after which that answer may never come.
        hold.Take();
        UIHelper.ShowServerWaitDialog();
        var record = Json.Write(Analytics.BuildIapDic(PreBuyStart, PurchaseErrorCodes.None, "", ""));
        ProfileManager.Instance.RequestPurchasePreValidate(PurchaseIapId, offerFID, record, OnPreValidated);
    }

    /// <summary>
    /// The field is emptied before the call, so the handler may itself request another purchase
    /// without being turned away, and a second result finds nothing to run. With no request waiting
    /// this does nothing.
    /// </summary>
    public void PostPurchaseHandler(PurchaseErrorCodes code, string errorText)
    {
        (var handler, postPurchaseHandler) = (postPurchaseHandler, null);
        handler?.Invoke(code, errorText);
    }

    /// <returns>Whether the store may close the transaction now.</returns>
    public bool PurchaseEventHandler(IAPManager.PurchaseEventData data)
    {
        // Undoes the call made in OnPreValidated before the store was started. It comes first so
        // that every outcome below passes through it.
        Analytics.IgnoreSessionEnd(false);
        if (!data.Success)
        {
            // The reason picks the code, and both parts go into the text: UserCancelled with the
            // message "closed" gives Cancelled and "UserCancelled!closed".
            var cancelled = data.Reason == DesktopStore.PurchaseFailureReason.UserCancelled;
            End(cancelled ? PurchaseErrorCodes.Cancelled : PurchaseErrorCodes.Failed, $"{data.Reason}!{data.Message}");
            return true;
        }

        // Only one report can be open, as reportingProduct holds a single product. False keeps
        // this transaction open in the store instead of losing it unreported.
        if (IsReporting)
        {
            Log.Warn($"Purchase Defer : {data.ProductId}:{data.TransactionId}");
            return false;
        }

        // Must come before End: the result handler may request another purchase, which overwrites
        // the uid, price and offer that the report is still to send.
        Report(data.Product);
        End(PurchaseErrorCodes.Completed, "");
        return CloseNow;

        void End(PurchaseErrorCodes code, string text)
        {
            Analytics.IapAction(BuyEnd, code, text, data.TransactionId);
            PostPurchaseHandler(code, text);
        }
    }

    // A boot drops the commands in flight, and may log another profile in.
    protected override void OnCreate() => EventManager.AddListener("OnBeginBootFlow", (_, _) =>
    {
        // If reportingProduct survived a dropped report, IsReporting would stay true, and later
        // purchases would be refused and their deliveries deferred.
        PrepareToPurchase();
        (reportingProduct, postPurchaseHandler, reportedHandler) = (null, null, null);
        hold.GiveBack();
    });

    void OnPreValidated(bool error)
    {
        hold.GiveBack();
        UIHelper.DismissServerWaitDialog();
        if (error)
        {
            // Not every error has a dialog of its own.
            var told = ServerErrorHandler.ProcessServerError();
            PostPurchaseHandler(told ? PurchaseErrorCodes.Failed : PurchaseErrorCodes.Network, "");
            return;
        }

        // Set before the store starts, so that an answer given during StartPurchase would still
        // have the last word.
        Analytics.IgnoreSessionEnd(true);
        var code = Store.StartPurchase(PurchaseIapId);
        // Ok means only that the store has taken the order. The caller's handler stays in place
        // until PurchaseEventHandler gets the outcome.
        if (code == IAPManager.ErrorCodes.Ok)
        {
            Analytics.IapAction(PreBuyEnd, PurchaseErrorCodes.None, "", "");
            return;
        }

        Analytics.IapAction(PreBuyEnd, PurchaseErrorCodes.PreFailed, $"{code}", "");
        Analytics.IgnoreSessionEnd(false);
        PostPurchaseHandler(PurchaseErrorCodes.PreFailed, $"{code}");
    }

    /// <summary>
    /// Takes the handler into a local first, so a later request cannot replace the one that belongs
    /// to this product. Setting reportingProduct makes IsReporting true until the reply.
    /// </summary>
    void Report(StoreProduct product)
    {
        (var reported, reportedHandler, reportingProduct) = (reportedHandler, null, product);
        ProfileManager.Instance.SnapshotCards();
        ProfileManager.Instance.RequestPurchaseReport(
            PurchaseUid, PurchaseTotalPricePaid, PurchaseCurrencyCode, product.TransactionId, PurchaseOfferFID,
            product.Id, error =>
            {
                // A report that did not arrive is made again at the next boot. A refusal is final.
                reportingProduct = null;
                Store.ConfirmPurchase(product, closeTransaction: !error);
                var refused = ServerDataManager.Instance.GetErrorType() == ServerDataManager.ServerErrorType.GracefulFail;
                // Both flags are needed to tell failures apart: (true, true) is a refusal by the
                // server, (true, false) another error such as a lost connection. It runs after
                // reportingProduct is cleared, so a purchase started from here is not refused as
                // Reporting.
                reported?.Invoke(error, refused);
                if (error)
                    ServerErrorHandler.ProcessServerError();
            });
    }
}
