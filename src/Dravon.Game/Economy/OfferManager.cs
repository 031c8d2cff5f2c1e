namespace Dravon;

/// <summary>The special offers, and which of them is due.</summary>
public sealed partial class OfferManager : MonoSingletonAuto<OfferManager>
{
    /// <summary>What conditions may ask about each offer: seen, viewed, expired.</summary>
    public Dictionary<string, int> BuildExpressionParameterMap() => [];

    public int EnumerateData() => 1;

    public void LoadData() => ServerDataManager.Instance.RequestDataFile2("OfferData.JSON", _ => { });

    public bool CanShowInterstitials(string proxyOfferID) => false;

    public string[] GetIAPIDs() => [];

    /// <returns>Empty while no offer is live.</returns>
    public string ActiveOffer() => "";

    public OfferData? GetOffer(string fid) => null;

    public bool OfferHasBeenViewed(OfferData offer) => false;

    /// <summary>One special offer.</summary>
    public sealed class OfferData
    {
        public bool OldSystemProxy;
    }
}
