/*
 * Runs the leaderboards screen: it builds the pages, reads from the tunables which are enabled,
 * and switches between them by tab. Awake builds and registers everything, Begin shows the pages
 * and installs their button handlers, Update drives what is visible, and End removes handlers and
 * cleans up. ShowPages fits the layout to the window, both from Begin and when the spread turns,
 * and passes one page to ShowPage to activate and fill. In a wide window the league page stands
 * beside that page, so it is populated and updated separately from currentPage.
 */
namespace Dravon;

/// <summary>The screen of leagues and leaderboards. The tunables say which tabs and boards it has.</summary>
public sealed partial class MenuMode_Leaderboards : MenuMode
{
    public enum Page { None, MyLeague, TopCartels, TopPlayers, HallOfFame }

    const string ModeScene = "MenuScene_Leaderboards";

    /// <summary>
    /// Each name is part of two scene object names, the page's grid and its tab button, so it must
    /// match the scene. The order here is the order in which tabs are added.
    /// </summary>
    static readonly (Page Page, string Name)[] PageNames =
    [
        (Page.MyLeague, "My League"), (Page.TopCartels, "Top Cartels"), (Page.TopPlayers, "Top Players"),
        (Page.HallOfFame, "Hall Of Fame"),
    ];

    readonly XUITabBar tabBar = new();
    /// <summary>
    /// Holds disabled pages too, but nothing for None, which is why lookups by currentPage allow
    /// for a missing entry.
    /// </summary>
    readonly Dictionary<Page, PageBase> pageLookup = [];
    SortedSet<Page> enabledPages = [];
    UISpread spread = null!;
    UIElement uiLeague = null!, uiBeside = null!, uiPages = null!;
    Page currentPage;

    /// <summary>The player's choice. In a wide window another may show.</summary>
    Page chosenPage;

    /// <summary>In a wide window the player's league stands beside the boards, and needs no tab.</summary>
    bool LeagueIsBeside => uiLeague.Parent == uiBeside;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var root = MenuController.GetSceneRootNode(ModeScene)!;
        var pages = PageNames.ToDictionary(page => page.Page, page => root.Need($"Grid: Page {page.Name}"));
        var (topCartels, topPlayers) =
            (new PageTopCartels(pages[Page.TopCartels]), new PageTopPlayers(pages[Page.TopPlayers]));
        pageLookup[Page.MyLeague] = new PageMyLeague(pages[Page.MyLeague], root.Need("Grid: LeagueLevelup"));
        pageLookup[Page.TopCartels] = topCartels;
        pageLookup[Page.TopPlayers] = topPlayers;
        pageLookup[Page.HallOfFame] = new PageHallOfFame(pages[Page.HallOfFame]);

        spread = root.Need<UISpread>("Grid: Page");
        spread.OnTurn = ShowPages;
        uiBeside = root.Need<UIElement>("Grid: League Beside");
        uiPages = root.Need<UIElement>("Grid: Pages");
        uiLeague = pages[Page.MyLeague].Get<UIElement>()!;

        enabledPages = ReadContentList(topCartels, topPlayers);
        tabBar.SetEventHandler(OnClickTab);
        // The set is sorted by enum value and not by the tunables' order: with HallOfFame listed
        // before TopPlayers, TopPlayers is still chosen. An empty set gives None.
        chosenPage = enabledPages.FirstOrDefault();
        foreach (var (page, name) in PageNames)
        {
            pageLookup[page].SetActive(false);
            tabBar.AddTabButton(root.Need<UIButton>($"Button: Tab {name}"), (int)page, XUITabBar.Position.Middle);
        }

        tabBar.EnableTabButtons([.. enabledPages.Cast<int>()]);
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        MenuController.ForceUIRootUpdate(ModeScene);
        ShowPages();
        // Installed for hidden pages as well, so switching tabs needs no handler work.
        foreach (var page in pageLookup.Values)
            page.Buttons.InstallEventHandlers();

        ModalTopStripDialog.Disable();
        menu.PushBackButtonDelegate(OnAndroidBackButton);
        MenuController.ForceUIRootUpdate(ModeScene);
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        // No page is updated twice, because in this layout the league has no tab and cannot be
        // currentPage.
        if (LeagueIsBeside)
            pageLookup[Page.MyLeague].Update();
        pageLookup.GetValueOrDefault(currentPage)?.Update();
    }

    public override void End(MenuController menu, int nextMode)
    {
        // Covers pages that were never shown, so each CleanUp must cope with nothing having been
        // populated.
        foreach (var page in pageLookup.Values)
        {
            page.Buttons.RemoveEventHandlers();
            page.CleanUp();
        }

        ModalTopStripDialog.Enable();
        menu.PopBackButtonDelegate(OnAndroidBackButton);
        base.End(menu, nextMode);
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    static void OnAndroidBackButton() => MenuController.TransitionToMode(MenuModes.MainMenu);

    static string SeasonTitle(int year, int month) => TextManager.Msg(
        "LEADERBOARDS_SeasonTitle", ("<SEASON>", TextManager.Msg($"LEADERBOARDS_SeasonName_{month}")), ("<YEAR>", year));

    /// <summary>Hands each page its boards.</summary>
    /// <returns>The pages that have something to show.</returns>
    static SortedSet<Page> ReadContentList(PageTopCartels topCartels, PageTopPlayers topPlayers)
    {
        SortedSet<Page> enabled = [];
        foreach (var entry in MetaConstsManager.MetaConsts.LeaderboardsContentList)
        {
            // Only the part before the first bar is read, split at colons: "CLB:TR|x" becomes CLB
            // and TR, which enables the cartel page and adds board TR. Entries that match no case
            // are skipped.
            switch (entry.Split('|')[0].Split(':'))
            {
                case ["L", ..]:
                    enabled.Add(Page.MyLeague);
                    break;
                case ["CLB", var board and ("LP" or "TR" or "XP"), ..]:
                    enabled.Add(Page.TopCartels);
                    topCartels.AddLeaderboard(board);
                    break;
                // A board code that ContentOf does not know yields the default value, and such an
                // entry neither enables the page nor adds a board.
                case ["PLB", var board, ..] when PageLeaderboardBase.ContentOf(board) != default:
                    enabled.Add(Page.TopPlayers);
                    topPlayers.AddLeaderboard(board);
                    break;
                case ["HOF", ..]:
                    enabled.Add(Page.HallOfFame);
                    break;
            }
        }

        return enabled;
    }

    /// <summary>Shows the pages as the window has room for them.</summary>
    void ShowPages()
    {
        var beside = spread.IsOpen && enabledPages.Contains(Page.MyLeague);
        // Moves the one league element between parents, so its contents are kept. It must come
        // before ShowPage, which reads LeagueIsBeside from that parent.
        if (beside != LeagueIsBeside)
            (beside ? uiBeside : uiPages).AddChild(uiLeague);
        var tabs = enabledPages.Where(page => !beside || page != Page.MyLeague).ToList();
        tabBar.EnableTabButtons([.. tabs.Cast<int>()]);
        // chosenPage is left alone here. If the player chose MyLeague, widening the window shows
        // the first remaining tab, and narrowing it brings MyLeague back.
        ShowPage(tabs.Contains(chosenPage) ? chosenPage : tabs.FirstOrDefault());
        // ShowPage fills only the tabbed page, so the league beside it needs its own call.
        if (beside)
            pageLookup[Page.MyLeague].Populate();
    }

    void OnClickTab(int tabID) => ShowPage(chosenPage = (Page)tabID);

    void ShowPage(Page shown)
    {
        currentPage = shown;
        tabBar.HighlightTab((int)shown);
        foreach (var (id, page) in pageLookup)
            page.SetActive(id == currentPage || (LeagueIsBeside && id == Page.MyLeague));

        pageLookup.GetValueOrDefault(currentPage)?.Populate();
    }

    abstract class PageBase(SceneObject goParent)
    {
        public XUIButtonSet Buttons { get; } = new();

        public void SetActive(bool active) => goParent.Active = active;

        /// <summary>Each time its tab is chosen.</summary>
        public abstract void Populate();

        /// <summary>Only while it shows.</summary>
        public virtual void Update()
        {
        }

        /// <summary>The screen ends.</summary>
        public abstract void CleanUp();
    }

    /// <summary>A text that counts down to the end of the season in which it was started.</summary>
    sealed class SeasonClock(UITextBlock text, string key)
    {
        readonly ShownTime shownTime = new();
        /// <summary>
        /// The month, 1 to 12, in which Start last ran. It is 0 before that, so NewSeasonBegan is
        /// true on a clock not yet started.
        /// </summary>
        int seasonIndex;

        public static DateTime Now => ProfileManager.Instance.GetServerTime();

        public bool NewSeasonBegan => Now.Month != seasonIndex;

        public void Start()
        {
            seasonIndex = Now.Month;
            shownTime.Forget();
            PopulateSeasonEndTime();
        }

        public void PopulateSeasonEndTime()
        {
            var left = Leaderboards.SeasonEnd(Now) - Now;
            // Callers run this on every Update, so the text is rebuilt only when shownTime reports
            // a change.
            if (shownTime.Changes(left))
                text.Text = TextManager.Msg(key, ("<VALUE>", MenuMode_Helpers.FormatTimeShort(left)));
        }
    }
}
