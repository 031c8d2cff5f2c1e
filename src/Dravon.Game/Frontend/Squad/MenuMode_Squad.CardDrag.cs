using static Dravon.XUIGroupedCardList.UICardGroup;

namespace Dravon;

public sealed partial class MenuMode_Squad
{
    public sealed partial class PageMySquad
    {
        /// <summary>
        /// A card that is held is lifted, follows the finger, and takes or leaves a seat where it is let go.
        /// </summary>
        /// <remarks>Places are in reference units from the screen's top left corner.</remarks>
        public sealed class CardDrag
        {
            public const int FromCollection = -1;

            const float WaitDragDelta = 10, DragCardScale = 1.1f, OutlineScale = 1.1f;

            readonly XUIMiniSquadCard card = new();

            /// <summary>Measured when the card is lifted; the seats come first.</summary>
            readonly List<Target> targets = [];

            UIGrid uiRoot = null!;
            UIElement uiBorderDestination = null!;
            XUISquadBarrackItem barrack = null!;
            CardGrid cardGrid = null!;
            State state;
            Vector2 waitStartPosition;

            /// <summary>The lifted card as seen from the finger.</summary>
            Rect grip;

            float? highlightedX;
            int originalBarrackIndex;
            MetaCard originalMetaCard = null!;
            XUIMiniSquadCard? originalCard;

            enum State { Idle, Waiting, Dragging }

            public bool IsActive => state != State.Idle;

            public void Bind(UIGrid layer, XUISquadBarrackItem barrackItem, CardGrid grid)
            {
                (uiRoot, barrack, cardGrid) = (layer, barrackItem, grid);
                barrack.SetCardDrag(this);
                uiBorderDestination = layer.Host.Need<UIElement>("Border: Destination");
                card.Bind(layer.Host.Need("Canvas").Need("Drag Card"));
                PutDown();
            }

            /// <param name="barrackIndex">The seat that it is lifted from, or <see cref="FromCollection"/>.</param>
            public void StartDrag(MetaCard? member, XUIMiniSquadCard miniCard, SortCriteria criteria, int barrackIndex)
            {
                if (member == null || barrack.GetCardSlotUIs() is not { } seats || !InputManager.TouchActive(0))
                    return;

                (originalBarrackIndex, originalMetaCard, originalCard) = (barrackIndex, member, miniCard);
                uiRoot.Root!.ClearInput();
                barrack.EndSlide();
                FindTargets(seats);

                var lifted = Helper.InflateRect(RectOf(miniCard.GetUIElement()!), DragCardScale);
                waitStartPosition = InUI(InputManager.TouchStartPosition(0)); // a quick hand is far ahead by now
                (grip, highlightedX, state) = (new(lifted.Min - waitStartPosition, lifted.Size), null, State.Waiting);
                if (!grip.Contains(Vector2.Zero)) // the tile has glided away from the finger
                    grip = new(-lifted.Size / 2, lifted.Size);

                card.SetSizeFromWidth(lifted.Width);
                card.Populate(member);
                card.ShowForSortCriteria(criteria);
                card.GetUIElement()!.Offset = lifted.Min;

                miniCard.SetVisibility(UIElement.VisibilityType.Collapsed);
                uiBorderDestination.SetDrawn(false);
                uiRoot.SetShown(true);
                Audio.Post("Hud/Structure/Select");
            }

            public void Update()
            {
                if (state == State.Idle)
                    return;

                card.GetUIElement()!.Angle = 2 * (float)Math.Sin(20 * Clock.Now);
                if (!InputManager.TouchActive(0))
                {
                    Release();
                    return;
                }

                var finger = InUI(InputManager.TouchPosition(0));
                if (Vector2.Distance(finger, waitStartPosition) > WaitDragDelta)
                    state = State.Dragging;

                if (state != State.Dragging)
                    return;

                card.GetUIElement()!.Offset = finger + grip.Min;
                Highlight(NearestTarget(seatsOnly: false));
            }

            public void CleanUp()
            {
                PutDown();
                card.CleanUp();
            }

            Vector2 InUI(Vector3 touch)
            {
                var share = touch.XY / new Vector2(Window.Width, Window.Height);
                return RectOf(uiRoot.Root!).Size * new Vector2(share.X, 1 - share.Y);
            }

            Rect RectOf(UIElement element) =>
                new(UIUtility.Offset(element, uiRoot.Root), element.RenderSize.ToVector() / UIManager.DefinitionScalar);

            void FindTargets(UIElement[] seats)
            {
                targets.Clear();
                targets.AddRange(seats.Index()
                    .Where(seat => seat.Index != originalBarrackIndex)
                    .Select(seat => new Target(RectOf(seat.Item), Seat: seat.Index)));
                if (originalBarrackIndex == FromCollection)
                    return;

                targets.AddRange(cardGrid.CardGroups.Values
                    .SelectMany(group => group.GetCards().Concat<Item>(group.GetSpecials()))
                    .Where(item => cardGrid.GetIsVisibleOnScreen(item.MiniCard, allowPartial: false))
                    .Select(item => new Target(RectOf(item.MiniCard!.GetUIElement()!), Tile: item)));
            }

            /// <summary>Of those whose middle lies under the lifted card.</summary>
            Target? NearestTarget(bool seatsOnly)
            {
                var lifted = new Rect(card.GetUIElement()!.Offset, grip.Size);
                Target? nearest = null;
                var least = float.MaxValue;
                foreach (var target in targets)
                {
                    var distance = Vector2.Distance(target.Rect.Center, lifted.Center);
                    if (distance < least && lifted.Contains(target.Rect.Center) && (target.Tile == null || !seatsOnly))
                        (nearest, least) = (target, distance);
                }

                return nearest;
            }

            void Highlight(Target? target)
            {
                uiBorderDestination.SetDrawn(target != null);
                if (target == null)
                {
                    highlightedX = null;
                    return;
                }

                var outline = Helper.InflateRect(target.Rect, OutlineScale);
                (uiBorderDestination.Width, uiBorderDestination.Height) = (outline.Width, outline.Height);
                uiBorderDestination.Offset = outline.Min;
                if (outline.X != highlightedX)
                    Audio.Post("Hud/Structure/Move");

                highlightedX = outline.X;
            }

            void Release()
            {
                var dragged = state == State.Dragging;
                PutDown();
                if (!dragged)
                {
                    ModalFullCardDialog.InvokeAsync(
                        originalMetaCard, shownLast => cardGrid.FocusOnCard(shownLast), doBurnEffect: false,
                        Layers.Default, cardGrid.FetchSortedCardList(originalMetaCard));
                }
                else if ((NearestTarget(seatsOnly: true) ?? NearestTarget(seatsOnly: false)) is { } target)
                {
                    Drop(target);
                }
            }

            void PutDown()
            {
                originalCard?.SetVisibility(UIElement.VisibilityType.Visible);
                (state, originalCard) = (State.Idle, null);
                uiRoot.SetShown(false);
            }

            void Drop(Target target)
            {
                switch (target.Tile)
                {
                    case null:
                        cardGrid.SetSortAnimationHint(originalBarrackIndex == FromCollection
                            ? AnimationHint.CollectionToBarrack
                            : AnimationHint.BarrackToBarrack);
                        barrack.SetCard(target.Seat, originalMetaCard.IID);
                        break;
                    case CardItem other:
                        cardGrid.SetSortAnimationHint(AnimationHint.BarrackToCollection);
                        barrack.SetCard_FromBarrackToCollection(originalBarrackIndex, other.MiniCard);
                        break;
                    case SpecialItem { SpecialType: SpecialType.Remove }:
                        barrack.SetCard_FromBarrackToRemove(originalBarrackIndex);
                        break;
                }

                if (Lesson.EquipSquad.IsCurrent)
                    Lesson.EquipSquad.Learn();

                Audio.Post("Hud/Structure/Place");
            }

            /// <summary>A seat, unless it is a tile of the collection.</summary>
            sealed record Target(Rect Rect, int Seat = 0, Item? Tile = null);
        }
    }
}
