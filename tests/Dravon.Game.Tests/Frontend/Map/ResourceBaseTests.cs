/*
 * Follows one resource base through capture, rearranging, testing, surrender and loss, with a new
 * game for each test. The same tap on its plot opens the inspector for a base still to be won and
 * the editor for one that is held, so Take and Enter start alike and wait for different screens.
 * MoveABuilding makes a real drag and returns the building's ID and new place, which tests compare
 * again after a restart or in a raid. Losses are brought about by removing the base's buildings on
 * the server and letting days pass.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Plays a resource base from its capture on, and leaves its pictures in artifacts/pictures.</summary>
public sealed class ResourceBaseTests
{
    /// <summary>
    /// Serves as the key of the profile card and of the server's island, and as part of the plot's
    /// name.
    /// </summary>
    const string Base = "rbaseGold1";

    static bool Held => ProfileManager.Instance.FindCard(Base)!.OwnRBase();

    /// <summary>
    /// Looked up on each use, so that after a restart it does not give cards of the game before.
    /// The tests read it once the base has been opened.
    /// </summary>
    static IslandCards Island => RBaseManager.Instance.RBaseIslandCards!;

    /// <summary>
    /// Single also fails the test when the base has no plot, or two.
    /// </summary>
    static UIPlotRBase Plot =>
        SceneObject.All<UIPlotRBase>().Single(plot => plot.GetUIRoot()!.Name == $"Plot:{Base}");

    [Fact]
    public void A_base_is_taken_rearranged_lost_and_taken_back()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, pictures: true).OnTheMap();
        Take(game);
        game.Run("wait 1\nscreenshot base-captured.png\nwait 2");
        game.Run("tap \"Button: MapPinToggle\"\nwait 1.5\nscreenshot base-held.png");
        Assert.NotEmpty(SceneObject.All<MapPin>(inactive: false));
        // Noted while the base is held, for the check of the cargo after its loss.
        var perHour = SceneObject.Named("ProductionRate")!.Get<UICommodityAmount>()!.Commodity.Amount;

        var (id, place) = MoveABuilding(game);
        game.Driver.Screenshot("base-moved.png");
        // MoveABuilding leaves its building selected, so the script goes back once before it taps
        // the map button.
        game.Run("back\nwait 0.6\ntap \"Button: Map\"");
        game.WaitForScreen(MenuModes.Archipelago);
        Assert.False(RBaseManager.Instance.EnteredRBase);

        // After a restart the building's place must come from what was stored, not from objects
        // still in memory.
        game.Restart();
        game.OnTheMap();
        SeaMapSteps.MapScreen.LookAt(Plot.Transform.Position);
        game.Run("wait 0.5\nscreenshot base-on-map.png");
        Assert.True(Plot.GetUIRoot()!.Host.Need<UITextBlock>("TextBlock:Level").GetIsVisibleInHierarchy());
        Enter(game);
        Assert.Equal(place, Island.Card(id)!.Location);
        Assert.NotEmpty(SceneObject.All<MapPin>(inactive: false));

        Disarm(game);
        game.Restart(away: TimeSpan.FromDays(20));
        Assert.False(Held);
        var cargo = CommodityAmount.Parse(ProfileManager.Instance.FindCard(MiscCards.BaseDrop)!.Rewards)[0];
        // Leaves room for one unit per hour either way, as the rate is read off the screen: a
        // shown rate of 100 allows 3168 to 3232.
        Assert.InRange(cargo.Amount, 32 * (perHour - 1), 32 * (perHour + 1)); // more than that no base stores
        Take(game.OnTheMap());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_tap_on_a_pin_selects_the_building_below_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        Enter(game);
        // Tapped only when there are no pins yet, because the button is a toggle.
        if (SceneObject.First<MapPin>() == null)
            game.Run("tap \"Button: MapPinToggle\"\nwait 2.5");
        // Positions are fractions of the screen. A pin counts only if its collider's centre lies
        // well inside, so one at (0.5, 0.35) is passed over; First throws if none is left.
        var (pin, place) = SceneObject.All<MapPin>(inactive: false)
            .Select(pin => (pin, HomeScreen.OnScreen(pin.Host.Below<Collider>()!.Bounds.Center)))
            .First(pin => pin.Item2 is { X: > 0.1f and < 0.9f, Y: > 0.4f and < 0.8f });

        game.Driver.Tap(place.X, place.Y);
        game.Driver.Wait(0.6f);

        // With nothing selected the right side is null, and the test fails on the comparison.
        Assert.Equal(pin.GetOwnerCell()!.BuildingController!.BuildingCardMetaID, UIGame.SelectedCard?.IID);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Buildings_of_a_held_base_promise_only_what_they_do_there()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor, pictures: true).OnTheMap();
        Enter(game);
        game.Driver.Wait(1);
        game.Run("tap \"Building:HQ\"\nwait 1\ntap \"Button:Info\"\nwait 1\nscreenshot base-info.png");

        string[] figures = ["HitPoints", "DamagePerSecond", "GuardDamage", "MakesPerHour"];
        // Both sides are sorted and the island's rows made distinct, so a missing kind of figure
        // fails as well as one too many.
        Assert.Equal(
            figures.Select(figure => TextManager.Msg($"INFODIALOG_{figure}")).Order(),
            Island.Buildings.SelectMany(card => BuildingCardDefinition.GetInfoVariables(card)!)
                .Select(row => row.Description).Distinct().Order());
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_held_base_is_tested_as_it_now_stands_and_given_up()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        Enter(game);
        var (id, place) = MoveABuilding(game);
        game.Run("back\nwait 0.6\ntap \"Button: Attack\"");
        game.WaitForMission();
        // The raid's own island is looked at, which shows that the test attack uses the layout
        // just changed and not an earlier one.
        Assert.Equal(place, MissionManager.GetIslandCards()!.Card(id)!.Location);
        game.WinRaid();
        game.LeaveResults();
        game.WaitForScreen(MenuModes.RBaseEditor);
        Assert.Equal(place, Island.Card(id)!.Location);

        game.Run("wait 1\nback");
        game.WaitForScreen(MenuModes.Archipelago);
        Enter(game);
        // The first button only asks; Action is the answer that gives the base up.
        game.Run("wait 1\ntap \"Button: SpinRBase\"\nwait 0.5\ntap \"Button: Action\"");
        game.WaitForScreen(MenuModes.Archipelago);
        // False only if the base is neither held nor still entered.
        Assert.False(Held || RBaseManager.Instance.EnteredRBase);
        game.Driver.Tap("Button: Home");
        game.Driver.WaitFor("Building:HQ");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void An_empty_boat_leads_from_the_base_to_the_squad_and_its_members_and_home_again()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Governor(player);
            // Empties each boat before the game starts, so the attack below has no troops to set
            // out with and leads to the squad.
            foreach (var boat in player.Context.Cards(CardTypes.Barrack))
                boat.AssignedIIDs = [];
        }).OnTheMap();
        Enter(game);

        game.Run("tap \"Button: Attack\"\nwait 1\ntap \"Button: Action\"");
        game.WaitForScreen(MenuModes.Squad);
        Assert.True(PVPManager.Instance.PVPHeartbeatEnabled);
        MenuController.TransitionToMode(MenuModes.SquadMember);
        game.WaitForScreen(MenuModes.SquadMember);
        game.Run("wait 1\ntap \"Button: Back\"");
        game.WaitForScreen(MenuModes.Squad);
        game.Driver.Tap("Button: Home");

        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Who_leaves_while_a_building_still_lands_finds_the_strip_on_the_map()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        Enter(game);
        // No wait after the release, so the map button is tapped while the building is still
        // settling.
        MoveABuilding(game, thenWait: 0);
        game.Driver.Tap("Button: Map");
        game.WaitForScreen(MenuModes.Archipelago);
        game.Run("wait 1\ntap \"Button: Home\"");

        game.WaitForScreen(MenuModes.MainMenu);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_base_is_left_also_when_its_edits_cannot_be_sent()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        Enter(game);
        MoveABuilding(game);
        // Set after the move and before leaving, so that what fails is sending the edits on the
        // way out.
        game.Transport.SetMsgNonce(-5);
        game.Run("back\nwait 0.6\nback");

        // Both must hold at once: the error is shown, and the player is on the map all the same.
        game.WaitUntil(() => Window.Asking && MenuController.GetMode() == MenuModes.Archipelago, "the error", 10);
        Assert.False(RBaseManager.Instance.EnteredRBase);
    }

    [Fact]
    public void A_move_is_kept_when_the_window_closes_on_the_base()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        Enter(game);
        var (id, place) = MoveABuilding(game);

        // Restarts straight from the editor. Nothing has closed it, so the move must have been
        // kept without the usual way out.
        game.Restart();
        Enter(game.OnTheMap());
        Assert.Equal(place, Island.Card(id)!.Location);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_base_that_is_lost_while_the_game_is_minimised_leads_back_to_the_map(bool isAsked)
    {
        using var game = PlayedGame.Start(PreparedPlayers.Governor).OnTheMap();
        Enter(game);
        // In the second case the question about giving up the base is already open when the loss
        // becomes known.
        if (isAsked)
            game.Run("wait 1\ntap \"Button: SpinRBase\"\nwait 0.5");
        Disarm(game);
        // The days pass while the game is minimised, and the heartbeat requested next lets it
        // learn of the loss.
        game.Run("minimise\nskip 20d\nrestore");
        game.Succeed(game.Profile.RequestRBaseHeartBeat);
        game.Run("wait 0.5");
        // Answers with Action2, since Action would give up the base, as in the test of giving up.
        if (isAsked)
            game.Run("tap \"Button: Action2\"\nwait 0.5");
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.Archipelago, "the map", 10);
        // Waits on, so that a window or a return to the base that comes late is caught too.
        game.Run("wait 3");
        Assert.False(Held || RBaseManager.Instance.EnteredRBase || Window.Asking);
        Assert.Empty(game.Problems);
    }

    /// <summary>The base will hardly hold a raid, where it would otherwise stand through all of them now and then.</summary>
    static void Disarm(PlayedGame game) => game.Server.Edit(
        game.Profile.GetUID(),
        player => player.State<ResourceBases>().Islands[Base].RemoveAll(
            card => card.TypeIn(player.Data.Definitions) == CardTypes.Building));

    /// <summary>
    /// Calls the plot's handler directly, so the plot need not be in the camera's view.
    /// </summary>
    static void TapPlot() => Plot.OnRelease(null);

    /// <summary>
    /// Needs the map on screen and a base that is not held. Ends on the island, at the banner for
    /// its new holder.
    /// </summary>
    static void Take(PlayedGame game)
    {
        TapPlot();
        game.WaitForIsland();
        game.WinBase();
        Assert.True(Held);
    }

    /// <summary>
    /// Needs the map on screen and a base that is already held; otherwise the editor never opens
    /// and the wait fails.
    /// </summary>
    static void Enter(PlayedGame game)
    {
        TapPlot();
        game.WaitForScreen(MenuModes.RBaseEditor);
        game.Driver.Wait(1);
    }

    /// <summary>By a long press and a drag. The building stays selected.</summary>
    static (MetaID ID, GridLocation Place) MoveABuilding(PlayedGame game, float thenWait = 1)
    {
        var (view, builder) = (UIGame.Instance, LevelBuilder.Instance);
        // A building on a single cell is easy to place, and its definition must allow it to be
        // moved at all.
        var card = Island.Buildings.First(card =>
            card.GridLocations().Count == 1 && BuildingCardDefinition.Definition(card)!.Repositionable && InReach(card.Location));
        var from = builder.GetGridCell(card)!;
        // The first other cell that accepts the building and can be reached by a drag; First
        // throws if there is none.
        var to = SceneObject.All<GridCell>(inactive: false).First(cell =>
            cell != from && cell.IsLayoutValid(from, Island, null) && InReach(cell.Location));

        // The press must last before the pointer moves, because it is the long press that picks
        // the building up. The short wait before the release lets the drag reach the target cell.
        game.Driver.Press(Seen(from).X, Seen(from).Y);
        game.Driver.Wait(0.7f);
        game.Driver.Move(Seen(to).X, Seen(to).Y);
        game.Run($"wait 0.2\nrelease\nwait {thenWait}");
        // The card is the island's own, so its location shows whether the drop was accepted.
        Assert.Equal(to.Location, card.Location);
        return (card.IID, card.Location);

        Vector2 Seen(GridCell cell) => view.Camera3D!.WorldToViewport(cell.Transform.Position).XY;

        // A cell is in reach if it lies well inside the screen and a pick at its centre returns
        // that same cell, so nothing else takes the press. The var pattern always matches and only
        // names the cell.
        bool InReach(GridLocation location) =>
            builder.GetGridCell(location) is var cell && Seen(cell!) is { X: > 0.1f and < 0.9f, Y: > 0.3f and < 0.8f }
            && view.ScreenPointToGridCell(view.Camera3D!.WorldToScreen(cell!.Transform.Position).XY) == cell;
    }
}
