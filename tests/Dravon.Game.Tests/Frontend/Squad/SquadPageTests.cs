/*
 * Drives the squad page of a running game with mouse scripts and checks the seats that the
 * player's boat ends up with. Open starts a game and goes to the page; Seat and Tile find elements
 * on it, Middle turns them into driver coordinates, and Drag carries a card from one to another.
 * The page works on a draft, while Seats reads the player's own card, so most tests must leave the
 * page, buy something or restart before they look for a change. Banks of four seats follow one
 * another in that list, so seat 1 of barrack 2 has index 9.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Seating the squad with the mouse.</summary>
public sealed class SquadPageTests
{
    /// <summary>
    /// Looked up on each use, so that it still finds the page after the game has left it and come
    /// back.
    /// </summary>
    static SceneObject Page => MenuController.GetSceneRootNode("MenuScene_Squad")!;

    static IEnumerable<UIButton> Tiles => Page.Need("Grid: Items").AllBelow<UIButton>()
        .Where(tile => tile.Visibility == UIElement.VisibilityType.Visible);

    /// <summary>
    /// Tracing the first bank: a newcomer takes seat 3, then swaps with seat 0, and seat 1 is
    /// emptied. That leaves the newcomer, nobody, before[2] and before[0].
    /// </summary>
    [Fact]
    public void Cards_are_seated_swapped_and_taken_out_and_the_server_keeps_all_banks()
    {
        using var game = Open(PreparedPlayers.Captain, pictures: true);
        game.Run("screenshot squad-page.png");
        var before = Seats(game);

        Drag(game, Tile(1), Seat(3), "squad-drag.png");
        Drag(game, Seat(0), Seat(3));
        Drag(game, Seat(1), Tile(0));
        Drag(game, Tile(1), Tile(2)); // no place for a card of the collection
        game.Run("screenshot squad-edited.png\ntap \"Button: Select Barrack 2\"\nwait 1.5");
        Drag(game, Tile(1), Seat(1));
        // Dropping a member on a card of the collection exchanges the two, so seat 1 of this
        // barrack is still taken afterwards, by the other card.
        Drag(game, Seat(1), Tile(3));
        // Nothing has reached the player's card yet, although two barracks were edited: the seats
        // are written when the page is left.
        Assert.Equal(before, Seats(game));

        game.Run("back\nwait for \"Building:HQ\"");
        var after = Seats(game);
        game.Restart();

        Assert.Equal(after, Seats(game));
        Assert.Equal(2, Boat(game).Value);
        Assert.True(Taken(after[0]) && !before.Contains(after[0]) && Taken(after[9]));
        Assert.Equal([BarrackDraft.Nobody, before[2], before[0]], after[1..4]);
        // Barrack 2 was empty before, so its one new member, at index 9, is the only one outside
        // the first bank.
        Assert.Single(after[4..], Taken);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_member_dropped_on_another_gives_up_the_seat_and_leaving_waits_for_the_server()
    {
        using var game = Open(PreparedPlayers.Captain);
        var before = Seats(game);
        Drag(game, Seat(2), Tile(3));

        game.StopServer();
        game.Run("tap \"Button: Map\"");
        game.WaitUntil(() => Window.Asking, "the offer to try again");
        // With the server stopped the page must stay open, since it still holds the unsaved draft.
        // The mode changes only once the second attempt has been answered.
        Assert.Equal(MenuModes.Squad, MenuController.GetMode());
        game.StartServer();
        game.Run("tap \"Try again\"");
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.Archipelago, "the map");

        Assert.DoesNotContain(Seats(game)[2], before);
        Assert.Equal(before[3], Seats(game)[3]);
    }

    /// <summary>
    /// The added card is the only one that is free, as the prepared squad seats everybody else, so
    /// it is the one at Tile(1).
    /// </summary>
    [Fact]
    public void A_new_player_raids_with_the_squad_that_the_page_has_seated()
    {
        using var game = Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Add("squad0026_1_1");
        });
        Drag(game, Tile(1), Seat(0));
        Drag(game, Seat(2), Seat(3));
        var seated = Seats(game);

        game.OnTheMap().Inspect("boot1");
        // Going to the map leaves the page and thereby saves the seats. They are read again here
        // because the list taken before still shows the old squad.
        Assert.NotEqual(seated, Seats(game));
        seated = Seats(game);
        game.Run("tap \"Button: Attack\"");
        game.WaitForMission();

        Assert.Equal(seated[..4], MissionManager.Instance.SelectedSquadCards.Select(member => member.IID));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void While_everybody_is_seated_the_list_says_that_nobody_is_free()
    {
        using var game = Open(PreparedPlayers.LessonsDone);
        // Fetched once and kept: the same text block has to appear and vanish as members leave and
        // take their seats.
        var nobody = Page.Need<UITextBlock>("TextBlock: Nobody");
        Assert.Equal(UIElement.VisibilityType.Visible, nobody.Visibility);

        Drag(game, Seat(0), Tile(0));
        Assert.Equal(UIElement.VisibilityType.Collapsed, nobody.Visibility);

        // The seat was emptied just before, so the tap has no member to lead to and brings up the
        // hint about a free seat.
        game.Tap(Seat(0));
        game.Run("wait 0.5");
        Assert.Equal(
            TextManager.Msg("TOOLTIP_FreeSeat"),
            ModalToolTipDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock: Message").Text);

        Drag(game, Tile(1), Seat(0));
        Assert.Equal(UIElement.VisibilityType.Visible, nobody.Visibility);
    }

    [Fact]
    public void A_member_who_comes_while_another_is_carried_is_shown_once_that_one_is_dropped()
    {
        using var game = Open(PreparedPlayers.Captain);
        var (tiles, from, to) = (Tiles.Count(), Middle(Tile(1)), Middle(Tile(2)));

        // Written out instead of calling Drag, because the new card has to arrive between the
        // press and the release. The drop on another tile seats nobody, so the count can change
        // only through the newcomer.
        game.Run($"press {from.X} {from.Y}\nwait 0.4\nmove to {to.X} {to.Y}");
        game.Edit(player => player.Add("squad0030_1_1"));
        game.Run("release\nwait 1.2");

        Assert.Equal(tiles + 1, Tiles.Count());
    }

    [Fact]
    public void A_restart_does_not_wait_for_seats_that_are_on_their_way()
    {
        using var game = Open(PreparedPlayers.Captain);
        Drag(game, Seat(0), Seat(1));

        game.StopServer();
        game.Run("tap \"Button: Map\"");
        game.WaitUntil(() => Window.Asking, "the offer to try again");
        game.StartServer();
        // The other answer to the question that the page asks when it cannot save. The game must
        // come up again without the seats that were on their way, and both sides must then agree.
        game.Run("tap \"Restart\"\nwait for \"Building:HQ\"");

        Assert.Null(game.FindDisagreement());
    }

    [Fact]
    public void Seats_that_could_not_be_saved_are_sent_again_at_the_next_attempt_to_leave()
    {
        using var game = Open(PreparedPlayers.Captain);
        Drag(game, Seat(0), Seat(1));

        game.Transport.SetMsgNonce(-5);
        game.Run("tap \"Button: Map\"");
        game.WaitUntil(() => Window.Asking, "the error", 10);
        // Noted before the second attempt, so that a request still queued from the first one is
        // not taken for a new one.
        var waiting = game.Transport.RequestsInQueue;
        // Asks for the mode directly, as the error question is still on the screen. The page must
        // refuse to go, but send its seats once more.
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitUntil(() => game.Transport.RequestsInQueue > waiting, "the second attempt", 5);

        Assert.Equal(MenuModes.Squad, MenuController.GetMode());
    }

    [Fact]
    public void Who_closes_the_window_on_the_page_finds_the_squad_as_it_was_left()
    {
        using var game = Open(PreparedPlayers.Captain);
        var before = Seats(game);
        Drag(game, Seat(0), Seat(1));
        // No wait follows, and the page is not left: the restart itself has to keep both the swap
        // and the choice of barrack 1.
        game.Run("tap \"Button: Select Barrack 1\"");

        game.Restart();

        Assert.Equal([before[1], before[0]], Seats(game)[..2]);
        Assert.Equal(1, Boat(game).Value);
    }

    /// <summary>
    /// Barrack 2 has nobody in it, so selecting it must not send an empty squad to the mission. The
    /// first bank is used in its place, both while the mission is inspected and when the attack
    /// starts.
    /// </summary>
    [Fact]
    public void Who_only_looks_at_an_empty_boat_raids_with_the_manned_one()
    {
        using var game = Open(PreparedPlayers.Captain);
        var seated = Seats(game)[..4];
        game.Run("tap \"Button: Select Barrack 2\"\nwait 1");

        game.OnTheMap().Inspect("isle01");
        Assert.Equal(seated, MissionRequirementSet.SquadCards(Boat(game).IID).Select(member => member.Card.IID));
        game.Run("tap \"Button: Squad Select\"\ntap \"Button: Attack\"");
        game.WaitForMission();

        Assert.Equal(seated, MissionManager.Instance.SelectedSquadCards.Select(member => member.IID));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_tap_leads_to_the_member_and_back_to_a_page_that_knows_of_the_new_level()
    {
        using var game = Open(PreparedPlayers.Captain, pictures: true);
        var member = Seats(game)[0];
        Drag(game, Seat(0), Seat(1));
        var seat = Middle(Seat(1));

        game.Run($"tap {seat.X} {seat.Y}\nwait for \"UI Purchase Button\"\nwait 2\nscreenshot squad-member.png");
        // The swap is still a draft when seat 1 is tapped, so the member's page has to be given
        // the one who sits there now, not the one whom the saved seats named.
        Assert.Equal(member, MenuMode_SquadMember.SquadCardList[MenuMode_SquadMember.CurrSquadIdx]);
        game.Run("tap \"UI Purchase Button\"\nwait 2");
        game.Run("back\nwait for \"Button: Stats\"\nwait 1\nscreenshot squad-back.png");

        Assert.Equal(member, Seats(game)[1]);
        // The level was bought on the other page. The text shows that the card was refreshed on
        // return, and the line before that the swap outlived the visit.
        Assert.Equal("9/10", Seat(1).Host.Need<UITextBlock>("TextBlock: XP").Text);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_clicks_on_slowly_gets_what_the_first_click_opened()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, options: PlayedGame.Sized(1100, 620));
        game.Run("wait for \"Button:Build\"\nwait 1");
        ClickTwice("Button:Build");
        Assert.True(UIBuildDialog.IsShowing());

        game.Run("back\nwait 1\ntap \"Button: Squad\"\nwait for \"Button: Level Up\"\nwait 1.5");
        ClickTwice("Button: Level Up");
        Assert.True(ModalPurchaseListDialog.FetchDialog()!.IsOpen);

        game.Run("back\nwait 1");
        ClickTwice("Grid: Card 0");
        Assert.Equal(Seats(game)[0], MenuMode_SquadMember.SquadCardList[MenuMode_SquadMember.CurrSquadIdx]);
        Assert.Equal(MenuModes.SquadMember, MenuController.GetMode());

        void ClickTwice(string name)
        {
            // The place is worked out once, before the first click. The second click must hit the
            // same spot, whatever has opened there, and looking the name up again could lead it
            // elsewhere.
            var place = Driver.Locate!(name)!.Value.Center / new Vector2(Window.Width, Window.Height);
            // The invariant format keeps a decimal point in the script under any regional setting.
            var click = FormattableString.Invariant($"press {place.X} {place.Y}\nrelease\n");
            game.Run($"{click}wait 0.5\n{click}wait 1.5");
        }
    }

    [Fact]
    public void What_a_level_has_added_is_no_longer_told_on_the_next_visit()
    {
        using var game = Open(player =>
        {
            PreparedPlayers.Captain(player);
            foreach (var medal in Commodities.Medals)
                player.Give(medal, 1000);
        });
        // Goes to the first member and waits until the page can be used. It runs twice: the gain
        // after a "+" belongs to the visit on which the level was bought and must be gone on the
        // next.
        const string Visit = "tap \"Grid: Card 0\"\nwait for \"UI Purchase Button\"\nwait 1";
        game.Run($"{Visit}\ntap \"UI Purchase Button\"\nwait 0.5");
        Assert.Contains("+", Health());

        game.Run($"tap \"Button: Back\"\nwait for \"Button: Stats\"\nwait 1\n{Visit}");
        Assert.DoesNotContain("+", Health());

        static string Health() =>
            MemberStage.Root.Need("Link: Progress: HP").Need<UITextBlock>("ValueText").Text;
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_promotion_that_ends_on_the_page_shows_at_once(bool seated)
    {
        using var game = Open(player =>
        {
            PreparedPlayers.Captain(player);
            var seats = player.Cards.First(card => card.FID.HasPrefix("barrackSquadGull")).AssignedIIDs!;
            var member = seated
                ? player.Find(seats[0])!
                : player.Context.Cards(CardTypes.Squad).First(card => !seats.Contains(card.IID));
            // The name ends in rank and level, here rank 2 and level 10. When the promotion ends,
            // the card must show rank 3 and 11/15. Skipping 11 minutes passes the end of the
            // 10-minute upgrade.
            member.FID = $"{FriendlyIDs.Base(member.FID)}_2_10";
            player.StartUpgrade(member, TimeSpan.FromMinutes(10));
        });
        // The element is found before the promotion ends and read again afterwards, so the page
        // has to update the card in place.
        var card = seated ? Seat(0) : Tile(1); // the collection begins with the highest rank

        Assert.Equal("2", Rank());
        game.Run("skip 11m\nwait 1");

        Assert.Equal("3", Rank());
        Assert.Equal("11/15", card.Host.Need<UITextBlock>("TextBlock: XP").Text);
        Assert.Empty(game.Problems);

        string Rank() => card.Host.Need<UITextBlock>("TextBlock: Rank").Text;
    }

    [Fact]
    public void A_promotion_that_ends_behind_the_boosts_counts_as_it_does_on_a_new_visit()
    {
        using var game = Open(player =>
        {
            PreparedPlayers.Captain(player);
            var member = player.Context.Cards(CardTypes.Squad)[0];
            (member.FID, member.Buffs) = ($"{FriendlyIDs.Base(member.FID)}_3_15", [0, 1]);
            player.StartUpgrade(member, TimeSpan.FromMinutes(10));
        });

        // The upgrade ends while the boosts cover the page. The total read after closing them must
        // equal the one that a newly opened page works out.
        game.Run("tap \"Button: Stats\"\nwait 1.5\nskip 11m\nwait 1\nback\nwait 1");
        var attack = Attack();
        game.Run("back\nwait for \"Building:HQ\"\ntap \"Button: Squad\"\nwait for \"Button: Stats\"\nwait 1");

        Assert.Equal(Attack(), attack);

        static string Attack() => Page.Need<UITextBlock>("TextBlock: Total ATK").Text;
    }

    [Fact]
    public void A_card_that_is_held_but_not_moved_shows_large_and_the_order_is_remembered()
    {
        using var game = Open(PreparedPlayers.Captain, pictures: true);
        var tile = Middle(Tile(2));

        // The same press and hold as in Drag, but with no move before the release, which opens the
        // large card instead of seating it.
        game.Run($"press {tile.X} {tile.Y}\nwait 0.4\nrelease\nwait 2");
        Assert.True(ModalFullCardDialog.IsActive());
        game.Run("back\nwait 1\ntap \"Button: Sort\"\nwait 1\nscreenshot squad-sorted.png");
        // Scrolls the collection, so that its first row lies more than a tenth of the window away
        // from where it was. On the next visit the list must begin at the top again, while the
        // chosen order outlasts even a restart.
        game.Driver.Drag(new Vector2(0.5f, 0.2f), new Vector2(0.5f, 0.5f), 0.1f);
        game.Run("wait 2\nscreenshot squad-missing.png");
        Assert.NotEqual(tile.Y, Middle(Tile(2)).Y, 0.1f);
        game.Run("back\nwait 1\ntap \"Button: Squad\"\nwait for \"Button: Level Up\"\nwait 1");
        Assert.Equal(tile.Y, Middle(Tile(2)).Y, 0.01f);
        game.Restart();
        game.Run("tap \"Button: Squad\"\nwait for \"Button: Level Up\"");

        Assert.Equal("By attack", Page.Need<UITextBlock>("TextBlock: Header").Text);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_boat_is_upgraded_and_a_golden_seat_makes_its_member_stronger()
    {
        using var game = Open(PreparedPlayers.Captain, pictures: true);
        var (gold, gems) = (game.Player.Commodity(Commodities.Gold), game.Player.Commodity(Commodities.Gem));
        var before = Seats(game);
        Drag(game, Seat(0), Seat(1));

        game.Run("tap \"Button: Level Up\"\nwait 1\nscreenshot squad-offers.png\ntap \"UI Purchase Button\"\nwait 1");
        // Buying the boat's upgrade has already saved the swapped seats, although the page was not
        // left.
        Assert.Equal([before[1], before[0]], Seats(game)[..2]);
        game.Run("tap \"Button: Level Up\"\nwait 1");
        // Several offers carry the same button name, so a tap by name could not choose between
        // them. The last one is picked from the list and tapped by its position.
        var offer = Middle(ModalPurchaseListDialog.FetchDialog()!.Host.AllBelow<UIButton>()
            .Last(button => button.Name == "UI Purchase Button"));
        game.Run($"tap {offer.X} {offer.Y}\nwait 1");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Run("tap \"Button: Purchase\"\nwait 1");
        game.Run("screenshot squad-golden.png\ntap \"Button: Stats\"\nwait 1.5\nscreenshot squad-boosts.png");

        Assert.Equal(("barrackSquadGull_2", 1), (Boat(game).FID, Boat(game).Buffs![0]));
        Assert.Equal(gold - 6000, game.Player.Commodity(Commodities.Gold));
        Assert.Equal(gems - 40, game.Player.Commodity(Commodities.Gem));
        // Seat 0 is golden and now holds before[1], whose health counts 1.25 times. Each member is
        // cut to a whole number before the sum: 101 would count as 126, not 126.25.
        Assert.Equal(
            MenuMode_Helpers.FormatNumber(
                before.Sum(id => (int)(SquadCardDefinition.GetHP(game.Player.FindCard(id)!) * (id == before[1] ? 1.25f : 1)))),
            Page.Need<UITextBlock>("TextBlock: Total HP").Text);
        var dialog = ModalBoostersStatsDialog.FetchDialog()!.Host;
        var health = SquadCardDefinition.GetHP(game.Player.FindCard(before[1])!);
        // The boosted value and the gain are cut separately from the plain health: 101 gives 126
        // and 25.
        Assert.Equal(
            ModalBoostersStatsDialog.GetValueText((int)(health * 1.25f), (int)(health * 0.25f)),
            dialog.Need("Grid: Squad 0").Need<UITextBlock>("TextBlock: HP").Text);
        Assert.Equal(
            $"{SquadCardDefinition.GetBoostedATK(game.Player.FindCard(before[3])!)}",
            dialog.Need("Grid: Squad 3").Need<UITextBlock>("TextBlock: ATK").Text);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_bigger_boat_invites_a_member_ashore_to_the_rank_that_it_now_takes()
    {
        using var game = Open(player =>
        {
            PreparedPlayers.Captain(player);
            var seats = player.Cards.First(card => card.FID.HasPrefix("barrackSquadGull")).AssignedIIDs!;
            var member = player.Context.Cards(CardTypes.Squad).First(card => !seats.Contains(card.IID));
            member.FID = $"{FriendlyIDs.Base(member.FID)}_2_10";
            var medals = player.Data.Definitions.CardDefinition(member.FID)!.LevelUpCost[0];
            // He holds exactly what the next rank costs, so only the rank of the boat can keep the
            // invitation back.
            player.Holds(medals.Commodity, medals.Amount);
        });
        var news = Tile(1).Host.Need<UITextBlock>("TextBlock: XP Alternate"); // the highest rank comes first
        game.Run("wait 2");
        Assert.NotEqual("Promote!", news.Text);

        game.Run("tap \"Button: Level Up\"\nwait 1\ntap \"UI Purchase Button\"");

        // The text block was taken before the purchase, so the tile must change in place, without
        // a new visit to the page.
        game.WaitUntil(() => news.Text == "Promote!", "the invitation");
    }

    [Fact]
    public void While_another_squad_slides_in_a_card_finds_its_seat_and_a_tap_takes_nobody_out()
    {
        using var game = Open(player =>
        {
            // All are above the rank of this boat, in both squads.
            PreparedPlayers.Veteran(player);
            // Both barracks get the same four members. Their rank is too high for this boat, so a
            // tap on a seat at rest would take one out, and a tap during the slide must not.
            var boat = player.Cards.First(card => card.FID.HasPrefix("barrackSquadGull"));
            (boat.FID, boat.AssignedIIDs) = ("barrackSquadGull", [.. boat.AssignedIIDs![..4], .. boat.AssignedIIDs![..4]]);
        });
        // The places are measured while everything is at rest, because the seats are moving when
        // the script presses and releases there.
        var (before, seat, tile, other) = (Seats(game), Middle(Seat(0)), Middle(Tile(1)), Middle(Seat(2)));

        game.Run($"tap \"Button: Select Barrack 1\"\ntap {seat.X} {seat.Y}\nwait 1\ntap \"Button: Select Barrack 0\"");
        game.Run($"press {tile.X} {tile.Y}\nwait 0.3\nmove to {other.X + 0.03f} {other.Y + 0.02f}\nwait 0.05\nrelease\nwait 1");
        game.Run("back\nwait for \"Building:HQ\"");

        var after = Seats(game);
        Assert.NotEqual(before[2], after[2]);
        // Seat 2 is put back to its old member for the comparison, so it must be the only seat
        // that has changed in either squad.
        Assert.Equal(before, [.. after[..2], before[2], .. after[3..]]);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// A tap on a seat normally opens the member's page. Here it must empty the seat, and the
    /// neighbour, whose rank is also too high, must stay.
    /// </summary>
    [Fact]
    public void A_tap_takes_out_a_member_whose_rank_is_too_high()
    {
        using var game = Open(
            player =>
            {
                PreparedPlayers.Veteran(player);
                player.Cards.First(card => card.FID.HasPrefix("barrackSquadGull")).FID = "barrackSquadGull";
            },
            pictures: true);
        var seat = Middle(Seat(0));

        game.Run($"screenshot squad-too-high.png\ntap {seat.X} {seat.Y}\nwait 0.5\nback\nwait for \"Building:HQ\"");

        Assert.Equal([false, true], Seats(game)[..2].Select(Taken));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void In_a_wide_window_a_card_pulled_sideways_is_seated_at_once_and_its_skill_is_told()
    {
        var wide = PlayedGame.Sized(1280, 720);
        using var game = Open(PreparedPlayers.Captain, pictures: true, wide);
        var before = Seats(game);
        var notes = Page.Need("Note 0").Need<UITextBlock>("TextBlock: Name");
        var pupil = notes.Text;
        Assert.True(Middle(Tile(1)).X > 0.5f && Middle(Seat(3)).X < 0.5f && notes.GetIsVisibleInHierarchy());

        var (tile, seat) = (Middle(Tile(1)), Middle(Seat(0)));
        // There is no wait between press and move, unlike in Drag: in this layout the collection
        // lies beside the seats, and a sideways pull picks the card up without a hold.
        game.Run($"press {tile.X} {tile.Y}\nmove to {seat.X} {seat.Y}\nscreenshot squad-wide.png\nrelease\nwait 1.2");
        Assert.NotEqual(pupil, notes.Text);

        game.Run("back\nwait for \"Building:HQ\"");
        Assert.NotEqual(before[0], Seats(game)[0]);
        Assert.Equal(before[1..], Seats(game)[1..]);
        Assert.Empty(game.Problems);
    }

    static PlayedGame Open(Action<PlayerProfile> player, bool pictures = false, LoopOptions? options = null)
    {
        var game = PlayedGame.Start(player, pictures, options: options);
        game.Run("tap \"Button: Squad\"\nwait for \"Button: Level Up\"\nwait 1.5");
        return game;
    }

    /// <summary>
    /// Reads the player's data and not the page, so changes that are still only a draft do not show
    /// here.
    /// </summary>
    static MetaCard Boat(PlayedGame game) => BarrackCardDefinition.BuildBarrackList(game.Player)[0].Card!;

    static List<MetaID> Seats(PlayedGame game) => SquadBuilderHelper.Seats(Boat(game));

    static bool Taken(MetaID seat) => seat != BarrackDraft.Nobody;

    static UIElement Seat(int position) => Page.Need<UIElement>($"Grid: Card {position}");

    /// <param name="place">In the collection's first row, which begins with the tile that takes a member out.</param>
    static UIElement Tile(int place) => Tiles.Single(tile => (tile.Row, tile.Column) == (0, place));

    /// <summary>As the driver counts: in shares of the window, from below.</summary>
    static Vector2 Middle(UIElement element)
    {
        var share = UIUtility.CalculateRenderRect(element, uiSpace: true).Center / element.Root!.RenderSize.ToVector();
        // The rectangle counts from above, the driver from below: a centre at 155 in a window 620
        // high is 0.25 from above and becomes 0.75.
        return share with { Y = 1 - share.Y };
    }

    /// <summary>
    /// Both places are measured before the press, as the page may shift once a card is lifted. The
    /// hold of 0.4 seconds picks the card up, the target is missed by a little on purpose, and the
    /// picture is taken while the card is still held.
    /// </summary>
    static void Drag(PlayedGame game, UIElement from, UIElement to, string? picture = null)
    {
        var (start, end) = (Middle(from), Middle(to));
        game.Run($"press {start.X} {start.Y}\nwait 0.4\nmove to {end.X + 0.03f} {end.Y + 0.02f}");
        if (picture != null)
            game.Driver.Screenshot(picture);
        game.Run("release\nwait 1.2");
    }
}
