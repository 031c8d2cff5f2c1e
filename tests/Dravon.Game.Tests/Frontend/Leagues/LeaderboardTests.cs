/*
 * Plays the leaderboards as a player meets them: the own league with its promotions, the boards of
 * cartels and players, the hall of fame and the end of a season. All but the last test start a
 * whole game, change trophies, clock or window, and read the rows through BoardSteps. The last one
 * hands a made-up board straight to BuildLeaderboard. The longer tests are chains in which each
 * step starts from the screen and the trophies that the one before has left.
 */
using static Dravon.Game.Tests.BoardSteps;
using Content = Dravon.LeaderboardEntryItemBase.Content;

namespace Dravon.Game.Tests;

public sealed class LeaderboardTests
{
    [Fact]
    public void Won_trophies_move_the_own_row_and_across_a_limit_the_promotion_plays_once()
    {
        using var game = PlayedGame.Start(Shielded, pictures: true);
        game.OpenRanks();
        game.Driver.Screenshot("league.png");
        // Both are noted before any trophies are won, as the measure for the moves that follow.
        var (league, place) = (game.Profile.PersonalLeague, OwnPlace());

        game.Driver.Tap("Button: Home");
        game.Edit(player => player.Give(Commodities.Trophy, 60));
        game.Driver.Skip(TimeSpan.FromMinutes(6));
        game.OpenRanks();
        // A smaller number is a higher place, so the row must have risen by at least one. The
        // lower bound of 4 keeps it out of the top three.
        Assert.InRange(OwnPlace(), 4, place - 1);
        Assert.False(game.Driver.Sees("Button: Dismiss"));

        // Up and down again before the player has looked is no change.
        game.Driver.Tap("Button: Home");
        // Wins 250 and loses them again while home is showing. The wait between lets the higher
        // league come up, but when the ranks are opened the captain is back where they last
        // looked, so nothing is played.
        game.Edit(player => player.Give(Commodities.Trophy, 250));
        game.Driver.Wait(11);
        game.Edit(player => player.Lose(Commodities.Trophy, 250));
        game.OpenRanks();
        Assert.False(game.Driver.Sees("Button: Continue"));

        game.Edit(player => player.Give(Commodities.Trophy, 250));
        game.Driver.Wait(12); // before the player's eyes
        game.Driver.Screenshot("league-promoted.png");
        Assert.Equal("Promoted!", Element("Grid: LeagueLevelup").TextOf("TextBlock:State"));
        // The header keeps the old league while the promotion is on show and moves to the next one
        // after it has been confirmed.
        Assert.Equal(NameOf(league), Element("Grid: Header").TextOf("TextBlock: Title"));
        game.Driver.Wait(1);
        game.Driver.Yes();
        game.Driver.Wait(1);
        Assert.Equal(NameOf(league + 1), Element("Grid: Header").TextOf("TextBlock: Title"));

        // A promotion that was not stored as seen would play again after the restart.
        game.Restart();
        game.OpenRanks();
        Assert.False(game.Driver.Sees("Button: Continue"));
        Assert.Empty(game.Problems);

        // The last character of the position is cut off before parsing, so "12." gives 12.
        // FindOwnRow may scroll the board to reach the row.
        int OwnPlace() => int.Parse(game.FindOwnRow(Element("Grid: League")).TextOf("TextBlock: Position")[..^1]);

        static string NameOf(int league) => LeaderboardUIManager.Instance.GetLeagueName(league, "<MAJOR> <MINOR>");
    }

    [Fact]
    public void The_boards_turn_and_a_row_leads_to_its_captains_base_and_back()
    {
        using var game = PlayedGame.Start(Shielded, pictures: true);
        game.OpenRanks();
        game.Open("Top Cartels");
        game.Driver.Screenshot("board-cartels.png");
        // The footer belongs to the first order of the cartels and has to go as soon as the board
        // turns to the next, before any wait.
        Assert.Equal(UIElement.VisibilityType.Visible, Footer());
        game.Driver.Tap("Button: Sort Next");
        Assert.Equal(UIElement.VisibilityType.Collapsed, Footer());
        game.Driver.Wait(0.5f);
        var best = Element("Grid: Page Top Cartels").BoardRows()[0];
        Assert.Equal(Commodities.XP, best.Need<UIImage>("Image: Commodity").AtlasSprite);
        game.Tap(best.Get<UIButton>()!);
        game.WaitForMembers(MenuController.MenuModes.CartelView);
        game.Run("back");
        game.WaitForScreen(MenuController.MenuModes.Leaderboards);

        game.Open("Top Players");
        game.Driver.Screenshot("board-players.png");
        var page = Element("Grid: Page Top Players");
        Assert.Equal("1,020", game.FindOwnRow(page).TextOf("TextBlock: Commodity"));
        game.Driver.Wait(1);
        game.Driver.Screenshot("board-own.png");
        // BoardRows returns the rows that are visible just now. The upper bound therefore checks
        // that scrolling to the own row has not left ever more rows behind.
        Assert.InRange(page.BoardRows().Length, 8, 20);

        game.Driver.Tap("Button: Sort Next");
        game.Driver.Wait(0.2f);
        game.Driver.Screenshot("board-xp.png");
        var first = page.BoardRows()[0];
        Assert.Equal("Icon_Top_Player1", first.Need<UIImage>("Image: Position").AtlasSprite);
        // Both sides may be shortened, so "1.2k/3k" passes as well as "950/1000".
        Assert.Matches("^[0-9.k]+/[0-9.k]+$", first.TextOf("TextBlock: XP Progress"));

        // The name is read before the menu leads away from the board, to be compared with the
        // captain whose base is opened.
        var name = first.TextOf("SystemText: Name");
        game.Tap(first.Need<UIButton>("Button: Menu"));
        game.Driver.Wait(0.3f);
        game.Driver.Screenshot("board-menu.png");
        game.Driver.Tap("Button: Option 1");
        game.WaitForScreen(MenuController.MenuModes.IslandInspector);
        Assert.Equal(name, game.Profile.ProfilePeek!.Name!.Text);

        game.Run("back");
        game.WaitForScreen(MenuController.MenuModes.Leaderboards);
        Assert.True(Element("Grid: Page Top Players").ActiveInHierarchy);
        Assert.Empty(game.Problems);

        static UIElement.VisibilityType Footer() =>
            Element("Grid: Page Top Cartels").Need<UIElement>("Border: Footer").Visibility;
    }

    [Fact]
    public void The_end_of_a_month_fills_the_hall_of_fame()
    {
        using var game = PlayedGame.Start(WithTrophies(20_000), pictures: true);
        game.OpenRanks();
        game.Driver.Screenshot("league-top.png");
        game.Open("Hall Of Fame");
        Assert.Equal(2, Element("Grid: Page Hall Of Fame").Rows().Length);

        var now = game.Profile.GetServerTime();
        // The time away is all that is left of the season but 30 seconds. With ten days to go it
        // is 9 days, 23 hours, 59 minutes and 30 seconds. The game thus comes up just before the
        // end, and the skip below carries it across.
        game.Restart(Leaderboards.SeasonEnd(now) - now - TimeSpan.FromSeconds(30));
        game.OpenRanks();
        game.Open("Top Players");
        game.Run("skip 30s\nwait 1");
        // The board already names the new season, while the hall of fame lists the one that has
        // ended.
        Assert.Equal("February 2026", Element("Grid: Page Top Players").TextOf("TextBlock: Season"));

        game.Open("Hall Of Fame");
        game.Driver.Screenshot("hall-of-fame.png");
        var rows = Element("Grid: Page Hall Of Fame").Rows();
        Assert.Equal("January 2026", rows[0].TextOf("TextBlock"));
        Assert.StartsWith("1. Mabel (20,000)\n2. ", rows[1].TextOf("SystemText: Content"));

        game.Driver.Tap("Button: Home");
        game.WaitForScreen(MenuController.MenuModes.MainMenu);
        game.OpenChat(ChatWindow.ActiveTab.Rewards);
        game.Driver.Screenshot("season-prize.png");
        // Single fails on a second letter as well as on a missing one, so the prize is announced
        // exactly once.
        var letter = game.ChatRows.Single(row => row.Below<UISystemText>("SystemText: Title").Alive?.Text == "The season is over");
        Assert.Contains(letter.AllBelow<UISystemText>(), text => text.Text.Contains("captains: 1. ", StringComparison.Ordinal));

        game.TapIn(letter, "Button: Action");
        game.Run("wait 4\nscreenshot season-prize-reveal.png");
        game.TapThroughReveal();
        // The points are checked after the reveal has been tapped through, as the letter's button
        // has to be pressed to get them.
        Assert.Equal(2000, game.Player.Commodity(Leaderboards.LegendPoints));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_season_that_ends_before_the_players_eyes_enters_the_open_hall_of_fame()
    {
        using var game = PlayedGame.Start(WithTrophies(20_000));
        var now = game.Profile.GetServerTime();
        // A whole minute is left this time, because the hall of fame has to be open and its rows
        // counted before the season ends.
        game.Restart(Leaderboards.SeasonEnd(now) - now - TimeSpan.FromSeconds(60));
        game.OpenRanks();
        game.Open("Hall Of Fame");
        var before = Element("Grid: Page Hall Of Fame").Rows().Length;

        game.Run("skip 60s\nwait 1");

        var rows = Element("Grid: Page Hall Of Fame").Rows();
        // The ended season goes to the top and adds three rows to the page without its tab being
        // opened again.
        Assert.Equal(("January 2026", before + 3), (rows[0].TextOf("TextBlock"), rows.Length));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void After_a_raid_the_ranks_follow_the_window_as_before()
    {
        using var game = PlayedGame.Start(Shielded, options: PlayedGame.Sized(1024, 640));
        game.OpenRanks();
        game.Driver.Tap("Button: Home");
        game.StartMission("isle01");
        game.WinRaid();
        game.LeaveResults();
        game.Driver.Tap("Button: Home");
        // The window turns upright while home is showing, so the ranks are next opened in a shape
        // they did not have before the raid. They are then widened again while open.
        game.Loop.Resize(540, 960);
        game.Driver.Wait(0.5f);
        game.OpenRanks();
        Assert.True(Element("Grid: Page My League").Get<UIElement>()!.GetIsVisibleInHierarchy());
        game.Loop.Resize(1024, 640);
        game.Driver.Wait(1);

        var places = Element("Grid: Page Top Cartels").BoardRows().Select(row => row.Get<UIElement>()!.Margin.Top).ToList();
        Assert.InRange(places.Count, 5, 20);
        // Distinct drops a repeated height, so two rows on top of each other make the lists
        // differ: 0, 80, 80 would become 0, 80.
        Assert.Equal(places.Distinct(), places);
    }

    [Fact]
    public void A_captain_who_falls_out_of_the_last_league_is_told_so_and_shown_the_way_to_a_raid()
    {
        using var game = PlayedGame.Start(WithTrophies(50), pictures: true);
        game.Driver.Wait(1);
        // The captain starts with just the 50 trophies that the last league asks for. With 20
        // left, 50 less 20 gives the 30 named in the text below.
        game.Edit(player => player.Holds(Commodities.Trophy, 20));
        game.Driver.Wait(11);
        game.OpenRanks();
        game.Driver.Screenshot("league-demoted.png");
        Assert.Equal("Demoted!", Element("Grid: LeagueLevelup").TextOf("TextBlock:State"));
        game.Run("back\nwait 1");
        game.Driver.Screenshot("league-none.png");
        Assert.Equal("You have 20. Only 30 to go!", Element("Grid: No League").TextOf("TextBlock: TrophiesToGo"));

        // The gold is noted first to show that the button leads to the map and that nothing is
        // paid on the way.
        var gold = game.Player.Commodity(Commodities.Gold);
        game.Driver.Tap("Button: Raid");
        game.WaitForScreen(MenuController.MenuModes.Archipelago);
        game.Driver.Wait(2);
        Assert.Equal((MenuModes.Archipelago, gold), (MenuController.GetMode(), game.Player.Commodity(Commodities.Gold)));
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// In the expected rows a star marks the own row and a bar a gap above it. OurPosition counts
    /// from 0, so 9 is shown as 10. With 45 trophies the own row passes 40 and 30 and stands at 8.
    /// With 70 it joins the top, ahead of the captain who has as many, and the rows around it are
    /// left out.
    /// </summary>
    [Theory]
    [InlineData(25, 9, "1:90 2:80 3:70 |8:40 9:30 10:*25 11:20")]
    [InlineData(45, 9, "1:90 2:80 3:70 |8:*45 9:40 10:30 11:20")] // more than the board knew
    [InlineData(70, 9, "1:90 2:80 3:*70 4:70")]
    [InlineData(85, 9, "1:90 2:*85 3:80 4:70")]
    [InlineData(25, 3, "1:90 2:80 3:70 4:*25")] // next after the top
    public void The_own_row_stands_where_the_present_trophies_put_it(int trophies, int ourPosition, string rows)
    {
        using var game = new ConnectedGame();
        // The profile holds the present trophies, while the board's own slot still says 25. The
        // row has to be placed and labelled by the profile.
        game.Profile.FindCard(Commodities.Trophy)!.Value = trophies;
        var own = new MetaPersonalLBSlot { ProfileID = game.Profile.GetAnalID(), Name = new("Before"), Value = 25 };
        var board = new MetaPersonalLB
        {
            OurPosition = ourPosition,
            TopN = [Slot(90), Slot(80), Slot(70)],
            AroundUs = [Slot(40), Slot(30), own, Slot(20)],
        };

        var shown = PlayerPanelSlotData.BuildLeaderboard(board, Content.Trophies, spacer: 80).Cast<PlayerPanelSlotData>().ToList();

        Assert.Equal(rows, string.Join(' ', shown.Select(slot =>
            $"{(slot.SpaceAbove > 0 ? "|" : "")}{slot.VisiblePosition}:{(slot.IsOwn ? "*" : "")}{slot.Values.Value}")));
        Assert.Equal(game.Profile.GetName(), $"{shown.Single(slot => slot.IsOwn).PlayerData.Name}"); // renamed since

        static MetaPersonalLBSlot Slot(int value) => new() { ProfileID = new($"captain{value}"), Value = value };
    }
}
