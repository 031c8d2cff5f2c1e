namespace Dravon.Server.Tests;

public sealed class MissionTests : IDisposable
{
    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Fact]
    public void The_first_raid_pays_by_what_fell_and_moves_the_tutorial_on()
    {
        var paid =
            Raid("tut1", new() { W = true, X = [9, 9, 11], Y = [12, 12, 13], P = [100, 100, 0], M = [0, 0, 7, 3, 0] });

        Assert.Equal(
            ["commodityGold:630", "commodityMedalBlue:7", "commodityMedalYellow:3", "commodityXP:20"],
            paid.Select(good => $"{good.Key}:{good.Value}").Order());
        Assert.Equal((1630, 1), (player.Amount(Commodities.Gold), player.Amount("commodityTutorial")));
        Assert.NotNull(player.Send("StartMission", ["tut1", ""]).Refusal);
    }

    [Fact]
    public void A_lost_raid_pays_nothing_and_an_end_counts_once()
    {
        Assert.Empty(Raid("tut1", new() { M = [9, 9, 9, 9, 9] }));
        var again = player.Send("EndMission3", ["""{"w":true}""", ""]);
        Assert.NotNull(again.Refusal);
        Assert.Empty(again.Records<MetaRawRewards>(MetaMessageResponseID.ResponseRawRewards).Single().Raw!);
        Assert.Equal((1, 0, 0), (Stat("tut1").TotalLost, Stat("tut1").TotalWon, player.Amount("commodityTutorial")));
    }

    [Fact]
    public void Medals_and_kills_are_paid_only_in_the_colours_and_amounts_that_the_island_has()
    {
        long[] claimed = [9, 9, long.MaxValue, -5, 9]; // its guards are blue and yellow
        var paid = Raid("tut1", new() { W = true, I = -7, M = claimed, Kt = claimed, X = [9] });

        Assert.Equal(["commodityMedalBlue"], paid.Keys.Where(good => good.Contains("Medal")));
        Assert.InRange(paid["commodityMedalBlue"], 7, 40);
        Assert.InRange(player.Amount("commodityKilTroopBlu"), 7, 80);
        Assert.Equal(0, player.Amount("commodityKilTroopRed"));

        player.Edit(PreparedPlayers.Explorer);
        player.Edit(profile => profile.MissionStat("isle13").BeginStage(2)); // only its Long Kettle has a red crew
        Assert.Equal(9, Raid("isle13", new() { W = true, M = claimed })["commodityMedalRed"]);
    }

    [Fact]
    public void Stages_follow_each_other_and_the_last_pays_its_prize_once_in_a_fortnight()
    {
        Assert.NotNull(player.Send("StartMission", ["isle01", ""]).Refusal);
        player.Holds("Tutorial:4", "Gem:0");

        for (var raid = 0; raid < 4; raid++)
            Raid("isle01", new() { W = true });

        Assert.Equal((2, 4, 25), (Stat("isle01").Stage, Stat("isle01").TotalWon, player.Amount(Commodities.Gem)));

        // A larger town opens one more, and a raid that is under way on the one before does not win it.
        player.Send("StartMission", ["isle01", ""]);
        player.Has("buildingHQ_10", instead: "buildingHQ_1");
        player.Waits(300);
        player.Send("EndMission3", ["""{"w":true}""", ""]);
        Assert.Equal((3, 0), (Stat("isle01").Stage, Stat("isle01").Won));

        // What is left once all are won comes back after a while.
        player.Waits(TimeSpan.SecondsPerDay * 15);
        player.Send("PvPHeartBeat");
        for (var fortnight = 0; fortnight < 2; fortnight++)
        {
            var elixir = player.Amount(Commodities.Elixir);
            Raid("isle01", new() { W = true });
            Raid("isle01", new() { W = true });
            Assert.Equal(elixir + 60_000 + 2 * 1700, player.Amount(Commodities.Elixir));
            player.Waits(TimeSpan.SecondsPerDay * 14);
            player.Send("PvPHeartBeat");
        }

        // Wins with a prize were lessons here.
        Raid("isle02", new() { W = true });
        Assert.Equal(4 + 3 + 2, player.Amount("commodityTutorial"));
    }

    [Fact]
    public void A_larger_town_opens_the_next_stage_though_the_one_before_holds_its_prize_again()
    {
        player.Holds("Tutorial:4");
        player.Has("buildingHQ_10", instead: "buildingHQ_1");
        Raid("isle01", new() { W = true });
        for (var raid = 0; raid < 3; raid++)
            Raid("isle03", new() { W = true });
        player.Waits(TimeSpan.SecondsPerDay * 15);
        Assert.Equal((2, 0), (Stat("isle03").Stage, Stat("isle03").Won));

        player.Send("StartMission", ["isle03", ""]);
        player.Has("buildingHQ_11", instead: "buildingHQ_10");
        player.Waits(300);
        Assert.Equal(3, Stat("isle03").Stage);
        player.Send("EndMission3", ["""{"w":true}""", ""]);
        Assert.Equal((3, 0), (Stat("isle03").Stage, Stat("isle03").Won));
    }

    [Fact]
    public void A_boss_keeps_his_wounds_until_the_next_week_and_each_blow_pays_the_way()
    {
        player.Has("buildingHQ_4", instead: "buildingHQ_1");
        player.Edit(profile => profile.Record.CartelUID = "cartel");
        Assert.Empty(Raid("boss1", After(damage: 0)));
        player.Holds("Gold:0");
        Assert.Equal(5300, Raid("boss1", After(damage: 200_000))[Commodities.Gold]);
        Assert.Equal((0, 200_000), (Stat("boss1").KilledBoss, Stat("boss1").BossDamage));
        player.Holds("Gold:0");
        Assert.Equal(5300, Raid("boss1", After(damage: 200_000))[Commodities.Gold]);
        Assert.Equal((1, 0, 250_000), (Stat("boss1").Stage, Stat("boss1").BossDamage, Stat("boss1").TotalBossDamage));

        // A stronger one takes his place, and after him nobody.
        Raid("boss1", After(damage: 800_000));
        Assert.Equal((1, 800_000), (Stat("boss1").KilledBoss, Stat("boss1").BossDamage));
        Assert.NotNull(player.Send("StartMission", ["boss1", ""]).Refusal);

        player.Waits(TimeSpan.SecondsPerDay * 7);
        Assert.Null(player.Send("StartMission", ["boss1", ""]).Refusal);
        Assert.Equal((0, 0, 2), (Stat("boss1").Stage, Stat("boss1").BossDamage, Stat("boss1").TotalKilledBoss));

        static MetaEndMissionData After(int damage) => new() { D = damage, X = [8, 7], Y = [11, 10], P = [100, 100] };
    }

    [Theory]
    [InlineData(599, false, 81, 81)]
    [InlineData(0, true, 122, 81)]
    [InlineData(600, false, 89, 89)]
    [InlineData(600, true, 122, 89)] // the two never add up, but the better counts
    public void A_clip_boosts_one_raid_and_a_guest_level_all(int points, bool clip, int first, int second)
    {
        player.Holds("Tutorial:4", "Gold:0", $"VIP:{points}");
        if (clip)
            player.Send("FreeAttackBoost");

        var paid = Raid("isle01", new() { W = true, M = [0, 0, 0, 10] });

        Assert.Equal((first, 10), (paid[Commodities.Gold], paid["commodityMedalYellow"]));
        player.Send("DebugResetAllMissions");
        Assert.Equal(second, Raid("isle01", new() { W = true })[Commodities.Gold]);
    }

    [Fact]
    public void Each_event_counts_only_what_is_won_and_spent_while_it_runs()
    {
        (DateTime?, long, long, long) RaidAfter(int days)
        {
            player.Waits(days * TimeSpan.SecondsPerDay);
            player.Send("DebugResetAllMissions");
            player.Holds("Tutorial:4", "Gold:0");
            Raid("isle01", new() { W = true });
            var gold = player.Card(Commodities.Gold);
            return (gold.EventTS?.Time, gold.ValueEvent, gold.ValueEventPvE, gold.ValueEventUsed);
        }

        var saturday = player.Clock.Now.Date.AddDays(-2);
        Assert.Null(player.Build("buildingGoldMine", 5, 13).Error);

        Assert.Equal((saturday, 81, 81, 63), RaidAfter(days: 2));
        Assert.Equal((saturday, 81, 81, 63), RaidAfter(days: 1));
        Assert.Equal((saturday.AddDays(7), 81, 81, 0), RaidAfter(days: 3));
    }

    [Fact]
    public void Loot_that_finds_no_room_counts_for_the_event_all_the_same()
    {
        player.Waits(2 * TimeSpan.SecondsPerDay);
        player.Holds("Tutorial:4", "Gold:1000000");

        Assert.DoesNotContain(Commodities.Gold, Raid("isle01", new() { W = true }));

        var gold = player.Card(Commodities.Gold);
        Assert.Equal((1_000_000, 81, 81), (gold.Value, gold.ValueEvent, gold.ValueEventPvE));
    }

    Dictionary<string, int> Raid(string hash, MetaEndMissionData end)
    {
        Assert.True(player.Send("StartMission", [hash, ""]).Answer<MetaProceedPlayMission>().GoodToGo);
        return player.Send("EndMission3", [Json.Write(end), ""])
            .Records<MetaRawRewards>(MetaMessageResponseID.ResponseRawRewards)
            .Single().Raw!;
    }

    MetaMissionStat Stat(string hash) =>
        player.Send("MissionDataQ", [hash])
            .Records<MetaMissionStat>(MetaMessageResponseID.ResponseMetaMissionStats)
            .Single();
}
