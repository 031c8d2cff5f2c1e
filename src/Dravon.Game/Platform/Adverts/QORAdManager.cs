namespace Dravon;

/// <summary>The game's one door to video adverts. Whether any are offered is for its callers to decide.</summary>
public sealed class QORAdManager : MonoSingletonAuto<QORAdManager>
{
    const float LongestInterstitialSeconds = 45;

    static QORAdManager() => GameLoop.OnReset(() =>
    {
        OnVideoFinished = OnInterstitialAvailable = null;
        OnInterstitialFinished = null;
    });

    /// <summary>
    /// For networks that answer <see cref="IsInterstitialAvailable"/> late. The present one never calls it.
    /// </summary>
    public static Action<bool>? OnInterstitialAvailable { get; set; }

    /// <summary>A network that reports an interstitial as available also reports its end.</summary>
    public static Action? OnInterstitialFinished { get; set; }

    /// <summary>Set before <see cref="ShowVideoAd"/>; hears whether the video was watched to its end.</summary>
    public static Action<bool>? OnVideoFinished { get; set; }

    public QORAdProvider? AdProvider { get; private set; }

    public QORAdNetworks AdNetwork { get; private set; }

    /// <summary>The player's id at the advert network.</summary>
    public string CustomID { get; private set; } = "";

    public void Initialize(QORAdNetworks network, string id)
    {
        AdNetwork = network;
        SetID(id);
        if (network == QORAdNetworks.VessaAds)
            AdProvider = new QORAdProviderVessaAds(Host.GetOrAdd<VideoAdClient>());
        else
            Log.Info("QORAdManager.Initialize No AdProvider");
        AdProvider?.Initialize();
    }

    public void SetID(string id) => CustomID = id;

    public bool IsVideoAvailable(string zone)
    {
        if (AdProvider == null)
            Log.Info("QORAdManager.IsVideoAvailable NULL AdProvider");
        return AdProvider?.IsVideoAvailable(zone) == true;
    }

    /// <returns>
    /// Whether <see cref="OnVideoFinished"/> will hear of the outcome; it may do so inside this call.
    /// </returns>
    public bool ShowVideoAd(string zone)
    {
        if (AdProvider == null)
            Log.Info("QORAdManager.ShowVideoAd NULL AdProvider");
        AdProvider?.ShowVideoAd(zone);
        return AdProvider != null;
    }

    public void CacheVideoAd(string zone) => AdProvider?.CacheVideoAd(zone);

    public void CacheInterstitialAd(string zone) => AdProvider?.CacheInterstitialAd(zone);

    public bool IsInterstitialAvailable(string zone) => AdProvider?.IsInterstitialAvailable(zone) == true;

    /// <summary>Ends when the advert's last word is closed, or when the network has been silent for too long.</summary>
    public Steps ShowInterstitialAndWait(string zone)
    {
        var finished = false;
        var giveUpAt = Clock.UnscaledNow + LongestInterstitialSeconds;
        OnInterstitialFinished = () => finished = true;
        if (ShowInterstitialAd(zone))
            yield return Wait.While(() => !finished && Clock.UnscaledNow < giveUpAt);
        yield return Wait.While(() => Window.Asking);
        OnInterstitialFinished = null;
    }

    /// <returns>Whether <see cref="OnInterstitialFinished"/> should hear of its end.</returns>
    public bool ShowInterstitialAd(string zone)
    {
        AdProvider?.ShowInterstitialAd(zone);
        return AdProvider != null;
    }
}
