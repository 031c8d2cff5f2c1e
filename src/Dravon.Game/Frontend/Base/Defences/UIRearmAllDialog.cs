namespace Dravon;

/// <summary>Reloads every gun of the island at once.</summary>
public sealed class UIRearmAllDialog : UISingleDialog<UIRearmAllDialog>
{
    public UITextBlock TextBlockButton = null!;
    public UIStackPanel StackPanelCommodity = null!;

    List<MetaID> reloadCards = [];
    List<CommodityAmount> price = [];

    /// <summary>Gun by gun, as the server will take them.</summary>
    List<CommodityAmount> payments = [];

    public static void Show() => Open(UIGame.Instance.TemplateDialogRearmAll).Populate();

    public static void Hide() => Dialog.Alive?.PlayClosing(BodySeconds);

    protected override void SetUp() => Buttons.Bind(Host, "Button:Rearm", _ => OnRearm());

    protected override void OnCancel() => Hide();

    /// <summary>One gun after the other. After a failure the rest stay as they are.</summary>
    static Steps RearmAll_Async(List<MetaID> guns)
    {
        UIHelper.ShowServerWaitDialog();
        var failed = false;
        foreach (var id in guns)
        {
            if (MissionManager.GetIslandCards()?.Card(id)?.AssignedAttribute() is not { } attribute)
                continue;

            var reply = new ServerWait();
            Profile.RequestAttachConsumable(id, [attribute], reply.Done);
            yield return reply;
            failed = reply.Failed;
            if (failed)
                break;

            yield return Wait.For(BuildingOrders.Rebuild(MissionManager.GetIslandCards(), id));
        }

        UIHelper.DismissServerWaitDialog();
        if (failed)
            ServerErrorHandler.ProcessServerError();
        Hide();
    }

    void Populate()
    {
        var guns = Array.FindAll(
            MissionManager.GetIslandCards()?.Cards(CardTypes.Building) ?? [],
            card => card.BuildingIsReloadType() && !card.HasFullAmmo());
        reloadCards = [.. guns.Select(gun => gun.IID)];
        payments = [.. guns.SelectMany(gun => gun.ScaledReloadCosts())];
        price = [.. CommodityLists.Merge(payments).Select(total => new CommodityAmount(total.Key, total.Value))];
        PriceRow.Show(StackPanelCommodity, price);
        TextBlockButton.Text = TextManager.Msg("DEFENCES_Reload");
    }

    void OnRearm()
    {
        if (Profile.Rules.CanAfford(price))
            DoRearm();
        else
            ModalPurchaseResourceDialog.OfferShortfall(
                price, _ => DoRearm(), _ => Hide(), GemPrices.OfShortfalls(payments, Profile.Rules));
    }

    void DoRearm() => MenuController.Instance.StartCoroutine(RearmAll_Async(reloadCards));
}
