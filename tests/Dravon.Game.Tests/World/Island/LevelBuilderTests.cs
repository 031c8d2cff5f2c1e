/*
 * Checks what the level builder puts up, changes and unloads as islands are shown, edited and
 * raided, together with the lighting, culling, camera framing and sea that go with them. Most
 * tests show or raid an island through the shared IslandGame, then ask the builder for cells,
 * routes or loaded assets. The builder is a single instance that keeps the state of the last
 * island built, so its answers hold only until the next Show or Raid. Changes that need frames to
 * take effect are followed by steps of the loop.
 */
using Mode = Dravon.RenderSettingsComponent.Mode;

namespace Dravon.Game.Tests;

public sealed class LevelBuilderTests : IDisposable
{
    /// <summary>
    /// The test framework makes a new instance of the class for each test, so every test has its
    /// own game and Dispose ends it.
    /// </summary>
    readonly IslandGame game = new();

    LevelBuilder Builder => game.Builder;

    public void Dispose() => game.Dispose();

    [Fact]
    public void Every_mission_in_a_row_has_its_own_route_with_the_buildings_facing_the_squad()
    {
        using var log = new LogWatch();
        // Missions whose first stage uses the same island card are tried once, through the first
        // of them.
        foreach (var mission in MetaMissionsGlobalManager.Missions.DistinctBy(
            mission => mission.Stages[0].IslandCardFID))
        {
            // Without placements there would be no headquarters to attack, which the checks below
            // rely on.
            if (mission.Stages[0].Placements.Length == 0)
                continue;

            var island = game.Raid(mission.Hash);
            var attacks = Builder.RouteSections!.SelectMany(section => section.AttackInfo).ToList();
            Assert.Contains(Builder.StartLocation, island.IslandDefinition!.PierLocations());
            Assert.Contains(attacks,
                attack => island.GetBuildingCardAtLocation(attack.BuildingLocation)!.FID.HasPrefix("buildingHQ"));
            // Camera position and camera target are two paths travelled together, so their control
            // points must pair up.
            Assert.Equal(Builder.RouteLinearPathCameraPos!.NumControlPoints,
                Builder.RouteLinearPathCameraTarget!.NumControlPoints);
            foreach (var attack in attacks)
            {
                var building = Builder.GetGridCell(attack.BuildingLocation)!.BuildingController!;
                var toBuilding = building.Transform.Position - attack.Positioner.Pos;
                // The heading is in degrees and Rot in radians, hence the conversion. DeltaAngle
                // takes the shorter way round, so headings of 350 and 10 are 20 apart and not 340.
                var off = Maths.DeltaAngle(toBuilding.Heading, attack.Positioner.Rot * Maths.RadToDeg);
                Assert.True(MathF.Abs(off) < 35,
                    $"{mission.Hash}: the squad looks {off} degrees past {building.BuildingCardFriendlyID}");

                Assert.True(
                    toBuilding.Y == 0, $"{mission.Hash}: {building.BuildingCardFriendlyID} is fought across a cliff");

                // The nearest cell is sought on the flat, ignoring height, so that a difference in
                // height shows up in the next check instead of picking another cell.
                var under = Builder.GetGrid!.AllCells.MinBy(
                    cell => (cell.Transform.Position - attack.Positioner.Pos).Flat.Length())!;
                Assert.True(
                    (under.Transform.Position - attack.Positioner.Pos) is { Y: 0 } gap && gap.Length() < 9.1f,
                    $"{mission.Hash}: the squad stands in the sea or the air before {building.BuildingCardFriendlyID}");
                Assert.True(under.PlacementObj == null, $"{mission.Hash}: the squad stands in an obstacle");
            }

            var (last, way) = (attacks[^1], Builder.RouteLinearPathCameraPos);
            // The end is the share of the whole path at which the last stop lies, so the flight
            // beyond that stop is not judged.
            var (headquarters, end) = (Builder.GetGridCell(last.BuildingLocation)!.Transform.Position,
                way.LengthToSegment(last.Positioner.RouteStepIndexPos) / way.TotalLength);
            // Takes 200 samples from the start to just short of the last stop; part 100 is half of
            // the way there. Height is left out, so flying over the headquarters counts as flying
            // through it.
            var nearest = Enumerable.Range(0, 200)
                .Min(part => (way.Position(end * part / 200) - headquarters).Flat.Length());
            Assert.True(nearest > 18, $"{mission.Hash}: the camera flies through the headquarters");
        }

        Assert.Empty(log.Problems);
    }

    [Fact]
    public void The_route_that_the_player_chose_on_the_map_is_the_missions()
    {
        var scouted = game.Show(game.Choose("isle03"));
        // Swaps pier 0 for 1 and 1 for 0, so the test relies on the island starting with one of
        // these two.
        var other = 1 - Builder.Route!.CurrentRoute!.PierID;
        Builder.Route.SelectPierRoute(other, scouted);

        // The raid chooses the mission and builds the level anew, and the route picked while
        // scouting has to outlast both.
        game.Raid("isle03");

        Assert.Equal(other, Builder.Route!.CurrentRoute!.PierID);
        Assert.Equal((13.5f, 6f), (Builder.GetGrid!.Info.CellWidth, Builder.GetGrid.Info.HeightStep));
    }

    [Fact]
    public void What_two_islands_share_stays_loaded_and_the_rest_goes()
    {
        game.ShowHome();
        // Both factories are fetched while the home island is loaded: the ground piece is needed
        // by the next island too, the cover is not.
        var (grass, cover) = (Factory(Builder.FindKitPieceGround("G01")!.AssetKey(0)),
            Factory("PF:Assets/World/Decor/BPLT/IslandCover.prefab"));
        var template = grass.Prefab;
        Builder.GetIslandCentreRadius(out _, out var homeRadius, out _, out _, out _);

        game.Show(game.Choose("tut1"));

        // The very same prefab object shows that the grass was kept and not unloaded and loaded
        // again.
        Assert.Same(template, grass.Prefab);
        Assert.Null(cover.Prefab);
        Assert.True(Builder.GetIslandCentreRadius(out _, out var radius, out _, out _, out _) && radius < homeRadius);

        static IGameAssetFactory Factory(string key) => LevelBuilder.FactoryOf(key)!;
    }

    [Fact]
    public void Ground_shows_cliffs_above_lower_land_and_small_things_only_in_a_raid()
    {
        game.ShowHome();
        // The two cells are neighbours. The first has no cliff until the second is lowered, which
        // must uncover its side, while (12, 6) has one from the start.
        var (flat, beside) = (new GridLocation(15, 6), new GridLocation(15, 7));
        Assert.Equal((false, true, false), (Shows(flat, "Cliff"), Shows(new(12, 6), "Cliff"), Shows(flat, "Near")));
        Assert.False(Builder.GetGridCell(new GridLocation(5, 6))!.Host.Active); // locked land

        Builder.GetGridCell(beside)!.LowerGroundHeight();
        game.Loop.Step();
        Assert.True(Shows(flat, "Cliff"));

        game.Raid("tut1");
        Assert.True(Shows(Builder.Route!.CurrentRoute!.Route[1], "Near"));
        // Inactive parts are left out of the search, so distant ground may exist in a raid but
        // must not be on show.
        Assert.DoesNotContain(game.Root.AllBelow<MeshRenderer>(inactive: false), part => part.Host.Name == "Far");

        bool Shows(GridLocation cell, string part) => Builder.GetGridCell(cell)!.GroundObj!.Below(part)!.Active;
    }

    [Fact]
    public void New_land_gets_its_path_and_its_jungle_sinks_while_the_chests_are_dropped()
    {
        game.ShowHome();
        // The deed goes into the profile first, because the rebuild of the segment has to find the
        // land owned.
        game.Edit(profile => profile.Add(HomeLand.DeedOf(4)));
        Builder.RebuildSegment(4, game.Home, autoShuffle: true);
        Assert.True(Builder.GetPierPosRot(4, addPierDrop: false, out var pier, out var outward));

        var landing = Builder.GetGridCell(new GridLocation(13, 0))!;
        var pivot = Builder.IslandCover!.GetSegmentPivot(-2)!.Transform;
        Assert.Equal((true, "P01"), (landing.Host.Active, landing.GetGroundCode()));
        // The cover's pivot must sit on the pier of the new segment and turn the same way, or the
        // jungle would sink in the wrong place.
        Assert.True(pivot.Position.Near(pier, 0.05f) && pivot.Rotation.Near(outward));

        List<string> events = [];
        // Plays a copy of the collapse timeline with a callback of its own. The callback only
        // notes the names of the events, so the list proves their order as well as their number.
        var timeline = Builder.IslandCover.CollapseTimeline!.Host.Copy().Get<TimelineController>()!;
        timeline.EventCallback = data =>
        {
            events.Add(data.TimelineEvent!.Host.Name);
            return default;
        };
        Assert.True(game.Loop.StepUntil(() => timeline.Time >= timeline.EndTime));
        Assert.Equal(["LootDrop1", "LootDrop2", "LootDrop3", "LootDrop4", "LootDrop5"], events);
        Assert.True(timeline.Host.Below("Blocker")!.Transform.Position.Y < -6);
    }

    [Fact]
    public void The_sky_is_swapped_while_the_island_is_on_show()
    {
        game.ShowHome();

        Builder.ReloadSkyBox(Mode.Night);
        game.Loop.Step(2);

        // The sky is the last of the extra roots. The old one must also be unloaded, or both would
        // stay in memory after a swap.
        Assert.StartsWith("SkyNight", Builder.ExtraRoots()[^1].Name);
        Assert.False(Builder.IsIslandAssetLoaded("SkyDay"));
    }

    [Fact]
    public void Plain_piers_give_way_to_those_of_a_guest_and_are_put_up_once_the_island_is_looked_at()
    {
        game.Show(new IslandCards(game.Home.AllCards())); // bare cards make no guest
        Assert.True(Builder.IsIslandAssetLoaded("PierPvP01"));

        // The upgrade first only takes the plain piers away. The guest's piers are loaded when the
        // map editor is enabled below, and not before.
        Builder.CheckForPierUpgrade();
        game.Loop.Step(5);
        Assert.True(Builder.PiersObj == null && !Builder.IsIslandAssetLoaded("PierPvP01"));

        MapEditorManager.Instance.SetMapEditorEnabled(true);
        game.Loop.Step(2);
        Assert.True(Builder.IsIslandAssetLoaded("PierPvPVIP01") && Builder.GetPierObjectByID(3) != null);
    }

    [Fact]
    public void The_headquarters_flies_the_emblem_of_the_islands_cartel()
    {
        // Calls the build directly because Show passes -1 as the clan index. Index 7 must be
        // padded to two digits to find the textures ending in 07.
        game.Finish(IslandManager.Instance.BuildUIIsland(game.Root, game.Home, clanIndex: 7, true, false));

        var cloth = game.Root.Below<ClanBrand>()!.Get<Renderer>()!.Material!;
        Assert.Equal("CLN_Logo_07", cloth.GetTexture("_MainTex")!.Name);
        Assert.Equal("CLN_LogoMask_07", cloth.GetTexture("_MaskTex")!.Name);
    }

    [Fact]
    public void Culling_shows_what_the_camera_sees_and_whole_buildings()
    {
        var island = game.Raid("isle14");
        var culling = new SceneObject("Culling").Add<CullingManager>();
        culling.RegisterBuildings(Builder.Route!.GetBuildingsOnRoute()!, Builder.Route.CurrentRoute!.Route, island);
        var hq = island.BuildingCards("HomeBase")[0];

        game.LookFrom(Builder.RouteSections![0].Positioner);
        // The level is made inactive so that its component has its camera before it wakes. The
        // assignments below run from left to right: first the camera, then the activation.
        var level = new SceneObject("Level") { Active = false };
        (level.Add<LevelComponents>().CameraViewGame, level.Active) = (Camera.Main!.Host, true);
        CameraManager.Instance.OnLevelReady();
        game.Loop.Step();
        Assert.True(IsShown(Builder.StartLocation));
        // At least one cell and at most 25 may be visible from the first stop, so culling that
        // hides nothing fails as surely as culling that hides everything.
        Assert.InRange(Builder.GetGrid!.AllCells.Count(cell => IsShown(cell.Location)), 1, 25);

        game.LookFrom(Builder.RouteSections[^1].AttackInfo[^1].Positioner);
        game.Loop.Step();
        // A building is shown or hidden as a whole: all cells under the headquarters must be
        // there, even those the camera would miss.
        Assert.All(hq.GridLocations(), cell => Assert.True(IsShown(cell)));

        // Turning culling off must bring back the cells it had hidden, not merely stop hiding
        // more.
        culling.DebugDisable();
        game.Loop.Step();
        Assert.All(island.IslandDefinition!.Heights.Keys, cell => Assert.True(IsShown(cell)));

        bool IsShown(GridLocation cell) =>
            Builder.GetGridCell(cell)!.GroundObj is var ground && ground != null && ground.Active;
    }

    [Fact]
    public void A_mission_island_is_framed_whole_and_clear_of_the_panels()
    {
        var island = game.Show(game.Choose("isle09"));
        var camera = game.Camera;
        var before = camera.Transform.Position;

        // For a pier it cannot frame, the method answers false, so its results must not be used
        // unchecked.
        Assert.False(IslandManager.GetPierCameraPosRot(camera, island, 4, 0, out _, out _, out _));
        Assert.True(
            IslandManager.GetPierCameraPosRot(camera, island, 0, 400, out var position, out var rotation, out _));
        // Asking for a pose must not move the camera, although the camera is passed in.
        Assert.Equal(before, camera.Transform.Position);

        (camera.Transform.Position, camera.Transform.Rotation) = (position, rotation);
        Builder.GetIslandCentreRadius(out _, out _, out _, out _, out var outline);
        // The 400 asked for above keeps the lower part of the screen free. The outline may start
        // at 390 and at -10 on the left, which leaves ten to spare.
        Assert.All(
            outline!, point => Assert.True(camera.WorldToScreen(point) is { X: > -10 and < 550, Y: > 390 and < 960 }));
    }

    [Fact]
    public void A_stage_of_random_lighting_keeps_what_it_drew()
    {
        game.Choose("tut1");
        // The spaces around the word are deliberate input: the value has to be recognised with
        // them.
        MissionManager.ActiveMissionInstance!.StageData =
            new MetaStageData(new RawMissionData { LightingConditions = " Random " });

        // The selection is lazy and runs once, when the result is compared below. If the four
        // modes were equally likely, 40 draws would miss a given one about once in 100,000 runs.
        var drawn = Enumerable.Range(0, 40).Select(stage =>
        {
            MissionManager.ActiveMissionInstance.MissionStat.Stage = stage;
            var mode = Builder.GetRequiredRenderSettingsMode();
            // Asking twice within a stage must give the same mode, or the light would change with
            // each call.
            Assert.Equal(mode, Builder.GetRequiredRenderSettingsMode());
            return mode;
        });
        Assert.Equal([Mode.Day, Mode.Overcast, Mode.Dusk, Mode.Night], drawn.Distinct().Order());
    }

    [Fact]
    public void A_new_lighting_ends_the_blend_of_the_last()
    {
        var lightings = RenderSettingsController.Instance;
        // A blend time of 2 keeps the change to night running long enough to be interrupted.
        lightings.GetRenderSettingsComponentByMode(Mode.Night, true)!.BlendTime = 2;
        lightings.SetRenderSettingsMode(Mode.Day, true);
        var day = Atmosphere.Ambient;
        lightings.SetRenderSettingsMode(Mode.Night, true);
        game.Loop.Step(30);
        // Partway through the blend the red has fallen only a little, to between 80 and 95 per
        // cent of its day value.
        Assert.InRange(Atmosphere.Ambient.R, day.R * 0.8f, day.R * 0.95f);

        lightings.SetRenderSettingsMode(Mode.Day, true);
        game.Loop.Step(120);
        // Exact equality after many steps shows that the night blend has stopped; one still
        // running would go on pulling the light away from day.
        Assert.Equal(day, Atmosphere.Ambient);
    }

    [Fact]
    public void The_sea_around_one_cell_is_two_rings_and_open_water_all_facing_up()
    {
        // A grid of one cell, with land only at the default location. Odd columns are shifted by
        // 2.598, half a cell height. The bit test also gives 1 for column -1, where a remainder
        // would give -1 and shift the wrong way.
        var info = new GridInfo { Rows = 1, Columns = 1, CellHeight = 5.196f, GridWidth = 1, GridHeight = 1 };

        var sea = new OceanMesh(info, cell => cell == default,
            cell => new(cell.Column * 4.5f, 0, ((cell.Column & 1) * 2.598f) - (cell.Row * 5.196f)))
            .Build();

        // Eighteen indices are six triangles, one hexagon. The first ring round a hexagon has 6
        // cells and the second 12; the other 30 are open water.
        Assert.Equal([30, 6, 12], Enumerable.Range(0, 3).Select(part => sea.Triangles(part).Length / 18));
        Assert.Equal(4 / 6f, sea.Colours[sea.Triangles(1)[0]].R, 0.001f);
        var points = sea.Vertices.ToArray();
        // The Y of the cross product tells which way a triangle faces. The small negative limit
        // lets rounding and triangles without area pass.
        Assert.All(sea.Triangles().ToArray().Chunk(3), corner => Assert.True(
            Vector3.Cross(points[corner[1]] - points[corner[0]], points[corner[2]] - points[corner[0]]).Y > -0.01f));

        // The sky would shine through between corners that only nearly meet.
        Assert.Equal(
            points.DistinctBy(point => (MathF.Round(point.X * 10), MathF.Round(point.Z * 10))).Count(),
            points.Distinct().Count());
    }

    [Fact]
    public void A_fader_arrives_exactly_and_forgets_its_hurry()
    {
        game.Loop.Step();
        var fader = new Fader { Enabled = true };
        // StepsUntil updates the fader by hand while the loop stands still, so these numbers count
        // updates and not frames.
        Assert.Equal(15, StepsUntil(1));

        (fader.Enabled, fader.FastFade) = (false, true);
        // The tuple is evaluated from left to right, so FastFade is read after the fade has
        // arrived, when it must have reset itself.
        Assert.Equal((6, false), (StepsUntil(0), fader.FastFade));

        // Compares exactly, so a fader that only comes near its goal or overshoots it runs on to
        // the limit of 100 and fails instead of hanging.
        int StepsUntil(float fade)
        {
            var steps = 0;
            for (; fader.Fade != fade && steps < 100; steps++)
                fader.Update();
            return steps;
        }
    }
}
