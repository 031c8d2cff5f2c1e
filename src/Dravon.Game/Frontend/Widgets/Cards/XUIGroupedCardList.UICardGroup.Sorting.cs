using SortKeys = System.Collections.Generic.Dictionary<Dravon.Cards.MetaID, float[]>;

namespace Dravon;

public partial class XUIGroupedCardList
{
    // The sort button, and how tiles slide to their new places.
    public partial class UICardGroup
    {
        public enum SortCriteria
        {
            None = 0,
            ATK = 1,
            HP = 2,
            Level = 4,
            Colour = 8,
            ID = 32,
            MaxLevel = 64,
            Rarity = 128,
        }

        /// <summary>Where the card comes from that the next sorting brings back into the group.</summary>
        public enum AnimationHint { None, BarrackToBarrack, BarrackToCollection, CollectionToBarrack }

        const float DefSortTransDuration = 0.75f;
        const int ReturningZIndex = 50;

        static readonly (SortCriteria Criteria, string Letter, string Heading)[] Known =
        [
            (SortCriteria.ATK, "A", "CARDGROUPHEADING_SortType_ATK"),
            (SortCriteria.HP, "H", "CARDGROUPHEADING_SortType_HP"),
            (SortCriteria.Level, "L", "CARDGROUPHEADING_SortType_Level"),
            (SortCriteria.Colour, "C", "CARDGROUPHEADING_SortType_Colour"),
            (SortCriteria.ID, "I", "CARDGROUPHEADING_SortType_Number"),
            (SortCriteria.MaxLevel, "M", "CARDGROUPHEADING_SortType_MaxLevel"),
            (SortCriteria.Rarity, "R", "CARDGROUPHEADING_SortType_Rarity"),
        ];

        SortCriteria[]? sortCriteriaList;
        AnimationHint sortAnimationHint;

        protected SortCriteria ActiveSortCriteria { get; set; }

        /// <summary>For a kind of group to fold into the sign of its keys.</summary>
        protected bool SortAscending { get; set; }

        public bool RerenderCardDuringSort { get; set; }

        /// <param name="packed">Letters between bars, such as "L|A|H". What is no such letter is skipped.</param>
        public static List<SortCriteria> ExtractSortCriteria(string? packed) =>
        [
            .. (packed ?? "").ToUpperInvariant().Split('|')
                .SelectMany(piece => Known.Where(known => known.Letter == piece), (_, known) => known.Criteria),
        ];

        /// <summary>The first keys that differ decide, as far as both cards have any.</summary>
        public static int SortCards(MetaCard x, MetaCard y, SortKeys sortValues)
        {
            var (first, second) = (sortValues[x.IID], sortValues[y.IID]);
            var shared = Math.Min(first.Length, second.Length);
            return first.AsSpan(0, shared).SequenceCompareTo(second.AsSpan(0, shared));
        }

        /// <summary>The number that is printed on a member's card.</summary>
        public static int ExtractMajorIndexFromBaseFID(string? baseFID, int fallback)
        {
            if (string.IsNullOrEmpty(baseFID))
                return fallback;

            var text = TextManager.MsgOrText($"CNUMBER_{baseFID}").AsSpan();
            var digit = text.IndexOfAnyInRange('0', '9');
            return digit >= 0 && float.TryParse(text[digit..], out var number) ? (int)MathF.Floor(number) : fallback;
        }

        public SortCriteria GetActiveSortCriteria() => ActiveSortCriteria;

        public void SetSortAnimationHint(AnimationHint hint) => sortAnimationHint = hint;

        /// <param name="criteria">At least one; null takes the sort button away.</param>
        public void SetAvailableSortCriteria(SortCriteria[]? criteria)
        {
            sortCriteriaList = criteria;
            buttonSort.GetUIButton().Alive?.SetShown(criteria != null);
            ShowActiveSortCriteria();
        }

        public void ShowActiveSortCriteria()
        {
            if (Array.Find(Known, known => known.Criteria == ActiveSortCriteria).Heading is { } heading)
                uiTextBlockHeader.Text = TextManager.Msg(heading);
        }

        /// <param name="removedSlot">The slot of the barracks that <paramref name="removedCard"/> has left.</param>
        /// <param name="duration">Not positive for the usual one.</param>
        public void Sort(int removedSlot = -1, MetaID? removedCard = null, float duration = -1)
        {
            if (GetSortValues(cardList) is not { Count: > 0 } keys)
                return;

            // Stable, so that equal cards do not swap places each time another is hidden.
            var byKeys = Comparer<MetaCard>.Create((x, y) => SortCards(x, y, keys));
            CardItem[] sorted = [.. cardList.OrderBy(item => item.Card, byKeys)];
            cardList.Clear();
            cardList.AddRange(sorted);
            AssignCardOrderIndices();

            // All offsets are taken before the first tile changes its cell and spoils the grid's layout.
            var moves = cardList.Index()
                .Where(entry => entry.Item.MiniCard != null)
                .Select(entry => (entry.Index, entry.Item, From: WayFrom(entry.Item, removedSlot, removedCard)))
                .ToList();
            foreach (var (index, item, from) in moves)
                Slide(item, index, from, duration > 0 ? duration : DefSortTransDuration);

            sortAnimationHint = AnimationHint.None;
            if (moves.Count > 0)
                uiGridItems.Root.Alive?.ForceUpdate();
        }

        /// <returns>The keys of every card, lowest first; null if the group keeps its order.</returns>
        protected virtual SortKeys? GetSortValues(List<CardItem> items) => null;

        protected virtual void OnClickSort(UIControl control)
        {
            if (sortCriteriaList == null)
                return;

            var next = Array.IndexOf(sortCriteriaList, ActiveSortCriteria) + 1;
            ActiveSortCriteria = sortCriteriaList[next % sortCriteriaList.Length];
            ShowActiveSortCriteria();
            Sort();
        }

        /// <returns>Where the tile is to start, seen from its new cell.</returns>
        Vector2 WayFrom(CardItem item, int removedSlot, MetaID? removedCard)
        {
            var element = item.MiniCard!.GetUIElement()!;
            var (row, column) = Math.DivRem(item.OrderIndex, itemsPerRow);
            var end = uiGridItems.CellOffset(row, column);
            var start = uiGridItems.CellOffset(element.Row, element.Column);
            var hint = item.Card.IID == removedCard ? sortAnimationHint : AnimationHint.None;
            if (hint is AnimationHint.BarrackToCollection or AnimationHint.CollectionToBarrack)
            {
                element.ZIndex = ReturningZIndex;
                var barracks = Helper.FindInChildren<UIGrid>(uiGridItems.Root, "Grid: Cards");
                start = hint == AnimationHint.CollectionToBarrack && barracks != null
                    ? barracks.CellOffset(0, removedSlot + 1) + UIUtility.Offset(barracks, uiGridItems)
                    : end;
            }

            return start - end + element.Offset;
        }

        bool IsInView(Item item, float offsetY)
        {
            var row = RowRect(ScreenRoom.AreaOf(uiGridItems), item);
            return (row with { Y = row.Y + UIUtility.AdjustForDefinition(offsetY) }).Overlaps(ScreenRoom.AreaOf(uiScrollViewer));
        }

        void Slide(CardItem item, int index, Vector2 from, float seconds)
        {
            var tile = item.MiniCard!;
            var element = tile.GetButton()!;
            element.UserData = index;
            (element.Row, element.Column) = Math.DivRem(item.OrderIndex, itemsPerRow);
            if (element.Offset != Vector2.Zero)
                Tween.CancelAll(element.Host);

            var shown = element.Visibility == UIElement.VisibilityType.Visible;
            var waitsForPicture = !shown && !cardImageQueue.Holds(tile) && element.ZIndex != ReturningZIndex;
            if (IsHidden(item) || waitsForPicture)
            {
                // One that has given up its picture comes back through the queue, when its new row is in view.
                element.SetShown(false);
                (element.Offset, element.ZIndex) = (Vector2.Zero, 0);
                return;
            }

            if (!shown)
                OnCardImageLoaded(tile);

            // Most of those that hold a picture are far from the view, and nobody would see them move.
            if (from == Vector2.Zero || !(IsInView(item, 0) || IsInView(item, from.Y)))
            {
                (element.Offset, element.ZIndex) = (Vector2.Zero, 0);
                return;
            }

            element.Offset = from;
            Tween.Value(element.Host, from, Vector2.Zero, seconds, Move)
                .Ease(Ease.InOutCubic)
                .Then(() => element.ZIndex = 0);

            void Move(Vector2 offset)
            {
                element.Offset = offset;
                if (RerenderCardDuringSort)
                    element.InvalidateRenderRecursive();
            }
        }
    }
}
