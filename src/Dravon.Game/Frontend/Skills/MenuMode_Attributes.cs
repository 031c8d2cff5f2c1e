namespace Dravon;

/// <summary>The screen of the two skill charts, the captain's and the base's.</summary>
public sealed partial class MenuMode_Attributes : MenuMode
{
    const string ModeScene = "MenuScene_Attributes";

    readonly XUIButtonSet buttons = new();
    readonly XUITabBar tabBar = new();
    readonly XUIPurchaseButton buttonReclaimPoints = new();
    readonly Dictionary<Page, PageSkills> pageLookup = [];
    UITextBlock uiTextBlockSkillPoints = null!, uiTextBlockPointsSpent = null!;
    Page currentPage;
    (int HeroPoints, int Spent, CommodityAmount? Cost)? shownFooter;

    /// <summary>Also the numbers of the tabs and of the trees.</summary>
    public enum Page { None, HeroSkills, BaseSkills }

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var (root, layout) = (MenuController.GetSceneRootNode(ModeScene)!, AttributeLayoutManager.Instance);
        buttons.Bind(root, "Button: Close", _ => OnClickClose());
        buttonReclaimPoints.Bind(
            root.Need<UIButton>("Button: ReclaimPoints"),
            _ => pageLookup.GetValueOrDefault(currentPage)?.ReclaimPoints());
        buttons.Add(buttonReclaimPoints.GetButton());
        uiTextBlockSkillPoints = root.Need<UITextBlock>("TextBlock: SkillPoints");
        uiTextBlockPointsSpent = root.Need<UITextBlock>("TextBlock: PointsSpent");
        tabBar.SetEventHandler(OnClickTab);
        AddPage(Page.HeroSkills, "ScrollViewer: Hero", layout.HeroLayoutItems);
        AddPage(Page.BaseSkills, "ScrollViewer: Base", layout.BaseLayoutItems);

        void AddPage(Page page, string viewer, List<AttributeLayoutManager.Item> items)
        {
            tabBar.AddTabButton(root.Need<UIButton>($"Button: Tab {page}"), (int)page, XUITabBar.Position.Middle);
            pageLookup[page] = new(root.Need<UIScrollViewer>(viewer), new SkillSet((int)page, items));
        }
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        CardMaterialManager.Instance.UnloadAllAssets();
        shownFooter = null;
        tabBar.SelectTab((int)Page.HeroSkills, force: true);
        MenuController.ForceUIRootUpdate(ModeScene);
        buttons.InstallEventHandlers();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.EnterUsingBackButton(hide: true);
        menu.PushBackButtonDelegate(OnClickClose);
        TutorialDialog.DoHeroPoints2();
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        if (!pageLookup.TryGetValue(currentPage, out var page))
            return;

        page.Update();
        var footer = (
            HeroPoints: ProfileManager.Instance.HeroPoints - page.SkillSet.PendingPoints,
            Spent: page.SkillSet.GetPointsSpent(), Cost: SkillSet.GetCostToReclaimPoints());
        if (footer == shownFooter)
            return;

        var before = shownFooter;
        shownFooter = footer;
        uiTextBlockSkillPoints.Text = MenuMode_Helpers.FormatNumber(footer.HeroPoints);
        if (footer.HeroPoints > before?.HeroPoints)
            uiTextBlockSkillPoints.StampRank(delay: 0.3f);
        uiTextBlockPointsSpent.Text = MenuMode_Helpers.FormatNumber(footer.Spent);
        buttonReclaimPoints.SetActive(footer.Cost != null);
        buttonReclaimPoints.PopulateForCommodity(
            footer.Cost ?? CommodityAmount.Free, TextManager.Msg("ATTRIBUTES_Footer_ReclaimPoints_ButtonTitle"));
        buttonReclaimPoints.EnableButton(footer.Spent > 0, autoColourText: false);
    }

    public override void End(MenuController menu, int nextMode)
    {
        buttons.RemoveEventHandlers();
        menu.PopBackButtonDelegate(OnClickClose);
        currentPage = Page.None;
        foreach (var page in pageLookup.Values)
            page.OnEnd();

        CardMaterialManager.Instance.UnloadAllAssets();
        BuffManager.Instance.RefreshFrontendBuffs();
        ModalTopStripDialog.HideBackButton();
        ModalBottomStripDialog.LeaveUsingBackButton();
        base.End(menu, nextMode);
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    static void OnClickClose() => MenuController.TransitionToPreviousMode();

    void OnClickTab(int tabID)
    {
        currentPage = (Page)tabID;
        foreach (var (id, page) in pageLookup)
            page.SetActive(id == currentPage);
    }

    /// <summary>The skills of one tree, and the points that are in them.</summary>
    public sealed class SkillSet(int tree, List<AttributeLayoutManager.Item> layoutItems)
    {
        int? pointsSpent;

        public int Tree => tree;

        public List<AttributeLayoutManager.Item> LayoutItems => layoutItems;

        /// <summary>Put into the skill whose dialog is open. The server hears of them when that closes.</summary>
        public int PendingPoints { get; set; }

        /// <returns>Null if points cannot be had back.</returns>
        public static CommodityAmount? GetCostToReclaimPoints() =>
            MetaConstsManager.MetaConsts.SkillTreeReclaimCost is [var cost, ..] ? cost : null;

        public int GetPointsSpent() => (pointsSpent ??= layoutItems.Sum(PointsIn)) + PendingPoints;

        public void UpdateForPointsSpent() => (pointsSpent, PendingPoints) = (null, 0);

        public void UpdateUnlockState() => layoutItems.ForEach(item => item.IsUnlocked = item.GetCard() != null);

        static int PointsIn(AttributeLayoutManager.Item skill) =>
            CommodityLists.MergeCommoditiesMap(Enumerable.Range(0, skill.GetCardDef(orBaseCard: false)?.Level ?? 0)
                    .SelectMany(level => skill.GetBaseCardDef(level)?.LevelUpCost ?? []))
                .GetValueOrDefault(Commodities.Hero);
    }

    /// <summary>One tree. Its chart is built when it first shows in a visit.</summary>
    sealed class PageSkills
    {
        readonly UIScrollViewer uiScrollViewer;
        readonly SkillChartCanvas chartCanvas;
        bool initialised;

        public PageSkills(UIScrollViewer viewer, SkillSet skillSet)
        {
            (uiScrollViewer, SkillSet) = (viewer, skillSet);
            chartCanvas = new(viewer.Host.Need<UIGrid>("Grid: Tree"), skillSet.LayoutItems, OnClickCard);
        }

        public SkillSet SkillSet { get; }

        public void SetActive(bool active) => uiScrollViewer.SetShown(active);

        public void Update()
        {
            if (initialised)
                return;

            initialised = true;
            uiScrollViewer.Root!.ForceUpdate(); // the ends of the bars follow from the grid's width
            SkillSet.LayoutItems.ForEach(chartCanvas.AddLayoutItem);
            BakeStates();
        }

        public void OnEnd()
        {
            chartCanvas.Clear();
            initialised = false;
        }

        public void ReclaimPoints() =>
            MenuMode_Helpers.AskServer(
                done => ProfileManager.Instance.RequestSellTree(SkillSet.Tree, done), BakeStates);

        void BakeStates()
        {
            SkillSet.UpdateUnlockState();
            SkillSet.UpdateForPointsSpent();
            chartCanvas.Refresh();
        }

        void OnClickCard(SkillChartCard card) =>
            ModalSkillDialog.FetchDialog().Alive?.InvokeDialog(SkillSet, card, BakeStates);
    }
}
