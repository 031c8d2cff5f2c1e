/*
 * Fills the shop's buttons and keeps their prices current. PopulateButtons runs once for each
 * opening, before the shop is shown, and sets amounts, tags and click handlers; its result decides
 * whether the shop opens at all. Titles and prices of products come later from PriceFetcher, which
 * repeats until the shop is dismissed. The free button gets its texts at once, as it has no
 * product for the price pass to find. The panels list links filling to fading: what was filled is
 * what fades in.
 */
using EaseType = QOR.EasingFunctions.EaseType;

namespace Dravon;

// What the buttons show.
public sealed partial class ModalShopDialog
{
    /// <summary>
    /// InvokeDialog passes the name of any value but Ok on as the error's text.
    /// </summary>
    public enum PopulateErrorCodes { Ok = 0, CacheInvalid = 1, NoQuantities = 2, NoButtons = 4, NoIaps = 8 }

    const string FreeButton = "Button: AdBased", PackButtonPrefix = "Button: vuxgems";

    /// <summary>In place of the index of a product.</summary>
    const int IAPIndex_Ad = -1, IAPIndex_FreeGems = -2;

    const float PriceSeconds = 2;
    const float FadeSeconds = 0.33f, FadeSpacing = 0.08f, ModelDelay = 0.2f;

    readonly XUIButtonSet packButtons = new();

    /// <summary>In the order in which they fade in.</summary>
    readonly List<UIButton> panels = [];

    /// <summary>
    /// Decides the free button's index, amount and texts, and also which model is loaded into its
    /// slot.
    /// </summary>
    static bool FreeGemsWait => UIFreeGemsInfo.GetIsVisible() && UIFreeGemsInfo.GetIsComplete();

    /// <summary>Stores add the game's name to a title, in brackets.</summary>
    internal static string TrimTitle(string title) =>
        (title.IndexOf('(') is >= 0 and var open && title.IndexOf(')', open) is >= 0 and var close
            ? title.Remove(open, close - open + 1)
            : title).Trim();

    static void SetTexts(UIButton button, string title, string price)
    {
        button.Host.Need<UITextBlock>("TextBlock:GoldType").Text = title;
        button.Host.Need<UISystemText>("SystemText:GoldPrice").Text = price;
    }

    PopulateErrorCodes PopulateButtons()
    {
        var store = IAPManager.Instance;
        if (!store.CanUse)
            return PopulateErrorCodes.CacheInvalid;

        packButtons.Clear();
        panels.Clear();
        PopulateFreeButton();
        // Must come before the loop, which reads Quantity and OfferQuantity.
        PurchaseManager.Instance.UpdateIapQuantities(OfferManager.Instance.GetGemStoreOfferIDs());

        // Counts down to zero when each pack button has found its product. With five such buttons
        // and one product of quantity 0, one is left over and the result is NoButtons.
        var unfilled = Host.AllBelow<UIButton>().Count(button => button.Name.HasPrefix(PackButtonPrefix));
        // The index counts skipped products too, so it stays a valid position in IapItems when
        // OnClickValue uses it.
        foreach (var (index, item) in store.IapItems.Index())
        {
            if (item.Quantity == 0 || ButtonOf(item).Alive is not { } button)
                continue;

            PopulateButton(button, index, item.Quantity, item.OfferQuantity);
            unfilled--;
        }

        return unfilled == 0 ? PopulateErrorCodes.Ok : PopulateErrorCodes.NoButtons;
    }

    UIButton? ButtonOf(IAPManager.IapItem item) => Host.Below<UIButton>($"Button: {item.ProductId}");

    void PopulateFreeButton()
    {
        var (button, quest) = (Host.Need<UIButton>(FreeButton), FreeGemsWait);
        // A finished quest takes precedence over the clip and shows the button even when no ad is
        // available.
        var shown = quest || MenuController.Instance.VideoAdEnabled();
        button.SetShown(shown);
        // The model is a separate object in its slot and has to be hidden along with the button.
        // This needs the models loaded, since an empty slot is passed over.
        models.Show(FreeSlot, shown);
        if (!shown)
            return;

        var texts = quest ? "SHOP_FreeGemsItem" : "SHOP_AdBasedItem";
        PopulateButton(button, quest ? IAPIndex_FreeGems : IAPIndex_Ad, quest ? UIFreeGemsInfo.GetRewardGems() : 1, 0);
        SetTexts(button, TextManager.Msg($"{texts}_Desc"), TextManager.Msg($"{texts}_Cost"));
        button.Host.Need<UIImage>("Image:Ad").SetShown(!quest);
    }

    void PopulateButton(UIButton button, int iapIndex, int amount, int previousAmount)
    {
        var (panel, tunables) = (button.Host, MetaConstsManager.MetaConsts);
        // An earlier amount of 0 means no bonus, which also keeps the division below from dividing
        // by zero.
        var raised = previousAmount > 0 && previousAmount < amount;
        panel.Need<UITextBlock>("TextBlock:GoldAmount").Text = MenuMode_Helpers.FormatNumber(amount);
        panel.Need<UIGrid>("Grid:CrossedPrice").SetShown(raised);
        panel.Need<UIGrid>("Grid:BonusTag").SetDrawn(raised);
        if (raised)
        {
            // Whole-number division drops the fraction: from 300 to 400 gives 33, from 500 to 650
            // gives 30.
            var percent = (amount - previousAmount) * 100 / previousAmount;
            panel.Need<UITextBlock>("TextBlock:CrossedGoldAmount").Text = MenuMode_Helpers.FormatNumber(previousAmount);
            panel.Need<UITextBlock>("TextBlock:BonusTagAmount").Text =
                TextManager.Msg("SHOP_OfferTag_Amount", ("<VALUE>", percent));
        }

        panel.Need<UIGrid>("Grid:StickerValue").SetDrawn(iapIndex == tunables.ButtonBestValue);
        panel.Need<UIGrid>("Grid:StickerPopular").SetDrawn(iapIndex == tunables.ButtonMostPopular);
        packButtons
            .Add(new XUIButton(button, _ => OnClickValue(button, iapIndex), XUIButton.StateType.AnimateBorderColoursTween))
            .InstallEventHandlers();
        panels.Add(button);
    }

    void StartPanelFades()
    {
        foreach (var (index, panel) in panels.Index())
        {
            // Panel 3 starts to fade after 0.24 seconds, its model starts to grow at 0.44 and is
            // full size at 0.77. A panel without a scaler just fades.
            var delay = FadeSpacing * index;
            panel.Host.GetOrAdd<UIFader>().BeginFade(EaseType.CubicEaseOut, 0, 1, FadeSeconds, delay, refresh: true);
            panel.Host.Below<UIScaler>().Alive
                ?.BeginScale(EaseType.BackEaseOut, 0.01f, 1, FadeSeconds, delay + ModelDelay, refresh: true);
        }
    }

    /// <summary>
    /// Show starts it and DismissDialogI stops it; the loop has no end of its own. The first pass
    /// comes before the first wait, so prices do not start two seconds late.
    /// </summary>
    Steps PriceFetcher()
    {
        while (true)
        {
            PopulateButtonPrices();
            yield return Wait.Seconds(PriceSeconds);
        }
    }

    void PopulateButtonPrices()
    {
        foreach (var item in IAPManager.Instance.IapItems)
        {
            if (ButtonOf(item).Alive is not { } button)
                continue;

            // TrimTitle cuts the first pair of brackets: "Gem Box (Dravon)" becomes "Gem Box". A
            // title without a pair just loses its outer spaces.
            SetTexts(button, TrimTitle(item.LocalizedTitle), item.LocalizedPriceString);
            // Without an offer there is no waiting time, so the border and the wait text keep what
            // they have.
            if (OfferManager.Instance.GetOfferByIAP(item.ProductId) is not { } crate)
                continue;

            var ready = StoreRule.CanTake(crate, ProfileManager.Instance.Rules);
            // This changes the look alone; the button still takes taps.
            button.Host.Need<UIBorder>("Border:Price").AtlasSprite = ready ? "Button_Green" : "Button_MainOff";
            button.Host.Need<UITextBlock>("TextBlock:Wait").Text =
                TextManager.Msg("SHOP_Crate_Wait", ("<VALUE>", StoreProduct.WaitText(crate)));
        }
    }
}
