using Dravon.Server;
using static Dravon.Game.Tests.RivalSteps;
using static Dravon.Game.Tests.SeaMapSteps;

namespace Dravon.Game.Tests;

/// <summary>From the carrier to the island of another captain, and home again.</summary>
public sealed class RivalRaidTests
{
    static int SearchPrice => MenuMode_Helpers.GetPVPAttackCost().Amount;

    [Fact]
    public void The_carrier_is_repaired_a_rival_exchanged_and_beaten_and_the_quests_go_on()
    {
        using var game = PlayedGame.Start(player =>
        {
            Stranded(player);
            player.FindByFID(QuestItem.Logbook)!.Collection = [.. player.Data.Quests.Take(13).Select(quest => quest.UID)];
            foreach (var goods in MissionRewards.Shown[..3])
                player.Holds(goods, 9000);
            for (var dock = 1; dock < player.Data.Tunables.BargeMax; dock++)
                AddBarge(player, "0_0", dock, "commodityGold:900");
        });

        game.LookAtCarrier();
        game.Driver.Tap("Button:Buy");
        game.Answer("Button: Purchase");
        game.Driver.WaitFor("Button:Movie");
        Assert.Equal(5000, game.Player.Commodity(Commodities.Gold));
        game.Driver.Tap("Button:Quest");
        game.WaitUntil(() => QuestManager.Instance.QuestCollected("q14"), "the quest for the carrier");

        game.TapRaid();
        game.WaitForIsland();
        var first = $"{Rival.Name}";
        game.Driver.Wait(20);
        game.Driver.AdjustClock(TimeSpan.FromMinutes(5)); // the countdown does not go by it
        var next = UILocator.Locate("Button: NewEnemy")!.Value.Center;
        game.Driver.TapAt(next);
        game.WaitUntil(() => !Inspector.IslandValid, "the clouds");
        game.WaitForIsland();
        game.Driver.TapAt(next); // a hand that clicks on has not seen this one yet
        Assert.True(Inspector.IslandValid);
        var second = $"{Rival.Name}";
        Assert.NotEqual(first, second);
        Assert.Equal(5000 - 2 * SearchPrice, game.Player.Commodity(Commodities.Gold));

        var before = Array.ConvertAll(MissionRewards.Shown, game.Player.Commodity);
        game.Driver.Wait(57);
        Assert.Equal(MenuMode_Helpers.ColourLoss, SceneObject.Named("TextBlock: TimeLeft")!.Get<UITextBlock>()!.FontColour);
        var promised = Array.ConvertAll(
            ["Gold", "Elixir", "Oil", "TrophyWin"], (string goods) => TextOf($"TextBlock:Amount{goods}"));
        game.WinRaid(); // nobody taps: the countdown ends

        var mission = MissionManager.PreviousMissionInstance!;
        var shown = MissionRewards.BuildResourceRewards(mission, win: true);
        var stars = HUD_MissionComplete.CalculateDamageAndStars(mission).Stars;
        var gained = MissionRewards.Shown.Select((goods, i) => game.Player.Commodity(goods) - before[i]).ToArray();
        Assert.Equal(gained, MissionRewards.Shown.Select(shown.Total));
        Assert.Equal(promised, gained.Select(amount => MenuMode_Helpers.FormatNumber(amount)));
        Assert.All(gained, amount => Assert.True(amount > 0));
        Assert.Contains(shown.Entries, entry => entry.Context == MissionRewards.Context.League);
        Assert.Equal(stars, UIIslandPvPStars.GetStarCountX2());
        var entry = Assert.Single(BattleLogs.Entries(attacks: true));
        Assert.Equal((second, stars, gained[3]), ($"{entry.Name}", entry.HalfStars, entry.WinTrophy2));

        game.WaitUntil(
            () => HUD_MissionComplete.Instance!.TimelineBlueButton.ActiveRange?.Identifier == "Show",
            "the button to go on, without a click", seconds: 25);
        game.LeaveResults();
        game.WaitForScreen(MenuModes.MainMenu);
        game.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.TrackRewardShip, "the camera on the barge");
        game.LookAtHarbour();
        Assert.Equal(UIRewardBarge.Mode.Docked, Harbour.GetRewardBarge(0)!.GetMode());
        game.Driver.Tap("Button:Quest");
        game.TapThroughReveal();

        Assert.Equal(TextManager.Msg("QUEST_Desc_q16"), TextOf("Text:Quest"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_shield_is_bought_counts_down_and_is_given_up_for_a_raid_only_after_a_warning()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        var gems = game.Player.Commodity(Commodities.Gem);
        game.LookAtCarrier();
        game.TapAdd("Shield");
        game.Answer("Button: Card"); // which only asks: it may have been clicked to read more
        game.Run("back\nwait 1");
        Assert.Equal(gems, game.Player.Commodity(Commodities.Gem));

        game.Answer("UI Purchase Button");
        game.Answer("Button: Purchase");
        Assert.Equal(gems - 30, game.Player.Commodity(Commodities.Gem));
        Assert.Equal("Your shield: 3h 59m", TextOf("TextBlock: Current Shield"));
        game.Run("back\nwait 61");
        Assert.Equal("3h 58m", HomeScreen.Counter("Shield"));

        game.LookAtCarrier();
        game.TapRaid();
        game.Run("""
            wait for "UIRoot:GenericDialog"
            wait 0.3
            back
            wait 2
            """);
        Assert.False(PVPManager.Instance.PVPSessionOpen);

        game.TapRaid();
        game.Answer("Button: Action");
        game.WaitForIsland();
        Assert.True(MenuMode_Helpers.GetShieldSeconds() > 0);

        var trophies = game.Player.Commodity(Commodities.Trophy);
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        Assert.Equal(0, MenuMode_Helpers.GetShieldSeconds());
        game.WaitForFight();
        Assert.InRange(MissionManager.GetLevelTime(), 260, 300);
        game.Run("minimise\nskip 300s\nrestore");
        game.WaitUntil(() => LevelController.LevelExiting && LevelController.Instance.ExitResponseValid, "the defeat");

        var lost = MissionRewards.BuildResourceRewards(MissionManager.PreviousMissionInstance!, win: false)
            .Total(Commodities.Trophy);
        Assert.True(lost < 0);
        Assert.Equal(trophies + lost, game.Player.Commodity(Commodities.Trophy));
        game.LeaveResults();
        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Null(Harbour.GetShip(0));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the headquarters is about to fall
    public void Closing_the_game_ends_the_raid_and_the_next_start_tells_of_a_defeat_once(bool decided)
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        var gold = game.Player.Commodity(Commodities.Gold);
        game.LookAtCarrier();
        game.TapRaid();
        game.WaitForIsland();
        var (rival, trophies) = ($"{Rival.Name}", game.Player.Commodity(Commodities.Trophy));

        game.Restart(); // while still choosing, the search costs nothing and is not in vain
        Assert.Equal(gold, game.Player.Commodity(Commodities.Gold));
        game.LookAtCarrier();
        game.TapRaid();
        game.WaitForIsland();
        Assert.Equal(rival, $"{Rival.Name}");
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();
        if (decided)
            game.WinFight();

        game.Restart(wait: decided);
        if (!decided)
            game.WaitUntil(() => game.Driver.Sees("UIRoot:GenericDialog"), "the news");

        var raid = Assert.Single(BattleLogs.Entries(attacks: true));
        Assert.Equal((rival, !decided), ($"{raid.Name}", raid.Defeated));
        Assert.Equal(trophies + raid.WinTrophy2, game.Player.Commodity(Commodities.Trophy));
        if (!decided)
        {
            Assert.Contains(rival, TextOf("TextBlock:Prompt"));
            game.Answer("Button: Action");
            game.Restart();
        }

        game.Driver.Wait(5);
        Assert.False(UIRoot.IsModalActive());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_leaves_a_rival_to_raid_for_gold_gets_the_price_of_the_search_back()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Commodities.Gold, 2000);
        });
        game.LookAtCarrier();
        game.TapRaid();
        game.WaitForIsland();
        game.Driver.Wait(1);
        game.Driver.Tap("Button: NewEnemy");
        game.Answer("Button: Raid Gold");
        game.WaitForScreen(MenuModes.Archipelago);

        Assert.Equal(2000, game.Player.Commodity(Commodities.Gold));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void After_a_search_from_home_that_nobody_could_join_the_way_back_from_an_isle_is_the_map()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            Array.ForEach(player.Context.Cards(CardTypes.Barrack), boat => boat.AssignedIIDs = []);
        });
        game.LookAtCarrier();
        game.TapRaid();
        game.Answer("Button: Action");
        game.WaitForScreen(MenuModes.Squad);

        game.OnTheMap().Inspect("isle01");
        game.Run("tap \"Button: Map\"");
        game.WaitForScreen(MenuModes.Archipelago);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_carrier_is_repaired_once_and_not_at_each_sight_of_the_island()
    {
        using var game = new PlayedGame(PreparedPlayers.Captain);
        HashSet<string?> played = [];
        game.WaitUntil(() =>
        {
            played.UnionWith(SceneObject.All<TimelineController>()
                .Where(state => state.Name.HasPrefix("carrier_a")).Select(state => state.ActiveRange?.Identifier));
            return PlayedGame.FrontEndIsOpen;
        }, "the island");

        Assert.Equal("Unlocked", played.Except([null]).Single());
    }

    [Fact]
    public void The_repair_of_the_carrier_is_seen_from_wherever_it_was_paid()
    {
        using var game = PlayedGame.Start(RivalSteps.Stranded, pictures: true, options: PlayedGame.Sized(1280, 720));
        game.WaitForScreen(MenuModes.MainMenu);
        var ship = SceneObject.First<PVPCarrierUI>()!.Transform.Position;
        game.LookAt(ship * 0.35f);
        Assert.False(UIGame.Instance.Shows(ship));

        game.Driver.Tap(HomeScreen.OnScreen(ship).X, HomeScreen.OnScreen(ship).Y);
        game.Run("wait 0.5\ntap \"Button: Purchase\"\nwait 2\nscreenshot carrier-repaired.png");

        Assert.True(Carrier.IsUnlocked && UIGame.Instance.Shows(ship));
    }

    [Fact]
    public void From_afar_a_raid_begins_on_the_ship_and_not_on_the_water_below_her_sign()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wheel -5\nwait 1");
        var ship = UIGame.Instance.Camera3D!.WorldToScreen(SceneObject.First<PVPCarrierUI>()!.Transform.Position).XY;
        var sign = UILocator.Locate(SceneObject.Named("Grid:PVPAttack")!.Need<UIButton>("Button:Attack"))!.Value.Center;

        game.Driver.TapAt(ship with { X = sign.X });
        game.Driver.Wait(3);
        Assert.Equal(MenuModes.MainMenu, MenuController.GetMode());

        game.Driver.TapAt(ship);
        game.WaitForIsland();
    }

    [Fact]
    public void A_ship_at_the_lower_edge_has_no_sign_and_is_clicked_all_the_same()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true, options: PlayedGame.Sized(1280, 720));
        game.WaitForScreen(MenuModes.MainMenu);
        var ship = SceneObject.First<PVPCarrierUI>()!.Transform.Position;
        game.LookAt(ship * 0.35f);
        game.Driver.Screenshot("carrier-low.png");
        Assert.Null(UILocator.Locate(SceneObject.Named("Grid:PVPAttack")!.Need<UIButton>("Button:Attack")));

        game.Driver.Tap(HomeScreen.OnScreen(ship).X, HomeScreen.OnScreen(ship).Y);
        game.WaitForIsland();
    }

    [Fact]
    public void Behind_a_turned_island_the_stars_give_way_and_the_button_stays()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, options: PlayedGame.Sized(1280, 720));
        game.WaitForScreen(MenuModes.MainMenu);
        game.WaitUntil(SeesStars, "the ship's sign");

        game.Driver.Press(0.2f, 0.5f, MouseButton.Right);
        game.Driver.Move(0.76f, 0.5f, seconds: 1);
        game.Driver.Release();
        game.Run("wait 1");
        Assert.False(SeesStars());
        Assert.NotNull(UILocator.Locate(SceneObject.Named("Grid:PVPAttack")!.Need<UIButton>("Button:Attack")));

        static bool SeesStars() => UILocator.Locate(SceneObject.Named("Button:PvPStars")!.Get<UIButton>()!) != null;
    }

    [Fact]
    public void On_the_map_a_raid_begins_on_the_ship_and_not_on_the_water_beside_her()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap(); // no clouds beside the ship
        game.LookAtPlot();
        game.Run("wheel -9\nwait 1\ndrag 0.52 0.45 to 0.045 0.45 in 1.5\nwait 1"); // to the window's side, where the sign stays behind
        var place = SceneObject.First<UIPlotPVP>()!.Transform.Position;
        var ship = MenuController.GetMap3DCamera()!.WorldToScreen(place).XY;

        game.Driver.TapAt(ship with { X = ship.X + 80 });
        game.Driver.Wait(3);
        Assert.Equal(MenuModes.Archipelago, MenuController.GetMode());

        game.Driver.TapAt(ship);
        game.WaitForIsland();
    }

    [Fact]
    public void On_the_map_the_carrier_is_repaired_and_a_clip_pays_for_the_search()
    {
        using var game = PlayedGame.Start(Stranded).OnTheMap();
        game.LookAtPlot();
        game.TapAt(SceneObject.First<UIPlotPVP>()!.Transform.Position);
        game.Answer("Button: Purchase");
        var gold = game.Player.Commodity(Commodities.Gold);

        game.Driver.Tap("Button:Movie");
        game.WatchClip();
        game.TapRaid();
        game.WaitForIsland();
        Assert.Equal(gold, game.Player.Commodity(Commodities.Gold));

        // The countdown waits for who is choosing a squad, and for who is in another window.
        game.Driver.Tap("Squad Card");
        game.Run("wait 65\nback\nwait 1");
        game.Loop.TurnAway(true);
        game.Loop.Step(65 * Clock.Rate);
        game.Loop.TurnAway(false);
        Assert.True(game.Driver.Sees("Button: Attack"));

        // Who stays away beyond the countdown is sent back, not into a fight.
        game.Driver.Skip(TimeSpan.FromSeconds(70));
        game.WaitForScreen(MenuModes.Archipelago);
        game.GoHome();
        game.LookAtCarrier();
        Assert.True(game.Driver.Sees("Button:PvPStars") && !game.Driver.Sees("Button:Movie"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_clips_have_earned_outlasts_a_test_of_the_own_base_and_a_restart()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        game.LookAtPlot();
        game.Driver.Tap("Button:Movie");
        game.WatchClip();
        game.OpenPopup("isle01");
        game.Driver.Tap("Button: Ad");
        game.WaitUntil(() => Window.Asking, "the clip");
        game.Run("wait 30\nback");
        game.WaitUntil(() => MissionManager.Instance.RewardBoostActive, "the clip's reward");
        game.Run("wait 1\nback\nwait 1");

        game.LookAtPlot();
        game.Driver.Tap("Plot:Home");
        game.Driver.Wait(0.5f);
        game.Attack();
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        LevelController.QuitGame();
        game.LeaveResults();
        game.Restart();
        game.OnTheMap();

        Assert.Equal(0, SearchPrice);
        game.OpenPopup("isle01");
        Assert.Equal(TextManager.Msg("MODALMISSIONDIALOG_AdResourceBoostActive"), TextOf("TextBlock: Value"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_own_base_is_tested_with_a_stage_for_each_gun_beside_the_way()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        var trophies = game.Player.Commodity(Commodities.Trophy);
        game.Driver.Tap("Plot:Home");
        game.Driver.Wait(0.5f);
        game.Attack();
        game.Driver.Tap("Button: Attack");
        game.WinRaid();

        var stages = LevelBuilder.Instance.RouteSections!.Sum(stop => stop.AttackInfo.Count);
        Assert.True(stages > LevelBuilder.Instance.Route!.GetAttackableBuildingsOnRoute().Count);
        Assert.Contains(
            SceneObject.All<UITextBlock>(),
            label => label.Text?.EndsWith($"{stages}/{stages}", StringComparison.Ordinal) == true);
        game.GoHome();
        Assert.Equal(trophies, game.Player.Commodity(Commodities.Trophy));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(3)] // hired troops before the hut
    [InlineData(7)] // guns on the hut, and none but guns beside the best way
    public void At_a_captains_hut_all_defenders_are_in_view_and_its_own_loot_is_still_to_be_had(int strength)
    {
        using var game = RaidCaptain(strength, seed: 1);
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();
        game.Driver.Wait(3);

        Assert.Equal(CameraManager.ShooterCamMode.VehicleAir, CameraManager.Instance.ShooterCameraMode);
        var pier = LevelBuilder.Instance.Route!.CurrentRoute!.PierRawIndex;
        var inHut = MissionManager.GetIslandCards()!.HQPathRewards(pier)[0].Amount;
        var shown = HUD_UI2D.Registered!.Host.Need<UITextBlock>("TextBlock:AmountGold").Text;
        Assert.InRange(int.Parse(shown.Replace(",", "", StringComparison.Ordinal)), inHut - 1, int.MaxValue);
    }

    [Fact]
    public void On_its_way_the_camera_does_not_hop_over_each_roof()
    {
        using var game = RaidCaptain(strength: 5, seed: 2);
        while (game.WaitForFight().BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase)
        {
            game.WinFight();
            var height = float.NaN;
            game.WaitUntil(
                () =>
                {
                    if (CameraManager.GetMode() != CameraManager.CameraMode.FollowRoute)
                        return !float.IsNaN(height);

                    var now = CameraManager.GetMainCamera()!.Transform.Position.Y;
                    Assert.False(MathF.Abs(now - height) > 1.5f, $"from {height} to {now} within one step");
                    height = now;
                    return false;
                },
                "the next fight");
        }
    }

    [Fact]
    public void A_search_that_is_turned_down_ends_at_home()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        Carrier.StartRaid(MenuModes.MainMenu, null!);
        game.WaitForIsland();
        game.Edit(player => player.Remove(player.FindByFID(AttributeCardDefinition.Carrier)!));

        game.Driver.Tap("Button: NewEnemy");
        game.Answer("Button: Action");

        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.WaitFor("Building:HQ");
        Assert.False(PVPManager.Instance.PVPSessionOpen);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_guest_searches_for_nothing_and_a_search_that_fails_leaves_the_clouds()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Give(Commodities.VIP, 1500);
        });
        var gold = game.Player.Commodity(Commodities.Gold);
        game.LookAtCarrier();
        Assert.Equal(TextManager.Msg("ARCH_PvPCostFree"), TextOf("TextBlock:AttackCost1"));
        game.TapRaid();
        game.WaitForIsland();
        Assert.Equal(gold, game.Player.Commodity(Commodities.Gold));

        game.Transport.SetMsgNonce(-5);
        game.Driver.Tap("Button: NewEnemy");

        game.WaitUntil(() => Window.Asking && MenuController.GetMode() == MenuModes.MainMenu, "the error", 10);
        Assert.False(PVPManager.Instance.PVPSessionOpen || UIHelper.WaitDialogIsActive());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_stars_of_a_day_open_their_chest_once(bool onTheMap)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            GiveStars(player, 13);
        });
        if (onTheMap)
            game.OnTheMap().LookAtPlot();
        else
            game.LookAtCarrier();

        Assert.Equal("5/5", TextOf("TextBlock: Stars"));
        game.Driver.Tap("Button:PvPStars");
        Assert.True(game.TapThroughReveal() > 0);
        Assert.False(UIIslandPvPStars.GetCanClaimReward(13));
        game.Driver.Tap("Button:PvPStars");
        game.WaitUntil(() => ModalToolTipDialog.FetchDialog()!.IsOpen, "the word on the chest");

        game.Restart(TimeSpan.FromDays(1));
        Assert.Equal(0, UIIslandPvPStars.GetStarCountX2());
        Assert.True(UIIslandPvPStars.GetCanClaimReward(10));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void With_all_docks_taken_a_rival_yields_no_loot_and_home_preview_and_result_say_why()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            for (var dock = 0; dock < player.Data.Tunables.BargeMax; dock++)
                AddBarge(player, "0_0", dock, "commodityGold:900");
            player.Holds(Commodities.Trophy, 0);
        });
        game.WaitUntil(
            () => SceneObject.All<UITextBlock>(inactive: false).Any(
                label => label.Text == TextManager.Msg("HARBOURINFO_Full")),
            "the word over the harbour");

        game.OnTheMap().LookAtPlot();
        game.Driver.Tap("Button:Attack");
        game.WaitForIsland();
        Assert.Equal(("0", "0", "0"), (
            TextOf("TextBlock:AmountGold"), TextOf("TextBlock:AmountElixir"), TextOf("TextBlock:AmountOil")));
        Assert.NotEqual("0", TextOf("TextBlock:AmountTrophyWin"));
        Assert.True(game.Driver.Sees($"Button: Pier {LevelBuilder.Instance.PierRawIndex(Inspector.SelectedPier!.PierID)}"));

        game.Driver.Tap("Button: Attack");
        game.WaitForFight();
        game.Driver.Wait(1);
        var hud = HUD_UI2D.Registered!.Host;
        Assert.True(hud.Need<UIElement>("commodityTrophyWin").GetIsVisibleInHierarchy());
        Assert.False(hud.Need<UIElement>("TextBlock:Defeat").GetIsVisibleInHierarchy()); // there are no trophies to lose
        game.WinRaid();
        game.Driver.WaitFor("Button:Continue");
        Assert.Equal(TextManager.Msg("MISSIONCOMPLETE_HarbourFull"), TextOf("TextBlock: No Goods"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Another_occupant_of_a_resource_base_can_be_had_after_a_wait()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        var rBase = game.Profile.RBaseCards[0].FID;
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(MetaConstsManager.MetaConsts.MissionUID_rBaseEnemy, rBase);
        game.WaitForIsland();
        Assert.Matches(@"03:59:\d\d$", SceneObject.Named("Button: SpinRBase")!.Below<UITextBlock>()!.Text);

        game.Restart(TimeSpan.FromHours(4));
        game.OnTheMap();
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(MetaConstsManager.MetaConsts.MissionUID_rBaseEnemy, rBase);
        game.WaitForIsland();
        var island = RBaseManager.Instance.RBaseIslandCards;
        game.Driver.Tap("Button: SpinRBase");
        game.WaitUntil(() => RBaseManager.Instance.RBaseIslandCards != island, "the new occupant");
        game.WaitForIsland();

        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_spin_that_is_turned_down_ends_on_the_map()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        var rBase = game.Profile.RBaseCards[0].FID;
        game.Restart(TimeSpan.FromHours(4.1));
        game.OnTheMap();
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(MetaConstsManager.MetaConsts.MissionUID_rBaseEnemy, rBase);
        game.WaitForIsland();
        game.Server.Edit(game.Profile.GetUID(), player => player.FindByFID(rBase)!.TimeStamps = [new ServerTime(player.Now)]);

        game.Driver.Tap("Button: SpinRBase");
        game.Answer("Button: Action");

        game.WaitForScreen(MenuModes.Archipelago);
        Assert.False(RBaseManager.Instance.AttackingRBase);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(5, false)]
    [InlineData(20, true)]
    public void A_heartbeat_goes_out_before_a_raid_that_would_outlast_the_last_one(int raidSeconds, bool sent)
    {
        using var game = PlayedGame.Start();
        game.Driver.Wait(50);

        PVPManager.Instance.TryUpdatePVPHeartbeat(raidSeconds, Assert.False);

        Assert.Equal(sent, game.Transport.RequestsInQueue > 0);
    }

    [Fact]
    public void Time_overdrawn_before_a_raid_is_taken_off_it_but_not_what_a_question_takes()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.LookAtCarrier();
        game.TapRaid();
        game.WaitForIsland();
        game.Driver.Wait(50);

        game.StopServer();
        game.Driver.Tap("Button: Attack");
        game.WaitUntil(() => Window.Asking, "the offer to try again", 120); // it comes after 30 s, 20 more than there were
        game.Driver.Wait(400);
        game.StartServer();
        game.Driver.Tap("Try again");
        game.WaitForMission();

        Assert.InRange(PVPManager.Instance.GetPVPRemainingAttackTime(), 270, 280); // of 300
    }

    [Theory]
    [InlineData("lessons-done", false, 0, "until your Town Hut reaches level 3")]
    [InlineData("captain", false, 0, "ends when you raid")]
    [InlineData("captain", true, 0, "notice your new Town Hut")]
    [InlineData("captain", false, 2, "more than 3 times a week")]
    public void All_shields_are_sold_for_long_absences_and_their_shop_tells_how_long_nobody_comes(
        string name, bool isNew, int raided, string told)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.ByName[name](player);
            if (isNew)
                player.Troops.NoticedHQs = new() { [4] = new ServerTime(player.Now.AddDays(1)) };
            for (var raid = 0; raid < 3 && raided > 0; raid++)
                Rivalry.Log(player.World.Draw(3, player.NewChance()), false, player.Now.AddDays(-raided), player);
        });

        ModalPVPPurchaseShieldDialog.InvokeAsync();
        game.Run("wait for \"TextBlock: Current Shield\"\nwait 1");

        var dialog = SceneObject.Named("UIRoot:PVPPurchaseShieldDialog")!;
        Assert.Contains(told, dialog.Need<UITextBlock>("TextBlock: About").Text);
        Assert.All(
            Enumerable.Range(0, 3),
            offer => Assert.Equal(
                UIElement.VisibilityType.Visible, dialog.Need<UIElement>($"Grid: Shield {offer}").Visibility));
    }

    [Theory]
    [InlineData(1, "Once they notice")]
    [InlineData(0, "With all guns loaded")]
    public void A_pier_tells_what_will_change_most_in_its_defence(int daysToNotice, string told)
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.Captain(player);
            player.Troops.NoticedHQs =
                new() { [2] = new ServerTime(player.Now), [4] = new ServerTime(player.Now.AddDays(daysToNotice)) };
            foreach (var gun in player.Cards.Where(card => card.AA != null))
                gun.AA = [BuildingAmmo.Full / 2];
        });

        game.Run("""tap "Pier:1" """);

        Assert.Contains(told, SceneObject.All<UIContextPanel>().Single().Host.Need<UITextBlock>("TextBlock:Level").Text);
    }

    [Fact]
    public void A_shield_is_asked_about_before_it_is_paid()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        var gems = game.Profile.Gems;
        ModalPVPPurchaseShieldDialog.InvokeAsync();
        game.Run("wait for \"TextBlock: Current Shield\"\nwait 1");

        game.Driver.Tap("Grid: Shield 0/UI Purchase Button");
        Assert.True(ModalPurchaseConfirmationDialog.IsShowing());

        game.Driver.Tap("Button: Purchase");
        game.WaitUntil(() => game.Profile.Gems == gems - 30, "the shield");
    }

    [Fact]
    public void Shields_are_offered_shortest_first_under_their_own_numbers()
    {
        string[] pairs = ["commodityGem:100", "86400", "commodityGem:1", "never", "commodityGem:30", "3600"];

        Assert.Equal([2, 0], ModalPVPPurchaseShieldDialog.ReadOffers(pairs).Select(offer => offer.PurchaseIndex));
        Assert.Empty(ModalPVPPurchaseShieldDialog.ReadOffers(pairs[..3]));
    }

    /// <summary>Lands on the island of a captain of this strength.</summary>
    static PlayedGame RaidCaptain(int strength, ulong seed)
    {
        var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Veteran(player);
            player.Seed(seed);
            Rivalry.Log(player.World.Draw(strength, player.NewChance()), attack: false, player.Now.AddDays(-1), player);
        });
        game.TapAdd("Trophy");
        game.WaitForScreen(MenuModes.PvpBattleLog);
        game.Revenge();
        game.WaitForIsland();
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        return game;
    }
}
