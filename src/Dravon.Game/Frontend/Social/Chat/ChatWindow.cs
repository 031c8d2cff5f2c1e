/*
 * Runs the chat window of the left strip. Bind stores and hides the root, the first Show builds
 * pages and tab buttons from the template, Populate fills the pages after the slide, and Hide
 * cleans them up but keeps them for the next opening. A tab's numeric value is both the index of
 * its page in pageTable and the id of its button. The active tab is static, so it can be chosen
 * while no window is open. Apart from this, a coroutine caches the unlocked islands that message
 * rows ask about.
 */
using InBoxGroup = Dravon.Cards.MetaMessage.InBoxGroup;

namespace Dravon;

/// <summary>The window of the left strip, with a tab for each kind of message.</summary>
public sealed class ChatWindow
{
    /// <summary>
    /// The order is a contract: Build lists the pages in it, and the values index pageTable. None
    /// comes last, has no page and ends the loop in Build, so it must not be the active tab when
    /// Show runs.
    /// </summary>
    public enum ActiveTab { Inbox, Cartel, Global, News, Rewards, None }

    const string Template = "Assets/Interface/Chat/Window";

    static ActiveTab activeTab = ActiveTab.Cartel;

    readonly XUITabBar uiTabBar = new();
    /// <summary>
    /// Filled only by the coroutine below; until that has run once, GetIsIslandUnlocked answers
    /// false for any island.
    /// </summary>
    readonly HashSet<int> unlockedIslandsIndices = [];
    ModalLeftStripDialog owner = null!;
    SceneObject? root;
    ChatHelpers.PageCartel? pageCartel;

    /// <summary>By their tabs. Made at the first opening, so that the game's start does not pay for them.</summary>
    ChatHelpers.PageBase[] pageTable = [];

    /// <summary>
    /// Set only by OnClickTab and cleared by Hide, so Update does nothing until a tab has been
    /// selected in the current opening.
    /// </summary>
    ChatHelpers.PageBase? activePage;
    CardsWatch unlockedIslandsCards;

    /// <summary>
    /// A static field would carry the last tab over a reset of the game, so the callback puts it
    /// back to Cartel.
    /// </summary>
    static ChatWindow() => GameLoop.OnReset(() => activeTab = ActiveTab.Cartel);

    /// <summary>The tab that shows, or that the next opening will show.</summary>
    public static ActiveTab GetTab() => activeTab;

    public static void SetDefaultTab(ActiveTab tab) => activeTab = tab;

    /// <summary>For who leads to another screen: the window opens again when the player comes back.</summary>
    public static void ReopenOnReturn() => ModalLeftStripDialog.AutoShowChatTab = activeTab;

    /// <summary>Leaves the window for a place on the map.</summary>
    /// <param name="missionUID">Or the friendly id of a resource base.</param>
    public static void ShowOnMap(string missionUID)
    {
        if (MenuController.GetMode() == MenuModes.Archipelago)
            ModalLeftStripDialog.HideChatWindow();
        MenuMode_Archipelago.Open(new Destination.Island(missionUID));
    }

    public void Bind(ModalLeftStripDialog strip, UIElement uiRoot)
    {
        (owner, root) = (strip, uiRoot.Host);
        root.Active = false;
    }

    public bool GetIsActive() => root != null && root.Active;

    public UIButton? GetTabButton(ActiveTab tab) => uiTabBar.GetTabButtonUI((int)tab);

    public UIElement? GetFirstCartelButton() => pageCartel?.GetFirstCartelButton();

    public void ShowTab(ActiveTab tab)
    {
        // Buttons exist only after the first Show, and None has none. To choose the tab of a
        // closed window, SetDefaultTab is the way.
        if (tab != ActiveTab.None && GetIsActive())
            uiTabBar.SelectTab((int)tab);
    }

    /// <summary>The window begins to slide in.</summary>
    public void Show()
    {
        // A second Show while open would push the back button delegate again, while Hide pops it
        // once.
        if (root == null || root.Active)
            return;

        root.Active = true;
        if (pageTable.Length == 0)
            Build(Packaged.Load<SceneObject>(Template)!.Copy(root));

        var inbox = ChatInboxManager.Instance;
        ShowBadge(ActiveTab.Cartel, ChatCartelManager.Instance.GetHasPending());
        ShowBadge(ActiveTab.Inbox, inbox.GetUnseenCount(InBoxGroup.Default) > 0);
        ShowBadge(ActiveTab.Rewards, inbox.GetUnseenCount(InBoxGroup.Rewards) > 0);
        ShowBadge(ActiveTab.News, inbox.GetUnseenCount(InBoxGroup.News) > 0);
        // Only marks the button. The page becomes activePage later, when Populate selects the tab.
        uiTabBar.HighlightTab((int)activeTab);
        pageTable[(int)activeTab].Open();
        MenuController.Instance.PushBackButtonDelegate(OnAndroidBackButton);
    }

    /// <summary>The window has slid in.</summary>
    public void Populate()
    {
        foreach (var page in pageTable)
        {
            page.SetActive(true);
            page.Populate();
        }

        // Must follow the loop, which left all pages active: OnClickTab then keeps only the chosen
        // one active.
        uiTabBar.SelectTab((int)activeTab, force: true);
        ChatCartelManager.Instance.SetMode(ChatCartelManager.Mode.Viewing);
        ChatInboxManager.Instance.SetMode(ChatInboxManager.Mode.Disabled);
    }

    public void Update() => activePage?.Update();

    /// <summary>The window has slid out, or its screen is left.</summary>
    public void Hide()
    {
        // Lets Shutdown call Hide in any state, and keeps the pop below paired with the push in
        // Show.
        if (root == null || !root.Active)
            return;

        // Cleared before the clean-up, so that the next opening does not call OnLoseFocus on a
        // page from this one.
        activePage = null;
        MenuController.Instance.PopBackButtonDelegate(OnAndroidBackButton);
        OSKHelper.Instance.Finish(accept: false);
        foreach (var page in pageTable)
        {
            page.CleanUp();
            page.SetActive(false);
        }

        root.Active = false;
        ChatCartelManager.Instance.SetMode(ChatCartelManager.Mode.Monitoring);
        ChatInboxManager.Instance.Sync();
        ChatInboxManager.Instance.SetMode(ChatInboxManager.Mode.Monitoring);
    }

    public void Shutdown()
    {
        Hide();
        foreach (var page in pageTable)
            page.Shutdown();
    }

    /// <summary>Finds the islands that the player can see, unless no card has changed since it last did.</summary>
    public void CacheVisibleIslandIndicies(Action onComplete)
    {
        // The callback runs within this call if nothing has changed, otherwise later from the
        // coroutine, so callers must be ready for both.
        if (unlockedIslandsCards.HaveChanged)
            MenuController.Instance.StartCoroutine(CacheVisibleIslandIndicies_Async(onComplete));
        else
            onComplete();
    }

    public bool GetIsIslandUnlocked(int islandIndex) => unlockedIslandsIndices.Contains(islandIndex);

    void Build(SceneObject window)
    {
        // Tab names are part of the template's object names, as in "Grid: Page Inbox" and "Button:
        // Tab Inbox"; renaming an enum member means renaming those too.
        SceneObject Page(ActiveTab tab) => window.Need($"Grid: Page {tab}");

        pageTable =
        [
            new ChatHelpers.PageInbox(this, Page(ActiveTab.Inbox)),
            pageCartel = new ChatHelpers.PageCartel(this, Page(ActiveTab.Cartel)),
            new ChatHelpers.PageGlobal(this, Page(ActiveTab.Global)),
            new ChatHelpers.PageNews(this, Page(ActiveTab.News)),
            new ChatHelpers.PageRewards(this, Page(ActiveTab.Rewards)),
        ];

        uiTabBar.SetEventHandler(OnClickTab);
        for (var tab = ActiveTab.Inbox; tab < ActiveTab.None; tab++)
        {
            var position = tab == ActiveTab.Inbox ? XUITabBar.Position.LeftEdge
                : tab == ActiveTab.Rewards ? XUITabBar.Position.RightEdge
                : XUITabBar.Position.Middle;
            uiTabBar.AddTabButton(window.Need<UIButton>($"Button: Tab {tab}"), (int)tab, position);
            pageTable[(int)tab].SetActive(false);
        }
    }

    void ShowBadge(ActiveTab tab, bool shown) => uiTabBar.ShowTabButtonNotification((int)tab, shown);

    void OnClickTab(int tabID)
    {
        activeTab = (ActiveTab)tabID;
        var chosen = pageTable[tabID];
        foreach (var page in pageTable)
            page.SetActive(page == chosen);

        // Choosing the tab that is already active does not count as losing focus.
        if (chosen != activePage)
            activePage?.OnLoseFocus();
        activePage = chosen;
        ShowBadge(activeTab, false);
    }

    void OnAndroidBackButton() => owner.CloseWindow(immediately: false);

    Steps CacheVisibleIslandIndicies_Async(Action onComplete)
    {
        UIHelper.ShowServerWaitDialog();
        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("DialogProxy")); // the cards' preview

        var map = ArchipelagoManager.Instance;
        // Cleared only after the wait, so the former set goes on answering while the group loads.
        unlockedIslandsIndices.Clear();
        foreach (var (row, column) in map.OpenCells)
        {
            // An index of 0 marks a cell without an island and is left out.
            if (map.GridPlotIndices[row, column] is not 0 and var index)
                unlockedIslandsIndices.Add(index);
        }

        // Noted only once the set is complete; a coroutine stopped during the wait leaves the
        // change unnoted.
        unlockedIslandsCards.Note();
        UIHelper.DismissServerWaitDialog();
        onComplete();
    }
}
