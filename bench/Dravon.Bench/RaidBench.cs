using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>The fair player on the last stage of a late island, with every step drawn.</summary>
static class RaidBench
{
    /// <summary>The soak's player of this number raids isle12.</summary>
    const int Seed = 3;

    const int WarmSteps = 600, MostSteps = 5400;

    [Measurement("raid")]
    static void Measure()
    {
        var folder = Directory.CreateTempSubdirectory("dravon-raid");
        using (var game = new SoakGame(folder.FullName, Seed))
            Play(game.Loop);
        folder.Delete(recursive: true);
    }

    static void Play(LoopSession loop)
    {
        var player = new FairPlayer();
        var (times, garbage) = (new List<double>(MostSteps), new List<double>(MostSteps));
        loop.StepsPerPicture = 1;
        for (var step = 0; step < MostSteps && !LevelController.LevelExiting; step++)
        {
            player.Step();
            var (start, allocated) = (Probe.ThreadNs(), GC.GetAllocatedBytesForCurrentThread());
            loop.Step();
            if (step < WarmSteps)
                continue;

            garbage.Add(GC.GetAllocatedBytesForCurrentThread() - allocated);
            times.Add((Probe.ThreadNs() - start) / 1e3);
        }

        Probe.Report("step_us", Probe.Median(times));
        Probe.Report("step_p99_us", Probe.Quantile(times, 0.99));
        Probe.Report("alloc_bytes", Probe.Median(garbage));
        Probe.Report("steps_with_garbage_percent", 100.0 * garbage.Count(bytes => bytes > 0) / garbage.Count);
    }
}
