using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The rarer buttons of the context panel, and what becomes of an order that cannot go through.</summary>
public sealed class IslandServicesTests
{
    const string Gem = Commodities.Gem;

    [Fact]
    public void A_decoration_of_three_cells_turns_on_its_own_footprint_and_stays_so()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        UIBuildDialog.ShowAndFocus(BuildingCardDefinition.BuildingTypeDecoration, "buildingDecoPond");
        game.Run("""
            wait 2.5
            tap "PanelBuild : buildingDecoPond_0"
            wait for "Button:OK"
            wait 1
            tap "Button:OK"
            wait 1
            skip 1h
            wait 3
            """);
        var before = game.Building("buildingDecoPond").GridLocations().ToHashSet();

        game.Run("tap \"Button:Rotate\"\nwait 2");
        game.Restart();

        Assert.Equal(2, game.Building("buildingDecoPond").GridA);
        Assert.Equal(before, game.Building("buildingDecoPond").GridLocations().ToHashSet());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_booster_is_overloaded_for_its_price_and_not_twice()
    {
        using var game = HomeScreen.Open(player => HomeScreen.Build(player, "buildingBoostGuard_1", 8, 11));
        var booster = game.Building("buildingBoostGuard");
        var (goods, price) = BuildingCardDefinition.Definition(booster)!.OverloadCost[0];
        game.Edit(player => player.Holds(goods, price * 3));
        game.Restart();

        Select(game, booster);
        game.Run("tap \"Button:Overload\"\nwait 0.6\ntap \"Button: Purchase\"\nwait 1");
        game.Run("tap \"Button:Overload\"\nwait 0.6");

        Assert.False(UIRoot.IsModalActive());
        Assert.Equal(price * 2, game.Player.Commodity(goods));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_overload_stops_glowing_and_counting_when_its_time_is_up()
    {
        using var game = HomeScreen.Open(player => HomeScreen.Build(player, "buildingBoostGuard_1", 8, 11).TimeStamps =
            [new ServerTime(player.Now.AddMinutes(10))]);
        static bool Glows(string kind) =>
            SceneObject.All<Transform>(inactive: false).Any(part => part.Host.Name.HasPrefix($"MapBuilding{kind}"));
        static bool Counts() => MapEditorManager.Instance.EditorIslandCards()!.BuildingBuffs().Values
            .Any(buffs => buffs.Exists(buff => buff.Overloaded));
        static string Boost() => HomeScreen.Find<UITextBlock>("DialogBooster", "TextBlock: BoostDesc").Text;
        Select(game, game.Building("buildingBoostGuard"));
        game.Run("tap \"Button:Booster\"\nwait 1");
        var doubled = Boost();
        Assert.True(Glows("Overload") && Counts());

        game.Run("skip 10m\nwait 2");
        Assert.NotEqual(doubled, Boost());
        Assert.False(Glows("Overload"));
        Assert.False(Counts());
        Assert.True(Glows("Boosted"));
    }

    [Fact]
    public void More_gold_than_the_vault_can_hold_fills_it_and_does_not_float_above_it()
    {
        using var game = HomeScreen.Open(player =>
        {
            HomeScreen.Grow(player);
            player.Holds(Commodities.Gold, 9_000_000);
        });
        game.Run("wait 5");

        var vault = SceneObject.All<StorageLevel_Gold>(inactive: false).First();
        Assert.InRange(vault.RawStorageLevel, 0.99f, 1);
    }

    [Fact]
    public void A_clip_shortens_the_work_and_the_next_one_ends_it()
    {
        using var game = HomeScreen.Open(player => player.Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromMinutes(40)));
        void Watch() => game.Run("tap \"Button:ReduceBuildTime\"\nwait for \"Close\"\ntap \"Close\"\nwait 3");

        game.Run("tap \"Building:HQ\"\nwait 0.6");
        Watch();
        Assert.InRange(game.Building("buildingHQ").TimeTillUpgrade().TotalMinutes, 5, 10);

        Watch();
        Assert.Equal(2, game.Player.GetHQLevel());
        Assert.False(game.Driver.Sees("Button:FinishNow"));
        Assert.True(UIManager.Instance.ProcessControlEvents);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_clips_reward_is_the_players_from_the_thanks_on()
    {
        using var game = HomeScreen.Open(player => player.Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromMinutes(40)));
        game.Run("tap \"Building:HQ\"\nwait 0.6\ntap \"Button:ReduceBuildTime\"\nwait for \"Close\"\nwait 0.5");
        game.Restart();

        Assert.InRange(game.Building("buildingHQ").TimeTillUpgrade().TotalMinutes, 5, 10);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_player_is_told_if_a_clip_earns_nothing()
    {
        using var game = HomeScreen.Open(player => player.Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromMinutes(40)));
        game.Run("tap \"Building:HQ\"\nwait 0.6");
        game.Server.Edit(game.Profile.GetUID(), player =>
        {
            while (player.UseClip("commodityQuickBuildT"))
            {
            }
        });

        game.Run("tap \"Button:ReduceBuildTime\"\nwait for \"Close\"\ntap \"Close\"\nwait 3");

        Assert.True(ModalGenericDialog.FetchDialog()!.IsOpen);
        Assert.InRange(game.Building("buildingHQ").TimeTillUpgrade().TotalMinutes, 35, 40);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Running_research_is_finished_for_gems_from_its_school()
    {
        using var game = HomeScreen.Open(player => HomeScreen.Build(
            player.Holds(Gem, 500).Owns("attributeTroopRunner_1", upgradeLeft: TimeSpan.FromMinutes(30)),
            "buildingBootCamp_1", 8, 11));
        var price = game.Player.FindCard("attributeTroopRunner_1")!.GetFinishCost();

        Select(game, game.Building("buildingBootCamp"));
        game.Run("tap \"Button:FinishTroop\"\nwait 0.6\ntap \"Button: Purchase\"\nwait 1");

        Assert.NotNull(game.Player.FindCard("attributeTroopRunner_2"));
        Assert.Equal(500 - price, game.Player.Commodity(Gem));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void With_every_builder_hired_and_busy_the_cheapest_work_is_finished_and_the_order_goes_on()
    {
        List<MetaID> busy = [];
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.Veteran(player);
            var crew = player.Cards.First(card => card.FID.HasPrefix(AttributeCardDefinition.Builders));
            while (player.Context.Definition<AttributeCardDefinition>(crew)?.LevelUpID is { } next)
                crew.FID = next;
            foreach (var card in player.Context.Cards(CardTypes.Building).Where(card => card.FID.HasPrefix("buildingG")))
            {
                if (player.Context.BuildersAvailable() < 1 || player.Context.Building(card)!.LevelUpID == null)
                    continue;
                busy.Add(card.IID);
                player.StartUpgrade(card, TimeSpan.FromMinutes(300 - 20 * busy.Count));
            }
        });
        var (gems, price) = (game.Player.Commodity(Gem), game.Player.FindCard(busy[^1])!.GetFinishCost());
        var wentOn = false;

        UIBuildersDialog.Show(insufficientBuilders: true, _ => wentOn = true, null);
        game.Run("wait 0.6\ntap \"Button: Purchase\"\nwait 2");

        Assert.True(wentOn && !game.Player.FindCard(busy[^1])!.UnderConstruction());
        Assert.Equal(gems - price, game.Player.Commodity(Gem));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_pier_gets_another_way_and_keeps_it()
    {
        using var game = HomeScreen.Open();
        string Way() => string.Join(' ', LevelBuilder.Instance.Route!.Piers!.Find(pier => pier.PierNumberUI == 1)!.Route!);
        var before = Way();

        game.Run("tap \"Pier:1\"\nwait 0.6\ntap \"Button:PierReshuffle\"\nwait 8");
        var shuffled = Way();
        game.Restart();

        Assert.NotEqual(before, shuffled);
        Assert.Equal(shuffled, Way());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_dialog_that_is_called_back_while_it_closes_stays_and_answers_the_back_key()
    {
        using var game = HomeScreen.Open();

        UIBuildersDialog.Show(insufficientBuilders: false, null, null);
        game.Run("wait 0.6\nback\nwait 0.1");
        UIBuildersDialog.Show(insufficientBuilders: false, null, null);
        game.Run("wait 1");
        Assert.True(UIBuildersDialog.IsShowing());

        game.Run("back\nwait 0.1");
        Assert.False(UIBuildersDialog.IsShowing());
    }

    [Theory]
    [InlineData("buildingGoldMine_2", "HitPoints MakesPerHour Capacity", "HitPoints MakesPerHour Capacity Experience")]
    [InlineData("buildingGoldVault_2", "HitPoints Storage", "HitPoints Storage Experience")]
    [InlineData("buildingBlocker_1", "HitPoints MaxRarity", "HitPoints Experience MaxRarity")]
    [InlineData("buildingBoostGuard_2", "HitPoints BoostStrength NumBoosts NewBoost Overload",
        "HitPoints Experience BoostStrength NumBoosts NewBoost Overload")]
    public void Each_kind_of_building_tells_its_own_figures(string building, string info, string upgrade)
    {
        using var game = HomeScreen.Open();
        var card = new MetaCard { FID = building };
        static IEnumerable<string> Labels(string keys) => keys.Split(' ').Select(key => TextManager.Msg($"INFODIALOG_{key}"));
        static IEnumerable<string> Shown(List<VariableDecorator>? rows) =>
            rows!.OrderBy(row => row.Order).Select(row => row.Description);

        Assert.Equal(Labels(info), Shown(BuildingCardDefinition.GetInfoVariables(card)));
        Assert.Equal(Labels(upgrade), Shown(BuildingCardDefinition.GetUpgradeVariables(card)));
    }

    static void Select(PlayedGame game, MetaCard building)
    {
        Assert.True(UIGame.Instance.ShowSelection(LevelBuilder.Instance.GetGridCell(building)!));
        game.Run("wait 0.6");
    }
}
