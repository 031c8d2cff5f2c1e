/*
 * Follows a level from the start of its loading to its exit, by a normal end, by a restart or by a
 * failure at any stage between. Each test drives a PlayedGame: it starts a mission, ends it
 * through LevelController or ServerErrorHandler, and waits for the front end. What must not
 * outlive a level is planted by Litter, while SceneNames and CountObjects describe the world
 * before and after, so that leftovers show as a difference. Many checks also require that the game
 * has reported no problems.
 */
using Dravon.Server;
using Mode = Dravon.LevelController.Mode;
using Reason = Dravon.LevelController.LevelExitReason;

namespace Dravon.Game.Tests;

public sealed class LevelTests
{
    /// <summary>
    /// The order matters: the list of events heard is compared with this one as a whole, so a
    /// missing, repeated or early event fails the test.
    /// </summary>
    static readonly string[] LevelEvents =
    [
        "OnLevelLoadBegin", "OnSceneReady", "OnLevelLoadFinalised", "OnLevelReady", "OnLevelAwake",
        "OnStartLevelExit", "OnLevelExit",
    ];

    [Fact]
    public void A_level_tells_of_its_life_in_order()
    {
        using var game = PlayedGame.Start(pictures: true);
        List<string> heard = [];
        foreach (var name in LevelEvents)
            EventManager.AddListener(name, (_, _) => heard.Add(name));

        // Not waiting for the mission leaves the loading screen up, so that its title animation
        // can be awaited and pictured.
        game.StartMission(wait: false);
        game.WaitUntil(() => SceneObject.Named("titleCamera") != null, "the title's animation");
        game.Run("""
            wait 0.2
            screenshot loading-title.png
            """);
        game.WaitForMission();
        // The level lowers the shader detail to 200, and the front end must have it back at 1000
        // after the exit.
        Assert.Equal(200, Shader.MaxDetail);

        LevelController.QuitGame();
        game.WaitUntil(() => !LevelController.LevelRunning, "the exit");
        Assert.Equal(LevelEvents, heard);

        game.WaitForFrontEnd();
        Assert.Equal((1, 1000), (GameFlow.GameCycleCount(), Shader.MaxDetail));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Nothing_of_a_level_is_left_however_it_ends()
    {
        (Reason Reason, Mode Closing)[] ends =
        [
            (Reason.GameQuit, Mode.Quit), (Reason.MissionComplete, Mode.MissionComplete),
            (Reason.MissionFail_targets, Mode.GameOver), (Reason.MissionProgress_raid, Mode.MissionComplete),
            (Reason.MissionFail_timeOut, Mode.GameOver), (Reason.GameQuit, Mode.Quit),
        ];
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        var scenes = SceneNames();
        // Stays null until the first raid is over. That round sets the number, and the five later
        // ones must end with the same count, so whatever is loaded once and kept is not taken for
        // a leak.
        int? objects = null;

        foreach (var (reason, closing) in ends)
        {
            game.StartMission("isle01");
            var litter = Litter();
            // Each level is left while it is paused. The step lets the pause take hold, so the
            // exit has to run with the clock stopped and then set it going again.
            PauseManager.PauseGame(true);
            game.Loop.Step();

            LevelController.EndLevel(reason);
            // A second end in the same step must change nothing: the mode and the reason checked
            // below are those of the first call.
            LevelController.EndLevel(Reason.MissionFail);
            Assert.Equal((closing, reason), (LevelController.CurrentMode, LevelController.Instance.ExitReason));
            game.LeaveResults();

            // The array still refers to the pieces, but a destroyed engine object compares equal
            // to null, which is what is tested here.
            Assert.All(litter, piece => Assert.True(piece == null));
            Assert.Equal((1, false), (Clock.Scale, PauseManager.Instance.GamePaused));
            Assert.Equal(scenes, SceneNames());
            Assert.Equal(objects ??= CountObjects(), CountObjects());
        }

        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_level_can_be_left_at_any_step_of_its_loading(bool byRestart)
    {
        using var game = PlayedGame.Start();
        var scenes = SceneNames();

        // Eight rounds, with 0, 2, 4 and so on up to 14 steps between the appearance of the level
        // controller and the end, so that the exit meets different stages of the loading.
        for (var steps = 0; steps < 16; steps += 2)
        {
            game.StartMission(wait: false);
            game.WaitUntil(() => LevelController.ValidInstance(), "the level's scene");
            game.Loop.Step(steps);
            var litter = Litter();
            if (byRestart)
                ServerErrorHandler.ForceRestart();
            else
                LevelController.EndLevel(Reason.MissionFail);
            game.LeaveResults();

            Assert.All(litter, piece => Assert.True(piece == null));
            Assert.Equal(scenes, SceneNames());
        }

        // Only a restart counts as a new cycle of the shell, one for each of the eight rounds. A
        // failed mission leaves the count at 0.
        Assert.Equal(byRestart ? 8 : 0, GameFlow.ShellCycleCount());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_pause_in_the_step_of_a_restart_does_not_freeze_the_exit()
    {
        using var game = PlayedGame.Start();
        game.StartMission();

        // The pause would take hold only in the next step, after the restart has been asked for.
        // If it then stopped the clock for good, the wait for the front end would not be met.
        PauseManager.PauseGame(true);
        ServerErrorHandler.ForceRestart();

        game.WaitForFrontEnd();
    }

    [Fact]
    public void A_fault_at_the_end_of_a_raid_is_told_and_what_still_waits_does_not_hold_the_player_back()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01").TroopKillsOfColour.Clear(); // so that there is nothing to tell the server
        // The coroutine runs on the level controller and never ends, so the exit must not wait for
        // the level's coroutines to finish.
        LevelController.Instance.StartCoroutine(WaitForEver());

        LevelController.EndLevel(Reason.MissionComplete);
        game.WaitUntil(() => Window.Asking, "a word about it");
        // Answers the question about the fault. Only then is the level expected to go away.
        game.Driver.Back();

        game.WaitUntil(() => LevelController.CachedInstance == null, "the exit");
        game.WaitForFrontEnd();

        static IEnumerator<Wait?> WaitForEver()
        {
            yield return Wait.While(() => true);
        }
    }

    [Fact]
    public void A_restart_before_the_level_exists_is_not_lost()
    {
        using var game = PlayedGame.Start();
        game.StartMission(wait: false);

        ServerErrorHandler.ForceRestart();
        game.WaitForFrontEnd();

        // The shell has gone round once and the game not at all, so the restart replaced the
        // mission instead of following it.
        Assert.Equal((1, 0), (GameFlow.ShellCycleCount(), GameFlow.GameCycleCount()));
    }

    [Fact]
    public void A_level_whose_loading_gets_nowhere_is_told_and_leads_back_to_the_front_end()
    {
        using var overlay = new TempFolder();
        var folder = Directory.CreateDirectory(Path.Combine(overlay.Path, "Assets/Scenes/Mission")).FullName;
        // The overlay holds a scene with the name of the mission shell but with nothing in it
        // except a bare LevelController. The loading therefore begins and finds nothing to go on
        // with.
        File.WriteAllText(Path.Combine(folder, "LVL_MissionShell.scene"), """
            <Scene name="LVL_MissionShell">
              <SceneRoot name="LVL_MissionShell"><Component type="LevelController" /></SceneRoot>
            </Scene>
            """);
        using var game = new PlayedGame(options: new() { Content = [Repository.Content, overlay.Path] });
        game.WaitForFrontEnd();

        game.StartMission(wait: false);
        game.Run("""tap "Restart" """);
        game.WaitForFrontEnd();

        Assert.Equal(["The level could not be loaded."], game.Problems);
    }

    [Fact]
    public void The_loading_pictures_take_turns_and_stay_on_the_last()
    {
        using var game = PlayedGame.Start();

        // A, B and C each lead to the next key, D is the last and stays, and the unknown Z begins
        // again at A.
        Assert.Equal(
            ["B", "C", "D", "D", "A"], ((string[])["A", "B", "C", "D", "Z"]).Select(LoadingScreen.Instance.NextScreenKey));
    }

    /// <summary>An enemy, a pooled thing in use and one that is idle.</summary>
    static SceneObject?[] Litter()
    {
        var template = SceneObject.NewTemplate("Shot");
        template.Add<PoolObject>();
        var pools = SceneManager.ObjectPools!;
        // Both shots come from the same pool. The second goes back below, and Destroy must return
        // true for it, so that one is idle while the other is in use.
        SceneObject?[] litter = [new("Guard"), pools.Instantiate(template), pools.Instantiate(template)];
        SceneManager.AddToPartition(litter[0]!, PartitionID.Enemy);
        SceneManager.AddToPartition(litter[1]!, PartitionID.VFX);
        Assert.True(pools.Destroy(litter[2]));
        return litter;
    }

    /// <summary>The front end loads its screens as they are needed, and a win opens new islands on its map.</summary>
    static bool IsCounted(string scene) => !scene.HasPrefix("MenuScene_");

    /// <summary>
    /// Sorted, so that two lists can be compared whatever the order in which the scenes were added.
    /// </summary>
    static string[] SceneNames() => [.. Scene.Added.Select(scene => scene.Name).Where(IsCounted).Order()];

    /// <summary>
    /// Counts transforms to count objects, and leaves out whatever sits below a root with a menu
    /// scene's name.
    /// </summary>
    static int CountObjects() => SceneObject.All<Transform>().Count(part => IsCounted(part.Root.Name));
}
