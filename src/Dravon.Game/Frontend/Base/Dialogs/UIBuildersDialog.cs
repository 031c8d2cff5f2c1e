namespace Dravon;

/// <summary>Hires the next builder: because the player asks, or because an order needs one and none is free.</summary>
public sealed class UIBuildersDialog : UISingleDialog<UIBuildersDialog>
{
    const string Builders = AttributeCardDefinition.Builders;

    readonly XUIPurchaseButton buttonPurchase = new();

    Action<UIControl?>? onPurchase, onCancel;
    bool orderWaits;

    /// <summary>False when all have been hired.</summary>
    public static bool IsNextAffordable => NextPrice is { } price && Profile.Rules.CanAfford([price]);

    /// <summary>Null when all have been hired.</summary>
    static CommodityAmount? NextPrice => CardDefinitionManager.Instance
        .CardDefinition<AttributeCardDefinition>(AttributeCardDefinition.GetCurrentFID(Builders))
        ?.LevelUpCost is [var price, ..] ? price : null;

    /// <param name="insufficientBuilders">With nobody left to hire, the cheapest work to finish is offered instead.</param>
    /// <param name="onPurchase">Runs when a builder is free.</param>
    public static void Show(bool insufficientBuilders, Action<UIControl?>? onPurchase, Action<UIControl?>? onCancel)
    {
        if (insufficientBuilders && NextPrice == null && OfferToFinish(onPurchase, onCancel))
            return;

        Open(UIGame.Instance.TemplateDialogBuilders, dialog =>
        {
            dialog.SetActionHandler(onPurchase, onCancel);
            dialog.orderWaits = insufficientBuilders;
            dialog.Populate();
        });
    }

    public static void Hide()
    {
        if (Dialog.Alive is { Hiding: false } dialog)
            dialog.PlayClosing();
    }

    public static UIButton? GetPurchaseButton() => Dialog.Alive?.buttonPurchase.GetButton().GetUIButton();

    public void SetActionHandler(Action<UIControl?>? purchased, Action<UIControl?>? cancelled) =>
        (onPurchase, onCancel) = (purchased, cancelled);

    protected override void SetUp()
    {
        buttonPurchase.Bind(Host.Need<UIButton>("UI Purchase Button"), _ => OnPurchase());
        buttonPurchase.AddButtonHandlers();
    }

    /// <summary>A builder may have finished meanwhile. One that is just being hired is announced by the reply.</summary>
    protected override void OnCardsChanged()
    {
        if (orderWaits && Profile.BuildersAvailable() > 0 && MenuController.IsFreeForInput)
            GoOn();
        else
            Populate();
    }

    protected override void OnCancel()
    {
        Hide();
        onCancel?.Invoke(null);
    }

    static bool OfferToFinish(Action<UIControl?>? onFreed, Action<UIControl?>? onCancel)
    {
        if (Profile.BuildingCards.Where(card => card.UnderConstruction()).MinBy(card => card.GetFinishCost()) is not { } cheapest)
            return false;

        var name = TextManager.Msg(BuildingCardDefinition.Definition(cheapest)?.Name);
        return BuildingOrders.Prompt(
            TextManager.Msg("BUILDERSDIALOG_Insufficient_Title"),
            TextManager.Msg("BUILDERSDIALOG_Insufficient_FinishActive", ("<VALUE>", name)),
            CommodityAmount.Gems(cheapest.GetFinishCost()), "",
            control => BuildingOrders.Finish(cheapest.IID, () => onFreed?.Invoke(control)), onCancel,
            () => Profile.BuildersAvailable() == 0, () => onFreed?.Invoke(null));
    }

    void Populate()
    {
        var price = NextPrice;
        buttonPurchase.GetButton().GetUIButton()!.SetShown(price != null);
        buttonPurchase.PopulateForCommodity(price ?? CommodityAmount.Free);

        Host.Need<UITextBlock>("TextBlock:Title").Text =
            TextManager.Msg(orderWaits ? "BUILDERSDIALOG_Insufficient_Title" : "BUILDERSDIALOG_Title");
        Host.Need<UITextBlock>("TextBlock:Info").Text = TextManager.Msg(
            price == null ? "BUILDERSDIALOG_Maximum_Info"
            : orderWaits ? "BUILDERSDIALOG_Insufficient_Info" : "BUILDERSDIALOG_Info");

        AttributeCardDefinition.GetModValues(Builders, out int hired, out var most);
        Host.Need<UITextBlock>("TextBlock:Builders").Text = $"{hired}/{most}";
        Host.Need<UIImage>("Image:Builder Bar").FillAmount = most < 1 ? 0 : (float)hired / most;
    }

    void OnPurchase() => MenuMode_Helpers.AskServer(RequestBuilder, GoOn);

    void GoOn()
    {
        Hide();
        onPurchase?.Invoke(null);
    }

    static void RequestBuilder(ServerResponseDel done)
    {
        if (AttributeCardDefinition.GetCard(Builders) is { } crew)
            Profile.RequestLevelUp(crew.IID, 1, immediate: true, done);
        else
            Profile.RequestStartBuilding(Builders, 0, 0, 0, done);
    }
}
