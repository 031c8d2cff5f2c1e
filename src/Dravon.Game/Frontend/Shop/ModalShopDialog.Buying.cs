using static Dravon.PurchaseManager;

namespace Dravon;

// The three ways to gems.
public sealed partial class ModalShopDialog
{
    const float EffectSeconds = 1.6f;

    void OnClickValue(UIButton button, int iapIndex)
    {
        if (iapIndex == IAPIndex_Ad)
            MenuController.Instance.PlayUIAdMovie(MenuMode_Helpers.AdZoneIDGemShop, result => OnAdEnded(button, result));
        else if (iapIndex == IAPIndex_FreeGems)
            CollectFreeGems(button);
        else
            Buy(button, IAPManager.Instance.IapItems[iapIndex]);
    }

    void OnAdEnded(UIButton button, MenuController.UIAdMovieResult result)
    {
        if (result != MenuController.UIAdMovieResult.Success)
        {
            MenuController.Instance.ShowUIAdFailureDialog(
                MenuMode_Helpers.AdZoneIDGemShop, result, Layers.User_Shop2DOverlay);
            return;
        }

        Claim(ProfileManager.Instance.RequestFreeGem, () =>
        {
            if (ServerDataManager.Instance.GetErrorType() != ServerDataManager.ServerErrorType.GracefulFail)
            {
                PlayPurchaseEffectAndDismiss(button);
            }
            else if (ModalGenericDialog.FetchDialog().Alive is { } box)
            {
                box.SetActionHandler(null);
                box.SetCloseHandler(null);
                box.InvokeDialog(
                    TextManager.Msg("ADPLAY_RewardFailure_Title"), TextManager.Msg("ADPLAY_RewardFailure_Desc"),
                    TextManager.Msg("ADPLAY_RewardFailure_ButtonText"), cards: null, Layers.User_Shop2DOverlay);
            }
        });
    }

    void CollectFreeGems(UIButton button) => Claim(
        done => UIFreeGemsInfo.CollectReward(error =>
        {
            if (Lesson.FreeGems.IsCurrent)
                MenuMode_MainMenu.ClearOldTutorial();
            Lesson.FreeGems.Learn();
            done(error);
        }),
        () => PlayPurchaseEffectAndDismiss(button));

    static void Claim(Action<ServerResponseDel> request, Action onAnswer)
    {
        UIHelper.ShowServerWaitDialog(0);
        request(error =>
        {
            UIHelper.DismissServerWaitDialog();
            MenuMode_Helpers.OrShowError(onAnswer)(error);
        });
    }

    void Buy(UIButton button, IAPManager.IapItem item)
    {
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
            using (new ControlHold().Take())
                yield return Wait.Seconds(EffectSeconds);

            DismissDialogI();
        }
    }
}
