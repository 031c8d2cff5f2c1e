using Dravon.Server;

namespace Dravon.Bench;

/// <summary>The board of the best two hundred captains opens, is scrolled through, and turns to the next.</summary>
static class BoardBench
{
    const int Rounds = 3, OpeningSteps = 240, ScrollSteps = 300, RestSteps = 120;

    [Measurement("boards")]
    static void Boards()
    {
        using var game = new PreparedGame(PreparedPlayers.Captain);
        var (loop, driver) = (game.Loop, game.Driver);
        GameLoop.EvensSteps = true;
        for (var round = 0; round < Rounds; round++)
        {
            driver.Tap("Button: Leaderboards");
            driver.Tap("Button: Tab My League");
            driver.Wait(1);
            Measure("open", round, OpeningSteps, Tap("Button: Tab Top Players"));

            var list = MenuController.FindUIElement("Grid: Page Top Players")!.Host.Need<UIScrollViewer>("ScrollViewer");
            Measure("scroll", round, ScrollSteps, _ => list.ScrollByWheel(-1));
            Measure("turn", round, RestSteps, Tap("Button: Sort Next"));

            var allocated = GC.GetAllocatedBytesForCurrentThread();
            loop.Step(RestSteps);
            allocated = GC.GetAllocatedBytesForCurrentThread() - allocated;
            Probe.Report("rest_alloc_bytes", allocated / RestSteps, $"round {round}");
            driver.Tap("Button: Home");
        }

        static Action<int> Tap(string name)
        {
            var at = Driver.Locate!(name)!.Value.Center;
            return step =>
            {
                if (step < 3)
                    Input.SimulateFinger(0, at, down: step < 2);
            };
        }

        void Measure(string what, int round, int count, Action<int> before)
        {
            List<double> steps = [];
            for (var step = 0; step < count; step++)
            {
                before(step);
                var start = Probe.ThreadNs();
                loop.Step();
                steps.Add((Probe.ThreadNs() - start) / 1e3);
            }

            Probe.Report($"{what}_median_us", Probe.Quantile(steps, 0.5), $"round {round}");
            Probe.Report($"{what}_worst_us", steps.Max(), $"round {round}, step {steps.IndexOf(steps.Max())}");
        }
    }
}
