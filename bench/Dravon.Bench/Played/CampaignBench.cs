using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>A new player's first days, from the empty data folder on.</summary>
static class CampaignBench
{
    /// <param name="firstDay">Goes on from that morning of an earlier run with the same seed.</param>
    [Measurement("campaign")]
    static void Run(int days = 10, int firstDay = 1)
    {
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        var kept = Directory.CreateDirectory(Path.Combine(Repository.Root, "artifacts", "campaign", $"{seed}")).FullName;
        using var diary = new StreamWriter(Path.Combine(kept, "diary.txt"), append: firstDay > 1) { AutoFlush = true };
        using var game = Campaign.Start(
            seed, out var campaign, Environment.GetEnvironmentVariable("PICTURES") == "1",
            Environment.GetEnvironmentVariable("PLAYER") is { } name ? PreparedPlayers.ByName[name] : null);
        campaign.EveningMinutes = int.Parse(Environment.GetEnvironmentVariable("EVENING") ?? "0");
        campaign.StepsASecond = int.Parse(Environment.GetEnvironmentVariable("FPS") ?? $"{Clock.Rate}");
        var told = 0;
        campaign.Noted += line =>
        {
            foreach (var problem in game.Problems.Skip(told).Distinct())
                diary.WriteLine($"PROBLEM: {problem}");
            told = game.Problems.Count;
            diary.WriteLine(line);
        };

        var elixirDays = 0;
        for (var day = firstDay; day <= days; day++)
        {
            var (morning, live) = (Path.Combine(kept, $"day{day}"), game.Folder.Path);
            campaign.PlayDay(day, day == firstDay ? () => Copy(morning, live) : () => Copy(live, morning));
            Console.Error.WriteLine($"SEED={seed}, day {day}: {campaign.Standing}");
            Console.Error.WriteLine($"  elixir used: {TellElixir()}");
        }

        Probe.Report("hq_level", game.Player.GetHQLevel());
        Probe.Report("quests", campaign.Quests);
        Probe.Report("raids", campaign.Raids);
        Probe.Report("won", campaign.RaidsWon);
        Probe.Report("elixir_days", elixirDays);
        Probe.Report("stuck", Games.Tell($"SEED={seed}", campaign.DeadEnds));
        Probe.Report("errors", Games.Tell($"SEED={seed}", game.Problems));

        string TellElixir()
        {
            var spent = campaign.ElixirSpent.OrderByDescending(use => use.Value).ToList();
            campaign.ElixirSpent.Clear();
            if (spent.Count > 0)
                elixirDays++;
            return $"{spent.Sum(use => use.Value)}, {string.Join(", ", spent.Select(use => $"{use.Key} {use.Value}"))}";
        }
    }

    /// <summary>Takes pictures of an evening that <c>campaign</c> has come to, by a driver's SCRIPT.</summary>
    [Measurement("evening")]
    static void Look(int day)
    {
        GameTypes.Register();
        var seed = Workbench.ReportSeed();
        var morning = Environment.GetEnvironmentVariable("MORNING")
            ?? Path.Combine(Repository.Root, "artifacts", "campaign", $"{seed}", $"day{day}");
        using var game = Campaign.Start(seed, out var campaign, pictures: true);
        campaign.ComeBack(day, () => Copy(morning, game.Folder.Path));
        game.Run(File.ReadAllText(Environment.GetEnvironmentVariable("SCRIPT")!));
    }

    static void Copy(string from, string to)
    {
        if (Directory.Exists(to))
            Directory.Delete(to, recursive: true);

        foreach (var file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }
}
