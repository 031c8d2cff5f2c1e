/*
 * Collects the player's picks for one troop request and sends them in a single donation. Taps on
 * the tiles reach DonateTroop, which adds to picks; every change then goes through
 * PopulateProgress, which redraws totals, tiles and buttons from that list. The confirmed numbers
 * stay untouched until OnDonated takes over the pending ones and closes the dialog. OnShutDown
 * then reports the slots left to the caller.
 */
using static Dravon.MenuMode_Helpers;

namespace Dravon;

/// <summary>Answers a member's request: the player picks troops, and gives them all with one button.</summary>
public sealed partial class ModalTroopDonateDialog : ModalDialogBase
{
    readonly XUIPurchaseButton buttonDonate = new();
    readonly List<TroopPanel> cardObjectList = [];

    /// <summary>One entry for each troop, in the order of the taps.</summary>
    readonly List<TroopPanel> picks = [];

    XUIButton buttonReset = new();
    UIGrid uiGrid = null!;
    MetaID requestMessageID = MetaID.None;
    /// <summary>
    /// The state of the request without the current picks; only InvokeDialog and OnDonated set it.
    /// </summary>
    int donatedCount, donatedLimit, slotsRemaining;
    Action<int>? onClose;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>
    /// With 10 slots left and picks of 5 and 1, this gives 4. A troop picked twice is in the list
    /// twice and counts twice.
    /// </summary>
    int PendingSlotsRemaining => slotsRemaining - picks.Sum(pick => pick.CardDef.TroopSlots);

    int PendingDonatedCount => donatedCount + picks.Count;

    /// <summary>What the picked troops bring their giver.</summary>
    int PendingXP => picks.SelectMany(pick => pick.CardDef.GetDonationReward(Tunables))
        .Where(reward => reward.Commodity == Commodities.XP).Sum(reward => reward.Amount);

    public static ModalTroopDonateDialog? FetchDialog() => Fetch<ModalTroopDonateDialog>("UIRoot:TroopDonateDialog");

    /// <param name="donatedCount">What the player has given to this request so far.</param>
    /// <param name="onClose">Gets the slots that the request has left.</param>
    public static void InvokeAsync(
        MetaID requestMessageID, int donatedCount, int donatedLimit, int slotsRemaining, Action<int>? onClose) =>
        InvokeWhenLoaded(ModalQuitDialog.SceneGroupID, FetchDialog, dialog => dialog.Alive?.InvokeDialog(
            requestMessageID, donatedCount, donatedLimit, slotsRemaining, onClose));

    public static void DismissDialog() => FetchDialog().Alive?.DismissDialogI();

    public void InvokeDialog(
        MetaID requestMessageID, int donatedCount, int donatedLimit, int slotsRemaining, Action<int>? onClose)
    {
        if (IsUp)
            return;

        (this.requestMessageID, this.onClose) = (requestMessageID, onClose);
        (this.donatedCount, this.donatedLimit, this.slotsRemaining) = (donatedCount, donatedLimit, slotsRemaining);
        // The tiles must exist before ResetPicks, which ends by updating each of them.
        PopulateTroops();
        ResetPicks();
        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        buttonReset = BindButton("Button: Reset", _ => ResetPicks());
        buttonDonate.Bind(Host.Need<UIButton>("Button: Donate"), _ => OnClickDonate());
        // Added by hand because this button is bound through XUIPurchaseButton and not through
        // BindButton.
        Buttons.Add(buttonDonate.GetButton());
        uiGrid = Host.Need<UIGrid>("Grid: Troops");
    }

    /// <summary>A troop whose training has ended behind the dialog is given at its new level, for that level's price.</summary>
    protected override void OnCardsChanged()
    {
        // Nothing is rebuilt while each tile still shows the definition that the player's card
        // leads to now.
        if (cardObjectList.TrueForAll(panel => panel.CardDef == Trained(panel.CardDef.FriendlyID, out _)))
            return;

        // The tiles are about to be replaced, so the picks are kept as positions: picks on tiles
        // 2, 2 and 0 return as the new tiles 2, 2 and 0. This needs PopulateTroops to list the
        // troops in the same order as before.
        var places = picks.ConvertAll(pick => cardObjectList.IndexOf(pick));
        PopulateTroops();
        picks.Clear();
        picks.AddRange(places.Select(place => cardObjectList[place]));
        PopulateProgress();
    }

    protected override void OnShutDown()
    {
        CartelTroopCard.RemoveTroops(uiGrid, cardObjectList);
        // After a donation this is the reduced number; if the player just closes the dialog, it is
        // the number from the opening.
        onClose?.Invoke(slotsRemaining);
    }

    /// <summary>
    /// "3" with '-' and 2 becomes "3 (-2)", the change in colour; a change of zero leaves the text
    /// plain.
    /// </summary>
    static string WithChange(string text, char sign, int change) =>
        change > 0 ? $"{text} <#9BDF12>({sign}{FormatNumber(change)})" : text;

    /// <returns>The troop at the level to which the player has trained it.</returns>
    static AttributeCardDefinition? Trained(string id, out bool owned)
    {
        var card = AttributeCardDefinition.GetCard(FriendlyIDs.Base(id));
        owned = card != null;
        // Without a card of the player's, the definition of the listed ID itself is used, so the
        // troop can still be shown as locked.
        return CardDefinitionManager.Instance.CardDefinition<AttributeCardDefinition>(card?.FID ?? id);
    }

    void PopulateTroops()
    {
        CartelTroopCard.RemoveTroops(uiGrid, cardObjectList);
        foreach (var id in Tunables.TroopDonateList)
        {
            if (Trained(id, out var owned) is { } troop)
                cardObjectList.Add(new(this, troop, owned));
        }

        CartelTroopCard.LayoutTroops(uiGrid, cardObjectList);
    }

    /// <summary>
    /// The first pick fixes the commodity, and taps on troops priced in another are ignored until
    /// the picks are reset.
    /// </summary>
    void DonateTroop(TroopPanel panel)
    {
        // One donation is paid in one commodity.
        if (!IsOpen || (picks is [var first, ..] && first.Cost.Commodity != panel.Cost.Commodity))
            return;

        picks.Add(panel);
        PopulateProgress();
    }

    void ResetPicks()
    {
        picks.Clear();
        PopulateProgress();
    }

    void PopulateProgress()
    {
        var progress = TextManager.Msg(
            "TROOPS_Donate_Progress2_Value", ("<VALUE>", FormatNumber(PendingDonatedCount)),
            ("<LIMIT>", FormatNumber(donatedLimit)));
        // Read once, so that the text and all tiles work from the same number.
        var slots = PendingSlotsRemaining;
        Host.Need<UITextBlock>("TextBlock: Progress").Text = WithChange(progress, '+', picks.Count);
        Host.Need<UITextBlock>("TextBlock: Housing Space").Text =
            WithChange(FormatNumber(slots), '-', slotsRemaining - slots);
        Host.Need<UITextBlock>("TextBlock: Reward").Text = $"+{FormatNumber(PendingXP)}";
        // At the donation limit the tiles are told that no slot is free, even if the request has
        // room.
        foreach (var card in cardObjectList)
            card.PopulateDynamic(PendingDonatedCount < donatedLimit ? slots : 0, picks.Count(pick => pick == card));

        var caption = TextManager.Msg("TROOPS_Donate_ButtonText_Donate");
        // The prices can be summed under the first pick's commodity because DonateTroop lets no
        // other in: three picks at 50 show 150.
        if (picks is [var first, ..])
            buttonDonate.PopulateForCommodity(first.Cost with { Amount = picks.Sum(pick => pick.Cost.Amount) }, caption);
        else
            buttonDonate.PopulateForText(caption);
        buttonDonate.EnableButton(picks.Count > 0, autoColourText: false);
        buttonReset.EnableButton(picks.Count > 0);
    }

    void OnClickDonate()
    {
        if (picks.Count == 0)
            return;

        // Taken before the request, so that the gain can be measured when the answer comes.
        var xpBefore = GetHeroXP();
        // One ID for each pick, repeats included, so two of the same troop are sent as two
        // entries.
        string[] troops = [.. picks.Select(pick => pick.CardDef.FriendlyID)];
        CartelHelpers.Ask(
            done => ProfileManager.Instance.RequestCartelDonateTroops(requestMessageID, troops, done),
            () => OnDonated(GetHeroXP() - xpBefore));
    }

    /// <summary>Others may have filled the request meanwhile; the experience tells how many were still taken.</summary>
    void OnDonated(long xpGained)
    {
        // Both this and the new totals must be read before ResetPicks empties the list they are
        // summed from.
        var xpForAll = PendingXP;
        (slotsRemaining, donatedCount) = (PendingSlotsRemaining, PendingDonatedCount);
        ResetPicks();
        DismissDialogI();
        // If 30 was expected, a gain of 0 shows the first notice, 20 the second, and 30 or more
        // none. Picks that bring no experience cannot be judged this way and show none.
        if (xpForAll > 0 && xpGained < xpForAll)
            CartelHelpers.ShowNotice(xpGained == 0 ? "TROOPS_Donate_NoChange" : "TROOPS_Donate_PartialChange");
    }
}
