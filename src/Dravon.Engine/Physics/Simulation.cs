using Jitter2;
using Jitter2.Collision;
using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Dravon.Engine;

/// <summary>The physics library's world, kept in step with the colliders, bodies and joints of the scenes.</summary>
static class Simulation
{
    public const float GroundFriction = 0.6f;

    // A fixed step beyond this is meant to switch physics off, not to be simulated.
    const float LongestStep = 0.1f;

    /// <summary>Radians and metres a second below which a body may fall asleep.</summary>
    public static readonly (float Angular, float Linear) RestingSpeeds = (1, 0.2f);

    public static readonly List<PhysicsPart> Changed = [];

    static readonly List<Body> Dynamic = [];
    static readonly Stack<RigidBody> Idle = [];
    static World? world;

    static Simulation() => GameLoop.OnReset(Reset);

    // Without the deterministic mode the same fall ends differently in every process.
    public static World World => world ??= new World
    {
        Gravity = Physics.Gravity,
        SubstepCount = 2,
        SolveMode = SolveMode.Deterministic,
        BroadPhaseFilter = new PairFilter(),
    };

    public static float StepSeconds => MathF.Min(Clock.FixedDelta, LongestStep);

    public static void Step()
    {
        if (Clock.FixedDelta > LongestStep * 10)
            return;

        // Nothing may ask for a long time, and until then the list would keep whole figures that are gone.
        Changed.RemoveAll(static part => part == null);

        // Where nothing moves by itself and nobody listens, figures may walk all day without being looked at.
        if (Dynamic.Count > 0 || Changed.Exists(static part => part is Body { IsKinematic: false }))
            Simulate(StepSeconds);
        TouchWatch.ReportAll();
    }

    /// <summary>Takes in what has moved or changed.</summary>
    public static void Settle()
    {
        if (Changed.Count == 0)
            return;

        for (var stage = PhysicsPart.SettleStage.Bodies; stage <= PhysicsPart.SettleStage.Joints; stage++)
        {
            for (var i = 0; i < Changed.Count; i++)
            {
                var part = Changed[i];
                try
                {
                    if (part.ActiveAndEnabled)
                        part.Settle(stage);
                }
                catch (Exception failure) when (failure is ArgumentException or InvalidOperationException)
                {
                    Log.Error($"{part} has measures that cannot be simulated", failure);
                }
            }
        }

        foreach (var part in Changed)
            part.Queued = false;
        Changed.Clear();
    }

    /// <summary>A static body without shapes. Pooled things come and go with every shot.</summary>
    public static RigidBody Borrow()
    {
        var rigid = Idle.TryPop(out var idle) ? idle : World.CreateRigidBody();
        (rigid.MotionType, rigid.Friction, rigid.Restitution) = (MotionType.Static, GroundFriction, 0);
        return rigid;
    }

    public static void Return(RigidBody rigid)
    {
        if (rigid.MotionType == MotionType.Dynamic)
            Halt(rigid);
        rigid.MotionType = MotionType.Static;
        Idle.Push(rigid);
    }

    public static void Halt(RigidBody rigid) =>
        rigid.Velocity = rigid.AngularVelocity = rigid.Force = rigid.Torque = JVector.Zero;

    public static void Put(RigidBody rigid, Vector3 position, Quaternion rotation)
    {
        if (!float.IsFinite(position.LengthSquared() + rotation.W))
            return;

        // The orientation goes in unannounced: setting the position renews the boxes for both.
        rigid.Data.Orientation = rotation;
        if (rigid.MotionType == MotionType.Dynamic)
            rigid.Orientation = rotation;
        rigid.Position = position;
    }

    public static void WakeNeighbours(RigidBody rigid)
    {
        foreach (var contact in rigid.Contacts)
            (contact.Body1 == rigid ? contact.Body2 : contact.Body1).SetActivationState(true);
    }

    /// <summary>Keeps the bodies that move their objects, parents before children.</summary>
    public static void SetDynamic(Body body, bool dynamic)
    {
        Dynamic.Remove(body);
        if (!dynamic)
            return;

        var at = Dynamic.Count;
        while (at > 0 && Dynamic[at - 1].Depth > body.Depth)
            at--;
        Dynamic.Insert(at, body);
    }

    /// <summary>Whether the two can push each other or report each other.</summary>
    public static bool MayMeet(Collider a, Collider b) =>
        a.Present && b.Present && Physics.LayersMeet(a.Host.Layer, b.Host.Layer)
        && (ReferenceEquals(a.Owner, null) || ReferenceEquals(b.Owner, null)
            || (!ReferenceEquals(a.Owner, b.Owner) && (a.Owner.Figure == 0 || a.Owner.Figure != b.Owner.Figure)));

    static void Simulate(float seconds)
    {
        Settle();
        foreach (var body in Dynamic)
            body.BeforeStep(seconds);
        World.Gravity = Physics.Gravity;
        World.Step(seconds, multiThread: false);
        foreach (var body in Dynamic)
            body.MoveObject();
    }

    static void Reset()
    {
        Changed.Clear();
        Dynamic.Clear();
        Idle.Clear();
        world?.Dispose();
        world = null;
    }

    sealed class PairFilter : IBroadPhaseFilter
    {
        public bool Filter(IDynamicTreeProxy first, IDynamicTreeProxy second)
        {
            var (a, b) = ((Solid)first, (Solid)second);
            if ((a.RigidBody.MotionType != MotionType.Dynamic && b.RigidBody.MotionType != MotionType.Dynamic)
                || a.Collider.IsTrigger || b.Collider.IsTrigger || !MayMeet(a.Collider, b.Collider))
            {
                return false;
            }

            if ((a as MeshSolid ?? b as MeshSolid) is not { } mesh)
                return true;

            var other = mesh == a ? b : a;
            if (other.RigidBody.IsActive)
                mesh.Collide(other, World);
            return false;
        }
    }
}
