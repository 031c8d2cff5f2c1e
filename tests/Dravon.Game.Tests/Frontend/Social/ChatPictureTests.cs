using Dravon.Server;
using Tab = Dravon.ChatWindow.ActiveTab;

namespace Dravon.Game.Tests;

public class ChatPictureTests
{
    [Fact]
    public void A_beginner_reads_when_cartels_open()
    {
        using var game = PlayedGame.Start(pictures: true);

        game.Run("wait 1\ntap \"Button: Chat\"\nwait 1\nscreenshot chat-locked.png");

        Assert.Equal(Tab.Cartel, ChatWindow.GetTab());
        Assert.EndsWith("level 8", SceneObject.Named("Grid: Locked")!.Shows("Text:LevelInfo"));
    }

    [Theory]
    [InlineData("English")]
    [InlineData("Russian")]
    [InlineData("German")]
    [InlineData("Japanese")]
    public void Every_page_and_kind_of_row_is_drawn(string language)
    {
        using var game = PlayedGame.Start(player =>
        {
            ChatSteps.Member(player);
            var (chat, inbox, world) = (CartelChat.Of(player), Inbox.Of(player), player.World);
            var mate = ChatAuthor.Of(player.CartelMembers()[1], player.Cartel());
            var card = player.Cards.Last(card => card.FID.HasPrefix("squad")).FID;
            chat.Say(mate, player.Now.AddMinutes(-4), CartelChat.Donated, "Mabel", "attributeTroopRunner_1:3");
            chat.Say(ChatAuthor.Of(player), player.Now.AddMinutes(-3), "CARTELMESSAGE_Brag_Gacha", card);
            chat.Say(
                mate, player.Now.AddMinutes(-2), "CARTELMESSAGE_RequestHelp_Mission_Body", "day1:0", "MISSION_day1");

            var other = player.FindCartel(world.Cartels[1].ID)!;
            inbox.Post(Inbox.Letter.FromCartel(MetaMessageType.MsgTypeCartelInvite, other, mate.ID), player);
            inbox.Post(Inbox.Letter.FromCartel(MetaMessageType.MsgTypeCartelJoinDeny, other, mate.ID), player);
            inbox.Post(Inbox.Letter.Gift("INBOX_SlowParcel_Title", "INBOX_SlowParcel_Body", ["packCommon"]), player)
                .ClaimDate = new ServerTime(player.Now.AddHours(2));
            var lost = player.Data.Definitions.CardDefinitions<RBaseCardDefinition>().First().FriendlyID;
            inbox.Post(Inbox.Letter.LostBase(lost, mate.Name, $"{other.Name}"), player, player.Now.AddHours(-3));
        }, pictures: true);
        LanguageManager.SetLanguageAndStore(language);
        game.Restart(away: TimeSpan.FromSeconds(10));

        foreach (var tab in (Tab[])[Tab.Cartel, Tab.Inbox, Tab.News, Tab.Rewards, Tab.Global])
        {
            game.OpenChat(tab);
            game.Driver.Screenshot($"chat-{tab}-{language}.png");
        }

        game.Driver.Wheel(-100, x: 0.4f);
        game.Run($"wait 1\nscreenshot chat-notice-{language}.png");
        Assert.Empty(game.Problems);
    }
}
