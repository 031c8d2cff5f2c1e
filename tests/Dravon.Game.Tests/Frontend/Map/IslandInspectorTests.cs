/*
 * Plays the game through an island's inspector and checks what the player sees and what is kept:
 * piers and routes, pins, building cards, camera, squad, and the way into a raid and back. Tests
 * start a PlayedGame from a prepared player, go to the sea map, open an island and then act
 * through scripted steps, Driver taps or direct calls. Results are read from scene objects and
 * from the game's singletons, so the starting values a test compares against must be read before
 * the step that changes them. Where Problems is asserted empty, it comes after the last step, so
 * that it covers the whole play.
 */
using Dravon.Server;
using static Dravon.Game.Tests.SeaMapSteps;

namespace Dravon.Game.Tests;

public sealed class IslandInspectorTests
{
    /// <summary>
    /// Looked up anew at each use, so it still works after a restart. The range on an array makes a
    /// new array, so a boat kept from earlier doesn't change with the card. Fewer than four
    /// assigned places would throw.
    /// </summary>
    static MetaID[] Boat => ProfileManager.Instance.FindCard(MissionManager.Instance.BarracksIID)!.AssignedIIDs![..4];

    /// <summary>
    /// Single also serves as a check: it throws when no info grid is visible or when two are. The
    /// area is measured at each call, so call it again after the camera has moved.
    /// </summary>
    static Rect Card() => ScreenRoom.AreaOf(
        SceneObject.All<UIGrid>(inactive: false).Single(grid => grid.Name == "Grid:Info" && grid.GetIsVisibleInHierarchy()));

    [Fact]
    public void Another_pier_changes_route_pins_and_loot()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        game.Inspect("isle03");
        game.Run("""
            tap "Button: MapPinToggle"
            tap "Button: Pier Info Tab"
            wait 1
            """);
        // ToList keeps a copy of the route, so the later comparison can't be between a list and
        // itself.
        var (route, gold, pins) =
            (LevelBuilder.Instance.Route!.CurrentRoute!.Route.ToList(), TextOf("TextBlock:AmountGold"), Pins());
        // Without pins here, the last comparison would pass as soon as the other pier showed some,
        // which wouldn't prove that they moved.
        Assert.NotEmpty(pins);

        var other = SceneObject.All<UIIndexer>(inactive: false).First(pier => pier != Inspector.SelectedPier);
        // The button's name carries the raw index, not the PierID, hence the conversion.
        game.Driver.Tap($"Button: Pier {LevelBuilder.Instance.PierRawIndex(other.PierID)}");
        game.Driver.Wait(1);

        Assert.Equal(other, Inspector.SelectedPier);
        // xUnit compares collections element by element, so a new list with the same stops would
        // count as equal and fail here.
        Assert.NotEqual(route, LevelBuilder.Instance.Route.CurrentRoute!.Route);
        Assert.NotEqual(gold, TextOf("TextBlock:AmountGold"));
        Assert.NotEqual(pins, Pins());

        // The second way to choose a pier is a tap on its collider in the scene instead of its
        // button. It has to differ from the pier just chosen, or the tap would prove nothing.
        var first = SceneObject.All<UIIndexer>(inactive: false).First(pier => pier != other);
        game.TapAt(first.Host.Below<Collider>()!.Bounds.Center);
        game.Driver.Wait(0.2f);
        Assert.Equal(first, Inspector.SelectedPier);
        Assert.Empty(game.Problems);

        static List<GridLocation> Pins() =>
            [.. SceneObject.All<MapPin>(inactive: false).Select(pin => pin.GetOwnerCell()!.Location)];
    }

    [Fact]
    public void The_loot_of_six_piers_keeps_within_their_cards()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Veteran).OnTheMap();
        SquadBuilderHelper.TransitionToSquadBuilderOrStart(MetaConstsManager.MetaConsts.MissionUID_pvpEnemy);
        game.WaitForIsland();
        game.Run("tap \"Button: Pier Info Tab\"\nwait 1");

        // Piers 0 to 4 are checked; 5 is the sixth, left out.
        for (var pier = 0; pier < 5; pier++) // the last is selected, and has more room
        {
            var card = SceneObject.Named($"Button: Pier {pier}")!;
            var gold = card.Need<UITextBlock>("TextBlock: R1");
            // Makes sure that the amount is a long one, such as 12.5k; a short text would fit in
            // the card without testing its width.
            Assert.Matches(@"^\d\d\.\dk$", gold.Text);
            Assert.InRange(ScreenRoom.AreaOf(gold).XMax, 0, ScreenRoom.AreaOf(card.Need<UIBorder>("Border")).XMax);
        }
    }

    [Fact]
    public void Pins_stand_on_every_building_that_the_raid_stops_at()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        game.Inspect("isle12");
        game.Driver.Tap("Button: MapPinToggle");
        game.Driver.Wait(1);
        // Read before the attack, while the inspector's pins still stand. As sets, the two sides
        // ignore order, and a building attacked from several stops counts once.
        var pinned = SceneObject.All<MapPin>(inactive: false).Select(pin => pin.GetOwnerCell()!.Location).ToHashSet();

        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        var fought = LevelBuilder.Instance.RouteSections!.SelectMany(stop => stop.AttackInfo)
            .Select(attack => attack.BuildingLocation).ToHashSet();
        Assert.Equal(fought, pinned);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_island_and_those_around_it_have_the_theme_of_its_plot()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        game.Inspect("isle16");

        Assert.Equal("ICE", ThemeManager.Instance.CurrentTheme());

        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        var horizon = SceneObject.All<DressingRef>(inactive: false);
        // Assert.All passes on an empty collection, so this line is what proves that there are
        // islands around to look at.
        Assert.NotEmpty(horizon);
        Assert.All(horizon, isle => Assert.Contains("_ice", isle.DressingGO!.Get<MeshHolder>()!.Mesh!.Name));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_mouse_moves_the_camera_but_not_off_the_island()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        game.Inspect("isle01");
        var (start, heading) = (MapEye.Position, MapEye.EulerAngles.Y);

        game.Run("wheel 4\nwait 1");
        // Wheeling in must bring the eye down by more than 5.
        Assert.True(MapEye.Position.Y < start.Y - 5);
        game.Run("twist 60\nwait 1");
        // The script asks for 60 degrees; 45 to 65 in either direction is accepted, since only the
        // size of the turn is compared.
        Assert.InRange(MathF.Abs(Maths.DeltaAngle(heading, MapEye.EulerAngles.Y)), 45, 65);

        // Ten drags the same way, each over 0.8 of the width, ask for eight widths in all, far
        // more than the limit below lets the camera go.
        for (var drag = 0; drag < 10; drag++)
            game.Run("drag 0.1 0.5 to 0.9 0.5");
        Assert.True(Vector3.Distance(MapEye.Position, new(6.72f, 46.5f, -140.9f)) < 220);
    }

    [Fact]
    public void An_island_that_is_turned_stays_above_the_cards()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, options: PlayedGame.Sized(1280, 720)).OnTheMap();
        game.Inspect("isle14");
        Assert.True(LevelBuilder.Instance.GetIslandCentreRadius(out _, out _, out _, out _, out var coast));
        // Both are taken before the turn. Foot uses the coast points found above, and only the
        // camera moves between the two measurements.
        var (eye, foot) = (MapEye.Position, Foot());

        // The right button has to stay down during the move, because the turn is a drag; it is
        // released only afterwards.
        game.Driver.Press(0.2f, 0.7f, MouseButton.Right);
        game.Run("move to 0.76 0.7 in 0.5"); // half a turn
        game.Driver.Release();
        game.Driver.Wait(1);

        // Proves that the camera really went round. If it had stood still, the check of the foot
        // would pass by itself.
        Assert.True(Vector3.Distance(eye, MapEye.Position) > 100);
        Assert.InRange(Foot(), foot - 10, foot + 10);

        // Screen height grows upwards, so the smallest Y is the coast's lowest point in the
        // picture, the one nearest the cards.
        float Foot() => coast.Min(point => MenuController.GetMap3DCamera()!.WorldToScreen(point).Y);
    }

    [Fact]
    public void The_whole_island_and_its_buildings_cards_stay_in_sight_while_the_window_is_drawn_narrower()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, options: PlayedGame.Sized(1280, 720)).OnTheMap();
        game.Inspect("isle14");

        // The height stays at 720 while the width shrinks in steps with a short wait after each,
        // so the camera has to follow a window in motion and not just one jump.
        foreach (var width in (int[])[1000, 760, 560, 405])
        {
            game.Loop.Resize(width, 720);
            game.Driver.Wait(0.1f);
        }

        // Gives the camera time to settle after the last width before anything is measured.
        game.Driver.Wait(2);
        Assert.True(LevelBuilder.Instance.GetIslandCentreRadius(out _, out _, out _, out _, out var coast));
        Assert.All(
            coast, point => Assert.InRange(MenuController.GetMap3DCamera()!.WorldToScreen(point).X, 0, Window.Width));

        var buildings = SceneObject.All<BuildingController>(inactive: false)
            .Select(building => MenuController.GetMap3DCamera()!.WorldToViewport(building.Transform.Position)).ToList();
        // The leftmost and rightmost buildings are the ones whose cards are likeliest to cross an
        // edge. The rightmost comes last, so its card is the one still open after the loop.
        foreach (var outermost in (Vector3[])[buildings.MinBy(seen => seen.X), buildings.MaxBy(seen => seen.X)])
        {
            game.Driver.Tap(outermost.X, outermost.Y);
            game.Driver.Wait(1);
            // Card areas are in the interface's reference units, not window pixels, so the limit
            // is the reference width. One unit of tolerance is left at either side.
            Assert.True(Card().X > -1 && Card().XMax < UIManager.AspectCorrecUIReferenceSize.Width + 1, $"{Card()}");
        }

        // Out of the picture it would lie over other buildings.
        game.Run("wheel 8\nwait 1\ndrag 0.1 0.5 to 0.9 0.5\ndrag 0.1 0.5 to 0.9 0.5\nwait 1");
        // The drags to the right push the rightmost building out of the picture, and its card must
        // go with it: even the card's left edge lies beyond the right border.
        Assert.True(Card().X > UIManager.AspectCorrecUIReferenceSize.Width, $"{Card()}");
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(1280, 720, 5)]
    [InlineData(540, 960, 8)]
    public void A_buildings_card_stays_below_the_windows_top_until_the_building_has_left_there(int width, int height, int zoom)
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, options: PlayedGame.Sized(width, height)).OnTheMap();
        game.Inspect("isle14");
        game.Run("tap \"Button: MapPinToggle\"\nwait 2");
        // Only buildings that can show stats are candidates, since a tap must open a card. The
        // greatest viewport height is the one nearest the window's top.
        var farthest = SceneObject.All<BuildingController>(inactive: false)
            .Where(building => building.GetBuildingCardDefinition()!.CanDisplayBuildingStats())
            .MaxBy(building => Height(building.Transform.Position))!;
        game.TapAt(farthest.Transform.Position);

        game.Run($"wheel {zoom}\nwait 1");
        // Checks the setting itself: the building is still in the picture, but the top over its
        // pin is already out. A card that simply followed that top would be cut off.
        Assert.True(Height(farthest.Transform.Position) < 1 && Height(MapPin.TopOver(farthest)) > 1);
        // Card areas count downwards from the top, unlike viewport heights, so a Y near 0 means
        // that the card is held at the upper edge.
        Assert.InRange(Card().Y, -1, 100);

        game.Run("drag 0.5 0.2 to 0.5 0.7\nwait 1\ndrag 0.5 0.2 to 0.5 0.7\nwait 1");
        // Now the building itself is above the window (height over 1), and the card has to be
        // wholly out as well: its lower edge is negative.
        Assert.True(Height(farthest.Transform.Position) > 1 && Card().YMax < 0, $"{Card()}");

        static float Height(Vector3 place) => MenuController.GetMap3DCamera()!.WorldToViewport(place).Y;
    }

    [Fact]
    public void A_raid_shows_its_own_island_also_after_a_visit_that_a_restart_cut_off()
    {
        // Filled by the callback below, which has to run within Start, before the visit uses the
        // ID.
        Captain host = null!;
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            host = player.World.Captains[0];
        });
        var old = MenuController.Instance;
        MenuMode_IslandInspector.ShowIslandForPlayer(host.ID, -1, -1);
        ServerErrorHandler.ForceRestart();
        // The variable is never set again, so this can only come true through the type's own
        // equality, which must report the exited controller as null.
        game.WaitUntil(() => old == null, "the exit", seconds: 10);
        game.WaitForFrontEnd();

        game.OnTheMap().Inspect("isle01");
        Assert.False(MenuMode_IslandInspector.IsShowingIslandForPlayer());
    }

    [Fact]
    public void Nobody_lands_on_a_stage_that_a_new_town_hut_has_replaced_meanwhile()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.MissionStat("isle01").BeginStage(2);
            player.MissionStat("isle01").Won = 1;
        }).OnTheMap();
        game.Inspect("isle01");

        // Edited on the server only after the island was opened, so the client still offers the
        // stage it knew when the player presses Attack.
        game.Server.Edit(game.Profile.GetUID(), player => player.FindByFID("buildingHQ_4")!.FID = "buildingHQ_10");
        game.Run("skip 2m\ntap \"Button: Attack\"\nwait 2");

        Assert.Equal("No landing", ModalGenericDialog.FetchDialog()!.Host.TextOf("TextBlock:Title"));
        // The refusal also brings the profile up to date: the stage now reads 3, though stage 2
        // was begun in the setup.
        Assert.Equal(3, game.Profile.GetMissionStat("isle01")!.Stage);
    }

    [Fact]
    public void A_swapped_member_is_stored_also_when_the_player_turns_back()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        game.Inspect("isle01");
        var before = Boat;

        game.Run("""
            tap "Squad Card"
            wait 1
            """);
        // Picks the third button that lies in a scrolling list and has a border scaler. Those
        // without a place on the screen are dropped first, and ElementAt throws if fewer than
        // three are left.
        var tile = SceneObject.All<UIButton>(inactive: false)
            .Where(button => button.Host.Above<UIScrollViewer>() != null && button.Get<XUIBorderScaler>() != null)
            .Select(UILocator.Locate).Where(place => place != null).ElementAt(2)!.Value.Center;
        game.Driver.TapAt(tile);
        game.Run("""
            wait 0.5
            tap "Button: Map"
            """);
        game.WaitForScreen(MenuModes.Archipelago);

        // The restart makes the boat come from what was stored, not from what the screen left in
        // memory.
        game.Restart();
        game.OnTheMap().Inspect("isle01");
        Assert.NotEqual(before[0], Boat[0]);
        // An emptied place would also differ from the former member, so the new one must be valid
        // too.
        Assert.True(Boat[0].Valid);
        // The new member may sit in just one of the four places; a swap that left a second copy
        // would fail here.
        Assert.Single(Boat, Boat[0]);
    }

    [Fact]
    public void A_promotion_that_ends_before_the_raid_shows_in_the_boat()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            var member = player.Find(player.Cards.First(card => card.FID.HasPrefix("barrackSquadGull")).AssignedIIDs![0])!;
            // The rank has to be set before the upgrade starts, so that the card shows 2 now and 3
            // once it ends.
            member.FID = $"{FriendlyIDs.Base(member.FID)}_2_10";
            player.StartUpgrade(member, TimeSpan.FromMinutes(10));
        }).OnTheMap();
        game.Inspect("isle01");
        Assert.Equal("2", Rank());

        // Eleven minutes outlast the ten of the upgrade. The inspector stays open meanwhile, so
        // the card must refresh by itself.
        game.Run("skip 11m\nwait 1");

        Assert.Equal("3", Rank());
        Assert.Empty(game.Problems);

        static string Rank() => SceneObject.Named("Grid: Card 0")!.Need<UITextBlock>("TextBlock: Rank").Text;
    }

    [Fact]
    public void An_empty_boat_and_a_forbidden_squad_are_explained()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        // The requirement is written into the mission's first stage before the island is opened,
        // so that the inspector shows it from the start.
        MetaMissionsGlobalManager.Find("isle01")!.Stages[0].SquadReq = ["barrackRank>=6"];
        game.Inspect("isle01");
        Assert.True(game.Driver.Sees("Grid: Requirements"));

        game.Run("tap \"Button: Attack\"\nwait 0.5");
        Assert.True(Says("This island asks for"));

        // An empty bank that was only looked at gives way to the manned one, which may not go all the same.
        game.Run("""
            back
            wait 0.5
            tap "Button: Squad Select"
            tap "Button: Attack"
            wait 0.5
            """);
        Assert.True(Says("This island asks for"));

        game.Run("back\nwait 0.5");
        // Empties the boat of every barrack, so that no other bank can step in, and then opens the
        // island again.
        game.OnTheMap().Edit(player =>
            Array.ForEach(player.Context.Cards(CardTypes.Barrack), boat => boat.AssignedIIDs = []));
        game.Inspect("isle01");
        game.Run("tap \"Button: Attack\"\nwait 0.5");
        Assert.True(Says("Nobody is in the boat"));
        // The refused attack must leave the player where he was.
        Assert.Equal(MenuModes.IslandInspector, MenuController.GetMode());

        static bool Says(string words) =>
            SceneObject.All<UITextBlock>(inactive: false).Any(text => text.Text.Contains(words));
    }

    [Fact]
    public void Beside_an_empty_bank_nothing_speaks_against_the_manned_one_that_sails()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        MetaMissionsGlobalManager.Find("isle01")!.Stages[0].SquadReq = ["barrackRank>=1"];
        game.Inspect("isle01");

        game.Run("tap \"Button: Pier Info Tab\"\nwait 0.5\ntap \"Button: Squad Select\"");

        // Neither sign of a refusal may show: no grid of requirements and no tint on the attack
        // icon.
        Assert.False(game.Driver.Sees("Grid: Requirements"));
        Assert.Equal(Colour.White, SceneObject.Named("Button: Attack")!.Need<UIImage>("Image:Icon").VertexColour);
    }

    [Fact]
    public void Who_goes_from_an_island_to_the_squad_finds_its_members_on_their_stages()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            // With nobody aboard, Attack opens a dialog instead of a raid, and its action button
            // is the way to the squad.
            Array.ForEach(player.Context.Cards(CardTypes.Barrack), boat => boat.AssignedIIDs = []);
        }).OnTheMap();
        game.Inspect("isle01");
        game.Run("tap \"Button: Attack\"\nwait 0.5\ntap \"Button: Action\"");
        game.WaitForScreen(MenuModes.Squad);

        Assert.True(MemberStage.ShowsMember(game));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("isle01")]
    [InlineData("pvpBaseTest")]
    public void The_raid_loads_on_the_chosen_route_and_the_player_comes_back(string missionUID)
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        // The second visit finds whatever the first raid left behind.
        for (var visit = 0; visit < 2; visit++)
        {
            MenuController.Instance.ShowAttackDialog(missionUID, null);
            game.Driver.Wait(0.5f);
            game.Attack();
            // Kept now, because it is compared with the route once the mission has replaced the
            // inspector.
            var pier = Inspector.SelectedPier!.PierID;
            // Reward stats are expected for isle01 and must be missing for pvpBaseTest.
            Assert.Equal(missionUID != "pvpBaseTest", game.Driver.Sees("Grid: Reward Stats"));
            MenuMode_Archipelago.ReturnTo(new Destination.Island("ladA"));

            game.Driver.Tap("Button: Attack");
            game.WaitForMission();
            Assert.False(MenuMode_Archipelago.ShowsIsland);
            Assert.Equal(missionUID, MissionManager.ActiveMissionInstance!.MissionUID);
            Assert.Equal(pier, LevelBuilder.Instance.Route!.CurrentRoute!.PierID);

            LevelController.QuitGame();
            // An open front end isn't enough: the next steps tap, so input must be free as well.
            game.WaitUntil(() => PlayedGame.FrontEndIsOpen && MenuController.IsFreeForInput, "the way back");
            Assert.True(MissionManager.PreviousMissionInstance!.RewardsDisplayed);
            game.OnTheMap();
        }

        game.Driver.Tap("Button: Home");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.WaitFor("Building:HQ");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_resource_base_gets_its_card_and_can_be_attacked_and_left()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer).OnTheMap();
        var rBase = ProfileManager.Instance.RBaseCards[0];

        for (var visit = 0; visit < 2; visit++)
        {
            // Calls the plot's release handler directly, with no pointer event, so the plot
            // needn't be in the picture. Its root is found by the name built from the base's FID.
            SceneObject.All<UIPlotRBase>().Single(plot => plot.GetUIRoot()!.Name == $"Plot:{rBase.FID}")
                .OnRelease(null);
            game.WaitForIsland();
            Assert.True(RBaseManager.Instance.AttackingRBase && game.Driver.Sees("Grid: Player Info Panel"));

            game.Driver.Back();
            game.WaitForScreen(MenuModes.Archipelago);
        }

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_island_that_is_left_half_built_leaves_nothing_behind()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        var atHome = Buildings().Length;
        game.OpenPopup("isle01");
        (GameLoop.EvensSteps, Packaged.LoadBudget) = (true, 0); // each part gets a step of its own
        game.Driver.Tap("Button: Attack");
        // Waits for the mode and a first building together, which is the moment when the island
        // has begun to be built.
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.IslandInspector && Buildings().Length > 0, "a building");
        game.Loop.Step(4);
        // Confirms that the island is unfinished; otherwise leaving it would test nothing special.
        Assert.False(Inspector.IslandValid);

        MenuController.TransitionToMode(MenuModes.Archipelago);
        game.WaitForScreen(MenuModes.Archipelago);
        Assert.Empty(Buildings());

        game.Driver.Tap("Button: Home");
        game.WaitForScreen(MenuModes.MainMenu);
        game.Driver.WaitFor("Building:HQ");
        // The count after the way home must equal the one taken at the start, so no building is
        // missing or doubled.
        Assert.Equal(atHome, Buildings().Length);
        Assert.Empty(game.Problems);

        static BuildingController[] Buildings() => SceneObject.All<BuildingController>();
    }

    [Fact]
    public void A_second_attack_while_one_is_prepared_is_ignored()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();

        SquadBuilderHelper.TransitionToSquadBuilderOrStart("isle01");
        // Follows without any wait, so it arrives while the first is being prepared. The first one
        // wins.
        SquadBuilderHelper.TransitionToSquadBuilderOrStart("isle02");
        game.WaitForIsland();

        Assert.Equal("isle01", MissionManager.ActiveMissionInstance!.MissionUID);
    }

    [Fact]
    public void A_start_that_the_server_turns_down_loads_no_raid()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain).OnTheMap();
        SquadBuilderHelper.TransitionToSquadBuilderOrStart("isle14"); // still locked
        game.WaitForIsland();

        game.Run("""
            tap "Button: Attack"
            wait for "UIRoot:GenericDialog"
            wait 0.3
            back
            """);

        // Closing the dialog leads back to the sea map, which a loading raid would not.
        game.WaitForScreen(MenuModes.Archipelago);
    }
}
