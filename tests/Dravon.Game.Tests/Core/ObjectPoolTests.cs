namespace Dravon.Tests;

public class ObjectPoolTests : CoreTest
{
    readonly SceneObject shot = SceneObject.NewTemplate("Shot");
    readonly PoolObject settings;
    readonly ObjectPoolManager pools;

    public ObjectPoolTests()
    {
        settings = shot.Add<PoolObject>();
        SceneObject.NewTemplate("Trail", shot).Add<Listener>();
        SceneManager.Create();
        pools = SceneManager.ObjectPools!;
    }

    [Fact]
    public void Instances_are_placed_told_and_reused_up_to_the_limit()
    {
        settings.MaxInstances = 2;
        var parent = new SceneObject("Gun");
        parent.Transform.Position = Vector3.UnitX;
        var first = pools.Instantiate(shot, Vector3.One, Quaternion.Identity, parent.Transform)!;
        var second = pools.Instantiate(shot)!;
        Assert.Equal((Vector3.One, true), (first.Transform.Position, first.ActiveInHierarchy));
        Assert.True(pools.Instantiate(shot) == null);

        Assert.True(pools.Destroy(first) && pools.Destroy(first));
        Assert.Same(first, pools.Instantiate(shot));
        Assert.Equal((2, 1), (first.Below<Listener>()!.Starts, first.Below<Listener>()!.Returns));

        EngineObject.DestroyNow(second);
        Assert.Equal(1, pools.GetPool(shot).BusyCount);
        Assert.True(pools.Instantiate(shot) != null);
    }

    [Fact]
    public void Warming_a_pool_in_use_keeps_it_busy_and_stops_at_the_most()
    {
        settings.MaxInstances = settings.MaxWarmUpInstances = 100;
        pools.Instantiate(shot);
        settings.WarmUp(pools);

        Assert.True(pools.IsPoolBusy(shot));
        Assert.Equal(ObjectPoolManager.MaxPoolSize, pools.PoolInstances(shot)!.Count(instance => instance.IsAvailable));
    }

    [Fact]
    public void A_warm_pool_allocates_nothing()
    {
        settings.WarmUp(pools);
        pools.Destroy(pools.Instantiate(shot));

        var before = GC.GetAllocatedBytesForCurrentThread();
        pools.Destroy(pools.Instantiate(shot));
        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void A_flush_takes_the_idle_and_the_release_cuts_loose_those_in_use()
    {
        settings.WarmUp(pools);
        var kept = pools.Instantiate(shot)!;
        SceneManager.AddToPartition(kept, PartitionID.Persistent);
        SceneManager.FlushPartitions();
        pools.ReleaseAllPools();
        Loop.Step();

        Assert.Equal([kept], SceneObject.All<PoolObject>().Select(instance => instance.Host));
        Assert.False(pools.Destroy(kept));
        Assert.False(SceneManager.FindInPartitions("[11] Partition : Skins")!.Active);
    }

    [Fact]
    public void Instances_that_were_destroyed_before_they_were_ever_active_are_replaced()
    {
        settings.MaxInstances = 1;
        settings.WarmUp(pools);
        SceneManager.FlushPartitions();
        Loop.Step();

        Assert.True(pools.Instantiate(shot) != null);
    }

    [Fact]
    public void A_template_that_cannot_be_pooled_is_reported()
    {
        Assert.True(pools.Instantiate(SceneObject.NewTemplate("Rock")) == null);
        Assert.Contains("Rock", Assert.Single(Logged.Problems));
    }

    sealed class Listener : Script, IPoolRecycleable
    {
        public int Starts, Returns;

        public void PoolObject_Warmup()
        {
        }

        public void PoolObject_Start() => Starts++;

        public void PoolObject_OnDestroy() => Returns++;
    }
}
