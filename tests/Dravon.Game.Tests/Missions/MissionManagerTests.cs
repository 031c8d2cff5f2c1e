/*
 * Checks what the mission manager offers, shows and remembers, using a ConnectedGame whose profile
 * and clock the tests change. Where a test needs its own missions, it fills in rows, hands them to
 * BuildData and then queries them through Missions. Other tests take a mission such as tut1 from
 * the game's data, or set the active mission themselves.
 */
namespace Dravon.Game.Tests;

public sealed class MissionManagerTests : IDisposable
{
    readonly ConnectedGame game = new();

    /// <summary>
    /// Read anew at each use, so that after a restart the tests ask the current instance.
    /// </summary>
    static MissionManager Missions => MissionManager.Instance;

    public void Dispose() => game.Dispose();

    /// <summary>
    /// A mission that is open as it stands: its dates span the present, and a single win uses it
    /// up. Tests change only the fields they are about.
    /// </summary>
    static RawMissionData Row(string hash) => new()
    {
        Hash = hash,
        MissionType = "single",
        StartDate = "2020-1-6",
        EndDate = "2099-1-1",
        IslandCardFID = "island_tut1",
        IslandIndex = 1,
        PlayLimit = -1,
        WinLimit = 1,
        BossHealth = -1,
    };

    [Fact]
    public void The_map_shows_what_is_in_its_time_within_reach_and_left_to_play()
    {
        RawMissionData[] rows = [.. "open won replay over far raid broken".Split(' ').Select(Row)];
        rows[2].ReplayCost = [new(Commodities.Gold, 5)];
        rows[3].EndDate = "2021-1-1";
        rows[4].VisRequirement = ["hqLevel:9"];
        rows[5].RaidType = "bossHealth"; // needs a cartel
        MetaMissionsGlobalManager.BuildData(rows);
        game.Profile.MissionStats.AddRange(
            new() { Hash = "won", Won = 1 }, new() { Hash = "replay", Won = 1 }, new() { Hash = "broken", Stage = 4 });

        // The mission won has used up its one win, while replay goes on because it has a
        // ReplayCost. The others fail by end date, headquarters level, missing cartel, or a stage
        // 4 that the row does not have. An unknown hash is simply not visible.
        Assert.Equal(
            ["open", "replay"], rows.Select(row => row.Hash).Append("unknown").Where(Missions.IsMissionVisible));
        // The list is wider than the single check: missions held back only by a requirement or a
        // missing cartel are still in it.
        Assert.Equal(["open", "replay", "far", "raid"], Missions.GetVisibleMissionUIDs("single"));
    }

    [Fact]
    public void A_new_cycle_opens_a_finished_mission_again_and_keeps_its_totals()
    {
        var daily = Row("daily");
        // Counted in minutes, so one cycle lasts a day.
        daily.CycleTime = 24 * 60;
        MetaMissionsGlobalManager.BuildData(daily);
        var cycle = Missions.FindMission("daily")!.CycleTimeStamp();
        var stat = new MetaMissionStat { Hash = "daily", Cycle = cycle, TotalWon = 3 };
        game.Profile.MissionStats.Add(stat);
        var map = ArchipelagoManager.Instance;
        map.CollectPVEMissions();
        // The win comes after the map has collected its missions; it closes the mission but does
        // not by itself call for an update.
        stat.Won = 1;
        game.Pass(TimeSpan.FromHours(11));
        Assert.Equal((false, false), (Missions.IsMissionVisible("daily"), map.MissionsNeedUpdate()));

        // The cycle turns between 11 and 13 hours after the start, so this step crosses into the
        // new one, where Won starts again at 0.
        game.Pass(TimeSpan.FromHours(2));

        Assert.Equal(["daily"], Missions.GetVisibleMissionUIDs("single"));
        Assert.Equal((0, 3), (stat.Won, stat.TotalWon));
        // Asking clears the answer, so the second call in a row gives false.
        Assert.Equal([true, false], [map.MissionsNeedUpdate(), map.MissionsNeedUpdate()]);
    }

    /// <summary>
    /// The feature is looked up among the stage's rewards: commodityGold finds commodityGold:70 in
    /// PathRewards. With no feature, or with one that cannot be read, such as epic in lower case,
    /// the win reward is shown instead.
    /// </summary>
    [Theory]
    [InlineData("", "squad0001_1_1")]
    [InlineData("commodityGold", "commodityGold:70")]
    [InlineData("CardRarity:Epic:2", "Epic 2")]
    [InlineData("CardRarity:epic:2", "squad0001_1_1")]
    public void A_stage_is_shown_by_the_reward_that_its_data_features(string featured, string shown)
    {
        var row = Row("m");
        (row.WinReward, row.PathRewards, row.HqRewards) = (["squad0001_1_1"], ["commodityGold:70"], ["commodityOil:5"]);
        row.DisplayReward = featured.Length == 0 ? [] : [featured];
        MetaMissionsGlobalManager.BuildData(row);

        var reward = Missions.FindMission("m")!.GetDisplayReward(0)!;

        var byRarity = reward.Type == FriendlyIDData.CardType.Rarity;
        Assert.Equal(shown, byRarity ? $"{reward.CardRarity} {reward.CardCountAsString}" : reward.CardID);
    }

    [Fact]
    public void A_stage_that_pays_a_pack_shows_somebody_whom_the_island_can_pay()
    {
        // Eight hashes, because Members is asked with the mission's hash: a reward chosen without
        // regard to it could fit a single mission by chance.
        RawMissionData[] rows = [.. "a b c d e f g h".Split(' ').Select(Row)];
        foreach (var row in rows)
            row.WinReward = ["packRare"];
        MetaMissionsGlobalManager.BuildData(rows);

        var pack = MetaGachaManager.FindGachaItem("packRare")!.Rewards;
        Assert.All(rows, row => Assert.Contains(
            Missions.FindMission(row.Hash)!.GetDisplayReward(0)!.CardID,
            IslandPrize.Members(pack, row.Hash, CardDefinitionManager.Instance.Catalog)));
    }

    [Fact]
    public void Island_and_enemies_come_from_the_mission_while_there_is_one()
    {
        var home = MissionManager.GetIslandCards();
        var mission =
            new MissionInstance { IslandCards = new IslandCards(Missions.FindMission("tut1")!, 0, assetLOD: 1) };
        mission.MissionDecks.AddEnemyDeck("boss", new EnemyDeck("boss", ["enemy:a"], false, false));
        MissionManager.ActiveMissionInstance = mission;

        // The deck holds one card, so consuming that card consumes the whole deck.
        Missions.ConsumeEnemyCard(Missions.PullEnemyCard("boss")!, "boss");
        Assert.Equal(
            (mission.IslandCards, true), (MissionManager.GetIslandCards(), Missions.EnemyDeckConsumed("boss")));

        MissionManager.ReleaseMissionInstance();
        Assert.Equal((home, mission), (MissionManager.GetIslandCards(), MissionManager.PreviousMissionInstance));
        Assert.Null(Missions.PullEnemyCard("boss"));
    }

    [Fact]
    public void Hired_troops_man_their_own_headquarters_only_and_at_their_level()
    {
        game.Edit(stored => (stored.Troops.Troops, stored.Troops.TroopCount) = (["attributeTroopRunner_3"], [2]));
        var (home, raided) = (MissionManager.GetIslandCards()!, new IslandCards(Missions.FindMission("tut1")!, 0, 1));

        var troops = home.BuildDecks().AllEnemyCards().FindAll(card => card.AttributeFID.Length > 0);

        // A TroopCount of 2 gives two cards that are consumed once each, not one card that is
        // consumed twice.
        Assert.Equal([(67, 1), (67, 1)], troops.Select(card => ((int)card.HPMax, card.ConsumeCount)));
        Assert.DoesNotContain(raided.BuildDecks().AllEnemyCards(), card => card.AttributeFID.Length > 0);
    }

    [Fact]
    public void Options_requests_and_local_counts_outlast_a_restart()
    {
        Missions.GameMusicOn = false;
        Missions.RecordEntryRequirementsRequest("m1", 2);
        Missions.LocalMissionStats.OnPlayerCompletesMission(true, new MissionInstance { MissionUID = "m1" });
        Missions.LocalMissionStats.OnPlayerCompletesMission(
            false, new MissionInstance { MissionUID = "m1", MissionStageIndex = 1 });

        game.Restart();
        // These two calls play the part of the boot, which has to happen before the stored options
        // and counts are checked.
        Missions.OnBoot();
        EventManager.BroadcastEvent("OnBootResourcesLoaded", null);

        Assert.Equal((0, 1), (Audio.Group("Group_Music").VolumeProperty, Audio.Group("Group_MusicSfx").VolumeProperty));
        Assert.Equal(
            (true, false),
            (Missions.PendingEntryRequirementsRequest("m1", 2), Missions.PendingEntryRequirementsRequest("m1", 1)));
        // A win and a loss both count as plays, and so do different stages of one mission.
        Assert.Equal(2, Missions.LocalMissionStats.TotalPlays("m1"));
    }
}
