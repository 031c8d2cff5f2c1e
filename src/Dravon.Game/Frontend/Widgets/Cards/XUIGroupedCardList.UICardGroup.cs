/*
 * Lays out one group of cards as a grid whose tiles are made only when their rows come into view.
 * The Add methods just fill lists. LayoutCards then numbers the items and sets the rows, and
 * Update, which has to run in every step, compares each row with the scroll viewer, makes missing
 * tiles and asks the image queue for pictures. A card's tile stays hidden until OnCardImageLoaded
 * shows it. Cells, visibility and GetCardLocation all rest on OrderIndex, so the items must be
 * numbered anew when they or the hidden cards change.
 */
namespace Dravon;

public partial class XUIGroupedCardList
{
    /// <summary>One titled grid of the list: special tiles first, then owned cards, then cards by their ids.</summary>
    public partial class UICardGroup
    {
        public enum SpecialType { None, Remove }

        public const float RowPadding = 16;

        /// <summary>
        /// Spreads the cost of making tiles: a view with room for twelve new ones is filled over
        /// six steps.
        /// </summary>
        const int MostTilesPerStep = 2;

        readonly GridImageQueue cardImageQueue;
        readonly UIScrollViewer uiScrollViewer;
        readonly UIElement uiPanel;
        readonly UITextBlock uiTextBlockHeader, uiTextBlockNobody;
        readonly UIGrid uiGridItems;
        readonly XUIButton buttonSort = new();
        readonly int itemsPerRow;
        readonly List<SpecialItem> specialsList = [];
        readonly List<CardItem> cardList = [];
        readonly List<CardFIDItem> cardFIDList = [];

        /// <summary>In the order in which the screen named them, which is that of its slots.</summary>
        readonly List<MetaID> hiddenCards = [];

        Action<MetaCard, XUIMiniSquadCard>? onClickCard, onLongClickCard, onPressureTouchCard;
        Action<UIControl>? onClickSpecial;
        Action<XUIMiniSquadCard>? delPostCreateCard, delUpdateCardState;
        Action<SortCriteria, XUIMiniSquadCard>? delPostSort;
        float longClickCardTime = -1;

        /// <summary>Adds its panel at the end of <paramref name="parent"/>.</summary>
        public UICardGroup(
            string title, UIScrollViewer scrollViewer, UIStackPanel parent, GridImageQueue imageQueue, int columns)
        {
            (uiScrollViewer, cardImageQueue, itemsPerRow) = (scrollViewer, imageQueue, columns);
            var panel = MenuControllerAssets.Instance.UiPrefabs.PrefabItemGroupPanel!.Copy();
            uiPanel = panel.Get<UIElement>()!;
            parent.AddChild(uiPanel);

            UiBorderHeader = panel.Need<UIBorder>("Border: Header");
            uiTextBlockHeader = panel.Need<UITextBlock>("TextBlock: Header");
            uiTextBlockHeader.Text = title;
            uiGridItems = panel.Need<UIGrid>("Grid: Items");
            uiTextBlockNobody = panel.Need<UITextBlock>("TextBlock: Nobody");
            buttonSort.Bind(
                panel.Need<UIButton>("Button: Sort"), OnClickSort, XUIButton.StateType.AnimateBorderColours);
            buttonSort.InstallEventHandlers();
            // The button stays away until SetAvailableSortCriteria brings criteria to switch
            // between.
            buttonSort.SetVisibility(UIElement.VisibilityType.Collapsed);
        }

        /// <summary>
        /// Tiles take it when they are made, rows when LayoutCards builds them, and the row height
        /// is worked out from it at each call. Set it before the first layout, so that all three
        /// agree.
        /// </summary>
        public int CardWidth { get; set; } = 150;

        /// <summary>Its plate shows only with a colour of its own.</summary>
        public UIBorder UiBorderHeader { get; }

        /// <summary>
        /// The card has no valid cell until LayoutCards or a sorting has numbered the items.
        /// </summary>
        public void AddCard(MetaCard card) => cardList.Add(new(card));

        public void AddCards(IEnumerable<MetaCard> cards) =>
            cardList.AddRange(cards.Select(card => new CardItem(card)));

        public void AddSpecials(IEnumerable<SpecialType> types) =>
            specialsList.AddRange(types.Select(type => new SpecialItem(type)));

        public void AddCardFIDs(IEnumerable<string> ids) => cardFIDList.AddRange(ids.Select(id => new CardFIDItem(id)));

        public int GetCardCount() => cardList.Count;

        /// <summary>
        /// This is the live list and no copy: a sorting reorders it and DestroyCards empties it.
        /// </summary>
        public List<CardItem> GetCards() => cardList;

        public List<SpecialItem> GetSpecials() => specialsList;

        /// <summary>
        /// In the units of the layout. It has to go through AdjustForDefinition before it is
        /// compared with an area on the screen.
        /// </summary>
        public float CalculateRowHeight() => XUIMiniSquadCard.GetCardHeight(CardWidth) + RowPadding;

        public void SetClickCardHandler(Action<MetaCard, XUIMiniSquadCard>? handler) => onClickCard = handler;

        /// <summary>Without a handler, a long press shows the card full screen.</summary>
        public void SetLongClickCardHandler(Action<MetaCard, XUIMiniSquadCard>? handler, float holdTime) =>
            (onLongClickCard, longClickCardTime) = (handler, holdTime);

        public void SetPressureTouchCardHandler(Action<MetaCard, XUIMiniSquadCard>? handler) =>
            onPressureTouchCard = handler;

        public void SetClickSpecialHandler(Action<UIControl>? handler) => onClickSpecial = handler;

        public void SetPostCreateCardDelegate(Action<XUIMiniSquadCard>? handler) => delPostCreateCard = handler;

        public void SetPostSortDelegate(Action<SortCriteria, XUIMiniSquadCard>? handler) => delPostSort = handler;

        public void UpdateCardStates(Action<XUIMiniSquadCard>? dress)
        {
            // Kept for tiles that are made or populated later; those that exist are dressed now.
            // With null they keep the look they have.
            delUpdateCardState = dress;
            foreach (var tile in TilesOf([.. cardList, .. cardFIDList]))
                dress?.Invoke(tile);
        }

        /// <summary>Ids of cards that are not in this group are not kept.</summary>
        public void SetHiddenCards(HashSet<MetaID>? hidden, bool updateUI, float transitionDuration = -1)
        {
            // The old order is needed below to tell which slot has become free.
            MetaID[] before = [.. hiddenCards];
            hiddenCards.Clear();
            // Null only empties the list: nothing is sorted or numbered here, whatever updateUI
            // says.
            if (hidden == null)
                return;

            hiddenCards.AddRange(
                hidden.Where(id => !string.IsNullOrEmpty(id.ID) && cardList.Exists(item => item.Card.IID == id)));
            if (!updateUI)
                return;

            // If A, B, C were hidden and now only A and C are, this finds slot 1, and B is the
            // card that slides back. Only the first such card counts. If cards were only added, it
            // is -1 and none returns.
            var removedSlot = Array.FindIndex(before, id => !hiddenCards.Contains(id));
            Sort(removedSlot, removedSlot < 0 ? null : before[removedSlot], transitionDuration);
        }

        /// <summary>Makes room for all items, hidden ones too. An empty group takes none.</summary>
        public void LayoutCards()
        {
            AssignCardOrderIndices();
            var total = specialsList.Count + cardList.Count + cardFIDList.Count;
            uiPanel.SetShown(total > 0);
            if (total == 0)
                return;

            if (uiGridItems.ColumnDefinitions.Count != itemsPerRow)
                uiGridItems.SetStarColumns([.. Enumerable.Repeat(1f, itemsPerRow)]);

            // Rounds up: ten items in four columns need (10 + 3) / 4 = 3 rows.
            var rows = (total + itemsPerRow - 1) / itemsPerRow;
            // Rows are replaced only if their number changes, as Update may have folded the last
            // one and will fit it again.
            if (uiGridItems.RowDefinitions.Count != rows)
                uiGridItems.RowDefinitions = [.. Enumerable.Range(0, rows).Select(_ => RowOf(CalculateRowHeight()))];
        }

        public void Update()
        {
            // Until the first layout all groups lie at the top of the list, and would all make their tiles.
            if (uiPanel.Visibility != UIElement.VisibilityType.Visible || uiGridItems.NeverArranged)
                return;

            var (grid, view) = (ScreenRoom.AreaOf(uiGridItems), ScreenRoom.AreaOf(uiScrollViewer));
            var budget = MostTilesPerStep;
            // Becomes true if any tile stands in the last row, in view or not.
            var lastRowUsed = false;

            // A special tile carries its type as user data, the others their index in their own
            // list.
            foreach (var item in specialsList)
                Visit(item, (int)item.SpecialType);

            for (var i = 0; i < cardList.Count; i++)
            {
                // A hidden card has the same number as the next that shows, so visiting it would
                // put two tiles into one cell.
                if (!IsHidden(cardList[i]))
                    Visit(cardList[i], i);
            }

            for (var i = 0; i < cardFIDList.Count; i++)
                Visit(cardFIDList[i], i);

            // Rows are counted with the hidden cards, so the last can be empty: nine cards in four
            // columns make three rows, but with one hidden the third holds nothing and is folded
            // to height 0. RowRect reckons with the full height, so a folded row can still come
            // into view and get its tiles.
            FitLastRow(lastRowUsed ? CalculateRowHeight() : 0);

            void Visit(Item item, int userData)
            {
                if (RowRect(grid, item).Overlaps(view))
                {
                    // The budget is touched only by items without a tile. Once it is used up, the
                    // rest match neither branch and wait for the next step.
                    if (item.MiniCard == null && budget-- > 0)
                        CreateTile(item, userData);
                    else if (item is { MiniCard: { } tile } and not SpecialItem)
                        KeepShowing(item, tile);
                }

                lastRowUsed |= item.MiniCard != null
                    && item.OrderIndex / itemsPerRow == uiGridItems.RowDefinitions.Count - 1;
            }
        }

        /// <summary>Keeps what is hidden, the sorting and the handlers.</summary>
        public void DestroyCards()
        {
            // The tiles are cleaned up while their elements still exist, and before the lists that
            // lead to them are emptied.
            foreach (var tile in TilesOf([.. specialsList, .. cardList, .. cardFIDList]))
                tile.CleanUp();

            uiGridItems.Alive?.DestroyChildElements();
            specialsList.Clear();
            cardList.Clear();
            cardFIDList.Clear();
        }

        /// <summary>The card's cell, whether it has a tile yet or not; in the world, with y turned downward.</summary>
        public bool GetCardLocation(MetaID id, out Rect location)
        {
            location = default;
            if (cardList.Find(item => item.Card.IID == id) is not { } found || IsHidden(found))
                return false;

            var grid = ScreenRoom.AreaOf(uiGridItems);
            // Worked out from the grid and not from a tile, so it also holds for cards that were
            // never in view. With four columns, number 6 is row 1, column 2. The row's padding is
            // part of the cell.
            var cell = new Vector2(grid.Width / itemsPerRow, UIUtility.AdjustForDefinition(CalculateRowHeight()));
            var (row, column) = Math.DivRem(found.OrderIndex, itemsPerRow);
            location = new(grid.Min + cell * new Vector2(column, row), cell);
            return true;
        }

        public void OnCardImageLoaded(XUIMiniSquadCard miniCard)
        {
            // A card may have been hidden while its picture was loading, and must not appear now.
            // Slide shows it when it comes back.
            if (miniCard.GetMetaCard() is { } card && hiddenCards.Contains(card.IID))
                return;

            miniCard.SetVisibility(UIElement.VisibilityType.Visible);
            miniCard.BeginFadeIn();
        }

        static UIGridRow RowOf(float height) => new() { Height = new(height) };

        /// <summary>
        /// Items whose row has not been in view have no tile yet; OfType drops their nulls.
        /// </summary>
        static IEnumerable<XUIMiniSquadCard> TilesOf(IEnumerable<Item> items) =>
            items.Select(item => item.MiniCard).OfType<XUIMiniSquadCard>();

        static void HandleOrPreview(Action<MetaCard, XUIMiniSquadCard>? handler, CardItem item)
        {
            // Called only from the presses of an item's own tile, so MiniCard is set by then.
            if (handler != null)
                handler(item.Card, item.MiniCard!);
            else
                ModalFullCardDialog.InvokeAsync(item.Card);
        }

        bool IsHidden(CardItem item) => hiddenCards.Contains(item.Card.IID);

        /// <summary>
        /// The rectangle spans the whole row, so all items of a row come into view together. Number
        /// 9 in four columns lies two row heights below the top of the grid.
        /// </summary>
        Rect RowRect(Rect grid, Item item)
        {
            var height = UIUtility.AdjustForDefinition(CalculateRowHeight());
            return grid with { Y = grid.Y + height * (item.OrderIndex / itemsPerRow), Height = height };
        }

        /// <summary>A hidden card shares its place with the next that shows. If none does, the list says why.</summary>
        void AssignCardOrderIndices()
        {
            // With one special tile and the cards A, B and C, of which B is hidden, the numbers
            // are 0 for the special, 1 for A and 2 for both B and C. If no card shows, next stays
            // at the number of specials.
            var next = 0;
            foreach (var item in specialsList)
                item.OrderIndex = next++;
            foreach (var item in cardList)
                item.OrderIndex = IsHidden(item) ? next : next++;
            foreach (var item in cardFIDList)
                item.OrderIndex = next++;
            uiTextBlockNobody.SetShown(next == specialsList.Count);
        }

        /// <summary>
        /// Runs only for tiles in view. A changed step populates the tile anew, which dresses it
        /// too; a changed sorting alone needs just the delegate.
        /// </summary>
        void KeepShowing(Item item, XUIMiniSquadCard tile)
        {
            // Here and not at the sorting, which would dress hundreds of tiles that nobody sees in one step.
            if (item is CardItem owned && owned.ShownFID != owned.Card.FID)
                ShowOwned(owned, tile);
            else if (item.DressedFor != ActiveSortCriteria)
                delPostSort?.Invoke(item.DressedFor = ActiveSortCriteria, tile);

            // Asked for in every step in view, which is how a tile that gave up its picture gets
            // one again.
            cardImageQueue.Request(this, tile);
            tile.Update();
        }

        void FitLastRow(float height)
        {
            // Rows are replaced only when the height really changes, since this runs in every
            // step.
            if (uiGridItems.RowDefinitions is [.., var last] rows && last.Height.Value != height)
                uiGridItems.RowDefinitions = [.. rows.SkipLast(1), RowOf(height)];
        }

        void CreateTile(Item item, int userData)
        {
            var tile = item.MiniCard = new();
            // The picture is left to the queue, which KeepShowing asks from the next step on.
            var element = tile.CreateAndBind(autoLoadImage: false).Get<UIButton>()!;
            // The delegate sees a bound tile that has no size, content or place in the grid yet.
            delPostCreateCard?.Invoke(tile);
            tile.SetSizeFromWidth(CardWidth);
            element.UserData = userData;
            (element.Row, element.Column) = Math.DivRem(item.OrderIndex, itemsPerRow);
            uiGridItems.AddChild(element);

            switch (item)
            {
                // A special tile waits for no picture, so it fades in at once and returns before
                // the hiding below.
                case SpecialItem:
                    tile.PopulateAsText(TextManager.Msg("MINISQUADCARD_Mystery_Remove"), XUIMiniSquadCard.Place.ToClear);
                    tile.EnableClick(control => onClickSpecial?.Invoke(control), playSFX: false);
                    tile.BeginFadeIn();
                    return;
                case CardItem owned:
                    element.Host.Name = $"Card: {FriendlyIDs.Base(owned.Card.FID)}";
                    // The handler is looked up at the click, so one that is set later also reaches
                    // tiles made before.
                    tile.EnableClick(_ => onClickCard?.Invoke(owned.Card, tile), playSFX: false);
                    // The hold time and the flag are fixed when the tile is made, unlike the
                    // handler itself, so SetLongClickCardHandler belongs before the first Update.
                    tile.EnableLongClick(_ => HandleOrPreview(onLongClickCard, owned), longClickCardTime, onLongClickCard != null);
                    tile.EnablePressureTouch(_ => HandleOrPreview(onPressureTouchCard, owned));
                    ShowOwned(owned, tile);
                    break;
                case CardFIDItem named:
                    tile.Populate(named.FriendlyID, showRank: true, showATK: true);
                    Dress(named, tile);
                    break;
            }

            element.SetShown(false); // until its picture is there
        }

        /// <summary>Also anew, when a promotion has ended meanwhile.</summary>
        void ShowOwned(CardItem owned, XUIMiniSquadCard tile)
        {
            // Noted so that KeepShowing populates the tile again only after the card's FID has
            // changed.
            owned.ShownFID = owned.Card.FID;
            tile.Populate(owned.Card);
            Dress(owned, tile);
        }

        /// <summary>
        /// Has to follow Populate, so that the delegates work on the tile's new content.
        /// </summary>
        void Dress(Item item, XUIMiniSquadCard tile)
        {
            delUpdateCardState?.Invoke(tile);
            delPostSort?.Invoke(item.DressedFor = ActiveSortCriteria, tile);
        }

        /// <summary>A place in the grid.</summary>
        public abstract class Item
        {
            /// <summary>Null until its row has been in view.</summary>
            public XUIMiniSquadCard? MiniCard { get; internal set; }

            /// <summary>
            /// Gives the cell by division: the quotient by itemsPerRow is the row, the remainder
            /// the column. It is not unique, as hidden cards share theirs.
            /// </summary>
            public int OrderIndex { get; internal set; }

            /// <summary>
            /// The criteria of the last delPostSort call for this tile. Without a delegate the
            /// assignment inside the call is skipped too, so the old value stays.
            /// </summary>
            internal SortCriteria DressedFor { get; set; }
        }

        /// <summary>A card that the player owns.</summary>
        public sealed class CardItem(MetaCard card) : Item
        {
            public MetaCard Card => card;

            /// <summary>The step at which its tile shows it.</summary>
            internal string? ShownFID { get; set; }
        }

        /// <summary>A tile that does something instead of showing a card.</summary>
        public sealed class SpecialItem(SpecialType specialType) : Item
        {
            public SpecialType SpecialType => specialType;
        }

        /// <summary>A card that is only shown.</summary>
        public sealed class CardFIDItem(string friendlyID) : Item
        {
            public string FriendlyID => friendlyID;
        }
    }
}
