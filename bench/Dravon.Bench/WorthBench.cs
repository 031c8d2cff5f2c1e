using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>Lists all that can be paid for, with what it promises and what it does.</summary>
static class WorthBench
{
    [Measurement("worth")]
    static void Run()
    {
        using var worth = new Worth();
        var rows = worth.Rows().ToList();
        foreach (var row in rows)
            Console.Error.WriteLine($"{(row.Holds ? "  " : "X ")}{row.What,-34} {row.Promise,-48} {row.Does}");
        Probe.Report("rows", rows.Count);
        Probe.Report("differing", rows.Count(row => !row.Holds));
    }
}
