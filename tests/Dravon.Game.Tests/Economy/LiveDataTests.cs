using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What the services answer from the game's own data files, after a real boot.</summary>
public sealed class LiveDataTests : IDisposable
{
    readonly LogWatch logged = new();
    readonly ConnectedGame game = new();

    public void Dispose()
    {
        game.Dispose();
        logged.Dispose();
    }

    [Fact]
    public void Every_file_of_the_boot_is_read_into_its_records_without_a_warning()
    {
        game.FetchPostBoot();

        var skin = CharacterManager.Instance.SkinDefinition("skin0000")!;
        Assert.Equal(
            CharacterManager.Instance.ArchetypeDefinition(skin.ArchetypeID)!.BodyParts, skin.BodyPartPrefabMap().Keys);
        Assert.Equal(
            Colour.FromBytes(226, 62, 48), CharacterManager.Instance.SkinColourDefinition("skinColourRED")!.Tint1);
        Assert.Equal("land1", MetaPurchaseManager.Instance.GetPurchaseItemsByCardID("attributeLandSeg1_0")![0].Id);
        Assert.Equal(new(Commodities.Gold, 170), LeaderboardUIManager.Instance.GetLeagueInfo(1, 0)!.PvPCost[0]);
        Assert.NotNull(LeaderboardUIManager.Instance.GetLeagueInfo(9, 0));
        Assert.Equal("tut1", TutorialEventManager.Instance.GetData("firstPlay")!.Data[0]);
        Assert.Equal("q01", QuestManager.Instance.FindCurrentQuest()!.UID);
        Assert.Equal("area", SquadSkillManager.Instance.GetSkillDef("skillOven")!.Tense);
        Assert.Equal(99, DailyLoginManager.Instance.GetDayRainData(99)!.Day);
        Assert.NotEmpty(ConstantRewardManager.Instance.ConstantRewardData);
        Assert.NotEmpty(PushLoginRewardNotificationTask.PushRewards);
        Assert.NotEmpty(QuestEventManager.Instance.Events);
        Assert.All(
            CardEventManager.Instance.ScheduledEventItems(),
            sale => Assert.NotEqual(0, sale.EventItem.NumCardPulls(0)));
        Assert.Equal(4, CardEventManager.Instance.ScheduledEventItems().Count);
        Assert.All(
            [.. AttributeLayoutManager.Instance.HeroLayoutItems, .. AttributeLayoutManager.Instance.BaseLayoutItems],
            item => Assert.NotEqual(0, item.MaxLevel));
        Assert.True(OfferContentManager.Instance.ValidateContentID("contentStarter", "PanelMainImagecommodityGem"));
        var starter = OfferContentManager.Instance.GetOfferContentByFriendlyID("contentStarter")!;
        Assert.Equal("gems.png", starter.GetPanelItemMapping("commodityGem:150")["PanelMainImage"]);
        Assert.Empty(logged.Problems);
    }

    [Fact]
    public void What_a_Town_Hut_pays_waits_for_no_quest_that_can_be_left_alone()
    {
        game.FetchPostBoot();
        const int First = 5;
        string[] huts = ["q23", "q28", "q33", "q37", "q39", "q41", "q50", "q54", "q57", "q59", "q62", "q64"];
        string[] all = [.. TestGame.ServerData.Quests.Select(quest => quest.UID)];
        List<string> before = [.. all.TakeWhile(id => id != "q53")], others = [.. all.Except(huts)];
        foreach (var (level, pays) in huts.Select((pays, place) => (First + place, pays)))
        {
            Assert.Equal("q21", QuestAt(level - 1, before));
            Assert.Equal(pays, QuestAt(level, before));
            Assert.Equal(pays, QuestAt(level - 1, others)); // leads there when nothing else is left
            before.Add(pays);
            others.Add(pays);
        }

        string? QuestAt(int hut, List<string> collected)
        {
            game.Edit(player =>
            {
                player.Cards.First(card => card.FID.HasPrefix("buildingHQ_")).FID = $"buildingHQ_{hut}";
                player.Card(QuestItem.Logbook).Collection = [.. collected];
            });
            return QuestManager.Instance.FindCurrentQuest()?.UID;
        }
    }

    [Fact]
    public void Doubles_of_one_colour_are_shown_one_by_one()
    {
        string[] twins = ["squad0002_1_1", "squad0007_1_1"];
        game.FetchPostBoot();
        var letter = MetaID.None;
        game.Edit(player =>
        {
            player.Grant(twins[1..]);
            letter = Inbox.Of(player).Post(Inbox.Letter.Gift("INBOX_WelcomeGift_Title", "", twins), player).InternalID!;
        });

        game.Profile.SnapshotCards();
        game.Succeed(done => game.Profile.RequestActionPost([letter], done));

        Assert.Equal(twins, new RewardCardHelper().GatherRewards(null).Select(medals => medals.AssignedFIDs![0]));
    }

    [Fact]
    public void Every_mission_on_the_map_has_its_plot_and_a_won_ladder_becomes_a_resource_base()
    {
        game.FetchPostBoot();
        var map = ArchipelagoManager.Instance;
        var cells =
            Enumerable.Range(0, map.Rows * map.Columns).Select(i => (Row: i / map.Columns, Column: i % map.Columns));
        string? KindOf(int index) => cells.Select(cell => map.GetPlotTypeAndIndex(cell.Row, cell.Column))
            .Where(plot => plot.Index == index)
            .Select(plot => map.GetPlotDefinition(plot.Type)!.TypeName)
            .Single();

        map.CollectPVEMissions();
        Assert.NotEmpty(map.CurrentVisibleMissions);
        Assert.All(
            map.CurrentVisibleMissions, mission => Assert.StartsWith("PV", KindOf(mission.Stages[0].IslandIndex)));

        var ladder = MetaMissionsGlobalManager.Find("ladA")!;
        var stat = new MetaMissionStat { Hash = ladder.Hash, Stage = ladder.Stages.Count - 1 };
        game.Profile.MissionStats.Add(stat);
        Assert.Equal(ArchipelagoManager.PlotType_PVE, KindOf(ladder.Stages[0].IslandIndex));
        stat.Won = 1;
        Assert.Equal(ArchipelagoManager.PlotType_rbase, KindOf(ladder.Stages[0].IslandIndex));
    }

    [Fact]
    public void An_offer_comes_with_its_criteria_and_goes_its_duration_after_it_was_seen()
    {
        var offers = OfferManager.Instance;
        Assert.Equal("", offers.ActiveOffer());

        game.Edit(stored => stored.FindByFID("buildingHQ_1")!.FID = "buildingHQ_2");
        game.Pass(TimeSpan.FromDays(3));
        offers.OnOfferSeen(offers.ActiveOffer());
        game.Pass(TimeSpan.FromDays(14) - TimeSpan.FromHours(1));
        offers.OnOfferSeen("offerStarter");
        Assert.Equal(("offerStarter", 3600), (offers.ActiveOffer(), offers.OfferTimeRemaining("offerStarter")));

        game.Pass(TimeSpan.FromMinutes(61)); // a reply in between may set the client's clock back a little
        Assert.Equal(("", ""), (offers.ActiveOffer(), offers.ActiveOfferRoundRobin()));
        Assert.Equal(1, offers.BuildExpressionParameterMap()["offerExpired_offerStarter"]);
    }

    [Fact]
    public void The_temple_counts_down_to_the_midnight_of_its_next_gift()
    {
        Assert.True(RewardManager.GetRewardTempleTimeRemaining(out var left, out _));
        Assert.Equal(12, left.TotalHours, 0.01);

        game.Pass(TimeSpan.FromHours(13));
        Assert.False(RewardManager.GetRewardTempleTimeRemaining(out _, out var gift));
        Assert.Equal(("commodityGem", 10), RewardManager.ConvertRewards(gift)![0]);

        game.Pass(TimeSpan.FromDays(400));
        for (var gifts = 0; gifts < RewardManager.PullRewards.Count; gifts++)
        {
            Assert.True(RewardManager.TempleGiftWaits);
            game.Succeed(game.Profile.RequestRetentionReward);
        }

        Assert.Equal((false, null), (RewardManager.GetRewardTempleTimeRemaining(out _, out gift), gift));
    }

    [Fact]
    public void A_guest_has_the_buffs_of_all_levels_reached()
    {
        var guests = VIPManager.Instance;
        Assert.Equal([0, 1, 1, 2, 6], new[] { -1, 0, 49, 50, 9999 }.Select(guests.GetVIPLevel));
        Assert.False(guests.GetHasBuff(VIPManager.RewardBuff.MissionLootBoost));

        game.Edit(stored => stored.Grant(["commodityVIP:1500"]));

        Assert.Equal((true, 0.1f), (guests.GetHasBuff(VIPManager.RewardBuff.MissionLootBoost, out var boost), boost));
    }

    [Fact]
    public void A_pack_is_shown_as_the_same_few_cards_each_time_and_certain_rewards_are_never_cut()
    {
        string Shown(int limit, string mission, params string[] rewards) =>
            string.Join(' ', MetaGachaManager.ExpandRewards(limit, rewards, mission, true).Select(card => card.CardID));

        Assert.Equal(Shown(3, "a", "packCommon"), Shown(3, "a", "packCommon"));
        Assert.NotEqual(Shown(3, "a", "packCommon"), Shown(3, "b", "packCommon"));
        Assert.Equal(3, Shown(3, "a", "packCommon").Split(' ').Length);
        Assert.Equal(
            "squad0002_2_6 squad0001_1_1", Shown(1, "a", "squad0001_1_1", "packRare", "nothing", "squad0002_2_6"));
    }

    [Theory]
    [InlineData("2026-1-8", QuestEventManager.TimerState.None, 0)]
    [InlineData("2026-1-7", QuestEventManager.TimerState.Preview, 36)]
    [InlineData("2026-1-3", QuestEventManager.TimerState.Active, 12)]
    [InlineData("2026-1-2", QuestEventManager.TimerState.Ended, 0)]
    [InlineData("2026-1-1", QuestEventManager.TimerState.None, 0)]
    public void An_event_is_announced_runs_and_shows_its_results(
        string start, QuestEventManager.TimerState state, int hours)
    {
        QuestEventManager.Instance.Load(
            new() { FriendlyID = "bare", StartDate = start, Duration = 3, EventType = "Solo" },
            new()
            {
                FriendlyID = "e",
                EventType = "Clan",
                StartDate = start,
                PreviewDuration = 2,
                Duration = 3,
                EndedDuration = 1,
            },
            new() { Rewards = ["commodityGem:1"], TrackCommodity = "commodityGold", TrackSource = "PvE" });

        Assert.Equal(state, Assert.Single(QuestEventManager.Instance.Events).GetTimerState(out var span));
        Assert.Equal(hours, span.TotalHours, 0.01);
        Assert.Equal(
            state != QuestEventManager.TimerState.None, BuffManager.Instance.CheckStatCondition("Event=$ANY", null));
    }

    [Fact]
    public void Client_and_server_see_the_same_events_come_round_also_when_the_clock_is_set_back()
    {
        const string Rest = """
            "previewDuration":1,"duration":4,"endedDuration":2,"eventType":"Solo",
            "rewards":["packRare"],"trackCommodity":"commodityGold","trackSource":"PvE"
            """;
        const string Round = $$"""
            [{"friendlyID":"a","startDate":"2026-1-6",{{Rest}}},
            {"friendlyID":"b","startDate":"2026-1-13",{{Rest}}},
            {"friendlyID":"c","startDate":"2026-1-27",{{Rest}}}]
            """; // with a week between the last two
        var calendar = new EventCalendar(Round);
        QuestEventManager.Instance.Load(FieldReader.Read<RawEventInfo[]>(Round, unknownKey: null));

        var days = Enumerable.Range(0, 100).Select(day => new DateTime(2026, 1, 5, 12, 0, 0, DateTimeKind.Utc).AddDays(day));
        var shown = days.Concat(days.Reverse()).Select(day =>
        {
            ProfileManager.Instance.SetServerTime(day);
            var active = QuestEventManager.Instance.GetActiveEvent();
            Assert.Equal(calendar.ShownAt(day)?.StartDate.Time, active?.StartDate.Time);
            return active?.FriendlyID ?? "-";
        });

        Assert.StartsWith("a a a a a a a b b b b b b b - - - - - - - c c c c c c c a", string.Join(' ', shown));
    }

    [Theory]
    [InlineData(-1, null)]
    [InlineData(11, 0)]
    [InlineData(29, 21)]
    public void A_cartels_last_event_is_remembered_until_the_next_begins(int today, int? began)
    {
        static RawEventInfo War(string id, string startDate) => new()
        {
            FriendlyID = id,
            StartDate = startDate,
            Duration = 4,
            EventType = "ClanWar",
            Rewards = ["packRare"],
            TrackCommodity = "commodityGold",
            TrackSource = "PvE",
        };
        var first = new DateTime(2026, 1, 6, 0, 0, 0, DateTimeKind.Utc);
        QuestEventManager.Instance.Load(War("first", "2026-1-6"), War("second", "2026-1-18"));
        ProfileManager.Instance.SetServerTime(first.AddDays(today));

        var last = QuestEventManager.Instance.GetActiveOrLastActiveCartelEvent();
        Assert.Equal(began, (last?.StartDate.Time - first)?.Days);
    }
}
