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

    public override void Update(MenuController menu)
    {
        base.Update(menu);
        settingsUI.Update();
    }

    protected override void Populate()
    {
        settingsUI.SetCartelInfo(ProfileManager.Instance.CartelData ?? new MetaCartel());
        settingsUI.Populate();
    }

    protected override void CleanUp() => settingsUI.CleanUp();
}
