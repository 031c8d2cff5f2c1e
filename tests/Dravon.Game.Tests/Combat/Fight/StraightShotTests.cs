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
}
