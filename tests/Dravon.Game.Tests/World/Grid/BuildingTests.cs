/*
 * Follows buildings through a raid: how they are beaten and collapse, how walls lose pieces, which
 * neighbours boosters reach and how damage is summed up over the route. Tests place cards, build
 * the island for a raid and then drive the controllers directly with hits, kills or health values.
 * Many changes of mode happen only while the loop steps, so the number of steps between two
 * assertions is part of what is checked.
 */
using static Dravon.BuildingController;

namespace Dravon.Game.Tests;

public sealed class BuildingTests : GridTest
{
    static HitInfo Hit(float damage, Vector3 point = default)
    {
        var hit = new HitInfo { HitPoint = point };
        hit.SetDamage(damage);
        return hit;
    }

    [Fact]
    public void A_beaten_building_waits_for_the_camera_then_falls_and_cannot_be_put_to_sleep()
    {
        Own("buildingGuardWave_1", 14, 6);
        Build(forRaid: true);
        var hut = Building(14, 6);
        hut.WakeUp();
        Assert.True(hut.ActionScene!.Host.Active);

        // The building must still be alive before each kill, so it may die only with the last one.
        // At least one kill is made even if it has no defenders.
        for (var kill = 0; kill < Math.Max(hut.Defenders.AtFirst, 1); kill++)
        {
            Assert.False(hut.IsBuildingDead());
            hut.OnEnemyDeath(null);
        }

        Loop.Step(60);
        // All defenders are gone, yet 60 steps change nothing, because the camera is not following
        // the route. Setting that mode is what lets the fatal hit begin.
        Assert.Equal(BuildingMode.Awake, hut.Mode);

        CameraManager.SetMode(CameraManager.CameraMode.FollowRoute);
        Loop.Step(25);
        Assert.Equal(BuildingMode.FatalHit, hut.Mode); // it stands for half a second yet
        Assert.True(Loop.StepUntil(() => hut.Mode == BuildingMode.Destroying, 15));
        // The shake lasts longer for taller buildings: one that is 6 high gives 6 / 12 + 0.5 = 1.
        Assert.Equal(hut.IntactBounds.Size.Y / 12 + 0.5f, CameraManager.Instance.HitShake.ShakeTimerLimit, 3);
        // Sleep comes in the middle of the fall and must not stop it, or the building would never
        // count as destroyed.
        hut.Sleep();
        Assert.True(Loop.StepUntil(() => hut.Destroyed, 120));

        Assert.Equal(0, hut.DestroyedPrefabLink!.PrefabInstance!.Transform.LocalPosition.Y);
        Assert.True(hut.FocalPoint.Y < hut.Transform.Position.Y);
        Assert.False(hut.IsActive || hut.IsBuildingAttackable());
    }

    [Fact]
    public void A_collapse_on_cue_ends_only_when_the_building_is_beaten_too()
    {
        Own("buildingGoldMine_1", 14, 6);
        Build(forRaid: true);
        var mine = Building(14, 6);
        var cue = new SceneObject("Cue");
        cue.Transform.SetParent(mine.Transform);
        // Nobody wakes or hits the mine; the beacon below it is enough to take it into the
        // collapse. It then stays in that mode with its intact model hidden until its health is
        // gone.
        cue.Add<BuildingEventBeacon>().EventID = "CollapseActive";

        Loop.Step(300);
        Assert.Equal(BuildingMode.CollapseActive, mine.Mode);
        Assert.False(mine.BuildingPrefabLink!.PrefabInstance!.Active);

        mine.DoApplyDamage(Hit(mine.GetCurrentHealth() * 10), false, false);
        Loop.Step();
        Assert.True(mine.Destroyed);
    }

    [Fact]
    public void A_wall_loses_pieces_to_hits_once_it_is_awake_and_nothing_to_kills()
    {
        Own("buildingWall_1", 14, 6);
        Build(forRaid: true);
        var wall = Building(14, 6);
        var (group, health) = (wall.DestructibleGroup!, wall.GetCurrentHealth());
        int Pieces() => wall.Host.AllBelow<BuildingDestructible>(inactive: false).Count(part => !part.FinalDestructible);

        // This hit would take all the health, but the wall still sleeps, so it must have no
        // effect. The kill after waking must not count either, which leaves health and all 4
        // pieces as they were.
        group.HitPercent(Hit(health), 100);
        wall.WakeUp();
        wall.OnEnemyDeath(null);
        Assert.Equal((health, 4), (wall.GetCurrentHealth(), Pieces()));

        // Half the health costs half the pieces, 2 of 4.
        group.HitPercent(Hit(health * 0.5f, wall.Transform.Position), 100);
        Assert.Equal(2, Pieces());
        Assert.Equal(0.5f, wall.GetNormalisedHealth(), 0.001f);
    }

    [Fact]
    public void A_booster_reaches_the_nearest_cell_of_a_building_and_only_while_it_stands()
    {
        // The booster reaches the hut two rows away but not the kiln three rows away. The
        // headquarters' centre is also three rows away, yet it is boosted, because its nearest
        // cell counts and not its centre.
        Own("buildingBoostGuard_1", 13, 6).TimeStamps = [new ServerTime(Clock.UtcNow.AddHours(1))];
        Own("buildingGuardWave_1", 15, 6);
        Own("buildingGuardKiln_1", 16, 6);
        Build(forRaid: true);

        var buff = Assert.Single(Building(15, 6).GetActiveBuffs());
        Assert.Equal([18], buff.Variables);
        Assert.Single(Building(10, 6).Buffs);
        Assert.Empty(Building(16, 6).Buffs);
        // The key is the row and the column, each padded to three digits.
        Assert.True(IsBoosterActive("013x006"));

        Building(13, 6).InstantDestroy();
        Loop.Step();
        Assert.Empty(Building(15, 6).Buffs);
        Assert.False(IsBoosterActive("013x006"));
    }

    [Fact]
    public void A_mess_hall_boosts_only_neighbours_with_guards()
    {
        Own("buildingTroop_1", 13, 6);
        Own("buildingGuardWave_1", 14, 6);
        Own("buildingGoldMine_1", 15, 6);
        Own("buildingGunKettle_1", 12, 6);
        Own("buildingWall_1", 11, 6);
        Build(forRaid: true);

        // The gun and the wall are just as near to the mess hall as the hut and the mine, one and
        // two rows, so distance cannot be why they get nothing.
        Assert.Equal([2, 2, 0, 0], new[] { 14, 15, 12, 11 }.Select(row => Building(row, 6).GetActiveBuffs().Count));
    }

    [Fact]
    public void What_a_raid_has_destroyed_is_the_mean_of_the_buildings_on_its_route()
    {
        Own("buildingGuardWave_1", 16, 6);
        Build(forRaid: true);

        Building(16, 6).SetHealth(50, 100);
        // The headquarters is whole and the hut at half, so the mean is (1 + 0.5) / 2 = 0.75. A
        // generator without a route reports full health.
        Assert.Equal(0.75f, Routes.NormalisedRouteHealth());
        Assert.Equal(1, new RouteGenerator().NormalisedRouteHealth());

        Building(16, 6).SetHealth(20, 100);
        // With the hut at 0.2 the mean is 0.6, which makes 40 percent destroyed. The running
        // figure and the one for the end of the mission have to agree.
        Assert.Equal(40, MissionManager.CalculateDamagePercent());
        Assert.Equal(40, MissionManager.CalculateDamagePercentMissionEnd(Cards));
    }
}
