/*
 * Disturbs the installation at different moments and checks that the game recovers or says why it
 * cannot. Each test starts with only the game's own package at hand, waits for the patch progress
 * or for a dialog, and then restarts, stops the server or fills the disk. PatchProgress reads the
 * splash screen, which exists only during the boot, so the waits have to catch the patch while it
 * runs.
 */
namespace Dravon.Game.Tests;

/// <summary>The shipped road: the boot installs all content from the server's patch set.</summary>
public sealed class InstallationTests
{
    internal static readonly LoopOptions Shipped =
        new() { Content = [Repository.Content], ContentParts = AssetManager.OwnPackage };

    [Fact]
    public void An_installation_that_was_cut_off_is_made_anew_and_then_left_alone()
    {
        using var game = new PlayedGame(options: Shipped);
        game.WaitUntil(() => PatchProgress() > 0.1f, "the patch to be under way");
        // The flag file stands while an installation is unfinished. It is still there when the
        // game is cut off, and gone after the complete one below.
        Assert.True(AssetManager.Instance.CheckPatchFlagFile());

        game.Restart();
        Assert.False(AssetManager.Instance.CheckPatchFlagFile());
        Assert.True(AssetManager.Instance.UseAssetBundles && GameResourceHolder.ValidInstance());

        game.Restart(wait: false);
        var patched = false;
        // Keeps any progress seen in any step, because the splash and its value are gone once the
        // front end is open. Progress ends the wait at once and fails the check below.
        game.WaitUntil(() => (patched |= PatchProgress() > 0) || PlayedGame.FrontEndIsOpen, "the front end");
        Assert.False(patched);

        ServerErrorHandler.SilentRestart();
        game.WaitForFrontEnd();
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void With_nothing_to_install_from_the_player_is_told_and_can_only_quit()
    {
        using var game = new PlayedGame(options: Shipped) { PatchFolder = null };
        // The server is already running when the initializer takes the patch folder away, so it is
        // started again without one.
        game.StopServer();
        game.StartServer();

        game.Run("""tap "Quit" """);
        game.Loop.Step(60);

        Assert.True(Window.QuitAsked);
        Assert.Equal("Boot", GameFlowController.Instance.GameFlowStage);
    }

    [Fact]
    public void A_download_that_fails_is_told_on_the_splash_and_tried_again()
    {
        using var game = new PlayedGame(options: Shipped, pictures: true);
        game.WaitUntil(() => PatchProgress() > 0.1f, "the patch to be under way");
        game.StopServer();
        game.WaitUntil(() => StageText() == TextManager.Msg("SPLASH_Retrying"), "word of the retry");
        game.Run("screenshot splash-retry.png");

        game.StartServer();
        // Progress below 0.9 shows that the download itself has resumed and that the wait did not
        // merely see its end.
        game.WaitUntil(() => StageText() != TextManager.Msg("SPLASH_Retrying") && PatchProgress() < 0.9f, "progress");
        game.WaitForFrontEnd();

        static string StageText() => SplashScreen.Instance.UiTextBlock_progressText.Text;
    }

    [Fact]
    public void A_large_download_on_mobile_data_waits_for_consent_and_a_full_disk_for_the_next_start()
    {
        Assert.SkipUnless(File.Exists("/dev/full"), "Only Linux has a file that is always full.");
        using var game = new PlayedGame(options: Shipped);
        // The flag is static and would otherwise reach the tests that follow.
        GameLoop.OnReset(() => Machine.IsOnMobileData = false);
        Machine.IsOnMobileData = true;
        game.WaitUntil(AsksWithLowLimit, "the question");
        // Without an answer nothing may be downloaded, so the progress must stay near zero for all
        // these steps.
        game.Loop.Step(120);
        Assert.InRange(PatchProgress(), 0, 0.1f);

        // The package file becomes a link to a device on which each write fails for lack of space.
        // It has to be in place before "Download" is tapped.
        var work = Directory.GetDirectories(game.Folder.Path, "new", SearchOption.AllDirectories).Single();
        var package = Directory.CreateDirectory(Path.Combine(work, ContentPackage.BaseID)).FullName;
        File.CreateSymbolicLink(Path.Combine(package, ContentPackage.FileName), "/dev/full");
        game.Run("""
            tap "Download"
            wait for "Quit"
            """);
        Assert.Contains(TextManager.Msg("PATCHERR_BODY_NoDiscSpace"), Window.QuestionText);

        // Restart waits for the front end, so the test ends only if the installation now succeeds.
        game.Restart();

        // The login brings the limit, and the download may begin in the very next step.
        static bool AsksWithLowLimit()
        {
            MetaConstsManager.MetaConsts.CarrierDataCheckLimitMb = 1;
            return Window.Asking;
        }
    }

    /// <summary>
    /// Gives 0 both before the splash exists and after it has closed, so 0 does not mean that a
    /// patch is still to come.
    /// </summary>
    static float PatchProgress() =>
        SplashScreen.CachedInstance.Alive?.GetCurrentProgress(SplashScreen.ProgressStage.PatchUpdate) ?? 0;
}
