using System.Diagnostics;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>The fair player on the last stage of a late island, with every step drawn.</summary>
static class RaidBench
{
    const string Mission = "isle12";

    const int WarmSteps = 600, MostSteps = 5400;

    [Measurement("raid")]
    static void Measure() => InRaid(Play);

    [Measurement("hud")]
    static void MeasureHud() => InRaid(PlayWithAndWithoutHud);

    static void InRaid(Action<LoopSession> play)
    {
        GameTypes.Register();
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Explorer(player);
                player.MissionStat(Mission).BeginStage(player.Data.Missions.Find(Mission)!.Stages.Count - 1);
            },
            pictures: true, options: SoakGame.AsShipped);
        game.StartMission(Mission);
        game.Driver.Wait(2);
        play(game.Loop);
    }

    static void Play(LoopSession loop)
    {
        var player = new FairPlayer();
        var (times, garbage) = (new List<double>(MostSteps), new List<double>(MostSteps));
        var frames = new List<double>(MostSteps);
        loop.StepsPerPicture = 1;
        for (var step = 0; step < MostSteps && !LevelController.LevelExiting; step++)
        {
            player.Step();
            var began = Stopwatch.GetTimestamp();
            var (start, allocated) = (Probe.ThreadNs(), GC.GetAllocatedBytesForCurrentThread());
            loop.Step();
            if (step < WarmSteps)
                continue;

            garbage.Add(GC.GetAllocatedBytesForCurrentThread() - allocated);
            times.Add((Probe.ThreadNs() - start) / 1e3);
            frames.Add(Stopwatch.GetElapsedTime(began).TotalMicroseconds);
        }

        Probe.Report("step_us", Probe.Median(times));
        Probe.Report("step_p99_us", Probe.Quantile(times, 0.99));
        Probe.Report("frame_us", Probe.Median(frames));
        Probe.Report("alloc_bytes", Probe.Median(garbage));
        Probe.Report("steps_with_garbage_percent", 100.0 * garbage.Count(bytes => bytes > 0) / garbage.Count);
    }

    /// <summary>The HUD is switched on and off by turns, so that both get the same share of every kind of moment.</summary>
    static void PlayWithAndWithoutHud(LoopSession loop)
    {
        const int StepsATurn = 10;
        var player = new FairPlayer();
        List<double>[] times = [[], []], garbage = [[], []];
        loop.StepsPerPicture = 1;
        for (var step = 0; step < MostSteps && !LevelController.LevelExiting; step++)
        {
            var on = step < WarmSteps ? 1 : step / StepsATurn % 2;
            HUD_UI2D.Registered.Alive?.Host.Active = on == 1;
            player.Step();
            var (start, allocated) = (Probe.ThreadNs(), GC.GetAllocatedBytesForCurrentThread());
            loop.Step();
            if (step < WarmSteps || step % StepsATurn == 0)
                continue;

            garbage[on].Add(GC.GetAllocatedBytesForCurrentThread() - allocated);
            times[on].Add((Probe.ThreadNs() - start) / 1e3);
        }

        Probe.Report("step_us", Probe.Median(times[1]) - Probe.Median(times[0]));
        Probe.Report("alloc_bytes", Probe.Median(garbage[1]) - Probe.Median(garbage[0]));
    }
}
