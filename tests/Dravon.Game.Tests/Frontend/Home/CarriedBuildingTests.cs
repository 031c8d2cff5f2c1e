using Dravon.Server;
using static Dravon.Game.Tests.HomeScreen;

namespace Dravon.Game.Tests;

/// <summary>What happens on the island while the player holds a building, or still looks for its place.</summary>
public sealed class CarriedBuildingTests
{
    [Theory]
    [InlineData(3.3)]
    [InlineData(3.56)] // as the finger lets go
    public void A_building_whose_upgrade_ends_in_the_players_hand_stands_where_it_is_put(double secondsLeft)
    {
        using var game = Open(PreparedPlayers.LessonsDone);
        var vault = game.Building("buildingGoldVault");
        var home = Cell(game, vault.IID);
        var target = FreeCell(home);
        TapCell(game, home.Location);
        game.Run("wait 0.6");
        game.Edit(player => player.StartUpgrade(player.Find(vault.IID)!, TimeSpan.FromSeconds(secondsLeft)));

        game.Run("wait 2.9");
        Drag(game, home.Location, target.Location);
        game.Run("wait 1");

        var standing = SceneObject.All<BuildingController>(inactive: false)
            .Where(building => building.BuildingCardFriendlyID!.HasPrefix("buildingGoldVault"));
        Assert.Equal("buildingGoldVault_2", Assert.Single(standing).BuildingCardFriendlyID);
        Assert.True(target.BuildingObj != null);
        Assert.Null(game.FindDisagreement());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_click_does_not_lift_a_building_because_the_machine_stalls()
    {
        using var game = Open(PreparedPlayers.Captain);
        game.Run("wait 1");
        var cell = Cell(game, game.Building("buildingGoldVault").IID);
        var (x, y) = (OnScreen(cell.Location).X, OnScreen(cell.Location).Y);
        game.Driver.Move(x, y);

        Input.SimulateButton(MouseButton.Left, down: true);
        game.Loop.Step(2, 0.3f);
        Input.SimulateButton(MouseButton.Left, down: false);
        game.Loop.Step(1, 0.3f);

        Assert.True(cell.BuildingObj!.Get<BuildingRelocator>() == null);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_that_is_flicked_off_the_land_arrives_where_the_hand_left_it()
    {
        using var game = Open(PreparedPlayers.Captain);
        game.Run("wait 1");
        var home = Cell(game, game.Building("buildingGoldVault").IID);
        var target = FreeCell(home);
        TapCell(game, home.Location);
        game.Run("wait 0.6");
        var building = home.BuildingObj!.Transform;

        var (from, onLand) = (OnScreen(home.Location), OnScreen(target.Location));
        var atSea = Enumerable.Range(1, 49).Select(height => new Vector2(0.5f, height / 50f))
            .First(place => UIGame.Instance.ScreenPointToGridCellOnly(place * new Vector2(Window.Width, Window.Height)) == null);
        game.Driver.Press(from.X, from.Y);
        foreach (var place in (Vector2[])[from + new Vector2(0.03f, 0), onLand, atSea])
        {
            game.Driver.Move(place.X, place.Y, seconds: 0);
            game.Loop.Step(3);
        }

        game.Run("wait 1.5");

        Assert.InRange(Vector2.Distance(Flat(building), Flat(target.Transform)), 0, 0.3f);
        game.Run("release\nwait 1");
        Assert.Empty(game.Problems);

        static Vector2 Flat(Transform thing) => new(thing.Position.X, thing.Position.Z);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_building_that_was_put_down_just_before_the_player_left_stands_where_the_server_has_it(bool refused)
    {
        using var game = Open(PreparedPlayers.Captain);
        game.Run("wait 1");
        var vault = game.Building("buildingGoldVault");
        var home = Cell(game, vault.IID);
        var target = FreeCell(home);
        TapCell(game, home.Location);
        game.Run("wait 0.6");
        home.Parent!.AllCells.First(cell => cell.CanRaiseGround() && cell.BuildingObj == null && cell.CanBuildOn()).RaiseGroundHeight();
        game.Transport.Enabled = false; // answers come late
        game.Driver.Drag(OnScreen(home.Location), OnScreen(target.Location), seconds: 0.6f);
        game.Run("wait 0.2");
        VisitMap(game, () =>
        {
            if (refused)
                game.Server.Edit(game.Profile.GetUID(), player => Build(player, "buildingDecoFlag_1", target.Column, target.Row));
        });
        Assert.Equal((refused ? home : target).Location, game.Building("buildingGoldVault").Location);
        Assert.Equal("buildingGoldVault", FriendlyIDs.Base(Cell(game, vault.IID).BuildingController!.BuildingCardFriendlyID!));
        Assert.True(Cell(game, vault.IID).BuildingObj!.Get<BuildingRelocator>() == null);
        Assert.Null(game.FindDisagreement());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_building_that_was_put_down_just_before_the_player_left_is_no_longer_marked()
    {
        using var game = Open(PreparedPlayers.Captain).OnTheMap();
        SquadBuilderHelper.TransitionToSquadBuilderOrStart("isle01"); // an island that the game remembers at home
        game.WaitForIsland();
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 1");
        var vault = game.Building("buildingGoldVault");
        var home = Cell(game, vault.IID);
        var target = FreeCell(home);
        TapCell(game, home.Location);
        game.Run("wait 0.6");

        game.Transport.Enabled = false; // answers come late
        game.Driver.Drag(OnScreen(home.Location), OnScreen(target.Location), seconds: 0.6f);
        game.Run("wait 0.2");
        VisitMap(game, () => { });

        Assert.DoesNotContain(home.Parent!.AllCells, cell => cell.MarkerObj.Alive?.ActiveInHierarchy == true);
        Assert.DoesNotContain(home.Parent!.AllCells, cell => cell.Host.Below(UIGame.ArrowsName) != null);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_decoration_that_was_turned_just_before_the_player_left_is_found_turned()
    {
        using var game = Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            Build(player, "buildingDecoFlag_1", 4, 11);
        });
        var flag = game.Building("buildingDecoFlag");
        game.Run("wait 1");
        TapCell(game, flag.Location);
        game.Run("wait 0.8");
        game.Transport.Enabled = false; // answers come late
        game.Run("tap \"Button:Rotate\"\nwait 0.1");
        VisitMap(game, () => { });
        var turned = Turn();
        game.Restart();

        Assert.Equal(Turn(), turned, 0.1f);
        Assert.Equal(1, game.Building("buildingDecoFlag").GridA);
        Assert.Empty(game.Problems);

        float Turn() => Cell(game, flag.IID).BuildingObj!.Transform.LocalEulerAngles.Y;
    }

    [Fact]
    public void A_decoration_that_is_cleared_away_in_the_players_hand_leaves_no_marks_and_brings_the_strip_back()
    {
        using var game = Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            Build(player, "buildingDecoFlag_1", 4, 11);
        });
        var flag = game.Building("buildingDecoFlag");
        var home = Cell(game, flag.IID);
        game.Edit(player => player.StartUpgrade(player.Find(flag.IID)!, TimeSpan.FromSeconds(4)));
        Lift(game, home);
        game.Run("wait 3\nrelease\nwait 1");

        Assert.True(home.BuildingObj == null);
        Assert.DoesNotContain(home.Parent!.AllCells, cell => cell.MarkerObj.Alive?.ActiveInHierarchy == true);
        Assert.True(game.Driver.Sees("Button: Home"));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_full_mine_that_is_held_down_is_collected_and_takes_the_marks_over()
    {
        using var game = Open(PreparedPlayers.LessonsDone);
        game.Run("""
            skip 3h
            wait 2
            tap "Building:HQ"
            wait 1
            hold "Building:GoldMine" 1
            wait 1
            """);

        Assert.StartsWith("buildingGoldMine", UIGame.SelectedCard?.FID, StringComparison.Ordinal);
        Assert.Single(LevelBuilder.Instance.GetGrid!.AllCells, cell => cell.Host.Below(UIGame.ArrowsName) != null);
    }

    [Fact]
    public void A_restart_puts_the_building_in_the_players_hand_back()
    {
        using var game = Open(PreparedPlayers.LessonsDone);
        var vault = game.Building("buildingGoldVault");
        var home = vault.Location;
        Lift(game, Cell(game, vault.IID));

        ServerErrorHandler.ForceRestart();
        game.WaitForFrontEnd();
        game.Run("release\nwait 1");

        Assert.Equal(home, game.Building("buildingGoldVault").Location);
        Assert.True(Cell(game, vault.IID).BuildingObj != null);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_level_up_waits_until_the_building_has_its_place(bool isNew)
    {
        using var game = Open(PreparedPlayers.Captain);
        if (isNew)
        {
            UIBuildDialog.ShowAndFocus(BuildingCardDefinition.BuildingTypeDecoration, "buildingDecoFlag");
            game.Run("wait 2.5\ntap \"PanelBuild : buildingDecoFlag_0\"\nwait for \"Button:OK\"");
        }
        else
        {
            Lift(game, Cell(game, game.Building("buildingGoldVault").IID));
        }

        game.Edit(player => player.Give(Commodities.XP, 100_000));
        game.Run("wait 3");
        Assert.False(Unasked.IsShowing(Unasked.Turn.LevelUp));

        game.Run(isNew ? "tap \"Button:OK\"" : "release");
        game.Run("wait for \"Button: Continue\"");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_back_key_returns_a_building_from_the_players_hand_and_asks_nothing()
    {
        using var game = Open(PreparedPlayers.Captain);
        var vault = game.Building("buildingGoldVault");
        var home = Cell(game, vault.IID);
        Lift(game, home);

        game.Run("back\nwait 1");
        Assert.False(UIRoot.IsModalActive());
        game.Driver.Release();
        game.Run("wait 1");

        Assert.Equal(home.Location, game.Building("buildingGoldVault").Location);
        Assert.Equal(vault.IID, UIGame.SelectedCard?.IID);
        Assert.Null(game.FindDisagreement());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_back_key_closes_the_build_menu_that_was_opened_while_a_building_landed()
    {
        using var game = Open(PreparedPlayers.Captain);
        Lift(game, Cell(game, game.Building("buildingGoldVault").IID));

        game.Run("release\ntap \"Button:Build\"");
        Assert.Equal(UIGame.InputMode.Relocate, UIGame.Instance.Mode);
        game.Run("wait 1.5\nback\nwait 1");

        Assert.False(UIBuildDialog.IsShowing());
        Assert.True(game.Driver.Sees("Button: Home"));
        Assert.Empty(game.Problems);
    }

    /// <param name="beforeAnswers">Runs on the way, before the server is heard again.</param>
    static void VisitMap(PlayedGame game, Action beforeAnswers)
    {
        MenuController.TransitionToMode(MenuModes.Archipelago);
        game.Run("wait 1");
        beforeAnswers();
        game.Transport.Enabled = true;
        game.WaitForScreen(MenuModes.Archipelago);
        game.Run("wait 1");
        game.Succeed(game.Profile.RequestProfile);

        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitForScreen(MenuModes.MainMenu);
        game.Run("wait 1");
    }

    /// <summary>Selects the building on that cell, and holds it over a free one.</summary>
    static void Lift(PlayedGame game, GridCell home)
    {
        game.Run("wait 1");
        var (from, to) = (OnScreen(home.Location), OnScreen(FreeCell(home).Location));
        game.Driver.Tap(from.X, from.Y);
        game.Run("wait 0.6");
        game.Driver.Press(from.X, from.Y);
        game.Driver.Move(to.X, to.Y);
        game.Run("wait 0.3");
        Assert.Equal(UIGame.InputMode.Relocate, UIGame.Instance.Mode);
    }
}
