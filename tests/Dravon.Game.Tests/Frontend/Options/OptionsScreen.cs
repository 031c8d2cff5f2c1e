/*
 * Opens the options from the home screen and reads their texts by name, so that the tests need not
 * repeat the scene's paths.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What the tests of the options share.</summary>
static class OptionsScreen
{
    public static SceneObject Root => MenuController.GetSceneRootNode("MenuScene_Options")!;

    public static PlayedGame Open(Action<PlayerProfile>? more = null, bool pictures = false)
    {
        // Adding null to a delegate leaves it as it is, so more may be omitted; if given, it runs
        // after Captain.
        var game = PlayedGame.Start((Action<PlayerProfile>)PreparedPlayers.Captain + more, pictures);
        game.EnterOptions();
        return game;
    }

    public static void EnterOptions(this PlayedGame game, string tab = "Profile") =>
        game.Run($"tap \"Grid:XP/Button:Add\"\ntap \"Button: Tab {tab}\"\nwait 0.5");

    public static string Text(string name) => Root.Need<UITextBlock>($"TextBlock: {name}").Text;
}
