using EventInfo = Dravon.QuestEventManager.EventInfo;
using TimerState = Dravon.QuestEventManager.TimerState;

namespace Dravon;

/// <summary>The screen of the timed event: its quests, its packs, its standings and its rules.</summary>
public sealed partial class MenuMode_QuestEvent : MenuMode
{
    public enum Page { None, Booster, Leaderboard, Progress, Rules }

    const string ModeScene = "MenuScene_QuestEvent";

    /// <summary>Holds the last event whose packs the player has looked at.</summary>
    const string PrefKeyNotifyBoosterFID = "MenuMode_QuestEvent_Notify_BoosterFID";

    /// <summary>The player's choice, also at the next visit. In a wide window another may show.</summary>
    static Page chosenPage = Page.Progress;

    readonly XUIButtonSet buttons = new();
    readonly XUITabBar tabBar = new();
    readonly Dictionary<Page, PageBase> pageLookup = [];
    HeaderPanel panelHeader = null!;
    InfoPanel panelInfo = null!;
    UISpread spread = null!;
    Page currentPage;

    /// <summary>Asked only when an event is laid out, so that what changes before is not missed.</summary>
    CardsWatch cards;

    /// <summary>Null while none is shown.</summary>
    string? cachedEventFriendlyID;

    /// <summary>Each phase of an event has something else to tell.</summary>
    TimerState cachedTimerState;

    /// <summary>Lays the event out, before the screen is uncovered or when another has its turn.</summary>
    Routine? populating;

    /// <summary>Counts the populations, so that the replies to an earlier one find nothing to fill.</summary>
    int run;

    static MenuMode_QuestEvent() => GameLoop.OnReset(() => chosenPage = Page.Progress);

    static ProfileManager Profile => ProfileManager.Instance;

    static UIPrefabContainer? Templates => MenuController.Instance.UiPrefabs;

    public static string GetCardName(FriendlyIDData? reward) => reward switch
    {
        null => "",
        { Type: FriendlyIDData.CardType.Rarity } =>
            TextManager.Msg($"QUESTEVENT_Progress_RewardRarityCards_{reward.CardRarity}"),
        { Type: FriendlyIDData.CardType.Colour } =>
            TextManager.Msg($"QUESTEVENT_Progress_RewardColourCards_{reward.CardColour}"),
        _ when reward.GetCommodityValue(out var commodity, out _) => TextManager.Msg(commodity),
        _ => CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(reward.CardID) is { } member
            ? CardDefinitionManager.TitleOf(member.BaseID)
            : "",
    };

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var root = MenuController.GetSceneRootNode(ModeScene)!;
        buttons.Bind(root, "Button: Close", _ => OnAndroidBackButton());
        panelHeader = new(root.Need("Border: Header Panel"));
        panelInfo = new(root.Need<UIElement>("Grid: Info Panel"));
        pageLookup[Page.Booster] = new PageBooster(root.Need("Grid: Page Booster"));
        pageLookup[Page.Leaderboard] = new PageLeaderboard(root.Need("Grid: Page Leaderboard"));
        pageLookup[Page.Progress] = new PageProgress(
            root.Need("Grid: Page Progress"), () => SelectTab(Page.Booster));
        pageLookup[Page.Rules] = new PageRules(root.Need("Grid: Page Rules"), root.Need("Grid: Notes"));
        spread = root.Need<UISpread>("Grid: Page");
        spread.OnTurn = FollowWindow;
        foreach (var page in pageLookup.Keys)
            tabBar.AddTabButton(root.Need<UIButton>($"Button: Tab {page}"), (int)page, XUITabBar.Position.Middle);

        tabBar.SetEventHandler(OnClickTab);
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        populating = null;
        base.Begin(menu, previousMode);
        buttons.InstallEventHandlers();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        menu.PushBackButtonDelegate(OnAndroidBackButton);

        // This may open a message at once, and the back key must find that first.
        populating = menu.Run(Populate(QuestEventManager.Instance.GetActiveEvent()));
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        if (populating is not { Running: false })
            return;

        if (cachedEventFriendlyID != null && QuestEventManager.Instance.GetActiveEvent() is { } active
            && (active.FriendlyID, active.GetTimerState()) != (cachedEventFriendlyID, cachedTimerState))
        {
            populating = menu.Run(Populate(active));
            return;
        }

        FollowOwnPoints();
        panelHeader.Update();
        panelInfo.Update();
        pageLookup.GetValueOrDefault(currentPage)?.Update();
    }

    public override void End(MenuController menu, int nextMode)
    {
        populating?.Stop();
        buttons.RemoveEventHandlers();
        menu.PopBackButtonDelegate(OnAndroidBackButton);
        (cachedEventFriendlyID, run) = (null, run + 1);
        panelHeader.CleanUpBanner();
        panelInfo.ResetContent();
        foreach (var page in pageLookup.Values)
            page.ResetContent();

        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        base.End(menu, nextMode);
    }

    public void SelectTab(Page page) => tabBar.SelectTab((int)page);

    protected override string[] DoEnumerateScenes() => [ModeScene];

    protected override bool CanBeginTransitionIn() => populating is { Running: false };

    static void OnAndroidBackButton() => MenuController.TransitionToPreviousMode();

    /// <summary>Tells the player why nothing can be earned, if that is so.</summary>
    static void ShowMessage(EventInfo info)
    {
        switch (info.GetTimerState(out var span))
        {
            case TimerState.Preview:
                Tell("Preview", title: null, ("<TIME>", MenuMode_Helpers.FormatTimeShort(span)));
                break;
            case TimerState.Active or TimerState.Ended when info.GetIsCartelEvent() && IsShutOut(info):
                Tell(
                    "CartelBlocked", $"QUESTEVENT_Quest_Title_{info.FriendlyID}",
                    ("<AGO>", MenuMode_Helpers.FormatTimeAgo(info.StartDate.AbsSpanFromServer())));
                break;
            case TimerState.Ended:
                Tell("Ended", title: null);
                break;
        }

        static void Tell(string what, string? title, params ReadOnlySpan<(string, object?)> gaps)
        {
            var key = $"QUESTEVENT_Progress_{what}";
            MenuMode_Helpers.ShowMessage(
                title ?? $"{key}_Title", TextManager.Msg(key, gaps), $"{key}_ButtonText", onButton: null, onClose: null);
        }
    }

    /// <summary>The packs that are sold here may bring what the event counts. A cartel's sum comes from the server.</summary>
    void FollowOwnPoints()
    {
        if (!cards.Changes()
            || QuestEventManager.Instance.GetActiveEvent() is not { } info || !info.GetIsSoloEvent() || !panelInfo.IsBehind(info))
            return;

        panelInfo.PopulateFromServerData(info);
        pageLookup[Page.Progress].PopulateFromServerData(info);
    }

    void FollowWindow()
    {
        if (QuestEventManager.Instance.GetActiveEvent() is not { } info)
            return;

        ShowTabs(info);
        ShowChosenPage(info);
    }

    void ShowTabs(EventInfo info) => tabBar.EnableTabButtons([.. TabsOf(info).Cast<int>()]);

    /// <summary>
    /// Beside the pages of an open spread stand the rules, which then need no tab. Nobody stands anywhere before the start.
    /// </summary>
    Page[] TabsOf(EventInfo info) =>
    [
        Page.Progress, Page.Booster,
        .. info.GetIsWarEvent() && info.GetTimerState() != TimerState.Preview ? [Page.Leaderboard] : Array.Empty<Page>(),
        .. spread.IsOpen ? [] : (Page[])[Page.Rules],
    ];

    /// <summary>Whoever has left or changed the cartel after the end may have won with the one before.</summary>
    static bool IsShutOut(EventInfo info)
    {
        var own = CartelDataManager.Instance.GetCachedPlayerCartelMembers()
            ?.Find(member => member.ProfileID == Profile.GetAnalID());
        return !info.Admits(own)
            && (info.GetTimerState() == TimerState.Active || own?.Joined?.Time < info.End);
    }

    /// <summary>Lays the event out page by page; what the server knows of it follows.</summary>
    Steps Populate(EventInfo? info)
    {
        if (info == null)
        {
            tabBar.EnableTabButtons();
            yield break;
        }

        var thisRun = ++run;
        (cachedEventFriendlyID, cachedTimerState) = (info.FriendlyID, info.GetTimerState());
        panelHeader.Setup(info);
        ShowTabs(info);
        yield return Packaged.Room;
        panelInfo.Setup(info);
        foreach (var page in pageLookup.Values)
        {
            yield return Packaged.Room;
            page.ResetContent();
            page.Setup(info);
        }

        ShowChosenPage(info);
        MenuController.Instance.StartCoroutine(
            MenuMode_Helpers.AskInTurn(RequestsFor(info), () => run == thisRun, () => PopulateFromServerData(info)));
        tabBar.ShowTabButtonNotification(
            (int)Page.Booster, PlayerPrefsHelper.ReadString(PrefKeyNotifyBoosterFID, "") != info.FriendlyID);
        yield return Packaged.Room;
        MenuController.ForceUIRootUpdate(ModeScene);
    }

    static List<Action<ServerResponseDel>> RequestsFor(EventInfo info)
    {
        List<Action<ServerResponseDel>> requests = [];
        if (info.GetIsCartelEvent())
            requests.Add(done => CartelDataManager.Instance.CachePlayerCartelMembers(cacheLifetimeInMinutes: 0, done));
        if (info.EventType == EventType.SoloWar)
            requests.Add(done => Profile.RequestPersonalLB(Leaderboards.EventPoints, done));
        else if (info.EventType is EventType.ClanWar or EventType.CvC)
            requests.Add(done => Profile.RequestCartelLB(Leaderboards.EventPoints, done));

        return requests;
    }

    void PopulateFromServerData(EventInfo info)
    {
        panelInfo.PopulateFromServerData(info);
        foreach (var page in pageLookup.Values)
            page.PopulateFromServerData(info);

        ShowMessage(info);
    }

    void ShowChosenPage(EventInfo info) => ShowPage(TabsOf(info).Contains(chosenPage) ? chosenPage : Page.Progress);

    void OnClickTab(int tabID) => ShowPage(chosenPage = (Page)tabID);

    void ShowPage(Page shown)
    {
        currentPage = shown;
        tabBar.HighlightTab((int)shown);
        panelInfo.Show(currentPage != Page.Leaderboard);
        foreach (var (id, page) in pageLookup)
            page.SetActive(id == currentPage);

        if (currentPage != Page.Booster)
            return;

        tabBar.ShowTabButtonNotification((int)shown, pending: false);
        PlayerPrefsHelper.WriteString(PrefKeyNotifyBoosterFID, cachedEventFriendlyID ?? "");
    }
}
