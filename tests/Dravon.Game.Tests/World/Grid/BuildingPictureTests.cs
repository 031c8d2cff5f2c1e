/*
 * Sets up island scenes, saves screenshots of them and checks a few facts that a picture alone
 * would not prove. Each test gives the player its cards, builds the island through the base class,
 * aims a camera and then steps the loop, so the saved image depends on how many steps have run.
 * The display has to be offscreen rather than absent, because the screenshots need something
 * rendered.
 */
namespace Dravon.Game.Tests;

public sealed class BuildingPictureTests() : GridTest(Display.Offscreen)
{
    [Fact]
    public void The_home_island_shows_its_route_its_building_sites_and_its_boosts()
    {
        var finished = new ServerTime(Clock.UtcNow.AddHours(1));
        // Both this mine and the boot camp below have an hour of levelling left, but only the
        // mine, at level 0, is expected to show its heap. The camp is already at level 3 and keeps
        // its heap hidden.
        Own("buildingGoldMine_0", 15, 4).LevelUpTime = finished;
        Own("buildingBootCamp_3", 13, 9).LevelUpTime = finished;
        Own("buildingWarFactory_7", 13, 3, rotation: 5);
        Own("buildingBoostGuard_1", 14, 8);
        Own("buildingGunKettle_5", 15, 8);
        Own("buildingGuardStump_9", 14, 6);
        Own("buildingWall_1", 13, 5);
        Own("buildingWall_1", 12, 4);
        Own("buildingWall_1", 12, 6);
        Build();
        Routes.ShufflePierRoute(3, rBase: false, Cards);
        Cell(14, 4).RaiseGroundHeight();
        Cell(15, 3).EnableMarker(Colour.Green, fade: true);
        Aim(Cell(13, 6).Transform.Position, new Vector3(0, 60, -66), 31);

        for (var i = 0; i < 45; i++)
        {
            Routes.DisplayRouteCellMarkers(3, selectedPier: true, time: -1);
            Loop.Step();
        }

        Picture("grid-home");
        Assert.True(Building(15, 4).Host.Below("Heap")!.ActiveInHierarchy);
        Assert.False(Building(13, 9).Host.Below("Heap")!.ActiveInHierarchy);
    }

    [Fact]
    public void A_vault_falls_in_its_dust_and_leaves_rubble()
    {
        Own("buildingGoldVault_5", 15, 6);
        Build(forRaid: true);
        var vault = Building(15, 6);
        var stand = vault.SquadPositioner!.Transform;
        Aim(stand.Position + Vector3.Up * 6, Vector3.Up * 19 - stand.Forward * 13.5f, 50);
        CameraManager.SetMode(CameraManager.CameraMode.FollowRoute);
        vault.WakeUp();
        Picture("grid-fall-0");

        // Zero of zero health is enough to start the fall. The steps then add up, so the pictures
        // show the vault 12, 57 and 207 steps after this call.
        vault.SetHealth(0, 0);
        foreach (var (index, steps) in ((int[])[12, 45, 150]).Index())
        {
            Loop.Step(steps);
            Picture($"grid-fall-{index + 1}");
        }

        Assert.True(vault.Destroyed);
        Assert.All(vault.Host.AllBelow<ParticleEffect>(), dust => Assert.Equal(0, dust.Count));
    }

    /// <summary>
    /// The second argument is an offset from the target, not a position in the world.
    /// </summary>
    static void Aim(Vector3 at, Vector3 from, float fieldOfView)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = at + from;
        camera.Transform.LookAt(at);
        camera.FieldOfView = fieldOfView;
    }

    void Picture(string name) => Loop.Screenshot(Path.Combine(Repository.Pictures, $"{name}.png"));
}
