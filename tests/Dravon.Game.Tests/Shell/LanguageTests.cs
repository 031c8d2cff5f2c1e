/*
 * Starts the game in a stored language, first with the server down and then with it up, and walks
 * through the main screens with a picture of each. The translated captions are what the script
 * waits for and taps, so a missing translation stops the test there. At the end the quit dialog is
 * open, and all hints are measured in the loading screen.
 */
namespace Dravon.Game.Tests;

public sealed class LanguageTests
{
    [Theory]
    [InlineData("German", "Bleiben", "Nochmal")]
    [InlineData("Russian", "Остаться", "Повторить")]
    [InlineData("Japanese", "続ける", "再試行")]
    public void The_game_speaks_the_stored_language_with_and_without_its_server(
        string language, string stay, string retry)
    {
        using var game = PlayedGame.Start(player => player.Holds("commodityGem", 4321), pictures: true);
        // Stored before the restart, which has to pick it up without any help from the server.
        LanguageManager.SetLanguageAndStore(language);
        game.Restart(wait: false);
        game.StopServer();
        game.Run($"""
            wait for "{retry}"
            screenshot language-{language}-0-error.png
            """);
        Assert.Equal(Prefs.GetString(LanguageManager.LanguageCodeKey), TextRaster.Language);
        game.StartServer();
        game.Run($"""tap "{retry}" """);

        game.WaitUntil(() => TextManager.GetHasMessage("SPLASH_PatchUpdate"), "the texts");
        // Problems up to here may stem from the stopped server; only later ones count.
        var problemsWithoutServer = game.Problems.Count;
        SplashScreen.Instance.SetProgressBarStage(SplashScreen.ProgressStage.PatchUpdate);
        game.Run($"screenshot language-{language}-1-splash.png");
        game.WaitUntil(() => Window.SpinnerPlace != null, "the loading screen");
        game.Run($"""
            screenshot language-{language}-2-loading.png
            wait for "Building:HQ"
            wait 1
            tap "PF_Currency:commodityGem"
            wait 0.5
            screenshot language-{language}-3-home.png
            back
            wait 0.5
            tap "Button: Leaderboards"
            wait 0.8
            screenshot language-{language}-4-locked.png
            tap "Button: Home"
            wait 0.8
            back
            wait for "UIRoot:QuitDialog"
            wait 0.6
            screenshot language-{language}-5-quit.png
            """);

        // The quit dialog is still open, and one of its blocks must resolve to the expected word.
        Assert.Contains(SceneObject.All<UITextBlock>(), block => TextManager.Msg(block.TextManagerMessage) == stay);
        Assert.Empty(HintsThatOverflow(game));
        Assert.Empty(game.Problems.Skip(problemsWithoutServer));
    }

    static List<string> HintsThatOverflow(PlayedGame game)
    {
        var screen = LoadingScreen.Instance;
        var text = screen.UiRoot.Host.Need<UITextBlock>("uiTextBlock_hints");
        screen.Show(true);
        // Tries HINT_A to HINT_Z and keeps those that have a text.
        var hints = Enumerable.Range('A', 26).Select(letter => $"HINT_{(char)letter}").Where(TextManager.GetHasMessage).ToList();
        var overflowing = hints.FindAll(hint =>
        {
            text.Text = TextManager.TokenisedMsg(hint);
            // The new text needs these steps to be laid out before its height is read. In a box
            // 128 high, a hint may take up to 100.
            game.Loop.Step(2);
            return text.RenderSize.Height > text.Parent!.RenderSize.Height - 28; // what the box keeps free above and below
        });
        screen.Show(false);
        return overflowing;
    }
}
