using Dravon.Desktop;
using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>
/// The game as it is shipped, in its window, on the way from home over the map through a raid and back: the worst steps
/// of each leg.
/// </summary>
/// <remarks>It takes its content from the game that ./play has built.</remarks>
static class JourneyBench
{
    const int WorstTold = 10;

    static readonly List<StepCost> Steps = [];

    static string leg = "";

    [Measurement("journey")]
    public static void Travel()
    {
        var data = Environment.GetEnvironmentVariable("DATA") ?? Path.Combine(Repository.Root, "artifacts", "bench-data");
        GameProgram.Run(new() { Home = HomeBench.Game, Data = data }, () =>
        {
            EventManager.AddListener("OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
            var watcher = new SceneObject("Bench");
            watcher.KeepForever();
            watcher.Add<Watcher>();
        });
    }

    sealed class Watcher : Script
    {
        const int SecondsAtHome = 8;

        static bool Touchable => UIGame.Instance.Alive is { ActiveAndEnabled: true }
            && UIManager.Instance.ProcessControlEvents && TransitionManager.ScreenIsClear;

        readonly FairPlayer player = new();
        readonly CompilerWatch? watch = CompilerWatch.IfAsked();
        StepCost began;

        protected override void OnStarted() => Run(Measure());

        protected override void OnStep()
        {
            var now = StepCost.Now();
            if (leg.Length > 0)
                Steps.Add(now - began);
            began = now;
            if (leg == "raid")
                player.Step();
        }

        Steps Measure()
        {
            yield return Wait.While(() => !Touchable);
            Begin("arriving");
            yield return Wait.Seconds(SecondsAtHome);
            watch?.Begin();
            foreach (var mode in (MenuController.MenuModes[])
                [MenuModes.Squad, MenuModes.MainMenu, MenuModes.Archipelago, MenuModes.MainMenu, MenuModes.Archipelago])
            {
                Begin($"to {mode}");
                MenuController.SetMode(mode);
                yield return Wait.Seconds(1);
                yield return Wait.While(() => !PlayedGame.FrontEndIsOpen);
                yield return Wait.Seconds(2);
            }

            Begin("");
            var missions = MissionManager.Instance;
            var uid = Environment.GetEnvironmentVariable("MISSION") ?? "tut1";
            foreach (var request in (Action<string, ServerDataManager.ServerResponseDel>[])
                [missions.RequestStartMission, missions.RequestProceedMission])
            {
                var answer = new ServerWait();
                request(uid, answer.Done);
                yield return answer;
            }

            MenuController.SetMode(MenuModes.Exit);
            yield return Wait.While(() => !LevelController.LevelAwake);
            Begin("raid");
            yield return Wait.While(() => !LevelController.LevelExiting);
            Begin("result");
            yield return Wait.Seconds(12);
            Begin("back");
            while (!PlayedGame.FrontEndIsOpen)
            {
                if (LevelController.LevelExiting && LevelController.Instance.ExitResponseValid)
                    LevelController.SetMode(LevelController.Mode.Exit);
                ModalCardRewardDialog.ForceDismissDialog();
                yield return Wait.Frame;
            }

            yield return Wait.Seconds(2);
            Begin("");
            watch?.Write();
            Window.Quit();
        }

        void Begin(string next)
        {
            if (leg.Length > 0)
            {
                var worst = Steps.OrderByDescending(step => step.Ms).Take(WorstTold).ToList();
                Probe.Report("worst_step_ms", worst[0].Ms, leg);
                Probe.Report("slow_steps", Steps.Count(step => step.Ms > 16), leg);
                Console.Error.WriteLine($"{leg}: {Steps.Count} steps\n{string.Join('\n', worst)}");
            }

            Steps.Clear();
            leg = next;
            began = StepCost.Now(); // the game is not to blame for this report
        }
    }
}
