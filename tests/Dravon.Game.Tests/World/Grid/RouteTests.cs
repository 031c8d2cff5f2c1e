/*
 * Drives route generation on a small island and checks what it yields: the way from each pier to
 * the headquarters, the tours past buildings, the sections in which a raid fights, and the light
 * and the follower that move along them. Tests mostly place building cards with Own and then call
 * Build, so that the grid, Routes and Builder reflect those cards. Shuffling is random, so those
 * tests repeat it and check properties that must hold for whatever route comes out. Sections are a
 * separate step: a reshuffled route shows in them only after they are created again.
 */
using static Dravon.RouteGenerator;

namespace Dravon.Game.Tests;

public sealed class RouteTests : GridTest
{
    [Fact]
    public void Every_pier_points_out_to_sea_and_the_nearest_is_chosen()
    {
        Build();

        Assert.Equal([0, 1, 2, 3, 4, 5], Routes.Piers!.Select(pier => pier.NeighbourIndex));
        // The number shown to players is not the position in the list: the pier at position 3
        // carries number 1, and the one at position 0 carries number 6.
        Assert.Equal([6, 5, 3, 1, 2, 4], Routes.Piers!.Select(pier => pier.PierNumberUI));
        Assert.All(Routes.Piers!, pier => AssertLeadsToHeadquarters(pier, pier.Route));
        // Compares references, not contents: the current route must be the very list that the pier
        // holds.
        Assert.Same(Routes.GetPierInfoByID(3)!.Route, Routes.CurrentRoute!.Route);
    }

    [Fact]
    public void The_search_goes_round_a_wall_and_never_through_lava()
    {
        // The wall stands on the straight line between the two cells searched below. Rows 16 to 12
        // make five cells with both ends counted, so the expected six mean one extra step to get
        // round it.
        Own("buildingWall_1", 14, 6);
        Build();
        // Clears the extra path costs, so that none of them can tip the search towards a longer
        // way than the one counted below.
        Builder.GetGrid!.ClearPathCostExtra();
        var search = PathFinding.Instance;

        var path = search.CalculatePath(Cell(16, 6), Cell(12, 6))!;
        Assert.Equal(6, path.Count);
        Assert.DoesNotContain(Cell(14, 6), path);
        Assert.Equal([Cell(9, 9)], search.CalculatePath(Cell(9, 9), Cell(9, 9)));
        // The last cell of the path tells which goal was reached. (13, 3) is next to the start or
        // nearly so, while (7, 8) is at least seven rows away.
        Assert.Same(Cell(13, 3), search.CalculatePathMultipleGoals(Cell(14, 4), [Cell(7, 8), Cell(13, 3)])![^1]);
        Assert.Null(search.CalculatePathMultipleGoals(Cell(14, 4), []));

        // The same pair of cells gave a path above. Changing the ground of the goal itself leaves
        // no detour, so the answer must be null and not a longer path.
        Cell(12, 6).SetRouteGroundCode("B01");
        Assert.Null(search.CalculatePath(Cell(16, 6), Cell(12, 6)));
    }

    [Fact]
    public void Shuffled_routes_are_unbroken_free_of_loops_and_not_always_the_same()
    {
        Build();
        foreach (var pier in Routes.Piers!)
        {
            // Routes are kept as joined strings, because a set would compare lists by reference
            // and count each one as new.
            HashSet<string> seen = [];
            for (var i = 0; i < 20; i++)
            {
                Routes.ShufflePierRoute(pier.ID, rBase: false, Cards);
                AssertLeadsToHeadquarters(pier, pier.Route);
                Assert.Distinct(pier.Route!);
                seen.Add(string.Join(' ', pier.Route!));
            }

            // The bound is loose on purpose of chance: twenty random draws may repeat, but four
            // different routes are still demanded from each pier.
            Assert.True(seen.Count > 3);
        }

        // The piers share one grid, so a temporary block left on a cell would still be there when
        // the next route is searched.
        Assert.DoesNotContain(Builder.GetGrid!.AllCells, cell => cell.Has(GridCell.FlagsType.TempBlocked));
    }

    [Fact]
    public void A_new_way_counts_the_walls_that_stand_now_and_not_those_in_the_tray()
    {
        var taken = Own("buildingWall_1", 15, 5);
        Build();
        taken.G = [1];
        Own("buildingWall_1", 14, 6);

        // Both wall cards changed after Build, so the flags below can only be right if the shuffle
        // reads the cards again: (14, 6) must gain its flag and (15, 5) must lose the one it had.
        Routes.ShufflePierRoute(3, rBase: false, Cards);

        Assert.True(Cell(14, 6).Has(GridCell.FlagsType.PathWall));
        Assert.False(Cell(15, 5).Has(GridCell.FlagsType.PathWall));
    }

    [Theory]
    [InlineData(PathFindingType.GreedyTSP)]
    [InlineData(PathFindingType.GreedyTSPMultiGoal)]
    [InlineData(PathFindingType.ScoredTSP)]
    public void A_tour_visits_buildings_in_a_sensible_order_and_leaves_walls_out(PathFindingType type)
    {
        Own("buildingGoldMine_1", 12, 8);
        Own("buildingGoldVault_1", 15, 5);
        Own("buildingWall_1", 7, 3);
        Build();
        Builder.GetGrid!.ClearPathCostExtra();

        var waypoints = Routes.GenerateValidBuildingsFromPier(3)!;
        var route = Routes.GenerateRouteFromWaypoints(3, waypoints, Cards, type)!;

        // Three waypoints come from four buildings: the vault, the mine and, last, the
        // headquarters. The wall at (7, 3) is not among them.
        Assert.Equal([false, false, true], waypoints.Select(waypoint => waypoint.IsHQ));
        AssertLeadsToHeadquarters(Routes.GetPierInfoByID(3)!, route);
        // The vault must be passed before the mine. A lower bound of 1 rules out both the start of
        // the route and the -1 that IndexOf gives for a missing cell; a missing mine fails too, as
        // the upper bound drops to -1.
        Assert.InRange(route.IndexOf(new GridLocation(15, 5)), 1, route.IndexOf(new GridLocation(12, 8)));
    }

    [Fact]
    public void Orders_are_listed_one_swap_apart_and_loops_are_cut()
    {
        List<int[]> orders = [];
        GenerateHeapPermutations(3, [0, 1, 2], orders);
        // Each order differs from the one before by one swap: 012 to 102 swaps the first two, 102
        // to 201 the first and last. Six different strings also show that each order is stored as
        // its own array, since one array swapped in place would read alike six times.
        Assert.Equal("012 102 201 021 120 210", string.Join(' ', orders.Select(order => string.Concat(order))));

        // Letters stand for rows. A occurs at positions 0 and 8, so everything between is one
        // loop, including the smaller loops from B to B and D to D, and only A and G remain.
        var route = "ABCBDEFDAG".Select(letter => new GridLocation(letter, 0)).ToList();
        RemoveRouteOverlap(route);
        Assert.Equal("AG", string.Concat(route.Select(location => (char)location.Row)));
    }

    [Theory]
    [InlineData(true, 9)]
    [InlineData(false, 2)]
    public void Tunables_replace_the_settings_that_they_spell_rightly(bool newFormat, int waypointsOfFirstPier)
    {
        MetaConstsManager.MetaConsts.RouteDataNewFormat = newFormat;
        // Covers entries of several shapes. The later wall cost wins and its third part is
        // ignored, giving 8; the unreadable ground cost leaves 1. Of the six waypoint counts the x
        // leaves entry 2 at 3, while entry 3 becomes 9, but only in the new format. The length
        // list has no value for entry 3, which stays 12.
        MetaConstsManager.MetaConsts.RouteGenerationSettings =
            ["pathCostWall:7", "pathCostWall:8:9", "pathCostGround:x", "nothing", "shuffleWaypoints:9,9,x,9,9,9",
                "shuffleLength:1,2"];

        // The constants must be set before this, as the settings take their values when they are
        // constructed.
        var settings = new RouteGenerationSettings();

        Assert.Equal((8f, 1f), (settings.PathCostWall, settings.PathCostGround));
        Assert.Equal((waypointsOfFirstPier, 12),
            (settings.ShuffleParams[3].NumWaypoints, settings.ShuffleParams[3].RouteLengthMax));
        Assert.Equal(3, settings.ShuffleParams[2].NumWaypoints);
    }

    [Fact]
    public void The_light_runs_along_the_route_and_starts_again()
    {
        Build();
        var route = Routes.CurrentRoute!.Route;
        List<int> entered = [];
        while (entered.Count <= route.Count)
        {
            Loop.Step();
            // A negative result means that no new cell was entered in this frame, so only real
            // steps are recorded.
            if (Routes.DisplayRouteCellMarkers(time: -1) is >= 0 and var step)
                entered.Add(step);
        }

        // For a route of eight cells this is 1 to 7, then 0 and 1: nine entries, which is why the
        // loop runs until there is one more than the route has cells.
        Assert.Equal([.. Enumerable.Range(1, route.Count - 1), 0, 1], entered);
        Assert.Equal(Colour.Red, Builder.GetGridCell(route[1])!.PathMarkerObj!.Get<Renderer>()!.SharedMaterial!.Colour);
    }

    [Fact]
    public void A_gun_is_level_with_the_squad_that_stands_where_a_large_building_comes_next()
    {
        Own("buildingGunLobber_1", 13, 5);
        Own("buildingWarFactory_1", 13, 6);
        Build(forRaid: true);

        var attacks = Builder.RouteSections!.SelectMany(section => section.AttackInfo).ToList();
        Assert.Contains(attacks, attack => attack.BuildingLocation == new GridLocation(13, 5));
        // The height is compared with the cell of the building under attack, not with the cell on
        // which the squad stands.
        Assert.All(attacks, attack => Assert.Equal(
            Builder.GetGridCell(attack.BuildingLocation)!.Transform.Position.Y, attack.Positioner.Pos.Y));
    }

    [Fact]
    public void However_the_way_winds_the_squad_never_fights_from_inside_a_building_that_still_stands()
    {
        // Guns fill columns 5 to 7 of row 14, with mines in row 15 and vaults in row 13, so the
        // squad finds a solid block of nine buildings.
        foreach (var (column, gun) in ((string[])["Sprinkler", "Kettle", "Coil"]).Index())
            Own($"buildingGun{gun}_1", 14, 5 + column);
        foreach (var column in (int[])[5, 6, 7])
        {
            Own("buildingGoldMine_1", 15, column);
            Own("buildingGoldVault_1", 13, column);
        }

        Build(forRaid: true);
        for (var i = 0; i < 40; i++)
        {
            Routes.ShufflePierRoute(3, rBase: false, Cards);
            Routes.SelectPierRoute(3, Cards);
            // The sections must be created anew after each shuffle and selection, or the fights
            // checked below would belong to the previous route.
            Builder.CreateRouteSections(Cards);
            List<GridLocation> fallen = [];
            foreach (var attack in Builder.RouteSections!.SelectMany(section => section.AttackInfo))
            {
                var under = Builder.GetGrid!.HexAt(attack.Positioner.Pos).ToGridLocation();
                var inside = Cards.GetBuildingCardAtLocation(under);
                Assert.True(
                    inside == null || fallen.Contains(inside.Location),
                    $"{attack.BuildingLocation} from {under}, way {string.Join(' ', Routes.CurrentRoute!.Route)}");
                // Added only after the check, so standing inside the building now being attacked
                // counts as a failure, while the ground of one beaten earlier is allowed.
                fallen.Add(attack.BuildingLocation);
            }
        }
    }

    [Fact]
    public void The_headquarters_is_the_last_fight_and_every_promised_one_is_fought()
    {
        foreach (var (row, column) in ((int, int)[])[(10, 8), (10, 4), (8, 6), (12, 6)])
            Own("buildingGunLobber_1", row, column);
        Build(forRaid: true);
        foreach (var pier in Routes.Piers!)
        {
            for (var i = 0; i < 5; i++)
            {
                Routes.ShufflePierRoute(pier.ID, rBase: false, Cards);
                Routes.SelectPierRoute(pier.ID, Cards);
                // Counted before the rebuild, so the promise made for the selected route is
                // compared with the fights really laid out. The headquarters is part of both
                // counts.
                var promised = Routes.GetBuildingsToFight().Count;
                Build(forRaid: true);
                GridLocation[] fights =
                    [.. Builder.RouteSections!.SelectMany(section => section.AttackInfo).Select(attack => attack.BuildingLocation)];
                Assert.Equal(Centre, fights[^1]);
                Assert.Equal(promised, fights.Length);
            }
        }
    }

    [Fact]
    public void A_follower_goes_from_stop_to_stop_and_keeps_its_place_in_the_line()
    {
        Own("buildingGuardWave_1", 14, 6);
        Build(forRaid: true);
        var spawn = new SceneObject("Spawn") { Active = false }.Add<PlayerBaseSpawn>();
        spawn.InitialReservationId = RouteHandler.ReservationId.Priority4;
        var (member, follower) = (new SceneObject("Member"), new RouteHandler());
        follower.Initialise(spawn, member);
        follower.RouteMoveSpeed = follower.RouteMoveSpeedTarget = 30;

        // The follower starts in the first section, so its first step leads to the second. Asking
        // for attack sections only must still return each of these, which means that none is
        // passed over.
        foreach (var section in Builder.RouteSections!.Skip(1))
        {
            Assert.Same(section, follower.StepRouteSection(attackSectionOnly: true));
            Assert.True(Loop.StepUntil(() =>
            {
                follower.UpdateRoute(member, null);
                return follower.GridLocation == section.Location;
            }));

            var stand = Builder.GetGridCell(
                section.AttackInfo[0].BuildingLocation)!.BuildingController!.SquadPositioner!.Transform;
            // The place in line is an offset from the squad's stand along its right side, 2.25 for
            // this reservation, and must be the same at each stop.
            Assert.True(member.Transform.Position.Near(stand.Position + stand.Right * 2.25f, 0.01f));
            Assert.True(member.Transform.Rotation.Near(stand.Rotation, 0.1f));
        }

        // With no section left the step returns null, and the blend stays at its end value of 1.
        Assert.Null(follower.StepRouteSection(attackSectionOnly: false));
        Assert.Equal(1, follower.SectionBlend);
    }
}
