namespace Dravon.Game.Tests;

public sealed class WeaponEffectTests : FiringRange
{
    [Fact]
    public void The_rattlers_barrel_spins_while_it_fires_and_runs_down_afterwards()
    {
        var gun = Gun("rattler_RED");
        var (spinner, barrel) = (gun.Get<WeaponSpinner>()!, gun.Host.Need("barrel").Transform);
        gun.FireAutomatic();
        Loop.Step(40);
        var before = barrel.LocalRotation;
        Loop.Step();
        Assert.InRange(barrel.LocalRotation.AngleTo(before), 10, 15.1f);

        gun.StopFire(true);
        Loop.Step(60);
        Assert.Equal(0, spinner.Spin);
    }

    [Fact]
    public void A_pattern_charges_the_muzzle_and_its_flash_strikes_what_it_points_at()
    {
        var gun = Gun("flakgun_GRN", Weapon.OwnerType.EnemyTurret);
        gun.WeaponProjectileID = "flat";
        gun.SetBulletPattern("X:0,B:1000,P:200|B:1001,K:2");
        gun.EnableBulletPatternFiring(true);
        Loop.Step(5);
        Assert.True(gun.Host.Need<ParticleEffect>("Sparks").IsPlaying);

        Loop.Step(12);
        var (flash, shot) = (gun.MuzzleFlashController!, InFlight.Single());
        Assert.False(gun.Host.Below<MuzzleChargeContoller>()!.IsCharging);
        Assert.Equal(("Backstop", true), (flash.WhatDidIHit!.Host.Name, flash.Host.Need("Glow").Active));
        Assert.Equal(14, flash.Get<LineStrip>()!.Points[^1].Z, 0.01f);
        Assert.Equal((Colour.Green, 0.5f), (shot.Host.Below<SpriteRenderer>()!.Colour, shot.Transform.LocalScale.X));

        Loop.Step(20);
        Assert.False(flash.Host.Need("Glow").Active || flash.Get<LineStrip>()!.Enabled);
        Assert.Empty(Problems);
    }

    [Fact]
    public void A_gun_that_falls_before_its_first_shot_no_longer_announces_it()
    {
        var gun = Gun("foe_volt_PUR", Weapon.OwnerType.Enemy);
        gun.SetBulletPattern("B:1000,C:1,RD:500|B:1001,K:2");
        gun.EnableBulletPatternFiring(true);
        Loop.Step(5);

        gun.StopFire(forceHideMuzzleFlash: true);

        Assert.False(gun.Host.Below<MuzzleChargeContoller>()!.AimLine!.Enabled);
    }

    [Fact]
    public void A_hard_shot_keeps_to_the_line_that_announced_it_however_the_gun_sways_and_walks()
    {
        var gun = Gun("foe_volt_PUR", Weapon.OwnerType.Enemy);
        gun.SetBulletPattern("B:1000,C:1,RD:500|B:1001,K:2");
        gun.EnableBulletPatternFiring(true);
        Loop.Step(5);
        var line = gun.Host.Below<MuzzleChargeContoller>()!.AimLine!;
        Assert.True(line.Enabled);
        var target = line.Points[1];

        gun.Transform.Rotation = Quaternion.Euler(0, 20, 0) * gun.Transform.Rotation;
        gun.Transform.Position += Vector3.Right * 3;
        Loop.Step();
        var way = line.Points[1] - line.Points[0];
        Assert.True(Loop.StepUntil(() => InFlight.Count > 0, 60));

        Assert.True(Vector3.Dot(way.Normalized, (target - line.Points[0]).Normalized) > 0.9999f);
        Assert.True(Vector3.Dot(way.Normalized, InFlight[0].Transform.Forward) > 0.9999f);
        Loop.Step(5);
        Assert.False(line.Enabled);
    }

    [Fact]
    public void A_full_trail_keeps_the_points_of_its_lifetime_and_fades_when_it_is_ended()
    {
        var gun = Gun("range_slow");
        gun.WeaponProjectileID = "anchor";
        var trail = gun.CreateProjectile(Vector3.Up * 9, Quaternion.Identity, 0, -1)!.Below<TrailFull>()!;
        Loop.Step(90);
        Assert.InRange(trail.PointCount, 2, 4);

        trail.WorkProperties.Emit = false;
        Loop.Step(25);
        Assert.False(trail.RenderMe);

        (trail.Colors, trail.Widths) = ([Colour.Red, Colour.Green, Colour.Blue], [1, 2, 4]);
        Assert.Equal((new Colour(0, 0.5f, 0.5f), 4f), (trail.ColourAt(0.75f), trail.WidthAt(1)));
    }

    [Fact]
    public void A_kill_line_takes_the_enemys_shots_that_have_passed_it()
    {
        var killer = new SceneObject("Line").Add<ProjectileKiller>();
        killer.KillTransform = killer.Transform;
        killer.Transform.SetLocal(new Vector3(0, 0, 4), Quaternion.Euler(0, 180, 0), Vector3.One);
        Gun("range_slow", Weapon.OwnerType.Enemy).FireSingle();
        Gun("range_slow", x: 2).FireSingle();
        Loop.Step(15);
        Assert.Equal(2, InFlight.Count);

        Loop.Step(25);
        Assert.True(Assert.Single(InFlight).OwnerType.IsSquad);
    }

    [Fact]
    public void A_part_turns_after_its_carrier_at_its_speed()
    {
        var look = new SceneObject("Gun").Add<WeaponLookForward>();
        (look.Rotater, look.Speed) = (look.Transform, MathF.PI / 2);
        look.SetParentTransform(new SceneObject("Carrier").Transform);
        look.Parent!.Rotation = Quaternion.Euler(0, 60, 0);

        Loop.Step(30);
        Assert.Equal(45, look.Transform.Forward.Heading, 0.5f);
        Loop.Step(30);
        Assert.Equal(60, look.Transform.Forward.Heading, 0.1f);
    }
}
