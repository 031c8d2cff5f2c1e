/*
 * Shows one bank of a barrack seat by seat, judges whether the squad that would raid may attack,
 * and lets a SquadSelectPanel change who sits where. Bind comes first; each Show then makes a new
 * BarrackDraft, which holds the edits. An edit or a change of bank goes to the draft, then
 * PopulateCards repaints from it, then the callback given to Show runs. Update watches for
 * promotions and keeps the marks pulsing. Without a draft the lists are empty and the two saving
 * calls answer false.
 */
using SpecialType = Dravon.XUIGroupedCardList.UICardGroup.SpecialType;
using SquadMember = Dravon.MissionRequirementSet.SquadMember;

namespace Dravon;

/// <summary>
/// The four seats of the boat before a raid. Changes stay here until <see cref="BakeChanges"/> sends them.
/// </summary>
public sealed class SquadInfoPanelEx
{
    const int Seats = SquadManager.CardsPerBank;

    readonly XUIButton buttonSquadSelect = new();
    UIElement ui = null!;
    CardItem[] squadCards = [];
    MissionRequirementSet requirementSet = new(null);
    SquadSelectPanel? squadSelectPanel;
    Action? barrackOnChange;
    int maximumRank;
    CardsWatch cards;

    /// <summary>The steps at which the members are shown.</summary>
    List<string> shownSteps = [];

    /// <summary>Null without a barrack.</summary>
    BarrackDraft? draft;

    public void Bind(UIElement root)
    {
        ui = root;
        // The seats are found by name and count from 0, so the layout must hold "Grid: Card 0" up
        // to Seats - 1.
        squadCards = [.. Enumerable.Range(0, Seats)
            .Select(seat => new CardItem(root.Host.Need<UIElement>($"Grid: Card {seat}")))];
        buttonSquadSelect.Bind(
            root.Host.Need<UIButton>("Button: Squad Select"), OnClickSquadSelect,
            XUIButton.StateType.AnimateBorderColours);
    }

    /// <param name="selectPanel">Null if the squad cannot be changed.</param>
    public void Show(
        MissionRequirementSet requirements, MetaID? barracksIID, SquadSelectPanel? selectPanel, Action onBarrackChange)
    {
        (requirementSet, squadSelectPanel, barrackOnChange) = (requirements, selectPanel, onBarrackChange);
        var barrackCard = ProfileManager.Instance.FindCard(barracksIID);
        var definition = CardDefinitionManager.Instance.CardDefinition<BarrackCardDefinition>(barrackCard?.FID);
        // Without a barrack definition the limit is int.MaxValue, so no member counts as too high.
        maximumRank = definition?.MaximumRank ?? int.MaxValue;
        // The draft needs a barrack that is both owned and defined. A null card gives a null FID,
        // which is relied on to find no definition; that is why the card can be taken as present
        // here.
        draft = definition == null ? null : new(barrackCard!);

        PopulateCards();
        buttonSquadSelect.EnableButton(selectPanel != null);
        ui.SetDrawn(true);
    }

    public void UpdateRequirementSet(MissionRequirementSet newRequirementSet)
    {
        // The draft is kept, so seats that were changed but not yet sent survive; only the marks
        // are judged again.
        requirementSet = newRequirementSet;
        PopulateCards();
    }

    public void Hide() => ui.SetDrawn(false);

    public void AddButtonHandlers() => buttonSquadSelect.InstallEventHandlers();

    public void RemoveButtonHandlers() => buttonSquadSelect.RemoveEventHandlers();

    public void Update()
    {
        if (cards.Changes())
            ShowPromoted();

        foreach (var item in squadCards)
            item.Update();
    }

    public void CleanUp() => Array.ForEach(squadCards, item => item.MiniCard.CleanUp());

    /// <summary>
    /// The bank in view, which may differ from the one that raids. Bank 0 is only a fallback for
    /// the argument: without a draft MembersOf returns an empty list whatever the number.
    /// </summary>
    public List<SquadMember> GetActiveBankBarrackCards() => MembersOf(draft?.Bank ?? 0);

    public bool GetBarrackIsEmpty() => GetActiveBankBarrackCards().Count == 0;

    /// <summary>
    /// A rank equal to the limit still fits: with a limit of 5, a member of rank 5 passes and one
    /// of rank 6 does not.
    /// </summary>
    public bool GetBarrackHasExceededMaxRank() =>
        GetActiveBankBarrackCards().Exists(member => member.CardDef.Rank > maximumRank);

    /// <summary>Those who would sail: not those in view if the bank in view is empty.</summary>
    public List<SquadMember> GetRaidingSquad() => MembersOf(draft?.RaidingBank ?? 0);

    public bool GetAreRequirementsMet() => MayAttack(GetRaidingSquad());

    /// <summary>
    /// Leads from a squad that may not attack to one that may: to another bank, or else to the first seat that is wrong.
    /// </summary>
    /// <returns>Null if there is nothing to mend.</returns>
    public UIElement? GetRemedy()
    {
        // Without a select panel the player cannot change the squad, so there is nothing to point
        // at.
        if (squadSelectPanel == null || GetAreRequirementsMet())
            return null;

        // The bank button wins if some bank could attack as it is. Otherwise the first marked seat
        // in view is returned, or seat 0 if none is marked, as with an empty bank or a squad that
        // fails only as a whole.
        return Enumerable.Range(0, SquadManager.BanksPerBarrack).Any(bank => MayAttack(MembersOf(bank)))
            ? buttonSquadSelect.GetUIButton()
            : (Array.Find(squadCards, item => item.MustGo) ?? squadCards[0]).Element;
    }

    /// <summary>Shows the bank that raids if the one in view is empty.</summary>
    public void LeaveEmptyBank()
    {
        if (draft != null && draft.RaidingBank != draft.Bank)
            ShowBank(draft.RaidingBank);
    }

    /// <inheritdoc cref="BarrackDraft.SaveSeats"/>
    public void SaveSeats(ServerResponseDel del)
    {
        // Without a draft the answer comes at once, before this method returns.
        if (draft == null)
            del(false);
        else
            draft.SaveSeats(del);
    }

    /// <inheritdoc cref="BarrackDraft.Bake"/>
    public void BakeChanges(ServerResponseDel del)
    {
        if (draft == null)
            del(false);
        else
            draft.Bake(del);
    }

    /// <summary>A promotion that has just ended may also have made its member too high for the boat.</summary>
    void ShowPromoted()
    {
        // The FIDs are compared in seat order with those last painted, so a change to cards
        // outside this bank causes neither a repaint nor a callback.
        if (Steps().SequenceEqual(shownSteps))
            return;

        PopulateCards();
        barrackOnChange?.Invoke();
    }

    /// <summary>
    /// Empty seats and cards without a squad definition drop out, so an index in this list need not
    /// be a seat position. MemberAt is the one to ask about a position.
    /// </summary>
    List<SquadMember> MembersOf(int bank) =>
        [.. draft?.Members(bank).Select(SquadSelectPanel.MemberOf).OfType<SquadMember>() ?? []];

    /// <summary>
    /// Judges one member in the company of the others, for the mark on a seat; MayAttack judges the
    /// squad as a whole.
    /// </summary>
    bool MayBoard(SquadMember member, List<SquadMember> members) =>
        member.CardDef.Rank <= maximumRank && requirementSet.GetIsValidBarrackCard(member, members);

    /// <summary>
    /// The count is tested first because TrueForAll is true for an empty list, which would let an
    /// empty bank pass the rank test.
    /// </summary>
    bool MayAttack(List<SquadMember> members) =>
        members.Count > 0 && members.TrueForAll(member => member.CardDef.Rank <= maximumRank)
        && requirementSet.GetAreMet_Barrack(members);

    IEnumerable<string> Steps() => GetActiveBankBarrackCards().Select(member => member.Card.FID);

    SquadMember? MemberAt(int position) => SquadSelectPanel.MemberOf(draft?.MemberAt(position));

    /// <summary>A squad that cannot be changed closes up to the left.</summary>
    void PopulateCards()
    {
        // Banks count from 0 but read from 1, so bank 0 shows as 1.
        buttonSquadSelect.SetText(MenuMode_Helpers.FormatNumber((draft?.Bank ?? 0) + 1));
        var goldSquares = draft?.GoldSquares ?? 0;
        var members = GetActiveBankBarrackCards();
        // Noted at each repaint, so that ShowPromoted compares with what is on screen and does not
        // repaint twice for one promotion.
        shownSteps = [.. Steps()];
        var editable = squadSelectPanel != null;
        var shown = 0;
        for (var position = 0; position < Seats; position++)
        {
            // The click handler must capture this copy of the position. A for loop has one
            // variable for all its passes, so handlers that captured it would all see its final
            // value, Seats.
            var (member, seat) = (MemberAt(position), position);
            if (member == null && !editable)
                continue;

            var mustGo = editable && member != null && !MayBoard(member, members);
            // The slot advances only when something is shown, while the gold follows the position.
            // In a fixed squad with members at positions 0 and 2 and two gold squares, the second
            // member lands in slot 1 without gold. In a squad that can be changed, slot and
            // position are the same.
            squadCards[shown++].Show(
                member?.Card, position < goldSquares, mustGo, editable ? _ => OnClick(seat) : null);
        }

        // Only a fixed squad leaves slots over; one that can be changed has used them all, with
        // free seats shown as places to add.
        foreach (var item in squadCards[shown..])
            item.Hide();
    }

    void OnClick(int position)
    {
        if (draft != null)
        {
            // The panel gives a null card only together with Remove, so any other choice carries a
            // card. The position is captured, as the answer comes later.
            squadSelectPanel?.Show(
                requirementSet, maximumRank, showRemoveCard: true, GetActiveBankBarrackCards(),
                (card, special) => Seat(position, special == SpecialType.Remove ? BarrackDraft.Nobody : card!));
        }
    }

    void Seat(int position, MetaID member)
    {
        // A chosen card is seated only if the profile still finds it. Nobody empties the seat and
        // is not looked up.
        if (draft == null || (member != BarrackDraft.Nobody && ProfileManager.Instance.FindCard(member) == null))
            return;

        draft.Seat(position, member);
        PopulateCards();
        barrackOnChange?.Invoke();
    }

    void OnClickSquadSelect(UIControl control) => ShowBank((draft?.Bank ?? 0) + 1);

    void ShowBank(int bank)
    {
        draft?.SetBank(bank);
        PopulateCards();
        barrackOnChange?.Invoke();
    }

    sealed class CardItem
    {
        readonly UIElement uiBase, uiElementGoldSquare;
        readonly UIBorder uiBorderForceRemove;

        public CardItem(UIElement root)
        {
            uiBase = root;
            uiElementGoldSquare = root.Host.Need<UIElement>("Border: Gold Square");
            uiBorderForceRemove = root.Host.Need<UIBorder>("Border: Force Remove");
            MiniCard.Bind(root.Host.Need("Squad Card"));
        }

        public UIElement Element => uiBase;

        /// <summary>
        /// Read back from the border that Show last drew or hid, so the pulse and GetRemedy go by
        /// what the player sees.
        /// </summary>
        public bool MustGo => uiBorderForceRemove.Visibility == UIElement.VisibilityType.Visible;

        public XUIMiniSquadCard MiniCard { get; } = new();

        /// <param name="onClick">Null shows the card large instead.</param>
        public void Show(MetaCard? card, bool gold, bool mustGo, Action<UIControl>? onClick)
        {
            // A null card means a free seat, shown as text that invites the player to add someone.
            if (card == null)
                MiniCard.PopulateAsText(TextManager.Msg("MINISQUADCARD_Mystery_AddViaTap"), XUIMiniSquadCard.Place.Free);
            else
                MiniCard.Populate(card);

            if (onClick == null)
            {
                MiniCard.EnabledPreviewOnClick();
            }
            else
            {
                MiniCard.EnableClick(onClick);
                MiniCard.EnabledPreviewOnLongClick(1);
            }

            MiniCard.EnabledPreviewOnPressureTouch();
            MiniCard.ShowPromoteOverlay(false);
            uiElementGoldSquare.SetDrawn(gold);
            uiBorderForceRemove.SetDrawn(mustGo);
            uiBase.SetShown(true);
        }

        public void Hide() => uiBase.SetShown(false);

        public void Update()
        {
            if (MustGo)
                uiBorderForceRemove.VertexColour = XUISquadBarrackItem.ForceRemovePulse;

            MiniCard.Update();
        }
    }
}
