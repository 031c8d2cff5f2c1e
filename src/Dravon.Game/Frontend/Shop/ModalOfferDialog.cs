/*
 * Runs one purchase from a dialog that covers the screen. InvokeDialog clears the last result,
 * switches the world behind off and shows the dialog, and each step then refreshes the countdown.
 * A tap sends the purchase to PurchaseManager, which answers in two stages: OnResult for the
 * payment, then OnReported for the goods. ProcessingOffer spans both and blocks a second tap and
 * the back key, while Bought holds what came of it. DismissDialogI puts the world back as
 * HideWorld found it.
 */
using static Dravon.PurchaseManager;

namespace Dravon;

/// <summary>Presents one special offer, with the texts and pictures that the server has for it, and sells it.</summary>
/// <remarks><see cref="MenuMode_Helpers.PresentOffer"/> binds, loads and invokes it, in that order.</remarks>
public sealed partial class ModalOfferDialog : ModalDialogBase
{
    string contentFriendlyID = "", offerUID = "";
    XUIButton buttonBuy = null!;
    /// <summary>
    /// While this is null, ShowCountdown leaves at once and the time left does not switch
    /// buttonBuy.
    /// </summary>
    UITextBlock? timedOfferTextBlock;
    int shownSeconds;
    double nextCountdown;
    Action? restoreWorld;

    /// <summary>From the tap on the button until the goods are in the profile, or none will come.</summary>
    public bool ProcessingOffer { get; private set; }

    /// <summary>What the server has paid for the offer since the dialog was opened.</summary>
    public List<MetaCard> Bought { get; private set; } = [];

    static OfferManager Offers => OfferManager.Instance;

    /// <summary>
    /// The countdown, the seen marks and the purchase all go by offerUID, so it has to be set
    /// before InvokeDialog.
    /// </summary>
    public void BindOffer(string contentID, string offerUID) => (contentFriendlyID, this.offerUID) = (contentID, offerUID);

    public void InvokeDialog()
    {
        Bought = [];
        // The -1 set below differs from a count of zero or more, and the zero time is already due,
        // so the first step writes the countdown without a wait.
        HideWorld();
        (timeToScroll, viewingPanelIndex, shownSeconds, nextCountdown) = (Clock.Real, 0, -1, default);
        Offers.OnOfferSeen(offerUID);
        Offers.OnOfferViewed(offerUID);
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton("Button: Back");
        buttonBuy = BindButton("Button: Buy", _ => OnClickAction());
    }

    protected override void OnStep()
    {
        base.OnStep();
        ShowCountdown();
        ScrollList();
    }

    protected override void OnAndroidBackButton()
    {
        if (!ProcessingOffer)
            DismissDialogI();
    }

    protected override void CloseForExit() => DismissDialogI();

    protected override void OnShutDown()
    {
        ReleaseAssets();
    }

    /// <summary>The dialog fills the screen, so nothing behind it need be drawn.</summary>
    void HideWorld()
    {
        // The states are read before the calls below change them, because the closure puts back
        // what was read here.
        var mapCameraWasEnabled = MenuController.GetEditorCamera().Alive?.Host.Active == true;
        var defaultCameraWasEnabled = GameFlowController.Instance.DefaultCamera.Alive?.Host.Active == true;
        var lightings = RenderSettingsController.Instance;
        var lighting = lightings.Alive?.GetRenderSettingsMode() ?? default;
        MenuController.EnableEditorCamera(false);
        GameFlowController.ShowDefaultCamera(true);
        lightings.Alive?.SetRenderSettingsMode(RenderSettingsComponent.Mode.None, modeEditor: false);
        restoreWorld = () =>
        {
            MenuController.EnableEditorCamera(mapCameraWasEnabled);
            GameFlowController.ShowDefaultCamera(defaultCameraWasEnabled);
            lightings.Alive?.SetRenderSettingsMode(lighting, modeEditor: true);
        };
    }

    public override void DismissDialogI()
    {
        restoreWorld?.Invoke();
        // Cleared so that a second dismissal cannot put an outdated state back over the cameras.
        restoreWorld = null;
        ShowDialog(false);
    }

    void ShowCountdown()
    {
        if (timedOfferTextBlock == null || Clock.Real < nextCountdown)
            return;

        // Four looks a second are enough for a text in whole seconds, and an unchanged number
        // leaves text and button alone.
        nextCountdown = Clock.Real + 0.25;
        var seconds = Offers.OfferTimeRemaining(offerUID);
        if (seconds == shownSeconds)
            return;

        timedOfferTextBlock.Text = MenuMode_Helpers.FormatCountdown(seconds);
        buttonBuy.EnableButton(seconds > 0);
        shownSeconds = seconds;
    }

    void OnClickAction()
    {
        if (ProcessingOffer)
            return;

        var product = Offers.OfferIAP(offerUID);
        // A product that the store does not list cannot be ordered: the dialog closes with Bought
        // still empty.
        if (IAPManager.Instance.IapItems.FirstOrDefault(item => item.ProductId == product) is not { } item)
        {
            DismissDialogI();
            return;
        }

        ProcessingOffer = true;
        PurchaseManager.Instance.RequestPurchase(offerUID, item, OnResult, OnReported);
    }

    void OnResult(PurchaseErrorCodes code, string text)
    {
        if (code == PurchaseErrorCodes.Completed)
        {
            UIHelper.ShowServerWaitDialog(); // the goods come with the answer to the report
            // ProcessingOffer stays true here, and OnReported ends it.
            return;
        }

        if (code is < PurchaseErrorCodes.Reporting or PurchaseErrorCodes.PreFailed)
            MenuMode_Offer.ShowErrorDialog(code, text, closeHandler: null, DialogLayer);
        // After a failure the dialog stays open and the button can be tapped again. Codes outside
        // the test above end without a message.
        Finish(close: false);
    }

    void OnReported(bool error, bool refused)
    {
        UIHelper.DismissServerWaitDialog();
        if (!error)
            Bought = new RewardCardHelper().GatherRewards(null);
        // Bought is filled before ProcessingOffer turns false, so whoever waits for the flag finds
        // the cards there. After an error the list stays empty.
        Finish(close: true);
    }

    void Finish(bool close)
    {
        ProcessingOffer = false;
        if (close)
            DismissDialogI();
    }
}
