using Dravon.Server;
using static Dravon.Game.Tests.SkillRaid;

namespace Dravon.Game.Tests;

public sealed class StraightShotTests
{
    [Fact]
    public void From_the_side_of_the_field_shots_fly_straight_up_the_picture()
    {
        using var raid = new SkillRaid([1]);
        raid.HoldFire();
        raid.Game.Run("move to 0.85 0.2 in 0.3\nwait 1.5");
        Leader.GetWeaponProjectile()!.ForceDisabled = false;
        var shots = ProjectileManager.Instance.FriendlyProjectiles;
        raid.Game.WaitUntil(() => shots.Count > 0, "a shot");
        var (shot, camera) = (shots.First().Transform, CameraManager.GetMainCamera()!);
        var start = camera.WorldToScreen(shot.Position);

        raid.Game.Run("wait 0.15");

        var way = camera.WorldToScreen(shot.Position) - start;
        Assert.Equal(0, way.X / way.Y, tolerance: 0.05f);
    }

    [Fact]
    public void A_hard_shot_is_seen_to_pass_the_squad_where_its_line_did_though_the_gun_turns_meanwhile()
    {
        using var game = PlayedGame.Start(player => PreparedPlayers.Raider(player, squadLevel: 5));
        Rng.Seed(3);
        LoneBuilding.Furnish("buildingGunAnchor_6", []);
        game.StartMission(LoneBuilding.Isle);
        game.WaitForFight().SetHealth(1e7f, 1e7f);
        game.Run("press 0.75 0.2");
        LineStrip? announced = null;
        game.WaitUntil(
            () => (announced = SceneObject.All<MuzzleChargeContoller>().FirstOrDefault().Alive?.AimLine) != null,
            "the gun");
        game.WaitUntil(() => !announced!.Enabled, "the first shot, which is meant for the middle");
        game.WaitUntil(() => announced!.Enabled, "the line");
        Vector3[] line = [.. announced!.Points];

        game.Run("move to 0.25 0.2 in 0.3");
        game.WaitUntil(() => !announced.Enabled, "the shot");
        Assert.InRange(Vector3.Distance(line[0], announced.Points[0]), 0.5f, 4);
        var (shot, body) =
            (ProjectileManager.Instance.EnemyProjectiles.MaxBy(shot => shot.Life)!.Transform, Leader.Transform);
        game.WaitUntil(() => Vector3.Dot(shot.Position - body.Position, body.Forward) < 0.5f, "its passing");

        var camera = CameraManager.GetMainCamera()!;
        var place = camera.WorldToScreen(shot.Position).XY;
        var metre = Vector2.Distance(place, camera.WorldToScreen(shot.Position + body.Right).XY);
        var apart = line.Zip(line.Skip(1))
            .SelectMany(part =>
                Enumerable.Range(0, 200).Select(step => Vector3.Lerp(part.First, part.Second, step / 200f)))
            .Select(camera.WorldToScreen).Where(point => point.Z > 0)
            .Min(point => Vector2.Distance(place, point.XY));
        Assert.InRange(apart / metre, 0, 0.3f);
    }
}
