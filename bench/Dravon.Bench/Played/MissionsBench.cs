using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>The fair player on every stage of every mission and against every strength of captain.</summary>
/// <remarks>LEVELS=-3 sends a squad that is three levels weaker; FPS=10 is a slow machine.</remarks>
static class MissionsBench
{
    static readonly int Levels = int.Parse(Environment.GetEnvironmentVariable("LEVELS") ?? "0");

    static readonly float PicturesASecond = float.Parse(Environment.GetEnvironmentVariable("FPS") ?? $"{Clock.Rate}");

    [Measurement("missions")]
    static void Run(string only = "")
    {
        var figures = Games.RunSideBySide(
            Games.Most, Workbench.ReportSeed(), share => ["missions-share", $"{share}", $"{Games.Most}", only]);
        foreach (var name in (string[])["stages", "won", "stalled", "errors"])
            Probe.Report(name, figures[name].Sum());
        foreach (var name in (string[])["pace_percent", "wounds_percent", "fallen"])
            Probe.Report(name, figures[name].DefaultIfEmpty().Average());
    }

    [Measurement("missions-share")]
    static void RunShare(int share, int shares, string only)
    {
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        var trials = RaidTrial.All(Workbench.Data).Where(trial => trial.Name.Contains(only));
        foreach (var trial in trials.Where((_, number) => number % shares == share))
        {
            if (trial.SquadLevel + Levels < 1)
                continue;

            var outcome = (trial with { SquadLevel = trial.SquadLevel + Levels }).Play(seed, stepSeconds: 1 / PicturesASecond);
            Console.Error.WriteLine($"SEED={seed} {trial.Name,-10} squad {trial.SquadLevel,2}: {outcome}");
            Probe.Report("stages", 1);
            Probe.Report("won", outcome.Won ? 1 : 0);
            Probe.Report("stalled", outcome.Stalled ? 1 : 0);
            Probe.Report("pace_percent", 100.0 * outcome.Seconds / outcome.Planned);
            Probe.Report("wounds_percent", 100 * outcome.Wounds);
            Probe.Report("fallen", outcome.Fallen);
            Probe.Report("errors", Games.Tell(trial.Name, outcome.Problems));
        }
    }
}
