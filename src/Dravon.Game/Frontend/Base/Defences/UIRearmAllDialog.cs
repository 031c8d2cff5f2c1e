/*
 * Shows the joint price of reloading the guns that are not full, and reloads them when the player
 * agrees. ReloadCards and Payments are worked out at each read, so the price shown, the check for
 * a shortfall and the reload itself each see the guns as they are at that moment. OnRearm goes
 * straight to DoRearm if nothing is lacking, or else by way of the purchase dialog. The coroutine
 * runs on the menu controller, not on the dialog that is closing.
 */
namespace Dravon;

/// <summary>Reloads every gun of the island at once.</summary>
public sealed class UIRearmAllDialog : UISingleDialog<UIRearmAllDialog>
{
    public UITextBlock TextBlockButton = null!;
    public UIStackPanel StackPanelCommodity = null!;

    static MetaCard[] ReloadCards => Array.FindAll(
        MissionManager.GetIslandCards()?.Cards(CardTypes.Building) ?? [],
        card => card.BuildingIsReloadType() && !card.HasFullAmmo());

    /// <summary>Gun by gun, as the server will take them.</summary>
    static IEnumerable<CommodityAmount> Payments => ReloadCards.SelectMany(gun => gun.ScaledReloadCosts());

    public static void Show() => Open(UIGame.Instance.TemplateDialogRearmAll);

    public static void Hide() => Dialog.Alive?.PlayClosing(BodySeconds);

    protected override void SetUp()
    {
        Buttons.Bind(Host, "Button:Rearm", _ => OnRearm());
        TextBlockButton.Text = TextManager.Msg("DEFENCES_Reload");
        OnCardsChanged();
    }

    /// <summary>
    /// Adds up the payments by commodity: guns that cost 100 and 250 of the same one show a single
    /// row of 350.
    /// </summary>
    protected override void OnCardsChanged() => PriceRow.Show(
        StackPanelCommodity,
        [.. CommodityLists.MergeCommoditiesMap(Payments).Select(total => new CommodityAmount(total.Key, total.Value))]);

    protected override void OnCancel() => Hide();

    /// <summary>One gun after the other. After a failure the rest stay as they are.</summary>
    static Steps RearmAll_Async()
    {
        UIHelper.ShowServerWaitDialog();
        var failed = false;
        // Only the IDs are carried over the waits. Each card is looked up again in its turn, as it
        // may have changed meanwhile.
        foreach (var id in ReloadCards.Select(gun => gun.IID).ToArray())
        {
            // A gun that is gone or has nothing assigned is passed over, and does not count as a
            // failure.
            if (MissionManager.GetIslandCards()?.Card(id)?.AssignedAttribute() is not { } attribute)
                continue;

            var reply = new ServerWait();
            // Attaching what the gun already has is what reloads it.
            Profile.RequestAttachConsumable(id, [attribute], reply.Done);
            yield return reply;
            failed = reply.Failed;
            if (failed)
                break;

            yield return Wait.For(BuildingOrders.Rebuild(MissionManager.GetIslandCards(), id));
        }

        // Reached after a break as well, so the wait dialog is down before an error is shown.
        UIHelper.DismissServerWaitDialog();
        if (failed)
            ServerErrorHandler.ProcessServerError();
    }

    static void OnRearm()
    {
        // The purchase dialog gets the payments as a function, so it can count them anew.
        if (CommodityLists.MissingCommoditiesList(Payments, Profile.Rules).Count == 0)
            DoRearm();
        else
            ModalPurchaseResourceDialog.OfferShortfall(() => Payments, _ => DoRearm(), _ => Hide());
    }

    /// <summary>Closes first: with each gun that is full the price would sink.</summary>
    static void DoRearm()
    {
        Hide();
        MenuController.Instance.StartCoroutine(RearmAll_Async());
    }
}
