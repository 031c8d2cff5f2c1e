namespace Dravon;

/// <summary>One advert network. A zone names a placement there; the empty text means its default one.</summary>
public interface QORAdProvider
{
    void Initialize();

    void CacheVideoAd(string zone);

    void ShowVideoAd(string zone);

    bool IsVideoAvailable(string zone);

    void CacheInterstitialAd(string zone);

    void ShowInterstitialAd(string zone);

    bool IsInterstitialAvailable(string zone);
}
