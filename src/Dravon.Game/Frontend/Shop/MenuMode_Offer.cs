/*
 * Sells the one product that the tunables name, and shows what it brings. InitMenuScene writes the
 * texts and the reward card from the tunables, while Update renews time, price and buy button at
 * intervals. A purchase answers through two callbacks: OnResult shows the error or leaves the
 * screen, and OnReported offers the rewards once the screen has been left.
 */
using static Dravon.PurchaseManager;

namespace Dravon;

/// <summary>The offer that the tunables describe: gems at once, more on each of the next days, and a card at the end.</summary>
public sealed class MenuMode_Offer() : MenuMode_ClubScreen("MenuScene_Offer")
{
    const float RefreshSeconds = 0.5f;

    readonly XUIMiniSquadCard cardFinalReward = new();
    readonly ShopModels gemBox = new(Layers.User_Shop3D);
    XUIButton buttonBuy = null!;
    UITextBlock uiTextBlockTimeRemaining = null!;
    double nextRefresh;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    static OfferManager Offers => OfferManager.Instance;

    /// <summary>
    /// Null as long as the store's list has no such product; the callers then leave the price as it
    /// is and ignore the tap.
    /// </summary>
    static IAPManager.IapItem? Product =>
        IAPManager.Instance.IapItems.FirstOrDefault(static item => item.ProductId == Tunables.OfferIAP_ProductID);

    /// <param name="closeHandler">Runs only for the code Populate.</param>
    public static void ShowErrorDialog(
        PurchaseErrorCodes code, string errorText, Action<UIControl>? closeHandler, Layers defaultLayer)
    {
        // The listed codes have prompts of their own, mostly under the code's name. Any other code
        // falls to the general Populate prompt.
        var prompt = code switch
        {
            PurchaseErrorCodes.Restricted or PurchaseErrorCodes.Network or PurchaseErrorCodes.PreFailed
                or PurchaseErrorCodes.Failed or PurchaseErrorCodes.Invalid => $"{code}",
            PurchaseErrorCodes.InvalidCanRetry => "Invalid_CanRetry",
            _ => "Populate",
        };
        StorePrompt.ShowError(code, prompt, errorText, closeHandler, defaultLayer);
    }

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        Root.Need<UIScaler>("Grid: Dialog").Enabled = false; // the screen's fade brings it
        uiTextBlockTimeRemaining = Root.Need<UITextBlock>("TextBlock: Time Remaining");
        cardFinalReward.Bind(Root.Need("Final Reward Card"));
        cardFinalReward.EnabledPreviewOnClick();
        cardFinalReward.EnabledPreviewOnPressureTouch();
        buttonBuy = Buttons.Bind(Root, "Button: Buy", _ => OnClickBuy());
        Buttons.Bind(Root, "Button: Info Card", control => ShowTip(control, "OFFER_ToolTip_Card"));
        Buttons.Bind(Root, "Button: Info Membership", control => ShowTip(control, "OFFER_ToolTip_Membership"));
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        var offer = Offers.ActiveOffer();
        Offers.OnOfferSeen(offer);
        Offers.OnOfferViewed(offer);
        base.Begin(menu, previousMode);
        menu.StartCoroutine(gemBox.Load(Root, ("GemboxRoot", "PF_HUD_ShopGemBox")));
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        // Time, price and button are renewed twice a second at most, not in every frame.
        if (Clock.Real < nextRefresh)
            return;

        nextRefresh = Clock.Real + RefreshSeconds;
        var offer = Offers.ActiveOffer();
        uiTextBlockTimeRemaining.Text = MenuMode_Helpers.FormatTime(TimeSpan.FromSeconds(Offers.OfferTimeRemaining(offer)));
        // An empty name means that no offer is active, and then nothing can be bought.
        if (buttonBuy.IsEnabled() != offer.Length > 0)
            buttonBuy.EnableButton(offer.Length > 0);
        // The price may come later than the screen. Until the store can be used and lists the
        // product, the button keeps its text, and the next refresh tries again.
        if (IAPManager.Instance.CanUse && Product is { } product)
            buttonBuy.SetText(product.LocalizedPriceString);
    }

    public override void End(MenuController menu, int nextMode)
    {
        cardFinalReward.CleanUp();
        gemBox.Release();
        base.End(menu, nextMode);
    }

    protected override void InitMenuScene()
    {
        var first = Offers.ResolveIAPGems(Tunables.OfferIAP_ProductID);
        // An entry that is not an amount of goods becomes null, which the sum below passes over.
        // With 500 at once and days of 100, 100 and null, the total shown is 700.
        var daily = Array.ConvertAll(Tunables.OfferIAP_DailyRewards, reward =>
            new FriendlyIDData(reward).GetCommodityValue(out _, out var amount) ? amount : (int?)null);
        SetText("Daily Reward First", "DailyFirst", Value(first));
        // The first day's amount stands for each day, and the length of the list for the number of
        // days. Nothing is written if the first entry has no amount.
        if (daily is [{ } each, ..])
            SetText("Daily Reward Subsequent", "DailySubsequent", Value(each), ("<DURATION>", daily.Length));
        SetText("Daily Reward Total", "DailyTotalValue", Value(first + (daily.Sum() ?? 0)));
        SetText("Buy Saving", "BuySaving", Value(Tunables.OfferIAP_CostSavingPercentage));

        var card = new FriendlyIDData(Tunables.OfferIAP_FinalReward);
        var rarity = CardDefinitionManager.Instance.GetRarity(card.CardID, CardRarity.Common);
        cardFinalReward.Populate(card, prestigeLevel: 0, generalStar: 0);
        SetText("Final Reward", "Additional_SquadCard", ("<RARITY>", MenuMode_Helpers.GetRarityName(rarity)));

        PurchaseManager.Instance.PrepareToPurchase();
        // Lets the first Update after this refresh at once instead of waiting out the interval of
        // an earlier visit.
        nextRefresh = default;

        static (string, object?) Value(int number) => ("<VALUE>", MenuMode_Helpers.FormatNumber(number));
    }

    static void ShowTip(UIControl control, string key) => ModalToolTipDialog.ShowTip(control, TextManager.Msg(key));

    static void OnClickBuy()
    {
        // Both the store's product and the offer that sells it are needed, since the request names
        // the two.
        if (Product is not { } product || Offers.GetOfferByIAP(product.ProductId) is not { } offer)
            return;

        PurchaseManager.Instance.RequestPurchase(offer.FriendlyID, product, OnResult, OnReported);
    }

    static void OnResult(PurchaseErrorCodes code, string text)
    {
        // This rests on the order of the enum: all codes before Completed count as failures, and
        // PreFailed is named besides. The screen is not left here in that case. The remaining
        // codes go back, but only Completed is broadcast as a purchase.
        if (code is < PurchaseErrorCodes.Completed or PurchaseErrorCodes.PreFailed)
        {
            ShowErrorDialog(code, text, _ => MenuController.TransitionToPreviousMode(), Layers.User_UIBluescreen);
            return;
        }

        if (code == PurchaseErrorCodes.Completed)
            EventManager.BroadcastEvent("OnShopPurchase");
        MenuController.TransitionToPreviousMode();
    }

    static void OnReported(bool error, bool refused)
    {
        // The rewards must not open over this screen or over another dialog, so they count as too
        // early until the mode has changed and the menu is free.
        if (!error)
            ModalCardRewardDialog.InvokeAsync_Generic(
                new RewardCardHelper().GatherRewards(null), onComplete: null,
                isTooEarly: () => MenuController.GetMode() == MenuModes.Offer || !MenuController.IsFreeForInput);
    }

    void SetText(string element, string prompt, params ReadOnlySpan<(string, object?)> gaps) =>
        Root.Need<UITextBlock>($"TextBlock: {element}").Text = TextManager.Msg($"OFFER_Prompt_{prompt}", gaps);
}
