/*
 * Puts members into the seats of the draft and animates the result. The SetCard methods change the
 * draft through Seat, which repaints the slots at once and tells the listener; only then do cards
 * glide, from where they were to where they already belong. Two movements are kept apart: a glide
 * offsets the card inside its slot, while a change of bank slides the slots' roots. IsSliding
 * therefore looks at the roots alone, and PopulateCards ends a slide by setting them back to zero.
 */
using SortCriteria = Dravon.XUIGroupedCardList.UICardGroup.SortCriteria;

namespace Dravon;

// Who sits where, and how cards glide to their seats.
public sealed partial class XUISquadBarrackItem
{
    public const float GlideSeconds = 0.75f;

    const float SlideSeconds = 0.3f, SlideStagger = 0.05f;
    /// <summary>
    /// The card that arrives lies above the one that passes it on the way to the seat left behind.
    /// </summary>
    const int PassingZIndex = 25, ArrivingZIndex = 50;

    public void SetCard(int cardIndex, MetaID? cardIID)
    {
        if (draft == null || cardIID is not { Valid: true } || draft[cardIndex] == cardIID)
            return;

        // Asked before Seat, which changes the positions. A negative answer means that the member
        // had no seat here, so no second card has to glide.
        var former = draft.PositionOf(cardIID);
        Seat(cardIndex, cardIID);
        if (former < 0)
            return;

        // This one glides from zero to zero: it stays where it is, but keeps the higher ZIndex
        // while the other card passes beneath.
        uiCardList[cardIndex].Glide(Vector2.Zero, ArrivingZIndex);
        // The slot left behind starts its card over the seat just taken. With that seat at 100 and
        // the former one at 300, the card starts at -200 and glides to 0.
        uiCardList[former].Glide(CellOf(cardIndex) - CellOf(former), PassingZIndex);
    }

    /// <param name="miniCard">The tile of the collection whose member takes the seat.</param>
    public void SetCard_FromBarrackToCollection(int cardIndex, XUIMiniSquadCard? miniCard)
    {
        // A tile without a valid card is ignored, and so is a member who already sits in this very
        // seat.
        if (draft == null || miniCard?.GetMetaCard()?.IID is not { Valid: true } member || draft[cardIndex] == member)
            return;

        // Taken first: the collection closes the gap as soon as it hears of the change.
        var from = UIUtility.Offset(miniCard.GetUIElement(), uiCardList[cardIndex].Card.GetUIElement());
        Seat(cardIndex, member);
        uiCardList[cardIndex].Glide(from, ArrivingZIndex);
    }

    public void SetCard_FromBarrackToRemove(int cardIndex)
    {
        if (draft != null && draft[cardIndex] != BarrackDraft.Nobody)
            Seat(cardIndex, BarrackDraft.Nobody);
    }

    /// <summary>What is seen may still be the bank before.</summary>
    bool IsSliding => Array.Exists(uiCardList, slot => slot.UiRoot.Offset != Vector2.Zero);

    /// <summary>For a card that is lifted meanwhile: it is dropped where the seats are now.</summary>
    public void EndSlide()
    {
        if (!IsSliding)
            return;

        // Repainting stops the slide and shows the draft's present bank; the forced update then
        // lays the seats out before the card is dropped.
        PopulateCards();
        uiGridCards.Root!.ForceUpdate();
    }

    Vector2 CellOf(int position) => uiGridCards.CellOffset(0, uiCardList[position].UiRoot.Column);

    void Seat(int position, MetaID member)
    {
        // The draft changes first, because both the repaint and the listener's view of the squad
        // depend on it.
        draft!.Seat(position, member);
        PopulateCards();
        onChangeDelegate?.Invoke();
    }

    void PopulateCards()
    {
        foreach (var (position, slot) in uiCardList.Index())
        {
            // Stopped before the offset is reset, or a running slide would move the slot away
            // again.
            Tween.CancelAll(slot.UiRoot.Host);
            slot.UiRoot.Offset = Vector2.Zero;
            PopulateCardSlot(position);
        }

        ShowStrength();
    }

    /// <summary>Only the seats of those whose promotion has just ended: another card may be in the player's hand.</summary>
    void ShowPromoted()
    {
        var changed = false;
        foreach (var (position, slot) in uiCardList.Index())
        {
            // Empty seats are skipped, and so are slots that show some other member, as they may
            // during a slide.
            if (draft?.MemberAt(position) is not { } member || !slot.HasMovedOn(member))
                continue;

            PopulateCardSlot(position);
            changed = true;
        }

        if (changed)
            ShowStrength();
    }

    void SlideInBank(bool offToTheLeft)
    {
        // Offsets grow to the right, so a bank that leaves to the left gets a negative one. The
        // next bank enters from the opposite side, at -away.
        var sign = offToTheLeft ? -1 : 1;
        // The rendered width is divided by the scale to give the units in which offsets are set.
        var away = new Vector2(sign * uiGridCards.RenderSize.Width / UIManager.DefinitionScalar, 0);
        foreach (var (position, slot) in uiCardList.Index())
        {
            var root = slot.UiRoot;
            Tween.CancelAll(root.Host);
            // The seat nearest the edge it leaves by is the quickest. To the left, seat 0 takes
            // 0.3 s and seat 3 takes 0.45 s; to the right, seat 3 takes 0.15 s and seat 0 still
            // 0.3 s. The time must stay above zero, which at this stagger holds up to position 5.
            Move(root, root.Offset, away, SlideSeconds - SlideStagger * position * sign).Then(() =>
            {
                // The content changes while the slot is out of view, and is read from the draft at
                // that moment, not when the slide began.
                PopulateCardSlot(position);
                Move(root, -away, Vector2.Zero, SlideSeconds);
            });
        }

        // The totals change at once, ahead of the cards that are still sliding.
        ShowStrength();
    }

    static Tween Move(UIElement element, Vector2 from, Vector2 to, float seconds)
    {
        // Set at once, so the element is not seen at its old place before the tween's first step.
        element.Offset = from;
        return Tween.Value(element.Host, from, to, seconds, offset => element.Offset = offset).Ease(Ease.InOutCubic);
    }

    void ShowStrength()
    {
        var members = draft?.Members() ?? [];
        buttonStats.EnableButton(members.Count > 0);
        var golden = draft == null ? 0 : InGoldenSeats(members);
        strength.Show(members, golden);
        notes.Show(members, golden);
    }

    void PopulateCardSlot(int position)
    {
        var member = draft?.MemberAt(position);
        var rank = CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(member?.FID)?.Rank;
        var slot = uiCardList[position];
        // Comparisons with null are false: an empty seat has no rank and gets no mark, and without
        // a draft no seat is gold.
        slot.Mark(gold: position < draft?.GoldSquares, mustGo: rank > barrackCardDef.MaximumRank);
        if (member != null)
            slot.Show(member, sortCriteria);
        else if (draft == null)
            slot.Show("MINISQUADCARD_Mystery_Locked", XUIMiniSquadCard.Place.Locked);
        else
            slot.Show("MINISQUADCARD_Mystery_Add", XUIMiniSquadCard.Place.Free);
    }

    /// <summary>One seat: its card, its golden frame, and the mark of a member whose rank is too high.</summary>
    sealed class UICardSlot
    {
        readonly UIElement uiGoldSquare;
        readonly UIBorder uiBorderForceRemove;
        readonly UITextBlock uiTextBlockForceRemove;
        /// <summary>
        /// The step last painted. HasMovedOn compares it with the member's present FID, after
        /// checking by IID that the slot shows that same member.
        /// </summary>
        string? shownFID;

        public UICardSlot(UIElement root)
        {
            UiRoot = root;
            uiGoldSquare = root.Host.Need<UIElement>("Border: Gold Square");
            uiBorderForceRemove = root.Host.Need<UIBorder>("Border: Force Remove");
            uiTextBlockForceRemove = uiBorderForceRemove.Host.Need<UITextBlock>("TextBlock");
            Card.Bind(root.Host.Need("UI Small Squad Card"));
        }

        public UIElement UiRoot { get; }

        public XUIMiniSquadCard Card { get; } = new();

        public bool MustGo { get; private set; }

        /// <summary>It shows this member at another step.</summary>
        public bool HasMovedOn(MetaCard member) => Card.GetMetaCard()?.IID == member.IID && shownFID != member.FID;

        public void Mark(bool gold, bool mustGo)
        {
            (MustGo, Card.InGoldenSeat) = (mustGo, gold);
            uiGoldSquare.SetDrawn(gold);
            uiBorderForceRemove.SetDrawn(mustGo);
            Card.SetVisibility(UIElement.VisibilityType.Visible);
        }

        /// <summary>Celebrates its golden frame.</summary>
        public void Gild()
        {
            var gilding = UiRoot.Host.Need<TimelineController>("Grid: Gilded");
            gilding.Host.Active = true;
            gilding.PlayRange("Up", forceUpdate: true);
        }

        public void Show(MetaCard member, SortCriteria criteria)
        {
            shownFID = member.FID;
            Card.Populate(member);
            Card.ShowForSortCriteria(criteria);
            Card.ShowPromoteOverlay(true);
        }

        public void Show(string textKey, XUIMiniSquadCard.Place place)
        {
            Card.PopulateAsText(TextManager.Msg(textKey), place);
            Card.ShowPromoteOverlay(false);
        }

        /// <summary>The card moves to its seat, above the other seats until it is there.</summary>
        public void Glide(Vector2 from, int zIndex)
        {
            var card = Card.GetUIElement()!;
            // An earlier glide of this card would otherwise go on setting the same offset.
            Tween.CancelAll(card.Host);
            card.ZIndex = zIndex;
            Move(card, from, Vector2.Zero, GlideSeconds).Then(() => card.ZIndex = 0);
        }

        public void Update()
        {
            if (MustGo)
            {
                uiBorderForceRemove.VertexColour = ForceRemovePulse;
                // The text changes with the whole part of the clock: at 12.4 it says to tap, at
                // 13.1 that the rank is too high.
                uiTextBlockForceRemove.Text = TextManager.Msg(
                    (int)Clock.Now % 2 == 0 ? "SQUAD_Builder_ItemTapToRemove" : "SQUAD_Builder_ItemMaxRankExceeded");
            }

            Card.Update();
        }
    }
}
