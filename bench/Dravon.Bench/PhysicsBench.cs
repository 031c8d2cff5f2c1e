namespace Dravon.Bench;

/// <summary>Drops the ragdolls on the boxes through the whole loop, then sends rays over the heap.</summary>
static class PhysicsBench
{
    [Measurement("physics")]
    static void Measure()
    {
        Run();
        Run();
        var (step, ray, hits, allocated) = Run();
        Probe.Report("step_us", step);
        Probe.Report("ray_us", ray);
        Probe.Report("ray_hits", hits);
        Probe.Report("alloc_bytes", allocated);
    }

    static (double StepUs, double RayUs, double Hits, double BytesAStep) Run()
    {
        using var loop = GameLoop.Headless();
        Clock.FixedDelta = Ragdolls.StepSeconds;
        (Simulation.World.SubstepCount, Simulation.World.AllowDeactivation) = (1, false);
        for (var i = 0; i < Ragdolls.Boxes; i++)
        {
            var box = new SceneObject("Box").Add<BoxCollider>();
            (box.Transform.Position, box.Size) = Ragdolls.BoxOf(i);
        }

        var chests = Enumerable.Range(0, Ragdolls.Count).Select(Figure).ToList();
        for (var i = 0; i < chests.Count; i++)
            chests[i].Velocity = Ragdolls.PushOf(i);

        var start = Probe.ThreadNs();
        loop.Step(Ragdolls.Steps, Ragdolls.StepSeconds);
        var stepUs = (Probe.ThreadNs() - start) / 1e3 / Ragdolls.Steps;

        var rays = Enumerable.Range(0, Ragdolls.Rays).Select(Ragdolls.RayOf)
            .Select(ray => new Ray(ray.From, ray.Direction)).ToArray();
        var hits = 0;
        start = Probe.ThreadNs();
        foreach (var ray in rays)
            hits += Physics.Ray(ray, Ragdolls.RayLength, ~0, out _) ? 1 : 0;
        var rayUs = (Probe.ThreadNs() - start) / 1e3 / rays.Length;

        var allocated = GC.GetAllocatedBytesForCurrentThread();
        loop.Step(Clock.Rate, Ragdolls.StepSeconds);
        return (stepUs, rayUs, (double)hits / rays.Length,
            (GC.GetAllocatedBytesForCurrentThread() - allocated) / (double)Clock.Rate);
    }

    /// <returns>Its bone 1.</returns>
    static Body Figure(int number)
    {
        var bodies = new List<Body>();
        foreach (var bone in Ragdolls.Bones)
        {
            var host = new SceneObject("Bone");
            host.Transform.Position = Ragdolls.PlaceOf(number) + bone.Centre.WithZ(0);
            var capsule = host.Add<CapsuleCollider>();
            (capsule.Radius, capsule.Height, capsule.Direction) =
                (bone.Radius, bone.Length + 2 * bone.Radius, bone.Flat ? 0 : 1);
            var body = host.Add<Body>();
            (body.Mass, body.Friction) = (Ragdolls.BoneMass, Ragdolls.BoneFriction);
            bodies.Add(body);
            if (bone.Parent < 0)
                continue;

            host.Transform.SetParent(bodies[bone.Parent].Transform);
            var joint = host.Add<SwingJoint>();
            (joint.Anchor, joint.Axis) = ((bone.Joint - bone.Centre).WithZ(0), bone.Flat ? Vector3.Right : Vector3.Up);
            joint.Swing1 = joint.Swing2 = new(Ragdolls.SwingDegrees);
            (joint.LowTwist, joint.HighTwist, joint.ConnectedBody) = (new(-180), new(180), bodies[bone.Parent]);
        }

        return bodies[1];
    }
}
