using System.Diagnostics;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>Lets a monkey loose on each of the prepared players.</summary>
static class MonkeyBench
{
    const int ActionsBetweenWaysHome = 120;
    const string Screen = "screen ";

    [Measurement("monkey")]
    static void Run(int seconds = 55)
    {
        var figures = Games.RunSideBySide(Games.Most, Workbench.ReportSeed(), _ => ["monkey-game", $"{seconds}"]);
        var screens = figures.Select(figure => figure.Key).Where(name => name.HasPrefix(Screen)).ToList();
        var missed = Gallery.AllRoots().Where(root => root.HasPrefix("UIRoot"))
            .Except(screens.Select(name => name[Screen.Length..]));
        Console.Error.WriteLine($"Never reached: {string.Join(", ", missed.Order())}");
        Probe.Report("actions", figures["actions"].Sum());
        Probe.Report("screens", screens.Count);
        Probe.Report("errors", figures["errors"].Sum());
        Probe.Report("stuck", figures["stuck"].Sum());
        Probe.Report("differing", figures["differing"].Sum());
    }

    /// <summary>One game alone, to repeat a find. The seed also chooses the player.</summary>
    [Measurement("monkey-game")]
    static void RunOne(int seconds = 55)
    {
        var clock = Stopwatch.StartNew();
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        var (name, prepare) = PreparedPlayers.ByName.ElementAt((int)((uint)seed % PreparedPlayers.ByName.Count));
        using var game = Monkey.Start(prepare, seed, out var monkey);

        var stuck = false;
        string? difference = null;
        while (!stuck && difference == null && clock.Elapsed.TotalSeconds < seconds - 3)
        {
            monkey.Play(ActionsBetweenWaysHome);
            stuck = !monkey.GoesHome();
            difference = stuck ? null : game.FindDisagreement();
        }

        if (stuck)
            Console.Error.WriteLine($"SEED={seed}, {name}: stuck. {monkey.Whereabouts}");
        if (difference != null)
            Console.Error.WriteLine($"SEED={seed}, {name}: {difference}. {monkey.Whereabouts}");
        foreach (var screen in monkey.Screens)
            Probe.Report(Screen + screen, 1);
        Probe.Report("actions", monkey.Actions);
        Probe.Report("errors", Games.Tell($"SEED={seed}, {name}", monkey.Faults));
        Probe.Report("stuck", stuck ? 1 : 0);
        Probe.Report("differing", difference != null ? 1 : 0);
    }
}
