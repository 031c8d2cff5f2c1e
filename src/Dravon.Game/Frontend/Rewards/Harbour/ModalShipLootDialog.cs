/*
 * Presents one barge card and offers the button that fits its state: unlock, finish for gems, or
 * claim. InvokeDialog stores the card's ID and fills the texts, buttons and model before showing
 * them; OnStep then looks the card up again and refreshes the buttons. Clicks hand over to the
 * static helpers or to the barge itself and close the dialog without waiting for the server.
 * OnShutDown releases the model and calls the caller's close action.
 */
using static Dravon.UITutorialArrow.Position;

namespace Dravon;

/// <summary>Shows what a barge holds, and starts, ends or collects its unlocking.</summary>
public sealed partial class ModalShipLootDialog : ModalDialogBase
{
    enum State { Locked, Unlocking, Open }

    /// <summary>
    /// The order sets the rows: gold goes to Grid:Loot1, elixir to Grid:Loot2 and oil to
    /// Grid:Loot3.
    /// </summary>
    static readonly string[] Goods = [Commodities.Gold, Commodities.Elixir, Commodities.Oil];

    public float ShipModelScale = 15, ShipModelSize = 200;
    public Vector3 ShipModelOffset = new(0, -40, 180), ShipModelEulerRot = new(-25, 225, 0);
    public float ShipModelRotateSpeed = 0.5f, ShipModelRotateRange = 10;

    readonly XUIPurchaseButton buttonFinish = new() { AsksSooner = true };
    XUIButton buttonUnlock = null!, buttonClaim = null!;
    UIBuildingIcon? buildingIcon;
    /// <summary>
    /// The ID is kept instead of the card, so that GetCard finds the card as the profile has it
    /// now, or null once it is gone.
    /// </summary>
    MetaID? cardID;
    Action? onClose;
    (State State, int Gems)? shown;

    public static ModalShipLootDialog? FetchDialog() => Fetch<ModalShipLootDialog>("UIRoot:ShipLootDialog");

    public static void InvokeAsync(MetaCard card, Action? onClose) =>
        InvokeWhenLoaded("Dialogs", FetchDialog, dialog => dialog.Alive?.InvokeDialog(card, onClose));

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog(MetaCard card, Action? closed)
    {
        // A call while the dialog is up is dropped, and its close action is not run.
        if (IsUp)
            return;

        (cardID, onClose, shown) = (card.IID, closed, null);
        PopulateResources(card);
        PopulateRarity(card);
        // With shown just cleared, this sets up the buttons even if the last card had the same
        // state and price.
        UpdateButtonDisplay(card);
        ShowModel(card);
        ShowDialog(true);
    }

    public override HandSpot? SpotFor(Lesson lesson) =>
        lesson == Lesson.CollectLoot || lesson == Lesson.BargesFull ? new(buttonUnlock.GetUIButton(), Below)
        : lesson == Lesson.CollectBarge ? new(buttonClaim.GetUIButton(), Below)
        : null;

    public override void DismissDialogI()
    {
        // The three action buttons close through here too, so acting on the barge teaches the
        // lesson just as closing does.
        Lesson.CollectLoot.Learn();
        if (Lesson.BargesFull.IsCurrent)
            Lesson.BargesFull.Learn();
        ShowDialog(false);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        buttonUnlock = BindButton("Button:StartUnlock", _ => OnClickUnlock());
        buttonClaim = BindButton("Button:Claim", _ => OnClickClaim());
        buttonFinish.Bind(Host.Need<UIButton>("Button:FinishUnlock"), _ => OnClickFinish());
        Buttons.Add(buttonFinish.GetButton());
    }

    protected override void OnStep()
    {
        base.OnStep();
        // If the card has left the profile, the buttons stay as they were last shown.
        if (IsOpen && GetCard() is { } card)
            UpdateButtonDisplay(card);
    }

    protected override void OnShutDown()
    {
        buildingIcon?.Release();
        buildingIcon = null;
        onClose?.Invoke();
    }

    static CommodityAmount PriceOf(MetaCard unlocking) => CommodityAmount.Gems(unlocking.GetFinishCost());

    MetaCard? GetCard() => GetMiscCardByIID(cardID);

    void PopulateResources(MetaCard card)
    {
        // Creating a GoodsSale only adds up the amounts; nothing is sold until Sell runs. Here it
        // counts all rewards, while a tap on a pier chest takes the first.
        var loot = new GoodsSale([card], firstRewardOnly: false).Goods;
        foreach (var (index, commodity) in Goods.Index())
        {
            var row = Host.Need<UIGrid>($"Grid:Loot{index + 1}");
            row.SetShown(loot.TryGetValue(commodity, out var amount));
            row.Host.Need<UIImage>("Image").AtlasSprite = commodity;
            row.Host.Need<UITextBlock>("TextBlock:Quantity").Text = MenuMode_Helpers.FormatNumber(amount);
        }

        Host.Need<UITextBlock>("TextBlock:Resources").Text = TextManager.Msg("SHIPLOOTDIALOG_Resources");
        Host.Need<UIGrid>("Grid:Resources").SetShown(Array.Exists(Goods, loot.ContainsKey));
    }

    void PopulateRarity(MetaCard card)
    {
        GetBestRewardRarity(card, out var best, out var count);
        // Without members best is 0, which the clamp lifts to 1 so that a rarity name can still be
        // looked up. The count of 0 then picks the text for no card.
        var rarity = ("<RARITY>", MenuMode_Helpers.GetRarityName((CardRarity)Math.Clamp(best, 1, 5)));
        Host.Need<UITextBlock>("TextBlock:Title").Text = TextManager.Msg("SHIPLOOTDIALOG_Title");
        Host.Need<UITextBlock>("TextBlock:SquadCard").Text = TextManager.Msg(
            count switch
            {
                0 => "SHIPLOOTDIALOG_ContainsCard_None",
                1 => "SHIPLOOTDIALOG_ContainsCard_Singular",
                _ => "SHIPLOOTDIALOG_ContainsCard_Plural",
            },
            ("<COUNT>", count), rarity);
    }

    void UpdateButtonDisplay(MetaCard card)
    {
        // A timer that has run out stays on its card until the profile has raised the level.
        var state = !CanUpgradeMiscCard(card) ? State.Open : card.ValidTimeTillUpgrade ? State.Unlocking : State.Locked;
        var now = (state, card.GetFinishCost());
        // This runs on every step, so the work is skipped until the state or the price moves.
        // While unlocking, a fall from 12 gems to 11 gets past this check and renews the price on
        // the button.
        if (shown == now)
            return;

        shown = now;
        buttonUnlock.GetUIButton()!.SetShown(state == State.Locked);
        buttonUnlock.SetText(GetTimeToUpgradeMiscCard(card));
        buttonFinish.GetButton().GetUIButton()!.SetShown(state == State.Unlocking);
        buttonFinish.PopulateForCommodity(PriceOf(card), TextManager.Msg("SHIPLOOTDIALOG_UnlockSkip"));
        buttonClaim.GetUIButton()!.SetShown(state == State.Open);
    }

    void ShowModel(MetaCard card)
    {
        // A card whose ID cannot be read, or a rating without a barge, leaves the dialog without a
        // model. That is why buildingIcon may be null on closing.
        if (UIRewardBarge.GetBargeInfoFromCard(card, out var rating, out _)
            && LevelBuilder.Instance.GetBargeByRating(rating) is { } barge)
        {
            buildingIcon = new(
                barge.AssetKey(0), Host.Need("Border:ShipModel"), ShipModelScale, ShipModelSize, ShipModelOffset,
                ShipModelEulerRot, rotate: true, ShipModelRotateSpeed, ShipModelRotateRange);
        }
    }

    void OnClickUnlock()
    {
        if (GetCard() is not { } card)
            return;

        // Another card's running timer leads to the prompt, and this dialog stays open behind it
        // until the player agrees.
        if (GetUpgradingMiscBargeCard() is { } other && other.IID != card.IID)
        {
            FinishExistingUpgradeDialog(card, other);
            return;
        }

        Upgrade(card, immediate: false);
        DismissDialogI();
    }

    void OnClickFinish()
    {
        if (GetCard() is not { } card)
            return;

        FinishNow(card, autoClaim: true);
        DismissDialogI();
    }

    void OnClickClaim()
    {
        // Without a barge in the harbour nothing could be emptied, so the click does nothing and
        // the dialog stays.
        if (GetRewardBargeFromCard(GetCard()).Alive is not { } barge)
            return;

        barge.ClaimReward();
        DismissDialogI();
    }

    /// <summary>Only one barge is unlocked at a time, so the other must be finished first.</summary>
    void FinishExistingUpgradeDialog(MetaCard card, MetaCard existingCard)
    {
        if (ModalPurchasePromptDialog.FetchDialog().Alive is not { } prompt)
            return;

        prompt.SetActionHandler(_ =>
        {
            // Both cards are looked up again because time passes while the prompt is open. If the
            // other barge has opened by itself meanwhile, FinishNow finds nothing left to unlock
            // and sends no request.
            FinishNow(GetMiscCardByIID(existingCard.IID), autoClaim: true);
            // Goes past Upgrade, which would do nothing if the finish just asked for has put up a
            // wait dialog.
            BeginUnlock(GetMiscCardByIID(card.IID), immediate: false);
            DismissDialogI();
        });
        prompt.SetCloseHandler(null);
        prompt.SetReason(BuildingOrders.IsAtWork(existingCard.IID));
        prompt.InvokeDialogForCommodity(
            TextManager.Msg("SHIPLOOTDIALOG_UnlockInProgress_Title"),
            TextManager.Msg("SHIPLOOTDIALOG_UnlockInProgress_Prompt"), PriceOf(existingCard),
            TextManager.Msg("SHIPLOOTDIALOG_UnlockSkip"));
    }
}
