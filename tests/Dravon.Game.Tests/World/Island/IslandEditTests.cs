/*
 * Follows a player's edits from the request queue to the server and back: moved buildings, raised
 * land, routes, layouts, themes, mine taps and resource bases. AddRequest only queues a change; a
 * timer or an explicit flush sends it. Tests wait for the answer through IslandGame and often
 * restart the game, so that what they then read is what was saved. The managers are shared single
 * instances, and a request carries a flag that tells whether it belongs to the home island or to a
 * resource base.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class IslandEditTests : IDisposable
{
    static readonly GridLocation Meadow = new(14, 5), Free = new(15, 7);

    /// <summary>
    /// The ice theme is owned from the start because a layout is given it later.
    /// </summary>
    readonly IslandGame game = new(profile =>
    {
        profile.Add("attributeThemeICE_0");
        PreparedPlayers.UncoverSea(profile);
    });

    static LandscapingManager Edits => LandscapingManager.Instance;

    static MapEditorManager Editor => MapEditorManager.Instance;

    /// <summary>
    /// Looked up anew at each use, so its location follows the latest model and is not that of a
    /// card held from before an edit.
    /// </summary>
    MetaCard Hut => game.Home.Card(CardTypes.Building, "buildingGuardWave_1")!;

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_moved_building_raised_land_and_a_shuffled_route_are_back_after_a_restart()
    {
        game.ShowHome();
        Edits.AddRequest(Move(Hut, Free));
        game.Pass(TimeSpan.FromMinutes(1));
        Assert.Single(Edits.BuildMoveRequests); // a move alone does not start the timer

        var cell = game.Builder.GetGridCell(Meadow)!;
        cell.RaiseGroundHeight();
        cell.RaiseGroundHeight();
        // Two raises of one cell leave a single request, which holds the final height.
        var height = Assert.Single(Edits.LandscapingRequests).NewHeight;
        // The land edit starts the timer that the move alone did not, and both must reach the
        // server. An empty queue is not enough, as a request may still be on its way, hence the
        // check for InFlight.
        Assert.True(game.Loop.StepUntil(() => Edits.LandscapingRequests.Count == 0 && !Edits.InFlight));

        game.Builder.Route!.ShufflePierRoute(3, false, game.Home);
        var route = game.Builder.Route.GetPierInfoByID(3)!.Route;
        game.Succeed(done => RouteCommitManager.Instance.UpdateFlushRequests(force: true, done));

        game.Restart();
        game.ShowHome();
        Assert.NotNull(game.Builder.GetGridCell(Free)!.BuildingObj);
        Assert.Equal(height, game.Builder.GetGridCell(Meadow)!.GetGroundHeight());
        Assert.Equal(route, game.Builder.Route!.GetPierInfoByID(3)!.Route);
    }

    [Fact]
    public void Each_layout_keeps_its_own_places_land_routes_and_theme()
    {
        // Steps sideways from (16, 6) to (16, 7) at once, which makes it easy to tell from the
        // route that the live island has.
        List<GridLocation> detour =
            [new(16, 6), new(16, 7), new(15, 6), new(14, 6), new(13, 6), new(12, 6), new(11, 6), new(10, 6)];
        Edits.AddRequest(Raise(Free, 3)); // still queued when the editor opens: it belongs to the live island
        Editor.OnOpenLayoutEditor();
        game.Succeed(done => IslandManager.Instance.ValidateLayouts("layout1", done));
        Editor.SetEditLayout("layout2");
        // Drops the cached model so that the next one is built for layout2; the second call below
        // does the same to bring in the requests queued since.
        Editor.InvalidateIslandCards();
        Edits.AddRequest(Raise(Meadow, 4));
        Edits.AddRequest(Move(Hut, Meadow));
        Editor.InvalidateIslandCards();
        // Queued edits already show in the model, before anything has been sent.
        Assert.Equal((Meadow, 4), (Hut.Location, HeightOf(game.Home, Meadow)));

        game.Succeed(done => Edits.FlushRequests([2], done));
        RouteCommitManager.Instance.AddRequest(3, detour, false);
        game.Succeed(done => RouteCommitManager.Instance.FlushRequests(done));
        IslandManager.Instance.SelectLayoutTheme(game.Home, "layout2", "attributeThemeICE_0");
        game.Succeed(done => IslandManager.Instance.FlushLayoutRequests(game.Home, done));

        game.Restart();
        var (live, second) = (game.Home, new IslandCards("layout2", null, null));
        // The raise queued before the editor opened reaches both layouts, while the one made in
        // layout2 stays there: the live island has no entry for the meadow.
        Assert.Equal((3, null), (HeightOf(live, Free), HeightOf(live, Meadow)));
        Assert.Equal((3, 4), (HeightOf(second, Free), HeightOf(second, Meadow)));
        Assert.Null(live.GetBuildingCardAtLocation(Meadow));
        Assert.NotNull(second.GetBuildingCardAtLocation(Meadow));
        // Routes are stored by layout first and then by pier: index 1 is layout2 and index 0 the
        // live island.
        Assert.Equal(detour, second.GetPierPathCard()!.GetPierPath(1, 3));
        Assert.NotEqual(detour, live.GetPierPathCard()!.GetPierPath(0, 3));
        Assert.Equal(["TRO", "ICE", "TRO"],
            IslandManager.IslandLayoutKeys().Select(key => IslandManager.Instance.LayoutTheme(live, key)));
    }

    [Fact]
    public void A_move_that_the_server_refuses_is_an_error_and_changes_nothing()
    {
        var before = Hut.Location;
        bool? failed = null;
        // The target is the cell where routes to the headquarters end, so it is not free to build
        // on.
        Edits.AddRequest(Move(Hut, new GridLocation(10, 6)));
        // Null means that no answer has come yet, which lets the wait below tell silence from an
        // answer without error.
        Edits.FlushRequests(null, error => failed = error);
        game.Loop.StepUntil(() => failed != null);

        Assert.Equal((true, before), (failed, Hut.Location));
    }

    [Fact]
    public void A_picture_that_another_program_holds_is_as_good_as_none()
    {
        // FileShare.None keeps others from opening the file while the stream is open, so the
        // loader must turn that failure into null and not let it escape.
        using (new FileStream(IslandManager.LayoutPictureFile("layout1"), FileMode.Create, FileAccess.Write, FileShare.None))
            Assert.Null(MapEditorManager.LoadLayoutTexture("layout1"));
    }

    [Fact]
    public void A_layout_is_drawn_again_only_when_it_is_in_use_or_its_picture_is_gone()
    {
        Editor.SetMapEditorEnabled(true);
        Editor.OnOpenLayoutEditor();
        game.Succeed(done => IslandManager.Instance.ValidateLayouts("layout1", done));
        Draw();
        Assert.Equal(256, MapEditorManager.LoadLayoutTexture("layout2")!.Width / UIManager.DefinitionScalar);

        // Text in place of a picture cannot be loaded, so a layout loads again later only if it
        // was really redrawn.
        File.WriteAllText(IslandManager.LayoutPictureFile("layout1"), "old");
        File.WriteAllText(IslandManager.LayoutPictureFile("layout2"), "old");
        File.Delete(IslandManager.LayoutPictureFile("layout3"));
        Assert.Null(MapEditorManager.LoadLayoutTexture("layout3"));
        Draw();
        // layout1 is redrawn because it is in use and layout3 because its file is gone. layout2
        // has a file and is not in use, so the spoiled text stays and loads as null.
        Assert.Equal([true, false, true],
            IslandManager.IslandLayoutKeys().Select(key => MapEditorManager.LoadLayoutTexture(key) != null));

        void Draw()
        {
            using var log = new LogWatch();
            var done = false;
            IslandManager.Instance.BuildLayoutEditorIslandImages(
                game.Root, IslandManager.IslandLayoutKeys(), "layout1", game.Camera, () => done = true);
            // The problems logged during the drawing become the message if it does not finish in
            // time.
            Assert.True(game.Loop.StepUntil(() => done), string.Join('\n', log.Problems));
        }
    }

    [Fact]
    public void Taps_on_mines_are_sent_together_after_a_pause()
    {
        var collections = CollectionManager.Instance;
        game.Edit(profile =>
        {
            var mine = profile.Add("buildingGoldMine_1");
            (mine.GridX, mine.GridY, mine.LastCollectTime) = (5, 14, new ServerTime(profile.Now.AddHours(-2)));
        });
        var id = game.Profile.FindCard("buildingGoldMine_1")!.IID;

        collections.AddRequest(id);
        // Short enough for the second tap to arrive before the first is sent; the gold is still
        // 1000 after both waits.
        game.Loop.Step(50);
        collections.AddRequest(id);
        game.Loop.Step(50);
        Assert.Equal(1000, game.Profile.Gold);

        Assert.True(game.Loop.StepUntil(() => !collections.HasRequest(id)));
        // Two hours of output are worth 300, and the two taps together are paid once.
        Assert.Equal(1300, game.Profile.Gold);
    }

    [Fact]
    public void Unreadable_routes_are_repaired_at_boot_even_without_a_headquarters()
    {
        // Spoils the stored routes and also takes away the headquarters, so the repair cannot rely
        // on its card to know where routes end.
        game.Rewrite(profile =>
        {
            profile.Remove(profile.FindByFID("buildingHQ_1")!);
            var paths = profile.FindByFID(PierPaths.CardID)!;
            (paths.X, paths.Y) = ([99, 7], [-3]);
        });

        var card = IslandManager.GetProfilePathCard(showError: false)!;
        // Each of the six piers must have a route again, and it must still end at the cell in the
        // centre.
        Assert.All(
            Enumerable.Range(0, 6), pier => Assert.Equal(new GridLocation(10, 6), card.GetPierPath(0, pier)![^1]));
    }

    [Fact]
    public void A_resource_base_is_captured_rearranged_pays_and_is_given_up()
    {
        const string BaseID = "rbaseGold1";
        game.Succeed(done => game.Profile.RequestRBaseAdd(BaseID, done));
        // Having the base on the profile is not enough: it must be won before it can be entered.
        Assert.True(Refused(done => RBaseManager.Instance.EnterRBase(BaseID, "", done)));

        MetaCard? before = null;
        // Keeps the card that the attack returns, against which CapturedRBase later tells whether
        // the base has changed hands.
        Assert.False(Refused(done => before = RBaseManager.Instance.AttackRBase(BaseID, "TRO", done)));
        Assert.True(Refused(RBaseManager.Instance.SpinForRBaseEnemy)); // too early
        game.Succeed(game.Profile.RequestRBaseAttackStart);
        game.Succeed(done => RBaseManager.Instance.EndAttackRBase(true, new MetaEndMissionData { W = true }, done));
        Assert.True(RBaseManager.CapturedRBase(before));

        // Queued for the home island before the base is entered. It must not end up on the base,
        // which is checked after the restart.
        Edits.AddRequest(Raise(new GridLocation(14, 5), 1));
        var island = Enter();
        var hut = island.GetBuildingCardAtLocation(new GridLocation(11, 13))!;
        // Looks for a cell that is land on this island and holds neither a building nor a
        // placement, so the server has no ground to refuse the move.
        var free = island.IslandDefinition!.Heights.Keys.First(
            cell => island.GetBuildingCardAtLocation(cell) == null && island.GetPlacementCardAtLocation(cell) == null);
        // Move builds requests for the home island, so the flag is set here to send this one to
        // the base.
        Edits.AddRequest(Move(hut, free) with { EditRBase = true });
        Edits.AddRequest(Raise(free, 3, rBase: true));
        game.Succeed(done => Edits.FlushRequests(null, done));
        game.Builder.Route!.ShufflePierRoute(0, true, island);
        var route = game.Builder.Route.GetPierInfoByID(0)!.Route;
        game.Succeed(done => RouteCommitManager.Instance.FlushRequests(done));

        // Seventeen hours contain two full spells of eight; the hour left over adds nothing to the
        // sum expected below.
        game.Restart(away: TimeSpan.FromHours(17));
        island = Enter();
        Assert.Equal((hut.FID, 3), (island.GetBuildingCardAtLocation(free)?.FID, HeightOf(island, free)));
        Assert.Equal(route, game.Builder.Route!.GetPierInfoByID(0)!.Route);
        Assert.Equal(1, HeightOf(new IslandCards(assetLOD: 0), new GridLocation(14, 5)));
        Assert.Equal(["commodityGold:6336"], // twice eight hours in one barge
            game.Profile.GetFriendlyCards("miscRBaseDrop").SelectMany(drop => drop.Rewards!));

        // Left unsent when the base is given up: the queue must be emptied, as the land that it
        // would change is no longer the player's.
        Edits.AddRequest(Raise(free, 1, rBase: true));
        game.Succeed(RBaseManager.Instance.SpinAndExitRBase);
        Assert.Empty(Edits.LandscapingRequests);
        Assert.False(game.Profile.FindCard(BaseID)!.OwnRBase());

        // Used again after the restart, since the visit itself is not kept and the base has to be
        // entered and shown anew.
        IslandCards Enter()
        {
            Assert.False(Refused(done => RBaseManager.Instance.EnterRBase(BaseID, "", done)));
            Editor.SetMapEditorEnabled(true);
            return game.Show(RBaseManager.Instance.RBaseIslandCards!);
        }
    }

    [Theory]
    [InlineData("rbaseGold1")]
    [InlineData("rbaseOil2")]
    [InlineData("rbaseElixir3")]
    public void Every_pier_of_a_resource_base_can_be_given_other_routes(string id)
    {
        game.Succeed(done => game.Profile.RequestRBaseAdd(id, done));
        Assert.False(Refused(done => RBaseManager.Instance.AttackRBase(id, "TRO", done)));
        game.Succeed(game.Profile.RequestRBaseAttackStart);
        game.Succeed(done => RBaseManager.Instance.EndAttackRBase(true, new MetaEndMissionData { W = true }, done));
        Assert.False(Refused(done => RBaseManager.Instance.EnterRBase(id, "", done)));
        Editor.SetMapEditorEnabled(true);
        var island = game.Show(RBaseManager.Instance.RBaseIslandCards!);

        var routes = game.Builder.Route!;
        Assert.NotEmpty(routes.Piers!);
        foreach (var pier in routes.Piers!)
        {
            HashSet<string> drawn = [];
            for (var shuffle = 0; shuffle < 10; shuffle++)
            {
                // Reset each time, so the check after the shuffle shows that this very call
                // succeeded and not an earlier one.
                pier.WasShuffled = false;
                routes.ShufflePierRoute(pier.ID, rBase: true, island);
                Assert.True(pier.WasShuffled);
                drawn.Add(string.Concat(pier.Route!));
            }

            // Ten draws cannot give more than ten routes, so the lower bound does the work: a pier
            // that always gets the same route fails.
            Assert.InRange(drawn.Count, 2, 10);
        }

        // Sends the last route of each pier, so the server has to accept them as well.
        game.Succeed(done => RouteCommitManager.Instance.FlushRequests(done));
    }

    static BuildMoveRequest Move(MetaCard card, GridLocation to) =>
        new(card.IID, to.Row, to.Column, 0, 0, EditRBase: false);

    static LandscapingRequest Raise(GridLocation cell, int height, bool rBase = false) =>
        new() { Row = cell.Row, Column = cell.Column, NewHeight = height, EditRBase = rBase };

    /// <returns>Null for a cell that was never changed.</returns>
    static int? HeightOf(IslandCards island, GridLocation cell)
    {
        var card = island.FirstCard(CardTypes.Island)!;
        // The card holds three parallel lists: columns, rows and heights. The position of the
        // matching pair of column and row is used in the third: with columns 5, 7, rows 14, 15 and
        // heights 4, 3, the cell (15, 7) is at index 1 and has height 3. Missing lists count as
        // empty and give null.
        var index = (card.X ?? []).Zip(card.Y ?? []).ToList().IndexOf((cell.Column, cell.Row));
        return index < 0 ? null : card.A![index];
    }

    /// <summary>
    /// Tells a refusal from an error: the answer has a flag for each, and an error fails the test
    /// whichever way the refusal goes. The request is reported to Send as done without error,
    /// because a refusal is an answer that callers may expect.
    /// </summary>
    bool Refused(Action<RBaseManager.RBaseResponseDel> request)
    {
        var refused = false;
        game.Send(done => request((error, fail) =>
        {
            refused = fail;
            done(false);
            Assert.False(error);
        }));
        return refused;
    }
}
