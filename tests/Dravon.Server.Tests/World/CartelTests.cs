using static Dravon.Cards.MetaCartelRank;
using static Dravon.Cards.MetaMessageResponseID;
using static Dravon.Cards.MetaMessageType;

namespace Dravon.Server.Tests;

public sealed class CartelTests : IDisposable
{
    const int Minute = 60, Hour = 60 * Minute, Day = 24 * Hour;
    const string Open = "cartel0", Closed = "cartel1", Runner = "attributeTroopRunner_1";

    readonly TestPlayer player = new();

    public CartelTests() => player.Edit(profile =>
    {
        PreparedPlayers.Captain(profile);
        profile.Troops.ShieldUntil = new ServerTime(profile.Now.AddYears(1));
    });

    List<MetaCartelMember> Members => player.Read(profile => profile.CartelMembers());

    List<MetaChatMessage> Chat => player.Read(profile => CartelChat.Of(profile).Lines);

    public void Dispose() => player.Dispose();

    [Fact]
    public void The_suggestions_always_hold_a_cartel_that_takes_anybody_and_a_search_finds_a_name_in_any_case()
    {
        var suggested = Found(player.Send("RandomCartels", ints: [20]));
        Assert.Equal(20, suggested.DistinctBy(cartel => cartel.InternalID).Count());
        Assert.Contains(suggested, cartel => cartel is { Access: 0, MinTrophies: 0, NumMembers: < 30 });

        var wanted = suggested[7];
        var found = Found(player.Send("CartelSearch2", Texts(wanted.Name!.Text.ToUpperInvariant()), [20]));
        Assert.Equal(wanted.InternalID, found[0].InternalID);
    }

    [Fact]
    public void Joining_is_refused_in_the_words_that_the_game_knows()
    {
        Assert.Equal("Cartel requires invite", Join(Closed).Refusal);
        Assert.NotNull(Join("cartel118").Refusal); // asks for more trophies
        Assert.NotNull(Join("nowhere").Refusal);

        player.Edit(profile =>
        {
            foreach (var loner in profile.World.Captains.Where(captain => captain.Cartel == null).Take(30))
                profile.State<CartelLedger>().Seats[loner.ID] = new("cartel2", Member, profile.Now);
        });
        Assert.Equal("Max members reached", Join("cartel2").Refusal);

        Assert.Null(Join(Open).Error);
        Assert.Equal("Already in a cartel", Join("cartel4").Refusal);
        Assert.Equal("Already in a cartel", player.Send("CartelChatRequestJoin", Texts(""), ids: [Closed]).Refusal);

        using var beginner = new TestPlayer();
        Assert.NotNull(beginner.Send("JoinCartel", ids: [Open]).Refusal);
    }

    [Fact]
    public void A_request_to_join_is_answered_within_five_minutes_and_a_yes_opens_the_closed_cartel()
    {
        MetaMessage answer;
        do
        {
            Passes(Day);
            player.Edit(profile => Inbox.Of(profile).Letters.Clear());
            Assert.Null(player.Send("CartelChatRequestJoin", Texts(""), ids: [Closed]).Error);
            Passes(5 * Minute);
            answer = player.Read(profile => Inbox.Of(profile).Letters.Select(letter => letter.Message)
                .Single(message => message.MsgType is MsgTypeCartelJoinAccept or MsgTypeCartelJoinDeny));
        }
        while (answer.MsgType == MsgTypeCartelJoinDeny);

        var reply = player.Send("ActionPost", ids: [answer.InternalID!]);

        Assert.Equal(Closed, reply.Line<CardMessageResponseCartel>(ResponseCartel).CartelData!.InternalID!);
    }

    [Theory]
    [InlineData(" ", "Ahoy", 1, 0, 0)]
    [InlineData("A name of many, many letters", "Ahoy", 1, 0, 0)]
    [InlineData("Gulls", "", 1, 0, 0)]
    [InlineData("\u200B\u2060", "Ahoy", 1, 0, 0)] // nobody could see it
    [InlineData("Gulls", "Ahoy", 12, 0, 0)]
    [InlineData("Gulls", "Ahoy", 1, 2, 0)]
    [InlineData("Gulls", "Ahoy", 1, 0, -200)]
    public void What_the_form_does_not_allow_founds_nothing_and_costs_nothing(
        string name, string motto, int icon, int access, int trophies)
    {
        var gold = player.Amount(Commodities.Gold);

        Assert.NotNull(player.Send("CreateCartel2", Texts(name, motto), [icon, access, trophies]).Refusal);
        Assert.Equal(gold, player.Amount(Commodities.Gold));
    }

    [Fact]
    public void A_founder_pays_answers_requests_invites_and_on_leaving_hands_over_to_the_elder()
    {
        player.Holds("Gold:9999", "Gem:0");
        Assert.NotNull(player.Send("CreateCartel2", Texts("Gulls", "Ahoy"), [3, 1, 0]).Refusal);
        player.Holds("Gold:10500");
        var cartel = player.Send("CreateCartel2", Texts("Gulls", "Ahoy"), [3, 1, 0])
            .Line<CardMessageResponseCartel>(ResponseCartel).CartelData!;
        Assert.Equal(500, player.Amount(Commodities.Gold));

        var friend = player.Read(profile => profile.World.Captains.Last(captain => captain.Cartel == null).ID);
        Assert.Null(player.Send("CartelInviteMember", Texts(""), ids: [friend]).Error);
        Passes(2 * Hour);
        var requests = Chat.FindAll(line => line.MsgType == MetaChatType.CartelJoinRequest);
        player.Send("CartelActionRequest", ints: [1], ids: [requests[0].InternalID!]);
        player.Send("CartelActionRequest", ints: [0], ids: [requests[1].InternalID!]);
        var accepted = requests[0].ProfileID!;
        Assert.Equal([friend, accepted], Members.SkipLast(1).Select(member => member.ProfileID));

        Assert.Null(Make(accepted, Elder).Error);
        player.Send("LeaveCartel");

        var left = player.Read(profile => profile.CartelMembers(cartel.InternalID));
        Assert.Equal([Member, Leader], left.Select(member => member.Rank));
        Assert.Equal("Gulls", player.Read(profile => profile.MembershipOf(profile.World.Find(friend)!)!.CartelName));
    }

    [Theory]
    [InlineData(Member, Member, Banished, false)]
    [InlineData(Elder, Member, Banished, true)]
    [InlineData(Elder, Elder, Banished, false)]
    [InlineData(Elder, Member, Elder, false)]
    [InlineData(Leader, Elder, Member, true)]
    [InlineData(Leader, Member, Leader, true)]
    [InlineData(Leader, Leader, Banished, false)]
    [InlineData(Leader, Member, Unknown, false)]
    public void Ranks_change_only_by_right(MetaCartelRank own, MetaCartelRank from, MetaCartelRank to, bool allowed)
    {
        JoinAs(own);
        var target = Members.First(member => member.Rank == from).InternalID!;

        Assert.Equal(allowed, Make(target, to).Error == null);
        Assert.Equal(allowed ? to : from, Members.Find(member => member.InternalID == target)?.Rank ?? Banished);
    }

    [Fact]
    public void An_elder_changes_the_description_but_not_the_emblem_and_has_no_say_in_other_cartels()
    {
        JoinAs(Elder);
        var icon = player.Read(profile => profile.Cartel()!.Icon);
        var stranger = player.Read(profile => profile.World.FindCartel(Closed)!.Members[^1].ID);

        Assert.Null(player.Send("ChangeCartelDetails2", Texts("New"), [icon, 0, 0]).Error);
        Assert.NotNull(player.Send("ChangeCartelDetails2", Texts("Newer"), [1 + (icon % 11), 0, 0]).Refusal);
        Assert.NotNull(player.Send("ChangeCartelDetails2", Texts("Newer"), [icon, 1, 0]).Refusal);
        Assert.NotNull(Make(stranger, Banished).Refusal);
        Assert.Equal("New", player.Read(profile => profile.Cartel()!.Motto!.Text));
    }

    [Fact]
    public void Troops_fill_the_headquarters_within_ten_minutes_and_the_next_request_waits_twenty()
    {
        Assert.NotNull(AskForTroops().Refusal);
        Join(Open);
        Assert.Null(AskForTroops().Error);

        Passes(9 * Minute);
        Assert.Equal((10, 10), player.Read(profile =>
            profile.Context.GetHQTroopInfo(profile.Troops, out var used, out var limit) ? (used, limit) : default));

        player.Edit(profile => profile.Troops.Troops = []);
        Assert.NotNull(AskForTroops().Refusal);
        Passes(11 * Minute);
        Assert.Null(AskForTroops().Error);
    }

    [Fact]
    public void The_players_next_request_takes_the_place_of_the_one_before()
    {
        Join(Open);
        var plea = Plea(4);
        Assert.Null(AskForTroops("First").Error);
        Passes(21 * Minute);
        Assert.Null(AskForTroops("Needless while the bunks are full").Error);
        Assert.Contains("First", Requests());

        player.Edit(profile => profile.Troops.Troops = []);
        Assert.Null(AskForTroops("Second").Refusal);

        Assert.Contains("Second", Requests());
        Assert.DoesNotContain("First", Requests());
        Assert.Contains(Chat, line => line.InternalID == plea);

        List<string?> Requests() => [.. Chat.Select(line => TroopRequestLine.Read(line)?.Text)];
    }

    [Fact]
    public void A_request_stays_open_for_the_bunks_that_are_free_also_when_large_guards_came()
    {
        player.Edit(profile =>
        {
            profile.Seed(2);
            CartelMembership.Enter(profile, profile.Cartels().MaxBy(cartel => cartel.Trophies)!.InternalID!);
        });
        Assert.Null(AskForTroops().Error);

        Passes(9 * Minute);
        var (guards, used, limit) = player.Read(profile =>
        {
            profile.Context.GetHQTroopInfo(profile.Troops, out var used, out var limit);
            return (profile.Troops.Each().Count(), used, limit);
        });
        Assert.True(guards < used, "none of them was large");
        var request = Chat.Select(TroopRequestLine.Read).Single(line => line?.Text == "Help");
        Assert.Equal(limit - used, request!.Value.SlotsRemaining);
    }

    [Fact]
    public void Nobody_was_last_seen_before_their_last_line_in_the_chat()
    {
        Join(Open);
        player.Waits(3 * Day);
        player.Send("CartelChatGetAllQ", [""], [30]);

        var seen = Members.ToDictionary(member => member.ProfileID!, member => member.LastActive!.Time);
        var talk = Chat.FindAll(line => seen.ContainsKey(line.ProfileID!));
        Assert.NotEmpty(talk);
        Assert.All(talk, line => Assert.True(seen[line.ProfileID!] >= line.TimeStamp!.Time));
    }

    [Fact]
    public void Nobody_talks_or_hits_the_boss_in_a_cartel_before_joining_it()
    {
        player.Holds("Gold:10000");
        player.Send("CreateCartel2", Texts("Gulls", "Ahoy"), [3, 0, 0]);
        Passes(Hour);
        Assert.Contains(LinesOfMembers(), line => line.TextOrEmpty(0).HasPrefix("CHATTER_"));

        var id = player.Read(profile => profile.Record.CartelUID!);
        player.Send("LeaveCartel");
        Join(id);
        LinesOfMembers();

        player.Send("LeaveCartel");
        Join(id);
        Passes(14 * Day); // others have joined before the chat is opened, and cannot have greeted the player
        LinesOfMembers();

        List<MetaChatMessage> LinesOfMembers()
        {
            player.Send("CartelChatGetAllQ", [""], [30]);
            var joined = Members.ToDictionary(member => member.ProfileID!, member => member.Joined!.Time);
            var lines = Chat.FindAll(line => joined.ContainsKey(line.ProfileID!));
            Assert.All(lines, line => Assert.True(line.TimeStamp!.Time >= joined[line.ProfileID!]));
            return lines;
        }
    }

    [Fact]
    public void Members_who_ask_for_troops_do_not_repeat_each_other()
    {
        Join(Open);
        player.Edit(profile => Enumerable.Range(0, 5).ToList().ForEach(_ => CartelTroops.Plead(profile, profile.Now)));

        var pleas = Chat.Where(line => TroopRequestLine.Read(line) != null).Select(line => line.TextOrEmpty(1)).ToList();
        Assert.Equal(6, pleas.Count);
        Assert.Distinct(pleas);
    }

    [Fact]
    public void A_donation_is_paid_and_rewarded_only_as_far_as_the_limit_and_the_bunks_go()
    {
        Join(Open);
        var (large, small) = (Plea(20), Plea(2));
        player.Holds("Oil:1000");

        Donate(large, 3);
        Donate(large, 4);
        Donate(small, 3);
        Donate(small, 1);

        Assert.Equal((1000 - (7 * 40), 7 * 5), (player.Amount(Commodities.Oil), player.Amount(Commodities.XP)));
        Assert.Equal([5, 2], player.Card("miscTroopDonate").CollectedRanks!);
        Assert.Equal(15, TroopRequestLine.Read(Chat.Find(line => line.InternalID == large))!.Value.SlotsRemaining);
        Assert.NotNull(player.Send("CartelDonateTroops", ["attributeTroopBomber_3"], ids: [Plea(9)]).Refusal);
        player.Holds("Oil:39", "Gem:0");
        Assert.NotNull(player.Send("CartelDonateTroops", [Runner], ids: [Plea(9)]).Refusal);

        void Donate(MetaID line, int count) =>
            Assert.Null(player.Send("CartelDonateTroops", [.. Enumerable.Repeat(Runner, count)], ids: [line]).Error);
    }

    [Fact]
    public void A_troop_whose_research_has_just_ended_is_still_given_at_the_level_and_price_that_the_player_saw()
    {
        Join(Open);
        player.Holds("Oil:1000");
        player.Edit(profile => profile.FindByFID(Runner)!.FID = "attributeTroopRunner_2");

        Assert.Null(player.Send("CartelDonateTroops", [Runner], ids: [Plea(9)]).Refusal);

        Assert.Equal(1000 - 40, player.Amount(Commodities.Oil));
    }

    [Fact]
    public void Members_wear_the_boss_down_without_felling_it_and_a_newcomer_waits_for_the_next_week()
    {
        Join(Open);
        Assert.NotNull(player.Send("StartMission", ["boss1"]).Refusal);

        Passes(13 * Day);

        Assert.InRange(player.Read(profile => profile.MissionStat("boss1").BossDamage), 50_000, 249_999);
        player.Edit(profile => profile.MissionStat("boss1").BossDamage = 0);
        Passes(Hour);
        Assert.InRange(player.Read(profile => profile.MissionStat("boss1").BossDamage), 0, 20_000); // old blows hurt once
        player.Edit(profile => profile.MissionStat("boss1").BossDamage = 249_999);
        Passes(10 * Hour);
        Assert.Equal(249_999, player.Read(profile => profile.MissionStat("boss1").BossDamage));
        Assert.Null(player.Send("StartMission", ["boss1"]).Error);
        Assert.Equal(2, Chat.Count(line => TroopRequestLine.Read(line)?.SlotsRemaining > 0));
        Assert.Equal(Elder, Members[^1].Rank);
    }

    [Fact]
    public void A_newcomer_who_calls_for_help_sees_the_boss_hit_within_five_minutes()
    {
        Join(Open);
        var before = Damage();
        Passes(5 * Minute);
        Assert.Equal(before, Damage());

        Call();
        var blow = Damage();
        Assert.True(blow > before);
        Call(); // heard, but they have just been there
        Assert.Equal(blow, Damage());

        void Call()
        {
            string[] call = ["CARTELMESSAGE_RequestHelp_Mission_Body", "boss1:0", "MISSION_boss1"];
            Assert.Null(player.Send("CartelChatPut2", [.. call.Select(MetaUTF8String.Encode)]).Error);
            Passes(5 * Minute);
        }

        int Damage() => player.Read(profile => profile.MissionStat("boss1").BossDamage);
    }

    [Fact]
    public void Members_go_on_hitting_the_boss_after_the_player_has_closed_the_game_in_the_middle_of_his_raid()
    {
        Join(Open);
        Passes(8 * Day);
        Assert.Null(player.Send("StartMission", ["boss1"]).Refusal);
        player.Edit(profile => profile.MissionStat("boss1").BossDamage = 0);

        Passes(10 * Day);

        Assert.InRange(player.Read(profile => profile.MissionStat("boss1").BossDamage), 1, 249_999);
    }

    [Fact]
    public void A_felled_boss_pays_once_even_to_a_player_who_leaves_and_comes_back()
    {
        Join(Open);
        Passes(8 * Day);

        for (var boss = 0; boss < 2; boss++)
        {
            Assert.Null(player.Send("StartMission", ["boss1"]).Refusal);
            Assert.Null(player.Send("EndMission3", ["""{"w":true}""", ""]).Error);
        }

        Assert.Equal(2, player.Read(profile => profile.MissionStat("boss1").TotalKilledBoss));
        Assert.NotNull(player.Send("StartMission", ["boss1"]).Refusal);
        player.Send("LeaveCartel");
        Join(Open);
        Assert.NotNull(player.Send("StartMission", ["boss1"]).Refusal);
    }

    [Fact]
    public void A_boss_who_falls_after_his_week_leaves_the_next_one_standing()
    {
        Join(Open);
        Passes(8 * Day);
        Assert.Null(player.Send("StartMission", ["boss1"]).Error);
        player.Waits(8 * Day);

        Assert.Null(player.Send("EndMission3", ["""{"w":true}""", ""]).Error);

        Assert.Null(player.Send("StartMission", ["boss1"]).Refusal);
        Assert.Equal((0, 1), player.Read(profile =>
            (profile.MissionStat("boss1").KilledBoss, profile.MissionStat("boss1").TotalKilledBoss)));
    }

    [Fact]
    public void Outside_a_cartel_nothing_is_done_in_its_name_whatever_rank_the_player_has_held()
    {
        JoinAs(Leader);
        var (mate, plea) = (Members[0].InternalID!, Plea(9));
        var loner = player.Read(profile => profile.World.Captains.Last(captain => captain.Cartel == null).ID);
        player.Send("LeaveCartel");

        Assert.All(
            [
                Make(mate, Banished),
                AskForTroops(),
                player.Send("ChangeCartelDetails2", Texts("Mine"), [1, 0, 0]),
                player.Send("CartelInviteMember", Texts(""), ids: [loner]),
                player.Send("CartelActionRequest", ints: [1], ids: [plea]),
                player.Send("CartelDonateTroops", [Runner], ids: [plea]),
            ],
            reply => Assert.NotNull(reply.Refusal));
    }

    static string[] Texts(params string[] texts) => Array.ConvertAll(texts, MetaUTF8String.Encode);

    static MetaCartel[] Found(TestReply reply) =>
        reply.Line<CardMessageResponseCartelOverview>(ResponseCartelOverview).Cartels!;

    TestReply Join(MetaID cartel) => player.Send("JoinCartel", ids: [cartel]);

    TestReply AskForTroops(string text = "Help") => player.Send("CartelRequestTroops", Texts(text));

    TestReply Make(MetaID member, MetaCartelRank rank) =>
        player.Send("ChangeCartelMemberRank", ints: [(int)rank], ids: [member]);

    void JoinAs(MetaCartelRank rank)
    {
        Join(Open);
        player.Edit(profile => profile.State<CartelLedger>().OwnRank = rank);
    }

    MetaID Plea(int slots) => player.Read(profile => CartelChat.Of(profile)
        .AskForTroops(ChatAuthor.Of(profile.CartelMembers()[0], null), profile.Now, "", slots).InternalID!);

    /// <summary>The world catches up before a command.</summary>
    void Passes(int seconds)
    {
        player.Waits(seconds);
        Assert.Null(player.LogIn().Error);
        Assert.Null(player.Send("CartelMemberQ").Error);
    }
}
