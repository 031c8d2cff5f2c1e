/*
 * Names the advert networks between which QORAdManager.Initialize chooses its provider.
 */
namespace Dravon;

public enum QORAdNetworks
{
    None = 0,
    VessaAds = 2,
}
