/*
 * Init creates the store, which calls back into OnInitialized or OnInitializeFailed before Init
 * returns. From then on GetInitErrorCode is the gate for purchases, confirmations and added
 * products: it lets them pass only after a good start and while no restore runs and no fetch has
 * failed. StartPurchase hands over to the store, whose outcome comes back through ProcessPurchase
 * or OnPurchaseFailed to the one listener kept from Init. The listener's answer decides whether
 * the transaction is closed at once or stays open for a later ConfirmPurchase.
 */
namespace Dravon;

/// <summary>The game's door to the store. It knows products and transactions, but nothing of gems or the server.</summary>
/// <remarks>No error leaves it: whatever a listener throws, a transaction must end up either closed or kept.</remarks>
public sealed class IAPManager : MonoSingletonAuto<IAPManager>
{
    public enum ErrorCodes
    {
        Ok,
        Exception,
        NotInitialised,
        AddingIaps,
        RestoringIaps,
        /// <summary>
        /// The values 5 and 6 are left out, so the codes from here on run from 7 to 13.
        /// </summary>
        IapUnknown = 7,

        /// <summary>Spelt as analytics knows it.</summary>
        IapUnvailable,
        Restricted,
        /// <summary>
        /// This and the next two must keep the order of the store's InitializationFailureReason,
        /// because ConvertFailCode adds the reason to this value.
        /// </summary>
        NotInitialisedPurchasingUnavailable,
        NotInitialisedNoProductsAvailable,
        NotInitialisedAppNotKnown,
        NotInitialisedOther,
    }

    readonly List<IapItem> iapItems = [];
    DesktopStore? store;
    ErrorCodes initStatus = ErrorCodes.NotInitialised;
    /// <summary>
    /// Either flag closes the gate though the start succeeded. The first stays set after a fetch
    /// that finds no products, the second only for the length of a restore.
    /// </summary>
    bool addingProducts, isRestoringProducts;
    int initAddCount;
    Func<PurchaseEventData, bool>? purchaseEventDel;
    Action? initSuccessDel;
    Action<ErrorCodes>? initFailureDel;

    /// <summary>
    /// Once true it stays true, whereas CanUse can turn false again.
    /// </summary>
    public bool InitialProductAddCompleted => initStatus == ErrorCodes.Ok;

    public bool CanUse => GetInitErrorCode() == ErrorCodes.Ok;

    public bool CanPurchase => true;

    public string StoreName { get; private set; } = "";

    public IReadOnlyList<IapItem> IapItems => iapItems;

    /// <summary>
    /// NoProductsAvailable is 1, so 10 + 1 gives 11, NotInitialisedNoProductsAvailable. A value
    /// outside the enum becomes NotInitialisedOther.
    /// </summary>
    public static ErrorCodes ConvertFailCode(DesktopStore.InitializationFailureReason reason) => Enum.IsDefined(reason)
        ? ErrorCodes.NotInitialisedPurchasingUnavailable + (int)reason
        : ErrorCodes.NotInitialisedOther;

    public ErrorCodes GetInitErrorCode() =>
        initStatus != ErrorCodes.Ok ? initStatus
        : addingProducts ? ErrorCodes.AddingIaps
        : isRestoringProducts ? ErrorCodes.RestoringIaps
        : ErrorCodes.Ok;

    /// <summary>A start that has failed is not tried again; after one that succeeded this adds products.</summary>
    /// <param name="purchaseEvent">Hears of every result, and says whether to close its transaction now.</param>
    public ErrorCodes Init(
        Func<PurchaseEventData, bool> purchaseEvent, string[]? consumables, string[]? nonConsumables,
        string[]? subscriptions, Action? initSuccess, Action<ErrorCodes>? initFailure, Action? addSuccess,
        Action<ErrorCodes>? addFailure)
    {
        Log.Info($"IAPManager.Init {++initAddCount}");
        // On this path purchaseEvent, initSuccess and initFailure are ignored: the listener of the
        // first start stays.
        if (InitialProductAddCompleted)
            return AddProducts(consumables, nonConsumables, subscriptions, addSuccess, addFailure);
        if (store != null)
            return ErrorCodes.NotInitialised;

        (purchaseEventDel, initSuccessDel, initFailureDel) = (purchaseEvent, initSuccess, initFailure);
        (StoreName, store) = ("GooglePlay", new DesktopStore(this));
        // The store calls back during this call, so the delegates and the store field must be set
        // before it. Ok means only that nothing was thrown: with no products initFailure is
        // invoked, and the code is still Ok.
        var code = Guarded(() => store.Initialise(Definitions(consumables, nonConsumables, subscriptions)));
        // Only an exception before the start was complete drops the store, which lets a later Init
        // try again. One thrown after OnInitialized leaves a store that works.
        if (code != ErrorCodes.Ok && !InitialProductAddCompleted)
            store = null;

        Log.Info($"IAPManager.Init:end {initAddCount}");
        return code;
    }

    /// <summary>After a fetch that fails nothing can be bought until the next start.</summary>
    public ErrorCodes AddProducts(
        string[]? consumables, string[]? nonConsumables, string[]? subscriptions, Action? addSuccess,
        Action<ErrorCodes>? addFailure)
    {
        Log.Info($"IAPManager.AddProducts {++initAddCount}");
        return WhenReady(() =>
        {
            // Fetch is true as long as the store holds any product, earlier ones included. Ids
            // without an offer are passed over silently, so success does not prove that each id
            // was added.
            addingProducts = !store!.Fetch(Definitions(consumables, nonConsumables, subscriptions));
            if (addingProducts)
            {
                addFailure?.Invoke(ErrorCodes.NotInitialisedNoProductsAvailable);
                return;
            }

            UpdateItems();
            addSuccess?.Invoke();
        });
    }

    public IapItem? Item(string id)
    {
        var item = iapItems.Find(known => known.ProductId == id);
        if (item == null)
            Log.Warn($"Unknown iap : {id}");
        return item;
    }

    public IapItem? Item(int index)
    {
        // A negative index or one past the end gives null here instead of an exception.
        var item = iapItems.ElementAtOrDefault(index);
        if (item == null)
            Log.Warn($"Bad iap index : {index}");
        return item;
    }

    /// <summary>The result comes later, to the listener given to <see cref="Init"/>.</summary>
    public ErrorCodes StartPurchase(string productId)
    {
        Log.Info($"IAPManager.StartPurchase {productId}");
        // The gate comes first: before the start the list is empty, and each id would seem
        // unknown. Ok also covers a purchase that the store declines, since that is told through
        // OnPurchaseFailed.
        var code = !CanUse ? GetInitErrorCode() : Item(productId) switch
        {
            null => ErrorCodes.IapUnknown,
            { AvailableToPurchase: false } => ErrorCodes.IapUnvailable,
            _ => Guarded(() => store!.InitiatePurchase(productId)),
        };
        if (code != ErrorCodes.Ok)
            Log.Info($"IAPManager.StartPurchase:{productId} :{code}");
        return code;
    }

    /// <summary>
    /// Meant for a listener that answered false and has delivered the goods since. It must pass the
    /// product it was given, because the store closes only the transaction whose id matches. During
    /// a restore this returns RestoringIaps and closes nothing.
    /// </summary>
    public ErrorCodes ConfirmPurchase(StoreProduct product, bool closeTransaction)
    {
        Log.Info($"IAPManager.ConfirmPurchase {product.Id} {GetInitErrorCode()}");
        return WhenReady(() =>
        {
            if (closeTransaction)
                store!.ConfirmPendingPurchase(product);
        });
    }

    /// <summary>The amounts last until the list of products is next fetched.</summary>
    public ErrorCodes SetVirtualData(string productId, int quantity, int offerQuantity)
    {
        if (!CanUse)
            return GetInitErrorCode();
        if (Item(productId) is not { } item)
            return ErrorCodes.IapUnknown;

        (item.Quantity, item.OfferQuantity) = (quantity, offerQuantity);
        return ErrorCodes.Ok;
    }

    /// <summary>Has the store report again what was never confirmed.</summary>
    public ErrorCodes StartRestoreApple(Action<bool>? finished)
    {
        Log.Info("IAPManager.StartRestoreApple");
        if (!CanUse)
            return GetInitErrorCode();

        // The store reports within the call below, so this flag is what marks those events as
        // Restored. It is cleared before the callback, which may therefore buy or confirm.
        isRestoringProducts = true;
        var code = Guarded(store!.RestoreTransactions);
        isRestoringProducts = false;
        // True says that the restore threw nothing, also when no transaction was open. An error of
        // the listener does not show here, as ProcessPurchase has caught it.
        finished?.Invoke(code == ErrorCodes.Ok);
        return code;
    }

    internal void OnInitialized()
    {
        Log.Info("IAPManager.OnInitialized");
        // Items first, then the status, then the listener, so that it finds a filled list and an
        // open gate. The store reports a transaction left open only after this returns, and with
        // Restored false.
        UpdateItems();
        initStatus = ErrorCodes.Ok;
        Guarded(() => initSuccessDel?.Invoke());
    }

    internal void OnInitializeFailed(DesktopStore.InitializationFailureReason reason)
    {
        Log.Info($"IAPManager.OnInitializeFailed {reason}");
        initStatus = ConvertFailCode(reason);
        // Not guarded here: an exception goes up to Init, which returns Exception and drops the
        // store.
        initFailureDel?.Invoke(initStatus);
    }

    /// <returns>Whether the store may close the transaction. After an error it may not: the goods would be lost.</returns>
    internal bool ProcessPurchase(StoreProduct product)
    {
        Log.Info("IAPManager.ProcessPurchase");
        // Stays false if the listener throws, so the transaction remains open and is reported
        // again at the next start or restore.
        var close = false;
        Guarded(() => close = purchaseEventDel?.Invoke(new(product, Success: true, isRestoringProducts)) ?? true);
        Log.Info($"IAPManager.ProcessPurchase result = {close}");
        return close;
    }

    internal void OnPurchaseFailed(StoreProduct product, DesktopStore.PurchaseFailureReason reason, string message = "")
    {
        Log.Info($"IAPManager.OnPurchaseFailed {product.Id} {reason} {message}");
        PurchaseEventData failure = new(product, Success: false, isRestoringProducts, reason, message);
        // The listener runs before ConfirmPurchase tests the gate. If it throws, nothing is
        // confirmed.
        Guarded(() => ConfirmPurchase(product, purchaseEventDel?.Invoke(failure) ?? true));
    }

    /// <summary>
    /// The position of an array is its kind: ids in the second get the kind of value 1. A null
    /// array adds nothing but keeps its place. The sequence is lazy and is read inside Fetch.
    /// </summary>
    static IEnumerable<(string, StoreProduct.Kind)> Definitions(params string[]?[] idsByKind) =>
        idsByKind.SelectMany((ids, kind) => (ids ?? []).Select(id => (id, (StoreProduct.Kind)kind)));

    /// <summary>
    /// Covers only what runs during the call. The player answers the store's prompt later, which is
    /// why ProcessPurchase and OnPurchaseFailed guard their listener themselves.
    /// </summary>
    static ErrorCodes Guarded(Action operation)
    {
        try
        {
            operation();
            return ErrorCodes.Ok;
        }
        catch (Exception e)
        {
            Log.Error("IAPManager", e);
            return ErrorCodes.Exception;
        }
    }

    /// <summary>
    /// While the gate is closed the operation is not run, so the callbacks of AddProducts stay
    /// silent and only the returned code tells.
    /// </summary>
    ErrorCodes WhenReady(Action operation) => CanUse ? Guarded(operation) : GetInitErrorCode();

    void UpdateItems()
    {
        // Items are made anew, so an IapItem kept from before no longer receives what
        // SetVirtualData sets.
        iapItems.Clear();
        iapItems.AddRange(store!.Products.Select(product => new IapItem(product)));
        Log.Info($"UpdIaps:{string.Concat(iapItems.Select(item => $"{item.ProductId},"))}");
    }

    /// <summary>A product with the gems that its button shows.</summary>
    public sealed class IapItem(StoreProduct product)
    {
        public string ProductId => product.Id;

        /// <summary>
        /// Zero until SetVirtualData gives an amount.
        /// </summary>
        public int Quantity { get; internal set; }

        /// <summary>The earlier amount, which is shown struck through.</summary>
        public int OfferQuantity { get; internal set; }

        public bool AvailableToPurchase => product.AvailableToPurchase;

        public StoreProduct.Kind ItemType => product.Type;

        public decimal LocalizedPrice => product.Metadata.LocalizedPrice;

        public string LocalizedPriceString => product.Metadata.LocalizedPriceString;

        public string IsoCurrencyCode => product.Metadata.IsoCurrencyCode;

        public string LocalizedTitle => product.Metadata.LocalizedTitle;

        public string LocalizedDescription => product.Metadata.LocalizedDescription;
    }

    /// <summary>How a purchase has ended in the store. Reason and message are those of a failure.</summary>
    public sealed record PurchaseEventData(
        StoreProduct Product, bool Success, bool Restored, DesktopStore.PurchaseFailureReason Reason = default,
        string Message = "")
    {
        public string ProductId => Product.Id;

        public string TransactionId => Product.TransactionId;
    }
}
