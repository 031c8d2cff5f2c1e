using System.Diagnostics;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>Lets a monkey loose on each of the prepared players, or on a new one.</summary>
static class MonkeyBench
{
    const int ActionsBetweenWaysHome = 120, ActionsBetweenSittings = 30;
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
        Report(monkey, $"SEED={seed}, {name}", stuck ? 1 : 0, difference);
    }

    /// <summary>A monkey and a player who follows the hand take turns, and she must get on whatever he did.</summary>
    [Measurement("monkey-newcomer")]
    static void RunNewcomer(int seconds = 55)
    {
        var clock = Stopwatch.StartNew();
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        using var game = Campaign.Start(seed, out var campaign);
        var monkey = new Monkey(game, seed);

        string? difference = null;
        while (campaign.DeadEnds.Count == 0 && difference == null && clock.Elapsed.TotalSeconds < seconds - 3)
        {
            monkey.Play(ActionsBetweenSittings);
            campaign.Sit(TimeSpan.FromMinutes(1));
            difference = game.FindDisagreement();
        }

        var where = $"SEED={seed}, newcomer";
        Report(monkey, where, Games.Tell(where, campaign.DeadEnds), difference);
    }

    static void Report(Monkey monkey, string where, int stuck, string? difference)
    {
        if (difference != null)
            Console.Error.WriteLine($"{where}: {difference}. {monkey.Whereabouts}");
        foreach (var screen in monkey.Screens)
            Probe.Report(Screen + screen, 1);
        Probe.Report("actions", monkey.Actions);
        Probe.Report("errors", Games.Tell(where, monkey.Faults));
        Probe.Report("stuck", stuck);
        Probe.Report("differing", difference != null ? 1 : 0);
    }
}
