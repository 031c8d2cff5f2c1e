using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class PackTests
{
    /// <summary>By their places: two sales, the free pack, and the one for golden tickets.</summary>
    static SceneObject Panel(int index) => MenuController.FindUIElement("Panel: Cards")!.Transform.Child(index).Host;

    static string? Text(SceneObject root, string name) => root.Need<UITextBlock>(name).Text;

    static int Medals(PlayedGame game) =>
        game.Player.Cards(CardTypes.Commodity)
            .Where(card => card.FID.HasPrefix("commodityMedal")).Sum(card => card.Value);

    [Fact]
    public void The_free_pack_opens_and_then_counts_down_eight_hours()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran, pictures: true); // who owns all that it can hold
        game.OpenPacks();
        game.Driver.Screenshot("packs.png");
        var button = Panel(2).Need("Body: Free").Need<UIButton>("UI Purchase Button");

        game.Tap(button);
        Assert.Equal(1, game.TapThroughReveal());
        game.Driver.Screenshot("packs-waiting.png");
        Assert.StartsWith("7h 59m", Text(button.Host, "TextBlock: Value"));

        game.Driver.Skip(TimeSpan.FromHours(8));
        game.Loop.Step(5);
        Assert.Equal("Open", Text(button.Host, "TextBlock: Value"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_window_that_widens_opens_the_sales_and_remembers_what_the_player_has_closed()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, options: PlayedGame.Sized(540, 960));
        game.OpenPacks();
        foreach (var panel in (int[])[0, 3, 3]) // one is opened, too, and closed again
        {
            game.Tap(Panel(panel).Need<UIButton>("Button: Header"));
            game.Driver.Wait(1);
        }

        var list = (UIScrollViewer)MenuController.FindUIElement("ScrollViewer")!;
        list.SetTargetPosition(Vector3.Zero, immediate: true);
        Assert.Equal([(false, 0), (true, 0), (false, 0)], Array.ConvertAll([540, 1707, 540], width =>
        {
            game.Loop.Resize(width, 960);
            game.Driver.Wait(1);
            var drawer = Panel(0).Need("Body: Purchase").Need<UIElement>("Grid: Content");
            return (drawer.GetIsVisibleInHierarchy(), list.GetCurrentPosition().Y);
        }));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_golden_ticket_buys_a_card()
    {
        using var game = PlayedGame.Start(
            player => player.Holds("commodityTicket", 1).Owns("buildingHQ_2", instead: "buildingHQ_1"), pictures: true);
        game.OpenPacks();
        game.Tap(Panel(0).Need<UIButton>("Button: Header"));
        var tickets = Panel(3);
        game.Tap(tickets.Need<UIButton>("Button: Header"));
        game.Driver.Wait(1);
        game.Driver.Drag(new Vector2(0.5f, 0.35f), new Vector2(0.5f, 0.75f), seconds: 0.4f);
        game.Driver.Wait(1);
        game.Driver.Screenshot("packs-tickets.png");
        Assert.EndsWith( // 30 are all that one of its three packs may hold
            "of 30. A double becomes 40 medals or more.", Text(tickets, "TextBlock: Info"));

        game.Tap(tickets.Need("Border: Purchase Item 1").Need<UIButton>("UI Purchase Button"));
        Assert.Equal(1, game.TapThroughReveal());
        Assert.Equal(0, game.Player.Commodity("commodityTicket"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Ten_bought_cards_are_revealed_and_kept_and_doubles_became_medals()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.OpenPacks();
        var (members, medals) = (game.Player.Cards(CardTypes.Squad).Count(), Medals(game));

        game.Tap(Panel(0).Need("Border: Purchase Item 3").Need<UIButton>("UI Purchase Button"));
        game.Driver.Tap("Button: Purchase");
        Assert.Equal(10, game.TapThroughReveal());
        var won = ProfileManager.Instance.VeryRawRewards!.FriendlyIDs!;
        game.Restart();

        var doubles = Pairs.Numbers(won.Where(Commodities.IsCommodity)).ToList();
        Assert.NotEmpty(doubles);
        Assert.Equal(members + 10 - doubles.Count, game.Player.Cards(CardTypes.Squad).Count());
        Assert.Equal(medals + doubles.Sum(pair => pair.Item2), Medals(game));
        Assert.Equal(600 - 270, game.Player.Commodity(Commodities.Gem));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_sale_changes_at_its_minute_and_open_panels_are_remembered()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone); // whom nobody raids while the hours pass
        game.OpenPacks();
        var sale = CardEventManager.Instance.ScheduledEventItem("packGroupA")!;

        game.Driver.Skip(sale.EndTime - ProfileManager.Instance.GetServerTime() - TimeSpan.FromSeconds(2));
        game.Loop.Step();
        Assert.Equal(sale.EventItem.HeadingText, Text(Panel(0), "TextBlock: Title"));
        game.Driver.Wait(2.5f);
        Assert.NotEqual(sale.EventItem.HeadingText, Text(Panel(0), "TextBlock: Title"));

        game.Tap(Panel(1).Need<UIButton>("Button: Header"));
        game.Tap(Panel(0).Need<UIButton>("Button: Header"));
        game.Driver.Back();
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.MainMenu && MenuController.IsFreeForInput, "home");
        game.OpenPacks();
        Assert.Equal([false, true], [IsOpen(0), IsOpen(1)]);
        Assert.Empty(game.Problems);

        static bool IsOpen(int index) => Panel(index).Need<UIGrid>("Grid: Content").GetIsVisibleInHierarchy();
    }

    [Fact]
    public void A_sale_that_ends_while_the_player_is_asked_still_sells_what_they_agreed_to()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Give(Commodities.Gem, 600);
        });
        game.OpenPacks();
        game.Tap(Panel(0).Need<UIButton>("Button: Header"));
        game.Tap(Panel(1).Need<UIButton>("Button: Header"));
        game.Driver.Wait(2);
        var sale = CardEventManager.Instance.ScheduledEventItem("packGroupB")!;
        var gems = game.Player.Commodity(Commodities.Gem);

        game.Driver.Skip(sale.EndTime - ProfileManager.Instance.GetServerTime() - TimeSpan.FromSeconds(2));
        game.Tap(Panel(1).Need("Border: Purchase Item 1").Need<UIButton>("UI Purchase Button"));
        game.Driver.Wait(2.5f);
        Assert.NotEqual(sale.EventItem.HeadingText, Text(Panel(1), "TextBlock: Title"));
        game.Driver.Tap("Button: Purchase");
        game.TapThroughReveal();

        Assert.Equal(gems - sale.EventItem.Price(0).Amount, game.Player.Commodity(Commodities.Gem));
        Assert.Empty(game.Problems);
    }
}
