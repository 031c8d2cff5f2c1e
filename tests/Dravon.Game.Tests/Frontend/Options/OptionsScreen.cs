using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What the tests of the options share.</summary>
static class OptionsScreen
{
    public static SceneObject Root => MenuController.GetSceneRootNode("MenuScene_Options")!;

    public static PlayedGame Open(Action<PlayerProfile>? more = null, bool pictures = false)
    {
        var game = PlayedGame.Start((Action<PlayerProfile>)PreparedPlayers.Captain + more, pictures);
        game.EnterOptions();
        return game;
    }

    public static void EnterOptions(this PlayedGame game, string tab = "Profile")
    {
        HomeScreen.Find<UIButton>("Grid:XP", "Button:Add").Host.Name = "Captain";
        game.Run($"tap \"Captain\"\ntap \"Button: Tab {tab}\"\nwait 0.5");
        HomeScreen.Find<UIButton>("Grid:XP", "Captain").Host.Name = "Button:Add";
    }

    /// <summary>Taps one of several buttons of the same name.</summary>
    public static void TapIn(this PlayedGame game, string owner, string name)
    {
        var button = SceneObject.Named(owner)!.Need(name);
        button.Name = "This one";
        game.Driver.Tap(button.Name);
        button.Name = name;
    }

    public static string Text(string name) => Root.Need<UITextBlock>($"TextBlock: {name}").Text;
}
