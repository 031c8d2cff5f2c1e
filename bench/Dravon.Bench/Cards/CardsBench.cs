using System.Diagnostics;
using Dravon.Cards;
using Dravon.Util;

namespace Dravon.Bench;

/// <summary>
/// What reading the data files costs a fresh process, and what finding a definition costs after that.
/// </summary>
static class CardsBench
{
    const int LookUps = 100_000;

    /// <summary>Run from the repository's root.</summary>
    [Measurement("cards")]
    static void Run()
    {
        var watch = Stopwatch.StartNew();
        var texts = Directory.GetFiles("content/server", "*.JSON")
            .ToDictionary(path => Path.GetFileName(path), File.ReadAllText);
        var catalog = CardCatalog.Parse(Take(CardCatalog.FileName));
        _ = MetaConsts.Parse(Take("TweakG_WW4301.JSON"));
        _ = BuffCatalog.Parse(Take(BuffCatalog.FileName));
        _ = MissionCatalog.Parse(Take(MissionCatalog.FileName));
        Probe.Report("shared_files_ms", watch.Elapsed.TotalMilliseconds);

        foreach (var text in texts.Values)
            _ = Json.ReadTree(text);
        Probe.Report("all_files_ms", watch.Elapsed.TotalMilliseconds);

        var ids = catalog.CardDefinitions<BuildingCardDefinition>().Select(level => level.FriendlyID).ToArray();
        Probe.Report("look_up_ns", Probe.Time(FindMany, repeats: 20) * 1000 / LookUps);

        string Take(string file) => texts.Remove(file, out var text) ? text : throw new FileNotFoundException(file);

        void FindMany()
        {
            for (var i = 0; i < LookUps; i++)
                _ = catalog.CardDefinition<BuildingCardDefinition>(ids[i % ids.Length]);
        }
    }
}
