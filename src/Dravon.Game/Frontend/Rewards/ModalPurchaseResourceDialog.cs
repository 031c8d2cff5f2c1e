namespace Dravon;

/// <summary>Lists the goods that the player lacks, and offers them for gems, or a raid for the scarcest.</summary>
/// <remarks>Raiders can come and gifts arrive while it is open, and what it shows must be what the server takes.</remarks>
public sealed class ModalPurchaseResourceDialog : ModalPurchaseDialogBase
{
    const int Slots = 5;
    const int FramesBetweenDismissals = 5;

    (UIImage Icon, UITextBlock Amount)[] uiCommodityList = [];
    UITextBlock? uiTextBlockPrompt;
    XUIButton buttonRaidResource = new();
    Func<(IReadOnlyList<CommodityAmount> Missing, int Gems)>? shortfall;
    int hardCommodityValue;
    string? raidCommodity;

    protected override bool PriceIsDisplayOnly => true;

    static int Gems => ProfileManager.Instance.Commodity(Commodities.Gem);

    public static ModalPurchaseResourceDialog? FetchDialog() =>
        Fetch<ModalPurchaseResourceDialog>("UIRoot:PurchaseResourceDialog");

    /// <summary>Offers what the player lacks of a price, for the gems that the server will take.</summary>
    /// <param name="payments">One part for each commodity, or for each command that takes some of it.</param>
    /// <param name="onPay">Called without a question if goods that were on their way to the stores make up for it.</param>
    public static void OfferShortfall(
        Func<IEnumerable<CommodityAmount>> payments, Action<UIControl>? onPay, Action<UIControl>? onCancel = null)
    {
        if (FetchDialog().Alive is not { } dialog
            || CollectionManager.Instance.WaitFor(() => OfferShortfall(payments, onPay, onCancel)))
            return;

        var player = ProfileManager.Instance.Rules;
        dialog.SetActionHandler(onPay);
        dialog.SetCloseHandler(onCancel);
        dialog.InvokeDialog(
            () => (
                CommodityLists.MissingCommoditiesList(payments(), player),
                GemPrices.MissingCommoditiesToHard(payments(), player)));
    }

    /// <param name="missing">The first five are shown. With nothing missing the action runs without a question.</param>
    public void InvokeDialog(Func<(IReadOnlyList<CommodityAmount> Missing, int Gems)> missing)
    {
        shortfall = missing;
        if (Populate())
            ShowDialog(true);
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

    protected override void OnCardsChanged() => Populate();

    protected override void OnHidden()
    {
        base.OnHidden();
        shortfall = null;
    }

    static void GoRaidingFor(string commodity)
    {
        UIHelper.DismissServerWaitDialog();
        MenuMode_Archipelago.Open(new Destination.Goods(commodity));
    }

    /// <returns>False if there is nothing to offer: nothing is missing, or only gems.</returns>
    bool Populate()
    {
        (var missing, hardCommodityValue) = shortfall!();
        if (missing.Count == 0)
        {
            Respond(OnAction, ButtonPurchase.GetButton().GetUIButton()!);
            return false;
        }

        if (missing.All(lack => lack.Commodity == Commodities.Gem))
        {
            hardCommodityValue += Gems; // the message names the whole price, and not what is missing of it
            ShowNotEnoughGemsPrompt(closeDialog: IsOpen);
            return false;
        }

        // No number of raids brings together a price that the stores cannot hold.
        var scarcest = ShowMissing(missing);
        var player = ProfileManager.Instance.Rules;
        raidCommodity = missing.All(lack => player.HasRoomFor(lack.Commodity, lack.Amount)) ? scarcest : null;
        var name = TextManager.Msg(scarcest);
        var prompt = raidCommodity == null ? "BUILD_SpendInfo" : "BUILD_SpendInfo_Raid";
        uiTextBlockPrompt.Alive?.Text = TextManager.Msg(prompt, ("<VALUE>", name));
        buttonRaidResource.SetText(TextManager.Msg("BUILD_SpendRaidResource", ("<VALUE>", name)));
        buttonRaidResource.EnableButton(raidCommodity != null);
        ButtonPurchase.PopulateForCommodity(CommodityAmount.Gems(hardCommodityValue), TextManager.Msg("BUILD_SpendSkip"));
        return true;
    }

    /// <returns>The one of which most is missing.</returns>
    string ShowMissing(IReadOnlyList<CommodityAmount> missing)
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
