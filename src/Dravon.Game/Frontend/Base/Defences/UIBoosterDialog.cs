/*
 * Shows the selected booster with its current boost, and asks the server for another when the
 * player pays. SetUp calls Populate once for what stays the same, such as name, level and price.
 * Repopulate writes the boost itself, and runs again when cards change and when a draw is
 * answered. Only the card's ID is kept, so each of these runs looks the card up afresh.
 */
namespace Dravon;

/// <summary>Shows a booster's boost, and draws another for a price, as often as the player likes.</summary>
public sealed class UIBoosterDialog : UISingleDialog<UIBoosterDialog>
{
    readonly XUIPurchaseButton buttonPurchase = new();
    MetaID? selectedCardID;
    BuildingPortrait? portrait;

    protected override string BackgroundName => "Button: Close";

    /// <summary>For the building that is selected.</summary>
    public static void Show() => Open(UIGame.Instance.TemplateDialogBooster);

    public static void Hide() => Dialog.Alive?.PlayClosing();

    /// <param name="efficiency">The factor by which the player's skills raise it.</param>
    public static string Describe(Boost boost, float efficiency)
    {
        var key = $"BUFFDESC_{boost.Buff}";
        // A boost without a strength has a text without a number. Otherwise at most two decimals
        // are shown and trailing zeros dropped: strength 10 with efficiency 1.25 gives 12.5, and
        // with 1.2 gives 12.
        var text = boost.Strength is { } strength
            ? TextManager.Msg(key, ("<VALUE>", $"{efficiency * strength:0.##}"))
            : TextManager.Msg(key);
        return TextManager.Msg("BUFFDESC_Prefix", ("<VALUE>", text));
    }

    protected override void SetUp()
    {
        buttonPurchase.Bind(Host.Need<UIButton>("UI Purchase Button"), _ => OnShuffleBoost());
        Buttons.Add(buttonPurchase.GetButton());
        if (UIGame.SelectedCard is { } card && BuildingCardDefinition.Definition(card) is { } booster)
            Populate(card, booster);
    }

    protected override void OnDestroyed()
    {
        // The dialog owns the portrait and must free it. It is null if no booster was selected
        // when the dialog was set up.
        portrait?.Release();
        base.OnDestroyed();
    }

    protected override void OnCancel() => Hide();

    /// <summary>An overload may have ended.</summary>
    protected override void OnCardsChanged() => Repopulate();

    void Populate(MetaCard card, BuildingCardDefinition booster)
    {
        selectedCardID = card.IID;
        Host.Need<UITextBlock>("TextBlock:Title").Text = TextManager.Msg(booster.Name);
        Host.Need<UITextBlock>("TextBlock:Level").Text = TextManager.Msg("INFODIALOG_Level", booster.Level);
        Host.Need<UITextBlock>("TextBlock:TypeInfo").Text = TextManager.Msg(booster.Description);
        portrait = new BuildingPortrait(card, booster, Host.Need("Image:Type"));

        // With a single boost on offer there is nothing else to draw, so the button is disabled
        // and a notice shown in its place.
        var hasOthers = booster.OfferedBoosts.Count > 1;
        // A booster with no cost listed is shown as free.
        var price = booster.BoostShuffleCost.FirstOrDefault(CommodityAmount.Free);
        buttonPurchase.PopulateForText(TextManager.Msg("BOOSTERDIALOG_NewBoost"), price);
        buttonPurchase.EnableButton(hasOthers);
        Host.Need<UIBorder>("Border:OnlyBoost").SetShown(!hasOthers);
        PriceRow.Show(Host.Need<UIStackPanel>("StackPanel:Currency"), price);
        Repopulate();
    }

    void Repopulate()
    {
        // The first boost of the card is the one shown. If the card, its definition or its boosts
        // are missing, the text and tint stay as they were.
        if (Profile.FindCard(selectedCardID) is not { } card
            || BuildingCardDefinition.Definition(card)?.GetBoosts(card) is not [var boost, ..])
            return;

        // A base of 1 makes the modified stat itself the factor that Describe multiplies by.
        var efficiency = BuffManager.Instance.ModifyStat(1, BuffManager.BoosterEfficiencyHash, forceOwn: true);
        Host.Need<UITextBlock>("TextBlock: BoostDesc").Text = Describe(
            boost.Granted(card.TimeStampIsValidAndInTheFuture(0)), efficiency);
        portrait?.Tint(boost.Buff);
    }

    void OnShuffleBoost()
    {
        if (selectedCardID is not { } id)
            return;

        MenuMode_Helpers.AskServer(done => Profile.RequestSpinBuildBuff(id, done), () =>
        {
            // The answer can come after the dialog was destroyed, when this compares equal to
            // null. Its elements are then left alone, but the boosters on the island are still
            // refreshed.
            if (this != null)
            {
                Repopulate();
                Audio.Post("Hud/Skill_RankUp");
                Host.Need<UITextBlock>("TextBlock: BoostDesc").PopUp(from: 0.5f);
            }

            BuildingController.ForceRefreshAllBoosters();
        });
    }
}
