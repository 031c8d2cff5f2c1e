using Dravon.Server;
using static Dravon.Cards.MetaMessageType;
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

public class InboxPageTests
{
    [Fact]
    public void A_gift_opens_the_reveal_and_a_slow_one_counts_down_first()
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Mabel(player);
            var inbox = Inbox.Of(player);
            inbox.Letters.Clear();
            inbox.Post(Inbox.Letter.Gift("INBOX_SlowParcel_Title", "INBOX_SlowParcel_Body", ["commodityGem:7"]), player)
                .ClaimDate = new ServerTime(player.Now.AddMinutes(2));
        });
        var gems = game.Player.Commodity("commodityGem");
        game.OpenChat(Tab.Rewards);
        var info = game.ChatRows[0].Need<UISystemText>("SystemText: Info");

        game.TapIn(game.ChatRows[0], "Button: Action");
        Assert.Contains("1m", info.Text);
        game.Run("skip 2m\nwait 0.2");
        Assert.Equal(TextManager.Msg("INBOX_SlowParcel_Body_ZeroTime"), info.Text);

        game.TapIn(game.ChatRows[0], "Button: Action");
        Assert.Equal(1, game.TapThroughReveal());
        game.Run("wait 1");

        Assert.Equal(gems + 7, game.Player.Commodity("commodityGem"));
        Assert.Empty(game.ChatRows);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_brag_from_the_reveal_shows_its_card_in_the_cartels_chat()
    {
        using var game = PlayedGame.Start(ChatSteps.Member);
        var card = game.Player.Owned.First(card => card.FID.HasPrefix("squad"));

        game.Profile.RequestCartelChatPutNew(
            ModalCardRewardDialog.BragMessage(ModalCardRewardDialog.RewardType.GachaFree, card, []));
        game.OpenChat(Tab.Cartel);

        Assert.Equal(
            "Fresh out of a card pack!", Assert.Single(game.ChatRows, row => row.Below("Grid: Card 1") != null).Line);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_call_for_help_leads_to_its_mission_while_that_is_open()
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Member(player);
            DiscoverMarkets(player);
        });
        foreach (var market in (string[])["day1", "day4"])
        {
            ChatHelpers.PostCartelMissionHelpMessage(MetaMissionsGlobalManager.Find(market)!, () => { });
            game.Driver.Wait(0.2f);
        }

        game.OpenChat(Tab.Cartel);
        var calls = game.ChatRows.FindAll(row => row.Line.HasPrefix("I could use some help"));
        Assert.Equal(["Over", "Play now"], calls.Select(row => row.Need("Button: Action").Shows("TextBlock")));

        game.TapIn(calls[1], "Button: Action");
        game.WaitUntil(() => SceneObject.First<ModalMissionPopupDialog>() != null, "the mission's popup");
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(MsgTypeCartelInvite, "cartel1", true)]
    [InlineData(MsgTypeCartelJoinAccept, "cartel1", true)]
    [InlineData(MsgTypeCartelJoinAccept, "gone", false)]
    public void An_invitation_joins_and_the_tab_switches_unless_the_server_says_no(
        MetaMessageType type, string cartelID, bool joins)
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Mabel(player);
            var cartel = new MetaCartel { InternalID = cartelID, Name = new("Brass Sardines") };
            Inbox.Of(player).Post(Inbox.Letter.FromCartel(type, cartel, "captain1"), player, player.Now.AddSeconds(1));
        }, pictures: type == MsgTypeCartelInvite);
        game.OpenChat(Tab.Cartel);
        game.Run("screenshot chat-available.png");
        game.OpenChat(Tab.Inbox);

        game.TapIn(game.ChatRows[0], "Button: Action1");
        game.Run("wait 8\nscreenshot chat-joined.png");

        Assert.Equal((joins, joins ? Tab.Cartel : Tab.Inbox), (game.Player.InCartel, ChatWindow.GetTab()));
        Assert.Equal(!joins, ModalGenericDialog.FetchDialog()!.IsOpen);
        Assert.Equal(!joins, game.Profile.GetMessages(0).Exists(message => message.MsgType == type));
        if (joins)
            Assert.Contains(game.ChatRows, row => row.Line == "has joined the cartel.");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void News_lead_to_their_place_on_the_map_and_a_base_is_lost_once()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            DiscoverMarkets(player);
            var lost = player.Data.Definitions.CardDefinitions<RBaseCardDefinition>().First().FriendlyID;
            Inbox.Of(player).Post(Inbox.Letter.LostBase(lost, "Odo", ""), player, player.Now.AddHours(-5));
            Inbox.Of(player).Post(Inbox.Letter.LostBase(lost, "Wren", ""), player, player.Now.AddHours(-3));
        }, pictures: true);
        game.OpenChat(Tab.News);
        game.Run("screenshot chat-news.png");
        Assert.Equal(2, game.ChatRows.Count);
        Assert.StartsWith("Wren has", game.ChatRows[0].Need<UISystemText>("SystemText: Info").Text);
        var mission = game.ChatRows[1].Shows("TextBlock: Title");

        game.TapIn(game.ChatRows[1], "Button: Action");
        game.Run("wait 5\nscreenshot chat-news-followed.png");

        Assert.Equal(MenuModes.Archipelago, MenuController.GetMode());
        Assert.Contains(
            SceneObject.First<ModalMissionPopupDialog>()!.Host.AllBelow<UITextBlock>(), text => text.Text == mission);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void News_of_a_lost_base_lead_to_that_one_and_not_to_another_of_its_kind()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            Inbox.Of(player).Post(Inbox.Letter.LostBase("rbaseOil2", "Odo", ""), player);
        });
        game.OpenChat(Tab.News);
        game.TapIn(game.ChatRows.Single(), "Button: Action");
        game.Run("wait 5");

        var island = CardDefinitionManager.Instance.CardDefinition<RBaseCardDefinition>("rbaseOil2")!.ArchipelagoIsland;
        var plot = SceneObject.All<UIPlotRBase>().Single(plot => plot.PlotIndex == island);
        var seen = MenuController.GetMap3DCamera()!.WorldToViewport(plot.Transform.Position);
        Assert.InRange(Vector2.Distance(seen.XY, new(0.5f)), 0, 0.2f);
    }

    [Theory]
    [InlineData(30, true)]
    [InlineData(0, false)]
    public void News_of_the_boss_reach_those_who_may_attack_him(int daysInCartel, bool told)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            CartelMembership.Enter(player, "cartel40");
            player.State<CartelLedger>().OwnJoined = player.Now.AddDays(-daysInCartel);
            player.Troops.ShieldUntil = new ServerTime(player.Now.AddDays(30));
        });
        var boss = MetaMissionsGlobalManager.Find("boss1")!;
        game.Driver.Skip(boss.CycleTimeLeft() - TimeSpan.FromHours(3));

        game.OpenChat(Tab.News);
        Assert.Equal(told, game.ChatRows.Exists(row => row.Shows("TextBlock: Title") == TextManager.Msg(boss.Name)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_window_that_opens_on_the_news_shows_those_that_it_has_just_fetched()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            Inbox.Of(player).Letters.Clear(); // a gift would come first
        });
        game.OpenChat(Tab.News);
        game.CloseChat();
        game.Server.Edit(game.Profile.GetUID(), player =>
        {
            var lost = player.Data.Definitions.CardDefinitions<RBaseCardDefinition>().First().FriendlyID;
            Inbox.Of(player).Post(Inbox.Letter.LostBase(lost, "Odo", ""), player);
        });

        game.Run("tap \"Button: Chat\"\nwait 2");
        Assert.Single(game.ChatRows);
        game.CloseChat();
        Assert.Equal(0, ChatInboxManager.Instance.GetUnseenCount(MetaMessage.InBoxGroup.News));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Badges_go_out_when_their_tab_is_read_and_stay_out_after_a_restart()
    {
        using var game = PlayedGame.Start(ChatSteps.Member);
        Tab[] lit = [Tab.Inbox, Tab.Rewards, Tab.Cartel];
        game.Run("wait 5");
        Assert.True(game.ChatButtonHasBadge);

        game.OpenChat(Tab.Rewards);
        Assert.Equal([true, false, false], lit.Select(tab => game.TabHasBadge(tab)));
        game.CloseChat();
        Assert.Equal(0, ChatInboxManager.Instance.GetUnseenCount(MetaMessage.InBoxGroup.Rewards));
        game.Restart();
        game.Run("wait 1");
        Assert.True(game.ChatButtonHasBadge);

        game.Run("tap \"Button: Chat\"\nwait 1");
        Assert.Equal(Tab.Cartel, ChatWindow.GetTab());
        game.OpenChat(Tab.Inbox);
        game.CloseChat();
        Assert.False(game.ChatButtonHasBadge);
        game.Run("tap \"Button: Chat\"\nwait 1");
        Assert.Equal(Tab.Inbox, ChatWindow.GetTab()); // the page that was open last
        game.CloseChat();
        game.Restart();
        game.Run("wait 2");
        Assert.False(game.ChatButtonHasBadge);

        game.Restart(away: TimeSpan.FromMinutes(20));
        game.Run("wait 2");
        Assert.True(ChatCartelManager.Instance.GetHasPending() && game.ChatButtonHasBadge);

        game.Profile.RequestLeaveCartel();
        game.Run("wait 1\nskip 5m\nwait 1");
        Assert.False(ChatCartelManager.Instance.GetHasPending());
    }

    [Theory]
    [InlineData("https://example.org/tides", true)]
    [InlineData("file:///etc/passwd", false)]
    public void A_letters_link_opens_only_if_it_is_a_web_address(string link, bool opens)
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Mabel(player);
            Inbox.Of(player).Letters.Single(letter => letter.Message.MsgType == MsgTypeNewText).Message.Strs![3] =
                new(link);
        });
        game.OpenChat(Tab.Inbox);

        game.TapIn(game.ChatRows[0], "Button: Action");

        Assert.Equal(opens, Window.OpenedLink == link);
        Assert.Equal(0, ChatInboxManager.UnreadMessageCount(MetaMessage.InBoxGroup.Default));
    }

    static void DiscoverMarkets(PlayerProfile player) =>
        player.Add(new MetaCard { FID = MiscCards.Uncovered, X = [10], Y = [7] });
}
