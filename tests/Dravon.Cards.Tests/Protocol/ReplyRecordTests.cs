using System.Text.Json;

namespace Dravon.Cards.Tests;

public sealed class ReplyRecordTests
{
    [Theory]
    [InlineData("\"1500000\"", 15_000)]
    [InlineData("\"250\"", 2)] // halves go to the even tick
    [InlineData("\"0\"", 0)]
    [InlineData("3", 30_000_000)] // a number counts seconds
    public void A_time_is_read_to_the_tick(string json, long ticks) =>
        Assert.Equal(DateTime.UnixEpoch.AddTicks(ticks), WireJson.Read<ServerTime>(json).Time);

    [Theory]
    [InlineData("\"Empty\"")]
    [InlineData("\"\"")]
    [InlineData("0")]
    public void No_time_is_the_earliest_date(string json) =>
        Assert.Equal(default, WireJson.Read<ServerTime>(json).Time);

    [Fact]
    public void A_time_comes_back_from_the_wire_as_it_went()
    {
        var time = new DateTime(2026, 3, 9, 13, 45, 1, DateTimeKind.Utc).AddTicks(1_234_567);

        var back = WireJson.Read<ServerTime>(WireJson.Write(new ServerTime(time)));

        Assert.Equal(time, back.Time);
        Assert.Equal("2026-03-09 01:45 PM", back.SendString());
        Assert.Equal(back, new ServerTime(time.AddSeconds(0.3)), new ServerTimeEqualityComparer());
    }

    [Theory]
    [InlineData("""{"FirstLogin":"soon"}""")]
    [InlineData("""{"FirstLogin":99999999999999}""")]
    [InlineData("""{"Name":"é"}""")]
    [InlineData("""{"PushNotifs":"5"}""")]
    [InlineData("null")]
    public void A_member_that_does_not_fit_fails_the_record(string json) =>
        Assert.Throws<JsonException>(() => WireJson.Read<Profile>(json));

    [Theory]
    [InlineData("")]
    [InlineData("abc")]
    [InlineData("\0Ünï 海 🌴")]
    public void A_players_text_survives_the_wire(string text) =>
        Assert.Equal(text, WireJson.Read<MetaUTF8String>(WireJson.Write(new MetaUTF8String(text))).Text);

    [Fact]
    public void A_message_answers_only_for_its_kind()
    {
        var message = new MetaMessage
        {
            MsgType = MetaMessageType.MsgTypeCartelJoinDeny,
            Flags = 0x13,
            Strs = [new("Gulls"), new(""), new("a7")],
        };

        Assert.Equal(("Gulls", "a7", 3, true),
            (message.CartelName(), message.ProfileID().ID, message.InboxGroup, message.AutoAction));
        Assert.Equal("MsgTypeCartelJoinDeny does not have a card",
            Assert.Throws<InvalidOperationException>(message.Card).Message);
    }

    [Fact]
    public void A_league_sorts_by_both_values_from_the_top()
    {
        var league = new MetaPersonalLeague
        {
            Members = [new() { Value = 5, Value2 = 1 }, new() { Value = 9, Value2 = 2 },
                new() { Value = 9, Value2 = 7 }],
        };

        league.Sort();

        Assert.Equal([7, 2, 1], league.Members.Select(slot => slot.Value2));
    }

    [Fact]
    public void The_cards_of_a_peek_travel_packed()
    {
        var peek = new MetaProfilePeek();
        peek.PackCards([new MetaCard { FID = "buildingHQ_1", IID = "b1", X = [5] }]);

        var back = WireJson.Read<MetaProfilePeek>(WireJson.Write(peek));
        back.UnpackCards();

        Assert.Equal(("buildingHQ_1", 5), (back.Cards![0].FID, back.Cards[0].GridX));
    }
}
