namespace Dravon.Game.Tests;

public sealed class DestructibleTests : Yard
{
    [Fact]
    public void Only_the_change_into_the_wreck_counts_and_a_fresh_stage_is_spared_for_a_moment()
    {
        Assert.False(Strike(Find("Drum")!, 14.2f).HitDestructibleDestroyed); // rounded up, that is all it has
        Loop.Step();
        var burning = Find("drum_burning(Clone)")!;
        Strike(burning, 1000);
        Assert.Equal(45, burning.Get<DamageLevel>()!.CurrentHealth());

        Loop.Step(30);
        Strike(burning, -4);
        Assert.False(Strike(burning, 48).HitDestructibleDestroyed);
        var last = Strike(burning, 1);
        Assert.Equal((true, 10), (last.HitDestructibleDestroyed, last.DamageCash));
        Assert.False(Strike(burning, 1).HitDestructibleDestroyed);
        Loop.Step();
        Assert.False(Strike(Find("drum_wreck(Clone)")!, 1000).HitDestructibleDestroyed);
        Assert.Empty(Problems);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_group_burns_below_half_and_completes_its_element_once(bool delayed)
    {
        var (depot, tank) = (Part<DestructibleGroup>("Depot"), Find("Tank")!);
        depot.DelayedDestroy = delayed;
        Assert.Equal(
            [0, 0.9f, -0.9f], depot.Host.AllBelow<TargetMarker>().Select(one => MathF.Round(one.VTMOffset.X, 2)));

        Strike(Find("Gauge")!, 500);
        Strike(tank, 150);
        Assert.Equal((150, 0), (depot.CurrentHealth(), Fires()));
        Strike(tank, 1);
        Strike(tank, 1);
        Assert.Equal(1, Fires());

        var last = Strike(tank, 148);
        Assert.Equal((true, 25, 4), (last.HitDestructibleDestroyed, last.DamageCash, last.HitDestructibleTypeBits));
        Assert.True(depot.Host.Components.OfType<ActionElement>().Single().Complete);
        Assert.False(Strike(tank, 1).HitDestructibleDestroyed);
        Loop.Step();
        Assert.True(depot == null && Find("drum_wreck(Clone)") != null);

        static int Fires() => SceneObject.All<Transform>().Count(one => one.Host.Name == "DrumFire(Clone)");
    }

    [Fact]
    public void A_clip_shelters_its_load_until_it_ends_and_a_timeline_from_then_on()
    {
        var (load, lorry) = (Part<DestructibleAnim>("Hoist").Host.Below<DamageLevel>()!, Part<DamageLevel>("Lorry"));

        Assert.Equal((100, 99), StrikeBoth());
        Loop.Step(40);
        Assert.Equal((99, 99), StrikeBoth());
        Assert.True(lorry.IsVehicle && lorry.Get<Body>()!.IsKinematic);

        (float, float) StrikeBoth()
        {
            Strike(load.Host, 1);
            Strike(lorry.Host, 1);
            return (load.Health, lorry.Health);
        }
    }

    [Fact]
    public void A_part_takes_two_hits_for_each_state_and_its_scene_acts_once()
    {
        var (counter, shape) = (Find("Counter")!, Find("WholeShape")!);
        Assert.Equal("staticRoot", shape.Transform.Parent!.Host.Name);

        var seen = Enumerable.Range(0, 6).Select(_ =>
        {
            Strike(shape.Active ? shape : counter, 1000);
            return (shape.Active, Find("1_broken")!.Active, Find("Stall")!.AllBelow<ParticleEffect>().Length);
        });

        Assert.Equal(
            [(true, false, 0), (false, true, 0), (false, true, 0), .. Enumerable.Repeat((false, true, 1), 3)],
            seen.ToList());
    }

    [Fact]
    public void A_crate_that_nobody_shoots_smashes_and_gives_nothing_then()
    {
        var crate = Place("Crate").Get<ParachutePickup>()!;
        crate.PoolObject_Start(); // as when it comes from a pool: it must not be raised twice
        var start = Clock.Now;

        Assert.True(Loop.StepUntil(() => !crate.DoUpdates));
        Assert.Equal(2.8f, Clock.Now - start, 0.04f);
        Strike(crate.Host, 1);
        Loop.Step(5);
        Assert.Equal((true, false), (crate.Host.Need("Smashed").Active, crate.Host.Need("Collected").Active));
    }
}
