
namespace Dravon;

/// <summary>The screen of card packs: those on sale, then the free ones, then what is always to be had.</summary>
public sealed class MenuMode_Gacha : MenuMode
{
    const string ModeScene = "MenuScene_Gacha";
    const string ExpandedKey = "GACHA_EPI";
    const int StatsZIndex = 21;

    readonly List<UIGachaPanelBase> panelList = [];
    UISpread spread = null!;
    UIPanel uiPacks = null!;
    UIScrollViewer uiScrollViewer = null!;
    UIFreeGachaPanel? freeGachaPanel;

    /// <summary>How long the free pack is still kept in view, while the sales above it find their heights.</summary>
    float freePackSeconds;

    /// <summary>Places in the list, whatever sale stands there.</summary>
    HashSet<int> expandedPanelIndices = [];

    public static void ClearTutorialArrow() => Lesson.FreeGacha.End();

    /// <summary>For a player who asks for the free pack: open sales would leave it out of view.</summary>
    public static void OpenAtFreePack()
    {
        MenuController.Instance.RawLogicMode<MenuMode_Gacha>()?.freePackSeconds = 1;
        MenuController.TransitionToMode(MenuModes.Gacha);
    }

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        var root = MenuController.GetSceneRootNode(ModeScene)!;
        spread = root.Need<UISpread>("Grid: Page");
        spread.OnTurn = KeepSalesOpen;
        uiPacks = root.Need<UIPanel>("Panel: Cards");
        uiScrollViewer = root.Need<UIScrollViewer>("ScrollViewer");
    }

    /// <summary>The free pack, or down the list while that is out of view.</summary>
    public override HandSpot? SpotFor(Lesson lesson)
    {
        if (lesson != Lesson.FreeGacha)
            return null;

        var (button, view) = (freeGachaPanel?.GetPurchaseButton(), uiScrollViewer.FinalRect);
        return button != null
            && view.Height + view.Y + 0.5f * button.FinalRect.Height + button.Transform.Position.Y > 0
            ? new(button, UITutorialArrow.Position.Above)
            : new(uiScrollViewer, UITutorialArrow.Position.BottomEdge);
    }

    public override void Begin(MenuController menu, int previousMode)
    {
        base.Begin(menu, previousMode);
        InitMenuScene();
        ResourceManager.Instance.EnableStats(ResourceManager.PlayerStatTypes.GachaMode, StatsZIndex);
        MenuController.EnableSkyboxCamera(true);
        MenuController.ForceUIRootUpdate(ModeScene);
        NotifyIcon_Gacha.Sync();
        NotifyIcon_Gacha.Enable(false);
        menu.PushBackButtonDelegate(OnAndroidBackButton);
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        foreach (var panel in panelList)
            panel.UpdateIn(uiScrollViewer);

        if (freePackSeconds > 0 && freeGachaPanel != null)
        {
            freePackSeconds -= Clock.Delta;
            freeGachaPanel.BringIntoView(uiScrollViewer);
        }
    }

    public override void End(MenuController menu, int nextMode)
    {
        StoreExpandedPanelIndicies();
        foreach (var panel in panelList)
            panel.CleanUp();

        panelList.Clear();
        freeGachaPanel = null;
        uiPacks.DestroyChildElements();
        freePackSeconds = 0;
        ClearTutorialArrow();
        NotifyIcon_Gacha.Sync();
        NotifyIcon_Gacha.Enable(true);
        menu.PopBackButtonDelegate(OnAndroidBackButton);
        ResourceManager.Instance.EnableStats(ResourceManager.PlayerStatTypes.None, 0);
        base.End(menu, nextMode);
    }

    protected override string[] DoEnumerateScenes() => [ModeScene];

    void OnAndroidBackButton() => MenuController.TransitionToMode(MenuModes.MainMenu);

    void InitMenuScene()
    {
        MenuController.UseSceneCamera(ModeScene);
        MenuController.ForceUIRootUpdate(ModeScene);
        ReadExpandedPanelIndicies();

        var (tunables, sales) = (MetaConstsManager.MetaConsts, CardEventManager.Instance);
        var groups = tunables.GachaPackTypes_Premium.ToLookup(sales.GetIsInfiniteEvent);
        ShowSales(groups[false]);
        foreach (var pack in tunables.GachaPackTypes_Free)
        {
            if (UIFreeGachaPanel.CreateAndBind(pack, uiPacks) is { } panel)
                panelList.Add(freeGachaPanel = panel);
        }

        ShowSales(groups[true]);
        KeepSalesOpen();

        void ShowSales(IEnumerable<string> slots)
        {
            foreach (var slot in slots)
            {
                var open = expandedPanelIndices.Contains(panelList.Count);
                if (sales.ScheduledEventItem(slot) is { } sale
                    && UIGachaPanel.CreateAndBind(sale, uiPacks, open) is { } panel)
                    panelList.Add(panel);
            }
        }
    }

    /// <summary>Side by side all are open: a closed one would leave a hole beside its neighbour.</summary>
    void KeepSalesOpen()
    {
        foreach (var panel in panelList.OfType<UIGachaPanel>())
            panel.StaysOpen = spread.IsOpen;
    }

    /// <summary>On the first visit the first panel is open.</summary>
    void ReadExpandedPanelIndicies()
    {
        expandedPanelIndices = [];
        foreach (var part in (PlayerPrefsHelper.ReadString(ExpandedKey, "0") ?? "").Split(';'))
        {
            if (int.TryParse(part, out var index))
                expandedPanelIndices.Add(index);
        }
    }

    void StoreExpandedPanelIndicies()
    {
        var changed = false;
        foreach (var (index, panel) in panelList.Index())
            changed |= panel.GetIsUserExpanded() ? expandedPanelIndices.Add(index) : expandedPanelIndices.Remove(index);

        if (changed)
            PlayerPrefsHelper.WriteString(ExpandedKey, string.Join(';', expandedPanelIndices));
    }
}
