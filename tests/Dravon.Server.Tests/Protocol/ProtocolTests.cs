using System.Text;
using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Server.Tests;

public sealed class ProtocolTests : IDisposable
{
    const string Counter = "commodityLegend";

    static readonly string[] One = [$"{Counter}:1"];

    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Fact]
    public void Only_a_normal_command_that_is_accepted_moves_the_nonce()
    {
        var start = player.Nonce;

        Assert.Equal(start + 1, player.Send("GetClientData2Q").Nonce);
        Assert.Null(player.Send("DataFileRequest", ["VIP.JSON"]).Nonce);
        Assert.Null(player.Send("GenerateCode").Nonce);
        Assert.Equal(start + 1, player.Send("Connect").Nonce);
        Assert.Equal(start + 2, player.Send("Profile").Nonce);
        Assert.Equal(ServerErrors.Refused, Send("Profile", start + 5).Error);
    }

    [Fact]
    public void A_language_has_english_texts_where_it_lacks_its_own()
    {
        Assert.Equal(Texts("en").Keys.Order(), Texts("de").Keys.Order());

        Dictionary<string, string> Texts(string code)
        {
            var packed = player.Send("DataFileRequest", [$"QuorlLocalisedText_{code}.JSON"]).Lists.Strs![1];
            return Json.Read<Dictionary<string, string>>(LZ4Ash.Unpack(Base85V2.Decode(packed)));
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_repeated_command_gets_its_old_reply_and_counts_once(bool serverRestarts)
    {
        var first = Send("DebugAddReward", player.Nonce, One);
        if (serverRestarts)
            player.Server.Restart();

        Assert.Equal(first.Text, Send("DebugAddReward", player.Nonce, One, retry: 1).Text);
        Assert.Equal(ServerErrors.Refused, Send("DebugAddReward", player.Nonce, [$"{Counter}:2"], retry: 1).Error);
        Assert.Equal(1, player.Amount(Counter));
    }

    [Fact]
    public void A_retry_that_never_arrived_before_is_run_though_a_quick_command_had_its_nonce()
    {
        player.Send("SetClientData2Q", ["a"]);

        Assert.Equal(Counter, Assert.Single(Send("DebugAddReward", player.Nonce, One, retry: 2).Cards).FID);
    }

    [Fact]
    public void A_repeated_creation_gets_the_profile_already_made()
    {
        string Create(int retry, string sessionRandom) =>
            player.Server.Send("CreateProfile", new { sessionID = "NewUser", sessionRandom, retry }).Lists.Strs![0];

        var made = Create(0, "17");
        player.Server.Restart();

        Assert.Equal(made, Create(1, "17"));
        Assert.NotEqual(made, Create(1, "18"));
    }

    [Fact]
    public void A_new_login_ends_the_old_session()
    {
        var (session, nonce) = (player.SessionID, player.Nonce);
        player.LogIn();

        Assert.Equal(
            ServerErrors.AlreadyLoggedIn, player.Server.Send("Profile", new { sessionID = session, nonce }).Error);
        Assert.Null(player.Send("Profile").Error);
    }

    [Fact]
    public void The_profile_id_alone_opens_nothing()
    {
        string[] guess = ["guess"];

        Assert.Equal(
            ServerErrors.Refused, player.Server.Send("LogIn", new { sessionID = player.ID, UIDs = guess }).Error);
        Assert.Equal(ServerErrors.Refused,
            player.Server.Send("Profile", new { sessionID = player.ID, nonce = player.Nonce }).Error);
        Assert.Null(player.Send("Profile").Error);
    }

    [Fact]
    public void A_login_to_a_profile_that_is_not_there_changes_nothing_and_names_the_fault()
    {
        TestReply LogIn(string id) =>
            player.Server.Send("LogIn", new { sessionID = id, UIDs = new[] { player.Secret } });

        Assert.All(["NewUser", "0"], neverOurs => Assert.NotNull(LogIn(neverOurs).Error));
        Assert.Null(player.Server.Game.Trouble);
        Assert.NotNull(LogIn("p000000000000001").Error);
        Assert.Equal(StorageFault.Missing, player.Server.Game.Trouble!.Fault);

        Assert.NotNull(player.Send("Profile").Error); // the file is free for the one that the player puts back
        Assert.Null(player.LogIn().Error);
    }

    [Fact]
    public void A_device_that_has_lost_its_identity_is_offered_the_island_it_played_last()
    {
        using var newer = new TestPlayer(player.Server);
        string? Offered() => player.Server.Game.FindLockedProfile("", "");

        Assert.Equal(newer.ID, Offered());
        player.LogIn();
        player.Server.Restart();
        Assert.Equal(player.ID, Offered());
    }

    [Fact]
    public void An_account_secures_one_profile_and_brings_it_to_another_device()
    {
        int Link(TestPlayer who, string account) => who.Send("QueryGameCentre", [account, "G"]).Lists.Ints![0];
        using var other = new TestPlayer(player.Server);

        Assert.Equal([1, 3, 6, 2, 4], new[] { "", "ann", "ann", "", "bo" }.Select(account => Link(player, account)));
        Assert.Equal("ProfileError5", other.LogIn("ann").Error);
        Assert.Equal("ProfileError4", player.LogIn("bo").Error);
        Assert.Equal([3, 7], new[] { "bo", "ann" }.Select(account => Link(other, account)));
        Assert.Equal(player.ID, new TestPlayer(player.Server, account: "ann").ID);
    }

    [Fact]
    public void The_profile_comes_whole_and_in_order_after_a_restart()
    {
        var longest = string.Concat(Enumerable.Repeat("👨‍👩‍👧‍👦", 16)); // as the player counts
        Assert.Null(player.Send("ProfileRename", [MetaUTF8String.Encode(longest)]).Refusal);
        player.Send("ProfileRename", [MetaUTF8String.Encode(" Zoë ")]);
        Assert.NotNull(player.Send("ProfileRename", [MetaUTF8String.Encode("\u200B\u3164")]).Refusal);
        player.Send("SetClientData2Q", ["größer", "b"]);
        player.Edit(profile => profile.MissionStat("m1").Won = 2);
        var cards = player.Cards.Select(WireJson.Write).ToList();
        player.Server.Restart();

        var reply = player.Send("Profile");
        var texts = player.Send("GetClientData2Q");

        Assert.Equal([ResponseOpen, ResponseCards, ResponseProfile, ResponseTroops,
            ResponseBattleLog, ResponseMetaMissionStats], reply.Kinds);
        Assert.Equal(cards, reply.Cards.Select(WireJson.Write));
        Assert.Equal("Zoë", reply.Records<Profile>(ResponseProfile).Single().Name!.Text);
        Assert.Equal(["größer", "b"], texts.Lists.Strs!);
        Assert.True(Ascii.IsValid(texts.Text));
    }

    [Fact]
    public void What_only_another_version_knows_is_left_out_and_the_rest_goes_on()
    {
        player.Send("Profile"); // from now on, time that passes is caught up
        player.Edit(profile =>
        {
            profile.Add("buildingOfTomorrow_1");
            profile.State<StateOfTomorrow>();
            profile.Ledger.Schedule(profile.Now, (CartelLedger.Errand)99);
            profile.Ledger.Schedule(profile.Now.AddDays(9), CartelLedger.Errand.Apply);
            profile.Ledger.Seats["captain1"] = new(CartelID: "cartel1", (MetaCartelRank)99, profile.Now);
            profile.Ledger.OwnRank = (MetaCartelRank)99;
        });

        player.Server.Restart();
        player.Clock.Advance(TimeSpan.FromHours(1));
        Assert.Null(player.LogIn().Error);
        Assert.Null(player.Send("Profile").Error);

        Assert.DoesNotContain(player.Cards, card => card.FID == "buildingOfTomorrow_1");
        var ledger = player.Read(profile => profile.Ledger);
        Assert.Equal([CartelLedger.Errand.Apply], ledger.Agenda.Select(appointment => appointment.Errand));
        Assert.Equal("cartel1", $"{ledger.Seats["captain1"].CartelID}");
        Assert.Equal(MetaCartelRank.Member, ledger.OwnRank);
    }

    [Fact]
    public void A_change_of_any_member_of_a_card_is_noticed()
    {
        foreach (var field in typeof(MetaCard).GetFields()
            .Where(field => !field.IsStatic && field.Name is not ("J" or "IID")))
        {
            var one = field.FieldType.IsArray ? "[{0}]" : "{0}";
            var value = field.FieldType == typeof(string[]) ? "\"{0}\"" : "{0}";
            MetaCard With(int n) =>
                WireJson.Read<MetaCard>($"{{\"{field.Name}\":{string.Format(one, string.Format(value, n))}}}");

            Assert.True(CardState.Same(With(1), new MetaCard(With(1))), field.Name);
            Assert.False(CardState.Same(With(1), With(2)), field.Name);
            Assert.False(CardState.Same(With(1), new MetaCard()), field.Name);
        }
    }

    [Fact]
    public void A_refusal_sends_the_named_cards_as_they_are()
    {
        var gold = player.Card("commodityGold");

        var reply = player.Send("LevelUp", ints: [0, 1], ids: [gold.IID]);

        Assert.NotNull(reply.Refusal);
        Assert.Equal(gold.Value, Assert.Single(reply.Cards).Value);
    }

    [Theory]
    [InlineData("Profile", "")]
    [InlineData("Profile", "null")]
    [InlineData("Profile", """{"sessionID":7}""")]
    [InlineData("Profile", """{"sessionID":"NewUser"}""")]
    [InlineData("Nonsense", "{}")]
    [InlineData("DataFileRequest", """{"strs":["StarterProfile.JSON"]}""")]
    [InlineData("DataFileRequest", """{"strs":["../server/VIP.JSON"]}""")]
    [InlineData("LogIn", """{"sessionID":"../x","UIDs":["s"]}""")]
    public void An_impossible_command_gets_an_error_line(string command, string body) =>
        Assert.Equal(ServerErrors.Refused, player.Server.SendBytes(command, Encoding.UTF8.GetBytes(body)).Error);

    [Fact]
    public void A_forged_command_is_refused()
    {
        using var envelope = new Envelope(player.Server.Access);
        var message = envelope.Encrypt("{}"u8.ToArray());
        message[^1] ^= 1;

        var reply = player.Server.Game.Answer("Connect", message.AsSpan(^16), message.AsSpan(..^16));

        Assert.Equal(ServerErrors.Refused, player.Server.Open(reply).Error);
    }

    [Fact]
    public void Debug_commands_need_the_setting()
    {
        using var server = new TestServer(debugCommands: false);

        Assert.Equal(ServerErrors.Refused, new TestPlayer(server).Send("DebugAddReward", One).Error);
    }

    TestReply Send(string command, int nonce, string[]? strs = null, int retry = 0) =>
        player.Server.Send(command, new { nonce, retry, sessionID = player.SessionID, strs });

    sealed class StateOfTomorrow;
}
