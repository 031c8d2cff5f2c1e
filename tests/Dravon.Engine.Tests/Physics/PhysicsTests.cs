/*
 * Tests rays, bodies, triggers, joints and meshes against a headless loop. Make and Ground build
 * the scene, the test steps the loop until things have moved or come to rest, and TouchNotes
 * records the touch callbacks of the object it is added to. A LogWatch lives as long as the test,
 * and Dispose asserts that it holds no problems, so a logged problem fails a test whose own
 * assertions passed.
 */
namespace Dravon.Engine.Tests;

public sealed class PhysicsTests : IDisposable
{
    readonly LogWatch log = new();
    /// <summary>
    /// Not readonly, because the test for equal heaps ends this session and begins another.
    /// </summary>
    LoopSession loop = GameLoop.Headless();

    public void Dispose()
    {
        // The loop goes first, so that problems logged while it shuts down are still caught. The
        // assertion comes last, since it may throw and both must be disposed by then.
        loop.Dispose();
        log.Dispose();
        Assert.Empty(log.Problems);
    }

    [Theory]
    [InlineData(typeof(BoxCollider), 9f)]
    [InlineData(typeof(SphereCollider), 9f)]
    [InlineData(typeof(CapsuleCollider), 8f)] // lying along the ray
    public void A_ray_sees_a_collider_where_its_parent_has_just_put_it(Type kind, float distance)
    {
        var parent = new SceneObject("Parent");
        var collider = (Collider)new SceneObject("Shape").Add(kind);
        collider.Transform.SetParent(parent.Transform);
        Assert.False(Physics.Ray(new(default, Vector3.Forward), 100, ~0, out _), "it starts inside");

        // No step follows, so the ray itself has to take up the new pose. Scaled by 2, the box and
        // the sphere reach 1 towards the origin, 10 - 1 = 9, and the capsule, turned by 90 degrees
        // to lie along the ray, reaches 2, 10 - 2 = 8.
        parent.Transform.SetLocal(new(0, 0, 10), Quaternion.Euler(90, 0, 0), new(2));
        Assert.True(Physics.Ray(new(default, Vector3.Forward), 100, ~0, out var hit));
        Assert.Equal(distance, hit.Distance, 1e-3f);
        Assert.True(hit.Normal.Near(Vector3.Back, 1e-3f));
        Assert.False(Physics.Ray(new(default, Vector3.Forward), distance - 0.1f, ~0, out _));

        parent.Active = false;
        Assert.False(Physics.Ray(new(default, Vector3.Forward), 100, ~0, out _));
        // Rays no longer see it, but its bounds and closest point can still be asked for.
        Assert.Equal(distance, collider.Bounds.Min.Z, 1e-3f);
        Assert.True(collider.ClosestPoint(default).Near(hit.Point, 1e-3f));
    }

    [Fact]
    public void All_hits_come_nearest_first_and_by_mask()
    {
        // Made out of order, so that sorting shows. Layer 31 is the sign bit of the mask, which
        // must work like the other bits, and the box at 7 is a trigger.
        foreach (var (z, layer) in new[] { (9, 31), (3, 31), (5, 4), (7, 31) })
            Make<BoxCollider>($"At {z}", new(0, 0, z), layer).IsTrigger = z == 7;

        var hits = new List<RayHit>();
        Physics.RayAll(new(default, Vector3.Forward), float.PositiveInfinity, 1 << 31, hits);
        Assert.Equal(["At 3", "At 7", "At 9"], hits.Select(hit => hit.Collider.Name));
        // All layers but no triggers: 3, 5 and 9 remain.
        Assert.Equal(3, Physics.RayAll(new(default, Vector3.Forward), 20, ~0, hits, triggers: false));
    }

    [Fact]
    public void In_a_crowd_that_moves_comes_and_goes_a_ray_finds_who_is_nearest()
    {
        const float Radius = 0.5f;
        var crowd = Enumerable.Range(0, 200).Select(i => Make<SphereCollider>($"{i}", Place())).ToList();
        for (var round = 0; round < 60; round++)
        {
            foreach (var moved in Enumerable.Range(0, 30).Select(_ => crowd[Rng.Range(0, crowd.Count)]))
                (moved.Transform.Position, moved.Host.Active) = (Place(), Rng.Range(0, 4) > 0);

            var ray = new Ray(Place(), Rng.OnSphere);
            // Works out the answer by brute force to compare with the ray. A sphere that is missed
            // gives NaN, and one behind the origin or around it gives a negative way; the filter
            // drops both. With none left the minimum is 0, which matches the distance of an empty
            // hit.
            var nearest = crowd.Where(one => one.Host.Active).Select(Distance).Where(way => way > 0).DefaultIfEmpty().Min();
            Physics.Ray(ray, 1000, ~0, out var hit);
            Assert.Equal(nearest, hit.Distance, 1e-2f);

            float Distance(SphereCollider one)
            {
                var way = one.Transform.Position - ray.Origin;
                var along = Vector3.Dot(way, ray.Direction);
                // The nearer crossing of ray and sphere. A centre 5 straight ahead gives along = 5
                // and a root of 0.5, hence 4.5.
                return along - MathF.Sqrt(Radius * Radius - way.LengthSquared() + along * along);
            }
        }

        static Vector3 Place() => Rng.InSphere * 8;
    }

    [Fact]
    public void A_body_lands_once_rests_and_falls_on_when_the_ground_goes()
    {
        var ground = Ground();
        var heard = ground.Host.Add<TouchNotes>();
        var crate = Make<BoxCollider>("Crate", new(0, 2, 0)).Host.Add<Body>();
        var felt = crate.Host.Add<TouchNotes>();
        Assert.True(loop.StepUntil(() => crate.IsSleeping, 300));

        Assert.Equal(0.5f, crate.Position.Y, 0.03f);
        // Landing is told once to each side, and lying still adds nothing.
        Assert.Equal(["contact Crate"], heard.Notes);
        Assert.Equal(["contact Ground"], felt.Notes);
        // Seen from the crate, the normal points up out of the ground, and the relative velocity
        // is positive while the crate itself falls.
        Assert.True(felt.Last.Normal.Y > 0.9f && felt.Last.RelativeVelocity.Y > 4
            && MathF.Abs(felt.Last.Point.Y) < 0.15f, $"{felt.Last}");

        // The crate sleeps by now and has to be woken by the loss of its ground.
        ground.Enabled = false;
        loop.Step(60);
        Assert.True(crate.Position.Y < -2);
    }

    [Fact]
    public void Ignored_layers_pass_through_each_other_but_a_fast_body_does_not_pass_a_thin_wall()
    {
        Ground();
        // At 67 units a second a ball covers more than one unit in 1/60 s, many times the
        // thickness of this wall, so checking only the end of each step would miss it.
        Make<BoxCollider>("Wall", new(0, 5, 5), layer: 3).Size = new(20, 20, 0.02f);
        Physics.IgnoreLayers(9, 3);
        var (ghost, stone) = (Throw(9, x: -1), Throw(0, x: 1));
        loop.Step(20);

        Assert.True(ghost.Position.Z > 6);
        Assert.InRange(stone.Position.Z, 4, 5);

        static Body Throw(int layer, float x)
        {
            var ball = Make<SphereCollider>("Ball", new(x, 3, 0), layer);
            ball.Radius = 0.1f;
            var body = ball.Host.Add<Body>();
            body.Velocity = new(0, 0, 67);
            return body;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_mesh_has_no_cracks_for_rays_and_carries_bodies(bool convex)
    {
        var hexagon = new Mesh();
        var rim = Enumerable.Range(0, 6).Select(i => Quaternion.Euler(0, 60 * i, 0) * Vector3.Forward).ToArray();
        // Index 0 is the centre and 1 to 6 the rim, from which six triangles form a fan. The last
        // vertex belongs to no triangle.
        hexagon.SetVertices([default, .. rim, Vector3.Down]);
        hexagon.SetTriangles([.. Enumerable.Range(0, 6).SelectMany(i => new[] { 0, 1 + i, 1 + (i + 1) % 6 })]);
        // The negative scale mirrors the mesh and with it the winding of its triangles, yet the
        // upper side must remain the solid one.
        var ground = Make<MeshCollider>("Ground", new(7, 1, 3));
        (ground.Mesh, ground.Convex, ground.Transform.LocalScale) = (hexagon, convex, new(-9, 1, 9));
        // The rays go down on the centre and on the edges that neighbouring triangles share, 4 out
        // of 9 units along, where a crack would let them through.
        foreach (var corner in rim.Append(default))
        {
            Assert.True(Physics.Ray(new(new Vector3(7, 5, 3) + corner * 4, Vector3.Down), 9, ~0, out var hit));
            Assert.True(MathF.Abs(hit.Distance - 4) < 0.01f && hit.Normal.Y > 0.99f, $"{hit}");
        }

        // From below, the open mesh lets the ray pass, while the convex one has a surface there
        // too.
        Assert.Equal(convex, Physics.Ray(new(new(7, -5, 3), Vector3.Up), 9, ~0, out _));

        var crate = Make<BoxCollider>("Crate", new(7, 3, 3)).Host.Add<Body>();
        var felt = crate.Host.Add<TouchNotes>();
        Assert.True(loop.StepUntil(() => crate.IsSleeping, 300));
        Assert.Equal(1.5f, crate.Position.Y, 0.04f);
        Assert.Equal("contact Ground", felt.Notes[0]);
        // A second contact is allowed, for example with a further triangle.
        Assert.True(felt.Last.Normal.Y > 0.9f && felt.Notes.Count < 3);
    }

    [Fact]
    public void To_be_measured_a_collider_need_not_enter_the_simulation()
    {
        var stone = Make<MeshCollider>("Stone", new(0, 5, 0));
        stone.Mesh = new Mesh();
        stone.Mesh.SetVertices([Vector3.Left, Vector3.Right, Vector3.Up, Vector3.Forward]);
        stone.Mesh.SetTriangles([0, 1, 2, 0, 3, 1, 0, 2, 3, 1, 3, 2]);
        stone.Host.Add<Body>();
        // Asking for the bounds works before the collider is simulated: the highest vertex is 1
        // above the position, 5 + 1 = 6.
        Assert.Equal(6, stone.Bounds.Max.Y, 0.01f);
        Assert.False(stone.IsSimulated);

        Simulation.Settle();
        // Convex was not set here; a body that moves freely gets a hull all the same.
        Assert.True(stone.Solid is HullSolid, "its body moves freely");
    }

    [Fact]
    public void A_trigger_meets_a_kinematic_figure_and_tells_the_object_of_its_body()
    {
        Make<SphereCollider>("Zone", default).IsTrigger = true;
        var figure = new SceneObject("Figure") { Transform = { Position = new(5, 0, 0) } };
        figure.Add<Body>().IsKinematic = true;
        // The collider sits on a child while the body and the notes are on the figure, so the
        // trigger has to report to the object of the body.
        new SceneObject("Chest", typeof(BoxCollider)).Transform.SetParent(figure.Transform, keepWorld: false);
        var heard = figure.Add<TouchNotes>();

        // Half sizes of 0.5 each make the two overlap below x = 1, so the figure is outside,
        // inside twice, and outside again.
        foreach (var x in new[] { 5, 0.5f, 0.4f, 5 })
        {
            figure.Transform.Position = new(x, 0, 0);
            loop.Step(1, Clock.FixedDelta);
        }

        Assert.Equal(["enter Zone", "stay Zone", "stay Zone", "leave Zone"], heard.Notes);
    }

    /// <summary>
    /// With a push of 10 on a mass of 4, an impulse gives 10 / 4 = 2.5 and a force 2.5 * 0.02 =
    /// 0.05. Acceleration and VelocityChange leave out the mass: 10 * 0.02 = 0.2 and 10.
    /// </summary>
    [Theory]
    [InlineData(ForceMode.Force, 0.05f)]
    [InlineData(ForceMode.Acceleration, 0.2f)]
    [InlineData(ForceMode.Impulse, 2.5f)]
    [InlineData(ForceMode.VelocityChange, 10f)]
    public void A_push_means_what_its_mode_says(ForceMode mode, float speed)
    {
        var body = Make<BoxCollider>("Crate", default).Host.Add<Body>();
        body.Mass = 4;
        body.Push(new(10, 0, 0), mode);
        // A push that is not a number must leave the velocity as it was.
        body.Push(new(float.NaN), mode);
        Assert.Equal(speed, body.Velocity.X, 1e-4f);

        body.IsKinematic = true;
        // Turned back before a step has run, the body drops this move as well as its earlier
        // speed.
        body.Position = new(50);
        body.IsKinematic = false;
        Assert.Equal((Vector3.Zero, Vector3.Zero), (body.Velocity, body.Position));
    }

    [Fact]
    public void A_joint_counts_its_limits_from_the_pose_it_was_made_in()
    {
        var shoulder = new SceneObject("Shoulder").Add<Body>();
        var arm = Make<CapsuleCollider>("Arm", default);
        (arm.Center, arm.Direction, arm.Radius, arm.Height) = (new(0.5f, 0, 0), 0, 0.1f, 1);
        var limb = arm.Host.Add<Body>();
        shoulder.IsKinematic = limb.IsKinematic = true;
        var joint = arm.Host.Add<SwingJoint>();
        (joint.ConnectedBody, joint.SwingAxis, joint.Swing1, joint.Swing2) =
            (shoulder, Vector3.Forward, new(30), new(10));
        // The joint has to come into being in the straight pose, before the arm is raised.
        loop.Step(2);

        arm.Transform.EulerAngles = new(0, 0, 20); // raised by a clip
        loop.Step(2);
        limb.IsKinematic = false;
        loop.Step(120);

        // The arm sinks to 30 below the first pose. Had the limit been counted from the raised
        // one, it would stop at 20 - 30 = -10.
        Assert.Equal(-30, Maths.DeltaAngle(0, arm.Transform.EulerAngles.Z), 3f);
        Assert.True(arm.Transform.Position.Near(default, 0.02f));
    }

    [Fact]
    public void A_ragdoll_can_go_to_a_pool_come_back_and_be_destroyed_in_mid_fall()
    {
        Ground();
        var trunk = Make<BoxCollider>("Trunk", new(0, 3, 0)).Host.Add<Body>();
        var limb = Make<BoxCollider>("Limb", new(1, 3, 0)).Host.Add<Body>();
        limb.Transform.SetParent(trunk.Transform);
        limb.Host.Add<SwingJoint>().ConnectedBody = trunk;
        for (var life = 0; life < 3; life++)
        {
            trunk.Velocity = new(0, 4, -6);
            loop.Step(30);
            Assert.Equal(1, Vector3.Distance(trunk.Position, limb.Position), 0.1f);
            // The limb is a child of the trunk, so both leave and return together, and the joint
            // must still hold them 1 apart in the next life.
            trunk.Host.Active = false;
            loop.Step(2);
            trunk.Host.Active = true;
        }

        loop.Step(2);
        // Destroys only the body, not its object, so the limb's joint loses what it was connected
        // to while the limb lives on.
        EngineObject.Destroy(trunk);
        loop.Step(5);
        Assert.Null(trunk.Alive);
        EngineObject.Destroy(limb.Transform.Parent!.Host);
        loop.Step(5);
        // Only the ground is left for the ray.
        Assert.Equal(1, Physics.RayAll(new(new(0, 20, 0), Vector3.Down), 50, ~0, []));
    }

    [Fact]
    public void The_same_steps_give_the_same_heap_and_steady_play_allocates_nothing()
    {
        var first = Heap();
        loop.Dispose();
        loop = GameLoop.Headless();
        // Compared exactly, without tolerance, between two sessions.
        Assert.Equal(first, Heap());

        var bullet = Make<SphereCollider>("Bullet", new(0, 9, 0)).Host;
        bullet.Add<Body>().IsKinematic = true;
        var hits = new List<RayHit>(16);
        long allocated = 0;
        // The first round warms up code and buffers. The count is taken anew at the start of the
        // second, so only that one is measured.
        for (var round = 0; round < 2; round++)
        {
            allocated = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < 40; i++)
            {
                // Off in every fourth step, so that entering and leaving the simulation is
                // measured too.
                bullet.Active = i % 4 != 0;
                bullet.Transform.Position = new(i, 9, 0);
                loop.Step();
                Physics.RayAll(new(new(0, 20, 0), Vector3.Down), 50, ~0, hits);
            }
        }

        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - allocated);

        Vector3[] Heap()
        {
            Ground();
            var crates = Enumerable.Range(0, 8)
                .Select(i => Make<BoxCollider>("Crate", new(i * 0.2f, 1 + i * 1.1f, i * 0.1f))).ToList();
            crates.ForEach(crate => crate.Host.Add<Body>());
            loop.Step(400);
            return [.. crates.Select(crate => crate.Transform.Position)];
        }
    }

    /// <summary>
    /// Layer and position are set before the collider is added, so it begins in its place.
    /// </summary>
    static T Make<T>(string name, Vector3 position, int layer = 0) where T : Collider =>
        new SceneObject(name) { Layer = layer, Transform = { Position = position } }.Add<T>();

    static BoxCollider Ground()
    {
        // Centred at -0.5 with a height of 1, so its top lies at y = 0.
        var ground = Make<BoxCollider>("Ground", new(0, -0.5f, 0));
        ground.Size = new(100, 1, 100);
        return ground;
    }

    sealed class TouchNotes : Script
    {
        public List<string> Notes { get; } = [];

        public Contact Last { get; private set; }

        protected override void OnTriggerEntered(Collider other) => Notes.Add($"enter {other.Name}");

        protected override void OnTriggerStayed(Collider other) => Notes.Add($"stay {other.Name}");

        protected override void OnTriggerLeft(Collider other) => Notes.Add($"leave {other.Name}");

        protected override void OnContact(Contact contact)
        {
            Last = contact;
            Notes.Add($"contact {contact.Other.Name}");
        }
    }
}
