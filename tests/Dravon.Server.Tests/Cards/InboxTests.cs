namespace Dravon.Server.Tests;

public class InboxTests
{
    [Fact]
    public void One_gift_comes_each_day_and_waits_for_two_weeks()
    {
        using var player = new TestPlayer();
        int WaitingAfter(int days)
        {
            player.Waits(days * TimeSpan.SecondsPerDay);
            player.Server.Restart();
            var reply = player.Send("GlobalPostBoxQ");
            return reply.Records<MetaMessage[]>(MetaMessageResponseID.ResponseMessages).Single().Length;
        }

        // The first is gone by the last time, and a big parcel has waited.
        Assert.Equal([1, 1, 2, 3], [WaitingAfter(0), WaitingAfter(0), WaitingAfter(3), WaitingAfter(12)]);
    }

    [Fact]
    public void The_big_parcel_waits_for_who_misses_its_day()
    {
        using var player = new TestPlayer();
        bool Has(string gift) => Waiting(player).Any(message => message.TextOrEmpty(1) == gift);
        while (!Has("PUSHLOGIN_6"))
            player.Waits(TimeSpan.SecondsPerDay);

        player.Waits(3 * TimeSpan.SecondsPerDay);
        Assert.Single(Waiting(player), message => message.TextOrEmpty(1) == "PUSHLOGIN_7");
        Assert.True(Has("PUSHLOGIN_2")); // today's own
    }

    [Fact]
    public void An_absence_over_the_end_of_a_season_brings_its_prize_and_the_gifts_of_one_day()
    {
        using var player = new TestPlayer();
        player.Edit(PreparedPlayers.Captain);
        player.Edit(profile => profile.Give(Commodities.VIP, 100_000, PlayerProfile.Source.PvE));
        Waiting(player);

        player.Waits(30 * TimeSpan.SecondsPerDay);

        var letters = Waiting(player);
        Assert.Single(letters, message => message.TextOrEmpty(1) == "INBOX_SeasonPrize_League");
        Assert.Single(letters, message => message.TextOrEmpty(1) == "INBOX_GuestGift_Body");
        Assert.All(
            letters.Where(message => message.TextOrEmpty(0) == "INBOX_LoginGift_Title"),
            message => Assert.Equal(player.Clock.Now, message.TimeStamp?.Time));
    }

    [Theory]
    [InlineData("ActionPost", 0, true)]
    [InlineData("DismissPost", 14, true)] // nobody has collected it in time
    [InlineData("DismissPost", 0, false)]
    public void A_gift_is_paid_once_at_most(string command, int daysLater, bool paid)
    {
        using var player = new TestPlayer();
        var gift = Assert.Single(Waiting(player)).InternalID!;
        var points = player.Read(profile => Inbox.Of(profile).Letters[0].Rewards)[^1];
        player.Waits(daysLater * TimeSpan.SecondsPerDay);

        Assert.Null(player.Send(command, ids: [gift, gift, "unknown"]).Error);
        player.Server.Restart();
        Assert.Null(player.Send("ActionPost", ids: [gift]).Error);

        Assert.Equal(paid ? points : "commodityVIP:0", $"commodityVIP:{player.Amount(Commodities.VIP)}");
        Assert.DoesNotContain(Waiting(player), message => message.InternalID == gift);
    }

    [Fact]
    public void A_message_that_was_read_stays_and_is_counted()
    {
        using var player = new TestPlayer();
        player.Send("DebugAddPost", ["title", "body", ""], [0, 0]);
        player.Waits(60);

        player.Send("ReadPost", ids: [Waiting(player)[1].InternalID!]);

        Assert.Equal([null, player.Clock.Now], Waiting(player).Select(message => message.OpenedDate?.Time));
        Assert.Equal([2], player.Send("PostBoxNumQ").Lists.Ints!);
    }

    [Fact]
    public void A_named_player_is_welcomed_once_and_a_slow_parcel_keeps_until_its_hour()
    {
        using var player = new TestPlayer();
        player.Send("ProfileRename", [MetaUTF8String.Encode("Mabel")]);
        player.Send("ProfileRename", [MetaUTF8String.Encode("Mabel II")]);
        Assert.Single(Waiting(player), message => message.TextOrEmpty(0) == "INBOX_WelcomeGift_Title");

        MetaMessage? parcel = null;
        for (var day = 0; day < 4 && parcel == null; day++)
        {
            player.Waits(TimeSpan.SecondsPerDay);
            parcel = Waiting(player).FirstOrDefault(message => message.ClaimDate != null);
        }

        var cards = player.Cards.Count;
        Assert.NotNull(player.Send("ActionPost", ids: [parcel!.InternalID!]).Refusal);
        Assert.Equal(cards, player.Cards.Count);

        player.Waits(2 * TimeSpan.SecondsPerHour);
        Assert.NotEmpty(player.Send("ActionPost", ids: [parcel.InternalID!]).Cards);
        Assert.DoesNotContain(Waiting(player), message => message.InternalID == parcel.InternalID);
    }

    static MetaMessage[] Waiting(TestPlayer player) =>
        player.Send("PostBox").Records<MetaMessage[]>(MetaMessageResponseID.ResponseMessages).Single();
}
