using Dravon.Server;
using static Dravon.Game.Tests.SeaMapSteps;
using FlagsType = Dravon.ArchGridCell.FlagsType;

namespace Dravon.Game.Tests;

public sealed class ArchipelagoTests
{
    [Fact]
    public void The_mouse_pans_zooms_and_turns_the_map_and_a_drag_is_no_tap()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        var start = MapEye.Position;

        game.Run("drag 0.5 0.5 to 0.8 0.5\nwait 1");
        Assert.True(MapEye.Position.X > start.X + 1, "the sea follows the finger");
        Assert.Null(ModalMissionPopupDialog.FetchDialog());

        game.Run("wheel -4\nwait 1");
        Assert.True(MapEye.Position.Y > start.Y + 1);

        game.Run("drag 0.5 0.5 to 0.5 0.4\nwait 1");
        Assert.True(DepthOf("Plot:PVP") < DepthOf("Plot:Home"), "The name of what is far away lies on what is near.");

        game.Run("twist 60\nwait 1");
        Assert.InRange(MathF.Abs(Maths.DeltaAngle(180, MapEye.EulerAngles.Y)), 30, 70);

        var heading = MapEye.EulerAngles.Y;
        game.Run("press right 0.5 0.4\nmove to 0.6 0.4\nrelease\nwait 0.5");
        Assert.True(MathF.Abs(Maths.DeltaAngle(heading, MapEye.EulerAngles.Y)) > 15, "the right button turns it too");

        for (var drag = 0; drag < 12; drag++)
            game.Run("drag 0.1 0.5 to 0.9 0.3");
        AssertSeaInView();

        static float DepthOf(string sign) => SceneObject.Named(sign)!.Transform.Position.Z;
    }

    [Fact]
    public void The_home_islands_name_stands_on_it_also_before_there_is_a_chat()
    {
        using var game = PlayedGame.Start(tutorial: true);
        new Novice(game).PlayUntil(() => MenuController.GetMode() == MenuModes.Archipelago, mostMoves: 30);
        game.WaitForScreen(MenuModes.Archipelago);
        game.Driver.Wait(1);

        Assert.False(ModalLeftStripDialog.ChatButton!.Host.ActiveInHierarchy);
        Assert.InRange(SceneObject.Named("Plot:Home")!.Get<UIRoot>()!.Offset.X, -20, 20);
    }

    [Fact]
    public void The_northernmost_clouds_come_out_from_under_the_counters()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Admiral).OnTheMap();
        for (var drag = 0; drag < 6; drag++)
            game.Run("drag 0.5 0.8 to 0.5 0.3\nwait 0.5");

        Assert.InRange(MenuController.GetMap3DCamera()!.WorldToViewport(CellAt(0, 7).Transform.Position).Y, 0, 0.82f);
    }

    [Fact]
    public void A_double_click_beside_a_popup_closes_it_and_opens_no_other()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        game.OpenPopup("isle02");
        game.Driver.Wait(1);
        var beside = SceneObject.All<UIPlotPVE>(inactive: false).First(plot => plot.MissionUID == "ladA");

        game.TapAt(beside.Transform.Position);
        game.Driver.Wait(0.3f);
        game.TapAt(beside.Transform.Position);
        game.Driver.Wait(1);
        Assert.False(UIRoot.IsModalActive());

        game.TapAt(beside.Transform.Position);
        game.Driver.Wait(1);
        Assert.True(UIRoot.IsModalActive());
    }

    [Theory]
    [InlineData("isle13", "Plot:isle13")]
    [InlineData("", "Plot:PVP")] // everything in reach is won
    public void Attack_at_home_brings_the_first_island_that_is_not_won(string next, string brought)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            Win(player, player.Data.Missions.Missions.TakeWhile(mission => mission.Hash != next));
        }).OnTheMap();
        for (var drag = 0; drag < 4; drag++)
            game.Run("drag 0.1 0.5 to 0.9 0.3");

        game.Run("tap \"Button: Home\"\nwait 1\ntap \"Button:Attack\"");
        game.WaitForScreen(MenuModes.Archipelago);
        game.Driver.Wait(1);
        var plot = SceneObject.All<UIPlotBase>(inactive: false).First(plot => plot.GetUIRoot().Alive?.Name == brought);
        Assert.InRange(MenuController.GetMap3DCamera()!.WorldToViewport(plot.Transform.Position).X, 0.2f, 0.8f);
    }

    [Fact]
    public void The_resource_base_in_place_of_a_won_ladder_can_be_raided_but_opens_only_for_who_asks_for_it()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            Win(player, [player.Data.Missions.Missions.Single(mission => mission.Hash == "ladA")]);
        }).OnTheMap();
        game.Driver.Wait(1);
        MenuMode_Archipelago.Open(new Destination.Island("ladA")); // as after its last raid
        game.Driver.Wait(2);
        game.WaitForScreen(MenuModes.Archipelago);

        MenuMode_Archipelago.Open(new Destination.Island("rbaseGold3")); // as the news of its loss does
        game.WaitForIsland();
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_map_is_the_same_after_a_raid()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        static int Signs() => SceneObject.Named("Grid: Signs")!.Transform.ChildCount;
        game.Run("drag 0.5 0.5 to 0.8 0.5\nwait 1");
        var (before, middle) = (Signs(), MapMiddle);

        game.StartMission("isle01");
        LevelController.QuitGame();
        game.WaitForScreen(MenuModes.Archipelago);

        Assert.Equal(before, Signs());
        game.Driver.Wait(1);
        Assert.Equal(0, Vector3.Distance(middle, MapMiddle), tolerance: 0.1f);
    }

    [Fact]
    public void An_uncovered_cell_is_paid_once_and_stays_open_after_a_restart()
    {
        using var game = PlayedGame.Start(player => PlaneOwner(player, level: 1)).OnTheMap();
        Assert.Equal(FlagsType.Available, CellAt(4, 7).Flags);
        Assert.Equal(FlagsType.NotAvailable, CellAt(3, 7).Flags);

        game.Run("""
            wheel -6
            wait 1
            tap "Plot:Cell_04_07"
            wait 0.5
            back
            wait 0.5
            """);
        Assert.Equal(FlagsType.Available, CellAt(4, 7).Flags);
        Assert.Equal(0, ArchipelagoManager.Instance.RequestUncoverCount);

        game.Run("""
            tap "Plot:Cell_04_07"
            tap "Button: Purchase"
            wait 1
            """);
        Assert.Equal(FlagsType.NeedPlane, CellAt(3, 7).Flags);
        Assert.Equal(900, ProfileManager.Instance.LaggedCommodity(Commodities.Gold));

        game.Restart();
        game.OnTheMap();
        Assert.Equal(FlagsType.Bought, CellAt(4, 7).Flags);
        Assert.Equal(900, ProfileManager.Instance.Gold);
    }

    [Fact]
    public void A_price_moves_out_from_under_the_name_of_an_island()
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Explorer(player);
                var uncovered = player.Card(MiscCards.Uncovered);
                var cells = uncovered.Y!.Zip(uncovered.X!).Where(cell => cell != (4, 11)).ToList();
                (uncovered.Y, uncovered.X) = ([.. cells.Select(cell => cell.First)], [.. cells.Select(cell => cell.Second)]);
            },
            options: PlayedGame.Sized(540, 960)).OnTheMap();
        MapScreen.LookAt(CellAt(4, 11).Transform.Position + new Vector3(1.5f, 0, 2.2f));

        game.Driver.Tap("Plot:Cell_04_11");
        game.WaitUntil(() => CellAt(4, 11).Flags == FlagsType.Bought, "the open sea");
    }

    [Fact]
    public void Only_the_two_nearest_clouds_say_in_words_what_exploring_costs()
    {
        using var game = PlayedGame.Start(player => PlaneOwner(player, level: 1), options: PlayedGame.Sized(1280, 720)).OnTheMap();
        game.Run("wait 1");

        var prices = SceneObject.All<UIPlotAvailable>(inactive: false).Select(plot => plot.GetUIRoot()!)
            .Where(sign => sign.GetIsVisibleInHierarchy()).ToList();
        Assert.NotInRange(prices.Count, 0, 2);
        Assert.Equal(2, InWords());

        game.Run("wheel -1\nwait 0.1");
        Assert.Equal(2, InWords()); // also while they move up the picture

        int InWords() => prices.Count(sign => sign.Host.Need<UIElement>("Words").Scale.X == 1);
    }

    [Fact]
    public void A_cloud_that_is_half_out_of_the_picture_has_a_coin_but_no_words_that_would_reach_the_next_island()
    {
        using var game = PlayedGame.Start(player => PlaneOwner(player, level: 1), options: PlayedGame.Sized(540, 960)).OnTheMap();
        game.Run("wait 1");

        var sign = SceneObject.Named("Plot:Cell_05_05")!;
        Assert.Equal((0, 1), (sign.Need<UIElement>("Words").Scale.X, sign.Need<UIElement>("Picture").Scale.X));
        Assert.InRange(ScreenRoom.AreaOf(sign.Need<UIElement>("Picture")).X, -1, 10);
    }

    [Fact]
    public void Of_two_clouds_that_are_equally_near_the_same_one_has_words_wherever_the_map_has_been()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran, options: PlayedGame.Sized(1280, 720)).OnTheMap();
        MapScreen.LookAt(CellAt(9, 7).Transform.Position);
        Assert.Equal(AfterTurning(15), AfterTurning(-15));

        List<string> AfterTurning(int degrees)
        {
            game.Run($"twist {degrees}\nwait 1\ntwist {-degrees}\nwait 1");
            return
            [
                .. SceneObject.All<UIPlotAvailable>(inactive: false).Select(plot => plot.GetUIRoot()!.Host)
                    .Where(sign => sign.Need<UIElement>("Words").Scale.X == 1).Select(sign => sign.Name),
            ];
        }
    }

    [Fact]
    public void No_name_of_an_island_covers_the_prize_of_another()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor, options: PlayedGame.Sized(960, 1280)).OnTheMap();
        game.Run("wait 1");

        var names = Shown("Grid:Name");
        Assert.DoesNotContain(
            Shown("Grid:Reward").Concat(Shown("Grid: CircleLarge")), prize => names.Any(name => name.Contains(prize.Center)));
    }

    [Fact]
    public void No_prize_stands_on_another_islands_strength()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, options: PlayedGame.Sized(648, 1152)).OnTheMap();
        game.Run("wheel -4\nwait 2\ndrag 0.5 0.5 to 0.35 0.5 in 0.6\nwait 1.5");

        var strengths = Shown("Grid: CircleSmall");
        var feet = Shown("Grid:Reward").Concat(Shown("Grid: CircleLarge"))
            .Select(prize => prize with { Y = prize.Center.Y, Height = prize.Height * 0.75f });
        Assert.DoesNotContain(feet, foot => strengths.Any(foot.Overlaps));
    }

    [Fact]
    public void From_afar_no_name_ends_under_the_strength_of_the_next_island()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Admiral, options: PlayedGame.Sized(1024, 640)).OnTheMap();
        game.Run("wheel -5\nwait 2");
        MapScreen.LookAt(SceneObject.All<UIPlotPVE>(inactive: false).First(plot => plot.MissionUID == "ladD").Transform.Position);
        game.Run("wait 1");

        var name = ScreenRoom.AreaOf(SceneObject.Named("Plot:ladD")!.Need<UIElement>("Grid:Name"));
        Assert.True(name.Width > 1);
        Assert.DoesNotContain(
            Shown("Grid: CircleSmall"), strength => strength.Center.X > name.Center.X && name.IsUnder(strength));
    }

    [Fact]
    public void From_afar_names_come_to_rest_and_from_farther_away_there_are_none()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Admiral, options: PlayedGame.Sized(1024, 640)).OnTheMap();
        game.Run("wheel -5\nwait 2");

        var names = Shown("Grid:Name").Count(name => name.Width > 1);
        for (var look = 0; look < 20; look++)
        {
            game.Driver.Wait(0.1f);
            Assert.Equal(names, Shown("Grid:Name").Count(name => name.Width > 1));
        }

        game.Run("wheel -10\nwait 2");
        Assert.Single(Shown("Grid:Name"), name => name.Width > 1); // the player's own island
    }

    [Fact]
    public void A_sign_comes_to_rest_also_after_a_change_too_small_to_be_drawn()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        var (home, room) = (SceneObject.First<UIPlotHome>()!, new SignRoom());
        foreach (var scale in (float[])[0.55f, MathF.BitIncrement(0.55f), MathF.BitIncrement(0.55f)])
        {
            room.IsMoving = false;
            home.SetButtonPerspectiveScale(scale);
            home.UpdateRotationScale(MenuController.GetMap3DCamera()!, UIManager.AspectCorrecUIReferenceSize, room);
        }

        Assert.True(home.IsInPicture);
        Assert.False(room.IsMoving);
    }

    [Fact]
    public void In_an_upright_window_the_days_stars_do_not_cover_the_home_island_from_afar()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor, options: PlayedGame.Sized(560, 1000)).OnTheMap();
        Assert.True(game.Driver.Sees("Button:PvPStars"));

        game.Run("wheel -20\nwait 2\ndrag 0.5 0.6 to 0.5 0.5\nwait 1");
        Assert.False(game.Driver.Sees("Button:PvPStars"));
    }

    [Fact]
    public void From_afar_a_strength_leaves_its_island_no_further_than_the_chats_button_reaches()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Admiral, options: PlayedGame.Sized(540, 960)).OnTheMap();
        game.Run("wheel -20\nwait 2\ndrag 0.5 0.5 to 0.4 0.5\nwait 1");

        var button = ScreenRoom.AreaOf(ModalLeftStripDialog.ChatButton!);
        var signs = SceneObject.All<UIPlotPVE>(inactive: false).Select(plot => plot.GetUIRoot()!.Host)
            .Where(sign => sign.Need<UIElement>("Grid: CircleLarge").GetIsVisibleInHierarchy()).ToList();
        Assert.NotEmpty(signs);
        Assert.All(signs, sign =>
        {
            var (prize, strength) = (Area(sign, "Grid: CircleLarge"), Area(sign, "Grid: CircleSmall"));
            Assert.InRange(strength.X, 0, MathF.Max(button.XMax, prize.Center.X - strength.Width / 2) + 3);
        });

        static Rect Area(SceneObject sign, string part) => ScreenRoom.AreaOf(sign.Need<UIElement>(part));
    }

    [Fact]
    public void The_map_can_be_left_while_it_asks_about_a_cell()
    {
        using var game = PlayedGame.Start(player => PlaneOwner(player, level: 1)).OnTheMap();
        game.Run("""
            wheel -6
            wait 1
            tap "Plot:Cell_04_07"
            wait 0.5
            """);

        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitForScreen(MenuModes.MainMenu);
    }

    [Fact]
    public void Two_cells_can_be_under_way_at_once()
    {
        using var game = PlayedGame.Start(player =>
        {
            PlaneOwner(player, level: 2);
            player.Add(new MetaCard { FID = MiscCards.Uncovered, X = [6, 8, 5], Y = [4, 4, 5] });
        }).OnTheMap();

        ArchipelagoManager.Instance.RequestUncoverArch(7, 4);
        ArchipelagoManager.Instance.RequestUncoverArch(7, 3);
        game.WaitUntil(() =>
        {
            Assert.True(ProfileManager.Instance.LaggedCommodity(Commodities.Gold) is 1000 or 900 or <= 330);
            return CellAt(3, 7).Flags == FlagsType.Bought;
        }, "both answers");

        Assert.Equal(1000 - 100 - 570, ProfileManager.Instance.LaggedCommodity(Commodities.Gold));
    }

    [Fact]
    public void A_cloud_whose_price_is_not_shown_always_asks()
    {
        using var game = PlayedGame.Start(player =>
        {
            PlaneOwner(player, level: 2);
            player.Add(new MetaCard { FID = MiscCards.Uncovered, X = [6, 8, 5], Y = [4, 4, 5] });
        }).OnTheMap();

        ArchipelagoManager.Instance.RequestUncoverArch(7, 4, priceIsShown: false);
        game.WaitUntil(() => UIRoot.IsModalActive(), "the question");

        Assert.Equal(FlagsType.Available, CellAt(4, 7).Flags);
        Assert.Equal(1000, ProfileManager.Instance.LaggedCommodity(Commodities.Gold));
    }

    [Fact]
    public void A_restart_gives_back_what_was_on_its_way_to_the_server()
    {
        using var game = PlayedGame.Start(player =>
        {
            PlaneOwner(player, level: 2);
            player.Add(new MetaCard { FID = MiscCards.Uncovered, X = [6, 8, 5], Y = [4, 4, 5] });
        }).OnTheMap();

        game.StopServer();
        ArchipelagoManager.Instance.RequestUncoverArch(7, 4);
        ArchipelagoManager.Instance.RequestUncoverArch(7, 3);
        game.WaitUntil(() => Window.Asking, "the offer to try again");
        game.Driver.Tap("Restart");
        game.StartServer();
        game.Driver.WaitFor("Building:HQ");

        Assert.Equal(1000, ProfileManager.Instance.LaggedCommodity(Commodities.Gold));
    }

    [Theory]
    [InlineData(MiscCards.SeaChest)]
    [InlineData(MiscCards.SeaCrate)]
    public void A_find_pays_once_and_goes(string kind)
    {
        using var game = PlayedGame.Start(player =>
        {
            PlaneOwner(player, level: 1);
            player.Add(new MetaCard { FID = kind, X = [7], Y = [8], Rewards = ["commodityGold:70"] });
        }).OnTheMap();

        game.TapAt(CellAt(8, 7).Transform.Position);
        game.TapAt(CellAt(8, 7).Transform.Position);
        game.Driver.Wait(2.5f);

        Assert.Equal(1070, ProfileManager.Instance.Gold);
        Assert.Empty(SceneObject.All<UIPlotFind>());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_find_can_be_taken_where_an_islands_sign_hides_it()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            player.Add(
                new MetaCard { FID = MiscCards.SeaCrate, X = [6], Y = [4], Rewards = ["commodityGold:70"] });
        }).OnTheMap();
        game.Run("wheel -12\nwait 1");
        var place = CellAt(4, 6).Transform.Position;
        var pixel = MenuController.GetMap3DCamera()!.WorldToScreen(place).XY;
        Assert.IsType<UIButton>(UIRoot.FindControlAt(pixel));

        game.TapAt(place);
        game.Driver.Wait(2.5f);

        Assert.Empty(SceneObject.All<UIPlotFind>());
    }

    [Fact]
    public void Each_kind_of_island_opens_its_own_popup()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            player.MissionStat("isle02").BeginStage(1);
        }).OnTheMap();
        game.Run("""
            tap "Plot:Home"
            wait for "UIRoot:MissionPopupDialogHome"
            wait 0.3
            tap "Button: CloseDialog"
            wait 0.5
            """);

        (string Mission, Type Popup)[] islands =
        [
            ("isle02", typeof(ModalMissionPopupDialogSingleResource)),
            ("boot2", typeof(ModalMissionPopupDialogSingleCard)),
            (TodaysMission, typeof(ModalMissionPopupDialogCycling)),
            ("ladA", typeof(ModalMissionPopupDialogLadder)),
        ];
        foreach (var (mission, popup) in islands)
        {
            game.OpenPopup(mission);
            Assert.IsType(popup, ModalMissionPopupDialog.FetchDialog());
            game.Driver.Back();
            game.WaitUntil(() => ModalMissionPopupDialog.FetchDialog() == null, "the popup to close");
        }

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_popup_counts_what_the_guests_rank_adds_to_the_loot_also_while_a_clip_would_add_more()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Grant(["commodityVIP:1500"]);
        }).OnTheMap();
        game.OpenPopup("isle02");

        Assert.True(ModalMissionPopupDialog.GetResourceBoost("isle02") is { IsAvailable: true, IsAwarded: false });
        var loot = ModalMissionPopupDialog.FetchDialog()!.Host.Need("Grid: Resource 0").Need<UITextBlock>("TextBlock").Text;
        Assert.Matches(@"^[\d,]+ \(\+[\d,]+\)$", loot);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("isle01", false)] // it has only gold
    [InlineData("isle02", true)]
    public void Who_has_no_room_for_an_islands_loot_is_not_offered_more_of_it_for_a_clip(string island, bool offered)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Grant(["commodityGold:9000000"]);
        }).OnTheMap();
        game.OpenPopup(island);

        Assert.Equal((true, offered), (game.Driver.Sees("Button: Attack"), game.Driver.Sees("Button: Ad")));
    }

    [Fact]
    public void A_clip_is_recommended_until_it_has_been_watched()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Explorer(player);
            player.MissionStat("isle02").BeginStage(1);
        }).OnTheMap();
        game.OpenPopup("isle02");
        Assert.True(game.Driver.Sees("TextBlock: Description2"));

        game.Edit(player => player.EarnByClip(Commodities.LootClip));
        game.Driver.Wait(0.5f);
        Assert.False(game.Driver.Sees("TextBlock: Description2"));
    }

    [Fact]
    public void After_a_raid_the_way_back_from_another_screen_leads_to_the_map()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.StartMission("isle01");
        game.WinRaid();
        game.LeaveResults();
        game.WaitForScreen(MenuModes.Archipelago);

        MenuController.TransitionToMode(MenuModes.Options);
        game.WaitForScreen(MenuModes.Options);
        game.Run("wait 1\nback");
        game.WaitForScreen(MenuModes.Archipelago);
    }

    [Fact]
    public void The_map_comes_up_with_the_island_in_the_middle_whose_popup_is_to_open()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        MenuMode_Archipelago.Open(new Destination.Island("ladC"));
        var map = MenuController.Instance.RawLogicMode<MenuMode_Archipelago>()!;
        game.WaitUntil(() => map.TransitionInActive, "the map");
        var x = MenuController.GetMap3DCamera()!.Transform.Position.X;

        game.Driver.WaitFor("Button: CloseDialog");
        Assert.Equal(x, MenuController.GetMap3DCamera()!.Transform.Position.X, tolerance: 0.01f);
    }

    [Fact]
    public void What_the_map_is_asked_for_while_it_closes_does_not_open_at_the_next_visit()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        MenuController.TransitionToMode(MenuModes.MainMenu);
        MenuMode_Archipelago.Open(new Destination.Island("isle01"));
        game.WaitForScreen(MenuModes.MainMenu);

        Assert.False(MenuMode_Archipelago.ShowsIsland);
    }

    [Fact]
    public void Another_stage_of_a_ladder_can_be_viewed_but_not_attacked()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        game.OpenPopup("ladA");
        game.Driver.Wait(1.5f);

        game.Run("""
            tap "Button: Stage 2"
            tap "Button: Attack"
            wait 1.5
            """);
        Assert.Null(MissionManager.ActiveMissionInstance);
        string[] yields = ["Grid: Resource 0", "Grid: ChanceToWin"];
        Assert.All(yields, name => Assert.True(SceneObject.Named(name)!.Get<UIElement>()!.GetIsVisibleInHierarchy()));

        game.Driver.Tap("UI Small Squad Card");
        game.WaitUntil(ModalFullCardDialog.IsActive, "the prize");
        Assert.Equal("You may win", ModalFullCardDialog.FetchDialog()!.Host.Need<UITextBlock>("TextBlock: Caption").Text);
        game.Driver.Tap("Button: Close");

        game.Driver.Tap("Button: Stage 1");
        game.Attack();
    }

    [Fact]
    public void A_stage_that_is_won_shows_somebody_of_its_pack_whom_the_player_has()
    {
        const string Met = "squad0011_1_1";
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.MissionStat("ladA").BeginStage(1);
            player.Grant([Met]);
        });
        var ladder = MetaMissionsGlobalManager.Find("ladA")!;
        Assert.NotEqual(Met, ladder.GetDisplayReward(1)!.CardID);

        game.Edit(player => player.MissionStat("ladA").BeginStage(2));
        Assert.Equal(Met, ladder.GetDisplayReward(1)!.CardID);
    }

    [Fact]
    public void What_ends_or_falls_while_the_map_is_open_shows_at_once()
    {
        using var game = PlayedGame.Start(player =>
        {
            PlaneOwner(player, level: 1);
            player.Owns("buildingSearchPlane_1", upgradeLeft: TimeSpan.FromMinutes(5));
            player.Owns("buildingHQ_4", upgradeLeft: TimeSpan.FromMinutes(5));
            player.Add(new MetaCard
            {
                FID = MiscCards.Uncovered,
                X = [7],
                Y = [4],
                LastCollectTime = new(player.Now.AddHours(-11.8)),
            });
        }).OnTheMap();
        Assert.Equal((FlagsType.NeedPlane, "4"), (CellAt(3, 7).Flags, HomeLevel()));

        game.Run("skip 15m");
        game.Succeed(game.Profile.RequestPvPHeartBeat);
        game.Driver.Wait(0.5f);

        Assert.Equal((FlagsType.Available, "5"), (CellAt(3, 7).Flags, HomeLevel()));
        Assert.Single(SceneObject.All<UIPlotArchDrop>());
        Assert.Contains(SceneObject.All<UIPlotPVE>(), plot => plot.MissionUID == "ladB"); // for that headquarters
        Assert.Empty(game.Problems);

        static string HomeLevel() => SceneObject.Named("Plot:Home")!.Need<UITextBlock>("TextBlock:Level").Text;
    }

    [Fact]
    public void A_felled_boss_offers_nothing_until_the_next_weeks_comes_also_into_the_open_popup()
    {
        using var game = StartWhereBossMayBeRaided();
        game.Edit(player =>
        {
            var stat = player.MissionStat("boss1");
            stat.BeginStage(1);
            (stat.BossDamage, stat.KilledBoss) = (800_000, 1);
        });
        game.Driver.Wait(1);
        Assert.Equal(("Hex_Tick", false), Sign());
        game.OpenPopup("boss1");
        game.Driver.Wait(2);

        game.Run("skip 7d\nwait 2");

        Assert.Equal(("Hex_Base", true), Sign());
        var health = SceneObject.Named("Section: Raid Boss")!.Need<UIImage>("Image: ProgressBar").FillAmount;
        Assert.InRange(health, 0.8f, 1); // mates may have struck him
        game.Attack();
        Assert.Empty(game.Problems);

        static (string? Hex, bool OffersPrize) Sign()
        {
            var sign = SceneObject.Named("Plot:boss1")!;
            return (sign.Need<UIImage>("Image Outer Small").AtlasSprite, sign.Need<UIGrid>("Grid:Reward").GetIsVisibleInHierarchy());
        }
    }

    [Fact]
    public void A_squad_that_sets_out_against_last_weeks_wounded_boss_meets_the_new_one()
    {
        using var game = StartWhereBossMayBeRaided();
        game.Edit(player => player.MissionStat("boss1").BossDamage = 200_000);
        game.Inspect("boss1");
        Assert.Equal(
            "ISLANDINSPECTOR_LootBoss", SceneObject.Named("TextBlock:Loot")!.Get<UITextBlock>()!.TextManagerMessage);

        game.Run("skip 7d\ntap \"Button: Attack\"");

        game.WaitForMission();
        Assert.InRange(MissionManager.ActiveMissionInstance!.InitialBossHealth, 200_000, 250_000); // mates may have struck him
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_island_of_the_day_changes_its_mission_at_midnight()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        var yesterday = TodaysMission;
        game.Edit(player =>
        {
            var stat = player.MissionStat(yesterday);
            player.Data.Missions.Find(yesterday)!.BringIntoCycle(stat, player.Now);
            stat.Won = 2;
        });
        game.Driver.Wait(1);
        MenuMode_Archipelago.Open(new Destination.Island(yesterday));
        game.Driver.Wait(1);
        var tip = SceneObject.First<ModalToolTipDialog>()!.Host.Need<UITextBlock>("TextBlock: Message").Text;
        Assert.Contains("There is more to win here in", tip, StringComparison.Ordinal);

        game.Run("skip 24h\nwait 2");

        Assert.NotEqual(yesterday, TodaysMission);
        Assert.Contains(SceneObject.All<UIPlotPVE>(), plot => plot.MissionUID == TodaysMission);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Each_part_of_an_islands_sign_opens_that_island_and_not_what_lies_behind()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        game.OpenPopup(TodaysMission);
        var sign = SceneObject.All<UIPlotPVE>().First(plot => plot.MissionUID == TodaysMission).GetUIRoot()!.Host;

        foreach (var part in (string[])["IconButton", "Button:Action", "Button:Level", "Button:Remaining"])
        {
            game.Driver.Back();
            game.WaitUntil(() => ModalMissionPopupDialog.FetchDialog() == null, "the popup to close");
            game.Driver.TapAt(UILocator.Locate(sign.Need<UIButton>(part))!.Value.Center);
            game.Run("wait for \"Button: CloseDialog\"\nwait 0.3");
            Assert.Equal(TodaysMission, ModalMissionPopupDialog.FetchDialog()!.MissionUID);
        }

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_name_over_the_prize_of_the_island_before_it_opens_its_own_island()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor, options: PlayedGame.Sized(1280, 720)).OnTheMap();
        game.Run("wheel -5\nwait 2");
        var name = SceneObject.Named("Plot:isle01")!.Need<UIButton>("Button:Action");

        game.Driver.TapAt(name.Root!.ActiveCamera!.WorldToScreen(name.Transform.Position).XY);
        game.Driver.WaitFor("Button: CloseDialog");

        Assert.Equal("isle01", ModalMissionPopupDialog.FetchDialog()!.MissionUID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_prize_that_has_made_way_takes_no_touches()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        game.Run("wheel -10\nwait 2");

        var hidden = SceneObject.All<UIPlotPVE>().Where(plot => plot.MissionUID.Length > 0)
            .Select(plot => plot.GetUIRoot()!.Host)
            .Where(sign => sign.Need<UIGrid>("Grid: CircleLarge").Scale.X < 0.01f)
            .ToList();

        Assert.NotEmpty(hidden);
        Assert.All(hidden, sign => Assert.Null(UILocator.Locate(sign.Need<UIButton>("IconButton"))));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("isle12", "Opens with Town Hut level 6")] // and Brass Orchard is to be won
    [InlineData("isle08", "First win Parrot's Ledger")]
    [InlineData("boss1", "First join a cartel")]
    public void Who_is_led_to_an_island_that_opens_later_reads_what_it_takes(string mission, string expected)
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Captain(player);
                PreparedPlayers.UncoverSea(player);
            },
            pictures: true).OnTheMap();
        MenuMode_Archipelago.Open(new Destination.Island(mission));
        game.Run($"wait 1\nscreenshot map-opens-later-{mission}.png");

        var tip = SceneObject.First<ModalToolTipDialog>()!.Host.Need<UITextBlock>("TextBlock: Message");
        Assert.Equal(expected, tip.Text.TrimStart());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_is_led_to_a_hidden_island_reads_so_above_its_cloud_and_next_time_sees_the_sea()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true).OnTheMap();
        MenuMode_Archipelago.Open(new Destination.Island("isle15"));
        game.Run("wait 1\nscreenshot map-under-clouds.png");

        var tip = SceneObject.First<ModalToolTipDialog>()!.Host;
        Assert.EndsWith(TextManager.Msg("TOOLTIP_UnderClouds"), tip.Need<UITextBlock>("TextBlock: Message").Text);
        var (bubble, screen) = (tip.Need<UIElement>("Grid: Root"), UIManager.AspectCorrecUIReferenceSize.ToVector());
        Assert.Equal(screen.X / 2, bubble.OffsetXY.X + bubble.RenderSize.Width / 2, tolerance: 5);
        Assert.Equal(screen.Y / 2, bubble.OffsetXY.Y + bubble.RenderSize.Height, tolerance: 5);

        game.Driver.Tap("Button: Home");
        game.WaitForScreen(MenuModes.MainMenu);
        game.OnTheMap();
        AssertSeaInView();
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_lacks_medals_is_led_to_an_island_whose_guards_leave_them_and_which_says_so()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        var (red, green) = (Commodities.Medal(DamageElement.RED), Commodities.Medal(DamageElement.GREEN));
        MenuMode_Archipelago.Open(new Destination.Goods(red));
        game.Driver.Wait(1);

        var sheet = Assert.IsType<ModalMissionPopupDialogSingleCard>(ModalMissionPopupDialog.FetchDialog());
        Assert.True(sheet.IsOpen);
        Assert.Equal(UIElement.VisibilityType.Visible, sheet.Host.Need<UIImage>(red).Visibility);
        Assert.Equal(UIElement.VisibilityType.Collapsed, sheet.Host.Need<UIImage>(green).Visibility);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_lacks_medals_is_led_to_the_island_that_has_them_for_its_prize()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone).OnTheMap();
        MenuMode_Archipelago.Open(new Destination.Goods(Commodities.Medal(DamageElement.BLUE)));
        game.Driver.Wait(1);

        Assert.Equal("boot1", ModalMissionPopupDialog.FetchDialog()!.MissionUID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_lacks_goods_is_led_to_the_best_island_that_the_squad_is_made_for_and_not_into_a_defeat()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        Assert.InRange(LevelOfBest(Commodities.Gold), 11, 18); // the squad's members have level 18

        game.Driver.Back();
        game.Driver.Wait(1);
        game.Edit(player =>
        {
            foreach (var member in player.Context.Cards(CardTypes.Squad))
                member.FID = $"{member.FID.Split('_')[0]}_1_1";
        });
        Assert.Equal(3, LevelOfBest(Commodities.Elixir)); // no weaker island has any
        Assert.Empty(game.Problems);

        int LevelOfBest(string commodity)
        {
            MenuMode_Archipelago.Open(new Destination.Goods(commodity));
            game.Driver.Wait(1);
            return MetaMissionsGlobalManager.Find(ModalMissionPopupDialog.FetchDialog()!.MissionUID)!.Stages[0].SquadLevel;
        }
    }

    [Fact]
    public void Who_lacks_what_no_open_island_has_reads_so()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true).OnTheMap();
        MenuMode_Archipelago.Open(new Destination.Goods(Commodities.Elixir));
        game.Run("wait 1\nscreenshot map-no-elixir.png");

        var tip = SceneObject.First<ModalToolTipDialog>()!.Host.Need<UITextBlock>("TextBlock: Message");
        Assert.EndsWith(TextManager.Msg("TOOLTIP_NoIslandHasAny"), tip.Text);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_lacks_gold_is_not_led_to_a_boss_whom_others_must_fight()
    {
        using var game = StartAsNewMember();
        MenuMode_Archipelago.Open(new Destination.Goods(Commodities.Gold));
        game.Driver.Wait(1);

        Assert.NotEqual("boss1", ModalMissionPopupDialog.FetchDialog()!.MissionUID);
        Assert.Empty(game.Problems);
    }

    /// <summary>Not only clouds.</summary>
    static void AssertSeaInView()
    {
        var (middle, cells) = (MapMiddle, SceneObject.First<ArchGrid>()!.Cells);
        var known = cells.Where(cell => cell.Flags != FlagsType.NotAvailable);
        Assert.InRange(known.Min(cell => Vector3.Distance(middle, cell.Transform.Position)), 0, 3);
    }

    static List<Rect> Shown(string part) =>
    [
        .. SceneObject.All<UIGrid>(inactive: false).Where(grid => grid.Name == part && grid.GetIsVisibleInHierarchy())
            .Select(ScreenRoom.AreaOf).Where(box => box.Width > 1),
    ];

    static PlayedGame StartAsNewMember() => PlayedGame.Start(player =>
    {
        CartelSteps.Member(player);
        PreparedPlayers.UncoverSea(player);
    }).OnTheMap();

    static PlayedGame StartWhereBossMayBeRaided()
    {
        var game = StartAsNewMember();
        game.Run("skip 7d"); // who has just joined must wait
        return game;
    }

    static void Win(PlayerProfile player, IEnumerable<MetaMissionData> missions)
    {
        foreach (var won in missions)
        {
            var stat = player.MissionStat(won.Hash);
            stat.BeginStage(won.Stages.Count - 1);
            stat.Won = stat.TotalWon = 1;
        }
    }

    static void PlaneOwner(PlayerProfile player, int level)
    {
        PreparedPlayers.Captain(player);
        if (player.Cards.FirstOrDefault(card => card.FID.HasPrefix("buildingSearchPlane")) is { } plane)
            plane.FID = $"buildingSearchPlane_{level}";
        else
            player.Owns($"buildingSearchPlane_{level}");
        player.Holds(Commodities.Gold, 1000);
    }
}
