namespace Dravon;

/// <summary>Counts down to the end of the special offer. Showing it starts that offer's clock.</summary>
public sealed class UIOfferInfo() : UIInfoBadge<UIOfferInfo>("PF_HUD_IconOffer")
{
    CardsWatch cards;
    DateTime offerEnds;

    static OfferManager Offers => OfferManager.Instance;

    protected override string Title => TextManager.Msg($"STORE_Title_{Offers.OfferIAP(Offers.ActiveOffer())}");

    public static bool GetIsVisible() => Offers.ActiveOffer().Length > 0;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        offerEnds = default;
    }

    protected override void OnStep()
    {
        // An offer's state lies in the settings, which are too dear to read in every step.
        var now = ProfileManager.Instance.GetServerTime();
        if (cards.HaveChanged || now >= offerEnds)
        {
            var offer = Offers.ActiveOfferRoundRobin();
            if (offer.Length == 0)
            {
                offerEnds = now;
                ResourceManager.Instance.RefreshBadges();
                return;
            }

            Offers.OnOfferSeen(offer);
            cards.Note();
            offerEnds = now.AddSeconds(Offers.OfferTimeRemaining(offer));
        }

        ShowTime("OFFER_Badge_Time", offerEnds - now);
        LoadDynamicModels();
    }

    protected override void OnClickAction()
    {
        if (Offers.GetOffer(Offers.ActiveOffer()) is not { } offer)
            return;

        if (offer.OldSystemProxy)
            MenuController.TransitionToMode(MenuModes.Offer);
        else
            MenuMode_Helpers.PresentOffer(offer.FriendlyID, null);
    }
}
