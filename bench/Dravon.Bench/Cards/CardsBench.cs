namespace Dravon.Bench;

/// <summary>
/// What reading the data files costs a fresh process, and what finding a definition costs after that.
/// </summary>
static class CardsBench
{
    const int LookUps = 100_000;

    [Measurement("cards")]
    static void Run()
    {
        GameTypes.Register();
        using var loop = GameLoop.Headless(new() { Content = [Repository.Content] });

        // Choosing the language is the first use of the fonts here; in the game the splash has been before it.
        var start = Probe.ThreadNs();
        LanguageManager.SelectLanguage();
        Probe.Report("fonts_ms", (Probe.ThreadNs() - start) / 1e6);

        start = Probe.ThreadNs();
        LocalData.Load("Boot1", "Boot2");
        Probe.Report("boot_files_ms", (Probe.ThreadNs() - start) / 1e6);
        LocalData.Load("PostBoot");
        Probe.Report("all_files_ms", (Probe.ThreadNs() - start) / 1e6);

        var catalog = CardDefinitionManager.Instance.Catalog;
        var ids = catalog.CardDefinitions<BuildingCardDefinition>().Select(level => level.FriendlyID).ToArray();
        Probe.Report("look_up_ns", Probe.Time(FindMany, repeats: 20) * 1000 / LookUps);

        void FindMany()
        {
            for (var i = 0; i < LookUps; i++)
                _ = catalog.CardDefinition<BuildingCardDefinition>(ids[i % ids.Length]);
        }
    }
}
