using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>Players with human limits on every stage of every mission and against every strength of captain.</summary>
/// <remarks>
/// HANDS=clumsy,still sends only these, and HANDS=blind somebody who sways without looking: he is to win the first isles
/// and captains at most. STAGES=1 plays only the first of each mission, PIER=2 lands at the second pier where there is
/// one, and FILM=GuardWave takes a dozen pictures a second at such buildings.
/// </remarks>
static class HandsBench
{
    static readonly (string Name, Reflexes Reflexes)[] Hands =
        [("average", Reflexes.Average), ("clumsy", Reflexes.Clumsy), ("still", Reflexes.Still), ("blind", Reflexes.Blind)];

    static readonly string Chosen = Environment.GetEnvironmentVariable("HANDS") ?? "average,clumsy,still";
    static readonly int Stages = int.Parse(Environment.GetEnvironmentVariable("STAGES") ?? "99");
    static readonly int Pier = int.Parse(Environment.GetEnvironmentVariable("PIER") ?? "1");

    static readonly string? Film = Environment.GetEnvironmentVariable("FILM");

    [Measurement("hands")]
    static void Run(string only = "")
    {
        var figures = Games.RunSideBySide(
            Games.Most, Workbench.ReportSeed(), share => ["hands-share", $"{share}", $"{Games.Most}", only]);
        foreach (var figure in figures.OrderBy(figure => figure.Key, StringComparer.Ordinal))
            Probe.Report(figure.Key, figure.Key is "errors" or "stalled" ? figure.Sum() : figure.Average());
    }

    [Measurement("hands-share")]
    static void RunShare(int share, int shares, string only)
    {
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        var trials =
            from trial in RaidTrial.All(Workbench.Data, Pier - 1)
            where trial.Name.Contains(only) && (trial.Mission == null || trial.Stage < Stages)
            from hand in Hands
            where Chosen.Contains(hand.Name)
            select (trial, hand);
        foreach (var (trial, (name, reflexes)) in trials.Where((_, number) => number % shares == share))
        {
            var outcome = trial.Play(seed, reflexes, filmed: Film);
            var witness = outcome.Witness;
            var (outside, untold) = (Share(witness.FromOutside), Share(witness.WithoutTell));
            Console.Error.WriteLine(
                $"{trial.Name,-10} {name,-8} {(outcome.Won ? "won " : "lost")} {outcome.Wounds,5:P0} {outcome.Seconds,3} s,"
                + $" outside {outside:0} %, untold {untold:0} % ({string.Join(", ", witness.Culprits)})"
                + $"\t{string.Join(", ", outcome.Fights)}");
            Probe.Report($"{name}_won_percent", outcome.Won ? 100 : 0);
            Probe.Report($"{name}_wounds_percent", 100 * outcome.Wounds);
            Probe.Report("outside_percent", outside);
            Probe.Report("untold_percent", untold);
            Probe.Report("stalled", outcome.Stalled ? 1 : 0);
            Probe.Report("errors", Games.Tell(trial.Name, outcome.Problems));

            double Share(float damage) => witness.Damage > 0 ? 100 * damage / witness.Damage : 0;
        }
    }
}
