namespace Dravon.Server.Tests;

public sealed class UpgradeTests : IDisposable
{
    readonly TestPlayer player = new();

    public void Dispose() => player.Dispose();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Every_level_of_every_building_costs_what_its_definition_answers(bool immediate) =>
        player.Edit(profile =>
    {
        profile.FindByFID("buildingHQ_1")!.FID = "buildingHQ_16";
        profile.FindByFID("heroHero_1_1")!.FID = "heroHero_1_40";
        profile.Grant(["attributeBsThrift_3", "attributeBsHammer_7"]);
        string[] goods = [Commodities.Gold, Commodities.Oil, Commodities.Elixir, Commodities.Gem];
        profile.Grant(goods.Select(id => $"{id}:1000000000"));

        var levels = profile.Data.Definitions.CardDefinitions<BuildingCardDefinition>();
        foreach (var level in levels.Where(level => level.NextLevelDefinition() != null))
        {
            var card = profile.Add(level.FriendlyID);
            var shown = CommodityLists.MergeCommoditiesMap(
                card.GetUpgradeCost(immediate, profile.Context).Select(cost => $"{cost}"));
            var expected = Array.ConvertAll(goods, id => profile.Context.Commodity(id) - shown.GetValueOrDefault(id));
            var time = immediate ? TimeSpan.Zero : level.GetBuffedLevelUpTime(profile.Context);

            Assert.Null(LevelUp.Raise(card, immediate, 1, profile));
            Assert.Equal(expected, goods.Select(profile.Context.Commodity));
            Assert.Equal(
                (time > TimeSpan.Zero ? level.FriendlyID : level.LevelUpID, time),
                (card.FID, card.TimeTillUpgrade(profile.Context)));
            profile.Remove(card);
        }
    });

    [Fact]
    public void Clearing_an_obstacle_takes_a_builder()
    {
        player.Holds("Gold:5000");
        var palms = player.Cards.FindAll(card => card.FID == "placementPalm_0");

        Assert.Null(player.LevelUp(palms[0].IID).Refusal);
        Assert.Equal("InsufficientBuilders", player.LevelUp(palms[1].IID).Refusal);
    }

    [Fact]
    public void Who_had_a_level_before_it_brought_anything_has_that_after_the_next_login()
    {
        player.Edit(profile =>
        {
            profile.FindByFID("buildingHQ_1")!.FID = "buildingHQ_12";
            profile.Grant(["attributeHQTurrets_3"]);
        });
        player.LogIn();

        Assert.Equal(
            ["attributeHQTurrets_3", "attributeScaffold_3"],
            player.Cards.Select(card => card.FID).Where(id => id.HasPrefix("attributeHQT") || id.HasPrefix("attributeSc")).Order());
    }

    [Fact]
    public void An_upgrade_ends_on_time_across_a_restart_and_pays_its_reward_once()
    {
        player.Holds("Gold:2500");
        var hq = player.Card("buildingHQ_1").IID;
        player.LevelUp(hq);
        player.Server.Restart();
        player.Waits(58);
        Assert.Equal("buildingHQ_1", player.Send("CollectRewards", ids: [hq]).Cards.Single().FID);

        player.Waits(2);
        player.Send("CollectRewards", ids: [hq, hq]);
        player.Send("CollectRewards", ids: [hq]);

        Assert.Equal(
            ("buildingHQ_2", 30, 1),
            (player.Stored(hq).FID, player.Amount(Commodities.XP), player.Amount("commodityLandUnlock")));
    }

    [Theory]
    [InlineData(150, null, 0, 143)] // 1500 gold are lacking
    [InlineData(6, "InsufficientFunds", 1000, 6)]
    public void What_is_lacking_is_paid_in_gems_or_nothing_is_taken(
        int gems, string? refusal, int goldAfter, int gemsAfter)
    {
        player.Holds($"Gem:{gems}");

        var reply = player.LevelUp(player.Card("buildingHQ_1").IID);

        Assert.Equal(
            (refusal, goldAfter, gemsAfter),
            (reply.Refusal, player.Amount(Commodities.Gold), player.Amount(Commodities.Gem)));
    }

    [Fact]
    public void A_clip_shortens_the_wait_and_gems_end_it()
    {
        player.Holds("Gold:110000", "Oil:44000");
        player.Has("heroHero_1_20", instead: "heroHero_1_1");
        var hq = player.Has("buildingHQ_4", instead: "buildingHQ_1");
        player.LevelUp(hq);
        var end = player.Stored(hq).T!.Time;

        player.Send("FreeSpeedup", ids: [hq]);
        Assert.Equal(end.AddSeconds(-1800), player.Stored(hq).T!.Time);

        var price = player.Read(profile => profile.Find(hq)!.GetFinishCost(profile.Context));
        player.Send("FinishLevelUp", ids: [hq]);
        player.Send("FinishLevelUp", ids: [hq]);
        Assert.Equal(("buildingHQ_5", 150 - price), (player.Stored(hq).FID, player.Amount(Commodities.Gem)));
    }

    [Theory]
    [InlineData("FinishLevelUp", 708)] // half an hour's gold
    [InlineData("FreeSpeedup", 236)] // ten minutes'
    public void A_mine_works_from_the_moment_at_which_its_shortened_upgrade_ends(string command, int gold)
    {
        player.Holds("Gold:10000", "Gem:500");
        player.Has("buildingHQ_5", instead: "buildingHQ_1");
        var mine = player.Owns("buildingGoldMine_4");
        player.LevelUp(mine); // would take 51 minutes
        player.Waits(60);
        player.Send(command, ids: [mine]);
        player.Waits(1800);

        player.Holds("Gold:0");
        player.Send("CollectCommodity", ids: [mine]);
        Assert.Equal(gold, player.Amount(Commodities.Gold));
    }

    [Fact]
    public void An_obstacle_takes_a_builder_pays_and_is_gone()
    {
        var palm = player.Card("placementPalm_0").IID;
        player.LevelUp(palm);
        Assert.Equal("InsufficientBuilders", player.Build("buildingGoldMine", 5, 13).Refusal);

        player.Waits(20);
        player.Send("CollectRewards", ids: [palm]);

        Assert.Equal(1000 - 100 + 60, player.Amount(Commodities.Gold));
        Assert.Equal([palm], player.Build("buildingGoldMine", 7, 14).Removed);
    }

    [Fact]
    public void Captain_levels_bring_points_which_open_skills_and_can_be_taken_back()
    {
        player.Holds("XP:700");
        player.LevelUp(player.Card("heroHero_1_1").IID, immediate: true, levels: 4);
        var aim = player.Card("attributeSkAim_0").IID;
        Assert.NotNull(player.LevelUp(aim, immediate: true, levels: 5).Refusal);

        var raised = player.LevelUp(aim, immediate: true, levels: 3);
        Assert.Contains(raised.Cards, card => card.FID == "attributeSkTempo_0");
        Assert.Equal((20, 1), (player.Amount(Commodities.XP), player.Amount(Commodities.Hero)));

        var sold = player.Send("SellTree", ints: [1]);
        Assert.Equal(
            ("attributeSkAim_0", 4, 1),
            (player.Stored(aim).FID, player.Amount(Commodities.Hero), sold.Removed.Count));
    }

    [Fact]
    public void A_building_researches_one_thing_at_a_time_and_nothing_is_researched_for_free()
    {
        player.Holds("Elixir:9000");
        var (runner, stoker) = (player.Owns("attributeTroopRunner_2"), player.Owns("attributeTroopStoker_2"));
        player.Owns("buildingBootCamp_1");
        Assert.Equal("MissingDependency", player.LevelUp(runner).Refusal);
        player.Has("buildingBootCamp_3", instead: "buildingBootCamp_1");

        Assert.Null(player.LevelUp(runner).Refusal);
        Assert.NotNull(player.LevelUp(stoker).Refusal);
        Assert.Null(player.LevelUp(stoker, immediate: true).Refusal);
        Assert.NotNull(player.LevelUp(player.Owns("attributeTurRed_1")).Refusal);
        Assert.Equal(9000 - 2 * 1300, player.Amount(Commodities.Elixir)); // the gems are for the time alone
    }

    [Fact]
    public void Guards_in_the_town_hut_learn_what_is_researched()
    {
        player.Holds("Elixir:9000");
        player.Owns("buildingBootCamp_3");
        var runner = player.Owns("attributeTroopRunner_2");
        player.Edit(profile => profile.House(
            ["attributeTroopRunner_1", "attributeTroopRunner_3", "attributeTroopRunner_4", "attributeTroopStoker_1"]));
        Assert.Equal("Runner_2 Runner_3 Runner_4 Stoker_1", Guards());

        Assert.Null(player.LevelUp(runner, immediate: true).Refusal);
        Assert.Equal("Runner_3 Runner_3 Runner_4 Stoker_1", Guards());

        string Guards() => player.Read(
            profile => string.Join(' ', profile.Troops.Each().Select(id => id["attributeTroop".Length..])));
    }

    [Fact]
    public void A_barge_opens_only_when_it_is_unlocked()
    {
        var barge =
            player.Read(profile => profile.Add(new MetaCard { FID = "miscBarge_0_0", R = ["commodityOil:70"] }).IID);
        player.LevelUp(barge);
        player.Send("SellCards", ids: [barge, player.Card("miscQuest").IID]);
        player.Send("CollectRewards", ids: [barge]);
        Assert.NotNull(player.LevelUp(player.Owns("miscBarge_1_0")).Refusal);
        Assert.Equal(500, player.Amount(Commodities.Oil));

        player.Waits(3600);
        Assert.Equal([barge], player.Send("SellCards", ids: [barge, barge]).Removed);
        Assert.Equal(570, player.Amount(Commodities.Oil));
    }
}
