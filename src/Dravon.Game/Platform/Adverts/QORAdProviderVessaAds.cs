/*
 * Passes the game's advert requests to VideoAdClient and brings the results back through the
 * static callbacks of QORAdManager. Initialize must hand the client a game id before any zone can
 * be ready. A video reports whether it was watched to its end, an interstitial only that it is
 * over.
 */
namespace Dravon;

/// <summary>Drives the advert client, which fetches its videos by itself.</summary>
public sealed class QORAdProviderVessaAds(VideoAdClient client) : QORAdProvider
{
    const string InterstitialZone = "defaultVideoAndPictureZone";

    public void Initialize()
    {
        var gameId = QORPluginSettings.VessaAdsAndroidGameID;
        // Without an id the client stays uninitialised, so no advert is ever ready.
        if (gameId.Length == 0)
            return;

        Log.Info("QORAdProviderVessaAds: Init VessaAds");
        client.Initialize(gameId);
    }

    public bool IsVideoAvailable(string zone) => client.IsReady(zone);

    public bool IsInterstitialAvailable(string zone) => client.IsReady(InterstitialZone);

    public void CacheVideoAd(string zone)
    {
    }

    public void CacheInterstitialAd(string zone)
    {
    }

    public void ShowVideoAd(string zone)
    {
        if (!client.IsReady(zone))
        {
            Log.Info($"QORAdProviderVessaAds: ShowVideoAd: No ads {zone}");
            // The manager's ShowVideoAd promises its caller an outcome, so a refusal is reported
            // too.
            QORAdManager.OnVideoFinished?.Invoke(false);
            return;
        }

        Log.Info($"QORAdProviderVessaAds: ShowVideoAd: {zone}");
        client.Show(zone, QORAdManager.Instance.CustomID, HandleShowResult);
    }

    /// <summary>
    /// Needs no check of its own: a client that is not ready answers Failed at once, which also
    /// ends the wait in ShowInterstitialAndWait.
    /// </summary>
    public void ShowInterstitialAd(string zone) =>
        client.Show(InterstitialZone, QORAdManager.Instance.CustomID, result =>
        {
            Log.Info($"Vessa ad result: {result}");
            QORAdManager.OnInterstitialFinished?.Invoke();
        });

    static void HandleShowResult(VideoAdClient.ShowResult result)
    {
        Log.Info("QORAdProviderVessaAds: HandleShowResult");
        if (result == VideoAdClient.ShowResult.Finished)
            Log.Info("QORAdProviderVessaAds: The ad was successfully shown.");
        else if (result == VideoAdClient.ShowResult.Skipped)
            Log.Info("QORAdProviderVessaAds: The ad was skipped before reaching the end.");
        else
            Log.Error("QORAdProviderVessaAds: The ad failed to be shown.");
        QORAdManager.OnVideoFinished?.Invoke(result == VideoAdClient.ShowResult.Finished);
    }
}
