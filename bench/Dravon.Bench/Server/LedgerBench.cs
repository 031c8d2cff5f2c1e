using System.Globalization;
using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>Three months of a player's economy in seconds, to try prices and loot before <c>campaign</c> plays them.</summary>
static class LedgerBench
{
    /// <param name="firstDay">Goes on from that morning of an earlier <c>campaign</c> with the same seed.</param>
    [Measurement("ledger")]
    static void Run(int days = 90, int firstDay = 10)
    {
        using var bench = new Workbench();
        var morning = Path.Combine(Workbench.Root, "artifacts", "campaign", $"{Workbench.ReportSeed()}", $"day{firstDay}");
        foreach (var file in Directory.GetFiles(
            Environment.GetEnvironmentVariable("MORNING") ?? morning, "profiles.db*", SearchOption.AllDirectories))
            File.Copy(file, Path.Combine(bench.Folder, Path.GetFileName(file)));

        using var steward = new Steward(bench.Folder);
        var (firstMorning, fullFor, longestFull, hut) = (steward.LastSeen.Date.AddDays(1 - firstDay), 0, 0, 0);
        for (var day = firstDay; day <= days; day++)
        {
            if (Campaign.ComesOn(day))
                steward.Spend(firstMorning.AddDays(day - 1).AddHours(21), TimeSpan.FromMinutes(25));
            longestFull = Math.Max(longestFull, fullFor = steward.HasFullStore ? fullFor + 1 : 0);
            if (steward.TownHut > hut || day % 10 == 0)
                Console.Error.WriteLine(string.Create(CultureInfo.InvariantCulture, $"day {day}: {steward.TellSince()}"));
            hut = steward.TownHut;
        }

        Probe.Report("hq_level", hut);
        Probe.Report("days_full", longestFull);
    }
}
