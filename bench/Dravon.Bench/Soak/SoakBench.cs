using System.Diagnostics;
using Dravon.ContentTool;

namespace Dravon.Bench;

/// <summary>Lets games play for hours of their own time, and looks whether anything piles up in them.</summary>
static class SoakBench
{
    const int SecondsToEnd = 3;

    /// <summary>Small pools, emptied at each collection: or they would give back megabytes all through the run.</summary>
    static readonly (string, string)[] Lean =
    [
        ("GALLIUM_NOOP", "1"), ("GALLIUM_THREAD", "0"), ("DOTNET_GCHighMemPercent", "1"),
        ("DOTNET_SYSTEM_BUFFERS_SHAREDARRAYPOOL_MAXPARTITIONCOUNT", "1"),
        ("DOTNET_SYSTEM_BUFFERS_SHAREDARRAYPOOL_MAXARRAYSPERPARTITION", "1"),
    ];

    [Measurement("soak")]
    static void Run(int seconds = 55)
    {
        var clock = Stopwatch.StartNew();
        var seed = Workbench.ReportSeed();
        ContentBuild.Run(Workbench.Content, Repository.Patches);

        var left = seconds - (int)clock.Elapsed.TotalSeconds;
        var figures = Games.RunSideBySide(Games.Most, seed, _ => ["soak-game", $"{left}"], Lean);
        double Sum(string name) => figures[name].Sum();

        Probe.Report("hours", Sum("hours"));
        Probe.Report("rounds", figures["rounds"].DefaultIfEmpty().Min());
        Probe.Report("heap_mb_an_hour", Sum("heap_kb") / 1024 / Sum("watched_hours"));
        foreach (var name in (string[])["textures", "pictures", "buffers", "handles", "threads", "errors"])
            Probe.Report(name, Sum(name));
    }

    [Measurement("soak-game")]
    static void RunOne(int seconds = 55)
    {
        var clock = Stopwatch.StartNew();
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        using var game = new SoakGame(seed);

        // The first rounds fill the caches, however long it takes.
        do
            game.PlayRound();
        while (clock.Elapsed.TotalSeconds < seconds / 2.0);

        List<Census> watched = [new(game.Loop)];
        do
        {
            game.PlayRound();
            watched.Add(new Census(game.Loop));
            Console.Error.WriteLine($"SEED={seed}, round {watched.Count}: {watched[^1]}");
        }
        while (clock.Elapsed.TotalSeconds < seconds - SecondsToEnd);

        // On a slow machine things are still used for the first time in the first of these, and stay.
        var settled = watched[Math.Min(watched.Count / 2, watched.Count - 2)..];
        Probe.Report("hours", watched[^1].Hours);
        Probe.Report("watched_hours", settled[^1].Hours - settled[0].Hours);
        Probe.Report("rounds", settled.Count);
        Census.ReportGrowth(settled);
        Probe.Report("errors", Games.Tell($"SEED={seed}", game.Errors));
    }
}
