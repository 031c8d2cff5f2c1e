/*
 * Breaks off the game at awkward moments, such as during the boot, in a raid, in slow motion or
 * with questions open, and checks that it finds its way back. The usual path is to stop the server
 * or spoil the session, restart through ServerErrorHandler or a dialog's button, start the server
 * again and wait for the front end or the first raid. A new PlayedGame is caught while still
 * booting, whereas PlayedGame.Start is used where the game should already be running. Counts of
 * boots and shell cycles tell a resumed pass from a new one.
 */
using System.Runtime.CompilerServices;
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class RestartTests
{
    [Fact]
    public void A_boot_without_a_server_says_so_and_goes_on_when_it_comes()
    {
        using var game = new PlayedGame(pictures: true);
        game.StopServer();

        game.Run("""
            wait for "Try again"
            screenshot boot-no-server.png
            """);
        Assert.Contains("server", Window.QuestionText);

        game.StartServer();
        game.Run("""tap "Try again" """);
        game.WaitForFrontEnd();
        // Trying again goes on with the same boot. A second count would mean that it had begun
        // anew.
        Assert.Equal(1, GameFlowController.Instance.FlowStageCount("Boot"));
    }

    [Fact]
    public void A_login_that_is_given_up_is_followed_by_another_pass()
    {
        using var game = new PlayedGame();
        var passes = 0;
        EventManager.AddListener("OnBeginBootFlow", (_, _) => passes++);
        game.StopServer();

        game.Run("""tap "Restart" """);
        game.StartServer();
        game.WaitForFrontEnd();

        // A restart during the login runs the boot flow twice but does not count as a cycle of the
        // shell.
        Assert.Equal((2, 0), (passes, GameFlow.ShellCycleCount()));
    }

    [Fact]
    public void A_boot_whose_command_waits_behind_one_that_is_given_up_begins_anew()
    {
        using var game = new PlayedGame();
        var passes = 0;
        EventManager.AddListener("OnBeginBootFlow", (_, _) => passes++);
        EventManager.AddListener("OnBootResourcesLoaded", (_, _) =>
        {
            // The event comes again in the second pass, which has to find the server running.
            // Without this guard it would be stopped once more.
            if (passes > 1)
                return;

            game.StopServer();
            // With the server gone this request cannot be answered, so the boot's own command has
            // to queue behind it.
            game.Profile.RequestServerTime();
        });

        game.WaitUntil(() => Window.Asking, "the offer to try again");
        game.StartServer();
        game.Run("""tap "Restart" """);

        game.WaitForFrontEnd();
        Assert.Equal(2, passes);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)] // as after a long absence
    public void A_restart_takes_back_the_questions_of_the_screens_that_it_leaves(bool chosen)
    {
        using var game = PlayedGame.Start();
        game.StopServer();
        game.Profile.RequestServerTime();
        game.WaitUntil(() => Window.Asking, "the offer to try again");
        // Adds a second question to the offer already open. The restart must withdraw it without
        // calling its answer, since the callback fails the test.
        Window.Ask("Reminders", "May I remind you?", ["No", "Yes"], _ => Assert.Fail("Nobody waits for the answer."));

        if (chosen)
            game.Driver.Tap("Restart");
        else
            ServerErrorHandler.SilentRestart();
        // Checked before the server is back, so the questions must go with the restart itself and
        // not with a later login.
        Assert.False(Window.Asking || ServerErrorHandler.DialogOpen);

        game.StartServer();
        game.WaitForFrontEnd();
        Assert.Null(game.FindDisagreement());
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    public void A_restart_in_the_last_steps_of_a_boot_is_not_forgotten(int steps)
    {
        using var game = new PlayedGame();
        var booted = false;
        Log.Line += Listen;
        game.WaitUntil(() => booted, "the end of the boot");
        Log.Line -= Listen;

        // With 0 or 1 steps after the log line, the restart falls into the short time between the
        // end of the boot and the opening of the front end.
        game.Loop.Step(steps);
        Restart(game);

        // Once set, the flag stays set, whatever lines follow.
        void Listen(string text, string stack, LogKind kind) => booted |= text.Contains("Boot Loop Complete");
    }

    [Fact]
    public void A_restart_ends_in_the_front_end_at_whatever_moment_it_comes()
    {
        using var game = PlayedGame.Start();
        var objects = SceneObject.All<Transform>().Length;

        // From the logo, over the login and the loading screen, into the first screen.
        for (var steps = 20; steps < 200; steps += 15)
        {
            ServerErrorHandler.ForceRestart();
            game.WaitUntil(() => SplashScreen.ValidInstance(), "the splash screen");
            // The second restart comes 50 steps after the splash screen in the first round and 215
            // in the twelfth, 15 later each time.
            game.Loop.Step(steps + 30);
            ServerErrorHandler.ForceRestart();
            game.WaitUntil(() => PlayedGame.FrontEndIsOpen, $"the front end after a restart at step {steps}");
        }

        Assert.Empty(game.Problems);
        // Twelve rounds make 24 restarts, so a single object left behind by each would exceed the
        // allowance of 20.
        Assert.InRange(SceneObject.All<Transform>().Length, objects, objects + 20);
    }

    /// <summary>The first raid comes before the menus, which would tell of the error.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_session_that_is_lost_during_the_first_raid_leads_to_another_one(bool onResults)
    {
        using var game = PlayedGame.Start(tutorial: true);
        if (onResults)
        {
            // Losing the squad leads to the results screen, so that the error is met there instead
            // of in the fight.
            SquadController.Instance.KillSquad();
            game.Run("wait for \"Button:Continue\"\nwait 2");
        }

        // Puts the message nonce out of step, so that the session fails at the next request, which
        // is the heartbeat below.
        game.Transport.SetMsgNonce(-5);
        game.Profile.RequestPvPHeartBeat(); // and nobody waits for its answer
        if (onResults)
            game.Driver.Tap("Button:Continue");

        game.WaitUntil(() => Window.Asking, "the error", seconds: 90);
        game.Driver.Back();
        // The old raid has to close first, or the wait for a mission would be met by the one still
        // open.
        game.WaitUntil(() => !PlayedGame.MissionIsOpen, "the restart");
        game.WaitForMission();
        Assert.Equal(2, GameFlowController.Instance.FlowStageCount("PlayTutorial"));
    }

    [Fact]
    public void A_restart_out_of_slow_motion_is_quick_and_comes_back_at_full_speed()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        game.WaitForFight();
        game.Run("press 0.5 0.2\nwait 1.5\nrelease");
        // Makes sure that the restart really begins at a twentieth of full speed.
        game.WaitUntil(() => Clock.Scale == 0.05f, "slow motion");

        ServerErrorHandler.ForceRestart();
        // The limit is short on purpose: a second of scaled time lasts twenty at this speed, so an
        // exit that waited on the slowed clock would miss it.
        game.WaitUntil(() => !LevelController.LevelRunning, "the exit", seconds: 3);
        Assert.Equal(1, Clock.Scale);
    }

    [Fact]
    public void A_restart_just_before_a_clip_leaves_the_sound_on()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        MenuController.Instance.PlayUIAdMovie(MenuMode_Helpers.AdZoneIDXP, done => done(false), _ => { });

        // No step lies between the request for the clip and the restart. The music must not stay
        // paused for a clip that the restart overtook.
        Restart(game);
        Assert.False(Audio.Group("Group_Music").Paused);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_restart_on_the_sea_map_leaves_the_home_island_its_haze()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        var haze = Atmosphere.FogDensity;
        game.OnTheMap();

        Restart(game);
        // Without this check the comparison below would also hold for an island that had no haze
        // at all.
        Assert.NotEqual(0, haze);
        Assert.Equal(haze, Atmosphere.FogDensity);
    }

    [Fact]
    public void A_first_win_that_waits_to_be_reported_does_not_disturb_the_login_after_a_restart()
    {
        using var game = PlayedGame.Start(tutorial: true);
        // Kept because Instance will refer to another level after the restart. The old one
        // compares equal to null once it is destroyed.
        var level = LevelController.Instance;
        game.StopServer();
        // This request waits for the stopped server, so the report of the win has to wait behind
        // it when the restart comes.
        game.Profile.RequestProfile(_ => { });
        game.WaitUntil(() => Window.Asking, "the offer to try again");

        LevelController.EndLevel(LevelController.LevelExitReason.MissionComplete);
        game.Run("""tap "Restart" """);
        game.StartServer();

        game.WaitUntil(() => level == null, "the exit");
        game.WaitForMission();
    }

    [Fact]
    public void Another_language_shows_after_the_shell_has_restarted_and_is_kept()
    {
        using var game = PlayedGame.Start();
        Assert.Equal(("Restart", "12,345"), Sample());

        LanguageManager.SetLanguageAndStore("German");
        // The first restart shows that the new language takes effect in the texts and in the
        // number format. The later game.Restart shows that the choice was stored.
        ServerErrorHandler.SilentRestart();
        game.WaitForFrontEnd();
        Assert.Equal(1, GameFlow.ShellCycleCount());
        Assert.Equal(("Neu starten", "12.345"), Sample());

        game.Restart();
        Assert.Equal(("Neu starten", "12.345"), Sample());

        static (string, string) Sample() =>
            (TextManager.Msg("LOADERR_BTN"), LanguageManager.FormatNumberForGameCulture(12345));
    }

    [Fact]
    public void Nothing_of_the_old_front_end_stays_in_memory()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Run("""
            tap "Button:Build"
            wait 1
            back
            wait 1
            tap "Building:GoldVault"
            wait 1
            tap "Button:Info"
            wait 1
            """);
        // Only weak references are kept, to the menu controller and the card catalogue, so the
        // test itself does not hold them in memory.
        var old = Old();

        ServerErrorHandler.ForceRestart();
        game.WaitUntil(() => SplashScreen.ValidInstance(), "the splash screen");
        game.WaitForFrontEnd();
        // Collects only after the new front end is open, when nothing should refer to the old one
        // any more.
        GC.Collect();

        Assert.DoesNotContain(old, each => each.IsAlive);

        // Inlined, the method could leave strong references in the test's own frame, and the
        // objects would then survive the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static WeakReference[] Old() => [new(MenuController.Instance), new(CardDefinitionManager.Instance.Catalog)];
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_planned_downtime_holds_the_boot_until_it_and_any_error_have_been_read(bool error)
    {
        using var game = new PlayedGame();
        game.WaitUntil(
            () => GameFlowController.LoadingServerData && game.Profile.ServerConnectData != null, "the status");
        // Replaces the server's answer while its data is still loading, before the boot gets as
        // far as announcing the downtime.
        game.Profile.ServerConnectData = new()
        {
            ScheduleDown = true,
            DownDateTime = new(Clock.UtcNow.AddMinutes(125.9)),
            UpDateTime = new(Clock.UtcNow.AddHours(3)),
        };

        game.Run("""
            wait for "OK"
            wait 5
            """);
        // The minutes are cut, not rounded: 125.9 reads as 125, and up to 54 seconds may pass
        // before the text is made without changing it.
        Assert.Contains("in 125 minutes", Window.QuestionText);
        Assert.Equal("Boot", GameFlowController.Instance.GameFlowStage);

        // Asks a second question while the first is open. Both must be answered before the boot
        // may go on.
        if (error)
            Window.Ask("Error", "Try again?", ["Yes"], _ => { });
        game.Run("""tap "OK" """);
        if (error)
            game.Run("""tap "Yes" """);
        game.WaitForFrontEnd();
    }

    [Fact]
    public void What_a_test_gives_its_player_is_there_when_the_front_end_opens()
    {
        using var game = PlayedGame.Start(player => player.Holds("commodityGem", 4321));

        Assert.Equal(4321, game.Player.Commodity("commodityGem"));
    }

    static void Restart(PlayedGame game)
    {
        ServerErrorHandler.ForceRestart();
        // Waits for the second boot first, since the old front end could still satisfy the wait
        // below. The exact count means that the game must have booted once before, so this works
        // only once for each game.
        game.WaitUntil(() => GameFlowController.Instance.FlowStageCount("Boot") == 2, "the second boot");
        game.WaitForFrontEnd();
    }
}
