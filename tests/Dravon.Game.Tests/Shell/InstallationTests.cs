namespace Dravon.Game.Tests;

/// <summary>The shipped road: the boot installs all content from the server's patch set.</summary>
public sealed class InstallationTests
{
    static readonly LoopOptions Shipped =
        new() { Content = [Repository.Content], ContentParts = AssetManager.OwnPackage };

    [Fact]
    public void An_installation_that_was_cut_off_is_made_anew_and_then_left_alone()
    {
        using var game = new PlayedGame(options: Shipped);
        game.WaitUntil(() => PatchProgress() > 0.1f, "the patch to be under way");
        Assert.True(AssetManager.Instance.CheckPatchFlagFile());

        game.Restart();
        Assert.False(AssetManager.Instance.CheckPatchFlagFile());
        Assert.True(AssetManager.Instance.UseAssetBundles && GameResourceHolder.ValidInstance());

        game.Restart(wait: false);
        var patched = false;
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
        game.StopServer();
        game.StartServer();

        game.Run("""tap "Quit" """);
        game.Loop.Step(60);

        Assert.True(Window.QuitAsked);
        Assert.Equal("Boot", GameFlowController.Instance.GameFlowStage);
    }

    static float PatchProgress() =>
        SplashScreen.CachedInstance.Alive?.GetCurrentProgress(SplashScreen.ProgressStage.PatchUpdate) ?? 0;
}
