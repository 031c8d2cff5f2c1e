using SortCriteria = Dravon.XUIGroupedCardList.UICardGroup.SortCriteria;

namespace Dravon;

public sealed partial class MenuMode_Squad
{
    public sealed partial class PageMySquad
    {
        /// <summary>Four of them and the scroll bar fill the page.</summary>
        const int CardWidth = 142;

        /// <summary>The player's members, without those who sit in the bank that shows.</summary>
        public sealed class CardGrid() : SquadCardGrid("UI_Squad_SortCriteria_", CardsInARow)
        {
            const int RaisedZIndex = 25;

            XUISquadBarrackItem barrack = null!;

            public UIScrollViewer? List => UiScrollViewer;

            IEnumerable<UICardGroup.CardItem> Items => Groups.SelectMany(group => group.GetCards());

            public void Bind(SceneObject root, XUISquadBarrackItem barrackItem)
            {
                barrack = barrackItem;
                Bind(root.Need<UIScrollViewer>("ScrollViewer: Cards"), root.Need<UIStackPanel>("StackPanel: Cards"));
                foreach (var group in Groups)
                {
                    group.CardWidth = CardWidth;
                    group.OnSortChosen = criteria => barrack.SetSortCriteria(criteria, updateCards: true);
                }
            }

            public void Refresh()
            {
                var lists = SortIntoGroups(ProfileManager.Instance.SquadCards);
                Populate(lists, RemoveTileIn(lists.Keys), GetHiddenCardSet());
            }

            public HashSet<MetaID> GetHiddenCardSet() => [.. barrack.GetEquippedSquadMembers()];

            public void RefreshHiddenCards()
            {
                // Cards on their way to a seat pass over the collection.
                if (barrack.GetCardSlotUIs()?[0].Parent.Alive is { } seats)
                {
                    seats.ZIndex = RaisedZIndex;
                    Tween.CancelAll(seats.Host);
                    Tween.Value(seats.Host, 0, 1, XUISquadBarrackItem.GlideSeconds, _ => { })
                        .Then(() => seats.ZIndex = 1);
                }

                RefreshHiddenCards(GetHiddenCardSet());
            }

            /// <summary>Takes the mark of a new card from those that the player has looked at since.</summary>
            public void HideSeenMarks()
            {
                foreach (var item in Items.Where(item => !NotifyIcon_Squad.GetIsNewCard(item.Card)))
                    item.MiniCard?.HideNew();
            }

            public SortCriteria GetActiveSortCriteria() =>
                Groups.FirstOrDefault()?.GetActiveSortCriteria() ?? SortCriteria.None;

            /// <summary>The card's group as it is ordered now, seated members too.</summary>
            public List<MetaID> FetchSortedCardList(MetaCard card) =>
                Groups.Select(group => group.GetCards().ConvertAll(item => item.Card.IID))
                    .FirstOrDefault(ids => ids.Contains(card.IID)) ?? [];

            public UIElement? FindCardElement(MetaID? id) =>
                Items.FirstOrDefault(item => item.Card.IID == id)?.MiniCard?.GetUIElement();

            /// <inheritdoc cref="XUIGroupedCardList.UICardGroup.GetCardLocation"/>
            public bool GetCardLocation(MetaID? id, out Rect location)
            {
                location = default;
                foreach (var group in Groups)
                {
                    if (id is { Valid: true } && group.GetCardLocation(id, out location))
                        return true;
                }

                return false;
            }

            /// <summary>Scrolls no further than it takes to show the whole card.</summary>
            public void FocusOnCard(MetaID? id, bool immediate = false)
            {
                if (UiScrollViewer == null || !GetCardLocation(id, out var card))
                    return;

                var view = ScreenRoom.AreaOf(UiScrollViewer);
                var way = card.Y < view.Y ? view.Y - card.Y : MathF.Min(view.YMax - card.YMax, 0);
                if (way != 0)
                    UiScrollViewer.SetTargetPosition(new(0, UiScrollViewer.ScrollPosition.Y + way, 0), immediate);
            }
        }

        /// <summary>The members that the player has not found yet.</summary>
        sealed class MissingCardGrid : XUIGroupedCardList
        {
            const string MissingGroupName = "Missing";
            const float HeaderShade = 0.35f;

            public void Bind(SceneObject root)
            {
                var viewer = root.Need<UIScrollViewer>("ScrollViewer: Cards");
                var panel = root.Need<UIStackPanel>("StackPanel: Missing Cards");
                Bind(viewer, panel);
                var title = TextManager.Msg($"SQUAD_ItemGroupName_{MissingGroupName}");
                var group = CardGroups[MissingGroupName] =
                    new(title, viewer, panel, CardImageQueue, CardsInARow) { CardWidth = CardWidth };
                group.UiBorderHeader.VertexColour = Colour.Black.WithAlpha(HeaderShade);
            }

            public void Refresh(List<string> friendlyIDs)
            {
                var owned = ProfileManager.Instance.SquadCards.Select(card => FriendlyIDs.Base(card.FID)).ToHashSet();
                Populate(new Dictionary<string, List<string>>
                {
                    [MissingGroupName] = friendlyIDs.FindAll(id => !owned.Contains(FriendlyIDs.Base(id))),
                });
            }
        }
    }
}
