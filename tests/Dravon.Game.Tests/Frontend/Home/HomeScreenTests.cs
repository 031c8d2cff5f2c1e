/*
 * Plays the home screen in a running game and checks what a click selects, where the camera goes
 * and where the badge called Button:Fetch leads. Each test starts its own game, mostly from a
 * prepared player and often in a window of a set size, acts through the driver or a short script,
 * lets some time pass and then reads the state of UIGame and its neighbours. Two measures of the
 * screen are in use: the lookups of UIGame take pixels, the driver takes shares of the window. The
 * waits matter, because the camera and the signs need time to settle before they are compared.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class HomeScreenTests
{
    [Fact]
    public void A_new_player_comes_home_looks_around_and_leaves()
    {
        using var game = PlayedGame.Start(pictures: true);

        game.Run(File.ReadAllText(Path.Combine(Repository.Root, "tests", "content", "home-tour.txt")));
        // The tour must not have asked to quit by itself, or the check after the tap on the button
        // would prove nothing.
        Assert.False(Window.QuitAsked);
        game.Run("""tap "Button: Quit" """);

        Assert.True(Window.QuitAsked);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(540, 960, 12)]
    [InlineData(1920, 1080, 24)]
    public void A_click_of_a_trembling_hand_selects_what_it_was_on(int width, int height, float slip)
    {
        using var game = PlayedGame.Start(options: PlayedGame.Sized(width, height));
        game.Run("wait for \"Building:HQ\"\nwait 1");
        var start = HomeScreen.OnScreen(game.Building("buildingHQ").Location);
        // The slip is given in pixels and the driver counts in shares, so it is divided by the
        // width: 12 of 540 is about 0.022, 24 of 1920 is 0.0125. So short a drag must still count
        // as a click.
        game.Driver.Drag(start, start + new Vector2(slip / width, 0), seconds: 0.15f);
        game.Run("wait 0.3");
        // Only the beginning is compared, because the level follows it, as in buildingHQ_1.
        Assert.StartsWith("buildingHQ", UIGame.SelectedCard?.FID);
    }

    [Fact]
    public void A_roof_belongs_to_its_building_and_not_to_the_cell_that_it_hides()
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        var (view, tank) = (UIGame.Instance, HomeScreen.Cell(game, game.Building("buildingOilTank").IID));
        var pixel = view.Camera3D!.WorldToScreen(tank.BuildingObj!.Transform.Position).XY;
        // Climbs from the foot of the building to the first pixel at which the lookup of cells
        // alone no longer answers with the tank's cell. From there on only the building itself can
        // make TappedCell answer with it.
        while (view.ScreenPointToGridCellOnly(pixel) == tank)
            pixel.Y++;

        pixel.Y += 3; // the roof stands before the next cell
        Assert.Equal(tank, view.TappedCell(pixel));
    }

    /// <summary>
    /// Each case names a building and some parts that have to be found on it. Every visible mesh of
    /// the building is then tested, not just the named ones.
    /// </summary>
    [Theory]
    [InlineData("buildingSearchPlane", "Far", "Crane")] // its tower, and the site around it
    [InlineData("buildingWall", "Section_2", "Pillar_2")]
    [InlineData("buildingGunLobber", "barrel")]
    public void Whatever_stands_on_a_building_belongs_to_it(string kind, params string[] among)
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.Captain(player);
            player.Owns("buildingWall_1", instead: "buildingGoldVault_4");
            // The running upgrade puts a building site around the search plane, and the first case
            // asks for its crane.
            player.StartUpgrade(player.Cards.First(card => card.FID.HasPrefix("buildingSearchPlane")), TimeSpan.FromHours(1));
        });
        var (view, cell) = (UIGame.Instance, HomeScreen.Cell(game, game.Building(kind).IID));
        var parts = cell.BuildingObj!.AllBelow<MeshHolder>(inactive: false).Where(part => part.Host.Name != "Lamps").ToList();
        // Assert.Subset takes the larger set first, so this demands that each name in among occurs
        // in the parts. It also keeps the next check from passing on an empty list.
        Assert.Subset(parts.Select(part => part.Host.Name).ToHashSet(), among.ToHashSet());
        Assert.All(parts, part =>
        {
            // Takes the highest vertex of the mesh in world space, where a part is likeliest to
            // stand in front of another cell. The click goes one pixel below it, so that it falls
            // on the part and not just past its edge.
            var top = part.SharedMesh!.Vertices.ToArray().Select(part.Transform.ToWorld).MaxBy(vertex => vertex.Y);
            Assert.Equal(cell, view.ScreenPointToGridCell(view.Camera3D!.WorldToScreen(top).XY - Vector2.UnitY));
        });
    }

    [Fact]
    public void Land_that_is_still_wild_hides_the_field_behind_it()
    {
        using var game = HomeScreen.Open(PreparedPlayers.LessonsDone);
        var (view, grid) = (UIGame.Instance, LevelBuilder.Instance.GetGrid!);
        // Land here means cells at or above height zero that carry no building, since a building
        // would answer for other pixels than its own cell's.
        var land = grid.AllCells.Where(cell => cell.GetGroundHeight() >= 0 && cell.BuildingObj == null).ToList();

        // Makes sure that some of the land is still wild, or the null case below would never be
        // tried.
        Assert.Contains(land, cell => !cell.Host.Active);
        // An open cell must be found at its own centre. A wild one, whose host is inactive, must
        // give null there and not the cell behind it.
        Assert.All(land, cell => Assert.Equal(
            cell.Host.Active ? cell : null,
            view.ScreenPointToGridCellOnly(view.Camera3D!.WorldToScreen(cell.Transform.Position).XY)));
    }

    [Theory]
    [InlineData(0.3f)]
    [InlineData(0.4f)]
    [InlineData(0.6f)]
    [InlineData(0.7f)]
    public void A_click_on_the_beach_does_not_reach_the_land_behind_it(float across)
    {
        using var game = HomeScreen.Open(PreparedPlayers.Captain);
        var view = UIGame.Instance;
        // Starts at the lower edge of the window and climbs to the first pixel that gives a cell.
        // The share across picks the column, so the four cases meet the shore at different places.
        var pixel = new Vector2(Window.Width * across, 0);
        while (view.ScreenPointToGridCellOnly(pixel) == null)
            pixel.Y++;

        var grid = LevelBuilder.Instance.GetGrid!;
        // Follows the same pixel to the plane at the height of the grid. The cell at that point
        // must be the one the lookup gave; a difference would mean that the click had passed
        // through the beach to land farther back.
        view.ScreenPointToTargetPlanePosition(pixel, grid.Transform.Position.Y, out var foot);
        Assert.Equal(view.ScreenPointToGridCellOnly(pixel), grid.CellAt(foot));
    }

    [Fact]
    public void The_clock_over_a_building_takes_no_click_beside_its_ring()
    {
        // An end of the work one hour ahead gives the building a clock that is still running while
        // the test looks at it.
        using var game = HomeScreen.Open(player =>
            HomeScreen.Build(player, "buildingBoostGuard_1", 8, 11).LevelUpTime = new(player.Now.AddHours(1)));
        var clock = UIContextPanel.LabelOf(game.Building("buildingBoostGuard"))!.Get<UICanvasDrawer>()!;
        var ring = clock.DrawableElement!.Host.Need<UIImage>("Image:Progress");
        var box = UIUtility.CalculateRenderRect2(ring, uiSpace: false);
        // The box counts Y downwards and the world upwards, hence the minus signs; the point lies
        // at half its height. An across of 0 is the left edge and 1 the right, so 0.5 hits the
        // middle, while -0.1 and 1.1 lie a tenth of the width outside.
        bool IsHit(float across) => clock.ShowsAt(ring.Root!.ActiveCamera!.WorldToScreen(
            new(box.X + (across * box.Width), -box.Y - (box.Height / 2), 0)).XY);

        Assert.True(IsHit(0.5f));
        Assert.False(IsHit(-0.1f) || IsHit(1.1f));
    }

    [Theory]
    [InlineData(540, 960)]
    [InlineData(1080, 1920)]
    [InlineData(1280, 720)]
    public void A_grown_island_shows_all_its_counters_at_any_size(int width, int height)
    {
        var options = PlayedGame.Sized(width, height);
        using var game = new PlayedGame(HomeScreen.Grow, pictures: true, options: options);

        // The width is part of the names of the pictures, so the three cases do not overwrite each
        // other's. The tap leaves the sprinkler selected for the tap on Button:Info further down.
        game.Run($"""
            wait for "Building:GoldMine"
            wait 1.5
            screenshot home-{width}.png
            tap "Building:GunSprinkler"
            wait 0.5
            screenshot home-{width}-reach.png
            """);

        string[] counters = ["Gold", "Oil", "Elixir", "Gem", "Trophy", "Shield"];
        // The amounts are those that Grow hands out. It gives no shield, so that counter reads
        // "None".
        Assert.Equal(["48,250", "12,900", "7,340", "415", "864", "None"], counters.Select(HomeScreen.Counter));
        Assert.All(counters, name => Assert.True(game.Driver.Sees($"PF_Currency:commodity{name}"), name));

        // A dialog's darkness reaches to the sides of any window, and a tap on it closes the dialog.
        game.Driver.Tap("Button:Info");
        game.Driver.WaitFor("Grid:Dialog");
        game.Driver.Wait(1);
        // At 0.02 of the width the tap lands near the left edge, beside the dialog and on the
        // darkness around it.
        game.Driver.Tap(0.02f, 0.5f);
        game.Driver.WaitGone("Grid:Dialog");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_carriers_sign_leans_out_from_under_the_buttons_as_a_whole()
    {
        using var game = new PlayedGame(HomeScreen.Grow, options: PlayedGame.Sized(960, 800));
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 1.5\ntwist 100\nwait 1");

        var sign = SceneObject.Named("Grid:PVPAttack")!;
        // Both buttons have to be visible and clear of the screen's own. Visibility is asked
        // first, because a hidden button would hide nothing and prove nothing about the sign's
        // place.
        Assert.All(["Button:Attack", "Button:Movie"], name =>
        {
            var button = sign.Need<UIButton>(name);
            Assert.True(button.GetIsVisibleInHierarchy());
            Assert.False(ScreenRoom.AreaOf(button).IsUnder(ScreenRoom.ButtonsOver(button.Root)), name);
        });
    }

    [Fact]
    public void The_island_is_found_as_it_was_left()
    {
        using var game = HomeScreen.Open();
        game.Run("""
            tap "Building:HQ"
            twist 40
            wait 1
            """);
        // Taken after the twist and the wait, so that the pose is the player's own and no longer
        // moving.
        var (island, pose) = (LevelBuilder.Instance.GetGrid, HomeScreen.Eye.Position);

        MenuController.SetMode(MenuModes.MainMenu);
        // The headquarters is in sight before the change as well, so the end of the old screen is
        // awaited first. Without this the next wait could be met by the screen that is about to
        // go.
        game.WaitUntil(() => !UIGame.Instance.ActiveAndEnabled, "the screen's end");
        Assert.Null(Input.TurnsAt);
        game.Driver.WaitFor("Building:HQ");
        game.Driver.Wait(Slide.Seconds);

        // The very same grid and the very same camera position have to be there, while the
        // selection made by the first tap has to be gone.
        Assert.Same(island, LevelBuilder.Instance.GetGrid);
        Assert.Equal(pose, HomeScreen.Eye.Position);
        Assert.False(UIGame.Instance.IsAnythingSelected());
        Assert.True(game.Driver.Sees("Grid:XP") && game.Driver.Sees("Button: Home"));

        // With the kept island released, the screen has to come back without it, and a tap must
        // still select the headquarters.
        IslandManager.Instance.ReleaseUIIsland();
        MenuController.SetMode(MenuModes.MainMenu);
        game.Run("""tap "Building:HQ" """);
        Assert.Equal("buildingHQ_1", UIGame.SelectedCard?.FID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_right_button_turns_the_island_through_a_sign_and_never_presses_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.LookAtCarrier();
        var before = HomeScreen.Eye.Rotation;

        // Presses and releases the right button on the same spot. Nothing may come of it: a
        // question on the window would mean that the sign had taken the press, and without a
        // movement the camera has no reason to turn.
        game.Run("""
            move to "Button:Movie"
            press right "Button:Movie"
            release
            wait 1
            """);
        Assert.False(Window.Asking);
        Assert.Equal(before, HomeScreen.Eye.Rotation);

        // The same press on the same sign, now with a movement before the release, has to turn the
        // camera.
        game.Run("""
            press right "Button:Movie"
            move to 0.9 0.5
            release
            """);
        Assert.NotEqual(before, HomeScreen.Eye.Rotation);
        Assert.Empty(game.Problems);
    }

    /// <summary>With a thing at the rim in the very middle, half of a wide window would be empty sea.</summary>
    [Theory]
    [InlineData(1280, 720, true)]
    [InlineData(540, 960, false)]
    public void The_camera_goes_to_the_sea_without_losing_the_island(int width, int height, bool seesWholeIsland)
    {
        var options = PlayedGame.Sized(width, height);
        using var game = PlayedGame.Start(RivalSteps.Stranded, options: options);
        var view = UIGame.Instance;
        var first = (HomeScreen.Eye.Position, HomeScreen.Eye.Rotation);

        foreach (var pier in SceneObject.All<UIIndexer>(inactive: false))
        {
            // The pier that was asked for must be in view in both windows. Whether all the others
            // are depends on the shape: in the wide window each must be, in the narrow one at
            // least one must not.
            view.CenterCameraOn(pier.Transform.Position, tutorialZoom: false);
            game.Driver.Wait(1);
            Assert.True(view.Shows(pier.Transform.Position), pier.Name);
            Assert.Equal(
                seesWholeIsland, SceneObject.All<UIIndexer>(inactive: false).All(other => view.Shows(other.Transform.Position)));
        }

        // Takes the camera away from its first pose by a turn and a change of distance, so that
        // the way back through the home button has something to undo.
        game.Run("twist 40\nwheel 10\nwait 1");
        view.SetLogicMode(UIGame.InputMode.Idle);
        game.Run("wait 2\ntap \"Button: Home\"\nwait 1.5");
        Assert.Equal(0, Vector3.Distance(first.Position, HomeScreen.Eye.Position), 0.01f);
        // A quaternion and its negative describe the same rotation, so the absolute value of the
        // product is compared with 1.
        Assert.Equal(1, MathF.Abs(Quaternion.Dot(first.Rotation, HomeScreen.Eye.Rotation)), 0.001f);
    }

    [Fact]
    public void The_first_view_suits_a_window_that_changes_its_shape_and_the_players_own_stays()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, options: PlayedGame.Sized(540, 960));
        game.Driver.Wait(1);
        var upright = HomeScreen.Eye.Position;

        // The view has to adapt so that the carrier's sign is in sight in the wide window, and has
        // to return to exactly the earlier position once the window is upright again.
        Reshape(1280, 720);
        Assert.True(game.Driver.Sees("Grid:PVPAttack"));
        Reshape(540, 960);
        Assert.Equal(upright, HomeScreen.Eye.Position);

        // After a twist the pose belongs to the player, and the same change of shape must leave it
        // alone.
        game.Run("twist 40\nwait 1");
        var own = HomeScreen.Eye.Position;
        Reshape(1280, 720);
        Assert.Equal(own, HomeScreen.Eye.Position);

        void Reshape(int width, int height)
        {
            game.Loop.Resize(width, height);
            // Gives the camera time to settle, since the positions are compared without any
            // tolerance.
            game.Driver.Wait(2);
        }
    }

    [Fact]
    public void In_a_wide_window_the_sign_of_a_waiting_gift_stays_in_view_or_is_covered_only_while_one_reads()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, options: PlayedGame.Sized(1280, 720));
        // A day later a gift is waiting, and Button:Reward is its sign.
        game.Restart(TimeSpan.FromDays(1));

        game.Run("wait for \"Button:Reward\"\nwait 2");
        // With the sign itself in view there is nothing to lead to, so the badge stays away.
        Assert.False(game.Driver.Sees("Button:Fetch"));
        // Lays a tip right over the sign. Covered in this way it must not call the badge either,
        // because the tip goes away once it has been read.
        ModalToolTipDialog.ShowTip(
            SceneObject.Named("Button:Reward")!.Get<UIButton>()!, TextManager.Msg("TOOLTIP_NoPlot"),
            vLayout: ModalToolTipDialog.VerticalLayout.At);
        game.Driver.Wait(2);
        // Proves that the tip is up; otherwise the next check would only repeat the one before it.
        Assert.True(UIRoot.IsAnyFloating());
        Assert.False(game.Driver.Sees("Button:Fetch"));
        ModalToolTipDialog.DismissDialog();
        game.Driver.Wait(1);
        game.Driver.Tap("Button:Reward");
        game.WaitUntil(ModalCardRewardDialog.IsActive, "the gift");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_temple_and_the_star_chest_are_never_a_minute_apart_on_their_way_to_midnight()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        game.Driver.Wait(2);
        // Sixty-five steps of a second are longer than a minute, so the run passes at least one
        // change of the minute, the moment at which two differently rounded times would part.
        for (var second = 0; second < 65; second++)
        {
            game.Driver.Wait(1);
            // Works out the time left from the end of the quantised day and the server's clock,
            // and expects some visible text to read exactly that at every step.
            var left = UIIslandPvPStars.GetQuantisedDay().AddDays(1) - ProfileManager.Instance.GetServerTime();
            var sign = TextManager.Msg("BUILDMESSAGE_RewardDaysToGo", MenuMode_Helpers.FormatTimeShort(left));
            Assert.Contains(SceneObject.All<UITextBlock>(inactive: false), text => text.Text == sign);
        }
    }

    [Fact]
    public void A_full_mine_behind_the_screens_buttons_is_led_to()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, options: PlayedGame.Sized(540, 960));
        game.Restart(TimeSpan.FromHours(12));
        // The gift is taken first, so that it cannot be what the badge leads to later on.
        game.Run("""
            tap "Button:Fetch"
            wait for "Button:Fetch" to close
            tap "Button:Reward"
            """);
        game.TapThroughReveal();
        game.Run("""
            tap "Button: Home"
            wait 2
            drag 0.5 0.5 to 0.35 0.5 in 0.6
            wait 3
            """);
        var mine = UIContextPanel.LabelOf(game.Building("buildingGoldMine"))!;
        // Confirms that the drag has brought the mine behind the buttons. If it were still clear
        // of them, the tap on the badge would have nothing to show.
        Assert.True(mine.IsCovered);

        game.Run("""
            tap "Button:Fetch"
            wait 3
            """);
        // The badge must have moved the mine out from under the buttons, and must itself be gone
        // now that the mine can be tapped.
        Assert.False(mine.IsCovered);
        Assert.False(game.Driver.Sees("Button:Fetch"));

        // The island begins to turn by itself, and the mine passes behind the buttons.
        for (var second = 0; second < 50; second++)
        {
            game.Driver.Wait(1);
            Assert.False(game.Driver.Sees("Button:Fetch"));
        }
    }

    [Fact]
    public void The_badge_for_a_waiting_gift_out_of_view_leads_to_where_it_can_be_taken()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, options: PlayedGame.Sized(540, 960));
        game.Restart(TimeSpan.FromDays(1));

        // The badge only leads to the gift and closes when it has done so. Taking the gift needs
        // the second tap, on its own sign, and that tap works only if the camera has really
        // arrived.
        game.Run("""
            wait for "Button:Fetch"
            tap "Button:Fetch"
            wait for "Button:Fetch" to close
            wait 1
            tap "Button:Reward"
            """);
        game.WaitUntil(ModalCardRewardDialog.IsActive, "the gift");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_gift_in_view_does_not_keep_the_badge_from_a_chest_out_of_view()
    {
        var options = PlayedGame.Sized(540, 960);
        using var game = PlayedGame.Start(PreparedPlayers.Captain, options: options);
        game.Restart(TimeSpan.FromDays(2));
        // Two things wait in this test: the gift that has come with the days gone by and the chest
        // dropped at the pier below.
        game.Edit(player => player.Add("miscPierReward_00"));
        MapEditor.PierLootDrop(HomeLand.OpeningOrder[0], -1, UIGame.Instance.Camera3D!.Transform.Position);
        game.Driver.Wait(4);

        game.Run("""
            tap "Button:Fetch"
            wait 3
            tap "Button:Fetch"
            wait 3
            """);

        // The gift is still untaken, so the badge has gone on to the chest although the gift was
        // waiting, and not because it had been collected.
        Assert.True(RewardManager.TempleGiftWaits);
        Assert.True(UIGame.Instance.Shows(SceneObject.First<UIPierChest>()!.Transform.Position));
    }

    [Fact]
    public void The_badge_leads_to_the_rivals_barges_unless_one_is_being_unloaded()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, options: PlayedGame.Sized(540, 960));
        game.Edit(player => player.Add("miscBarge_4_0"));
        // The wait for the barge comes after the tap, so it shows that the badge has led there.
        game.Run("wait for \"Button:Fetch\"\ntap \"Button:Fetch\"\nwait 2\nwait for \"Barge:Pvp:0\"");
        Assert.False(game.Driver.Sees("Button:Fetch"));

        // The running upgrade is what marks the barge as being unloaded. The two drags then turn
        // it out of view, where a barge that was merely waiting would call the badge again.
        game.Edit(player => player.StartUpgrade(player.FindByFID("miscBarge_4_0")!, TimeSpan.FromMinutes(25)));
        game.Run("drag 0.1 0.4 to 0.9 0.4\ndrag 0.1 0.4 to 0.9 0.4\nwait 2");
        // The barge has to be out of sight here, or the missing badge would say nothing.
        Assert.False(game.Driver.Sees("Barge:Pvp:0"));
        Assert.False(game.Driver.Sees("Button:Fetch"));
    }

    [Fact]
    public void No_badge_comes_for_a_barge_that_still_sails_to_a_dock_in_view()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor, options: PlayedGame.Sized(1280, 720));
        game.Restart(TimeSpan.FromHours(10));
        var barge = SceneObject.First<UIRewardBargeRBase>()!;
        game.Run("tap 0.75 0.9\nwait 2"); // the camera lets go of it
        // The barge must still be sailing, or the loop below would end without a single check.
        Assert.Equal(UIRewardBarge.Mode.SailIn, barge.GetMode());
        while (barge.GetMode() == UIRewardBarge.Mode.SailIn)
        {
            game.Driver.Wait(1);
            Assert.False(game.Driver.Sees("Button:Fetch"));
        }
    }

    [Fact]
    public void The_badge_leads_to_where_all_the_chests_of_new_land_are_seen()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, options: PlayedGame.Sized(540, 960));
        // The deed makes new land available, and with it the chests that the badge should lead to.
        game.Edit(player => player.Holds(Commodities.LandDeed, 1));
        game.Driver.WaitFor("Button:Fetch");
        game.Driver.Wait(2);
        game.Driver.Tap("Button:Fetch");
        game.Driver.Wait(2);
        // One tap has to be enough: a badge that is still there would mean that some chest
        // remained out of view.
        Assert.False(game.Driver.Sees("Button:Fetch"));
    }

    /// <summary>
    /// The hours belong to the three mines in order, of levels 1, 2 and 2, and chosen is the index
    /// of the expected one. With 0, 0, 0 nothing is being built and the first mine of level 2 wins.
    /// With 1, 0, 2 the busy mine of level 2 goes before the idle one, and with 1, 2, 3 the one
    /// with 2 hours left before that with 3. The mine of level 1 never wins, although its single
    /// hour ends first.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 1)]
    [InlineData(1, 0, 2, 2)]
    [InlineData(1, 2, 3, 1)]
    public void A_request_to_upgrade_leads_to_the_highest_level_and_there_to_what_is_done_soonest(
        int hours, int hoursOfHigher, int hoursOfOther, int chosen)
    {
        // Filled by the callback while the game opens, and kept out here because the check at the
        // end needs the cards.
        MetaCard[] mines = [];
        using var game = HomeScreen.Open(player =>
        {
            mines =
            [
                HomeScreen.Build(player, "buildingGoldMine_1", 4, 9), HomeScreen.Build(player, "buildingGoldMine_2", 4, 11),
                HomeScreen.Build(player, "buildingGoldMine_2", 8, 11),
            ];
            foreach (var (mine, left) in mines.Zip([hours, hoursOfHigher, hoursOfOther]).Where(work => work.Second > 0))
                player.StartUpgrade(mine, TimeSpan.FromHours(left));
        });

        MenuMode_MainMenu.FocusOnUpgradeBaseID = "buildingGoldMine";
        game.Loop.Step(2);

        // The request may end in a selection or in the upgrade dialog, so the dialog's card counts
        // when nothing is selected. Locations are compared because two of the mines share their
        // name and level.
        Assert.Equal(mines[chosen].Location, (UIGame.SelectedCard ?? UIUpgradeDialog.GetSelectedCard())?.Location);
        // The request has to be used up, or it would be served once more.
        Assert.Empty(MenuMode_MainMenu.FocusOnUpgradeBaseID);
    }

    [Fact]
    public void A_request_to_upgrade_a_camp_that_is_busy_with_research_shows_that()
    {
        using var game = HomeScreen.Open(player =>
        {
            HomeScreen.Build(player, "buildingBootCamp_1", 8, 11);
            // The work is on a card of its own for the troop and not on the camp, yet the request
            // has to lead to the camp and to the button that finishes the research.
            player.StartUpgrade(player.Add("attributeTroopRunner_1"), TimeSpan.FromHours(1));
        });

        MenuMode_MainMenu.FocusOnUpgradeBaseID = "buildingBootCamp";
        game.Run("wait 1");

        Assert.Equal("buildingBootCamp_1", UIGame.SelectedCard?.FID);
        Assert.True(game.Driver.Sees("Button:FinishTroop"));
    }

    /// <summary>
    /// Won, the mission shows the 10 gems and 30 medals of its reward along with the squad; not
    /// won, the squad alone. Gold appears in neither case, the gem card that is listed twice
    /// appears once, and the ID that no card has is passed over.
    /// </summary>
    [Theory]
    [InlineData(true, "commodityGem:10 commodityMedalBlue:30 squad0001_1_1")]
    [InlineData(false, "squad0001_1_1")]
    public void A_mission_reveals_its_loot_and_the_gems_and_medals_it_paid_not_all_that_are_owned(bool won, string revealed)
    {
        using var game = HomeScreen.Open();
        string[] changed = ["commodityGem", "commodityGold", "commodityGem", "commodityMedalBlue", "squad0001_1_1"];
        var mission = new MissionInstance
        {
            StageData = new MetaStageData(new()) { PlayLimit = -1, WinLimit = 1, BossLimit = -1 },
            MissionRewards = [.. changed.Select(id => game.Profile.FindCard(id)!.IID), new MetaID("gone")],
        };
        mission.StageData.WinReward = ["commodityGold:500", "commodityGem:10", "commodityMedalBlue:30"];

        var cards = MenuMode_MainMenu.BuildRewardCards(mission, won);

        // A squad is written by its name alone, the other cards with their value, which must be
        // what the mission paid.
        var names = cards.Select(card => card.Type == CardTypes.Squad ? card.FID : $"{card.FID}:{card.Value}");
        Assert.Equal(revealed, string.Join(' ', names));
        // The card that is shown says 10, but the player's own gems must be untouched by the
        // making of it.
        Assert.Equal(150, game.Profile.Gems);
    }
}
