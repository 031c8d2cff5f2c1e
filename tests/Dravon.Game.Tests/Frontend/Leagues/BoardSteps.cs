using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What the tests of the leaderboards and of the timed events share.</summary>
static class BoardSteps
{
    /// <summary>A captain whom nobody raids, however long they are away.</summary>
    public static void Shielded(PlayerProfile player)
    {
        PreparedPlayers.Captain(player);
        player.Troops.ShieldUntil = new ServerTime(player.Now.AddYears(1));
    }

    public static SceneObject Element(string name) =>
        MenuController.GetSceneRootNode(MenuController.CurrentPrimaryMenuScene())!.Need(name);

    public static string TextOf(this SceneObject root, string name) =>
        root.Below<UITextBlock>(name).Alive?.Text ?? root.Need<UISystemText>(name).Text;

    public static SceneObject[] Rows(this SceneObject page, string list = "StackPanel") =>
        Array.ConvertAll(page.Need<UIStackPanel>(list).Children, row => row.Host);

    public static SceneObject OwnRow(this SceneObject page) =>
        page.Rows().Single(row => row.Below<UISystemText>("SystemText: Name").Alive?.Text == "Mabel");

    extension(PlayedGame game)
    {
        public void OpenRanks()
        {
            game.Driver.Tap("Button: Leaderboards");
            game.WaitForScreen(MenuController.MenuModes.Leaderboards);
            game.Driver.Wait(0.5f);
        }

        public void Open(string tab, float seconds = 0.5f)
        {
            game.Driver.Tap($"Button: Tab {tab}");
            game.Driver.Wait(seconds);
        }
    }
}
