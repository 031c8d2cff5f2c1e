/*
 * Breaks into the home screen with lost connections, long absences, restarts, dialogs and released
 * resources, and checks that it comes back. The tests stop and start the game's server, move its
 * time on with Pass and then wait for the headquarters. Where the game has to begin afresh, a test
 * keeps the old MenuController and waits until it compares equal to null, since the building alone
 * could still belong to the old screen.
 */
namespace Dravon.Game.Tests;

/// <summary>What can come between a player and the home screen, and how the screen comes back.</summary>
public sealed class InterruptionTests
{
    static MenuController Menu => MenuController.Instance;

    [Theory]
    [InlineData(0)]
    [InlineData(1)] // a command fails before the connection is missed
    [InlineData(2)] // it fails while the player is being told
    public void A_lost_connection_holds_the_screen_until_the_server_is_back(int commandAt)
    {
        using var game = PlayedGame.Start(pictures: commandAt == 0);
        MetaConstsManager.MetaConsts.ProcessConnectivity = true;
        // Without a command there is no answer to wait for, so that case counts as answered from
        // the start.
        var answered = commandAt == 0;
        game.StopServer();

        SendIf(commandAt == 1);
        game.Pass(TimeSpan.FromSeconds(31));
        game.WaitUntil(() => Window.Asking && ServerErrorHandler.ConnectivityErrorOpen, "the question");
        SendIf(commandAt == 2);
        game.Run("wait 0.6\nscreenshot home-no-connection.png");
        Assert.True(Menu.UIHelper.FaderActive && !MenuController.IsFreeForInput);

        game.StartServer();
        // A failed command and the lost connection may each ask their own question, so up to three
        // are answered with the back key, with time for the next to appear.
        for (var i = 0; i < 3; i++)
        {
            if (Window.Asking)
                game.Driver.Back();
            game.Driver.Wait(1.5f);
        }

        Assert.True(answered && game.Driver.Sees("Building:HQ"));
        Assert.False(Menu.UIHelper.FaderActive || Window.Asking);

        // Sends a command that cannot succeed yet and waits for the offer to try again. The
        // callback sets answered only later, when the command gets through to the server.
        void SendIf(bool due)
        {
            if (!due)
                return;

            game.Profile.RequestProfile(failed => answered = !failed);
            game.WaitUntil(() => ServerErrorHandler.DialogOpen, "the offer to try again");
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void After_a_long_absence_the_game_starts_afresh_and_says_so_if_it_was_in_sight(bool minimised)
    {
        using var game = PlayedGame.Start(pictures: !minimised);
        var old = Menu;
        game.Run("wait 1\nback\nwait 1");

        game.Loop.Pause(minimised);
        // One second more than the limit of 300 that is set next.
        game.Pass(TimeSpan.FromSeconds(301));
        MetaConstsManager.MetaConsts.InactivityTimeOutSeconds = 300; // only now: a minimised game takes no steps
        game.Loop.Pause(false);
        if (!minimised)
            game.Run("wait 1\nscreenshot home-inactivity.png\ntap \"Continue\"");

        // The variable is never assigned again, so this turns true only when the controller's own
        // comparison reports it as gone.
        game.WaitUntil(() => old == null, "the exit", seconds: 10);
        game.Driver.WaitFor("Building:HQ");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_restart_neither_waits_for_a_dead_server_nor_yields_to_a_late_change_of_screen()
    {
        using var game = HomeScreen.Open();
        var old = Menu;
        game.StopServer();
        game.Profile.RequestProfile(_ => { });
        var pier = LevelBuilder.Instance.Route!.Piers![0];
        // Leaves a second piece of work open beside the request for the profile, both without a
        // server to answer them.
        RouteCommitManager.Instance.AddRequest(pier.ID, [pier.Location], isRBaseRoute: false);

        game.WaitUntil(() => Window.Asking, "the offer to try again");
        game.Driver.Tap("Restart");
        // Comes after the restart has been chosen and must not replace it.
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.StartServer();

        // Two seconds are too few to sit out a dead server, so a restart that waited for one would
        // fail here.
        game.WaitUntil(() => old == null, "the exit", seconds: 2);
        game.Driver.WaitFor("Building:HQ");
    }

    [Fact]
    public void The_player_can_leave_at_once_and_without_a_server()
    {
        using var game = HomeScreen.Open();
        game.StopServer();

        game.Driver.Back();

        // No wait stands before this: the dialog has to be open as soon as back is pressed.
        Assert.True(ModalQuitDialog.FetchDialog()!.IsOpen);
        game.Run("""tap "Button: Quit" """);
        Assert.True(Window.QuitAsked);
    }

    [Fact]
    public void Who_leaves_hears_of_builders_without_work()
    {
        using var game = HomeScreen.Open(HomeScreen.Grow);
        var free = game.Profile.BuildersAvailable();

        Assert.EndsWith($"{free}", Farewell());
        // Each round gives one builder work. The building chosen before is under construction by
        // then, so Idle finds another one, and Grow's mine, vault and sprinkler all fit its
        // beginning "buildingG".
        for (; free > 0; free--)
            game.Succeed(done => game.Profile.RequestLevelUp(Idle(), 1, immediate: false, done));
        Assert.Equal(TextManager.Msg("QUITDIALOG_Prompt"), Farewell());

        string Farewell()
        {
            game.Driver.Back();
            game.Run("""
                wait for "Button: No"
                tap "Button: No"
                wait 1
                """);
            // The dialog has been answered by now, so its text is read from a screen that may be
            // inactive, which Find allows.
            return HomeScreen.Find<UITextBlock>("UIRoot:QuitDialog", "TextBlock:Prompt").Text!;
        }

        MetaID Idle() => game.Player.Owned.First(card =>
            card.FID!.StartsWith("buildingG", StringComparison.Ordinal) && !card.UnderConstruction()).IID;
    }

    [Fact]
    public void Two_dialogs_that_wait_for_the_same_scene_both_get_it()
    {
        using var game = HomeScreen.Open();
        // Takes the scene of the dialogs away, so that the next call for one has to wait until it
        // is loaded.
        Menu.StartCoroutine(Menu.ModeController.UnloadScenesAndModes(["Dialogs"]));
        game.WaitForFrontEnd();

        // The calls come one step apart, so that later ones arrive while the first may still be
        // waiting.
        for (var i = 0; i < 6; i++)
        {
            ModalQuitDialog.InvokeAsync();
            game.Loop.Step();
        }

        // However many calls were made, a single No must lead back to the island.
        game.Run("""
            wait for "Button: No"
            wait 1
            tap "Button: No"
            wait for "Building:HQ"
            """);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_interface_looks_the_same_after_it_has_made_room_for_a_video()
    {
        using var game = PlayedGame.Start(pictures: true);
        game.Run("wait 1\nback\nwait 1");
        // Taken with the quit dialog open, so that the same button can be compared after the
        // resources are back.
        var before = QuitButtonColour();

        Menu.DumpResources();
        game.Driver.Wait(0.2f);
        Menu.RestoreResources();
        game.Run("screenshot atlases-restored.png");

        Assert.Equal(before, QuitButtonColour());
        game.Run("""
            tap "Button: No"
            tap "Button: Squad"
            wait 0.5
            screenshot atlases-restored-hidden.png
            """);
        Assert.Empty(game.Problems);

        Colour QuitButtonColour()
        {
            var button = Driver.Locate!("Button: Quit")!.Value;
            // Reads one pixel of the button, 15 in from its left edge and at half its height.
            return game.Loop.Picture().GetPixel((int)button.X + 15, (int)button.Center.Y);
        }
    }

    [Fact]
    public void A_member_of_a_cartel_comes_home_too()
    {
        using var game = PlayedGame.Start(player => player.Record.CartelUID = new MetaID("77"), pictures: true);

        game.Run("""
            wait for "Building:HQ"
            screenshot home-cartel.png
            """);

        // Shows that the membership has really been taken up, so that the screen did not just come
        // up as for a player without a cartel.
        Assert.True(CartelHelpers.GetIsPlayerCartelValid());
        Assert.Empty(game.Problems);
    }
}
