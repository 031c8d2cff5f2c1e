using static Dravon.Weapon;
using static Dravon.WeaponThrown;

namespace Dravon.Game.Tests;

public sealed class ThrownAndHomingTests : FiringRange
{
    [Fact]
    public void A_bomb_comes_down_on_the_squad_in_an_arc_even_if_its_tower_has_fallen()
    {
        var (member, guard) = (Dummy(1, 11, ofSquad: true), Dummy(-1, 11));
        var (tower, bomb) = Throw("range_bomb", OwnerType.EnemyTurret, new Vector3(0, 0, 11));
        Loop.Step(35);
        Assert.InRange(bomb.Transform.Position.Y, 3, 4);
        Assert.True(Audio.IsPlaying("Wpn/bomb_flight"));

        EngineObject.Destroy(tower.Host);
        Loop.Step(60);
        Assert.Equal((true, 0f, false), (Lost(member) > 0, Lost(guard), Audio.IsPlaying("Wpn/bomb_flight")));
        Assert.Empty(Problems);
    }

    [Fact]
    public void A_bomb_in_the_air_hits_nobody_once_the_fight_is_over()
    {
        var member = Dummy(1, 11, ofSquad: true);
        var (_, bomb) = Throw("range_bomb", OwnerType.EnemyTurret, new Vector3(0, 0, 11));
        Loop.Step(35);

        Projectile.DestroyAllProjectiles(true);
        Loop.Step(60);

        Assert.Equal((false, 0f), (bomb.Host.ActiveInHierarchy, Lost(member)));
    }

    [Theory]
    [InlineData(OwnerType.Enemy, ThrownWeaponType.Timed, 4)]
    [InlineData(OwnerType.PlayerHuman, ThrownWeaponType.Timed, 6)]
    [InlineData(OwnerType.PlayerHuman, ThrownWeaponType.ExplodeOnContact, 0.95f)]
    [InlineData(OwnerType.PlayerHuman, ThrownWeaponType.ProximityAndTimed, 1.95f)] // armed a second after it lands
    public void A_grenade_goes_off_by_its_kind(OwnerType owner, ThrownWeaponType kind, float seconds)
    {
        Dummy(1.5f, 8).Transform.SetParent(SceneManager.GetPartition(PartitionID.Enemy).Transform);
        var (_, grenade) = Throw("lobber_RED", owner, new Vector3(0, 0, 8), "grenade");
        var thrownAt = Clock.Now;
        (grenade.Kind, grenade.ProximityDistance) = (kind, 8);

        Assert.True(Loop.StepUntil(() => !grenade.Host.ActiveInHierarchy, 600));
        Assert.Equal(seconds, Clock.Now - thrownAt, 0.12f);
    }

    [Fact]
    public void A_bomb_that_touches_nothing_goes_back_to_its_pool()
    {
        EngineObject.Destroy(SceneObject.Named("Ground"));
        var (_, bomb) = Throw("range_bomb", OwnerType.EnemyTurret, new Vector3(0, 0, 3));

        Assert.True(Loop.StepUntil(() => !bomb.Host.ActiveInHierarchy, 180));
    }

    [Fact]
    public void The_coil_guns_arcs_bend_towards_the_squad()
    {
        var member = Dummy(3, 12, ofSquad: true);
        Gun("turret_PUR", OwnerType.EnemyTurret).FireSingle(new Vector3(0, Chest, 12));
        Loop.Step(5);
        var arc = InFlight.Single(shot => shot.BlastIndex == 0);
        Assert.Equal(0, arc.Transform.Forward.Heading, 0.1f);

        Loop.Step(20);
        Assert.InRange(arc.Transform.Forward.Heading, 8, 20);
        Assert.True(arc.Get<ProjectileHoming>()!.VHomingDestination.Flat.Near(member.Transform.Position.Flat, 0.5f));
    }

    [Theory]
    [InlineData("time,1,3|turn,5,10,50", 0.5f, 5, 3)]
    [InlineData("time,1,3|turn,5,10,50|turn,1,2", 2, 30, 12)]
    [InlineData("time,1,1|turn,5,10,50", 1, 50, 6)]
    [InlineData("time,1,3|turn,5,10,50|pause,0.5,0.5,1,1", 2, 20, 9)]
    [InlineData("acc,1|time|Turn,1,2,3", 1, -1, 3)]
    [InlineData("target,W|drop,0.01", 0.5f, -1, 0)]
    public void A_text_gives_the_rate_of_turning_and_holds_the_shot_back(
        string text, float seconds, float rate, float flown)
    {
        var gun = Gun("range_slow");
        gun.WeaponProjectileID = "arc";
        var shot = gun.CreateProjectile(Vector3.Up * 9, Quaternion.Identity, 0, -1)!;
        var homing = shot.Get<ProjectileHoming>()!;
        (homing.Time1, homing.Time2, homing.Turn1, homing.Turn2, homing.Turn3) = (-1, -1, -1, -1, -1);
        homing.VHomingDestination = Vector3.Zero;
        homing.DecodeHomingBehaviourString(text, "other");
        Loop.Step((int)(seconds * Clock.Rate));

        Assert.Equal(rate, homing.HomingTurnRate, 1f);
        Assert.Equal(flown, shot.Transform.Position.Z, 0.25f);
    }

    (WeaponProjectile, WeaponThrown) Throw(string id, OwnerType owner, Vector3 target, string projectile = "")
    {
        var gun = Gun(id, owner);
        WeaponThrown? thrown = null;
        gun.WeaponProjectileID = projectile;
        gun.OnCreateThrown += (created, _) => thrown = created;
        gun.FireSingle(target);
        Loop.Step();
        return (gun, thrown!);
    }
}
