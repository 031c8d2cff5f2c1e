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

    public static Action<PlayerProfile> WithTrophies(int trophies) => player =>
    {
        Shielded(player);
        player.Holds(Commodities.Trophy, trophies);
    };

    public static SceneObject Element(string name) =>
        MenuController.GetSceneRootNode(MenuController.CurrentPrimaryMenuScene())!.Need(name);

    public static string TextOf(this SceneObject root, string name) =>
        root.Below<UITextBlock>(name).Alive?.Text ?? root.Need<UISystemText>(name).Text;

    public static SceneObject[] Rows(this SceneObject page, string list = "StackPanel") =>
        Array.ConvertAll(page.Need<UIPanel>(list).Children, row => row.Host);

    /// <summary>The rows and headers of a board that exist just now, from the top down.</summary>
    public static SceneObject[] BoardRows(this SceneObject page) =>
    [
        .. page.Need<UIGrid>("Grid: Rows").Children
            .Where(row => row.Visibility == UIElement.VisibilityType.Visible).OrderBy(row => row.Margin.Top)
            .Select(row => row.Host),
    ];

    extension(PlayedGame game)
    {
        public void OpenRanks()
        {
            game.Driver.Tap("Button: Leaderboards");
            game.WaitForScreen(MenuController.MenuModes.Leaderboards);
            game.Driver.Wait(0.5f);
        }

        /// <summary>Scrolls down the board until the player's row, or their cartel's, is there.</summary>
        public SceneObject FindOwnRow(SceneObject page)
        {
            SceneObject? own = null;
            game.WaitUntil(
                () =>
                {
                    own = Array.Find(
                        page.BoardRows(),
                        row => row.Below<UISystemText>("SystemText: Name").Alive?.FontColour == Colour.White);
                    if (own == null)
                        page.Need<UIScrollViewer>("ScrollViewer").ScrollByWheel(-0.5f);
                    return own != null;
                },
                "the own row");
            return own!;
        }

        public void Open(string tab)
        {
            game.Driver.Tap($"Button: Tab {tab}");
            game.Driver.Wait(0.5f);
        }
    }
}
