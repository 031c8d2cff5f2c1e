/*
 * Opens the pages of the chat and takes pictures of them, first for a new player to whom cartels
 * are closed, then in several languages with a prepared set of lines. The assertions check the
 * level notice and that no problems were recorded; the layout itself is left to the pictures.
 */
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

public class ChatPictureTests
{
    [Fact]
    public void A_beginner_reads_when_cartels_open()
    {
        using var game = PlayedGame.Start(pictures: true);

        game.OpenChat(Tab.Cartel);
        game.Run("screenshot chat-locked.png");

        Assert.EndsWith("level 8", SceneObject.Named("Grid: Locked")!.Shows("Text:LevelInfo"));

        MenuMode_CartelView.ShowWithCartel("cartel0");
        game.WaitForMembers(MenuController.MenuModes.CartelView);
        Assert.EndsWith("level 8", SceneObject.Named("Grid: Header Strip")!.Shows("TextBlock: Type"));
    }

    [Theory]
    [InlineData("English")]
    [InlineData("Russian")]
    [InlineData("German")]
    [InlineData("Japanese")]
    public void Every_page_and_kind_of_row_is_drawn(string language)
    {
        using var game = PlayedGame.Start(ChatSteps.WithLinesOfAllKinds, pictures: true);
        LanguageManager.SetLanguageAndStore(language);
        // The language is stored before the restart, so the game comes up again in it.
        game.Restart(away: TimeSpan.FromSeconds(10));

        foreach (var tab in (Tab[])[Tab.Cartel, Tab.Inbox, Tab.News, Tab.Rewards, Tab.Global])
        {
            game.OpenChat(tab);
            game.Driver.Screenshot($"chat-{tab}-{language}.png");
        }

        // Global is last in the loop above, so the wheel scrolls that page; another order would
        // picture a different one.
        game.Driver.Wheel(-100, x: 0.4f);
        game.Run($"wait 1\nscreenshot chat-notice-{language}.png");
        Assert.Empty(game.Problems);
    }
}
