/*
 * Works out what the two ways of researching a card cost, whether each is offered, and what a
 * click sends to the server. The base dialog asks the GetDetails methods when it fills its panels
 * and calls the OnClick methods for its buttons. Both look the card up in the profile each time,
 * so the answers follow what happens while the dialog is open. GetDetails_Timed records in
 * monitorTimed whether research is running, and OnStep relies on that for the countdown and for
 * closing at the end.
 */
namespace Dravon;

// Research at once for gems, or on a timer; a building researches one thing at a time.
public sealed partial class ModalTroopInfoDialog
{
    /// <summary>The research was running when the buttons were last written.</summary>
    bool monitorTimed;

    /// <summary>
    /// The whole seconds at the last rewrite, or -1 once the research has ended.
    /// </summary>
    int shownSecondsLeft;

    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>The card as it is now, not as it was at the opening.</summary>
    MetaCard? Card => AttributeCardDefinition.GetCard(FriendlyIDs.Base(CardDef.FriendlyID));

    bool Upgrading => Card?.UnderConstruction() == true;

    /// <summary>
    /// The profile's card must still have the FID that the dialog was opened with. A card that is
    /// not owned, or that has since changed its FID, fails here and cannot be bought.
    /// </summary>
    bool Upgradable =>
        Card?.FID == CardDef.FriendlyID && !Upgrading && CardDef.LevelUpID is { Length: > 0 } && alertText == "";

    List<CommodityAmount> ResearchCost => CardDef.GetResearchCost() is { } cost ? [cost] : [];

    TimeSpan ResearchTime => TimeSpan.FromSeconds(CardDef.GetResearchTime());

    protected override bool GetDetails_Immediate(
        out List<CommodityAmount> costs, out string buttonText, out bool buttonEnabled)
    {
        // Running research costs the gems to finish it; otherwise the price covers both the goods
        // and the time.
        costs = Upgrading
            ? [CommodityAmount.Gems(Card!.GetFinishCost())]
            : CommodityAmount.AtOnce(ResearchCost, ResearchTime, Profile.Rules);
        (buttonText, buttonEnabled) = (
            TextManager.Msg(Upgrading ? "TROOPS_Info_ButtonText_Finish" : "TROOPS_Info_ButtonText_Instant"), true);
        return Upgrading || (Upgradable && PriceRow.IsChoice(costs, ResearchCost));
    }

    /// <summary>
    /// While research runs the button is disabled, as Upgradable excludes it, yet the method
    /// returns true so that the panel can show the time left.
    /// </summary>
    protected override bool GetDetails_Timed(
        out List<CommodityAmount> costs, out TimeSpan duration, out string buttonText, out bool buttonEnabled)
    {
        (monitorTimed, buttonEnabled) = (Upgrading, Upgradable);
        (costs, duration) = monitorTimed ? ([], Card!.TimeTillUpgrade()) : (ResearchCost, ResearchTime);
        buttonText = TextManager.Msg(monitorTimed ? "TROOPS_Upgrade_Panel_Upgrading"
            : CardDef.Level < 1 ? "TROOPS_Info_ButtonText_Unlock"
            : "TROOPS_Info_ButtonText_Upgrade");
        return monitorTimed || buttonEnabled;
    }

    protected override void OnStep()
    {
        base.OnStep();
        if (!monitorTimed)
            return;

        // With 12.9 seconds left this is 12, and later steps return early until it becomes 11. The
        // value -1 gets past that test even if 0 was the last one shown.
        var secondsLeft = Upgrading ? (int)Card!.TimeTillUpgrade().TotalSeconds : -1;
        if (secondsLeft == shownSecondsLeft && secondsLeft >= 0)
            return; // a new text costs a new layout

        shownSecondsLeft = secondsLeft;
        UpdateDetails_Immediate();
        UpdateDetails_Timed();
        // UpdateDetails_Timed has just had monitorTimed written anew, so false means that the
        // research is over.
        if (!monitorTimed)
            DismissDialogI();
    }

    protected override void OnClickImmediate(UIControl control)
    {
        if (Upgrading)
            MenuMode_Helpers.AskServer(done => Profile.RequestFinishLevelUp(Card!.IID, done), DismissDialogI);
        else
            Research(immediate: true);
    }

    protected override void OnClickTimed(UIControl control)
    {
        if (!Upgradable)
            return;

        // Cards that the player does not own come back as null and are passed over.
        var running = payLoadData.CardFilter
            .Select(listed => AttributeCardDefinition.GetCard(FriendlyIDs.Base(listed)))
            .FirstOrDefault(other => other?.UnderConstruction() == true);
        // CheckPrice runs directly if nothing is being researched or no prompt could be opened.
        // Otherwise the prompt is given it as the step to continue with.
        if (running == null || !OfferToFinish(running, CheckPrice))
            CheckPrice();

        void CheckPrice() => XUIPurchaseButton.CheckPurchaseIsValid(
            CardDef.GetResearchCost() ?? CommodityAmount.Free, control, _ => Research(immediate: false));
    }

    /// <returns>False if there is no dialog to ask with.</returns>
    static bool OfferToFinish(MetaCard running, Action finished)
    {
        var name = AttributeCardDefinition.GetCardName(FriendlyIDs.Base(running.FID));
        var price = CommodityAmount.Gems(running.GetFinishCost());
        // The same continuation serves both ends: after the finish request, and as onGone.
        return BuildingOrders.Prompt(
            TextManager.Msg("TROOPS_Info_AlreadyUpgrading_Title"),
            TextManager.Msg("TROOPS_Info_AlreadyUpgrading_Prompt", ("<NAME>", name)),
            price, TextManager.Msg("TROOPS_Info_ButtonText_Finish"),
            _ =>
            {
                XUIPurchaseButton.PlayPurchaseSFX(price.Commodity);
                MenuMode_Helpers.AskServer(done => Profile.RequestFinishLevelUp(running.IID, done), finished);
            },
            isStillAsked: BuildingOrders.IsAtWork(running.IID), onGone: finished);
    }

    /// <summary>Sends nothing if the card has moved on since the player agreed to a price.</summary>
    void Research(bool immediate)
    {
        // Upgradable needs a card in the profile, so Card is present when the request is built.
        if (Upgradable)
            MenuMode_Helpers.AskServer(done => Profile.RequestLevelUp(Card!.IID, 1, immediate, done), DismissDialogI);
    }
}
