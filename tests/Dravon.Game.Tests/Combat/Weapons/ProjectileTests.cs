using static Dravon.Weapon;

namespace Dravon.Game.Tests;

public sealed class ProjectileTests : FiringRange
{
    [Theory]
    [InlineData("carbine_BLUE", OwnerType.PlayerHuman, false, false, 15)] // Tide on Ember
    [InlineData("needle_RED", OwnerType.PlayerAI, false, false, 10)] // over two metres a step
    [InlineData("needle_RED", OwnerType.PlayerHuman, true, false, 0)]
    [InlineData("foe_carbine_RED", OwnerType.Enemy, true, false, 10)]
    [InlineData("foe_carbine_RED", OwnerType.Enemy, true, true, 0)]
    [InlineData("foe_carbine_RED", OwnerType.Enemy, false, false, 0)]
    public void A_shot_hurts_the_other_side_once(string id, OwnerType owner, bool atSquad, bool forceMiss, float damage)
    {
        var (target, behind) = (Dummy(0, 8, atSquad), Dummy(0, 10, atSquad));
        Gun(id, owner).FireSingleForceMiss(ChestOf(target), forceMiss);
        Loop.Step(120);

        Assert.Equal((damage, 0), (Lost(target), Lost(behind)));
        Assert.Empty(InFlight);
        Assert.Empty(Problems);
    }

    [Theory]
    [InlineData("lobber_RED", OwnerType.PlayerHuman, 10, 0)]
    [InlineData("lobber_RED", OwnerType.Enemy, 0, 10)]
    public void An_egg_hurts_a_group_of_the_other_side(string id, OwnerType owner, float guards, float squad)
    {
        var (near, beside, far) = (Dummy(-1, 13), Dummy(0.3f, 12.5f), Dummy(4, 13));
        var member = Dummy(1, 13.2f, ofSquad: true);
        Gun(id, owner).FireSingle();
        Loop.Step(90);

        Assert.Equal((guards, guards, 0, squad), (Lost(near), Lost(beside), Lost(far), Lost(member)));
    }

    [Theory]
    [InlineData(4, 3.9f, 0, false, 100)]
    [InlineData(-4, 3.9f, 0, false, 25)]
    [InlineData(-4, 2, 0, false, 50)]
    [InlineData(-4, 6, 0, true, 100)]
    [InlineData(4, 6, 0, false, 0)]
    [InlineData(4, 1, 1.2f, false, 300)] // twice a second
    public void A_blast_hurts_by_level_distance(float radius, float distance, float seconds, bool struck, float damage)
    {
        var target = Dummy(distance, 0);
        VolumeDamage.Spawn(
            Vector3.Up * 9, Shot(DamageElement.RED, 100).AttackDamageHandler, radius, seconds,
            AttackSource.Crew_Slot0, "egg",
            struck ? target.Host.Below<CharacterBoneCollider>()!.Host : null);
        Loop.Step(120);

        Assert.Equal(damage, Lost(target), 1f);
        Assert.Empty(SceneObject.All<VolumeDamage>(inactive: false));
    }

    [Theory]
    [InlineData("round", 0, 4, false)]
    [InlineData("Beam", 0, 13, true)]
    [InlineData("BeamShort", 0, 5, true)]
    [InlineData("BeamShort", 0, 7, false)]
    [InlineData("ScreenSpace", 1, 0, true)]
    [InlineData("round", 1, 0, false)]
    public void Beams_reach_ahead_and_a_screen_shot_hits_what_it_covers(
        string projectile, int above, float z, bool hits)
    {
        var (gun, target) = (Gun("range_slow"), Dummy(0, above > 0 ? 5 : z));
        var eye = Camera.Main!.Transform.Position;
        gun.WeaponProjectileID = projectile;
        gun.CreateProjectile(
            above > 0 ? Vector3.Lerp(ChestOf(target), eye, 0.3f) : new Vector3(0, Chest, 2.5f),
            Quaternion.Identity, 0, -1);
        Loop.Step(2);

        Assert.Equal(hits, Lost(target) > 0);
    }

    [Fact]
    public void A_shot_with_a_body_hits_the_shield_that_it_enters_and_the_dropped_shield_goes()
    {
        var shield = new SceneObject("Shield").Add<ShieldController>();
        shield.Host.Add<BoxCollider>().IsTrigger = true;
        shield.Transform.Position = new Vector3(0, Chest, 4);
        var shot = new SceneObject("Shot").Add<Projectile>();
        shot.Host.Add<SphereCollider>();
        shot.Host.Add<Body>().IsKinematic = true;
        (shot.CollisionType, shot.Speed) = (Projectile.ProjectileCollisionType.Collider, 6);
        shot.Transform.Position = Vector3.Up * Chest;

        Assert.True(Loop.StepUntil(() => shot == null, 40));
        shield.DetachShield();
        Loop.Step(110);
        Assert.False(shield == null);
        Loop.Step(15);
        Assert.True(shield == null);
    }

    [Fact]
    public void A_ricochet_flies_on_from_the_wall()
    {
        var gun = Gun("range_slow");
        gun.WeaponProjectileID = "Ricochet";
        var shot = gun.CreateProjectile(new Vector3(0, Chest, 13), Quaternion.Identity, 0, -1)!;
        Loop.Step(20);

        Assert.True(shot.Active && shot.Transform.Forward.Z < 0.999f);
        Assert.Equal(Chest, shot.Transform.Position.Y, 0.01f);
    }

    [Fact]
    public void The_squad_shoots_down_what_can_be_shot_and_its_shot_flies_on()
    {
        var (ours, theirs) = (Gun("range_slow"), Gun("foe_carbine_RED", OwnerType.Enemy));
        var template = theirs.ProjectilePrefab!;
        (template.Get<Projectile>()!.CanBeShot, template.Add<SphereCollider>().IsTrigger) = (true, true);
        var incoming = theirs.CreateProjectile(new Vector3(0, Chest, 10), Quaternion.Euler(0, 180, 0), 0, -1)!;
        Assert.Equal((int)Layers.User_ShootableProjectile, incoming.Layer);
        Assert.Equal(0.75f, ProjectileManager.Instance.CalculateHazardWeight(new Vector3(1, 0, 10), 4), 0.001f);

        ours.FireSingle();
        Loop.Step(50);
        Assert.Equal(OwnerType.PlayerHuman, Assert.Single(InFlight).OwnerType);
    }

    [Fact]
    public void All_shots_end_over_six_steps_and_the_order_does_not_outlive_the_level()
    {
        var gun = Gun("range_slow");
        gun.FireMultiple(null, 7);
        Loop.Step(12);
        Projectile.DestroyAllProjectiles(true);
        Assert.Equal([7, 5, 4, 3, 2, 1, 0], Enumerable.Range(0, 7).Select(_ => Left()));

        EventManager.BroadcastEvent("OnStartLevelExit");
        gun.FireSingle();
        Loop.Step(12);
        Assert.Single(InFlight);

        int Left()
        {
            Loop.Step();
            return InFlight.Count;
        }
    }
}
