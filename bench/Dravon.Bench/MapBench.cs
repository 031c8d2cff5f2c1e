using Dravon.Desktop;

namespace Dravon.Bench;

/// <summary>The sea map at rest, and the way from its attack button to the island under its clouds.</summary>
static class MapBench
{
    const int WarmSteps = 300, CountedSteps = 600, Attacks = 4;

    [Measurement("map")]
    static void Map()
    {
        GameTypes.Register();
        using var bench = new Workbench();
        using var loop = GameLoop.Headless(new()
        {
            Content = [Workbench.Content],
            DataFolder = bench.Folder,
            FirstScene = GameProgram.FirstScene,
            Display = Display.Offscreen,
        });
        using var server = new HomeServer(
            HomeServer.SettingsFor(bench.Folder, Workbench.Content) with { Clock = new SteppedTime() });
        _ = server.Server; // on a set clock nothing waits for its start
        loop.StepsPerPicture = 1;
        var driver = new Driver(loop);
        EventManager.AddListener("OnBeginBootFlow", (_, _) => TutorialEventManager.Instance.DebugNewTutorial = false);
        driver.WaitFor("Button: Map", seconds: 120);
        driver.Tap("Button: Map");
        driver.WaitFor("Plot:tut1");
        driver.Wait((float)WarmSteps / Clock.Rate);

        var steps = new List<double>(CountedSteps);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        while (steps.Count < CountedSteps)
        {
            var start = Probe.ThreadNs();
            loop.Step();
            steps.Add((Probe.ThreadNs() - start) / 1e3);
        }

        Probe.Report("rest_alloc_bytes", (double)(GC.GetAllocatedBytesForCurrentThread() - allocated) / CountedSteps);
        Probe.Report("rest_step_us", Probe.Median(steps));

        for (var attack = 0; attack < Attacks; attack++)
        {
            driver.Tap("Plot:tut1");
            driver.Wait(0.5f);
            driver.Tap("Button: Attack");
            Probe.Report("attack_to_island_ms", Until(loop, IslandStands), attack == 0 ? "first" : "again");
            driver.WaitFor("Button: Pier Info Tab");
            driver.Back();
            driver.WaitFor("Plot:tut1");
            driver.Wait(1);
        }
    }

    static bool IslandStands() => MenuController.GetMode() == MenuController.MenuModes.IslandInspector
        && MenuController.Instance.RawLogicMode<MenuMode_IslandInspector>()!.SelectedPier != null;

    /// <returns>Milliseconds as the player would wait them: no step is shorter than its turn.</returns>
    static double Until(LoopSession loop, Func<bool> done)
    {
        var waited = 0.0;
        while (!done())
        {
            var start = Probe.ThreadNs();
            loop.Step();
            waited += Math.Max((Probe.ThreadNs() - start) / 1e6, 1e3 / Clock.Rate);
        }

        return waited;
    }
}
