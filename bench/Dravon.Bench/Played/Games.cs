using System.Diagnostics;
using Dravon.ContentTool;

namespace Dravon.Bench;

/// <summary>Runs several games at once. There is one loop in a process, so each game gets its own.</summary>
static class Games
{
    /// <summary>JOBS=2 runs fewer.</summary>
    public static readonly int Most = int.TryParse(Environment.GetEnvironmentVariable("JOBS"), out var jobs) ? jobs : 8;

    /// <param name="measurement">The arguments of the game with this number. Its seed is the first one plus that.</param>
    /// <returns>The figures of all games. One that breaks down counts as one of "errors".</returns>
    public static ILookup<string, double> RunSideBySide(
        int count, int seed, Func<int, string[]> measurement, params (string Name, string Value)[] settings)
    {
        ContentBuild.Run(Repository.Content, Repository.Patches); // or the games would race to make it
        var games = Enumerable.Range(0, count).Select(number =>
        {
            var start = new ProcessStartInfo(Environment.ProcessPath!, measurement(number)) { RedirectStandardOutput = true };
            foreach (var (name, value) in settings.Append(("SEED", $"{seed + number}")))
                start.Environment[name] = value;
            return Process.Start(start)!;
        }).ToList();
        return games.SelectMany(FiguresOf).ToLookup(figure => figure.Name, figure => figure.Value);
    }

    /// <summary>Tells each kind of problem once.</summary>
    /// <returns>How many there were.</returns>
    public static int Tell(string where, IReadOnlyList<string> problems)
    {
        foreach (var problem in problems.Distinct().Take(10))
            Console.Error.WriteLine($"{where}: {problem}");
        return problems.Count;
    }

    static List<(string Name, double Value)> FiguresOf(Process game)
    {
        using (game)
        {
            var lines = game.StandardOutput.ReadToEnd().Split('\n').Select(line => line.Split('\t'));
            game.WaitForExit();
            if (game.ExitCode == 0)
                return [.. lines.Where(line => line is ["RESULT", _, _, _]).Select(line => (line[2], double.Parse(line[3])))];

            var start = game.StartInfo;
            Console.Error.WriteLine(
                $"SEED={start.Environment["SEED"]} {string.Join(' ', start.ArgumentList)}: ended with {game.ExitCode}");
            return [("errors", 1)];
        }
    }
}
