namespace Dravon;

/// <summary>Offers to end a running construction at once, for a price that falls while the player looks.</summary>
public sealed class UIFinishNowDialog : UISingleDialog<UIFinishNowDialog>
{
    readonly XUIPurchaseButton buttonFinishNow = new();

    UITextBlock textBlockContent = null!, textBlockAmount = null!;
    MetaID? selectedCardID;
    int shownPrice = -1;

    protected override string BackgroundName => "Button:Close";

    /// <summary>For the building that is selected.</summary>
    public static void Show()
    {
        Open(UIGame.Instance.TemplateDialogFinishNow);
    }

    public static void Hide() => Dialog.Alive?.PlayClosing();

    public static UIButton? GetFinishButton() => Dialog.Alive?.buttonFinishNow.GetButton().GetUIButton();

    protected override void SetUp()
    {
        selectedCardID = UIGame.SelectedCard?.IID;
        textBlockContent = Host.Need<UITextBlock>("TextBlock:Content");
        textBlockAmount = Host.Need<UITextBlock>("TextBlock:Amount");
        var isAtWork = BuildingOrders.IsAtWork(selectedCardID);
        buttonFinishNow.SetValidityFunction(isAtWork);
        buttonFinishNow.Bind(
            Host.Need<UIButton>("Button:FinishNow"), _ => BuildingOrders.Finish(selectedCardID!, Hide), _ => Hide(),
            _ =>
            {
                if (isAtWork())
                    Show();
            });
        buttonFinishNow.AddButtonHandlers();
    }

    protected override void OnStep()
    {
        if (Profile.FindCard(selectedCardID) is not { } card)
            return;

        if (!card.UnderConstruction())
            Hide();
        else if (card.GetFinishCost() is var price && price != shownPrice)
            ShowPrice(TextManager.Msg(BuildingCardDefinition.Definition(card)?.Name), shownPrice = price);
    }

    protected override void OnCancel() => Hide();

    void ShowPrice(string building, int price)
    {
        var amount = MenuMode_Helpers.FormatNumber(price);
        var prompt = price switch
        {
            0 => "BUILD_FinishNow_PromptFree",
            1 => "BUILD_FinishNow_PromptGemSingle",
            _ => "BUILD_FinishNow_PromptGemPlural",
        };
        textBlockContent.Text = TextManager.Msg(prompt, ("<ITEM>", building), ("<VALUE>", amount));
        textBlockAmount.Text = price == 0 ? TextManager.Msg("commodityValueFree") : amount;
        buttonFinishNow.PopulateForCommodity(CommodityAmount.Gems(price));
    }
}
