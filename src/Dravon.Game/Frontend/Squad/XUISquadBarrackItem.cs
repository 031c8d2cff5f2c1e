/*
 * Shows one barrack as a row of card seats and turns taps on them into edits of a draft. Bind has
 * to run first, since it finds the elements that the rest writes to. Populate then makes the draft
 * from the player's card, fills the panel and installs the handlers, and CleanUp takes them off
 * again. Update follows changes in the profile's cards and steps the seats. The draft carries the
 * state between these calls; where the player owns no barrack it is null, and the queries answer
 * with zero, false, null or an empty list.
 */
using SortCriteria = Dravon.XUIGroupedCardList.UICardGroup.SortCriteria;

namespace Dravon;

/// <summary>The barrack on the squad screen: the four seats of one bank, and what can be bought for it.</summary>
/// <remarks>Changes stay here until <see cref="BakeChanges"/> sends them.</remarks>
public sealed partial class XUISquadBarrackItem
{
    const int Positions = BarrackDraft.Positions;

    readonly XUIButtonSet buttons = new();
    readonly SquadStrength strength = new();
    readonly MemberNotes notes = new();
    XUIButton buttonLevelUp = new(), buttonStats = new();
    UICardSlot[] uiCardList = [];
    SceneObject goPanel = null!;
    UIGrid uiGridCards = null!;
    MenuMode_Squad.PageMySquad.CardDrag? cardDrag;
    /// <summary>
    /// Compared in SetSortCriteria to skip a repeated order, and handed to the drag when a seat is
    /// held.
    /// </summary>
    SortCriteria sortCriteria;
    MetaCard? barrackCard;
    BarrackCardDefinition barrackCardDef = null!;
    Action? onChangeDelegate;
    Action<MetaCard?, XUIMiniSquadCard>? onEditDelegate;
    CardsWatch cardsVersion;

    /// <summary>Null without a barrack.</summary>
    BarrackDraft? draft;

    /// <summary>The colour of the mark on a member who must leave the boat.</summary>
    public static Colour ForceRemovePulse => Colour.Red.WithAlpha(((float)Math.Sin(4 * Clock.Now) + 1) / 4);

    /// <summary>The one on show.</summary>
    public int Bank => draft?.Bank ?? 0;

    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <param name="beside">What the members can do, for a window that has room for it.</param>
    public void Bind(SceneObject panel, SceneObject beside)
    {
        goPanel = panel;
        notes.Bind(beside);
        uiGridCards = panel.Need<UIGrid>("Grid: Cards");
        // Seat n is the element "Grid: Card n", counted from 0, so an index into this array is
        // also the position that the handlers pass on.
        uiCardList = [.. Enumerable.Range(0, Positions)
            .Select(position => new UICardSlot(panel.Need<UIElement>($"Grid: Card {position}")))];
        strength.Bind(panel.Need("Grid: Stats"));
        buttonLevelUp = buttons.Bind(panel, "Button: Level Up", _ => OnClickLevelUp());
        buttonStats = buttons.Bind(panel, "Button: Stats", _ => OnClickStats());
        // The button is not kept, as nothing changes its look later; the set still installs and
        // removes its handler with the others.
        buttons.Bind(panel, "Button: Max Rank", OnClickMaxRankInfo);
    }

    public void SetCardDrag(MenuMode_Squad.PageMySquad.CardDrag drag) => cardDrag = drag;

    /// <summary>
    /// With updateCards false the order is only stored, for whoever reads it next, such as a drag.
    /// </summary>
    public void SetSortCriteria(SortCriteria criteria, bool updateCards)
    {
        if (criteria == sortCriteria)
            return;

        sortCriteria = criteria;
        if (updateCards)
            PopulateCards();
    }

    /// <summary>Starts from what the profile holds, at the bank that is in use.</summary>
    /// <param name="card">Null for a barrack that the player does not own.</param>
    /// <param name="onChange">Follows every edit and every change of bank.</param>
    /// <param name="onEdit">A seat was tapped.</param>
    public void Populate(
        MetaCard? card, BarrackCardDefinition definition, Action onChange, Action<MetaCard?, XUIMiniSquadCard> onEdit)
    {
        (barrackCard, barrackCardDef, onChangeDelegate, onEditDelegate) = (card, definition, onChange, onEdit);
        // A new draft takes the place of the former one, so edits that were not sent by then are
        // dropped.
        draft = card == null ? null : new(card);
        // The answer is thrown away on purpose: asking marks the present cards as seen, so the
        // first Update does not treat them as a change.
        cardsVersion.Changes();
        ShowBarrack();
        InstallEventHandlers();
    }

    /// <summary>
    /// The index is compared by its remainder. If a barrack had three banks, index 4 would count as
    /// bank 1 and do nothing while bank 1 is on show. The draft itself gets the index as it was
    /// given.
    /// </summary>
    public void SetBank(int bankIndex)
    {
        if (draft == null || bankIndex % SquadManager.BanksPerBarrack == draft.Bank)
            return;

        // Read before the change, because the draft knows only its new bank afterwards. Going from
        // 0 to 1 slides to the left, going from 1 to 0 the other way.
        var before = draft.Bank;
        draft.SetBank(bankIndex);
        onChangeDelegate?.Invoke();
        SlideInBank(offToTheLeft: draft.Bank > before);
    }

    public void Update()
    {
        if (cardsVersion.Changes())
        {
            // Looked up again by id, since the profile may now hold other data for it. If it is
            // not found the old card stays, so an owned barrack does not turn to null here. The
            // draft is not rebuilt, which keeps the edits.
            barrackCard = Profile.FindCard(barrackCard?.IID) ?? barrackCard;
            // All the seats are filled again only if a member was dropped. A null draft does not
            // equal true, so it takes the other branch together with a draft that lost nobody.
            if (draft?.DropMissingMembers() == true)
                PopulateCards();
            else
                ShowPromoted();
        }

        // These run on every call, whether the cards have changed or not.
        strength.Update();
        foreach (var slot in uiCardList)
            slot.Update();
    }

    /// <summary>
    /// Undoes InstallEventHandlers and cleans up the cards. The draft is not touched, so its edits
    /// outlive this call.
    /// </summary>
    public void CleanUp()
    {
        buttons.RemoveEventHandlers();
        foreach (var slot in uiCardList)
        {
            slot.Card.DisableClick();
            slot.Card.CleanUp();
        }
    }

    /// <summary>
    /// A null id is turned away first, because a seat without a card also yields null and would
    /// pass for a match.
    /// </summary>
    public UIElement? FindCardElement(MetaID? iid) =>
        iid == null ? null : Array.Find(uiCardList, slot => slot.Card.GetMetaCard()?.IID == iid)?.UiRoot;

    public List<MetaID> GetEquippedSquadMembers() => draft?.Members().ConvertAll(card => card.IID) ?? [];

    /// <returns>Null without a barrack.</returns>
    public UIElement[]? GetCardSlotUIs() => draft == null ? null : Array.ConvertAll(uiCardList, slot => slot.UiRoot);

    public bool GetHasChangesToCommit() => draft?.HasChanges ?? false;

    /// <summary>A failure has been shown to the player by the time <paramref name="onComplete"/> hears of it.</summary>
    public void BakeChanges(ServerResponseDel onComplete)
    {
        // With nothing to send, onComplete still runs, and does so before this method returns;
        // false stands for no error. A caller must be ready for that immediate call.
        if (draft is not { HasChanges: true })
        {
            onComplete(false);
            return;
        }

        draft.Bake(error =>
        {
            if (error)
                ServerErrorHandler.ProcessServerError();

            onComplete(error);
        });
    }

    /// <inheritdoc cref="BarrackDraft.SaveForGood"/>
    public void SaveForGood() => draft?.SaveForGood();

    static void OnClickMaxRankInfo(UIControl control) =>
        ModalToolTipDialog.ShowTip(control, TextManager.Msg("SQUAD_Builder_ItemMaxRankToolTip"));

    void ShowBarrack()
    {
        var (owned, canLevelUp) = (draft != null, GetCanLevelUp());
        strength.Begin(draft?.GoldSquares ?? 0);
        // Levels are counted from 0 in the definition and from 1 on screen, so level 4 is shown as
        // 5.
        goPanel.Need<UITextBlock>("TextBlock: Name").Text = TextManager.Msg(
            $"CTITLE_{barrackCardDef.BaseID}", ("<LEVEL>", MenuMode_Helpers.FormatNumber(barrackCardDef.Level + 1)));
        goPanel.Need<UITextBlock>("TextBlock: Max Rank").Text = $"{barrackCardDef.MaximumRank}";
        goPanel.Need<UIElement>("Grid: Max Rank").SetShown(owned);
        goPanel.Need<UIElement>("Grid: Disabled Rank").SetShown(!owned);
        goPanel.Need<UIElement>("Grid: Stats").SetShown(owned);
        buttonLevelUp.EnableButton(canLevelUp);
        // The text for the highest level appears only on an owned barrack that cannot go up. One
        // that is not owned keeps the upgrade text on a disabled button.
        buttonLevelUp.SetManagedText(
            canLevelUp || !owned ? "SQUAD_Builder_ItemButtonText_Upgrade" : "SQUAD_Builder_ItemButtonText_MaxLevel");
        buttonLevelUp.SetTextColour(Colour.White);
        PopulateCards();
    }

    void InstallEventHandlers()
    {
        buttons.InstallEventHandlers();
        // Each round has its own position variable, so every handler remembers its own seat and
        // looks up the slot when it is clicked.
        foreach (var (position, slot) in uiCardList.Index())
        {
            slot.Card.EnableClick(_ => OnClickCard(position));
            slot.Card.EnableLongClick(_ => OnLongClickCard(position), Tunables.SquadEnableDragDelay, lifts: true);
            slot.Card.EnabledPreviewOnPressureTouch();
        }
    }

    /// <summary>
    /// Taps are ignored while a bank slides. On a member who must go, the tap removes the card
    /// instead of opening the edit.
    /// </summary>
    void OnClickCard(int position)
    {
        var slot = uiCardList[position];
        if (IsSliding)
            return;

        if (slot.MustGo)
            SetCard_FromBarrackToRemove(position);
        else
            onEditDelegate?.Invoke(slot.Card.GetMetaCard(), slot.Card);
    }

    /// <summary>
    /// Follows the same rules as a tap, but starts a drag. Without a drag from SetCardDrag a hold
    /// on an ordinary seat does nothing.
    /// </summary>
    void OnLongClickCard(int position)
    {
        var slot = uiCardList[position];
        if (IsSliding)
            return;

        if (slot.MustGo)
            SetCard_FromBarrackToRemove(position);
        else
            cardDrag?.StartDrag(slot.Card.GetMetaCard(), slot.Card, sortCriteria, position);
    }

    void OnClickStats()
    {
        // The pattern lets only a list with at least one member through, so a null draft and an
        // empty bank both end here.
        if (draft?.Members() is not [_, ..] members)
            return;

        // The count is of members whose position is below GoldSquares: with 2 golden squares,
        // positions 0 and 1 count and position 2 does not.
        ModalBoostersStatsDialog.InvokeAsync(members, InGoldenSeats(members));
    }

    /// <summary>They are the first.</summary>
    int InGoldenSeats(List<MetaCard> members) =>
        members.Count(member => draft!.PositionOf(member.IID) < draft.GoldSquares);
}
