using Dravon.Game.Tests;

namespace Dravon.Bench;

/// <summary>Has a player look twice at each page, before and after closing it, whatever has happened meanwhile.</summary>
static class PagesBench
{
    const int ThingsTold = 6;

    [Measurement("pages")]
    static void Run()
    {
        var figures = Games.RunSideBySide(Games.Most, seed: 1, share => ["pages-share", $"{share}", $"{Games.Most}"]);
        foreach (var name in (string[])["looks", "stale", "errors"])
            Probe.Report(name, figures[name].Sum());
    }

    /// <summary>One page alone, to repeat a find.</summary>
    [Measurement("page")]
    static void RunOne(string name) => Look(Page.All.Where(page => page.Name == name));

    [Measurement("pages-share")]
    static void RunShare(int share, int shares) =>
        Look(Page.All.Index().Where(page => page.Index % shares == share).Select(page => page.Item));

    static void Look(IEnumerable<Page> pages)
    {
        GameTypes.Register();
        var (looks, stale, errors) = (0, 0, 0);
        foreach (var page in pages)
        {
            using var game = PlayedGame.Start(page.Player);
            var look = new SecondLook(game, page);
            foreach (var happening in SecondLook.Events.Keys)
            {
                looks++;
                var things = look.After(happening);
                stale += things.Count > 0 ? 1 : 0;
                Games.Tell($"{page.Name}, {happening}", [.. things.Take(ThingsTold)]);
            }

            errors += Games.Tell(page.Name, game.Problems);
        }

        Probe.Report("looks", looks);
        Probe.Report("stale", stale);
        Probe.Report("errors", errors);
    }
}
