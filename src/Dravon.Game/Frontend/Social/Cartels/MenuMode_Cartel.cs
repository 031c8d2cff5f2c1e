/*
 * Drives a screen with two pages, one showing the cartel in ShowCartelID and one for searching.
 * Awake binds both pages, Populate fills them and then selects the remembered tab, and OnClickTab
 * records the tab and shows its page. ShowCartelID is static, so it must hold the right ID before
 * Populate reads it.
 */
namespace Dravon;

/// <summary>The player's own cartel, and on a second tab the search for others.</summary>
public sealed class MenuMode_Cartel() : CartelScreen("MenuScene_Cartel")
{
    readonly XUIHeaderStrip uiHeaderStrip = new();
    readonly XUITabBar uiTabBar = new();
    readonly CartelViewUI viewUI = new();
    readonly CartelSearchUI searchUI = new();
    UIElement pageCartel = null!, pageSearch = null!;
    /// <summary>
    /// Not reset by CleanUp, so the screen reopens on the tab chosen last; the first time it is
    /// Cartel, value 0.
    /// </summary>
    ActiveTab activeTab;

    enum ActiveTab { Cartel, Search }

    /// <summary>Set it before the switch to this screen.</summary>
    public static MetaID ShowCartelID { get; set; } = MetaID.None;

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        uiHeaderStrip.Bind(Root.Need<UIElement>("Grid: Header Strip"));
        uiTabBar.SetEventHandler(OnClickTab);
        uiTabBar.AddTabButton(
            Root.Need<UIButton>("Button: Tab Cartel"), (int)ActiveTab.Cartel, XUITabBar.Position.LeftEdge);
        uiTabBar.AddTabButton(
            Root.Need<UIButton>("Button: Tab Search"), (int)ActiveTab.Search, XUITabBar.Position.Middle);

        pageCartel = Root.Need<UIElement>("Grid: Page Cartel");
        pageSearch = Root.Need<UIElement>("Grid: Page Search");
        viewUI.Bind(pageCartel.Host, uiHeaderStrip);
        searchUI.Bind(pageSearch.Host);
    }

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        uiHeaderStrip.Update();
        // The cartel page is stepped only while its tab is open; the header strip runs on both
        // tabs.
        if (activeTab == ActiveTab.Cartel)
            viewUI.Update();
    }

    public override void Shutdown(MenuController menu)
    {
        viewUI.Shutdown();
        base.Shutdown(menu);
    }

    protected override void Populate()
    {
        // Back from a look at another cartel, the profile still holds that one.
        viewUI.PrePopulate(showCartelDetails: ProfileManager.Instance.CartelData?.InternalID == ShowCartelID);
        searchUI.Populate(CartelSearchUI.InitialPopulate.Existing);
        // Forced, because the remembered tab may already be the selected one and the pages must
        // still be brought in line with it.
        uiTabBar.SelectTab((int)activeTab, force: true);
        viewUI.Load(ShowCartelID);
    }

    protected override void CleanUp()
    {
        viewUI.CleanUp();
        searchUI.CleanUp();
    }

    void OnClickTab(int tabID)
    {
        activeTab = (ActiveTab)tabID;
        pageCartel.SetShown(activeTab == ActiveTab.Cartel);
        pageSearch.SetShown(activeTab == ActiveTab.Search);
        // Choosing any tab but Search tells the search page that it lost focus, even if it had
        // none.
        if (activeTab != ActiveTab.Search)
            searchUI.OnLoseFocus();
    }
}
