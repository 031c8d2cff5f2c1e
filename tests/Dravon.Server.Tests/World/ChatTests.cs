namespace Dravon.Server.Tests;

public class ChatTests
{
    static readonly MetaID[] Room = [GlobalChat.RoomID];

    [Fact]
    public void The_harbour_talks_all_evening_without_repeating_itself_or_posing_as_staff()
    {
        using var player = new TestPlayer();
        var first = Harbour(player);
        Assert.InRange(first.Messages!.Count, 14, 30);
        Assert.Equal("", Harbour(player, first.Hash!).Hash);

        var heard = first.Messages.ToDictionary(line => line.InternalID!);
        for (var minutes = 0; minutes < 180; minutes += 10)
        {
            player.Waits(600);
            var lines = Harbour(player).Messages!;
            Assert.Equal(lines.OrderByDescending(line => line.TimeStamp!.Time), lines);
            lines.ForEach(line => heard.TryAdd(line.InternalID!, line));
        }

        Assert.True(heard.Count > 80);
        Assert.Distinct(heard.Values.Select(line => line.TextOrEmpty(0)));
        Assert.DoesNotContain(heard.Values, line => line.IsQORMember || line.IsChatModerator);
        Assert.True(heard.Values.Where(line => line.IsVIPMember).DistinctBy(line => line.ProfileID).Count() <= 1);
    }

    [Fact]
    public void Reading_the_chats_uses_up_neither_chance_nor_ids()
    {
        using var player = new TestPlayer();
        player.Edit(profile => CartelMembership.Enter(profile, "cartel0"));
        player.Waits(30);
        player.Send("PostBoxNumQ");
        var before = player.Read(profile => profile.NewID());
        player.Edit(profile => profile.Seed(7));

        Harbour(player);
        Assert.Contains(Cartel(player), line => line.TextOrEmpty(0).HasPrefix("CHATTER_Greeting_"));

        var (chance, id) = player.Read(profile => (profile.NewChance().Random32(), profile.NewID()));
        player.Edit(profile => profile.Seed(7));
        Assert.Equal(player.Read(profile => profile.NewChance().Random32()), chance);
        Assert.Equal(int.Parse(before.ToString()[1..]) + 1, int.Parse(id.ToString()[1..]));
    }

    [Theory]
    [InlineData("ChatPut2", "CHATMESSAGE_Player|Привет, 港!", true)]
    [InlineData("ChatPut2", "CHATMESSAGE_Player| ", false)]
    [InlineData("ChatPut2", "CHATMESSAGE_Player|\u200B\u3164\uFE0F", false)] // nobody could see it
    [InlineData("ChatPut2", "CHATMESSAGE_Player|two\nlines", false)]
    [InlineData("ChatPut2", "CHATMESSAGE_Player|one|more", false)]
    [InlineData("ChatPut2", "CARTELMESSAGE_Brag_Gacha|squad0001_1_1", false)]
    [InlineData("CartelChatPut2", "CHATMESSAGE_Player|Ahoy", true)]
    [InlineData("CartelChatPut2", "CARTELMESSAGE_Brag_Gacha|squad0001_1_1", true)]
    [InlineData("CartelChatPut2", "CARTELMESSAGE_RequestHelp_Mission_Body|day1:0|MISSION_day1", true)]
    [InlineData("CartelChatPut2", "CARTELMESSAGE_Brag_<Tag:0>|<Tag:0>", false)] // an unknown key is its own text
    [InlineData("CartelChatPut2", "CARTELMESSAGE_TroopRequest|free troops|99|99", false)]
    public void A_player_writes_only_what_the_game_writes(string command, string texts, bool taken)
    {
        using var player = new TestPlayer();
        player.Edit(profile => CartelMembership.Enter(profile, "cartel0"));
        player.Waits(1);

        var reply = player.Send(command, [.. texts.Split('|').Select(MetaUTF8String.Encode)], ids: Room);
        player.Server.Restart();

        var lines = command == "ChatPut2" ? Harbour(player).Messages! : Cartel(player);
        Assert.Equal(taken, reply.Refusal == null);
        Assert.Equal(taken, string.Join('|', lines[0].Strs!.Select(text => text.Text)) == texts);
    }

    [Fact]
    public void An_open_request_outlasts_the_talk_and_another_cartel_starts_empty()
    {
        using var player = new TestPlayer();
        player.Edit(profile => CartelMembership.Enter(profile, "cartel0"));
        var plea = Cartel(player).Single(line => TroopRequestLine.Read(line) != null).InternalID;
        for (var n = 0; n < 35; n++)
            player.Send("CartelChatPut2", [MetaUTF8String.Encode(ChatKeys.Typed), MetaUTF8String.Encode($"line {n}")]);

        Assert.Equal((30, plea), (Cartel(player).Count, Cartel(player)[^1].InternalID));

        player.Send("LeaveCartel");
        Assert.Empty(Cartel(player));
    }

    [Theory]
    [InlineData(0, 0, BanType.Chat, false)]
    [InlineData(12, 0, BanType.Chat, false)] // not this server's marker
    [InlineData(0, 22, BanType.Chat, true)]
    [InlineData(0, 22, BanType.Profile, false)]
    [InlineData(11, 0, BanType.Profile, true)]
    public void Only_staff_can_ban_and_the_banned_fall_silent(int administrator, int tester, BanType type, bool allowed)
    {
        using var server = new TestServer(staff: new(Administrator: 11, Tester: 22));
        using var player = new TestPlayer(server);
        player.Edit(profile => (profile.Record.NGC4826, profile.Record.NGC7293) = (administrator, tester));
        var target = Harbour(player).Messages![0].ProfileID!;

        var reply = player.Send("BanProfile2", [], [(int)type, 1], [target]);
        player.Waits(allowed ? 3000 : 0);

        Assert.Equal(allowed, reply.Error == null);
        Assert.Equal(allowed, !Harbour(player).Messages!.Exists(line => line.ProfileID == target));
    }

    [Fact]
    public void A_chat_ban_holds_until_its_end()
    {
        using var player = new TestPlayer();
        player.Edit(profile => profile.Record.ChatBanUntil = new ServerTime(profile.Now.AddHours(1)));
        var full = string.Concat(Enumerable.Repeat("👨‍👩‍👧‍👦", 140)); // as the player counts
        string[] line = [MetaUTF8String.Encode(ChatKeys.Typed), MetaUTF8String.Encode(full)];

        Assert.NotNull(player.Send("ChatPut2", line, ids: Room).Refusal);
        player.Waits(3600);
        Assert.Null(player.Send("ChatPut2", line, ids: Room).Refusal);
    }

    static MetaChatMessageAll Harbour(TestPlayer player, string hash = "") =>
        player.Send("ChatGetAllQ", [hash], [30], Room).Answer<MetaChatMessageAll>();

    static List<MetaChatMessage> Cartel(TestPlayer player) =>
        player.Send("CartelChatGetAllQ", [""], [30]).Answer<MetaChatMessageAll>().Messages!;
}
