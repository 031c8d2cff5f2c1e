namespace Dravon.Game.Tests;

public sealed class YardComponentTests : Yard
{
    [Fact]
    public void What_enters_the_gate_sends_the_gull_round_its_nodes_in_order()
    {
        var gull = Part<ObjectPathFollower>("Gull");
        Loop.Step(60);
        Assert.False(gull.Host.Active);

        var visitor = new SceneObject("Visitor", typeof(SphereCollider));
        visitor.Add<Body>().IsKinematic = true;
        visitor.Transform.Position = Find("Gate")!.Transform.Position;
        Assert.True(Loop.StepUntil(() => gull.Host.Active, 40));
        Assert.True(Part<ClipPlayer>("Signal").IsPlaying);

        Loop.Step();
        foreach (var node in (int[])[1, 2, 3, 0, 1])
        {
            Assert.Equal(node, gull.PathNodeIndex);
            Assert.True(Loop.StepUntil(() => gull.PathNodeIndex != node, 200));
        }

        Assert.Empty(Problems);
    }

    [Theory]
    [InlineData(0, 10, 10, "OnIncrement")]
    [InlineData(0, 10, 9, "OnMaximum OnValueChanged(int) OnIncrement")]
    [InlineData(5, 5, 0, "OnMaximum OnMinimum OnValueChanged(int) OnIncrement")]
    public void A_counter_raises_its_events_in_order(int minimum, int maximum, int value, string expected)
    {
        var counter = new SceneObject("Counter").Add<TriggerCounter>();
        (counter.Minimum, counter.Maximum, counter.Value) = (minimum, maximum, value);
        List<string> heard = [];
        foreach (var name in (string[])["OnIncrement", "OnValueChanged(int)", "OnMinimum", "OnMaximum"])
            Link(counter, name, new SceneObject(name).Add<Listener>(), "StartTimer").Heard = heard;

        counter.Increment();

        Assert.Equal((expected, maximum), (string.Join(' ', heard), counter.GetValue()));
    }

    [Fact]
    public void A_looping_timer_counts_down_and_its_links_reach_only_declared_operations()
    {
        var timer = new SceneObject("Timer").Add<TriggerTimer>();
        (timer.InitialValue, timer.TargetValue, timer.Loop) = (0.5f, 0, true);
        var listener = Link(timer, "OnTimeUp", new SceneObject("Up").Add<Listener>(), "StartTimer");
        Link(timer, "OnTimeUp", listener, nameof(Listener.Forbidden));

        timer.StartTimer();
        Loop.Step(6, seconds: 0.2f);

        Assert.Equal(["Up", "Up"], listener.Heard);
        Assert.Equal((TriggerTimer.Mode.Running, 0.5f), (timer.State, timer.CurrentValue));
    }

    [Fact]
    public void Movers_keep_to_their_bounds_and_a_resting_prop_is_dropped_anew()
    {
        var (belt, ball) = (Find("Belt")!.Transform, Find("Ball")!.Transform);
        Loop.Step(40);
        Assert.NotNull(SceneManager.GetPartition(PartitionID.VFX).Below<DestroyDelayed>()); // the ball has landed

        Loop.Step(60);
        Assert.Equal(0.17f, belt.LocalPosition.Z, 0.04f); // it has jumped back once
        Assert.True(Find("Courier")!.Transform.Position.Near(Find("Tumbler")!.Transform.Position));
        Assert.True(Find("Shard")!.Transform.LocalPosition.Y < -5);

        Assert.True(ball.LocalPosition.Y < 1);
        Assert.True(Loop.StepUntil(() => ball.LocalPosition.Y > 1.9f, 200));
        Assert.Empty(Problems);
    }

    [Fact]
    public void Lines_reach_their_target_and_attracted_particles_fly_straight_at_theirs()
    {
        Loop.Step(90);

        foreach (var line in (LineStrip[])[Part<LineStrip>("Beam"), Part<LineStrip>("Arc")])
        {
            Assert.True(line.Points[0].Near(Vector3.Zero));
            Assert.True(line.Transform.ToWorld(line.Points[^1]).Near(Find("Pole")!.Transform.Position, 0.1f));
        }

        var particles = new Particle[50];
        var count = Part<ParticleEffect>("Stream").Read(particles);
        Assert.True(count > 10);
        Assert.All(particles[..count], one => Assert.True(one.Position.Near(new(2 * (1 - one.Life), 0, 0), 0.15f)));
    }

    [Fact]
    public void An_animator_drives_emission_and_shows_and_scrubs_effects()
    {
        Assert.False(Find("Whistle")!.Active);

        Part<Animator>("Boiler").SetFloat(Animator.Hash("Pressure"), 0.55f);
        Loop.Step(3);

        Assert.True(Find("Whistle")!.Active);
        Assert.Equal(5, Part<ParticleEffect>("Steam").EmissionRate);
        Assert.Equal(0.9f, Find("Needle")!.Need("Load").Transform.LocalPosition.Y, 0.1f);
    }

    [Fact]
    public void The_listener_follows_the_newest_proxy_that_is_on()
    {
        Find("Gate")!.Add<AudioListenerProxy>();
        var newest = Find("Pen")!.Add<AudioListenerProxy>();

        Assert.Equal(newest.Transform.Position, Ear());
        newest.Enabled = false;
        Assert.Equal(Find("Gate")!.Transform.Position, Ear());
        Find("Gate")!.Active = false;
        Assert.Equal(Vector3.Zero, Ear());

        Vector3 Ear()
        {
            Loop.Step();
            return Audio.Listener!.Position;
        }
    }

    [Fact]
    public void A_group_keeps_one_set_of_its_sounds_however_many_levels_load()
    {
        var band = Find("Band")!;
        Assert.False(Audio.Knows("Yard/Tune"));

        EventManager.BroadcastEvent("OnLevelLoadBegin");
        EventManager.BroadcastEvent("OnLevelLoadBegin");
        Loop.Step();
        Assert.True(Audio.Knows("Yard/Tune"));
        Assert.Single(SceneObject.All<AudioComponent>());

        EngineObject.DestroyNow(band.Get<AudioComponentGroup>());
        Assert.False(Audio.Knows("Yard/Tune"));
        band.Get<LoadAsset>()!.Load = true;
        Loop.Step();
        Assert.True(Audio.Knows("Yard/Tune"));
    }

    [Fact]
    public void Voxels_share_their_corners_face_outward_and_reuse_their_decorations()
    {
        var block = new SceneObject("Block").Add<VoxSegment>();
        Assert.Equal((1, 0, 0), (block.Get(20, 10, 20), block.Get(20, 10, 30), block.IsEdge(20, 10, 20)));
        (block.MeshFilter, block.Prefabs) = (block.Host.Add<MeshHolder>(), [SceneObject.NewTemplate("Moss")]);

        block.Resize(3, 1, 1);
        block.Set(0, 0, 0, 1);
        block.Bake();
        var mesh = block.MeshFilter.SharedMesh!;
        Assert.Equal((8, 36), (mesh.VertexCount, mesh.Triangles().Length));
        Assert.All(mesh.Triangles().ToArray().Select(i => mesh.Vertices[i] - new Vector3(0.5f)).Chunk(3),
            at => Assert.True(Vector3.Dot(Vector3.Cross(at[1] - at[0], at[2] - at[0]), at[0]) > 0));

        block.CreateObjects();
        block.RefreshObjects();
        var moss = Assert.Single(block.Transform.Children());
        block.Set(0, 0, 0, 3); // a kind without a template
        block.Set(2, 0, 0, 1);
        block.RefreshObjects();
        Assert.Equal([moss], block.Transform.Children());
        Assert.Equal(2, moss.Position.X);
    }

    static Listener Link(Trigger trigger, string raised, Listener target, string function)
    {
        trigger.Host.GetOrAdd<TriggerLinks>().Links
            .Add(new() { TriggerEvent = raised, TargetComponent = target, TargetFunction = function });
        return target;
    }

    sealed class Listener : Script
    {
        public List<string> Heard = [];

        [Callable]
        public void StartTimer() => Heard.Add(Host.Name);

        [Callable]
        public void Forbidden() => Heard.Add(nameof(Forbidden));
    }
}
