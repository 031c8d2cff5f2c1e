using Dravon.ContentTool;
using Dravon.Desktop;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>A full island with its labels at rest, and the worst step while each of its dialogs opens.</summary>
static class BuildingBench
{
    const int WarmSteps = 300, CountedSteps = 600;

    [Measurement("building")]
    static void Building()
    {
        ContentBuild.Run(Workbench.Content, Repository.Patches);
        using var bench = new Workbench();
        var command = new CommandLine { Home = Workbench.Root };
        using var loop = GameLoop.Headless(command.LoopOptions(bench.Folder) with { Display = Display.Offscreen });
        using var server =
            new HomeServer(command.ServerSettings(bench.Folder) with { PatchFolder = Repository.Patches });
        var driver = new Driver(loop);
        EventManager.AddListener("OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
        driver.WaitFor("Building:HQ", seconds: 120);
        server.Server!.Game.Edit(ProfileManager.Instance.GetUID(), PreparedPlayers.Veteran);
        ServerErrorHandler.ForceRestart();
        driver.WaitUntil(() => !GameFlowController.ForceRestart, "the restart");
        driver.WaitFor("Building:GoldMine", seconds: 120);
        UIGame.Instance.IdleTimeout = float.PositiveInfinity;
        driver.Wait((float)WarmSteps / Clock.Rate);

        var steps = new List<double>(CountedSteps);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        while (steps.Count < CountedSteps)
            steps.Add(Microseconds(() => { }, loop));
        Probe.Report("rest_alloc_bytes", (double)(GC.GetAllocatedBytesForCurrentThread() - allocated) / CountedSteps);
        Probe.Report("rest_step_us", Probe.Median(steps));

        driver.Tap("Building:HQ");
        (string Name, Action Open)[] dialogs =
        [
            ("info", UIInfoDialog.Show), ("upgrade", UIUpgradeDialog.Show),
            ("builders", () => UIBuildersDialog.Show(false, null, null)), ("build_menu", UIBuildDialog.Show),
        ];
        foreach (var round in (string[])["first", "again"])
        {
            foreach (var (name, open) in dialogs)
            {
                driver.Wait(1);
                var worst = Microseconds(open, loop);
                for (var step = 0; step < Clock.Rate; step++)
                    worst = Math.Max(worst, Microseconds(() => { }, loop));
                Probe.Report($"{name}_worst_step_us", worst, round);
                driver.Back();
            }
        }
    }

    static double Microseconds(Action before, LoopSession loop)
    {
        var start = Probe.ThreadNs();
        before();
        loop.Step();
        return (Probe.ThreadNs() - start) / 1e3;
    }
}
