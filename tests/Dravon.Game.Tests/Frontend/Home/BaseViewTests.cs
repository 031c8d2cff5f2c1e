namespace Dravon.Game.Tests;

public sealed class BaseViewTests : IDisposable
{
    static readonly Vector2 Middle = new(270, 480);

    readonly PlayedGame game = HomeScreen.Open();

    static UIGame View => UIGame.Instance;

    static Transform Eye => HomeScreen.Eye;

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_tapped_building_bounces_and_is_marked_until_the_next_tap()
    {
        game.Run("""tap "Building:HQ" """);
        var cells = LevelBuilder.Instance.GetGrid!.ExistingCells(UIGame.SelectedCard!.GridLocations());
        var building = cells.Single(cell => cell.BuildingObj != null).BuildingObj!.Transform;

        Assert.Equal(7, cells.Count(cell => cell.MarkerObj.Alive?.ActiveInHierarchy == true));
        Assert.True(game.Loop.StepUntil(() => building.LocalScale.Y > 1.05f, 30));

        game.Run("""
            tap "Building:GuardWave"
            wait 0.5
            """);
        Assert.Equal("buildingGuardWave_1", UIGame.SelectedCard?.FID);
        Assert.DoesNotContain(cells, cell => cell.MarkerObj!.Active);
        Assert.Equal(Vector3.One, building.LocalScale);

        game.Run("tap \"Placement:Palm\"\nwait 0.5"); // land only lets go
        Assert.False(View.IsAnythingSelected());

        game.Run("""hold "Building:GuardWave" 1""");
        Assert.Equal("buildingGuardWave_1", UIGame.SelectedCard?.FID);
    }

    [Fact]
    public void A_click_beside_the_panels_buttons_brings_back_the_tabs_that_it_covers()
    {
        game.Run("tap \"Building:HQ\"\nwait 0.6");
        Assert.False(game.Driver.Sees("Button: Squad"));

        game.Run("tap 0.03 0.03\nwait 0.6");
        Assert.True(!View.IsAnythingSelected() && game.Driver.Sees("Button: Squad"));
        Assert.Equal(MenuController.MenuModes.MainMenu, MenuController.GetMode());
    }

    [Fact]
    public void A_double_click_selects_what_cannot_be_moved_and_a_later_click_lets_go_of_it()
    {
        const string Tap = "tap \"Placement:Palm\"\n";
        game.Run($"{Tap}wait 0.1\n{Tap}wait 0.6");
        Assert.True(View.IsAnythingSelected());
        game.Run($"{Tap}wait 0.3");
        Assert.False(View.IsAnythingSelected());
    }

    [Fact]
    public void A_click_on_the_leaves_is_for_the_palm_and_not_for_the_ground_behind_it()
    {
        var planted = SceneObject.All<GridCell>().Where(cell => cell.PlacementID.Contains("Palm"))
            .Select(cell => cell.PlacementObj!.Below<Renderer>()!).ToList();
        var wild = SceneObject.All<Renderer>(inactive: false).Where(part => part.Host.Name.HasPrefix("tree_")).ToList();
        Assert.NotEmpty(planted);
        Assert.NotEmpty(wild);
        Assert.All(planted.Concat(wild), palm =>
        {
            var crown = palm.Bounds;
            var pixel = View.Camera3D!.WorldToScreen(crown.Center + Vector3.Up * crown.Extents.Y * 0.8f).XY;
            Assert.Equal(palm.Host.Above<GridCell>(), View.TappedCell(pixel));
        });
    }

    [Fact]
    public void A_build_menu_that_closes_again_leaves_nothing_selected()
    {
        game.Run("""
            tap "Building:HQ"
            wait 0.6
            tap "Button:Build"
            wait 1
            back
            wait 1
            """);
        Assert.False(View.IsAnythingSelected());
    }

    [Fact]
    public void Locked_land_explains_itself()
    {
        var wild = LevelBuilder.Instance.GetGrid!.AllCells
            .Where(cell => !cell.Host.Active && cell.GetGroundHeight() >= 0)
            .Select(cell => View.Camera3D!.WorldToViewport(cell.Transform.Position))
            .Select(seen => new Vector2(seen.X, 1 - seen.Y) * new Vector2(Window.Width, Window.Height))
            .Where(pixel => View.IsOpenAt(pixel) && View.TappedCell(pixel) == null
                && View.ScreenPointToUISelectable(pixel) == null)
            .MinBy(pixel => Vector2.Distance(pixel, Middle));
        game.Driver.TapAt(wild);
        game.Driver.Wait(0.5f);
        Assert.True(game.Driver.Sees("UIRoot:ToolTip"));
        Assert.False(View.IsAnythingSelected());

        // Turned away, it would stand over other land.
        game.Driver.Press(0.4f, 0.5f, MouseButton.Right);
        game.Driver.Move(0.5f, 0.5f, seconds: 0.5f);
        game.Driver.Release();
        Assert.False(game.Driver.Sees("UIRoot:ToolTip"));
    }

    [Fact]
    public void A_tip_that_could_be_read_does_not_hold_up_the_next_lesson()
    {
        game.Run("""tap "Pier:6" """); // a locked one explains itself
        var began = false;
        Unasked.Show(Unasked.Turn.Lesson, () => began = true);
        game.Driver.Wait(3);
        Assert.True(game.Driver.Sees("UIRoot:ToolTip") && !began);

        game.Driver.Wait(7);
        Assert.True(began && !game.Driver.Sees("UIRoot:ToolTip"));
    }

    [Fact]
    public void An_open_pier_shows_its_way_and_a_locked_one_explains_itself()
    {
        game.Run("""tap "Pier:1" """);
        var pier = View.SelectedPier!;
        Assert.All(pier.JettyRenderers(), jetty => Assert.Equal(["FLASH_ON"], jetty.Material!.Keywords));
        Assert.Contains(LevelBuilder.Instance.GetGrid!.AllCells, ShowsWay);

        game.Run("""tap "Pier:6" """);
        Assert.True(game.Driver.Sees("UIRoot:ToolTip"));
        Assert.Null(View.SelectedPier);
        Assert.All(pier.JettyRenderers(), jetty => Assert.Equal(["FLASH_OFF"], jetty.Material!.Keywords));
        Assert.DoesNotContain(LevelBuilder.Instance.GetGrid!.AllCells, ShowsWay);

        game.Run("""tap "Building:GuardWave" """);
        Assert.Equal("buildingGuardWave_1", UIGame.SelectedCard?.FID);
        game.Run("wait 1");
        Assert.False(game.Driver.Sees("UIRoot:ToolTip"));
        Assert.Equal(UIGame.InputMode.Inactive, View.Mode);

        static bool ShowsWay(GridCell cell) => cell.PathMarkerObj.Alive?.ActiveInHierarchy == true;
    }

    [Fact]
    public void A_flung_island_glides_on_comes_to_rest_and_never_leaves_the_picture()
    {
        var start = Eye.Position;
        game.Run("drag 0.6 0.5 to 0.4 0.5 in 0.2");
        var released = Eye.Position;
        game.Run("wait 0.8");
        var rested = Eye.Position;
        game.Run("wait 0.5");

        Assert.True(start.X < released.X && released.X + 1 < rested.X);
        Assert.Equal(rested, Eye.Position);
        Assert.Equal(start.Y, rested.Y);
        Assert.False(View.IsAnythingSelected());

        for (var i = 0; i < 6; i++)
            game.Run("drag 0.9 0.5 to 0.1 0.5 in 0.1");
        Assert.InRange(Eye.Position.X - start.X, 30, UIGame.MaxCameraPanRadius + 0.01f);
    }

    [Fact]
    public void The_wheel_zooms_on_the_pointer_within_bounds_and_only_over_the_island()
    {
        var pointer = new Vector2(0.35f, 0.7f);
        var ground = GroundAt(pointer * Middle * 2);
        var start = Eye.Position;

        Wheel(3, 0.5f, 0.04f);
        Assert.Equal(start, Eye.Position);

        Wheel(0.01f, pointer.X, pointer.Y);
        Assert.True(Vector3.Distance(start, Eye.Position) < 1, "The camera jumps as the pinch begins.");

        Wheel(3, pointer.X, pointer.Y);
        Assert.True(Eye.Position.Y < start.Y - 15);
        Assert.True(Vector3.Distance(ground, GroundAt(pointer * Middle * 2)) < 1.5f);

        var nearer = Eye.Position.Y;
        Wheel(1, 0.02f, 0.5f);
        Assert.True(Eye.Position.Y < nearer - 1, "The wheel is dead at the picture's edge.");

        Wheel(40, 0.5f, 0.5f);
        Assert.Equal(30, View.CameraDistance, 0.1f);
        Wheel(-40, 0.5f, 0.5f);
        Assert.Equal(150, View.CameraDistance, 0.1f);
        game.Loop.Resize(1280, 720);
        Wheel(40, 0.5f, 0.5f);
        Wheel(-40, 0.5f, 0.5f);
        Assert.Equal(120, View.CameraDistance, 0.1f);
        Assert.False(View.IsAnythingSelected());
    }

    [Fact]
    public void Strokes_of_the_wheel_never_throw_the_view_back_whatever_their_rhythm()
    {
        Input.SimulateMouse(new(200, 600));
        foreach (var sense in (int[])[1, -1, 1, -1])
        {
            foreach (var pause in (int[])[1, 5, 8, 11, 12, 13, 14, 20])
            {
                Input.SimulateWheel(sense);
                for (var (step, height) = (0, Eye.Position.Y); step < pause; step++, height = Eye.Position.Y)
                {
                    game.Loop.Step();
                    Assert.True((Eye.Position.Y - height) * sense <= 0, $"thrown back {pause} steps after a notch");
                }
            }
        }
    }

    [Fact]
    public void Two_fingers_turn_the_island_even_when_they_meet_on_the_way()
    {
        game.Run("twist 60");
        Assert.Equal(60, Eye.EulerAngles.Y, 1f);

        foreach (var apart in (float[])[0, 0, 40, 80, 0, 0, 80])
        {
            Input.SimulateFinger(0, Middle + new Vector2(apart, 0), down: true);
            Input.SimulateFinger(1, Middle - new Vector2(apart, 0), down: true);
            game.Loop.Step(3);
            Assert.InRange(View.CameraDistance, 30, 120);
            Assert.True(float.IsFinite(Eye.Position.Length()));
        }

        Assert.Equal(45, Eye.EulerAngles.X, 0.1f);
    }

    [Fact]
    public void The_right_button_turns_the_island_about_its_middle()
    {
        LevelBuilder.Instance.GetIslandCentreRadiusRough(out var centre, out _, accurate: false, extraHexes: 0);
        var (height, place) = (Eye.Position.Y, HomeScreen.OnScreen(centre));
        Input.SimulateMouse(new(100, 300));
        game.Loop.Step(2);

        Input.SimulateButton(MouseButton.Right, down: true);
        for (var x = 100; x <= 370; x += 10)
        {
            Input.SimulateMouse(new(x, 300));
            game.Loop.Step();
        }

        Input.SimulateButton(MouseButton.Right, down: false);
        game.Run("wait 0.5");

        Assert.Equal(90, Eye.EulerAngles.Y, 1f);
        Assert.Equal(height, Eye.Position.Y, 0.1f);
        Assert.InRange(Vector2.Distance(place, HomeScreen.OnScreen(centre)), 0, 0.02f);
        Assert.Equal((UIGame.InputMode.Inactive, false), (View.Mode, View.IsAnythingSelected()));
    }

    [Fact]
    public void A_turn_that_the_hand_takes_back_leads_to_the_same_view()
    {
        game.Run("drag 0.2 0.5 to 0.85 0.5 in 0.6\nwait 1"); // the island's middle is just out of the picture
        Assert.NotInRange(HomeScreen.OnScreen(LevelBuilder.Instance.IslandMiddle!.Value).X, 0, 1);
        var start = Eye.Position;

        game.Driver.Press(0.2f, 0.5f, MouseButton.Right);
        game.Run("move to 0.8 0.5 in 0.6\nwait 0.3");
        Assert.True(Vector3.Distance(start, Eye.Position) > 30);
        game.Run("move to 0.2 0.5 in 0.6\nwait 0.3");
        game.Driver.Release();
        Assert.Equal(0, Vector3.Distance(start, Eye.Position), 0.1f);
    }

    [Fact]
    public void From_close_by_the_island_turns_about_what_one_looks_at()
    {
        View.CenterCameraOn(GroundAt(new(150, 400)), tutorialZoom: true); // as a lesson does
        game.Run("wait 1");
        Assert.True(View.ScreenPointToTargetPlanePosition(Middle, UIGame.GroundLevel, out var focus));
        game.Driver.Press(0.2f, 0.5f, MouseButton.Right);
        game.Run("move to 0.7 0.5 in 0.6\nwait 0.3");
        game.Driver.Release();
        Assert.True(View.ScreenPointToTargetPlanePosition(Middle, UIGame.GroundLevel, out var turned));
        Assert.Equal(0, Vector3.Distance(focus, turned), 0.5f);
    }

    [Fact]
    public void Left_alone_the_camera_circles_and_a_click_counts_and_brings_it_back()
    {
        var start = Eye.Position;
        for (var second = 0; second < 30; second++)
            game.Driver.Move(0.3f + (second % 2 * 0.1f), 0.5f, seconds: 1);
        Assert.Equal(UIGame.InputMode.Inactive, View.Mode); // a pointer that moves is a player at work

        game.Run("back\nwait 25\nback\nwait 19");
        Assert.Equal(start, Eye.Position); // the time under a dialog does not count

        game.Run("wait 5");
        Assert.Equal(UIGame.InputMode.Idle, View.Mode);

        game.Driver.Press(0.4f, 0.5f, MouseButton.Right);
        game.Driver.Release();
        game.Run("wait 1.2");
        Assert.Equal((UIGame.InputMode.Inactive, start), (View.Mode, Eye.Position));

        game.Run("wait 22\ntap \"Building:HQ\"\nwait 1.2");
        Assert.Equal((UIGame.InputMode.Inactive, start), (View.Mode, Eye.Position));
        Assert.StartsWith("buildingHQ", UIGame.SelectedCard?.FID);

        // A player who thinks about an answer finds it where it was.
        game.Run("wait 25");
        Assert.Equal(UIGame.InputMode.Inactive, View.Mode);
        game.Run("""
            tap "Button:Build"
            wait 0.7
            tap "Button:Economy"
            wait 1.2
            tap "PanelBuild : buildingGoldMine_0"
            wait for "Button:OK"
            wait 25
            """);
        Assert.Equal(UIGame.InputMode.Inactive, View.Mode);
    }

    void Wheel(float notches, float x, float y)
    {
        game.Driver.Wheel(notches, x, y);
        game.Driver.Wait(0.8f);
    }

    static Vector3 GroundAt(Vector2 pixel)
    {
        var height = View.ScreenPointToGridCell(pixel).Alive?.Transform.Position.Y ?? UIGame.GroundLevel;
        Assert.True(View.ScreenPointToTargetPlanePosition(pixel, height, out var ground));
        return ground;
    }
}
