namespace Dravon;

/// <summary>The special offers, and which of them is due.</summary>
/// <remarks>
/// An offer shows from the moment its criteria hold, and for its duration after the player has first seen it.
/// </remarks>
public sealed partial class OfferManager : MonoSingletonAuto<OfferManager>
{
    const string OfferKeyPrefix = "ofs_", KeyBaseVersion = "0";
    const string FirstTimeSeenKeyBase = $"{OfferKeyPrefix}{KeyBaseVersion}_FTS";
    const string ViewedKeyBase = $"{OfferKeyPrefix}{KeyBaseVersion}_OBV";

    OfferData[] offerData = [];

    /// <summary>The live offer that the round robin tests next, and the last that it found active.</summary>
    int nextLiveOffer;

    string enumeratedOffer = "";

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public int EnumerateData() => 1;

    public void LoadData() =>
        ServerDataManager.Instance.RequestRecords<DataList<OfferData>>("OfferData.JSON", file => offerData = file.Data);

    public string[] AllOfferIDs() => Array.ConvertAll(offerData, offer => offer.FriendlyID);

    /// <summary>The products that the store must know.</summary>
    public string[] GetIAPIDs() => ProductsOf(offerData);

    public string[] GetGemStoreOfferIDs() =>
        [.. offerData.Where(offer => offer.GemStoreProxy).Select(offer => offer.FriendlyID)];

    public string[] GetGemStoreIAPIDs() => ProductsOf(offerData.Where(offer => offer.GemStoreProxy));

    public OfferData? GetOffer(string fid)
    {
        foreach (var offer in offerData)
        {
            if (offer.FriendlyID == fid)
                return offer;
        }

        return null;
    }

    public OfferData? GetOfferByIAP(string id) => Array.Find(offerData, offer => offer.IapID == id);

    public string GetOfferContent(string offerID) => GetOffer(offerID)?.ContentID ?? "";

    public string OfferIAP(string offerID) => GetOffer(offerID)?.IapID ?? "";

    public string[] OfferItemsDisplay(string offerID) => GetOffer(offerID)?.OfferItemsDisplay ?? [];

    /// <returns>0 for an offer without a product in the store.</returns>
    public int OfferGems(string offerID) =>
        OfferIAP(offerID) is [_, ..] product && IAPManager.Instance.Item(product) != null ? ResolveIAPGems(product) : 0;

    /// <returns>-1 for an unknown product.</returns>
    public int ResolveIAPGems(string iapID) => LastWithProduct(iapID)?.Gems ?? -1;

    /// <returns>-1 for an unknown product.</returns>
    public int ResolveIAPGemsPrevious(string iapID) => LastWithProduct(iapID)?.GemsPrevious ?? -1;

    /// <returns>Empty while no offer is live.</returns>
    public string ActiveOffer() => Tunables.EnableNewOfferSystem ? Tunables.LiveOffers.Find(IsDue) ?? "" : "";

    /// <summary>The same for every step: each call tests one of the live offers only.</summary>
    public string ActiveOfferRoundRobin()
    {
        var live = Tunables.LiveOffers;
        if (!Tunables.EnableNewOfferSystem || live.Count == 0)
            return "";

        var fid = live[nextLiveOffer++ % live.Count];
        if (IsDue(fid))
            (enumeratedOffer, nextLiveOffer) = (fid, 0);
        else if (enumeratedOffer == fid)
            enumeratedOffer = "";
        return enumeratedOffer;
    }

    public void OnReturnToMainMenu() => nextLiveOffer = 0;

    public bool EvaluateOfferTrigger(OfferData offer) =>
        !StoreRule.HasTaken(offer, ProfileManager.Instance.Rules)
        && ProfileManager.Instance.EvaluateExpressionBool(offer.ResolvedCriteria)
        && (!OfferHasBeenSeen(offer) || OfferInDisplayPeriod(offer));

    /// <summary>Its badge has been on the screen.</summary>
    public bool OfferHasBeenSeen(OfferData offer) =>
        PlayerPrefsHelper.ContainsKey(offer.StorageKey(FirstTimeSeenKeyBase));

    /// <summary>It has been opened.</summary>
    public bool OfferHasBeenViewed(OfferData offer) => PlayerPrefsHelper.ContainsKey(offer.StorageKey(ViewedKeyBase));

    public bool OfferInDisplayPeriod(OfferData offer) => SinceFirstSeen(offer)?.TotalMinutes < offer.Duration;

    /// <summary>In seconds.</summary>
    public int OfferTimeRemaining(string offerID) =>
        GetOffer(offerID) is { } offer && SinceFirstSeen(offer) is { } since
            ? (int)Math.Max(offer.Duration * 60L - (long)since.TotalSeconds, 0)
            : 0;

    /// <summary>The first call starts the offer's clock.</summary>
    public void OnOfferSeen(string offerID)
    {
        if (GetOffer(offerID) is not { } offer || OfferHasBeenSeen(offer))
            return;

        var now = ProfileManager.Instance.GetServerTime();
        PlayerPrefsHelper.WriteString(offer.StorageKey(FirstTimeSeenKeyBase), now.Ticks.ToString());
    }

    public void OnOfferViewed(string offerID)
    {
        if (GetOffer(offerID) is { } offer)
            PlayerPrefsHelper.WriteInt(offer.StorageKey(ViewedKeyBase), 1);
    }

    /// <param name="proxyOfferID">An offer whose criteria say who is shown adverts.</param>
    public bool CanShowInterstitials(string proxyOfferID) =>
        Tunables.EnableInterstitials
        && GetOffer(proxyOfferID) is { } proxy
        && ProfileManager.Instance.EvaluateExpressionBool(proxy.Criteria);

    /// <summary>What conditions may ask about each offer: seen, viewed, expired.</summary>
    public Dictionary<string, int> BuildExpressionParameterMap()
    {
        Dictionary<string, int> values = [];
        foreach (var offer in offerData)
        {
            var seen = OfferHasBeenSeen(offer);
            values[$"offerSeen_{offer.FriendlyID}"] = seen ? 1 : 0;
            values[$"offerViewed_{offer.FriendlyID}"] = OfferHasBeenViewed(offer) ? 1 : 0;
            values[$"offerExpired_{offer.FriendlyID}"] = seen && !OfferInDisplayPeriod(offer) ? 1 : 0;
        }

        return values;
    }

    static string[] ProductsOf(IEnumerable<OfferData> offers) =>
        [.. offers.Select(offer => offer.IapID).Where(id => id.Length > 0).Distinct()];

    static TimeSpan? SinceFirstSeen(OfferData offer) =>
        long.TryParse(PlayerPrefsHelper.ReadString(offer.StorageKey(FirstTimeSeenKeyBase), null), out var ticks)
            ? TimeSpan.FromTicks(ProfileManager.Instance.GetServerTime().Ticks - ticks)
            : null;

    OfferData? LastWithProduct(string iapID) =>
        iapID.Length == 0 ? null : Array.FindLast(offerData, offer => offer.IapID == iapID);

    bool IsDue(string fid) => GetOffer(fid) is { } offer && EvaluateOfferTrigger(offer);
}
