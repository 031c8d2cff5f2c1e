using Dravon.Server;
using static Dravon.Game.Tests.HomeScreen;

namespace Dravon.Game.Tests;

/// <summary>Building, upgrading, clearing and moving, with nothing but the mouse.</summary>
public sealed class IslandWorkTests
{
    const string Gold = Commodities.Gold, Gem = Commodities.Gem;

    [Fact]
    public void A_mine_is_built_collected_upgraded_and_finished_for_the_prices_shown()
    {
        using var game = PlayedGame.Start(
            player => player.Holds(Gold, 1000).Owns("buildingHQ_3", instead: "buildingHQ_1"), pictures: true);
        var mines = game.Player.CountResources("buildingGoldMine_0", true, true);

        Pick(game, "Economy", "buildingGoldMine_0", "build-menu.png");
        game.Run("wait 1\nscreenshot build-placing.png\ntap \"Button:OK\"\nwait for \"Button:FinishNow\"\nwait 1.5");
        game.Run("screenshot build-ring.png");
        var id = UIGame.SelectedCard!.IID;
        Assert.Equal(937, game.Player.Commodity(Gold));
        Assert.Equal(ResourceItem.Mode.Upgrading, Label(game, id).GetMode());

        game.Run("wait for \"Button:Upgrade\"\nback\nwait 3\nskip 30m\nwait 3\nscreenshot build-bubble.png");
        TapCell(game, game.Player.FindCard(id)!.Location);
        game.Run("wait 0.4\nscreenshot build-collect.png\nwait 3");
        var gold = game.Player.Commodity(Gold);
        Assert.True(gold > 937);

        TapCell(game, game.Player.FindCard(id)!.Location);
        game.Run("wait 0.6\ntap \"Button:Upgrade\"\nwait 1\nscreenshot build-upgrade.png");
        Assert.False(game.Driver.Sees("Button:Immediate")); // it would cost the same
        var price = Shown("DialogUpgrade", "Grid:Upgrade");
        game.Run("tap \"Button:Upgrade\"\nwait for \"Button:FinishNow\"\nwait 0.5\ntap \"Button:FinishNow\"\nwait 2");
        Assert.Equal(gold - price, game.Player.Commodity(Gold));

        TapCell(game, game.Player.FindCard(id)!.Location);
        game.Run("wait 0.6\ntap \"Button:Upgrade\"\nwait 1");
        game.Run("screenshot build-at-once.png");
        var atOnce = HomeScreen.Find<UIGrid>("DialogUpgrade", "Grid:Immediate").Host.AllBelow<UICommodityAmount>();
        var left = atOnce.Select(part => game.Player.Commodity(part.Commodity.Commodity) - part.Commodity.Amount).ToList();
        game.Run("tap \"Button:Immediate\"\nwait 2");
        Assert.Equal("buildingGoldMine_3", Cell(game, id).BuildingController!.BuildingCardFriendlyID);

        game.Restart();
        Assert.Equal("buildingGoldMine_3", game.Player.FindCard(id)!.FID);
        Assert.Equal(left, [game.Player.Commodity(Gold), game.Player.Commodity(Gem)]); // the gold in hand, gems for the rest
        Assert.Equal(mines + 1, game.Player.CountResources("buildingGoldMine_0", true, true));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void While_the_stores_are_full_a_mine_can_be_selected_and_its_sign_is_in_nobodys_way()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Give(Gold, 1_000_000);
        });
        game.Run("skip 2h\nwait 4");
        var mine = game.Building("buildingGoldMine");
        var top = LevelBuilder.Instance.GetGridCell(mine)!.Transform.Position + new Vector3(0, 4, 0);

        Assert.Equal(ResourceItem.Mode.Collect, Label(game, mine.IID).GetMode());
        Assert.True(UIGame.Instance.IsOpenAt(UIGame.Instance.Camera3D!.WorldToScreen(top).XY));
        TapCell(game, mine.Location);
        Assert.Equal(mine.IID, UIGame.SelectedCard?.IID);
    }

    [Fact]
    public void No_advice_lies_over_another_label()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Veteran);
        game.Run("skip 8h\nwait 5");

        var labels = SceneObject.All<UIElement>(inactive: false)
            .Where(label => label.Name is "Grid:Message" or "Button:Collect" or "Border:Upgrading"
                && label.Visibility == UIElement.VisibilityType.Visible)
            .Select(label => (IsAdvice: label.Name == "Grid:Message", Place: UIUtility.CalculateRenderRect2(label, uiSpace: false)))
            .ToList();

        Assert.Contains(labels, label => label.IsAdvice);
        Assert.DoesNotContain(labels, label => label.IsAdvice && labels.Any(other => other != label && other.Place.Overlaps(label.Place)));
    }

    [Theory]
    [InlineData("BUILDMESSAGE_TurretNoAmmo")]
    [InlineData("BUILDMESSAGE_StorageFull")]
    public void One_of_many_empty_guns_or_full_stores_says_so_and_a_picture_does_for_the_others(string message)
    {
        using var game = HomeScreen.Open(
            message == "BUILDMESSAGE_StorageFull" ? PreparedPlayers.Admiral : WithAmmo(0, PreparedPlayers.Governor));
        game.Run("wheel -6\nwait 5"); // from afar the signs lie closer

        var advice = SceneObject.All<UIElement>(inactive: false)
            .Where(label => label.Name == "Grid:Message" && label.Visibility == UIElement.VisibilityType.Visible)
            .Select(label => (
                Words: label.Host.Need<UITextBlock>("TextBlock:Message"),
                Picture: label.Host.Need<UIImage>("Image:Message"),
                Place: UIUtility.CalculateRenderRect2(label, uiSpace: false)))
            .ToLookup(label => label.Words.Text == TextManager.Msg(message));

        Assert.Single(advice[true], sign => sign.Words.GetIsVisibleInHierarchy());
        Assert.True(advice[true].Count(sign => sign.Picture.GetIsVisibleInHierarchy()) > 5);
        Assert.DoesNotContain(advice[false], other => advice[true].Any(sign => sign.Place.Overlaps(other.Place)));
    }

    [Fact]
    public void Advice_that_has_room_is_shown()
    {
        using var game = HomeScreen.Open(WithAmmo(13, PreparedPlayers.Captain));
        game.Run("skip 2h\nwait 5");

        var advice = SceneObject.All<UIElement>(inactive: false)
            .Where(label => label.Name == "Grid:Message").Select(label => label.Visibility).ToList();
        Assert.Contains(UIElement.VisibilityType.Visible, advice);
        Assert.DoesNotContain(UIElement.VisibilityType.Hidden, advice);
    }

    [Fact]
    public void No_bubble_hides_a_building_that_is_being_placed()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        game.Run("skip 2h\nwait 4");
        Assert.NotEqual(0, Bubbles());

        Pick(game, "Decoration", "buildingDecoFlag_0");
        game.Run("wait 0.5");
        Assert.Equal(0, Bubbles());

        game.Run("tap \"Button:Cancel\"\nwait 1");
        Assert.NotEqual(0, Bubbles());

        static int Bubbles() => SceneObject.All<UIButton>(inactive: false).Count(bubble =>
            bubble.Visibility == UIElement.VisibilityType.Visible && bubble.Host.Below<UITextBlock>("TextBlock:Waiting") != null);
    }

    [Fact]
    public void Guards_are_offered_a_place_on_a_path_although_others_are_nearer()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        Pick(game, "Economy", "buildingOilPump_0");
        game.Run("tap \"Button:OK\"\nwait 7\nback\nwait 1");

        Pick(game, "Defence", "buildingGuardKiln_0");

        Assert.NotNull(UIGame.Instance.SelectedGridCell!.GetRouteGroundCode());
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("tap \"Button:Cancel\"")]
    [InlineData("tap \"Button:Build\"\nwait 1\nback")]
    [InlineData("back")]
    public void A_cancelled_building_leaves_nothing(string cancel)
    {
        using var game = HomeScreen.Open();
        var (cards, gold) = (game.Player.Owned.Count, game.Player.Commodity(Gold));

        Pick(game, "Economy", "buildingGoldMine_0");
        var cell = UIGame.Instance.SelectedGridCell!;
        game.Run($"wait 1\n{cancel}\nwait 1");

        Assert.True(cell.BuildingObj == null && !UIGame.Instance.LockSelection && !UIBuildConfirmation.IsShowing());
        Assert.Equal((cards, gold), (game.Player.Owned.Count, game.Player.Commodity(Gold)));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("Button:OK", true)]
    [InlineData("Button:Cancel", false)]
    public void A_tap_on_free_ground_moves_the_building_that_is_being_placed_and_does_nothing_later(string button, bool stands)
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        Pick(game, "Decoration", "buildingDecoFlag_0");
        game.Run("wait 1");
        var (target, taken) = (FreeCell(UIGame.Instance.SelectedGridCell!), game.Building("buildingHQ").Location);

        TapCell(game, target.Location);
        game.Run("wait 1");
        Assert.False(game.Driver.Sees("Button:Attack")); // those that confirm may lie there
        TapCell(game, taken);
        game.Run($"wait 1\ntap \"{button}\"\nwait 1.5");

        Assert.Equal(stands, target.BuildingObj != null);
        Assert.Equal(stands, UIContextPanel.IsShowing());
        Assert.Equal(stands ? target : null, UIGame.Instance.SelectedGridCell);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void After_a_decoration_the_build_menu_opens_at_the_decorations_although_a_building_can_be_added()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        Pick(game, "Decoration", "buildingDecoFlag_0");
        game.Run("tap \"Button:OK\"\nwait 2\nback\nwait 1\ntap \"Button:Build\"\nwait 1");

        Assert.True(UIBuildNotificationManager.Instance.HasNotification());
        Assert.Equal(BuildingCardDefinition.BuildingTypeDecoration, UIBuildDialog.GetBuildingType());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void What_costs_many_gems_is_built_only_after_a_question()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        var gems = game.Player.Commodity(Gem);
        Pick(game, "Decoration", "buildingDecoSlide_0");

        game.Run("wait 1\ntap \"Button:OK\"\nwait for \"Button: Purchase\"\nwait 0.5\nback\nwait 1");
        Assert.Equal((gems, true), (game.Player.Commodity(Gem), UIBuildConfirmation.IsShowing()));

        game.Run("tap \"Button:OK\"\nwait for \"Button: Purchase\"\nwait 0.5\ntap \"Button: Purchase\"\nwait 2");
        Assert.Equal(gems - 60, game.Player.Commodity(Gem));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_lacks_gems_for_a_decoration_is_told_its_whole_price()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.Captain(player);
            player.Holds(Gem, 39);
        });
        Pick(game, "Decoration", "buildingDecoSlide_0");

        game.Run("wait 1\ntap \"Button:OK\"\nwait for \"UIRoot:GenericDialog\"");

        Assert.EndsWith(
            "Gems: you need 60 and have 39. The shop has more.",
            ModalGenericDialog.FetchDialog()!.Host.TextOf("TextBlock:Prompt"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Without_a_free_builder_one_is_hired_and_the_palm_is_cleared()
    {
        using var game = PlayedGame.Start(
            player => player.Holds(Gem, 500).Holds(Gold, 40).Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromHours(1)),
            pictures: true);
        game.Run("tap \"Placement:Palm\"\nwait 0.6\nscreenshot build-palm.png");
        var place = UIGame.Instance.SelectedGridCell!.Location;

        game.Run("tap \"Button:Remove\"\nwait 0.6\nscreenshot build-remove.png");
        Assert.Equal("20s", SceneObject.Named("DialogRemove")!.Need<UITextBlock>("TextBlock:Time").Text);

        game.Run("""
            tap "Button:Remove"
            wait 1.2
            screenshot build-builders.png
            tap "UI Purchase Button"
            wait 1
            """);
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Run("tap \"Button: Purchase\"\nwait 1");
        game.Run("screenshot build-shortfall.png\ntap \"Button: Purchase\"\nwait 1");
        game.Restart();
        Assert.True(LevelBuilder.Instance.GetGridCell(place)!.PlacementObj != null);
        game.Run("wait 23");

        Assert.True(LevelBuilder.Instance.GetGridCell(place)!.PlacementObj == null);
        Assert.Equal((2, 400 - MetaConstsManager.GoldToHard(60)), (game.Player.NumBuilders(), game.Player.Commodity(Gem)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Without_a_free_builder_one_is_hired_and_the_mine_is_begun()
    {
        using var game = HomeScreen.Open(
            player => player.Holds(Gem, 500).Holds(Gold, 1000).Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromHours(1)));
        Pick(game, "Economy", "buildingGoldMine_0");

        game.Run("tap \"Button:OK\"\nwait 1.2");
        Assert.Equal(1000, game.Player.Commodity(Gold));
        game.Run("tap \"UI Purchase Button\"\nwait 1");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Run("tap \"Button: Purchase\"\nwait 2");

        Assert.Equal((2, 1, 937), (
            game.Player.NumBuilders(), game.Player.CountResources("buildingGoldMine_0", true, true),
            game.Player.Commodity(Gold)));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_goes_where_it_is_dropped_unless_it_does_not_fit_and_raised_ground_stays()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        var mine = game.Building("buildingGoldVault");
        var home = mine.Location;
        game.Run("wait 1");
        var free = FreeCell(LevelBuilder.Instance.GetGridCell(home)!);
        var (target, height) = (free.Location, free.GetGroundHeight() + 1);

        TapCell(game, target);
        game.Run("wait 0.6\ntap \"Button:RaiseGround\"\nwait 0.6\nback\nwait 0.6");
        TapCell(game, home);
        game.Run("wait 0.6\nscreenshot build-selected.png");
        Drag(game, home, game.Building("buildingHQ").Location);
        Assert.True(Cell(game, mine.IID).Location == home && Cell(game, mine.IID).BuildingObj != null);

        Drag(game, home, target);
        game.Run("screenshot build-moved.png");
        Assert.True(free.BuildingObj != null && UIContextPanel.IsShowing());
        Assert.Equal(0, free.BuildingObj.Transform.LocalPosition.Length(), 0.01f);

        game.Restart();
        Assert.Equal((target, height), (Cell(game, mine.IID).Location, Cell(game, mine.IID).GetGroundHeight()));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_that_is_carried_out_of_the_window_lands_in_sight()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        var vault = game.Building("buildingGoldVault");
        var start = OnScreen(vault.Location);
        TapCell(game, vault.Location);
        game.Run("wait 0.6");

        game.Driver.Drag(start, start with { X = start.X < 0.5f ? 2 : -1 }, seconds: 0.6f);
        game.Run("wait 2");

        var place = OnScreen(Cell(game, vault.IID).Location);
        Assert.InRange(place.X, -0.1f, 1.1f);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_routes_lead_to_the_headquarters_wherever_it_goes()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        var headquarters = game.Building("buildingHQ");
        var home = headquarters.Location;
        game.Run("wait 1");
        var target = FreeCell(Cell(game, headquarters.IID), atLeast: 3).Location;

        TapCell(game, home);
        game.Run("wait 0.6");
        var building = Cell(game, headquarters.IID).BuildingObj!;
        game.Driver.Drag(OnScreen(home), OnScreen(target), seconds: 0.6f);
        List<float> heights = [];
        for (var step = 0; step < 72; step++)
        {
            game.Loop.Step();
            heights.Add(building.Transform.LocalPosition.Y);
        }

        Assert.Equal(heights.OrderDescending(), heights); // it comes down in one go
        AssertRoutesEndThere();

        game.Restart();
        AssertRoutesEndThere();
        Assert.Empty(game.Problems);

        void AssertRoutesEndThere()
        {
            Assert.Equal(target, Cell(game, headquarters.IID).Location);
            Assert.All(
                MissionManager.GetIslandCards()!.GetSegmentsUnlocked(),
                pier => Assert.Equal(target, LevelBuilder.Instance.Route!.GetPierInfoByID(pier)!.Route![^1]));
        }
    }

    [Fact]
    public void A_move_that_the_server_refuses_is_taken_back_and_the_island_loaded_anew()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        var vault = game.Building("buildingGoldVault");
        var home = Cell(game, vault.IID);
        game.Run("wait 1");
        var target = FreeCell(home);
        MetaCard? mine = null;
        game.Server.Edit(game.Profile.GetUID(), player =>
            mine = HomeScreen.Build(player, "buildingGoldMine_0", target.Column, target.Row));

        TapCell(game, home.Location);
        game.Run("wait 0.6");
        Drag(game, home.Location, target.Location);

        Assert.True(home.BuildingObj != null && target.BuildingObj == null);
        Assert.StartsWith(TextManager.Msg("SRVERR_BODY_GracefulFail"), Window.QuestionText);
        game.Run("tap \"Reload\"\nwait 1");
        game.WaitForFrontEnd();
        Assert.True(Cell(game, vault.IID).Location == home.Location && Cell(game, mine!.IID).BuildingObj != null);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_decoration_whose_removal_ends_while_the_player_is_at_the_map_is_gone_when_they_come_back()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            HomeScreen.Build(player, "buildingDecoFlag_1", 4, 11);
        });
        var flag = game.Building("buildingDecoFlag");
        var cell = Cell(game, flag.IID);
        game.Edit(player => player.StartUpgrade(player.Find(flag.IID)!, TimeSpan.FromMinutes(2)));
        game.Run("wait 2\ntap \"Button: Map\"");
        game.WaitForScreen(MenuModes.Archipelago);
        game.Run("wait 130");
        for (var command = 0; command < 2; command++)
            game.Succeed(done => game.Profile.RequestCollectCommodity([], done));

        game.Run("tap \"Button: Home\"");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 3");
        Assert.True(cell.BuildingObj == null);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_decorations_place_is_free_as_soon_as_its_removal_has_ended(bool isBuiltUponAtOnce)
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.StartUpgrade(HomeScreen.Build(player, "buildingDecoFlag_1", 4, 11), TimeSpan.FromSeconds(70));
        });
        var flag = game.Building("buildingDecoFlag").IID;

        // Nothing else makes the game speak to the server just then.
        game.WaitUntil(() => game.Player.FindCard(flag)!.FID == PlacementCardDefinition.Cleared, "the free place", 90);
        if (isBuiltUponAtOnce)
            game.Succeed(done => game.Profile.RequestStartBuilding("buildingDecoFlag", 4, 11, 0, done));

        Assert.Null(game.FindDisagreement());
    }

    [Fact]
    public void A_flag_that_is_finished_while_the_game_is_minimised_stands_when_it_is_restored()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        UIBuildDialog.ShowAndFocus(BuildingCardDefinition.BuildingTypeDecoration, "buildingDecoFlag");
        game.Run("wait 2.5\ntap \"PanelBuild : buildingDecoFlag_0\"\nwait for \"Button:OK\"\ntap \"Button:OK\"");
        game.WaitUntil(() => UIGame.SelectedCard?.UnderConstruction() == true, "the work");
        var id = UIGame.SelectedCard!.IID;

        game.Run("minimise\nskip 1m\nrestore\nwait 4");

        Assert.Equal("buildingDecoFlag_1", Cell(game, id).BuildingController!.BuildingCardFriendlyID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void New_land_waits_until_the_building_that_is_being_placed_has_its_place()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        game.Edit(player => player.Holds(Gold, 5000));
        Pick(game, "Decoration", "buildingDecoFlag_0");
        game.Run("wait 1");
        var start = UIGame.Instance.SelectedGridCell!;
        game.Edit(player => player.Holds(Commodities.LandDeed, 1));
        game.Run("wait 3");
        var target = FreeCell(start);
        Drag(game, start.Location, target.Location);
        Assert.True(target.BuildingObj != null);

        game.Run("tap \"Button:OK\"");
        game.WaitUntil(() => MapEditorManager.Instance.IsRevealingSegment, "the land", 10);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void New_land_waits_until_an_open_dialog_has_been_closed()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        ModalShopDialog.InvokeAsync();
        game.Run("wait 1");
        game.Edit(player => player.Holds(Commodities.LandDeed, 1));
        game.Run("wait 3");
        Assert.False(MapEditorManager.Instance.IsRevealingSegment);
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        MapEditorManager.Instance.MapEditor!.TryBuyIslandSegment(); // as in each step
        Assert.Equal(allocated, GC.GetAllocatedBytesForCurrentThread());

        game.Run("back");
        game.WaitUntil(() => MapEditorManager.Instance.IsRevealingSegment, "the land", 5);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void New_land_makes_way_for_the_build_menu_and_waits_while_it_is_open()
    {
        using var game = HomeScreen.Open(_ => { });
        var eye = HomeScreen.Eye.Position;
        game.Edit(player => player.Holds(Commodities.LandDeed, 1));
        game.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.Locked, "the reveal");
        game.Run("wait 1\ntap \"Button:Build\"\nwait 1.5");
        Assert.False(MapEditorManager.Instance.IsRevealingSegment);
        Assert.Equal(0, Vector3.Distance(eye, HomeScreen.Eye.Position), 0.1f);

        game.Edit(player => player.Holds(Commodities.LandDeed, 1));
        game.Run("wait 3");
        Assert.False(MapEditorManager.Instance.IsRevealingSegment);

        game.Run("back");
        game.WaitUntil(() => MapEditorManager.Instance.IsRevealingSegment, "the next land", 5);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_island_stays_in_the_picture_on_the_way_to_new_land_at_its_back_and_home_again()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            foreach (var nearer in HomeLand.OpeningOrder.Skip(1).SkipLast(1))
                player.Add(HomeLand.DeedOf(nearer));
        });
        game.Edit(player => player.Holds(Commodities.LandDeed, 1));
        game.WaitUntil(() => MapEditorManager.Instance.IsRevealingSegment, "the land", 10);
        var (hut, home) = (Cell(game, game.Building("buildingHQ").IID).Transform.Position, Eye.Position);
        var farthest = 0f;
        game.WaitUntil(
            () =>
            {
                var place = UIGame.Instance.Camera3D!.WorldToViewport(hut);
                Assert.True(place is { X: > 0.1f and < 0.9f, Y: > 0.1f and < 0.9f, Z: > 0 }, $"the hut is at {place}");
                farthest = MathF.Max(farthest, Vector3.Distance(Eye.Position, home));
                return !MapEditorManager.Instance.IsRevealingSegment && !CameraManager.Instance.CameraSettingsBlend;
            },
            "the way home", 30);
        Assert.True(farthest > 100, $"the way was only {farthest} m long");
    }

    [Fact]
    public void A_new_building_is_not_offered_behind_raised_ground()
    {
        using var game = HomeScreen.Open();
        var vault = CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>("buildingGoldMine_1")!;
        var hidden = Plot();
        var eye = UIGame.Instance.Camera3D!.Transform.Position;
        var before = hidden.Parent!.AllCells.Where(cell => cell.Location.DistanceTo(hidden.Location) == 1)
            .MinBy(cell => Vector3.DistanceSquared(cell.Transform.Position, eye))!;
        while (IsSeen(hidden))
            before.RaiseGroundHeight();

        Assert.True(IsSeen(Plot()));

        GridCell Plot() => UIBuildDialogBase.FindBuildingPlot(MissionManager.GetIslandCards()!, vault)!;

        bool IsSeen(GridCell cell) => cell.Parent!.GroundAlong(new Ray(eye, cell.Transform.Position - eye)) == cell;
    }

    [Fact]
    public void Dragging_from_raised_ground_paints_its_height()
    {
        using var game = HomeScreen.Open();
        var hut = game.Building("buildingGuard");
        var source = FreeCell(Cell(game, hut.IID));
        var painted = Enumerable.Range(0, Hex.Directions).Select(source.Location.GetNeighbour)
            .First(location => LevelBuilder.Instance.GetGridCell(location)!
                .IsLayoutValid(Cell(game, hut.IID), MissionManager.GetIslandCards(), null) && location != hut.Location);

        TapCell(game, source.Location);
        game.Run("wait 0.6\ntap \"Button:RaiseGround\"\nwait 0.6");
        var level = LevelBuilder.Instance.GetGridCell(painted)!.Transform.Position with { Y = source.Transform.Position.Y };
        game.Driver.Drag(OnScreen(source.Location), OnScreen(level), seconds: 0.6f);
        game.Driver.Wait(1);
        var height = source.GetGroundHeight();
        game.Restart();

        Assert.Equal(height, LevelBuilder.Instance.GetGridCell(painted)!.GetGroundHeight());
    }

    [Fact]
    public void Two_deeds_open_the_next_two_segments_and_give_the_view_back()
    {
        using var game = PlayedGame.Start(_ => { }, pictures: true);
        var eye = HomeScreen.Eye.Position;
        game.Edit(player => player.Holds(Commodities.LandDeed, 2));

        game.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.Locked, "the reveal");
        game.Run("wait 1.6\nscreenshot land-sinking.png\nwait 2\nscreenshot land-open.png");
        game.WaitUntil(() => !MapEditorManager.Instance.IsRevealingSegment, "its end");
        game.Run("wait 1.5");

        Assert.Equal([2, 3, 4], MissionManager.GetIslandCards()!.GetSegmentsUnlocked().Order());
        Assert.All(MissionManager.GetIslandCards()!.Placements, card => Assert.True(Cell(game, card.IID).PlacementObj != null));
        Assert.Equal(0, Vector3.Distance(eye, HomeScreen.Eye.Position), 0.1f);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Land_whose_owner_looks_away_at_once_opens_when_they_come_back()
    {
        using var game = PlayedGame.Start(player => player.Holds(Commodities.LandDeed, 1));
        game.WaitUntil(() => MapEditorManager.Instance.IsRevealingSegment, "the purchase");
        game.Run("tap \"Button: Map\"");
        game.WaitForScreen(MenuModes.Archipelago);
        game.Run("wait 3\ntap \"Button: Home\"");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 3");
        game.WaitUntil(() => !MapEditorManager.Instance.IsRevealingSegment, "the land");

        Assert.Equal([3, 4], MissionManager.GetIslandCards()!.GetSegmentsUnlocked().Order());
        Assert.False(LevelBuilder.Instance.IslandCover!.GetSegment(4)!.Active);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Gold_that_was_tapped_a_moment_ago_pays_for_the_next_order(bool forBuilding)
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            player.Holds(Gold, 0).Holds(Gem, 100);
        });
        game.Run("wait 1\nskip 12h\nwait 2");
        var vault = game.Building("buildingGoldVault");
        Assert.True(UIGame.Instance.ShowSelection(Cell(game, vault.IID)));
        game.Run("tap \"Button:Upgrade\"\nwait 0.6");
        UIContextPanel.LabelOf(game.Building("buildingGoldMine"))!
            .InvokeCollect();

        var paid = false;
        if (forBuilding)
            game.Run("tap \"Button:Upgrade\"\nwait 0.5");
        else
            XUIPurchaseButton.CheckPurchaseIsValid(new(Gold, 100), null!, _ => paid = true);
        game.Run("wait 0.5");

        Assert.False(ModalPurchaseResourceDialog.FetchDialog()!.IsOpen);
        Assert.Equal(forBuilding, game.Player.FindCard(vault.IID)!.UnderConstruction());
        Assert.Equal(!forBuilding, paid);
        Assert.Equal(100, game.Player.Commodity(Gem));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Gold_that_raiders_took_while_the_machine_slept_is_not_made_up_for_in_gems_unasked()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.Captain(player);
            foreach (var defence in player.Cards.Where(card => card.FID.HasPrefix("buildingGu")).ToList())
                player.Remove(defence);
            player.Seed(2); // the Town Hut alone could hold by luck
        });
        UIBuildDialog.ShowAndFocus(BuildingCardDefinition.BuildingTypeDecoration, "buildingDecoFlag");
        game.Run("wait 2.5\ntap \"PanelBuild : buildingDecoFlag_0\"\nwait for \"Button:OK\"");
        game.Edit(player => player.Holds(Gold, 810));
        var gems = game.Player.Commodity(Gem);

        game.Driver.AdjustClock(TimeSpan.FromHours(10));
        game.Run("tap \"Button:OK\"\nwait 1");

        Assert.True(ModalPurchaseResourceDialog.FetchDialog()!.IsOpen);
        Assert.Equal(gems, game.Player.Commodity(Gem));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_builds_on_a_full_island_is_told_that_there_is_no_room()
    {
        const int Side = 24;
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            var taken = player.Context.Cards(CardTypes.Building)
                .SelectMany(card => player.Context.Building(card)!.Footprint(new(card.Y![0], card.X![0]), card.A?[0] ?? 0))
                .ToHashSet();
            for (var place = 0; place < Side * Side; place++)
            {
                if (taken.Contains(new(place / Side, place % Side)))
                    continue;

                var flag = player.Add("buildingDecoFlag_1");
                (flag.X, flag.Y, flag.A, flag.G) = ([place % Side], [place / Side], [0], [0]);
            }
        });
        UIBuildDialog.ShowAndFocus(BuildingCardDefinition.BuildingTypeDecoration, "buildingDecoPond");
        game.Run("wait 2.5\ntap \"PanelBuild : buildingDecoPond_0\"\nwait 0.5");

        Assert.True(ModalToolTipDialog.IsBeingRead && UIBuildDialog.IsShowing());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Buttons_that_have_no_room_over_a_new_building_stand_below_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true, options: PlayedGame.Sized(1024, 640));
        UIBuildDialog.ShowAndFocus(BuildingCardDefinition.BuildingTypeDecoration, "buildingDecoFlag");
        game.Run("wait 2.5\ntap \"PanelBuild : buildingDecoFlag_0\"\nwait for \"Button:OK\"\nwait 1");
        var buttons = UIBuildConfirmation.GetOKButton()!.Parent!;
        for (var i = 0; i < 3; i++)
            game.Driver.Drag(new Vector2(0.85f, 0.3f), new Vector2(0.85f, 0.9f), seconds: 0.6f);

        game.Run("wait 1\nscreenshot build-pulled-up.png");
        var place = 1 - UIGame.Instance.Camera3D!.WorldToViewport(UIGame.Instance.SelectedGridCell!.Transform.Position).Y;
        Assert.InRange(buttons.OffsetY / buttons.Parent!.RenderSize.Height, place, place + 0.1f);
        game.Run("tap \"Button:OK\"\nwait for \"Button:Remove\"");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_price_of_finishing_falls_while_the_dialog_is_open_and_is_the_price_charged()
    {
        using var game = HomeScreen.Open(
            player => player.Holds(Gem, 50).Owns("buildingHQ_1", upgradeLeft: TimeSpan.FromMinutes(30)));
        game.Run("tap \"Building:HQ\"\nwait 0.6");
        UIFinishNowDialog.Show();
        int Price() => int.Parse(HomeScreen.Find<UITextBlock>("DialogFinishNow", "TextBlock:Amount").Text);

        game.Run("wait 0.6");
        var first = Price();
        game.Run("wait 200");
        var second = Price();
        game.Run("tap \"Button:FinishNow\"\nwait 2");

        Assert.True(second < first && !UIFinishNowDialog.IsShowing());
        Assert.Equal((2, 50 - second), (game.Player.GetHQLevel(), game.Player.Commodity(Gem)));
    }

    [Theory]
    [InlineData(2, false)] // its cards bring the first place, which is there from the start
    [InlineData(4, true)]
    public void The_Town_Hut_tells_of_the_land_and_the_place_for_a_gun_that_its_next_level_brings(int level, bool brings)
    {
        using var game = HomeScreen.Open(player => player.Owns($"buildingHQ_{level}", instead: "buildingHQ_1"));
        UIContextPanel.ShowUpgrade(HomeScreen.Cell(game, game.Building("buildingHQ").IID));
        game.Run("wait 1");

        var dialog = SceneObject.First<UIUpgradeDialog>()!.Host;
        Assert.Equal(brings, dialog.Need<UITextBlock>("TextBlock:TypeInfo").Text.Contains("Room for", StringComparison.Ordinal));
        Assert.Equal(brings, dialog.Need("UniformGrid:Unlocks").AllBelow<UIImage>()
            .Any(image => image.AtlasSprite == Commodities.LandDeed));
    }

    [Fact]
    public void Every_building_of_a_grown_island_has_its_panel_and_its_dialogs()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran, pictures: true);
        game.Run("wait 3\nscreenshot build-veteran.png");

        foreach (var card in game.Player.Cards(CardTypes.Building).DistinctBy(card => card.StrippedFID()))
        {
            // The first try may only collect.
            var cell = LevelBuilder.Instance.GetGridCell(card)!;
            Assert.True(UIGame.Instance.ShowSelection(cell) || UIGame.Instance.ShowSelection(cell));
            UIInfoDialog.Show();
            if (card.FID.HasPrefix("buildingHQ"))
                game.Run("wait 0.6\nscreenshot build-info.png");
            UIInfoDialog.Hide();
            game.Run("wait 0.2");
            UIUpgradeDialog.Show();
            if (card.FID.HasPrefix("buildingHQ"))
                game.Run("wait 0.6\nscreenshot build-unlocks.png");
            UIUpgradeDialog.Hide();
            game.Run("wait 0.2");
        }

        Assert.Empty(game.Problems);
    }

    /// <param name="ammo">In percent, in each gun.</param>
    static Action<PlayerProfile> WithAmmo(int ammo, Action<PlayerProfile> prepare) => player =>
    {
        prepare(player);
        foreach (var gun in player.Cards.Where(card => card.FID.HasPrefix("buildingGun")))
            gun.AssignedAmmos = [ammo];
    };

    static void Pick(PlayedGame game, string type, string building, string? picture = null)
    {
        game.Run($"tap \"Button:Build\"\nwait 0.7\ntap \"Button:{type}\"\nwait 1.2");
        if (picture != null)
            game.Driver.Screenshot(picture);
        game.Run($"tap \"PanelBuild : {building}\"\nwait for \"Button:OK\"");
    }

    static ResourceItem Label(PlayedGame game, MetaID id) => UIContextPanel.LabelOf(game.Player.FindCard(id))!;

    static int Shown(string dialog, string grid) =>
        HomeScreen.Find<UIGrid>(dialog, grid).Host.Below<UICommodityAmount>()!.Commodity.Amount;
}
