/*
 * Plays raids on real stages and checks that the home island is afterwards what it was before.
 * Island puts the island on show into words, and Lighting names the active render settings; both
 * are read before and after each raid. On the stage, WalkTheRoute moves the camera from building
 * to building and checks the culling at each. The second test does the same journey with installed
 * content of two themes, where unloading one must not spoil what is still on show.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>From the home island to a real stage and back.</summary>
public sealed class MissionLevelTests
{
    [Fact]
    public void A_stage_is_built_lit_and_culled_and_home_is_whole_after_every_kind_of_end()
    {
        (string Mission, Action End)[] raids =
        [
            // The victory comes first: the scenes that reveal its prizes are kept from then on.
            ("isle14", () => LevelController.EndLevel(LevelController.LevelExitReason.MissionComplete)),
            ("isle05", LevelController.QuitGame),
            ("isle09", () => LevelController.EndLevel(LevelController.LevelExitReason.MissionFail_squadDead)),
            ("isle03", ServerErrorHandler.ForceRestart),
            ("isle05", LevelController.QuitGame),
        ];
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, pictures: true);
        var home = Island();
        // Set after the first raid and not before it, because that victory loads scenes which
        // stay.
        string[]? objects = null;

        foreach (var (uid, end) in raids)
        {
            var mission = game.StartMission(uid);
            var builder = LevelBuilder.Instance;
            Assert.True(builder.QuadrantRoot!.Transform.IsBelow(LevelController.Instance.MapRoot!.Transform));
            Assert.Equal((uid, Vector3.Zero), (builder.BuiltIslandUID, builder.QuadrantRoot.Transform.Position));
            Assert.Equal($"{mission.StageData!.LightingConditions}Mission", Lighting());
            // The ground below the first home base must show its slabs in place of the plain near
            // model.
            var paved = builder.GetGridCell(mission.IslandCards!.BuildingCards("HomeBase")[0])!.GroundObj!;
            Assert.Equal((false, true), (paved.Below("Near")!.Active, paved.Below("NearSlabs")!.Active));
            game.Run($"screenshot mission-{uid}.png");
            WalkTheRoute(game, mission);

            end();
            game.WaitUntil(() => !LevelController.LevelRunning, "the exit");
            // Between the level's exit and the return home no lighting may be active, neither the
            // mission's nor the front end's.
            Assert.Null(Lighting());
            game.GoHome();
            Assert.Null(MissionManager.ActiveMissionInstance);
            Assert.Equal(home, Island());
            Assert.Equal("DayFrontEnd", Lighting());

            // Each lighting makes its clouds once and keeps them. The buildings' labels come one after the other.
            var labels = SceneObject.Named("Canvas:Labels")!.Transform;
            // Labels below the canvas may be no more than the items in use anywhere, so idle ones
            // must not pile up there.
            Assert.InRange(
                labels.Children().Count(label => label.Name == "ResourceItem"),
                0, SceneObject.All<ResourceItem>().Count(label => label.GetMode() != ResourceItem.Mode.Inactive));
            // Takes stock of the objects as one line for each path, such as "3 x Root/Tree".
            // Clouds and labels are left out for the reasons given above.
            var now = SceneObject.All<Transform>()
                .Where(part => !part.IsBelow(RenderSettingsController.Instance.Transform) && !part.IsBelow(labels))
                .CountBy(part => part.Host.Path).Select(kind => $"{kind.Value} x {kind.Key}").ToArray();
            // In the first round the list is compared with itself and nothing is left. Later a new
            // path shows up, and so does a changed number: "4 x Root/Tree" is not among the old
            // lines if they hold "3 x Root/Tree".
            var more = now.Except(objects ??= now).ToList();
            Assert.True(more.Count == 0, $"Left over after {uid}:\n{string.Join('\n', more.Take(20))}");
        }

        game.Run("screenshot mission-home-again.png");
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Installed_content_lasts_from_home_to_a_stage_of_another_theme_and_back()
    {
        // The player is given ice on all four entries, so that home differs in theme from isle01,
        // which is tropical.
        using var game = new PlayedGame(
            player =>
            {
                player.Give("commodityTutorial", 4);
                player.FindByFID("islandHome")!.GSA = ["ICE", "ICE", "ICE", "ICE"];
            },
            options: InstallationTests.Shipped);
        game.WaitForFrontEnd();
        // Makes an edit that the server has yet to answer when the mission starts. The snapshot is
        // taken after 32 steps, so it includes the raised ground.
        LevelBuilder.Instance.GetGridCell(new GridLocation(14, 5))!.RaiseGroundHeight();
        game.Loop.Step(32);
        var home = Island();

        game.StartMission("isle01"); // the server's answer to the edit comes on the way, and renews the home island
        // The first entry of the snapshot is the theme, so this proves that home and stage really
        // differ. Otherwise no content would have to change hands.
        Assert.Equal(("ICE", "TRO"), (home[0], ThemeManager.Instance.CurrentTheme()));
        Assert.Empty(Spoilt());

        LevelController.QuitGame();
        game.GoHome();
        Assert.Equal(home, Island());
        Assert.Empty(Spoilt());
        Assert.Empty(game.Problems);

        // Unloading a bundle destroys what was read from it, also under the hands of those who still show it.
        static IEnumerable<string> Spoilt() => LevelBuilder.Instance.QuadrantRoot!.AllBelow<MeshRenderer>()
            .Where(part => part.SharedMaterial == null || part.Get<MeshHolder>()!.SharedMesh == null)
            .Select(part => part.Host.Name);
    }

    /// <summary>Looks at each building as its fight will. Culling must hide much, and nothing that is seen.</summary>
    static void WalkTheRoute(PlayedGame game, MissionInstance mission)
    {
        var (builder, culling, camera) = (LevelBuilder.Instance, CullingManager.Instance, Camera.Main!);
        var land = builder.GetGrid!.AllCells.Where(cell => cell.GroundObj != null).ToList();
        // The manager would move the camera away from the poses set below, so it is off during the
        // walk and on again at the end.
        CameraManager.Instance.Enabled = false;
        CameraManager.Instance.ResetCameraSettings();
        Assert.True(culling.IsCullingActive());
        foreach (var (index, building) in builder.Route!.GetBuildingsOnRoute()!.Index())
        {
            // A building without camera settings has no view to check and is passed over.
            if (!CameraManager.Instance.GetBuildingCameraSettings(building, out var pose))
                continue;

            (camera.Transform.Position, camera.Transform.Rotation, camera.FieldOfView) = (pose.Pos, pose.Rot, pose.Fov);
            // The camera must already be in place when the building is locked, and the step after
            // it gives the culling time to act on both.
            culling.LockBuilding(mission.IslandCards!.Card(building.BuildingCardMetaID)!, building.GetCameraViewType());
            game.Loop.Step();
            if (mission.MissionUID == "isle14")
                game.Run($"screenshot mission-fight{index}.png");

            Assert.True(building.Host.ActiveInHierarchy);
            // At least one piece of land stays and at least a third is hidden: of 90 cells, from 1
            // to 60 may be active.
            Assert.InRange(land.Count(cell => cell.GroundObj!.Active), 1, land.Count * 2 / 3);
            // A hidden cell must not project into the picture, that is, with X and Y between 0 and
            // 1 and Z in front of the camera. The test looks at the cell's position, not at its
            // whole extent.
            Assert.DoesNotContain(land, cell => !cell.GroundObj!.Active
                && camera.WorldToViewport(cell.Transform.Position) is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 });

            // The release must bring back the extra roots, so that the next building starts from
            // the full island.
            culling.ReleaseBuilding();
            Assert.All(builder.ExtraRoots(), root => Assert.True(root.Active));
        }

        CameraManager.Instance.Enabled = true;
    }

    /// <summary>
    /// Gives null when no settings are active and throws when there are two, so each call also
    /// checks that lightings do not overlap.
    /// </summary>
    static string? Lighting() => RenderSettingsController.Instance.Host
        .AllBelow<RenderSettingsComponent>(inactive: false).SingleOrDefault().Alive?.Host.Name;

    /// <summary>The island on show, in words.</summary>
    static string[] Island() =>
    [
        ThemeManager.Instance.CurrentTheme(),
        .. LevelBuilder.Instance.GetGrid!.AllCells.Select(cell =>
            $"{cell.Transform.Position} {cell.GroundObj.Alive?.ActiveInHierarchy} {cell.GetRouteGroundCode()} "
            + $"{cell.BuildingObj.Alive?.Name} {cell.PlacementObj.Alive?.Name}"),
        .. LevelBuilder.Instance.ExtraRoots().Select(root => $"{root.Name} {root.Transform.ChildCount}"),
    ];
}
