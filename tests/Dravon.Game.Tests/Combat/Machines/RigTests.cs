using AimOrder = Dravon.TurretController.AimOrder;

namespace Dravon.Game.Tests;

/// <summary>The rigs of guns by themselves, on bare bones.</summary>
public sealed class RigTests : FigureFixture
{
    static SceneObject Part(string name, SceneObject parent, Vector3 position = default)
    {
        var part = new SceneObject(name);
        part.Transform.SetParent(parent.Transform);
        part.Transform.LocalPosition = position;
        return part;
    }

    static float Facing(Transform? bone) => Maths.DeltaAngle(0, bone!.EulerAngles.Y);

    static float Pitch(Transform? bone) => Maths.DeltaAngle(0, bone!.EulerAngles.X);

    static T Pattern<T>(TurretController turret, string name) where T : AttackPattern
    {
        var pattern = turret.Host.Add<T>();
        (pattern.WeightInvert, pattern.PatternName) = (false, [name]);
        return pattern;
    }

    TurretController Turret(bool withBrain = true, int rounds = 0)
    {
        var root = new SceneObject("Gun", typeof(AttackPatternManager), typeof(TurretHitReact));
        var head = Part("Head", Part("Root", root));
        var wobble = Part("Wobble", head);
        Part("barrel", wobble);
        Part("WeaponTip0", wobble, new(-1, 0, 0));
        Part("WeaponTip1", wobble, new(1, 0, 0));
        for (var i = 0; i < rounds; i++)
            Part($"Ammo{i}", wobble);
        if (withBrain)
            root.Add<AIBrain>().Enabled = false;

        var turret = root.Add<TurretController>();
        Loop.Step();
        return turret;
    }

    VehicleWeapon Rig(bool twoPivots, int tips = 0)
    {
        var root = new SceneObject("Rig");
        var pitch = Part("Pitch", Part("Yaw", root));
        var rig = root.Add<VehicleWeapon>();
        (rig.YawObjName, rig.PitchObjName) = ("Yaw", twoPivots ? "Pitch" : "");
        for (var i = 0; i < tips; i++)
        {
            Part($"Tip{i}", pitch).Add<MeshRenderer>();
            rig.WeaponTipNames.Add($"Tip{i}");
            rig.AmmoNames.Add($"Tip{i}");
        }

        Loop.Step();
        return rig;
    }

    [Theory]
    [InlineData(2, 0, 1, 45)]
    [InlineData(2, 0, 2.1f, 90)]
    [InlineData(2, 1, 0.9f, 0)]
    [InlineData(2, 1, 2, 45)]
    [InlineData(0, 0, 0.1f, 90)] // no time is no fault
    public void A_turret_eases_round_after_its_delay(float turnTime, float delay, float seconds, float facing)
    {
        var turret = Turret();
        (turret.TurnTime, turret.TurnDelay) = (turnTime, delay);
        turret.SetNewTargetPosition(new Vector3(10, 0, 0), resetAiming: true);
        Loop.Step((int)(seconds * Clock.Rate));

        Assert.Equal(facing, Facing(turret.YawObject), 3.5f);
    }

    [Fact]
    public void A_turret_without_a_brain_stands_still()
    {
        var turret = Turret(withBrain: false);
        turret.SetNewTargetPosition(new Vector3(10, 0, 0), resetAiming: true);
        Loop.Step(150);

        Assert.Equal(0, Facing(turret.YawObject));
    }

    [Theory]
    [InlineData(AimOrder.FacingAndPitch, true, true)]
    [InlineData(AimOrder.FacingThenPitch, true, false)]
    [InlineData(AimOrder.PitchThenFacing, false, true)]
    public void The_axes_move_in_their_order_and_both_arrive(AimOrder order, bool turnsFirst, bool tipsFirst)
    {
        var turret = Turret();
        turret.SetAimMode(order);
        turret.SetNewTargetPosition(new Vector3(10, -10, 0), resetAiming: true);
        Loop.Step(20);
        Assert.Equal((turnsFirst, tipsFirst), (Facing(turret.YawObject) > 1, Pitch(turret.PitchObject) > 1));
        Assert.False(turret.GetOnTarget());

        Assert.True(Loop.StepUntil(turret.GetOnTarget, 300));
        Assert.True(turret.CurrentAimPos.Near(new Vector3(70.7f, -70.7f, 0), 0.2f));
    }

    [Fact]
    public void A_barrel_that_waits_for_the_turn_does_not_tip_on()
    {
        var turret = Turret();
        (turret.TurnTime, turret.PitchTime) = (0, 0.5f);
        turret.SetNewTargetPosition(new Vector3(0, -10, 10), resetAiming: true);
        Loop.Step(8);
        var tipped = Pitch(turret.PitchObject);

        turret.TurnTime = 2;
        turret.SetNewTargetPosition(new Vector3(10, -10, 0), resetAiming: true);
        Loop.Step(60);
        Assert.Equal(tipped, Pitch(turret.PitchObject), 0.01f);
    }

    [Fact]
    public void Shots_use_up_the_rounds_in_turn_and_the_last_fills_the_pod_again()
    {
        var turret = Turret(rounds: 3);
        List<(string, int)> shots = [];
        for (var i = 0; i < 3; i++)
        {
            turret.HideCurrentAmmoItem();
            turret.IncrementFirePoint();
            shots.Add((turret.GetFirePosition()!.Name, turret.AmmoObjects.Count(round => round.Host.Active)));
        }

        Assert.Equal([("Ammo1", 2), ("Ammo2", 1), ("Ammo0", 3)], shots);
    }

    [Fact]
    public void Patterns_are_switched_by_name_and_leave_no_trace_in_the_aim()
    {
        var turret = Turret();
        Pattern<AttackPatternAimHigh>(turret, "high").AimHighAngle = -30;
        Pattern<AttackPatternSweep>(turret, "fan").SweepAngle = 20;
        Pattern<AttackPatternAimHigh>(turret, "high").AppliesTo = ["Another"];
        var patterns = turret.AttackPatternManager!;

        patterns.SetAttackPatternString("high.fan");
        Loop.Step(130);
        var facings = Enumerable.Range(0, 60).Select(_ =>
        {
            Loop.Step();
            return Facing(turret.YawObject);
        }).ToList();
        Assert.Equal(-30, Pitch(turret.PitchObject), 0.1f);
        Assert.Equal((-20, 20), (MathF.Round(facings.Min()), MathF.Round(facings.Max())));

        patterns.SetAttackPatternString("other");
        Loop.Step(2);
        Assert.True(turret.CurrentAimPos.Near(new Vector3(0, 0, 100), 0.1f));
    }

    [Fact]
    public void A_hit_shakes_the_bone_for_about_half_a_second()
    {
        var turret = Turret();
        var bone = turret.Host.Need("Wobble").Transform;

        turret.ApplyHit();
        Assert.Equal(0.5f, turret.GetTurretHitReact()!.RotationForce.Length(), 0.001f);
        Loop.Step();
        Assert.False(bone.LocalEulerAngles.Near(Vector3.Zero, 0.1f));
        Loop.Step(60);
        Assert.True(bone.LocalRotation.Near(Quaternion.Identity, 0.1f));
    }

    [Theory]
    [InlineData(Weapon.OwnerType.PlayerHuman, true)]
    [InlineData(Weapon.OwnerType.PlayerAI, false)]
    public void Only_the_players_own_shots_rock_a_car_and_it_comes_to_rest(Weapon.OwnerType owner, bool rocks)
    {
        var car = new SceneObject("Car").Add<CarWobble>();
        var shot = new SceneObject("Shot") { Active = false }.Add<Projectile>();
        (shot.OwnerType, car.Wobble) = (owner, 0);
        Loop.Step(2);

        car.Host.Send("WobbleCar", new HitInfo { AttackingObject = shot });
        Assert.True(car.RotationForce.Near(new Vector2(rocks ? 0.5f : 0, 0), 0.001f));
        Assert.Equal(rocks, car.Enabled);
        Assert.True(Loop.StepUntil(() => !car.Enabled, 300));
    }

    [Theory]
    [InlineData(true, 90)] // two pivots take no notice of a curve
    [InlineData(false, 45)]
    public void A_rig_follows_its_target_and_a_single_pivot_the_curve_around_it(bool twoPivots, float facing)
    {
        var rig = Rig(twoPivots);
        rig.AimHigh = 10;
        rig.SetupTargetCurve([new(0, 0, 0), new(0, 0, 20)], loop: false);
        rig.SetCurvePatternNormalizedValue(0.5f);
        rig.SetTargetPosition(new Vector3(10, 0, 0), forceAiming: false);
        Loop.Step(20);
        Assert.InRange(Facing(rig.YawObject), 2, facing / 2);

        rig.SetTurnSpeeds(-1, -1);
        Loop.Step(2);
        Assert.Equal(facing, Facing(rig.YawObject), 0.1f);
        Assert.Equal(-10, Pitch(twoPivots ? rig.PitchObject : rig.YawObject), 0.1f);
    }

    [Fact]
    public void Muzzles_take_turns_and_their_rounds_come_back_with_the_first()
    {
        var rig = Rig(twoPivots: true, tips: 3);

        Assert.Equal(
            [("Tip1", 2), ("Tip2", 1), ("Tip0", 3)],
            Enumerable.Range(0, 3).Select(_ => (rig.GetNextWeaponPositioner()!.Name, rig.AmmoRenderers.Count(round => round.Enabled))));
    }
}
