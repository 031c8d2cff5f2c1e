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
    /// <param name="gems">Given if the price is not paid by one command.</param>
    public static void OfferShortfall(
        IEnumerable<CommodityAmount> price, Action<UIControl>? onPay, Action<UIControl>? onCancel = null, int? gems = null)
    {
        if (FetchDialog().Alive is not { } dialog)
            return;

        var player = ProfileManager.Instance.Rules;
        var missing = CommodityLists.Missing(price.Select(part => $"{part.Commodity}:{part.Amount}"), player);
        dialog.SetActionHandler(onPay);
        dialog.SetCloseHandler(onCancel);
        dialog.InvokeDialog(
            CommodityLists.ToTexts(missing),
            gems ?? missing.Sum(lack => GemPrices.OfShortfall(lack.Key, lack.Value, player.Tunables)));
    }

    /// <param name="hardCommodity">Such as "commodityGem:12"; for anything else nothing happens.</param>
    public void InvokeDialog(IReadOnlyList<string> commodityList, string hardCommodity)
    {
        if (Pairs.TryParse(hardCommodity, out var id, out var gems) && id == Commodities.Gem)
            InvokeDialog(commodityList, gems);
    }

    /// <param name="commodityList">What is missing, such as "commodityGold:300". The first five are shown.</param>
    public void InvokeDialog(IReadOnlyList<string> commodityList, int hardCommodity)
    {
        hardCommodityValue = hardCommodity;
        if (commodityList.All(entry => entry.StartsWith(Commodities.Gem, StringComparison.Ordinal)))
        {
            ShowNotEnoughGemsPrompt(closeDialog: false);
            return;
        }

        raidCommodity = ShowMissing(commodityList);
        var name = raidCommodity == null ? "" : TextManager.Msg(raidCommodity).ToUpperInvariant();
        var prompt = raidCommodity == null ? "BUILD_SpendInfo" : "BUILD_SpendInfo_Raid";
        uiTextBlockPrompt.Alive?.Text = TextManager.Msg(prompt).Replace("<VALUE>", name);
        buttonRaidResource.SetText(TextManager.Msg("BUILD_SpendRaidResource").Replace("<VALUE>", name));
        buttonRaidResource.EnableButton(raidCommodity != null);
        ButtonPurchase.PopulateForCommodity($"{Commodities.Gem}:{hardCommodity}", TextManager.Msg("BUILD_SpendSkip"));
        Open();
    }

    /// <summary>The action counts as cancelled, whether or not the player goes on to buy gems.</summary>
    public void ShowNotEnoughGemsPrompt(bool closeDialog)
    {
        XUIPurchaseButton.PromptForGems(Gems, hardCommodityValue);
        if (closeDialog && OnAction.AutoDismiss)
            DismissDialogI();

        OnClose.Handler?.Invoke(ButtonClose.GetUIButton()!);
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
    string? ShowMissing(IReadOnlyList<string> missing)
    {
        (string? ID, int Amount) most = (null, 0);
        foreach (var (slot, (icon, text)) in uiCommodityList.Index())
        {
            var shown = Pairs.TryParse(missing.ElementAtOrDefault(slot), out var id, out var amount);
            icon.SetShown(shown);
            text.SetShown(shown);
            if (!shown)
                continue;

            (icon.AtlasSprite, text.Text) = (id, MenuMode_Helpers.FormatNumber(amount));
            if (amount > most.Amount)
                most = (id, amount);
        }

        return most.ID;
    }

    void OnClickRaidResource(UIControl control)
    {
        if (raidCommodity is not { } wanted)
            return;

        DismissDialogI();
        OnClose.Handler?.Invoke(control);
        UIHelper.ShowServerWaitDialog();
        MenuController.Instance.RevertToModeViaBackButton(FramesBetweenDismissals, () => GoRaidingFor(wanted));
    }
}
