namespace Dravon.Game.Tests;

/// <summary>
/// Lets something happen while a page is open, then closes the page and opens it again. What it shows only now, or no
/// longer, was out of date.
/// </summary>
sealed class SecondLook(PlayedGame game, Page page)
{
    const float SecondsToSettle = 6;

    /// <summary>Experience waits on what was upgraded until the player comes home, and mines dig on.</summary>
    static readonly string[] MayDiffer = ["ProgressBar/TextBlock: XP", "TextBlock:Waiting"];

    static readonly string[] Goods = [Commodities.Gold, Commodities.Oil, Commodities.Elixir, Commodities.Gem];

    readonly Monkey player = new(game, seed: 1);

    /// <summary>What may happen meanwhile.</summary>
    public static IReadOnlyDictionary<string, Action<PlayedGame>> Events { get; } = new Dictionary<string, Action<PlayedGame>>
    {
        ["timers end"] = game => game.Driver.Skip(TimeSpan.FromMinutes(15)),
        ["gifts come"] = game => game.Edit(player => player.Grant(
            ["squad0014_1_1", "attributeTurRed_1", "commodityMedalBlue:500", "commodityGem:77"])),
        ["all is spent"] = game => game.Edit(player => Array.ForEach(Goods, goods => player.Holds(goods, 0))),
        ["the stores fill"] = game => game.Edit(player => Array.ForEach(Goods, goods => player.Give(goods, 50_000))),
        ["the headquarters grows"] = game => game.Edit(player =>
        {
            var headquarters = player.Cards.First(card => card.FID.HasPrefix("buildingHQ"));
            headquarters.FID = player.Data.Definitions.CardDefinition(headquarters.FID)!.LevelUpID ?? headquarters.FID;
        }),
        ["the player is away"] = game => game.Run("minimise\nskip 8h\nrestore"),
        ["the clock goes back"] = game => game.Driver.AdjustClock(TimeSpan.FromHours(-26)),
        ["the clock is set right"] = game => game.Driver.AdjustClock(TimeSpan.FromHours(26)),
        ["a day passes"] = game => game.Driver.Skip(TimeSpan.FromHours(25)),
    };

    static HashSet<string> OpenRoots => [.. UIRoot.ActiveUIRoots.Select(root => root.Name)];

    /// <returns>What was out of date, or why that cannot be told. A page that has closed by itself was not.</returns>
    public List<string> After(string happening)
    {
        GoHome();
        game.Edit(Page.StartTimers);
        var behind = page.Name == "home" ? [] : OpenRoots;
        page.Open(game);
        game.Driver.Wait(SecondsToSettle);
        var opened = OpenRoots;
        Events[happening](game);
        game.Driver.Wait(SecondsToSettle);
        if (!opened.SetEquals(OpenRoots))
            return [];

        var before = new PageView(game, behind);
        var difference = game.FindDisagreement();
        GoHome();
        page.Open(game);
        game.Driver.Wait(SecondsToSettle);
        var after = new PageView(game, behind);
        List<string> stale =
        [
            .. before.Beyond(after).Select(thing => $"was still there: {thing}"),
            .. after.Beyond(before).Select(thing => $"was missing: {thing}"),
        ];
        stale.RemoveAll(thing => Array.Exists(MayDiffer, thing.Contains));
        return difference == null ? stale : [.. stale, difference];
    }

    /// <summary>Twice, because much waits until the player is there.</summary>
    void GoHome()
    {
        for (var times = 0; times < 2; times++)
        {
            Assert.True(player.GoesHome(), player.Whereabouts);
            game.Driver.Wait(SecondsToSettle);
        }
    }
}
