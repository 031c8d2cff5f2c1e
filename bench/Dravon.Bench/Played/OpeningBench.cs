using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>A tame monkey opens whatever a veteran can reach, and the worst step of each opening is noted.</summary>
static class OpeningBench
{
    const int ActionsBetweenWaysHome = 60, WorstTold = 20;
    const float SecondsAtHome = 20, SecondsAnAction = 1;

    /// <summary>Milliseconds of the main thread.</summary>
    const double MostWanted = 16;

    [Measurement("screens")]
    static void Screens(int actions = 600)
    {
        using var watch = CompilerWatch.IfAsked();
        GameTypes.Register();
        using var game = new PlayedGame(Veteran, pictures: true, options: SoakGame.AsShipped);
        GameLoop.EvensSteps = true;
        game.Loop.StepsPerPicture = 1;
        game.WaitForFrontEnd();
        game.Driver.Wait(SecondsAtHome);
        if (watch == null)
            CodeAhead.Prepare(Workbench.Content);
        watch?.Begin();

        Rng.Seed(1);
        var monkey = new Monkey(game, seed: 1) { IsTame = true };
        var (openings, others) = (new Dictionary<string, List<Opening>>(), new List<Opening>());
        var (worst, worstBreak) = (StepCost.None, StepCost.None);
        game.Loop.Watch = step =>
        {
            var before = StepCost.Now();
            step();
            var taken = StepCost.Now() - before;
            ref var kind = ref taken.IsBreak ? ref worstBreak : ref worst;
            kind = taken.Ms > kind.Ms ? taken : kind;
        };

        for (var action = 1; action <= actions; action++)
        {
            var before = OpenRoots();
            worst = StepCost.None;
            if (action % ActionsBetweenWaysHome == 0)
                monkey.GoesHome();
            else
                monkey.Play(1);
            game.Driver.Wait(SecondsAnAction);
            if (!PlayedGame.FrontEndIsOpen || action % ActionsBetweenWaysHome == 0)
                continue;

            var root = OpenRoots().Except(before).Order().FirstOrDefault();
            var opening = new Opening(root ?? "", monkey.LastAction, worst);
            if (root == null)
                others.Add(opening);
            else if (!openings.TryAdd(root, [opening]))
                openings[root].Add(opening);
        }

        Report("first", openings.Values.Select(times => times[0]));
        Report("again", openings.Values.SelectMany(times => times.Skip(1)));
        Report("within", others);
        Probe.Report("break_worst_ms", worstBreak.Ms);
        Probe.Report("errors", Games.Tell("screens", monkey.Faults));
        watch?.Write();
    }

    internal static void Veteran(PlayerProfile player)
    {
        player.Seed(1);
        PreparedPlayers.Explorer(player);
        CartelMembership.Enter(player, player.World.Cartels[0].ID);
    }

    static HashSet<string> OpenRoots() => [.. SceneObject.All<UIRoot>(inactive: false)
        .Where(root => root.ActiveAndEnabled && !root.Name.HasPrefix("Plot:"))
        .Select(root => root.Name)];

    static void Report(string when, IEnumerable<Opening> all)
    {
        var sorted = all.OrderByDescending(opening => opening.Worst.Ms).ToList();
        foreach (var (root, action, step) in sorted.Take(WorstTold))
            Console.Error.WriteLine($"{when,-6} {step}  {root}  ({action})");
        Probe.Report("openings", sorted.Count, when);
        Probe.Report("slow", sorted.Count(opening => opening.Worst.Ms > MostWanted), when);
        Probe.Report("median_ms", Probe.Median([.. sorted.Select(opening => opening.Worst.Ms)]), when);
        Probe.Report("worst_ms", sorted[0].Worst.Ms, when);
    }

    sealed record Opening(string Root, string Action, StepCost Worst);
}
