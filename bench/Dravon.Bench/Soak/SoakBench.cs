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
        Probe.Report("heap_mb_an_hour", Sum("heap_kb") / 1024 / Sum("watched_hours"));
        foreach (var name in (string[])["textures", "buffers", "handles", "threads", "errors"])
            Probe.Report(name, Sum(name));
    }

    [Measurement("soak-game")]
    static void RunOne(int seconds = 55)
    {
        var clock = Stopwatch.StartNew();
        using var bench = new Workbench();
        using var game = new SoakGame(bench.Folder, Workbench.ReportSeed());

        // The first round fills the caches, however long it takes.
        do
            game.PlayRound();
        while (clock.Elapsed.TotalSeconds < seconds / 2.0);

        var first = new Census(game.Loop);
        List<long> weights = [Census.WeighHeap()];
        do
        {
            game.PlayRound();
            weights.Add(Census.WeighHeap());
        }
        while (clock.Elapsed.TotalSeconds < seconds - SecondsToEnd);

        var last = new Census(game.Loop);
        Probe.Report("hours", last.Hours);
        Probe.Report("watched_hours", last.Hours - first.Hours);
        Probe.Report("heap_kb", SteadyGrowth(weights) / 1024);
        last.ReportGrowthSince(first);
        Probe.Report("errors", game.Errors);
    }

    /// <summary>
    /// As if every round were like the middle half of them. The runtime's pools give back megabytes at moments of
    /// their own, which would hide a leak from a plain difference.
    /// </summary>
    static double SteadyGrowth(List<long> weights)
    {
        var changes = weights.Zip(weights.Skip(1), (before, after) => after - before).Order().ToArray();
        return changes[(changes.Length / 4)..^(changes.Length / 4)].Average() * changes.Length;
    }
}
