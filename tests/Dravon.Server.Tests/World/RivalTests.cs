using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon.Server.Tests;

public sealed class RivalTests : IDisposable
{
    const int Hour = 3600;

    readonly TestPlayer player = new();

    public RivalTests()
    {
        player.Edit(PreparedPlayers.Captain);
        player.Send("PvPHeartBeat");
    }

    List<MetaBattleLog> Log => player.Read(profile => profile.BattleLog);

    DateTime? ShieldEnd => player.Read(profile => profile.Troops.ShieldUntil?.Time);

    int KnownHQ => player.Read(profile => profile.Troops.KnownHQ(profile.Now));

    DateTime Now => player.Clock.GetUtcNow().UtcDateTime;

    public void Dispose() => player.Dispose();

    [Fact]
    public void Searches_cost_gold_and_bring_different_captains_near_the_players_strength()
    {
        var gold = player.Amount(Commodities.Gold);
        var found = Enumerable.Range(0, 10).Select(_ => Find()).ToList();

        Assert.Equal(10, found.DistinctBy(peek => $"{peek.Name}").Count());
        Assert.All(found, peek => Assert.Contains(peek.Cards!, card => card.FID is "buildingHQ_3" or "buildingHQ_4" or "buildingHQ_5"));
        Assert.True(player.Amount(Commodities.Gold) < gold);

        player.Send("FreePvPSpin");
        Assert.Null(player.Send("StartMission", ["isle01", ""]).Refusal);
        Assert.Null(player.Send("EndMission3", [Json.Write(new MetaEndMissionData()), ""]).Refusal);
        gold = player.Amount(Commodities.Gold);
        Find();
        Assert.Equal(gold, player.Amount(Commodities.Gold));

        Raid(won: false); // ends what the clip has brought
        Find();
        Assert.True(player.Amount(Commodities.Gold) < gold);
        player.Holds("VIP:1500", "Gold:0", "Gem:0");
        Find();
    }

    [Theory]
    [InlineData(7, 30, 6, 8)] // a young island's rivals match its Town Hut, whoever is aboard
    [InlineData(10, 17, 9, 11)]
    [InlineData(10, 30, 15, 16)]
    [InlineData(16, 17, 9, 11)]
    [InlineData(16, 17, 10, 12, 4)]
    public void Rivals_match_the_town_hut_and_later_the_squad(
        int hqLevel, int squadLevel, int weakest, int strongest, int goldenSeats = 0)
    {
        player.Edit(profile =>
        {
            profile.FindByFID("buildingHQ_4")!.FID = $"buildingHQ_{hqLevel}";
            foreach (var member in profile.Context.Cards(CardTypes.Squad))
                member.FID = $"{FriendlyIDs.Base(member.FID)}_{(squadLevel + 4) / 5}_{squadLevel}";

            // The others can still come aboard in sight of the island.
            var boat = profile.Cards.Single(card => card.FID.HasPrefix("barrackSquadGull"));
            (boat.FID, boat.AssignedIIDs) = ("barrackSquadGull_5", [profile.Context.Cards(CardTypes.Squad).First().IID]);
            boat.Buffs = [goldenSeats];
        });

        var last = 0;
        for (var search = 0; search < 20; search++)
        {
            var hut = Find().Cards!.Single(card => card.FID.HasPrefix(BuildingCardDefinition.Headquarters));
            var level = int.Parse(hut.FID.Split('_')[1]);
            Assert.InRange(level, weakest, strongest);
            Assert.NotEqual(last, level); // islands of one strength are mostly alike
            last = level;
            if (search % 2 == 0)
                Raid(won: false);
        }
    }

    [Fact]
    public void From_the_dearest_pier_islands_of_neighbouring_strengths_lead_over_different_ground()
    {
        // The first three have too little land for that, and whole islands are turned.
        var ways = TestServer.Data.Opponents.Where(model => model.Land.Length is > 2 and < Hex.Directions)
            .Select(model => model.Islands[0].WayFrom(model.Land[^1]).SkipLast(1)).ToList();
        Assert.All(ways.Zip(ways.Skip(1)), pair => Assert.InRange(pair.First.Intersect(pair.Second).Count(), 0, 1));
    }

    [Fact]
    public void A_won_raid_pays_what_it_reports_once_and_sends_a_barge()
    {
        var peek = Find();
        player.Holds("Gold:0");
        var trophies = player.Amount(Commodities.Trophy);

        var reply = Raid(won: true);

        Assert.Equal(player.Amount(Commodities.Gold), reply.Records<MetaRawRewards>(ResponseRawRewards).Single().Raw![Commodities.Gold]);
        Assert.Equal(peek.WinTrophy, reply.Answer<MetaProceedEndMission>().TrophiesWon);
        var league = TestServer.Data.Leagues[player.Card("miscLeagueLevel").Value];
        Assert.StartsWith($"G:{player.Amount(Commodities.Gold) - league.WinGold};", peek.Winnable);
        Assert.Equal(player.Amount(Commodities.Gold), player.Card(Commodities.Gold).ValuePvP);
        Assert.Equal(trophies + peek.WinTrophy, player.Amount(Commodities.Trophy));
        Assert.Single(player.Cards, card => card.FID.HasPrefix("miscBarge_"));
        Assert.Equal(($"{peek.Name}", true, false), ($"{Log[0].Name}", Log[0].Attack, Log[0].Defeated));
        Assert.NotNull(End(won: true).Refusal);
    }

    [Fact]
    public void A_captain_far_below_the_player_has_next_to_no_trophies_to_win()
    {
        player.Holds("Trophy:1000");
        Assert.InRange(Find().WinTrophy, 20, 30);
        player.Holds("Trophy:10000");
        Assert.Equal(1, Find().WinTrophy);
    }

    [Fact]
    public void Nobody_is_told_that_he_could_lose_more_trophies_than_he_has()
    {
        player.Holds("Trophy:3");
        Assert.Equal(3, Find().LoseTrophy2);
        player.Holds("Trophy:0");
        Assert.Equal(0, Find().LoseTrophy2);
    }

    [Fact]
    public void A_lost_raid_costs_trophies_and_a_full_harbour_takes_no_goods()
    {
        var peek = Find();
        Assert.Equal(-peek.LoseTrophy2, Raid(won: false).Answer<MetaProceedEndMission>().TrophiesWon);

        for (var raid = 0; raid < 5; raid++)
        {
            Find();
            player.Holds("Oil:0");
            Raid(won: true);
        }

        Assert.Equal([0, 1, 2, 3], player.Cards.Where(card => card.FID.HasPrefix("miscBarge_")).Select(card => card.Value));
        Assert.Equal(0, player.Amount(Commodities.Oil));
    }

    [Fact]
    public void Who_raids_five_captains_every_evening_nearly_always_finds_a_dock_free()
    {
        const int Evenings = 40, RaidsAnEvening = 5;
        var unpaid = 0;
        for (var evening = 0; evening < Evenings; evening++)
        {
            for (var raid = 0; raid < RaidsAnEvening; raid++)
            {
                Unload();
                unpaid += Barges().Count < TestServer.Data.Tunables.BargeMax ? 0 : 1;
                WinOne();
                player.Waits(160);
            }

            Unload();
            player.Waits(20 * Hour);
        }

        Assert.InRange(unpaid, 0, Evenings * RaidsAnEvening * 0.05); // mostly 1 %

        List<MetaCard> Barges() => player.Cards.FindAll(card => card.FID.HasPrefix("miscBarge_"));

        // As anybody does: empties what is ready, starts the next, and finishes at once what costs nothing.
        void Unload()
        {
            player.Holds("Gem:0", "Gold:5000");
            foreach (var barge in Barges())
            {
                if (barge.LevelUpTime == null)
                    player.LevelUp(barge.IID);
                player.Send("FinishLevelUp", ids: [barge.IID]);
                player.Send("SellCards", ids: [barge.IID]);
            }
        }
    }

    [Fact]
    public void Whoever_leaves_the_game_during_a_raid_has_lost_it()
    {
        player.Holds("Trophy:500");
        player.Send("FreePvPSpin");
        var peek = Find();
        player.Send("Profile");
        Assert.Empty(Log); // so far they have only looked

        Find();
        var told = player.Read(profile => profile.State<Rivalry>().Stakes!.From(0).Trophies(peek.LoseTrophy2));
        player.Send("PvPAttackStart", [""], [0]);
        player.Send("Profile");

        Assert.Equal(($"{peek.Name}", true, MetaBattleLog.NoPier), ($"{Log[0].Name}", Log[0].Defeated, Log[0].PierAttacked));
        Assert.InRange(told, 1, peek.LoseTrophy2 - 1);
        Assert.Equal(500 - told, player.Amount(Commodities.Trophy));
        Assert.NotNull(End(won: true).Refusal);
        player.Send("Profile");
        Assert.Single(Log);

        var gold = player.Amount(Commodities.Gold);
        Find();
        Assert.True(player.Amount(Commodities.Gold) < gold, "the clip's free search has outlived the raid");
    }

    [Fact]
    public void A_search_is_paid_once_though_the_player_leaves_before_the_raid()
    {
        var gold = player.Amount(Commodities.Gold);
        var first = Find();
        var price = gold - player.Amount(Commodities.Gold);

        foreach (var leave in (string[])["PvPAttackExit", "Profile", "Profile"])
        {
            player.Send(leave);
            Assert.Equal(gold, player.Amount(Commodities.Gold));
            Assert.NotNull(player.Send("PvPAttackStart", [""]).Refusal);
        }

        Assert.Equal($"{first.Name}", $"{Find().Name}");
        Assert.NotEqual($"{first.Name}", $"{Find().Name}");
        Assert.Equal(gold - (2 * price), player.Amount(Commodities.Gold));
        Raid(won: false);
        player.Send("Profile");
        Assert.Equal(gold - (2 * price), player.Amount(Commodities.Gold));
    }

    [Fact]
    public void A_search_that_is_paid_back_gives_back_the_gems_too_and_does_not_count_as_spent()
    {
        Find();
        player.Holds("Gold:100", "Gem:500");
        var spent = Spent();

        Find();
        Assert.NotEqual(spent, Spent());
        player.Send("PvPAttackExit");

        Assert.Equal((100, 500), (player.Amount(Commodities.Gold), player.Amount(Commodities.Gem)));
        Assert.Equal(spent, Spent());

        (int, long, int) Spent()
        {
            var (gold, gems) = (player.Card(Commodities.Gold), player.Card(Commodities.Gem));
            return (gold.ValueUsed, gold.ValueEventUsed, gems.ValueUsed);
        }
    }

    [Fact]
    public void The_stars_of_one_day_open_one_chest()
    {
        WinOne();
        Assert.NotNull(player.Send("DailyStar").Refusal);
        player.Waits(24 * Hour);
        WinOne();
        Assert.NotNull(player.Send("DailyStar").Refusal);
        WinOne();
        var gold = player.Amount(Commodities.Gold);
        Assert.Equal(2, player.Send("DailyStar").Records<MetaVeryRawRewards>(ResponseVeryRawRewards).Single().FriendlyIDs!.Length);
        Assert.True(player.Amount(Commodities.Gold) > gold);
        Assert.NotNull(player.Send("DailyStar").Refusal);

        player.Waits(24 * Hour);
        WinOne();
        WinOne();
        Assert.Null(player.Send("DailyStar").Refusal);
    }

    [Fact]
    public void A_star_chest_that_nobody_opened_that_day_comes_by_post_once()
    {
        WinOne();
        WinOne();
        Assert.Empty(Chests());

        player.Waits(24 * Hour);
        WinOne(); // the first star of the next day
        Assert.Single(Chests());
        Assert.NotNull(player.Send("DailyStar").Refusal);

        player.Waits(24 * Hour);
        Assert.Single(Chests());

        IEnumerable<MetaMessage> Chests() =>
            player.Send("PostBox").Records<List<MetaMessage>>(ResponseMessages).Single()
                .Where(letter => $"{letter.Strs![0]}" == "INBOX_StarChest_Title");
    }

    [Theory]
    [InlineData(7, -1, 0)]
    [InlineData(8, -1, 1)]
    [InlineData(7 * 24, -1, 3)]
    [InlineData(30, 1, 0)] // a day's shield leaves six hours
    [InlineData(33, 1, 1)]
    [InlineData(7 * 24, 1, 2)] // each day of a shield is worth one of the week's raids
    [InlineData(7 * 24, 2, 0)]
    public void An_unshielded_island_is_raided_while_its_player_is_away(int hoursAway, int shield, int raids)
    {
        if (shield >= 0)
            player.Send("PvPBuyShield", ints: [shield]);
        var (left, trophies) = (Now, player.Amount(Commodities.Trophy));

        player.Waits(hoursAway * Hour);
        player.Send("PvPHeartBeat");
        player.Server.Restart();
        player.Send("PvPHeartBeat");

        Assert.Equal(raids, Log.Count);
        Assert.All(Log, raid => Assert.InRange(raid.TimeStamp!.Time, left, Now));
        Assert.Equal(trophies + Log.Sum(raid => raid.WinTrophy2), player.Amount(Commodities.Trophy));
    }

    [Theory]
    [InlineData(1, 6)]
    [InlineData(28, 10)]
    public void Three_raids_a_week_are_enough_and_six_for_an_absence(int visits, int least)
    {
        for (var visit = 0; visit < visits; visit++)
        {
            player.Waits(28 * 24 * Hour / visits);
            player.Send("PvPHeartBeat");
        }

        Assert.InRange(Log.Count, least, least + 2);
        Assert.All(Log.Zip(Log.Skip(3)), raids =>
            Assert.True(raids.Second.TimeStamp!.Time - raids.First.TimeStamp!.Time >= TimeSpan.FromDays(7)));
    }

    [Theory]
    [InlineData(180)]
    [InlineData(365)]
    public void Half_a_year_away_leaves_a_veteran_most_of_the_gold_and_the_log_tells_the_whole_loss(int days)
    {
        using var veteran = new TestPlayer();
        veteran.Edit(PreparedPlayers.Veteran);
        veteran.Send("PvPHeartBeat");
        var gold = veteran.Amount(Commodities.Gold);

        veteran.Waits(days * 24 * Hour);
        veteran.Send("PvPHeartBeat");

        var (left, log) = (veteran.Amount(Commodities.Gold), veteran.Read(profile => profile.BattleLog));
        var told = log.Sum(raid => int.Parse(raid.WinStore2?.Split(';')[0].Replace("G:", "") ?? "0"));
        Assert.InRange(left, gold * 3 / 4, gold);
        Assert.Equal(gold - left, told);
        Assert.InRange(veteran.Clock.Now - log.Max(raid => raid.TimeStamp!.Time), TimeSpan.Zero, TimeSpan.FromDays(days / 4));
    }

    [Fact]
    public void All_raids_of_an_absence_together_leave_three_quarters_even_of_a_poor_and_open_island()
    {
        player.Edit(profile => profile.Cards.Where(card => card.FID.HasPrefix("buildingGu")).ToList().ForEach(profile.Remove));
        do
        {
            player.Edit(profile => profile.BattleLog.Clear());
            player.Holds("Gold:10000");
            player.Waits(180 * 24 * Hour);
            player.Send("PvPHeartBeat");
            Assert.InRange(player.Amount(Commodities.Gold), 7500, 10000);
        }
        while (Log.Count(raid => raid.Defeated) < 4);

        Assert.Equal(7500, player.Amount(Commodities.Gold));
    }

    [Theory]
    [InlineData("buildingHQ_4", false)] // the carrier is a wreck
    [InlineData("buildingHQ_2", true)]
    public void Nobody_raids_a_beginner(string headquarters, bool carrier)
    {
        player.Has(headquarters, instead: "buildingHQ_4");
        if (!carrier)
            player.Edit(profile => profile.Remove(profile.FindByFID("attributePVPUnlock_1")!));

        player.Waits(30 * Hour);

        Assert.Equal(carrier, player.Send("PvPFindEnemy").Refusal == null);
        Assert.Empty(Log);
    }

    [Fact]
    public void Raiders_take_goods_and_a_third_of_the_guards_only_if_they_win()
    {
        HashSet<bool> outcomes = [];
        for (var raid = 0; raid < 10; raid++)
        {
            player.Edit(profile =>
            {
                (profile.Troops.Troops, profile.Troops.TroopCount) = (["attributeTroopRunner_1"], [3]);
                profile.Troops.ShieldUntil = null;
                profile.BattleLog.Clear();
                foreach (var gun in profile.Cards.Where(card => card.FID.HasPrefix("buildingGun")))
                    gun.AA = [BuildingAmmo.Full];
            });
            player.Holds("Gold:20000", "Oil:44500");
            player.Waits(9 * Hour);
            player.Send("PvPHeartBeat");

            var lost = Log[^1].Defeated;
            outcomes.Add(lost);
            Assert.Equal(
                lost ? (18_400, 44_000) : (20_000, 44_500), // the next Town Hut costs 44,000 oil
                (player.Amount(Commodities.Gold), player.Amount(Commodities.Oil)));
            Assert.Equal((lost ? 2 : 3, lost), (player.Read(profile => profile.Troops.Each().Count()), ShieldEnd != null));
            Assert.DoesNotContain(player.Cards, card => card.AA is [> BuildingAmmo.Full, ..]); // raids use it up
        }

        Assert.Equal(2, outcomes.Count);
    }

    [Fact]
    public void Raiders_suit_the_old_town_hut_for_three_days_and_the_client_knows()
    {
        player.Has("buildingHQ_1", instead: "buildingHQ_4");
        player.Edit(profile => profile.Troops.NoticedHQs.Clear());
        player.Waits(120);
        player.Send("PvPHeartBeat");
        player.Has("buildingHQ_2", instead: "buildingHQ_1"); // nobody raids it yet
        player.Waits(120);
        player.Send("PvPHeartBeat");
        player.Has("buildingHQ_3", instead: "buildingHQ_2");
        for (var night = 0; night < 6; night++)
        {
            player.Waits(12 * Hour);
            player.Send("PvPHeartBeat");
            Assert.Empty(Log);
            Assert.Equal(2, KnownHQ);
        }

        player.Waits(24 * Hour);
        player.Send("PvPHeartBeat");
        Assert.NotEmpty(Log);
        Assert.Equal(3, KnownHQ);
    }

    [Fact]
    public void A_town_hut_that_grows_again_before_raiders_notice_it_has_three_days_of_its_own()
    {
        player.Waits(120);
        player.Send("PvPHeartBeat");
        player.Has("buildingHQ_5", instead: "buildingHQ_4");
        player.Waits(120);
        player.Send("PvPHeartBeat");
        player.Has("buildingHQ_6", instead: "buildingHQ_5");
        foreach (var (hours, known) in new[] { (25, 4), (48, 5), (25, 6) })
        {
            player.Waits(hours * Hour);
            player.Send("PvPHeartBeat");
            Assert.Equal(known, KnownHQ);
        }
    }

    [Fact]
    public void A_town_hut_that_is_finished_while_its_player_is_away_is_new_from_the_return_on()
    {
        player.Waits(120);
        player.Send("PvPHeartBeat");
        player.Has("buildingHQ_5", instead: "buildingHQ_4");

        // Time is caught up to the season's end first.
        var untilSeasonEnd = player.Read(profile => Leaderboards.SeasonEnd(profile.Now) - profile.Now);
        player.Waits((int)untilSeasonEnd.TotalSeconds + 4 * 24 * Hour);
        player.Send("PvPHeartBeat");

        Assert.Equal(4, KnownHQ);
    }

    [Fact]
    public void Raids_of_the_first_three_days_suit_the_old_town_hut_also_if_the_player_comes_later()
    {
        player.Waits(120);
        player.Send("PvPHeartBeat");
        player.Has("buildingHQ_9", instead: "buildingHQ_4");
        player.Waits(120);
        player.Send("PvPHeartBeat");
        var noticed = Now.AddDays(3);
        player.Waits(14 * 24 * Hour);
        player.Send("PvPHeartBeat");

        var raiders = Log.ToLookup(
            raid => raid.TimeStamp!.Time < noticed,
            raid => player.Read(profile => profile.World.Find(raid.ProfileID)!.Strength));
        Assert.All(raiders[true], strength => Assert.InRange(strength, 3, 5));
        Assert.All(raiders[false], strength => Assert.InRange(strength, 8, 10));
        Assert.Equal(2, raiders.Count);
    }

    [Fact]
    public void An_overload_helps_in_the_raids_that_fall_into_it()
    {
        player.Edit(profile =>
        {
            for (var column = 11; column < 16; column++)
            {
                var booster = profile.Add("buildingBoostGuard_7");
                (booster.X, booster.Y, booster.A, booster.G) = ([column], [8], [0], [0]);
            }
        });

        Assert.True(DamageOfHeldRaid(overloadHours: 8) < DamageOfHeldRaid(overloadHours: 0));

        // By raiders of the same strength, from the same pier.
        int DamageOfHeldRaid(int overloadHours)
        {
            while (true)
            {
                player.Edit(profile =>
                {
                    profile.Troops.ShieldUntil = null;
                    profile.BattleLog.Clear();
                    foreach (var booster in profile.Cards.Where(card => card.FID == "buildingBoostGuard_7"))
                        booster.TimeStamps = [new ServerTime(profile.Now.AddHours(overloadHours))];
                    foreach (var gun in profile.Cards.Where(card => card.FID.HasPrefix("buildingGun")))
                        gun.AA = [BuildingAmmo.Full];
                });
                player.Waits(8 * Hour);
                player.Send("PvPHeartBeat");
                if (Log is [{ Defeated: false, PierAttacked: 0 } held] && held.SquadCards!.EndsWith("_8", StringComparison.Ordinal))
                    return held.PercentComplete2;
            }
        }
    }

    [Fact]
    public void Raiders_leave_at_home_whom_the_island_bars()
    {
        player.Edit(profile => profile.Add("buildingBlocker_5"));
        var mostSeen = Raiders().GroupBy(raider => raider).MaxBy(raids => raids.Count())!.Key;

        player.Edit(profile => profile.FindByFID("buildingBlocker_5")!.AssignedIIDs = [profile.Add($"{mostSeen}_1_1").IID]);

        Assert.DoesNotContain(mostSeen, Raiders());

        List<string> Raiders()
        {
            player.Edit(profile => profile.BattleLog.Clear());
            for (var month = 0; month < 6; month++)
            {
                player.Waits(30 * 24 * Hour);
                player.Send("PvPHeartBeat");
            }

            Assert.All(Log, raid => Assert.Equal(4, raid.SquadCards!.Split(';').Length));
            return [.. Log.SelectMany(raid => raid.SquadCards!.Split(';')).Select(FriendlyIDs.Base)];
        }
    }

    [Fact]
    public void A_clock_that_is_set_back_brings_no_raid_twice()
    {
        player.Waits(30 * Hour);
        player.Send("PvPHeartBeat");
        var raids = Log.Count;

        player.Waits(-20 * Hour);
        player.Send("PvPHeartBeat");
        player.Edit(profile => profile.Troops.ShieldUntil = null);
        player.Waits(20 * Hour);
        player.Send("PvPHeartBeat");

        Assert.Equal(raids, Log.Count);
    }

    [Fact]
    public void A_second_shield_begins_where_the_first_ends()
    {
        player.Send("PvPBuyShield", ints: [0]);
        var end = ShieldEnd;
        Assert.Equal(Now.AddHours(4).AddSeconds(120 + 60 + 30), end); // it is shown to end a little earlier

        player.Send("PvPBuyShield", ints: [1]);

        Assert.Equal(end?.AddHours(24), ShieldEnd);
    }

    [Fact]
    public void A_raid_is_revenged_once_on_the_same_captain_and_that_ends_the_shield()
    {
        player.Waits(8 * Hour);
        player.Send("PvPBuyShield", ints: [0]);
        player.Send("FreePvPSpin");
        string[] raid = [Log[0].TimeStamp!.RawString!];

        Assert.Null(player.Send("PvPRevengeEnemy", raid).Refusal); // to look at the island is no revenge yet
        Assert.Equal($"{Log[0].Name}", $"{player.Send("PvPRevengeEnemy", raid).Answer<MetaProfilePeek>().Name}");
        Assert.True(ShieldEnd > Now.AddHours(4));
        Raid(won: true);

        Assert.Null(ShieldEnd);
        Assert.Equal(1, player.Amount("commodityWinRevenge"));
        Assert.Equal("Can't revenge", player.Send("PvPRevengeEnemy", raid).Refusal);

        // The beaten captain has a shield now, also against revenge for another raid.
        player.Edit(profile => profile.BattleLog[0].Revenged = false);
        Assert.Contains("shielded", player.Send("PvPRevengeEnemy", raid).Refusal);

        // Nor does a search find them again that had been called off before.
        player.Edit(profile => profile.State<Rivalry>().PaidBack = profile.BattleLog[0].ProfileID);
        var gold = player.Amount(Commodities.Gold);
        Assert.NotEqual($"{Log[0].Name}", $"{Find().Name}");
        Assert.Equal(gold, player.Amount(Commodities.Gold)); // the revenge has left the free search
        player.Waits(8 * Hour);
        Assert.Null(player.Send("PvPRevengeEnemy", raid).Refusal);
    }

    [Theory]
    [InlineData("buildingHQ_2", 0)]
    [InlineData("buildingHQ_5", 1)]
    [InlineData("buildingHQ_9", 3)]
    public void A_resource_base_is_defended_as_the_town_hut_can_take_it(string headquarters, int stage)
    {
        player.Has(headquarters, instead: "buildingHQ_4");
        player.Owns("buildingSearchPlane_1");
        player.Send("UncoverArch", ints: [7, 10]);

        player.Send("RBaseAdd", ["rbaseGold1"]);

        Assert.Equal(stage, player.Card("rbaseGold1").Value);
        Assert.NotNull(player.Send("RBaseSpin", ["rbaseGold1"]).Refusal);
        player.Waits(4 * Hour);
        Assert.Null(player.Send("RBaseSpin", ["rbaseGold1"]).Refusal);
    }

    [Fact]
    public void No_member_of_the_players_cartel_takes_a_resource_base()
    {
        player.Owns("buildingSearchPlane_1");
        player.Send("UncoverArch", ints: [7, 10]);
        var stranger = player.Read(profile =>
        {
            CartelMembership.Enter(profile, "cartel0");
            foreach (var captain in profile.World.Captains.SkipLast(1))
                profile.State<CartelLedger>().Seats[captain.ID] = new("cartel0", MetaCartelRank.Member, profile.Now);
            return profile.World.Captains[^1].Name;
        });

        player.Send("RBaseAdd", ["rbaseGold1"]);

        Assert.Equal(stranger, player.Card("rbaseGold1").Collection![1]);
    }

    [Theory]
    [InlineData(0.5, 0)]
    [InlineData(30, 3)]
    public void A_resource_base_sends_its_good_until_it_is_lost_with_news_of_its_new_owner(double hoursHeld, int voyages)
    {
        var id = TestServer.Data.Definitions.CardDefinitions<RBaseCardDefinition>().First().FriendlyID;
        Assert.NotNull(player.Send("RBaseAdd", [id]).Refusal); // not discovered yet
        player.Owns("buildingSearchPlane_1");
        player.Send("UncoverArch", ints: [7, 10]);
        player.Send("RBaseAdd", [id]);
        string[] win = [Json.Write(new MetaEndMissionData { W = true })];
        player.Send("RBaseAttack", [id]);
        Assert.NotNull(player.Send("RBaseAttackEnd", win).Refusal);
        player.Send("RBaseAttackStart");
        player.Send("RBaseAttackEnd", win);
        Assert.NotNull(player.Send("RBaseAttack", [id]).Refusal); // nobody plunders themselves
        player.Send("RBaseAdd", [id]);

        player.Waits(47 * Hour);
        player.Send("PvPHeartBeat");
        Assert.True(ResourceBases.IsHeld(player.Card(id)));
        var fullBarge = BaseGoods(); // of four voyages, which is the most

        // Nothing sails after the loss, however late the player hears of it.
        player.Edit(profile =>
        {
            profile.FindByFID(id)!.TimeStamps = [null, new ServerTime(profile.Now.AddHours(hoursHeld))];
            profile.FindByFID(id)!.LastCollectTime = new ServerTime(profile.Now);
            profile.Cards.Where(card => card.FID == MiscCards.BaseDrop).ToList().ForEach(card => profile.Remove(card));
            profile.State<ResourceBases>().Islands[id] = []; // nobody is left to defend it
        });
        player.Waits(50 * Hour);
        var news = player.Send("PostBox").Records<List<MetaMessage>>(ResponseMessages).Single()
            .Single(message => message.MsgType == MetaMessageType.MsgTypeLostRBase);
        Assert.Equal(player.Card(id).Collection![1], $"{news.Strs![1]}");
        Assert.Equal(voyages * fullBarge / 4, BaseGoods());
    }

    [Fact]
    public void What_found_no_dock_before_the_base_was_lost_comes_with_a_barge_whose_sign_tells_of_it()
    {
        player.Edit(profile =>
        {
            foreach (var cargo in (string[])["Oil:10", "Gold:10", "Oil:10", "Oil:10"])
                profile.Add(MiscCards.BaseDrop).Rewards = [$"commodity{cargo}"];
            ResourceBases.Capture(profile.Add("rbaseGold1"), profile);
            profile.State<ResourceBases>().Islands["rbaseGold1"] = []; // nobody is left to defend it
        });

        player.Waits(80 * Hour);
        player.Send("PostBox");

        var barges = player.Cards.Where(card => card.FID == MiscCards.BaseDrop).Select(barge => Assert.Single(barge.Rewards!));
        var gold = Assert.Single(barges, cargo => cargo != "commodityOil:10");
        Assert.InRange(Pairs.Number(gold), 1000, int.MaxValue);
    }

    [Fact]
    public void The_news_of_a_base_that_was_lost_in_half_a_year_is_young_enough_to_be_shown()
    {
        player.Edit(profile =>
        {
            ResourceBases.Capture(profile.Add("rbaseGold1"), profile);
            profile.State<ResourceBases>().Islands["rbaseGold1"] = []; // nobody is left to defend it
        });
        player.Send("PvPHeartBeat");

        player.Waits(180 * 24 * Hour);
        var news = player.Send("PostBox").Records<List<MetaMessage>>(ResponseMessages).Single()
            .Single(message => message.MsgType == MetaMessageType.MsgTypeLostRBase);

        var shown = TimeSpan.FromDays(TestServer.Data.Tunables.InboxUnreadMessageLifetime);
        Assert.InRange(player.Clock.Now - news.TimeStamp!.Time, TimeSpan.Zero, shown / 2);
        Assert.Equal(news.TimeStamp.Time, player.Card("rbaseGold1").TimeStamps![0]!.Time); // the new holder's first day
    }

    [Fact]
    public void A_resource_base_sends_all_its_barges_to_a_player_who_keeps_looking_in()
    {
        player.Edit(profile =>
        {
            var held = profile.Add("rbaseGold1");
            ResourceBases.Capture(held, profile);
            held.TimeStamps = null; // nobody attacks it
        });

        var voyage = player.Read(profile => profile.Data.Rules.ResourceBases.DropHours);
        for (var visit = 0; visit < 4; visit++)
        {
            player.Waits((voyage - 1) * Hour);
            player.Send("PvPHeartBeat");
        }

        Assert.Equal(3, player.Cards.Count(card => card.FID == MiscCards.BaseDrop));
    }

    [Fact]
    public void Resource_bases_bring_as_much_to_a_player_who_comes_once_a_day()
    {
        player.Edit(profile =>
        {
            foreach (var id in (string[])["rbaseGold1", "rbaseGold2", "rbaseGold3"])
            {
                var held = profile.Add(id);
                ResourceBases.Capture(held, profile);
                held.TimeStamps = null; // nobody attacks it
            }
        });

        var often = Unload(8) + Unload(8) + Unload(8);
        Assert.Equal(often, Unload(24));

        int Unload(int hoursLater)
        {
            player.Waits(hoursLater * Hour);
            player.Send("PvPHeartBeat");
            var goods = BaseGoods();
            player.Send("SellCards", ids: [.. player.Cards.Where(card => card.FID == MiscCards.BaseDrop).Select(card => card.IID)]);
            return goods;
        }
    }

    [Fact]
    public void After_a_day_away_each_resource_base_sends_its_good_and_whoever_finds_no_dock_sends_it_later()
    {
        string[] bases = ["rbaseGold1", "rbaseGold2", "rbaseOil1", "rbaseOil2", "rbaseElixir1"];
        player.Edit(profile =>
        {
            foreach (var id in bases)
                ResourceBases.Capture(profile.Add(id), profile);
        });
        player.Waits(25 * Hour);
        player.Send("PvPHeartBeat");
        Assert.Equal([Commodities.Gold, Commodities.Gold, Commodities.Oil, Commodities.Oil], Cargo());

        player.Send("SellCards", ids: [player.Card(MiscCards.BaseDrop).IID]);
        player.Send("PvPHeartBeat");
        Assert.Equal([Commodities.Gold, Commodities.Oil, Commodities.Oil, Commodities.Elixir], Cargo());

        player.Send("SellCards", ids: [player.Card(MiscCards.BaseDrop).IID]);
        player.Send("PvPHeartBeat");
        Assert.Equal(3, Cargo().Count()); // full docks leave nothing else to be made up for

        IEnumerable<string> Cargo() => player.Cards.Where(card => card.FID == MiscCards.BaseDrop)
            .Select(card => CommodityAmount.Parse(card.Rewards)[0].Commodity);
    }

    [Fact]
    public void Goods_that_wait_for_a_dock_still_come_when_their_base_is_lost()
    {
        const string Base = "rbaseElixir1";
        player.Edit(profile =>
        {
            ResourceBases.Capture(profile.Add(Base), profile);
            profile.FindByFID(Base)!.TimeStamps = null; // nobody attacks it
        });
        player.Waits(24 * Hour);
        player.Send("PvPHeartBeat");
        var day = Elixir();
        player.Edit(profile =>
        {
            for (var dock = 1; dock < profile.Data.Rules.ResourceBases.MostDrops; dock++)
                profile.Add(MiscCards.BaseDrop).Rewards = ["commodityGold:1"];
        });
        player.Waits(24 * Hour);
        player.Send("PvPHeartBeat");
        Assert.Equal(day, Elixir());

        player.Edit(profile =>
        {
            profile.FindByFID(Base)!.TimeStamps = [null, new ServerTime(profile.Now)];
            profile.State<ResourceBases>().Islands[Base] = []; // nobody is left to defend it
        });
        player.Waits(Hour);
        player.Send("PvPHeartBeat");

        Assert.False(ResourceBases.IsHeld(player.Card(Base)));
        Assert.Equal(2 * day, Elixir());

        int Elixir() => player.Cards.Where(card => card.FID == MiscCards.BaseDrop)
            .SelectMany(card => CommodityAmount.Parse(card.Rewards))
            .Sum(goods => goods.Commodity == Commodities.Elixir ? goods.Amount : 0);
    }

    /// <summary>What lies in the barges of resource bases.</summary>
    int BaseGoods() => player.Cards.Where(card => card.FID == MiscCards.BaseDrop)
        .Sum(card => CommodityAmount.Parse(card.Rewards)[0].Amount);

    MetaProfilePeek Find()
    {
        var peek = player.Send("PvPFindEnemy").Answer<MetaProfilePeek>();
        peek.UnpackCards();
        return peek;
    }

    void WinOne()
    {
        Find();
        Raid(won: true);
    }

    TestReply Raid(bool won)
    {
        player.Send("PvPAttackStart", [""]);
        return End(won);
    }

    TestReply End(bool won)
    {
        var percent = won ? 100 : 0;
        var end = new MetaEndMissionData { W = won, Pw = percent, H = percent, O = percent, I = 5 };
        return player.Send("PvPAttackEnd3", [Json.Write(end), ""]);
    }
}
