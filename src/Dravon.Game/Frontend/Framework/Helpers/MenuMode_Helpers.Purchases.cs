namespace Dravon;

// Special offers, and paying in gold.
public static partial class MenuMode_Helpers
{
    /// <summary>The offer is laid out and drawn behind the black screen for so many steps.</summary>
    const int FramesBeforeOfferShows = 8;

    /// <param name="done">Gets true if the offer could not be shown.</param>
    public static void PresentOffer(string offerID, ServerResponseDel? done) =>
        MenuController.Instance.StartCoroutine(PresentOffer_Async(offerID, done));

    public static Steps PresentOffer_Async(string offerID, ServerResponseDel? done)
    {
        UIHelper.ShowServerWaitDialog(1 / 15f);
        TransitionManager.StartTransitionOutAndHold(TransitionManager.Type.Fade);
        while (!TransitionManager.TransitionComplete())
            yield return Wait.EndOfFrame;

        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded(ModalQuitDialog.SceneGroupID));

        var contentID = OfferManager.Instance.GetOfferContent(offerID);
        var dialog = OfferContentManager.Instance.GetOfferContentByFriendlyID(contentID) is { } content
            ? ModalDialogBase.FindDialogObject<ModalOfferDialog>($"UIRoot:{content.DialogID}")
            : null;
        bool? loadError = dialog != null && dialog.SetDialogCamera() ? null : true;
        if (loadError == null)
        {
            UIHelper.ShowServerWaitDialog(0);
            dialog!.BindOffer(contentID, offerID);
            dialog.LoadAssets(error => loadError = error);
            yield return Wait.While(() => loadError == null);
        }

        UIHelper.DismissServerWaitDialog();
        if (loadError == true)
        {
            FadeBackIn();
            done?.Invoke(true);
            yield break;
        }

        dialog!.InvokeDialog();
        yield return Core.WaitForEndOfFrames(FramesBeforeOfferShows);
        FadeBackIn();
        yield return Wait.While(() => dialog != null && (dialog.Showing || dialog.ProcessingOffer));
        yield return Wait.EndOfFrame;

        var revealed = false;
        ModalCardRewardDialog.InvokeAsync_Generic(dialog.Bought, () => revealed = true);
        yield return Wait.While(() => !revealed);
        yield return Wait.EndOfFrame;
        done?.Invoke(false);

        static void FadeBackIn()
        {
            TransitionManager.ForceStopTransition();
            TransitionManager.StartTransitionIn(TransitionManager.Type.Fade);
        }
    }

    /// <summary>Sees whether the player has the gold, and says so if not. It spends nothing.</summary>
    /// <param name="onPurchase">Gets false if the purchase can go ahead.</param>
    public static void AttemptPurchaseWithGold(int amount, ServerResponseDel? onPurchase) =>
        MenuController.Instance.StartCoroutine(AttemptPurchaseWithGold_Async(amount, onPurchase));

    public static Steps AttemptPurchaseWithGold_Async(int amount, ServerResponseDel? onPurchase)
    {
        var lacking = ProfileManager.Instance.Commodity(Commodities.Gold) < amount;
        Audio.Post(lacking ? "Hud/InsufficientFunds" : "Hud/SpendGold");
        if (lacking && ModalGenericDialog.FetchDialog().Alive is { } box)
        {
            var answered = false;
            box.SetActionHandler(_ => answered = true);
            box.SetAction2Handler(_ => answered = true);
            box.SetCloseHandler(_ => answered = true);
            box.InvokeDialog(
                TextManager.Msg("PURCHASE_NotEnoughGold_Title"), TextManager.Msg("PURCHASE_NotEnoughGold_Prompt"),
                TextManager.Msg("PURCHASE_NotEnoughGold_Button"), TextManager.Msg("PURCHASE_NotEnoughGold_Button2"),
                cards: null);
            yield return Wait.While(() => !answered);
        }

        UIHelper.DismissServerWaitDialog();
        onPurchase?.Invoke(lacking);
    }
}
