/*
 * Uses the same settings editor as the settings screen, but hands it the founding cost in place of
 * a cartel. SetCartelInfo comes before Populate, so the editor fills itself from that cost.
 */
namespace Dravon;

/// <summary>Where the player founds a cartel.</summary>
public sealed class MenuMode_CartelUtils() : CartelScreen("MenuScene_CartelUtils")
{
    const int SettingsTab = 0;

    readonly XUITabBar uiTabBar = new();
    readonly CartelEditSettingsUI settingsUI = new();

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        uiTabBar.AddTabButton(Root.Need<UIButton>("Button: Tab Create"), SettingsTab, XUITabBar.Position.LeftEdge);
        var page = Root.Need("Grid: Page Create");
        settingsUI.Bind(page, page.Need<UIButton>("Button: Create"));
    }

    protected override void Populate()
    {
        settingsUI.SetCartelInfo(MetaConstsManager.MetaConsts.CartelCostToCreate2);
        settingsUI.Populate();
        // No tab handler is set here, so no page is switched; the single page stays as it is.
        uiTabBar.SelectTab(SettingsTab, force: true);
    }

    protected override void CleanUp() => settingsUI.CleanUp();
}
