/*
 * Edits land, routes and building layouts in a fully played game and checks what remains after a
 * restart or a forced reboot. Edits enter the request queues of their managers, and the tests
 * differ in whether these are flushed, dropped or interrupted before the session ends. Builder,
 * Editor, Home and Hut look up their object on each use, so they stay right after a restart,
 * whereas a card kept in a local variable would belong to the old session.
 */
namespace Dravon.Game.Tests;

/// <summary>Edits of the home island in the whole game, where restarts and quits come between.</summary>
public sealed class PlayedEditTests
{
    static readonly GridLocation Meadow = new(14, 5), Free = new(15, 7);

    static LevelBuilder Builder => LevelBuilder.Instance;

    static MapEditorManager Editor => MapEditorManager.Instance;

    static IslandCards Home => Editor.EditorIslandCards()!;

    static MetaCard Hut => Home.Card(CardTypes.Building, "buildingGuardWave_1")!;

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Land_and_routes_of_the_last_moment_are_kept(bool windowCloses)
    {
        // Eight neighbouring cells in order, compared below as a whole list, so a route that comes
        // back shortened or reordered fails.
        List<GridLocation> detour =
            [new(16, 6), new(16, 7), new(15, 6), new(14, 6), new(13, 6), new(12, 6), new(11, 6), new(10, 6)];
        using var game = PlayedGame.Start();

        // Neither a quick command nor a refused one uses up its nonce.
        game.Profile.RequestMissionData([]);
        game.Profile.RequestOverload("nothing");
        // Neither the land nor the route is flushed here: the way the session ends must see to it
        // that both are sent.
        var height = Raise(Meadow);
        RouteCommitManager.Instance.AddRequest(3, detour, false);

        if (windowCloses)
            game.Restart();
        else
            Reboot(game);

        Assert.Equal(height, Builder.GetGridCell(Meadow)!.GetGroundHeight());
        Assert.Equal(detour, Home.GetPierPathCard()!.GetPierPath(0, 3));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void A_command_that_a_restart_has_dropped_does_not_block_its_queue()
    {
        using var game = PlayedGame.Start();
        // With this error set the commands flushed below stay unanswered, so the reboot meets them
        // on their way.
        game.Transport.SetServerError(ServerDataManager.ServerErrorType.UserCancel, ""); // nothing goes out any more
        Raise(Meadow);
        LandscapingManager.Instance.FlushHomeRequests();
        CollectionManager.Instance.AddRequest(Hut.IID);
        CollectionManager.Instance.FlushRequests(null);
        Reboot(game);

        Assert.False(CollectionManager.Instance.HasRequest(Hut.IID));
        // A new edit after the reboot shows that the queue moves again. It must become empty with
        // nothing in flight, or a dropped command is still holding it up.
        Raise(Free);
        var edits = LandscapingManager.Instance;
        game.WaitUntil(() => edits.LandscapingRequests.Count == 0 && !edits.InFlight, "the land to be sent");
    }

    [Fact]
    public void A_building_is_taken_off_a_layout_and_put_back_elsewhere_while_the_live_island_stays()
    {
        using var game = PlayedGame.Start();
        var before = Hut.Location;
        Editor.OnOpenLayoutEditor();
        game.Succeed(done => IslandManager.Instance.ValidateLayouts("layout1", done));
        ShowLayout();

        // The headquarters is taken off by its own call, then the rest together, after which
        // nothing removable may be left.
        Editor.LayoutEditorRemoveBuilding(Home.BuildingCards("HomeBase")[0].IID);
        Editor.LayoutEditorRemoveAllBuildings();
        Assert.Contains(Hut.IID, Editor.LayoutEditorRemovedBuildings());
        Assert.Equal(0, Editor.LayoutEditorRemovableBuildingCount());
        game.Succeed(done => LandscapingManager.Instance.FlushRequests([2], done));
        // A layout that lacks its buildings is stored but does not count as valid.
        Assert.False(IslandManager.ProfileLayoutValid("layout2"));
        ShowLayout();
        Assert.Null(Builder.GetGridCell(before)!.BuildingObj);

        // Placing puts the hut on the shown island only; the move request below is what carries it
        // to the server. Row goes before column in that request.
        Assert.True(Editor.LayoutEditorPlaceBuilding(Hut, Free));
        game.WaitUntil(() => Builder.GetGridCell(Free)!.BuildingObj != null, "the hut");
        LandscapingManager.Instance.AddRequest(new BuildMoveRequest(Hut.IID, Free.Row, Free.Column, 0, 0, false));
        game.Succeed(done => LandscapingManager.Instance.FlushRequests([2], done));

        game.Restart();
        // The live island keeps the hut where it was, and only the stored layout has it on the
        // free cell.
        Assert.Equal(before, Hut.Location);
        Assert.NotNull(new IslandCards("layout2", null, null).GetBuildingCardAtLocation(Free));
        Assert.Empty(game.Problems);

        void ShowLayout()
        {
            // The build reports its end through a callback, so the helper waits for the flag
            // before cells are looked at.
            var (islands, shown) = (IslandManager.Instance, false);
            islands.BuildLayoutEditorIsland(islands.QuadrantRoot, "layout2", "", "", false, () => shown = true);
            game.WaitUntil(() => shown, "the layout");
        }
    }

    /// <summary>
    /// Returns the height asked for in the newest request, so it relies on raising the ground to
    /// queue one at once.
    /// </summary>
    static int Raise(GridLocation location)
    {
        Builder.GetGridCell(location)!.RaiseGroundHeight();
        return LandscapingManager.Instance.LandscapingRequests[^1].NewHeight;
    }

    /// <summary>
    /// Forces the client to restart as after a server error, then waits until the front end is
    /// back, since managers and cards are only usable from there.
    /// </summary>
    static void Reboot(PlayedGame game)
    {
        ServerErrorHandler.ForceRestart();
        game.WaitForFrontEnd();
    }
}
