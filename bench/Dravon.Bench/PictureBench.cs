using System.Diagnostics;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>What a picture of the played game costs a machine without a graphics card, at each rung of its ladder.</summary>
static class PictureBench
{
    const int Width = 1280, Height = 720;

    const int WarmTurns = 1, Turns = 6, StepsATurn = 12, StepsToSettle = 3;

    [Measurement("pictures")]
    static void Measure(string mission = "isle05")
    {
        GameTypes.Register();
        var options = SoakGame.AsShipped with { PictureSize = (Width, Height) };
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, pictures: true, options: options);
        Quality.Render = RenderProfile.Software;
        UIGame.Instance.IdleTimeout = float.PositiveInfinity;
        game.Driver.Wait(3);
        Report(game.Loop, "home", () => { });

        game.StartMission(mission);
        game.WaitForFight();
        var player = new FairPlayer();
        Report(game.Loop, "fight", player.Step);
    }

    /// <summary>The rungs take turns, so that each gets the same share of every kind of moment.</summary>
    static void Report(LoopSession loop, string place, Action play)
    {
        var rungs = Quality.Ladder.Length;
        var (all, own, clock) = (new List<double>[rungs], new List<double>[rungs], new List<double>[rungs]);
        for (var rung = 0; rung < rungs; rung++)
            (all[rung], own[rung], clock[rung]) = ([], [], []);

        loop.StepsPerPicture = 1;
        for (var turn = 0; turn < (WarmTurns + Turns) * rungs; turn++)
        {
            var rung = Quality.Rung = turn % rungs;
            for (var step = 0; step < StepsATurn; step++)
            {
                play();
                var (cores, thread, start) = (Environment.CpuUsage.TotalTime, Probe.ThreadNs(), Stopwatch.GetTimestamp());
                loop.Step();
                GraphicsDevice.Current!.Gl.Finish();
                if (turn < WarmTurns * rungs || step < StepsToSettle)
                    continue;

                all[rung].Add((Environment.CpuUsage.TotalTime - cores).TotalMilliseconds);
                own[rung].Add((Probe.ThreadNs() - thread) / 1e6);
                clock[rung].Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            }
        }

        for (var rung = 0; rung < rungs; rung++)
        {
            Probe.Report($"{place}_{rung}_ms", Probe.Median(all[rung]));
            Probe.Report($"{place}_{rung}_own_ms", Probe.Median(own[rung]));
            Probe.Report($"{place}_{rung}_clock_ms", Probe.Median(clock[rung]));
            Quality.Rung = rung;
            loop.Screenshot(Path.Combine(Repository.Pictures, $"{place}-{rung}.png"));
        }

        loop.StepsPerPicture = 0;
        Quality.Rung = 0;
    }
}
