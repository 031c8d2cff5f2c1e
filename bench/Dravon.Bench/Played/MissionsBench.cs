using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>The fair player on every stage of every mission and against every strength of captain.</summary>
static class MissionsBench
{
    [Measurement("missions")]
    static void Run(string only = "")
    {
        var figures = Games.RunSideBySide(
            Games.Most, Workbench.ReportSeed(), share => ["missions-share", $"{share}", $"{Games.Most}", only]);
        foreach (var name in (string[])["stages", "won", "stalled", "errors"])
            Probe.Report(name, figures[name].Sum());
    }

    [Measurement("missions-share")]
    static void RunShare(int share, int shares, string only)
    {
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        var trials = RaidTrial.All(Workbench.Data).Where(trial => trial.Name.Contains(only));
        foreach (var trial in trials.Where((_, number) => number % shares == share))
        {
            var outcome = trial.Play(seed);
            Console.Error.WriteLine($"SEED={seed} {trial.Name,-10} squad {trial.SquadLevel,2}: {outcome}");
            Probe.Report("stages", 1);
            Probe.Report("won", outcome.Won ? 1 : 0);
            Probe.Report("stalled", outcome.Stalled ? 1 : 0);
            Probe.Report("errors", Games.Tell(trial.Name, outcome.Problems));
        }
    }
}
