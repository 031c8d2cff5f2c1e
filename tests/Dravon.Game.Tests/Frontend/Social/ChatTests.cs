using Dravon.Server;
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

public class ChatTests
{
    [Fact]
    public void A_typed_line_stands_at_once_above_the_invented_ones_whatever_it_holds()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel);
        game.OpenChat(Tab.Global);
        Assert.InRange(game.ChatRows.Count, 14, 31);
        Assert.Equal(TextManager.Msg("GLOBALMESSAGE_FirstTime_Title"), game.ChatRows[^1].Author);

        game.Driver.Wheel(-10, x: 0.4f);
        string[] lines = ["Привет, гавань!", "港のみなさん、こんにちは。", "<Tag:0> <RawText:0> <PCol:000000> <#ff0000>"];
        foreach (var line in lines)
        {
            game.Write(line);
            Assert.Equal(("Mabel", line), (game.ChatRows[0].Author, game.ChatRows[0].Line));
        }

        // The list is back at its top, or this would tap another row.
        game.Choose(game.ChatRows[3], "CHAT_PopUpMenu_Reply");
        game.Driver.Type("ahoy");
        game.Run("wait 0.3");
        Assert.Equal($"@{game.ChatRows[4].Author} ahoy", game.ChatRows[0].Line);

        game.Write(string.Concat(Enumerable.Repeat("とても長い文章です。", 14)));
        var cropped = game.ChatRows[0].Get<UIElement>()!.RenderSize.Height;
        game.TapIn(game.ChatRows[0], "Button: Panel");
        Assert.True(game.ChatRows[0].Get<UIElement>()!.RenderSize.Height > cropped);

        game.Run("back\nwait 1");
        Assert.False(ModalLeftStripDialog.IsChatWindowActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_blow_at_the_boss_tells_where_he_is_until_his_island_is_uncovered_and_offers_the_fight_until_he_falls()
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Member(player);
            var mate = ChatAuthor.Of(player.CartelMembers()[1], player.Cartel());
            CartelChat.Of(player).Say(mate, player.Now, "CARTELMESSAGE_MissionProgress_bossHealth", "boss1:0");
        });
        Assert.True(TellsOfThePlace());
        game.CloseChat();
        game.Edit(PreparedPlayers.UncoverSea);
        Assert.False(TellsOfThePlace());
        Assert.Contains("Next time", Offers()); // who has just joined must wait
        game.TapIn(game.ChatRows[Offers().IndexOf("Next time")], "Button: Action");
        Assert.Contains("before you joined", ModalToolTipDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock: Message").Text);
        game.CloseChat();
        game.Run("skip 7d");
        game.OpenChat(Tab.Cartel);
        Assert.Contains("Play now", Offers());
        game.CloseChat();
        game.Edit(player => (player.MissionStat("boss1").Stage, player.MissionStat("boss1").KilledBoss) = (1, 1));
        game.OpenChat(Tab.Cartel);
        Assert.Contains("Over", Offers());
        Assert.Empty(game.Problems);

        List<string?> Offers() =>
            game.ChatRows.ConvertAll(row => row.Below("Button: Action").Alive?.Below<UITextBlock>().Alive?.Text);

        bool TellsOfThePlace()
        {
            game.OpenChat(Tab.Cartel);
            return game.ChatRows.Exists(row => row.Line.Contains(TextManager.Msg("MISSION_boss1_Where")));
        }
    }

    [Fact]
    public void Whoever_writes_in_the_chat_is_not_interrupted_by_what_comes_by_itself()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel);
        game.OpenChat(Tab.Global);
        game.Driver.Tap("Button: Enter Message");
        game.Edit(player => player.Give(Commodities.XP, 3000));
        game.Run("wait 2");
        Assert.False(UIRoot.IsModalActive());

        game.Driver.Type("Ahoy");
        game.Run("wait 0.5");
        Assert.Equal("Ahoy", game.ChatRows[0].Line);

        game.CloseChat();
        game.WaitUntil(UIRoot.IsModalActive, "the celebration of the level", seconds: 5);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_line_that_was_not_sent_is_still_in_its_field_when_the_player_comes_back()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel);
        game.OpenChat(Tab.Global);
        game.Driver.Tap("Button: Enter Message");
        TextEntry.Current!.Text = "Tea is on at";
        game.Run("wait 0.2");
        game.OpenChat(Tab.News);
        game.OpenChat(Tab.Global);
        game.Choose(game.ChatRows[3], "CHAT_PopUpMenu_Reply");
        game.Run("back\nwait 0.3"); // on second thoughts

        game.Driver.Tap("Button: Enter Message");
        Assert.Equal("Tea is on at", TextEntry.Current!.Text);
        game.Driver.Type(" mine");
        game.Run("wait 0.5");
        Assert.Equal("Tea is on at mine", game.ChatRows[0].Line);
        game.Driver.Tap("Button: Enter Message");
        Assert.Equal("", TextEntry.Current!.Text);

        game.Edit(player => player.Record.ChatBanUntil = new ServerTime(player.Now.AddMinutes(1)));
        game.Driver.Type("Well?");
        game.Run("wait 0.5\nskip 1m\ntap \"Button: Enter Message\"");
        Assert.Equal("Well?", TextEntry.Current!.Text);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_line_that_was_written_before_the_room_was_found_is_sent_then()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel);
        game.OpenChat(Tab.Global);
        ProfileManager.Instance.ChatRoomID = null; // as if the server took long
        game.Write("Ahoy");
        game.CloseChat();
        game.OpenChat(Tab.Global); // asks again
        Assert.Equal("Ahoy", game.ChatRows[0].Line);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_guide_waits_until_the_chat_is_closed_and_the_player_at_home()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                ChatSteps.Member(player);
                PreparedPlayers.FinishTutorial(player);
            },
            tutorial: true);
        game.Run("wait 1");
        MenuController.TransitionToMode(MenuModes.Archipelago);
        game.Run("wait 3");
        game.OpenChat(Tab.Global);
        TutorialEventManager.Instance.Reset("quests_1");
        game.CloseChat();
        game.Run("wait 1");
        Assert.False(TutorialDialog.IsActiveCheap());

        game.OpenOwnCartel();
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitUntil(() => ChatRowsShow(game), "the chat, which opens again");
        game.Run("wait 2");
        Assert.False(TutorialDialog.IsActiveCheap());

        game.CloseChat();
        game.WaitUntil(TutorialDialog.IsActiveCheap, "the guide", seconds: 5);
        Assert.Empty(game.Problems);

        static bool ChatRowsShow(PlayedGame game) => ModalLeftStripDialog.IsChatWindowActive() && game.ChatRows.Count > 0;
    }

    [Fact]
    public void A_muted_captain_is_not_heard_until_the_options_let_them_speak_again()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel, pictures: true);
        game.OpenChat(Tab.Global);
        var pest = game.ChatRows[0].Author;
        game.Choose(game.ChatRows[0], "CHAT_PopUpMenu_MutePlayer");
        game.Tap(ModalGenericDialog.FetchDialog()!.GetActionButton()!);
        game.Run("wait 1");

        game.Server.Edit(game.Profile.GetUID(), player =>
        {
            var (chat, captains) = (GlobalChat.Of(player), player.World.Captains);
            var muted = ChatGlobalMessagePool.Instance.GetMutes().Keys.Single();
            chat.Say(new(muted, pest), player.Now, ChatKeys.Typed, "Me again");
            chat.Say(new(captains.First(other => other.ID != muted).ID, "Odo"), player.Now, ChatKeys.Typed, "Ahoy");
        });
        game.Run("skip 31s\nwait 1");
        Assert.Equal(["Ahoy"], game.ChatRows.Select(row => row.Line).Intersect(["Ahoy", "Me again"]));

        game.Restart();
        game.OpenChat(Tab.Global);
        Assert.DoesNotContain(game.ChatRows, row => row.Author == pest);

        game.CloseChat();
        MenuController.TransitionToMode(MenuModes.Options);
        game.Run("wait 2");
        ModalChatMutesDialog.FetchDialog()!.InvokeDialog(null);
        game.Run("""
            wait 1
            screenshot chat-mutes.png
            tap "Button: Toggle"
            tap "Button: Update"
            wait 1
            """);

        game.Restart();
        game.OpenChat(Tab.Global);
        Assert.Contains(game.ChatRows, row => row.Author == pest);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_visit_to_an_authors_base_comes_back_to_the_open_chat()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel);
        game.OpenChat(Tab.Global);
        var lines = game.ChatRows.Count;

        game.Choose(game.ChatRows[0], "CHAT_PopUpMenu_ViewBase");
        game.WaitUntil(
            () => MenuController.GetMode() == MenuModes.IslandInspector && MenuController.IsFreeForInput, "the visit");
        game.Run("wait 2\nback");
        game.WaitUntil(ModalLeftStripDialog.IsChatWindowActive, "the chat");
        game.Run("wait 2");

        Assert.Equal(Tab.Global, ChatWindow.GetTab());
        Assert.InRange(game.ChatRows.Count, lines, lines + 2);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_rows_come_back_after_a_raid()
    {
        using var game = PlayedGame.Start(ChatSteps.Member);
        game.OpenChat(Tab.Cartel);
        game.OpenChat(Tab.Global);
        var top = game.ChatRows[0].Line;
        game.OpenChat(Tab.Cartel);
        game.Driver.Tap("Button: Info");
        game.WaitForMembers(MenuModes.Cartel);

        game.StartMission("tut1");
        game.WinFight();
        game.WaitUntil(() => LevelController.LevelExiting, "the end", seconds: 400);
        game.LeaveResults();
        Assert.False(ModalLeftStripDialog.IsChatWindowActive());

        game.OpenChat(Tab.Global);
        Assert.Contains(game.ChatRows, row => row.Line == top);
        game.OpenChat(Tab.Cartel);
        Assert.Contains(game.ChatRows, row => row.Author == "Mabel");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_banned_player_is_told_so_and_a_lost_room_is_sought_again()
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Mabel(player);
            player.Record.ChatBanUntil = new ServerTime(player.Now.AddDays(2));
        });
        game.OpenChat(Tab.Global);

        game.Profile.ChatRoomID = "sunk";
        game.Run("skip 31s\nwait 2");
        game.Run("tap \"Button: Enter Message\"\nwait 1");

        Assert.Equal(GlobalChat.RoomID, $"{game.Profile.ChatRoomID}");
        Assert.Equal(TextManager.Msg("GLOBALMESSAGE_FirstTime_Title"), game.ChatRows[^1].Author);
        Assert.Equal(TextManager.Msg("CHAT_BanMessage_Title"), CartelSteps.Message);
        Assert.False(OSKHelper.Instance.GetIsActive());
    }

    [Fact]
    public void A_tester_is_offered_the_chat_bans_only()
    {
        using var game = PlayedGame.Start(ChatSteps.Mabel);
        StaffMarkers.Tester = game.Profile.GetProfile().NGC7293 = 5;
        game.OpenChat(Tab.Global);

        game.Choose(game.ChatRows[0], "CHAT_PopupMenu_Ban");
        game.Run("wait 1");
        Assert.False(game.Driver.Sees("Button: Option 4"));
        game.ChooseOption("CHAT_PopupMenu_ChatBan3");

        Assert.True(ModalGenericDialog.FetchDialog()!.IsOpen);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_players_request_fills_as_troops_are_given_also_behind_a_closed_window()
    {
        using var game = PlayedGame.Start(ChatSteps.Member, pictures: true);
        game.OpenChat(Tab.Cartel);
        SceneObject Request() => game.ChatRows.First(row => row.Below("Progress Bar") != null && row.Author == "Mabel");

        game.Run("""
            tap "Button: Enter Message"
            wait 0.5
            tap "Button: Request Troops"
            wait 1
            """);
        Assert.Null(TextEntry.Current);
        game.Run("""
            tap "Button: Send"
            wait 1
            """);
        game.Tap(ModalGenericDialog.FetchDialog()!.GetActionButton()!);
        game.Run("wait 1");
        Assert.StartsWith("0 /", Request().Shows("ValueText"));

        game.OpenChat(Tab.Inbox);
        game.CloseChat();
        for (var minutes = 0; minutes < 12; minutes++)
        {
            game.Pass(TimeSpan.FromSeconds(61));
            game.Loop.Step(10);
        }

        Assert.True(ChatCartelManager.Instance.GetHasPending());
        game.OpenChat(Tab.Cartel);
        game.Driver.Screenshot("chat-requested.png");
        Assert.Matches(@"^(\d+) / \1$", Request().Shows("ValueText"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_elder_lets_an_applicant_in()
    {
        using var game = PlayedGame.Start(ChatSteps.Member, pictures: true);
        game.Run("wait 1");
        game.Restart(away: TimeSpan.FromDays(20)); // an elder by then
        game.Server.Edit(game.Profile.GetUID(), player =>
        {
            var loner = player.World.Captains.Last(captain => captain.Cartel == null);
            CartelChat.Of(player).AskToJoin(ChatAuthor.Of(player.AsMember(loner), null), player.Now.AddSeconds(1));
        });
        game.OpenChat(Tab.Cartel);
        var request = game.ChatRows.First(row => row.Below("Button: Accept") != null);
        var applicant = request.Author;
        game.Run("screenshot chat-applicant.png");

        game.TapIn(request, "Button: Accept");
        game.Run("wait 1");

        Assert.Equal("has joined the cartel.", Assert.Single(game.ChatRows, row => row.Author == applicant).Line);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_open_chat_and_the_pollers_allocate_nothing_in_a_steady_step()
    {
        using var game = PlayedGame.Start(ChatSteps.Member);
        long LeastInAStep() => Enumerable.Range(0, 30).Min(_ =>
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            ModalLeftStripDialog.GetDialog()!.Populate();
            var used = GC.GetAllocatedBytesForCurrentThread() - before;
            game.Loop.Step();
            return used;
        });

        game.Run("wait 2");
        Assert.Equal(0, LeastInAStep());
        for (var tab = Tab.Inbox; tab < Tab.None; tab++)
        {
            game.OpenChat(tab);
            Assert.Equal((tab, 0), (tab, LeastInAStep()));
        }
    }
}
