/*
 * Plays out life in a cartel on the screens: finding, joining, founding, running and leaving one,
 * and what that changes on the island, the map and in the quests. A test starts a game with a
 * prepared player, taps its way through, and compares the rows on the screen with the client's
 * profile or the server's state. A restart shows what has been kept, and with a time away it also
 * lets letters, answers and new members arrive. Lists fill some time after their screen opens, so
 * the waits have to come before rows are read or tapped.
 */
using Dravon.Server;
using static Dravon.Game.Tests.CartelSteps;

namespace Dravon.Game.Tests;

public sealed class CartelScreenTests
{
    /// <summary>
    /// Reads the texture's name off the active flags. Single throws if two flags differ or none is
    /// there, so each use also checks that they agree.
    /// </summary>
    static string Emblem => SceneObject.All<ClanBrand>(inactive: false)
        .Select(brand => brand.Get<Renderer>()!.MaterialAt(brand.MatIndex)!.GetTexture("_MainTex")!.Name)
        .Distinct().Single();

    [Fact]
    public void A_cartel_is_joined_flies_its_emblem_whichever_other_is_looked_at_and_is_left_again()
    {
        using var game = PlayedGame.Start(Loner, pictures: true);
        game.OpenChatAt("Cartel");
        game.Driver.Screenshot("cartel-suggestions.png");
        var suggested = Rows("Cartel: ");
        game.Run("back\nwait 1");
        game.OpenChatAt("Cartel");
        Assert.NotEqual(suggested, Rows("Cartel: ")); // each opening suggests others
        // The last word of a name just suggested is typed as the search, so at least that cartel
        // can be found whatever the suggestions were.
        var word = Rows("Cartel: ")[0].Split(' ')[^1];
        game.Driver.Tap("Button: Edit Text");
        game.Driver.Type(word);
        game.Driver.Wait(0.5f);
        var found = Rows("Cartel: ");
        game.Driver.Tap($"Cartel: {found[0]}");
        game.WaitForMembers(MenuModes.CartelView);
        game.Driver.Back();
        game.Run("wait for \"Button: Edit Text\"\nwait 1");
        // Coming back from a cartel's page has to keep the results of the search instead of
        // suggesting others.
        Assert.Equal(found, Rows("Cartel: "));
        game.Driver.Tap($"Cartel: {found[0]}");
        game.WaitForMembers(MenuModes.CartelView);
        // Before joining, the profile's cartel data is that of the cartel being looked at. It is
        // kept here to compare with after joining and after looking at another.
        var cartel = ProfileManager.Instance.CartelData!;
        Assert.Equal(cartel.NumMembers, Rows("Member: ").Length);
        game.Run("""
            screenshot cartel-view.png
            tap "Button: Action"
            """);
        game.ComeHome();
        // The emblem's number is part of the texture's name, written with two digits: icon 7 is
        // looked for as "07".
        Assert.Contains($"{cartel.Icon:D2}", Emblem, StringComparison.Ordinal);

        game.Restart();
        game.Run("wait 1\nscreenshot cartel-emblem.png");
        game.OpenOwnCartel();
        Assert.Contains("Mabel", Rows("Member: "));
        game.Run("""
            screenshot cartel-own.png
            tap "Button: Tab Search"
            tap "Button: Do Search"
            wait 0.5
            screenshot cartel-search.png
            """);
        // The other cartel needs a different icon, or the check that the player's own emblem stays
        // would pass even if it had been replaced.
        var other = ProfileManager.Instance.GetCartelOverviews()!.First(found => found.Icon != cartel.Icon);
        game.Driver.Tap("Button: Edit Text");
        // Typing the name in capitals also checks that the search doesn't mind the case.
        game.Driver.Type(other.Name!.Text.ToUpperInvariant());
        game.Driver.Tap($"Cartel: {other.Name}");
        game.WaitForMembers(MenuModes.CartelView);
        Assert.Equal(cartel.Icon, LevelBuilder.PlayerClanIndex);

        game.Driver.Back();
        game.WaitForMembers(MenuModes.Cartel);
        game.Driver.Back();
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 1\ntap \"Button: Info\""); // at home the chat has opened again
        game.WaitForMembers(MenuModes.Cartel);
        Assert.True(game.Driver.Sees("Grid: Page Search")); // the page that was open last
        game.Driver.Tap("Button: Tab Cartel");
        MenuMode_Archipelago.ReturnTo(new Destination.Island("ladA")); // as if they had come from there
        game.Driver.Tap("Button: Action");
        game.Confirm("CARTEL_LeavePrompt_Title");
        game.WaitForScreen(MenuModes.MainMenu);
        // Leaving leads home and must also drop the island set as the way back above, or the map
        // would still count as showing it.
        Assert.False(MenuMode_Archipelago.ShowsIsland);
        Assert.Contains("00", Emblem, StringComparison.Ordinal);
        game.Run("wait for \"Button: Edit Text\"\nwait 1\nscreenshot cartel-left.png"); // the chat opens by itself
        Assert.NotEmpty(Rows("Cartel: "));

        game.Restart();
        Assert.False(game.Player.InCartel);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_closed_cartel_is_asked_once_and_one_that_wants_more_trophies_says_so()
    {
        using var game = PlayedGame.Start(Loner);
        // This cartel asks for more trophies than the loner has, so the button brings a refusal
        // and no request.
        MenuMode_CartelView.ShowWithCartel("cartel118");
        game.WaitForMembers(MenuModes.CartelView);
        game.Driver.Tap("Button: Action");
        game.Confirm("CARTEL_NotEnoughTrophies_Title");

        MenuMode_CartelView.ShowWithCartel("cartel1");
        game.WaitForMembers(MenuModes.CartelView);
        game.Driver.Tap("Button: Action");
        game.Confirm("CARTEL_JoinInviteOnly_Title");
        game.Driver.Back();
        game.WaitForMembers(MenuModes.CartelView);
        // The two pages were opened one on top of the other, so going back from cartel1 shows
        // cartel118 again, and the profile's cartel data has to follow.
        Assert.Equal("cartel118", ProfileManager.Instance.CartelData!.InternalID!);

        // That the cartel has been asked must outlive a restart. The tap below goes to a place on
        // the screen and not to a button's name, so it doesn't depend on a button being found
        // there.
        game.Restart();
        MenuMode_CartelView.ShowWithCartel("cartel1");
        game.WaitForMembers(MenuModes.CartelView);
        game.Driver.Tap(0.5f, 0.06f);
        game.Driver.Wait(1);
        Assert.Equal("", Message);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_answer_of_a_closed_cartel_is_a_letter_that_lets_the_player_in()
    {
        using var game = PlayedGame.Start(Loner, pictures: true);
        MenuMode_CartelView.ShowWithCartel("cartel1");
        game.WaitForMembers(MenuModes.CartelView);
        game.Driver.Tap("Button: Action");
        game.Confirm("CARTEL_JoinInviteOnly_Title");

        // Closed cartels answer later, by letter. Five minutes away are enough for the answer to
        // be in the inbox when the game starts again.
        game.Restart(away: TimeSpan.FromMinutes(5));
        game.OpenChatAt("Inbox");
        game.Run("""
            screenshot cartel-letter.png
            tap "Button: Action1"
            wait 3
            screenshot cartel-letter-accepted.png
            """);

        Assert.Equal("cartel1", game.Player.Profile.CartelUID!);
        Assert.Contains($"{ProfileManager.Instance.CartelData!.Icon:D2}", Emblem, StringComparison.Ordinal);
        Assert.Empty(game.Problems);
    }

    /// <summary>
    /// An answer can be lost in two ways: the player joins and leaves another cartel in the
    /// meantime, or stays away until the letter is gone. After either, the same cartel has to take
    /// a new request.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_closed_cartel_can_be_asked_again_after_its_answer_was_lost(bool joinsAnother)
    {
        using var game = PlayedGame.Start(Loner);
        Ask();
        if (joinsAnother)
        {
            // Both requests go straight to the profile, since the screens for joining and leaving
            // have their own test. They need this order, as there is nothing to leave before
            // joining.
            game.Profile.RequestJoinCartel(new("cartel0"));
            game.Profile.RequestLeaveCartel();
            game.Driver.Wait(1);
        }
        else
        {
            // Two absences, because the letter must first arrive and then grow old: ten minutes
            // for the answer, fifteen days for it to lapse.
            game.Restart(away: TimeSpan.FromMinutes(10));
            game.Restart(away: TimeSpan.FromDays(15));
        }

        // The second request has to meet the same dialog as the first. Were the cartel still taken
        // as asked, that dialog would be missing and the test would stop here.
        Ask();
        Assert.Empty(game.Problems);

        void Ask()
        {
            MenuMode_CartelView.ShowWithCartel("cartel1");
            game.WaitForMembers(MenuModes.CartelView);
            game.Driver.Tap("Button: Action");
            game.Confirm("CARTEL_JoinInviteOnly_Title");
            game.Driver.Back();
            game.WaitForScreen(MenuModes.MainMenu);
        }
    }

    [Fact]
    public void A_leader_lets_in_one_who_asks_and_invites_another_from_their_island()
    {
        // Set by the preparation below, which runs while the game starts, so it has a value before
        // its first use.
        Captain guest = null!;
        using var game = PlayedGame.Start(
            player =>
            {
                Loner(player);
                // The charter has to be in the ledger before the player enters the cartel of that
                // name. It is closed to strangers, so newcomers come by request or invitation.
                player.State<CartelLedger>().Charters["own"] =
                    new("The Gulls", "Ahoy", 2, MetaCartel.Accessibility.InviteOnly, 0);
                CartelMembership.Enter(player, "own");
                // Someone who already has a cartel wouldn't do as a guest, so one without is
                // picked.
                guest = player.World.Captains.Last(captain => captain.Cartel == null);
            },
            pictures: true);
        MenuMode_IslandInspector.ShowIslandForPlayer(guest.ID, -1, guest.Trophies);
        game.WaitForIsland();
        game.Run("""
            tap "Button: Menu"
            tap "Button: Option 1"
            """);
        game.Confirm("CHAT_PopUpMenu_InviteToJoinCartel_Title");

        // The absence gives the invited guest time to come in and another captain time to ask,
        // whose request is accepted in the chat below.
        game.Restart(away: TimeSpan.FromMinutes(5));
        game.OpenChatAt("Cartel");
        game.Run("""
            screenshot cartel-request.png
            tap "Button: Accept"
            wait 2
            """);

        game.Restart();
        game.OpenOwnCartel();
        // Three are the player, the captain whose request was accepted and the guest who was
        // invited.
        Assert.Equal(3, Rows("Member: ").Length);
        Assert.Contains(guest.Name, Rows("Member: "));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_founder_fills_in_the_form_and_later_edits_promotes_and_throws_out()
    {
        using var game = PlayedGame.Start(Loner, pictures: true);
        game.OpenChatAt("Cartel");
        game.Driver.Tap("Button: Create");
        game.WaitForScreen(MenuModes.CartelUtils);
        game.Driver.Screenshot("cartel-create-empty.png");
        // Trying with an empty form first shows that a cartel without a name is refused and that
        // the form stays open to be filled in.
        game.Driver.Tap("Button: Create");
        game.Confirm("CARTEL_BlankName_Title");
        // One step back and two forward leave the trophies one step above where the form began,
        // and try both buttons. They are read back as 200 at the end.
        game.Run("""
            tap "Button: Name"
            type "The Gulls"
            tap "Button: Description"
            type "We steal chips, not thunder. Everybody gives guards, and nobody sings before noon on a weekday."
            tap "Button: Icon"
            wait 0.5
            screenshot cartel-icons.png
            tap "Button: Icon 7"
            tap "Button: Previous Min Trophy"
            tap "Button: Next Min Trophy"
            tap "Button: Next Min Trophy"
            screenshot cartel-create.png
            tap "Button: Create"
            """);
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Contains("07", Emblem, StringComparison.Ordinal);

        // A new cartel needs time to fill: after an hour there must be at least two others, one to
        // promote and one to throw out.
        game.Restart(away: TimeSpan.FromHours(1));
        game.OpenOwnCartel();
        // The names are copied once, because each change fetches the list again and may reorder
        // it. Picking by position later could hit somebody else.
        var others = Rows("Member: ").Except(["Mabel"]).ToList();
        game.Choose(others[0], "CARTEL_PopUpMenu_PromoteToElder");
        game.WaitForMembers(MenuModes.Cartel);
        game.Choose(others[1], "CARTEL_PopUpMenu_Kick");
        game.Confirm("CARTEL_KickPrompt_Title");
        game.WaitForMembers(MenuModes.Cartel);
        Assert.DoesNotContain(others[1], Rows("Member: "));
        Assert.Equal("Elder", SceneObject.Named($"Member: {others[0]}")!.Need<UISystemText>("SystemText: Info").Text);
        game.Run("""
            screenshot cartel-leader.png
            tap "Button: Settings"
            tap "Button: Next Type"
            screenshot cartel-config.png
            tap "Button: Action"
            """);
        game.WaitForMembers(MenuModes.Cartel);

        // Everything is read again after a restart, so the form, the changed type, the promotion
        // and the removal must have reached the server and not just the screen.
        game.Restart();
        game.OpenOwnCartel();
        var profile = ProfileManager.Instance;
        Assert.Equal(
            ("The Gulls", 7, MetaCartel.Accessibility.InviteOnly, 200),
            (profile.CartelData!.Name!.Text, profile.CartelData.Icon, profile.CartelData.Access,
                profile.CartelData.MinTrophies));
        Assert.Equal(others[0], profile.CartelMembers!.Single(member => member.Rank == MetaCartelRank.Elder).Name!);
        Assert.DoesNotContain(others[1], Rows("Member: "));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_leader_demotes_an_elder_and_is_asked_before_making_another_leader()
    {
        var elder = "";
        using var game = PlayedGame.Start(player =>
        {
            Member(player);
            var ledger = player.State<CartelLedger>();
            // The preparation makes the player leader and gives the captain with the most trophies
            // a seat as elder, so there is somebody to demote. The name is kept for finding their
            // row later.
            var top = player.CaptainsOf("cartel0").MaxBy(one => one.Trophies)!;
            (ledger.OwnRank, elder) = (MetaCartelRank.Leader, top.Name);
            ledger.Seats[top.ID] = new("cartel0", MetaCartelRank.Elder, player.Now);
        });
        game.OpenOwnCartel();

        game.Choose(elder, "CARTEL_PopUpMenu_DemoteToMember");
        game.WaitForMembers(MenuModes.Cartel);
        Assert.Equal(TextManager.Msg("CARTEL_Stature_Member"), Rank());

        // Demoting went through without a question, but making another leader has to be confirmed
        // first. The new rank then reads as leader, although the menu's key speaks of a co-leader.
        game.Choose(elder, "CARTEL_PopUpMenu_PromoteToCoLeader");
        game.Confirm("CARTEL_PromoteToCoLeader_Title");
        game.WaitForMembers(MenuModes.Cartel);
        Assert.Equal(TextManager.Msg("CARTEL_Stature_Leader"), Rank());
        Assert.Empty(game.Problems);

        // Looks the row up anew at each call, as the list is fetched again after a change. Call it
        // only after waiting for the members.
        string Rank() => SceneObject.Named($"Member: {elder}")!.Need<UISystemText>("SystemText: Info").Text;
    }

    [Fact]
    public void The_way_to_the_map_from_a_test_of_the_own_island_shows_no_chat()
    {
        using var game = PlayedGame.Start(Member);
        game.OpenOwnCartel();
        // The player's own row offers a test attack on their own island. Going from there to the
        // map skips the home screen, where the chat opens by itself.
        game.Choose("Mabel", "CARTEL_PopUpMenu_TestBase");
        game.Run("wait for \"Button: CloseDialog\"\nwait 1");
        game.Attack();
        game.Run("wait 1\ntap \"Button: Map\"");
        game.WaitForScreen(MenuModes.Archipelago);

        Assert.False(ModalLeftStripDialog.IsChatWindowActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_member_who_leaves_while_their_menu_is_open_also_leaves_the_list()
    {
        using var game = PlayedGame.Start(Leader);
        game.OpenOwnCartel();
        var gone = Rows("Member: ").Where(name => name != "Mabel").ElementAt(1); // the first is an elder
        // Removes the member on the server behind the client's back. The open list still shows
        // them, so the kick that follows is for somebody who is already gone.
        game.Server.Edit(game.Profile.GetUID(), player => CartelMembership.Dismiss(
            player, player.CaptainsOf("cartel0").Single(one => one.Name == gone), player.Now, ChatKeys.KickedByPlayer));

        game.Choose(gone, "CARTEL_PopUpMenu_Kick");
        game.Confirm("CARTEL_KickPrompt_Title");
        // The server's refusal is shown as an error, and after it the list has to be fetched
        // again, or the row would stay.
        game.Confirm("CARTEL_GenericError_Title");
        game.WaitForMembers(MenuModes.Cartel);

        Assert.DoesNotContain(gone, Rows("Member: "));
        Assert.False(UIHelper.WaitDialogIsActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_motto_that_a_leader_leaves_alone_stays_in_every_readers_language()
    {
        using var game = PlayedGame.Start(Leader);
        game.OpenOwnCartel();
        var motto = game.Profile.CartelData!.Motto!.Text;
        // The motto must be the key of a text for this test to mean anything. Saving the form has
        // to send that key back, not the words the leader read, which would fix it in one
        // language.
        Assert.True(TextManager.GetHasMessage(motto));

        game.Driver.Tap("Button: Settings");
        game.WaitForScreen(MenuModes.CartelConfig);
        game.Run("tap \"Button: Next Type\"\ntap \"Button: Action\"");
        game.WaitForMembers(MenuModes.Cartel);

        Assert.Equal(
            (motto, MetaCartel.Accessibility.InviteOnly),
            (game.Profile.CartelData!.Motto!.Text, game.Profile.CartelData.Access));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_captain_who_stays_alone_is_invited_and_reads_the_motto_in_words()
    {
        using var game = PlayedGame.Start(Loner, pictures: true);
        // Two hours without a cartel are enough for an invitation to arrive in the inbox.
        game.Restart(away: TimeSpan.FromHours(2));
        game.OpenChatAt("Inbox");
        game.Run("screenshot cartel-invitation.png\ntap \"Button: Action1\"\nwait 3\nback\nwait 1");
        Assert.True(game.Player.InCartel);

        game.OpenOwnCartel();
        Assert.Equal(
            TextManager.Msg(ProfileManager.Instance.CartelData!.Motto!.Text),
            MenuController.GetSceneRootNode("MenuScene_Cartel")!.Need<UISystemText>("SystemText: Motto").Text);
        // The edit changes nothing: it is the way to the server's data, here to check that every
        // motto there is a key with a text. The key is passed as the message, so a failure names
        // it.
        game.Server.Edit(ProfileManager.Instance.GetUID(), player =>
            Assert.All(player.Data.Population.Mottos, key => Assert.True(TextManager.GetHasMessage(key), key)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Members_show_their_shares_of_an_event_and_the_best_cartels_of_a_season_wear_a_halo()
    {
        using var game = PlayedGame.Start(Member, pictures: true);
        // Long enough for an event to have given the members shares and for a season to have
        // ranked the cartels.
        game.Restart(away: TimeSpan.FromDays(37));
        game.OpenOwnCartel();
        // Six taps bring the list from its first order, by trophies, to the one by shares. A new
        // order put in between would change this number.
        for (var tap = 0; tap < 6; tap++)
            game.Driver.Tap("Button: Sort");
        game.Driver.Screenshot("cartel-shares.png");
        var shares = Rows("Member: ")
            .Select(name => SceneObject.Named($"Member: {name}")!.Need<UITextBlock>("TextBlock: Commodity").Text)
            .Select(text => text == "-" ? -1 : float.Parse(text.TrimEnd('%'))).ToList();
        // A dash means no share and counts as -1, so it has to stand below 0%: "40%", "0%" and "-"
        // become 40, 0 and -1, which is in order.
        Assert.Equal(shares.OrderDescending(), shares);
        // The shares are rounded for display, so their sum may miss 100 a little. The dashes are
        // left out, as each would take one off.
        Assert.InRange(shares.Where(share => share > 0).Sum(), 98, 102);

        var best = "";
        // The best cartel is looked up on the server by its trophies, to have something
        // independent of the halos on the screen.
        game.Server.Edit(
            ProfileManager.Instance.GetUID(), player => best = player.Cartels().MaxBy(one => one.Trophies)!.Name!.Text);
        game.Run($"""
            tap "Button: Tab Search"
            tap "Button: Edit Text"
            type "{best.Split(' ')[0]}"
            wait 1
            screenshot cartel-halo.png
            """);
        // Keeps the rows whose overlay is really visible. The search is by the first word of a
        // name and may list several cartels, so the best must be among the crowned without having
        // to be alone.
        var crowned = Array.FindAll(Rows("Cartel: "), name =>
            SceneObject.Named($"Cartel: {name}")!.Need<UIImage>("Image: Avatar Overlay").GetIsVisibleInHierarchy());
        Assert.Contains(best, crowned);
        Assert.InRange(crowned.Length, 1, 3);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Leaving_while_the_server_is_away_is_offered_again_and_leaves_no_cover_behind()
    {
        using var game = PlayedGame.Start(Member);
        game.OpenOwnCartel();
        game.Driver.Tap("Button: Action");
        // The server stops only after the question is open, so it is the leaving itself that fails
        // and not the way to it.
        game.StopServer();
        game.Confirm("CARTEL_LeavePrompt_Title");
        game.WaitUntil(() => ServerErrorHandler.DialogOpen, "the offer to try again");

        game.StartServer();
        // Going back from the offer, once the server is there again, still has to end with the
        // player out of the cartel and at home.
        game.Driver.Back();
        game.WaitForScreen(MenuModes.MainMenu);

        Assert.False(game.Player.InCartel || UIHelper.WaitDialogIsActive());
    }

    [Fact]
    public void The_sort_button_goes_through_all_orders_and_the_last_is_remembered()
    {
        using var game = PlayedGame.Start(Member, pictures: true);
        game.OpenOwnCartel();
        var members = ProfileManager.Instance.CartelMembers!;
        Assert.Equal(
            members.OrderByDescending(member => member.Trophies).Select(member => member.Name!.Text), Rows("Member: "));

        // The first order, by trophies, was checked above. The fourth tap puts the newest member
        // on top, and the seventh reaches the order by name, which must then survive a restart.
        for (var tap = 1; tap <= 7; tap++)
        {
            game.Driver.Tap("Button: Sort");
            if (tap == 4)
                Assert.Equal("Mabel", Rows("Member: ")[0]); // the newest member
            if (tap == 3)
                game.Driver.Screenshot("cartel-last-active.png");
        }

        string[] byName = [.. Rows("Member: ").Order(StringComparer.OrdinalIgnoreCase)];
        Assert.Equal(byName, Rows("Member: "));
        game.Restart();
        game.OpenOwnCartel();
        Assert.Equal(byName, Rows("Member: "));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_members_base_is_visited_and_attacked_for_practice()
    {
        using var game = PlayedGame.Start(Member, pictures: true);
        game.OpenOwnCartel();
        var mate = Rows("Member: ").First(name => name != "Mabel");
        game.Choose(mate, "CARTEL_PopUpMenu_ViewBase");
        game.WaitForIsland();
        game.Run("wait 1\nscreenshot cartel-visit.png\nback");
        game.WaitForMembers(MenuModes.Cartel);

        // Taken before the attack, since practice must leave the trophies as they were, even when
        // it is won.
        var trophies = ProfileManager.Instance.Trophies;
        game.Choose(mate, "CARTEL_PopUpMenu_TestBase");
        game.Run("wait 1.5\nscreenshot cartel-test-popup.png");
        game.Attack();
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        Assert.Equal("remoteBaseTest", MissionManager.ActiveMissionInstance!.MissionUID);
        // Each round fights until a building has fallen and looks at its name. The raid is over
        // once that is the headquarters, and every building before it leaves a picture.
        while (!game.WinFight().Host.Name.Contains("HQ", StringComparison.OrdinalIgnoreCase))
            game.Driver.Screenshot("cartel-test-attack.png");

        game.LeaveResults();
        Assert.Equal(trophies, ProfileManager.Instance.Trophies);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Members_stand_on_ladders_and_a_newcomer_can_only_call_for_help_against_this_weeks_boss()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                // The fixed seed keeps the world the same from run to run, and the shield of
                // thirty days outlasts the ten days away further down.
                player.Seed(1);
                PreparedPlayers.Explorer(player);
                player.Troops.ShieldUntil = new ServerTime(player.Now.AddDays(30));
                CartelMembership.Enter(player, "cartel40");
            },
            pictures: true).OnTheMap();
        game.OpenPopup("ladA");
        game.Run("wait 4\nscreenshot cartel-ladder.png\nback\nwait 1");
        Assert.Contains(ProfileManager.Instance.CartelMissionStats, stat => stat.Stage > 0);

        TapTheBoss();
        // For a newcomer the attack button starts no mission but posts a call for help in the
        // cartel's chat. The newest line by the player is looked up on the server to prove it.
        game.Run("screenshot cartel-boss-blocked.png\ntap \"Button: Attack\"\nwait 1");
        game.Server.Edit(ProfileManager.Instance.GetUID(), player => Assert.Equal(
            "CARTELMESSAGE_RequestHelp_Mission_Body",
            CartelChat.Of(player).Lines.First(line => line.ProfileID == player.PublicID).Strs![0]));

        // Ten days are more than a week, so the boss met next is one the player was already a
        // member for, and the attack is allowed.
        game.Restart(away: TimeSpan.FromDays(10));
        game.OnTheMap();
        TapTheBoss();
        game.Driver.Screenshot("cartel-boss.png");
        game.Attack();
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        Assert.InRange(MissionManager.ActiveMissionInstance!.InitialBossHealth, 100_000, 240_000);
        Assert.Empty(game.Problems);

        // Opening the popup by name centres the map on the boss. It is then closed and opened
        // again by a tap on the middle, as a player would do it. The popup is open at the end,
        // ready for its buttons.
        void TapTheBoss()
        {
            game.OpenPopup("boss1"); // brings its island into the middle
            game.Run("""
                wait 1
                back
                wait for "UIRoot:MissionPopupDialogLadder" to close
                tap 0.5 0.5
                wait for "UIRoot:MissionPopupDialogLadder"
                wait 2
                """);
        }
    }

    [Fact]
    public void Joining_a_cartel_lets_the_quests_go_on()
    {
        using var game = PlayedGame.Start(player =>
        {
            Loner(player);
            // Marks the quests before q21 as done, leaving q21 itself out, so it is the one open
            // when the player joins.
            player.FindByFID(QuestItem.Logbook)!.Collection =
                [.. player.Data.Quests.Select(quest => quest.UID).TakeWhile(id => id != "q21")];
        });
        MenuMode_CartelView.ShowWithCartel("cartel0");
        game.WaitForMembers(MenuModes.CartelView);
        game.Driver.Tap("Button: Action");
        game.ComeHome();

        game.Driver.Tap("Button:Quest");

        var quest = UIQuestPanel.Instance.Host.Need<UITextBlock>("Text:Quest");
        // The panel moves on by itself after a while, so the text of q22 is waited for, up to ten
        // seconds, instead of being compared at once.
        game.WaitUntil(() => quest.Text == TextManager.Msg("QUEST_Desc_q22"), "the next quest", seconds: 10);
        Assert.Empty(game.Problems);
    }
}
