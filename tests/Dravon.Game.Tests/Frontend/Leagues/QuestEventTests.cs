using Dravon.Server;
using static Dravon.Game.Tests.BoardSteps;
using Source = Dravon.Server.PlayerProfile.Source;

namespace Dravon.Game.Tests;

/// <summary>The tests' first day is a Monday, the third day of a solo event. Each week has another kind.</summary>
public sealed class QuestEventTests
{
    static string Points => Element("Grid: Info Panel").TextOf("TextBlock: Event Points");

    static string Timer => Element("Grid: Timer").TextOf("TextBlock: Timer Prompt");

    [Fact]
    public void A_solo_event_counts_what_the_player_does_and_ends_and_the_next_is_announced()
    {
        using var game = PlayedGame.Start(Shielded, pictures: true);
        game.Edit(player =>
        {
            player.Give(Commodities.Oil, 50_000, Source.PvE);
            player.Give("commodityWinBattle", 5, Source.PvP);
        });
        Open(game);
        game.Driver.Screenshot("event-solo.png");
        var oil = Element("Grid: Page Progress").Rows("Grid: Quests")[0];
        Assert.Equal(("6", "50.0k / 80.0k"), (oil.TextOf("TextBlock: Level"), oil.TextOf("ValueText")));
        Assert.Equal("Earned", Element("Grid: Standard Rewards").Rows()[0].TextOf("TextBlock: Progress"));
        Assert.False(game.Driver.Sees("Button: Tab Leaderboard"));

        Assert.True(game.Driver.Sees("Grid: Decorator: Ribbon Blue"));
        game.Tap(Element("Grid: Page Progress").Rows("Grid: Quests")[1].Get<UIButton>()!); // has a ribbon
        game.Driver.Wait(1);
        game.Driver.Screenshot("event-packs.png");
        Assert.Equal(2, Element("Grid: Page Booster").Rows().Length);
        var gems = game.Player.Commodity(Commodities.Gem);
        game.Tap(Element("Grid: Page Booster").Need("Border: Purchase Item 1").Need<UIButton>("UI Purchase Button"));
        game.Driver.Tap("Button: Purchase");
        Assert.Equal(1, game.TapThroughReveal());
        Assert.Equal(gems - 30, game.Player.Commodity(Commodities.Gem));
        game.Driver.Wait(1);
        game.Run("drag 0.5 0.2 to 0.5 0.9\nwait 1");
        var (list, other) = (Element("Grid: Page Booster"), Element("Grid: Page Booster").Rows()[1]);
        game.Tap(other.Need<UIButton>("Button: Header"));
        game.Driver.Wait(1);
        Assert.InRange(
            ScreenRoom.AreaOf(other.Get<UIElement>()!).YMax, 0, ScreenRoom.AreaOf(list.Need<UIElement>("ScrollViewer")).YMax); // what opens below the view scrolls up
        game.Open("Rules");
        game.Driver.Screenshot("event-rules.png");
        var points = Points;
        game.Profile.DebugRequestAddReward(["commodityMedalGreen:500"]); // as doubles in packs do
        game.WaitUntil(() => Points != points, "what they count", seconds: 2);
        points = Points;

        game.Restart(TimeSpan.FromDays(3));
        Open(game, told: "All over");
        Assert.Equal(("Over", points), (Timer, Points));
        Assert.False(game.Driver.Sees("Grid: Decorator: Ribbon Blue")); // no help is sold for what no longer counts

        game.Restart(TimeSpan.FromDays(1));
        Open(game, told: "Not yet");
        Assert.Equal(("Starts in", "0"), (Timer, Points));
        Assert.False(game.Driver.Sees("Button: Tab Leaderboard")); // nobody has a place yet

        game.Restart(TimeSpan.FromDays(1));
        Open(game, told: "Battle of the Flags"); // for cartels only
        Assert.True(game.Driver.Sees("Button: Tab Leaderboard"));
        game.Driver.Tap("Button: Close");
        game.WaitForScreen(MenuController.MenuModes.MainMenu);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_played_raid_earns_points_and_a_league_and_its_prize_is_collected_once()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                player.Seed(1);
                Shielded(player);
            },
            pictures: true);
        game.Restart(TimeSpan.FromDays(25));
        Open(game, told: "Not yet");
        game.Driver.Screenshot("event-solo-preview.png");
        Assert.Equal(("Solo event", "Starts in"), (Element("Border: Header Panel").TextOf("TextBlock: SubTitle"), Timer));

        game.Restart(TimeSpan.FromDays(1));
        var league = game.Profile.PersonalLeague;
        game.Edit(player => player.Holds(Commodities.Trophy, player.Data.Leagues[league].Max));
        game.LookAtCarrier();
        game.TapRaid();
        game.Answer("Button: Action"); // gives up the shield
        game.WaitForIsland();
        game.Driver.Wait(57);
        game.WaitForMission();
        var gunner = new FairPlayer();
        game.WaitUntil(
            () =>
            {
                gunner.Step();
                return MissionManager.ActiveMissionInstance!.TroopKillsOfColour.Values.Sum() > 0;
            },
            "a beaten guard", seconds: 120);
        Input.SimulateButton(MouseButton.Left, down: false); // or no tap at home would count
        game.WinRaid();
        game.LeaveResults();

        Open(game);
        game.Driver.Screenshot("event-raided.png");
        Assert.StartsWith("1 /", Element("Grid: Page Progress").Rows("Grid: Quests")[3].TextOf("ValueText"));
        Assert.True(QuestEventManager.Instance.GetActiveEvent()!.KillsOf(game.Profile.Rules) > 0);
        Assert.Equal("Earned", Element("Grid: Standard Rewards").Rows()[0].TextOf("TextBlock: Progress"));
        game.Driver.Tap("Button: Close");
        game.WaitForScreen(MenuController.MenuModes.MainMenu);

        var gems = game.Player.Commodity(Commodities.Gem);
        game.TapIn(Assert.Single(Prizes()), "Button: Action");
        Assert.Equal(1, game.TapThroughReveal());
        game.Driver.Wait(1);
        game.CloseChat();
        game.OpenRanks();
        Assert.Equal("Promoted!", Element("Grid: LeagueLevelup").TextOf("TextBlock:State"));

        game.Restart(TimeSpan.FromMinutes(5));
        Assert.Empty(Prizes());
        Assert.Equal(gems + 10, game.Player.Commodity(Commodities.Gem));
        Assert.Empty(game.Problems);

        List<SceneObject> Prizes()
        {
            game.OpenChat(ChatWindow.ActiveTab.Rewards);
            return game.ChatRows.FindAll(row => row.Title == TextManager.Msg("QUESTEVENT_Quest_Title_eventRegatta"));
        }
    }

    [Fact]
    public void A_war_shows_the_players_place_and_the_standings_by_their_prizes()
    {
        using var game = PlayedGame.Start(Shielded, pictures: true);
        game.Restart(TimeSpan.FromDays(15));
        game.Edit(player => player.Give("commodityWinBattle", 12, Source.PvP));
        Open(game);
        game.Driver.Screenshot("event-war.png");
        var place = Element("Grid: War Ranks").TextOf("TextBlock: Value").Replace(",", "");

        game.Open("Leaderboard");
        game.Driver.Screenshot("event-standings.png");
        var page = Element("Grid: Page Leaderboard");
        Assert.Equal("Place 1", page.BoardRows()[0].TextOf("TextBlock: Title"));
        Assert.Equal("Places 2–10", page.BoardRows()[2].TextOf("TextBlock: Title"));

        var own = game.FindOwnRow(page);
        Assert.Equal(($"{place}.", Points), (own.TextOf("TextBlock: Position"), own.TextOf("TextBlock: Commodity")));
        game.Driver.Wait(1);
        game.Driver.Screenshot("event-standings-own.png");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_event_that_ends_before_the_players_eyes_shows_its_final_standings()
    {
        using var game = PlayedGame.Start(player =>
        {
            player.Seed(1);
            Shielded(player);
            CartelMembership.Enter(player, new("cartel60"));
        });
        game.Restart(TimeSpan.FromDays(8)); // the fourth day of a war of cartels
        Open(game);
        var points = Total();

        game.Run("skip 2d\nwait 2");

        Assert.Equal("All over", ModalGenericDialog.FetchDialog()!.Host.TextOf("TextBlock:Title"));
        Assert.True(Total() > points, $"{points}, and then {Points}");
        Assert.Empty(game.Problems);

        static int Total() => int.Parse(Points.Replace(",", ""));
    }

    [Fact]
    public void After_a_war_of_cartels_a_late_member_is_promised_no_prize_but_who_has_left_may_have_one()
    {
        using var game = PlayedGame.Start(Shielded);
        game.Restart(TimeSpan.FromDays(8)); // the fourth day
        game.Edit(player => CartelMembership.Enter(player, new("cartel60")));
        Open(game, told: "Battle of the Flags");
        game.Run("skip 2d\nwait 2");
        Assert.Equal("Battle of the Flags", Told());
        game.Run("back\nwait 0.5\ntap \"Button: Close\"");
        game.WaitForScreen(MenuController.MenuModes.MainMenu);
        Assert.False(game.Driver.Sees("Button: Quest Event"));

        game.Edit(CartelMembership.Leave);
        // As on the way back from a cartel of its standings.
        MenuController.TransitionToMode(MenuController.MenuModes.QuestEvent);
        game.WaitForScreen(MenuController.MenuModes.QuestEvent);
        game.Driver.Wait(1.5f);
        Assert.Equal("All over", Told());
        Assert.Empty(game.Problems);

        static string? Told() => ModalGenericDialog.FetchDialog()!.Host.TextOf("TextBlock:Title");
    }

    [Fact]
    public void A_member_meets_the_war_of_cartels_the_match_and_the_cartels_own_event()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                Shielded(player);
                CartelMembership.Enter(player, new("cartel60"));
            },
            pictures: true);

        NextEvent(days: 9, "event-cartel-war.png");
        game.Open("Leaderboard");
        game.Driver.Screenshot("event-cartel-standings.png");
        var own = game.FindOwnRow(Element("Grid: Page Leaderboard"));
        Assert.Equal(Points, own.TextOf("TextBlock: Commodity"));
        var name = own.TextOf("SystemText: Name");

        NextEvent(days: 14, "event-match.png");
        Assert.True(Element("Grid: Page Progress").ActiveInHierarchy); // it has no standings
        Assert.Equal(name, Element("Grid: Cartel Left").TextOf("SystemText: Cartel Name"));

        NextEvent(days: 14, "event-cartel.png");
        Assert.Equal("Earned", Element("Grid: Standard Rewards").Rows()[0].TextOf("TextBlock: Progress"));
        Assert.Empty(game.Problems);

        void NextEvent(int days, string picture)
        {
            game.Restart(TimeSpan.FromDays(days));
            Open(game);
            game.Driver.Screenshot(picture);
        }
    }

    [Fact]
    public void A_game_that_is_left_open_for_weeks_sees_the_events_come_round()
    {
        using var game = PlayedGame.Start(Shielded);
        var first = QuestEventManager.Instance.GetActiveEvent()!;

        game.Run("minimise\nskip 42d\nrestore\nwait 2");

        Open(game);
        Assert.Equal(
            (first.FriendlyID, first.StartDate.Time.AddDays(42)),
            (QuestEventManager.Instance.GetActiveEvent()!.FriendlyID,
                QuestEventManager.Instance.GetActiveEvent()!.StartDate.Time));
        Assert.Empty(game.Problems);
    }

    /// <param name="told">The title of the message that comes up.</param>
    static void Open(PlayedGame game, string? told = null)
    {
        game.WaitForScreen(MenuController.MenuModes.MainMenu);
        game.Driver.Tap("Button: Quest Event");
        game.WaitForScreen(MenuController.MenuModes.QuestEvent);
        game.Driver.Wait(1.5f);
        var box = ModalGenericDialog.FetchDialog()!;
        Assert.Equal(told, box.IsOpen ? box.Host.TextOf("TextBlock:Title") : null);
        if (told == null)
            return;

        game.Run("back");
        game.Driver.Wait(0.5f);
    }
}
