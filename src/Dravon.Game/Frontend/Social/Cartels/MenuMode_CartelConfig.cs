/*
 * Binds one settings editor to the body and action button, and on each Populate hands it the
 * player's cartel before filling it.
 */
namespace Dravon;

/// <summary>The settings of the player's cartel.</summary>
public sealed class MenuMode_CartelConfig() : CartelScreen("MenuScene_CartelConfig")
{
    readonly CartelEditSettingsUI settingsUI = new();

    public override void Awake(MenuController menu)
    {
        base.Awake(menu);
        settingsUI.Bind(Root.Need("Grid: Body"), Root.Need<UIButton>("Button: Action"));
    }

    protected override void Populate()
    {
        // Without cartel data the editor gets a blank MetaCartel, not null.
        settingsUI.SetCartelInfo(ProfileManager.Instance.CartelData ?? new MetaCartel());
        settingsUI.Populate();
    }

    protected override void CleanUp() => settingsUI.CleanUp();
}
