namespace Dravon;

/// <summary>Lists the goods that the player lacks, and offers them for gems, or a raid for the scarcest.</summary>
public sealed class ModalPurchaseResourceDialog : ModalPurchaseDialogBase
{
    const int Slots = 5;
    const int FramesBetweenDismissals = 5;

    (UIImage Icon, UITextBlock Amount)[] uiCommodityList = [];
    UITextBlock? uiTextBlockPrompt;
    XUIButton buttonRaidResource = new();
    int hardCommodityValue;
    string? raidCommodity;

    protected override bool PriceIsDisplayOnly => true;

    static int Gems => ProfileManager.Instance.Commodity(Commodities.Gem);

    public static ModalPurchaseResourceDialog? FetchDialog() =>
        Fetch<ModalPurchaseResourceDialog>("UIRoot:PurchaseResourceDialog");

    /// <summary>Offers what the player lacks of a price, for the gems that the server will take.</summary>
    /// <param name="onPay">Called without a question if goods that were on their way to the stores make up for it.</param>
    /// <param name="gems">Given if the price is not paid by one command.</param>
    public static void OfferShortfall(
        IEnumerable<CommodityAmount> price, Action<UIControl>? onPay, Action<UIControl>? onCancel = null, int? gems = null)
    {
        if (FetchDialog().Alive is not { } dialog
            || CollectionManager.Instance.WaitFor(() => OfferShortfall(price, onPay, onCancel, gems)))
            return;

        var player = ProfileManager.Instance.Rules;
        var missing = CommodityLists.Missing(price, player);
        if (missing.Count == 0)
        {
            onPay?.Invoke(dialog.ButtonPurchase.GetButton().GetUIButton()!);
            return;
        }

        dialog.SetActionHandler(onPay);
        dialog.SetCloseHandler(onCancel);
        dialog.InvokeDialog(
            missing,
            gems ?? missing.Sum(lack => GemPrices.OfShortfall(lack.Commodity, lack.Amount, player.Tunables)));
    }

    /// <param name="commodityList">What is missing. The first five are shown.</param>
    /// <param name="hardCommodity">Gems.</param>
    public void InvokeDialog(IReadOnlyList<CommodityAmount> commodityList, int hardCommodity)
    {
        hardCommodityValue = hardCommodity;
        if (commodityList.All(lack => lack.Commodity == Commodities.Gem))
        {
            ShowNotEnoughGemsPrompt(closeDialog: false);
            return;
        }

        raidCommodity = ShowMissing(commodityList);
        var name = raidCommodity == null ? "" : TextManager.Msg(raidCommodity);
        var prompt = raidCommodity == null ? "BUILD_SpendInfo" : "BUILD_SpendInfo_Raid";
        uiTextBlockPrompt.Alive?.Text = TextManager.Msg(prompt).Replace("<VALUE>", name);
        buttonRaidResource.SetText(TextManager.Msg("BUILD_SpendRaidResource").Replace("<VALUE>", name));
        buttonRaidResource.EnableButton(raidCommodity != null);
        ButtonPurchase.PopulateForCommodity(CommodityAmount.Gems(hardCommodity), TextManager.Msg("BUILD_SpendSkip"));
        Open();
    }

    /// <summary>The action counts as cancelled, whether or not the player goes on to buy gems.</summary>
    public void ShowNotEnoughGemsPrompt(bool closeDialog)
    {
        XUIPurchaseButton.PromptForGems(Gems, hardCommodityValue);
        Respond(OnClose with { AutoDismiss = closeDialog && OnAction.AutoDismiss }, ButtonClose.GetUIButton()!);
    }

    protected override void BindElements()
    {
        base.BindElements();
        uiTextBlockPrompt = Host.Need<UITextBlock>("TextBlock:Prompt");
        buttonRaidResource = BindButton("Button: Raid Gold", OnClickRaidResource);
        uiCommodityList =
        [
            .. Enumerable.Range(0, Slots).Select(slot =>
                (Host.Need<UIImage>($"Image: Currency{slot}"), Host.Need<UITextBlock>($"TextBlock: Amount{slot}"))),
        ];
    }

    protected override void OnClickAction(UIControl control)
    {
        if (Gems < hardCommodityValue)
        {
            Audio.Post("Hud/Select", Host);
            ShowNotEnoughGemsPrompt(closeDialog: true);
            return;
        }

        Audio.Post("Hud/Spend_Gems");
        base.OnClickAction(control);
    }

    static void GoRaidingFor(string commodity)
    {
        UIHelper.DismissServerWaitDialog();
        var map = ArchipelagoManager.Instance;
        (map.FocusOnMissionUID, map.FocusOnMissionUIDAtBegin, map.FocusOnMissionBestResource) = ("", "", commodity);
        if (MenuController.GetMode() != MenuModes.Archipelago)
            MenuController.TransitionToMode(MenuModes.Archipelago);
    }

    /// <returns>The one of which most is missing.</returns>
    string? ShowMissing(IReadOnlyList<CommodityAmount> missing)
    {
        foreach (var (slot, (icon, text)) in uiCommodityList.Index())
        {
            icon.SetShown(slot < missing.Count);
            text.SetShown(slot < missing.Count);
            if (slot < missing.Count)
                (icon.AtlasSprite, text.Text) = (missing[slot].Commodity, MenuMode_Helpers.FormatNumber(missing[slot].Amount));
        }

        return missing.MaxBy(lack => lack.Amount).Commodity;
    }

    void OnClickRaidResource(UIControl control)
    {
        if (raidCommodity is not { } wanted)
            return;

        Respond(OnClose with { AutoDismiss = true }, control);
        UIHelper.ShowServerWaitDialog();
        MenuController.Instance.RevertToModeViaBackButton(FramesBetweenDismissals, () => GoRaidingFor(wanted));
    }
}
