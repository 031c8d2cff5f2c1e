/*
 * Checks the rules behind the chat without going through its window: how message templates are
 * expanded, which menu an author's line offers, which inbox letters are settled unaided, and how
 * often the inbox polls. The first three tests call the helpers directly on a connected game, with
 * Expand building the strings for the tokeniser. The inbox tests start a played game and wait for
 * UpdateCounter to rise, because letters and timing can be judged only after a check has run.
 */
using Dravon.Server;
using static Dravon.Cards.MetaMessageType;
using static Dravon.ChatHelpers.MessagePanelBase;

namespace Dravon.Game.Tests;

public class ChatRuleTests
{
    /// <summary>
    /// The strings are split at "|" and numbered from 0. A token whose index is out of range, not a
    /// number or unclosed stays as written, malformed colours vanish, and inserted raw text is not
    /// expanded again. In the last case "buildingWall:1200" becomes "1,200x Wall", and "a:1" after
    /// the empty entry adds no line.
    /// </summary>
    [Theory]
    [InlineData("<RawText:0>!", "hello", "hello!")]
    [InlineData("<RawText:0>", "<RawText:0><Tag:0><TCol:FF0000>", "<RawText:0><Tag:0><TCol:FF0000>")]
    [InlineData("<CardFID:7>a<RawText:x><RawText:0>", "b", "<CardFID:7>a<RawText:x><RawText:0>")]
    [InlineData("<RawText:2147483647><Tag:0", "b", "<RawText:2147483647><Tag:0")]
    [InlineData("<TCol:FF80>a<PCol:GG0000>", "", "a")]
    [InlineData("<Tag:0>", "CHAT_Tab_News", "News")]
    [InlineData("a<Tag:0>b", "<Tag:0>", "ab")]
    [InlineData("<TroopDonations:0>Sent: ", "buildingWall_2:3|buildingWall:1200||a:1", "Sent: 3x Wall\n1,200x Wall")]
    public void Tokens_are_filled_or_left_and_never_raise_an_error(string template, string strings, string text)
    {
        using var game = new ConnectedGame();

        var expanded = Expand(template, strings);

        // Compares the whole expansion, so a colour, button or mission set by mistake would fail
        // as well as wrong text.
        Assert.Equal(new ChatMessageTokeniser.Expansion(text), expanded);
    }

    [Fact]
    public void The_last_token_of_a_kind_tells_its_value_and_tags_that_breed_stay_small()
    {
        using var game = new ConnectedGame();

        var told = Expand("<Button:a><Button:b><TCol:FF8000><PCol:000000><Mission:0><CardFID:1>x", "abc:2|card");
        // String 0 holds 15 tags that name string 0 again, so unlimited expansion would multiply
        // without end; the range asserted below proves that it is cut off.
        var bred = Expand("<Tag:0>", string.Concat(Enumerable.Repeat("<Tag:0><RawText:0>", 15)));

        Assert.Equal(
            ("x", "b", Colour.FromBytes(255, 128, 0), Colour.Black, "abc", 2, "card"),
            (told.Text, told.ButtonText, told.TextColour, told.PanelColour, told.MissionUID, told.MissionStage,
                told.CardFID));
        Assert.InRange(bred.Text.Length, 0, 20_000);
    }

    [Fact]
    public void The_author_menu_follows_the_kind_of_line_and_the_readers_rights()
    {
        using var game = new ConnectedGame();
        const MenuOptions Always = MenuOptions.Reply | MenuOptions.ViewBase | MenuOptions.CopyToClipboard;
        static MenuOptions For(MetaChatType type, MetaID author, MetaID? cartel = null) => GetMenuOptions(new()
        {
            MsgType = type,
            ProfileID = author,
            CartelID = cartel,
            Strs = [new("name"), new(""), new($"{author}")],
        });

        Assert.Equal(MenuOptions.None, For(MetaChatType.NewGlobal, game.Profile.GetAnalID()));
        Assert.Equal(Always | MenuOptions.Mute, For(MetaChatType.NewGlobal, "other"));
        Assert.Equal(
            Always | MenuOptions.TestPVPSafehouse | MenuOptions.ViewCartel, For(MetaChatType.NewCartel, "other", "c"));

        // Gives the marker and the profile the same number, which adds BanPlayer for this reader.
        // It must follow the assertions above, which expect a reader without that right.
        StaffMarkers.Tester = game.Profile.GetProfile().NGC7293 = 5;
        Assert.Equal(Always | MenuOptions.Mute | MenuOptions.BanPlayer, For(MetaChatType.NewGlobal, "other"));
        Assert.Equal(Always, For(MetaChatType.CartelJoinRequest, "other"));
    }

    [Fact]
    public void Letters_that_need_no_player_are_dealt_with_and_show_no_badge()
    {
        using var game = PlayedGame.Start(player =>
        {
            var inbox = Inbox.Of(player);
            inbox.Letters.Clear();
            Post(MsgTypeRequestedCard, "commodityGem:1");
            Post(MsgTypeNewCard, "commodityGem:10").Flags = MetaMessage.AutoActionMask;
            Post(MsgTypeNewCard, "commodityGem:100").Criteria = new("heroLevel > 99");
            Post(MsgTypeNewText, daysAgo: 14);
            Post(MsgTypeNewText, daysAgo: 3).OpenedDate = new(player.Now.AddDays(-2));
            Post(MsgTypeCartelInvite, daysAgo: 4).ExpireDate = null;
            Post(MsgTypeCartelInvite, daysAgo: 4);
            Post(MsgTypeNewText, daysAgo: 3);
            Post(MsgTypePrivateChatInvite);
            // Set after the posts and before the first check, so the final count of 11 is the 1
            // and 10 gems of the first two letters; the 100 stay unpaid because the hero is not
            // above level 99.
            player.Holds("commodityGem", 0);

            MetaMessage Post(MetaMessageType type, string? reward = null, int daysAgo = 0) => inbox.Post(
                new(new MetaMessage { MsgType = type }, reward == null ? [] : [reward]), player,
                player.Now.AddDays(-daysAgo));
        });

        game.WaitUntil(() => ChatInboxManager.Instance.UpdateCounter > 0, "the first check");

        // Gone are the card letters, the text of 14 days ago, the text already opened and one of
        // the two cartel invites. Of the three left, two count as unseen.
        Assert.Equal(
            [MsgTypeCartelInvite, MsgTypeNewText, MsgTypePrivateChatInvite],
            game.Profile.GetMessages(0).Select(message => message.MsgType));
        Assert.Equal((11, 2), (game.Player.Commodity("commodityGem"), ChatInboxManager.Instance.GetUnseenCount()));
    }

    [Fact]
    public void Polling_slows_down_while_nothing_comes_and_goes_on_after_a_restart_in_mid_check()
    {
        using var game = PlayedGame.Start();
        var inbox = ChatInboxManager.Instance;
        // Moves the clock, then steps the loop so that a check now due can run, and returns how
        // many were counted.
        int ChecksIn(int seconds)
        {
            var before = inbox.UpdateCounter;
            game.Pass(TimeSpan.FromSeconds(seconds));
            game.Loop.Step(10);
            return inbox.UpdateCounter - before;
        }

        game.WaitUntil(() => inbox.UpdateCounter > 0, "the first check");
        // The calls run in order and their times add up: the next check comes between 55 and 65
        // seconds, the one after it only between 110 and 125, so the pause has about doubled.
        Assert.Equal([0, 1, 0, 1], [ChecksIn(55), ChecksIn(10), ChecksIn(110), ChecksIn(15)]);

        var menu = MenuController.Instance;
        inbox.RequestUpdate();
        inbox.DoUpdate();
        ServerErrorHandler.ForceRestart();
        // The local is never reassigned, so this becomes true only because a destroyed object
        // compares equal to null.
        game.WaitUntil(() => menu == null, "the exit");
        // Counted after the exit, so only a check made since then can end the wait; a poller still
        // stuck in the interrupted check would time out.
        var checks = inbox.UpdateCounter;
        game.WaitUntil(() => inbox.UpdateCounter > checks, "the next check");
    }

    /// <summary>
    /// Puts "key" in front of the strings and passes 1 as the offset, so that token index 0 means
    /// the first string of the test and not the key.
    /// </summary>
    static ChatMessageTokeniser.Expansion Expand(string template, string strings) => ChatMessageTokeniser.ExpandTokens(
        template, 1, [new("key"), .. strings.Split('|').Select(text => new MetaUTF8String(text))]);
}
