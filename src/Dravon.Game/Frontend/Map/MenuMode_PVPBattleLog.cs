namespace Dravon;

/// <summary>The screen of the player's raids on other captains, and of theirs, which can be repaid.</summary>
public sealed partial class MenuMode_PVPBattleLog : MenuMode
{
    /// <summary>Also the numbers of the tabs.</summary>
    public enum Page { None, Attack, Defence }

    const string ModeScene = "MenuScene_PVPBattleLog";

    /// <summary>The server's refusal goes on with the time at which that shield ends.</summary>
    const string ShieldedPrefix = "Can't revenge, shielded=";

    readonly XUIButtonSet buttons = new();
    readonly XUITabBar tabBar = new();
    readonly List<BattleLogItem> logItems = [];
    readonly Dictionary<MetaID, ServerTime> shieldEndTimes = [];
    UIScrollViewer uiScrollViewer = null!;
    UIStackPanel uiStackPanel = null!;
    UIElement uiEmpty = null!;
    UITextBlock uiTextBlockEmpty = null!;
    List<MetaBattleLog> attackLogs = [], defenceLogs = [];

    /// <summary>What the entries are from. Each change brings another log.</summary>
    List<MetaBattleLog>? shownLog;

    /// <summary>Fetched for the first revenge of a visit.</summary>
    List<MetaCartelMember>? cartelMembersList;

    static MenuMode_PVPBattleLog() => GameLoop.OnReset(() => (PromptToVisit, DefaultPage) = (false, Page.Defence));

    /// <summary>There are raids that the player has heard of, but not looked up.</summary>
    public static bool PromptToVisit { get; set; }

    public static Page DefaultPage { get; set; } = Page.Defence;

    static ProfileManager Profile => ProfileManager.Instance;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var root = MenuController.GetSceneRootNode(ModeScene)!;
        buttons.Bind(root, "Button: Close", _ => OnClickClose());
        tabBar.AddTabButton(root.Need<UIButton>("Button: Tab Attack"), (int)Page.Attack, XUITabBar.Position.Middle);
        tabBar.AddTabButton(root.Need<UIButton>("Button: Tab Defence"), (int)Page.Defence, XUITabBar.Position.LeftEdge);
        tabBar.SetEventHandler(OnClickTab);
        uiScrollViewer = root.Need<UIScrollViewer>("ScrollViewer");
        uiStackPanel = root.Need<UIStackPanel>("StackPanel");
        uiEmpty = root.Need<UIElement>("Grid: Empty");
        uiTextBlockEmpty = root.Need<UITextBlock>("TextBlock: Empty");
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        PromptToVisit = false;
        shieldEndTimes.Clear();
        Populate();
        tabBar.SelectTab((int)DefaultPage, force: true);
        MenuController.ForceUIRootUpdate(ModeScene);
        buttons.InstallEventHandlers();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        menu.PushBackButtonDelegate(OnClickClose);
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        if (shownLog != Profile.BattleLog)
        {
            Populate();
            ShowPage();
        }

        logItems.ForEach(static item => item.Update());
    }

    public override void End(MenuController menu, int nextMode)
    {
        buttons.RemoveEventHandlers();
        logItems.ForEach(item => item.CleanUp());
        logItems.Clear();
        uiStackPanel.DestroyChildElements();
        (attackLogs, defenceLogs, cartelMembersList) = ([], [], null);
        menu.PopBackButtonDelegate(OnClickClose);
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        base.End(menu, nextMode);
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    static void OnClickClose() => MenuController.TransitionToPreviousMode();

    static void Tell(string reason) => MenuMode_Helpers.ShowNotice(
        $"BATTLELOG_{reason}_Title", $"BATTLELOG_{reason}_Prompt", $"BATTLELOG_{reason}_ButtonText");

    /// <summary>Both pages share the rows.</summary>
    void Populate()
    {
        shownLog = Profile.BattleLog;
        (attackLogs, defenceLogs) = (BattleLogs.Entries(attacks: true), BattleLogs.Entries(attacks: false));
        while (logItems.Count < Math.Max(attackLogs.Count, defenceLogs.Count)
            && MenuController.Instance.UiPrefabs?.PrefabBattleLogItem.Alive is { } template)
            logItems.Add(new(this, template.Copy(uiStackPanel.Host)));
    }

    void OnClickTab(int tabID)
    {
        DefaultPage = (Page)tabID;
        ShowPage();
        uiScrollViewer.SetTargetPosition(Vector3.Zero, immediate: true);
    }

    void ShowPage()
    {
        var entries = DefaultPage == Page.Attack ? attackLogs : defenceLogs;
        foreach (var (index, item) in logItems.Index())
            item.Show(entries.ElementAtOrDefault(index));

        uiEmpty.SetShown(entries.Count == 0);
        uiTextBlockEmpty.TextManagerMessage = DefaultPage == Page.Attack ? "BATTLELOG_EmptyAttack" : "BATTLELOG_Empty";
    }

    /// <summary>The boat comes first: who is sent away to man it must leave no opponent waiting.</summary>
    void StartRevengeAttack(MetaBattleLog entry)
    {
        if (SquadBuilderHelper.CheckBarrackIsOkayForMission(MetaConstsManager.MetaConsts.MissionUID_pvpEnemy))
            MenuMode_Helpers.PromptPlayerBeforePVPShieldLoss(
                () => MenuController.Instance.StartCoroutine(RequestAttackPVP_Async(entry)));
    }

    Steps RequestAttackPVP_Async(MetaBattleLog entry)
    {
        UIHelper.ShowServerWaitDialog(0);
        if (Profile.GetProfile().CartelUID is { Valid: true } cartel && cartelMembersList == null)
        {
            var members = new ServerWait();
            Profile.RequestCartelMembers(cartel, members.Done);
            yield return members;
            if (members.Failed)
            {
                UIHelper.DismissServerWaitDialog();
                ServerErrorHandler.ProcessServerError();
                yield break;
            }

            cartelMembersList = [.. Profile.CartelMembers ?? []];
        }

        if (cartelMembersList?.Exists(member => member.ProfileID == entry.ProfileID) == true)
        {
            UIHelper.DismissServerWaitDialog();
            Tell("RevengeIsInCartel");
            yield break;
        }

        var revenge = new ServerWait();
        PVPManager.Instance.OpenPVPSession(_ => Profile.RequestPvPRevengeEnemy(entry, error =>
        {
            revenge.Done(error);
            if (revenge.Refused)
                NoteShield(entry, ServerDataManager.Instance.GetErrorString());
        }));
        yield return revenge;
        UIHelper.DismissServerWaitDialog();

        if (revenge.Failed || revenge.Refused)
        {
            PVPManager.Instance.ClosePVPSession();
            Tell("CantRevengeAttack");
            yield break;
        }

        MissionManager.Instance.SetPvPEntryMode(
            MenuController.GetHasPreviousMode(MenuModes.Archipelago) ? MenuModes.Archipelago : MenuModes.MainMenu);
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(
            MetaConstsManager.MetaConsts.MissionUID_pvpEnemy, alreadyHavePVPEnemy: true);
    }

    void NoteShield(MetaBattleLog entry, string? refusal)
    {
        if (entry.ProfileID is { } opponent && refusal != null && refusal.HasPrefix(ShieldedPrefix)
            && ServerTime.TryParse(refusal[ShieldedPrefix.Length..], out var end))
            shieldEndTimes[opponent] = end;
    }
}
