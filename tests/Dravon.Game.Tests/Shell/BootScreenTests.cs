/*
 * Plays a start from the first frame to the open front end and takes a picture of each stage. The
 * waits follow the order of the boot, since each looks only from where the last one ended.
 * Afterwards the spinner and the splash scene must be gone.
 */
namespace Dravon.Game.Tests;

public sealed class BootScreenTests
{
    [Fact]
    public void A_start_shows_the_logo_then_the_bar_then_the_loading_screen()
    {
        using var game = new PlayedGame(pictures: true);
        game.Run("""
            screenshot boot-0-first.png
            wait 0.1
            screenshot boot-1-logo.png
            wait 0.35
            screenshot boot-2-leap.png
            """);
        game.WaitUntil(
            () => SplashScreen.Instance.GetProgressBarState() == SplashScreen.ProgressBarState.Showing, "the bar");
        game.WaitUntil(() => SplashScreen.Instance.ProgressBarCurrent > 0.5f, "half the bar");
        // Set by hand, so that the picture shows this stage wherever the boot has got to.
        SplashScreen.Instance.SetProgressBarStage(SplashScreen.ProgressStage.PatchUpdate);
        game.Run("screenshot boot-3-splash.png");
        game.WaitUntil(() => Window.SpinnerPlace != null, "the loading screen");
        game.Run("screenshot boot-4-loading.png");
        game.WaitForFrontEnd();

        Assert.Null(Window.SpinnerPlace);
        Assert.False(Scene.IsLoaded("SplashScreen"));
        Assert.Empty(game.Problems);
    }
}
