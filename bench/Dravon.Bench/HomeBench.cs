using System.Diagnostics;
using Dravon.Desktop;

namespace Dravon.Bench;

/// <summary>The game as it is shipped, in its window: the way to the home island, and what the island costs.</summary>
/// <remarks>
/// It takes its content from the game that ./play has built. With GALLIUM_NOOP=1 GALLIUM_THREAD=0 the drawing calls
/// count and the rasterising does not.
/// </remarks>
static class HomeBench
{
    /// <summary>What belongs to the program that ./play has built.</summary>
    public static string Game => Path.Combine(Repository.Root, "artifacts", "game", "game");

    [Measurement("home")]
    public static void Home()
    {
        var data = Path.Combine(Repository.Root, "artifacts", "bench-data");
        GameProgram.Run(new() { Home = Game, Data = data }, () =>
        {
            EventManager.AddListener("OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
            var watcher = new SceneObject("Bench");
            watcher.KeepForever();
            watcher.Add<Watcher>();
        });
    }

    sealed class Watcher : Script
    {
        const int WarmSteps = 300, CountedSteps = 600, ScreenChanges = 5;

        static bool Touchable => UIGame.Instance.Alive is { ActiveAndEnabled: true }
            && UIManager.Instance.ProcessControlEvents && TransitionManager.ScreenIsClear;

        protected override void OnStarted() => Run(Measure());

        static Steps Measure()
        {
            var phases = new BootPhases();
            while (!Touchable && !Window.Asking)
            {
                phases.Step();
                yield return Wait.Frame;
            }

            phases.End();
            if (Window.Asking)
            {
                Console.Error.WriteLine($"The game did not start: {Window.QuestionText}");
                Window.Quit();
                yield break;
            }

            Probe.ReportStart();

            UIGame.Instance.IdleTimeout = float.PositiveInfinity;
            var steps = new List<double>(CountedSteps);
            yield return Wait.For(Record(steps, () => steps.Count < WarmSteps));

            steps.Clear();
            var resting = Record(steps, () => steps.Count < CountedSteps);
            var (wait, clock) = (Wait.For(resting), Stopwatch.StartNew());
            var allocated = GC.GetAllocatedBytesForCurrentThread();
            yield return wait;
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
            Probe.Report("steps_a_second", CountedSteps / clock.Elapsed.TotalSeconds);
            Probe.Report("rest_step_us", Probe.Median(steps));
            Probe.Report("rest_alloc_bytes", (double)allocated / CountedSteps);

            yield return Wait.For(OpenQuitDialog(steps));
            for (var change = 0; change < ScreenChanges; change++)
            {
                steps.Clear();
                MenuController.SetMode(MenuController.MenuModes.MainMenu);
                yield return Wait.For(Record(steps, () => !Touchable));
                Probe.Report("change_worst_step_us", steps.Max(), change == 0 ? "first" : "again");
            }

            yield return Wait.For(LoadRaid());
            Window.Quit();
        }

        /// <summary>From the order to attack until the landing begins.</summary>
        static Steps LoadRaid()
        {
            var (missions, clock) = (MissionManager.Instance, Stopwatch.StartNew());
            foreach (var request in (Action<string, ServerDataManager.ServerResponseDel>[])
                [missions.RequestStartMission, missions.RequestProceedMission])
            {
                var answer = new ServerWait();
                request("tut1", answer.Done);
                yield return answer;
            }

            MenuController.SetMode(MenuModes.Exit);
            yield return Wait.While(() => !LevelController.LevelAwake);
            Probe.Report("raid_load_ms", clock.Elapsed.TotalMilliseconds);
        }

        static Steps OpenQuitDialog(List<double> steps)
        {
            steps.Clear();
            Input.SimulateKey(Key.Escape, down: true);
            yield return Wait.For(Record(steps, () => steps.Count < Clock.Rate));
            Input.SimulateKey(Key.Escape, down: false);
            Probe.Report("quit_dialog_worst_step_us", steps.Max());
            ModalQuitDialog.ForceDismissDialog();
        }

        /// <summary>The main thread's processor time for each step, in microseconds.</summary>
        static Steps Record(List<double> steps, Func<bool> goOn)
        {
            do
            {
                var start = Probe.ThreadNs();
                yield return Wait.Frame;
                steps.Add((Probe.ThreadNs() - start) / 1e3);
            }
            while (goOn());
        }
    }
}
