using SortCriteria = Dravon.XUIGroupedCardList.UICardGroup.SortCriteria;
using SpecialType = Dravon.XUIGroupedCardList.UICardGroup.SpecialType;

namespace Dravon;

/// <summary>A scrolling list of titled grids of cards, whose tiles are made as they come into view.</summary>
/// <remarks>
/// A screen derives its kind of list, binds it, adds its groups, sets handlers, populates it, and updates it in every
/// step. A handler reaches only the groups that are there when it is set.
/// </remarks>
public partial class XUIGroupedCardList
{
    public OrderedDictionary<string, UICardGroup> CardGroups { get; } = [];

    public GridImageQueue CardImageQueue { get; } = new();

    protected UIScrollViewer? UiScrollViewer { get; private set; }

    /// <summary>Gets one panel for each group.</summary>
    protected UIStackPanel? UiStackPanel { get; private set; }

    IEnumerable<UICardGroup.CardItem> AllCards => CardGroups.Values.SelectMany(group => group.GetCards());

    public virtual void Bind(UIScrollViewer scrollViewer, UIStackPanel stackPanel) =>
        (UiScrollViewer, UiStackPanel) = (scrollViewer, stackPanel);

    /// <summary>Fills the groups by their keys, unsorted. Keys that name no group are ignored.</summary>
    public void Populate(
        IReadOnlyDictionary<string, List<MetaCard>> cards,
        IReadOnlyDictionary<string, List<SpecialType>>? specials = null, HashSet<MetaID>? hiddenCards = null)
    {
        Release();
        foreach (var (key, group) in CardGroups)
        {
            group.AddCards(cards.GetValueOrDefault(key) ?? []);
            group.SetHiddenCards(hiddenCards, updateUI: false);
            group.AddSpecials(specials?.GetValueOrDefault(key) ?? []);
            group.LayoutCards();
        }
    }

    /// <summary>Fills the groups with cards that are known only by their friendly ids.</summary>
    public void Populate(IReadOnlyDictionary<string, List<string>> friendlyIDs)
    {
        Release();
        foreach (var (key, group) in CardGroups)
        {
            group.AddCardFIDs(friendlyIDs.GetValueOrDefault(key) ?? []);
            group.LayoutCards();
        }
    }

    /// <summary>Empties the groups.</summary>
    public void Release()
    {
        CardImageQueue.Clear();
        ForEachGroup(group => group.DestroyCards());
    }

    /// <summary>Takes the groups away too.</summary>
    public void Shutdown()
    {
        Release();
        CardGroups.Clear();
        UiStackPanel.Alive?.DestroyChildElements();
    }

    public void Update()
    {
        CardImageQueue.Update();
        foreach (var (_, group) in CardGroups)
            group.Update();
    }

    /// <summary>Hides the cards that are in use elsewhere, and lets the others slide to their new places.</summary>
    public void RefreshHiddenCards(HashSet<MetaID>? hiddenCards, float transitionDuration = -1)
    {
        if (hiddenCards != null)
            ForEachGroup(group => group.SetHiddenCards(hiddenCards, updateUI: true, transitionDuration));
    }

    /// <summary>Dresses the tiles that there are, and those still to come.</summary>
    public void UpdateCardStates(Action<XUIMiniSquadCard>? dress) =>
        ForEachGroup(group => group.UpdateCardStates(dress));

    public void SetClickCardHandler(Action<MetaCard, XUIMiniSquadCard>? handler) =>
        ForEachGroup(group => group.SetClickCardHandler(handler));

    public void SetLongClickCardHandler(Action<MetaCard, XUIMiniSquadCard>? handler, float holdTime) =>
        ForEachGroup(group => group.SetLongClickCardHandler(handler, holdTime));

    public void SetPressureTouchCardHandler(Action<MetaCard, XUIMiniSquadCard>? handler) =>
        ForEachGroup(group => group.SetPressureTouchCardHandler(handler));

    public void SetClickSpecialHandler(Action<UIControl>? handler) =>
        ForEachGroup(group => group.SetClickSpecialHandler(handler));

    public void SetPostCreateCardDelegate(Action<XUIMiniSquadCard>? handler) =>
        ForEachGroup(group => group.SetPostCreateCardDelegate(handler));

    public void SetPostSortDelegate(Action<SortCriteria, XUIMiniSquadCard>? handler) =>
        ForEachGroup(group => group.SetPostSortDelegate(handler));

    public void SetSortAnimationHint(UICardGroup.AnimationHint hint) =>
        ForEachGroup(group => group.SetSortAnimationHint(hint));

    /// <summary>Owned cards, hidden ones too.</summary>
    public int GetCardCount() => CardGroups.Values.Sum(group => group.GetCardCount());

    public bool GetIsVisibleOnScreen(XUIMiniSquadCard? miniCard, bool allowPartial)
    {
        if (UiScrollViewer == null || ShownElement(miniCard).Alive is not { } element)
            return false;

        var (tile, view) = (ScreenRoom.AreaOf(element), ScreenRoom.AreaOf(UiScrollViewer));
        return allowPartial
            ? tile.Overlaps(view)
            : tile.X >= view.X && tile.Y >= view.Y && tile.XMax <= view.XMax && tile.YMax <= view.YMax;
    }

    /// <summary>Jumps to the top if the list has been scrolled past all its cards.</summary>
    public void EnsureContentIsVisible()
    {
        var tiles = AllCards.Select(item => ShownElement(item.MiniCard)).OfType<UIElement>().Select(ScreenRoom.AreaOf).ToList();
        var height = tiles.Count == 0 ? 0 : tiles.Max(tile => tile.YMax) - tiles.Min(tile => tile.Y);
        if (UiScrollViewer != null && UiScrollViewer.ScrollPosition.Y < -height)
            ScrollToTop();
    }

    public void ScrollToTop() => UiScrollViewer.Alive?.SetTargetPosition(Vector3.Zero, immediate: true);

    static UIElement? ShownElement(XUIMiniSquadCard? tile) =>
        tile?.GetUIElement().Alive is { Visibility: UIElement.VisibilityType.Visible } element ? element : null;

    void ForEachGroup(Action<UICardGroup> action)
    {
        foreach (var (_, group) in CardGroups)
            action(group);
    }

    /// <summary>Starts one picture in each step, and lets go of those that were not wanted for longest.</summary>
    public sealed class GridImageQueue
    {
        public const int LoadedLimit = 44;

        readonly Queue<(UICardGroup Group, XUIMiniSquadCard Tile)> pendingImageQueue = [];

        /// <summary>The one wanted last comes first.</summary>
        readonly LinkedList<XUIMiniSquadCard> loadedImageList = [];

        /// <summary>Their tiles show when the load has ended, with a picture or without.</summary>
        readonly List<(UICardGroup Group, XUIMiniSquadCard Tile)> loading = [];

        public int LoadedCount => loadedImageList.Count;

        public bool Holds(XUIMiniSquadCard miniCard) => loadedImageList.Contains(miniCard);

        public void Request(UICardGroup group, XUIMiniSquadCard miniCard)
        {
            if (loadedImageList.Find(miniCard) is { } node)
            {
                loadedImageList.Remove(node);
                loadedImageList.AddFirst(node);
            }
            else if (!pendingImageQueue.Contains((group, miniCard)))
            {
                pendingImageQueue.Enqueue((group, miniCard));
            }
        }

        public void Update()
        {
            if (pendingImageQueue.TryDequeue(out var next))
                Start(next.Group, next.Tile);

            for (var i = loading.Count - 1; i >= 0; i--)
            {
                var (group, tile) = loading[i];
                if (tile.GetIsImageLoading())
                    continue;

                loading.RemoveAt(i);
                if (Holds(tile))
                    group.OnCardImageLoaded(tile);
            }
        }

        public void Clear()
        {
            pendingImageQueue.Clear();
            loadedImageList.Clear();
            loading.Clear();
        }

        void Start(UICardGroup group, XUIMiniSquadCard tile)
        {
            tile.LoadImage();
            loading.Add((group, tile));
            loadedImageList.AddFirst(tile);
            if (loadedImageList.Count <= LoadedLimit)
                return;

            var oldest = loadedImageList.Last!.Value;
            loadedImageList.RemoveLast();
            oldest.DestroyImage();
            oldest.SetVisibility(UIElement.VisibilityType.Collapsed);
        }
    }
}
