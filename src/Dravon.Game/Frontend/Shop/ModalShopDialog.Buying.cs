/*
 * Turns a tap on a shop button into a clip, the quest's reward or a purchase, chosen by the index
 * that PopulateButton bound to the button. On success all three come together in
 * PlayPurchaseEffectAndDismiss, which plays the effect and then slides the shop out. A failed clip
 * or reward leaves the shop open under a message, while a purchase decides by its code.
 */
using static Dravon.PurchaseManager;

namespace Dravon;

// The three ways to gems.
public sealed partial class ModalShopDialog
{
    const float EffectSeconds = 1.6f;

    /// <summary>
    /// Negative indexes stand for the free button. Others are positions in IapItems, so 2 buys
    /// IapItems[2], and the list must keep its order while the buttons are bound.
    /// </summary>
    void OnClickValue(UIButton button, int iapIndex)
    {
        if (iapIndex == IAPIndex_Ad)
            PlayClip(button);
        else if (iapIndex == IAPIndex_FreeGems)
            CollectFreeGems(button);
        else
            Buy(button, IAPManager.Instance.IapItems[iapIndex]);
    }

    void PlayClip(UIButton button)
    {
        const string Zone = MenuMode_Helpers.AdZoneIDGemShop;
        var menu = MenuController.Instance;
        menu.PlayUIAdMovie(Zone, ProfileManager.Instance.RequestFreeGem, result =>
        {
            if (result == MenuController.UIAdMovieResult.Success)
                PlayPurchaseEffectAndDismiss(button);
            else
                menu.ShowUIAdFailureDialog(Zone, result, Layers.User_Shop2DOverlay);
        });
    }

    void CollectFreeGems(UIButton button)
    {
        UIHelper.ShowServerWaitDialog(0);
        UIFreeGemsInfo.CollectReward(error =>
        {
            if (Lesson.FreeGems.IsCurrent)
                MenuMode_MainMenu.ClearOldTutorial();
            // The lesson counts as learned whatever the answer was, and the wait dialog goes
            // before the effect or an error appears.
            Lesson.FreeGems.Learn();
            UIHelper.DismissServerWaitDialog();
            MenuMode_Helpers.OrShowError(() => PlayPurchaseEffectAndDismiss(button))(error);
        });
    }

    void Buy(UIButton button, IAPManager.IapItem item)
    {
        // The offer's ID is empty when no offer belongs to the product.
        var offerID = OfferManager.Instance.GetOfferByIAP(item.ProductId)?.FriendlyID ?? "";
        PurchaseManager.Instance.RequestPurchase(offerID, item, (code, text) =>
        {
            if (code == PurchaseErrorCodes.Completed)
            {
                EventManager.BroadcastEvent("OnShopPurchase");
                PlayPurchaseEffectAndDismiss(button);
            }
            else if (code is < PurchaseErrorCodes.Completed or PurchaseErrorCodes.PreFailed)
            {
                ShowErrorDialog(code, text);
            }
            else
            {
                DismissDialogI();
            }
        });
    }

    void PlayPurchaseEffectAndDismiss(UIButton button)
    {
        MenuController.Instance.StartCoroutine(Play(button.Host.Need("Effect Root")));

        Steps Play(SceneObject effectRoot)
        {
            var effect = UIManager.Definition == UIDefinition.HD ? PurchaseEffectHD : PurchaseEffectSD;
            MenuMode_Helpers.PlayEffectCollect(
                1, Commodities.Gem, Host.Need<UIImage>("Image:Icon"), effectRoot, simple: false, effect,
                Layers.User_Shop2DOverlay);
            Audio.Post("Hud/Resource/Collect_Gems");
            // The hold ends with the wait, before the dismissal. If the shop was closed meanwhile,
            // DismissDialogI finds the slide no longer showing and does nothing.
            using (new ControlHold().Take())
                yield return Wait.Seconds(EffectSeconds);

            DismissDialogI();
        }
    }
}
