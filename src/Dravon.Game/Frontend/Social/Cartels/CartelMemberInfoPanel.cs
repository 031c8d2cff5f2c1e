namespace Dravon;

/// <summary>One person in a list of members: place, league, level, name, one figure and a menu button.</summary>
public abstract class CartelMemberInfoPanel
{
    readonly XUIButton buttonMenu = new();
    SceneObject goPanel = null!;

    protected void CreateAndBind(UIStackPanel list)
    {
        goPanel = MenuControllerAssets.Instance.UiPrefabs.PrefabCartelPlayerItem!.Copy();
        list.AddChild(goPanel.Get<UIElement>());
        buttonMenu.Bind(
            goPanel.Need<UIButton>("Button: Menu"), OnClickMenu, XUIButton.StateType.AnimateImageBrightness);
        buttonMenu.InstallEventHandlers();
    }

    protected void PopulateGeneric(MetaCartelMember member, int league, string info, bool showMenu)
    {
        var own = member.ProfileID == ProfileManager.Instance.GetAnalID();
        goPanel.Name = $"Member: {member.Name}";
        goPanel.Need<UIBorder>("Border: Background").Colour = CartelInfoPanel.Background(own);
        goPanel.Need<UISystemText>("SystemText: Name").Text = $"{member.Name}";
        goPanel.Need<UISystemText>("SystemText: Info").Text = info;
        buttonMenu.GetUIButton().Alive?.SetDrawn(showMenu);

        MenuMode_Helpers.GetLeagueIconsFromIndex(league, out var major, out var minor);
        ShowSprite("Image: League Major", major);
        ShowSprite("Image: League Minor", minor);

        var level = MenuMode_Helpers.GetXPProgressAsLevel(member.XP);
        if (own)
            MenuMode_Helpers.GetHeroXPProgress(out level, out _, out _);
        goPanel.Need<UITextBlock>("TextBlock: Level").Text = MenuMode_Helpers.FormatNumber(level);

        ShowSprite("Image: VIP", VIPManager.Instance.CrestOf(member.VIPPoints));
    }

    protected void PopulateCommodity(string sprite, string value)
    {
        ShowSprite("Image: Commodity", sprite);
        goPanel.Need<UITextBlock>("TextBlock: Commodity").Text = value;
    }

    protected void PopulatePosition(string text) => goPanel.Need<UITextBlock>("TextBlock: Leaderboard").Text = text;

    protected abstract void OnClickMenu(UIControl control);

    void ShowSprite(string element, string sprite)
    {
        var image = goPanel.Need<UIImage>(element);
        image.SetShown(sprite.Length > 0);
        if (sprite.Length > 0)
            image.AtlasSprite = sprite;
    }
}
