using Jitter2.Dynamics;

namespace Dravon.Engine;

/// <summary>
/// Lets its object fall and be pushed; or, while kinematic, carries its colliders where the object goes.
/// </summary>
public sealed class Body : PhysicsPart
{
    // In metres from the object, in its axes. The simulation's body stands there.
    Vector3 centreOfMass;
    Vector3 seenPosition;
    Quaternion seenRotation;
    bool settingsStale, massStale;

    public float Mass { get; set => Configure(ref field, value); } = 1;

    /// <summary>The share of its speed that it loses in a second, roughly.</summary>
    public float Drag { get; set => Configure(ref field, value); }

    public float AngularDrag { get; set => Configure(ref field, value); } = 0.05f;

    public float Friction { get; set => Configure(ref field, value); } = 0.6f;

    /// <summary>0 stays where it lands, 1 comes back as fast as it came.</summary>
    public float Bounce { get; set => Configure(ref field, value); }

    /// <summary>It follows its object. Made dynamic, it starts from there at rest.</summary>
    public bool IsKinematic { get; set => Configure(ref field, value); }

    public bool UseGravity { get; set => Configure(ref field, value); } = true;

    /// <summary>While off, neither bodies nor rays nor triggers meet its colliders.</summary>
    public bool DetectCollisions { get; set => Configure(ref field, value); } = true;

    public bool IsSleeping => Moving() is not { IsActive: true };

    /// <summary>Writing it does nothing to a kinematic body, whose object has the say.</summary>
    [Runtime]
    public Vector3 Position
    {
        get => Transform.Position;
        set
        {
            if (!IsKinematic)
                Transform.Position = value;
        }
    }

    /// <summary>
    /// Zero, and deaf to writing, while it is kinematic or inactive. So is <see cref="AngularVelocity"/>.
    /// </summary>
    [Runtime]
    public Vector3 Velocity
    {
        get => Moving()?.Velocity ?? default;
        set => Moving(value)?.Velocity = value;
    }

    /// <summary>Radians a second about each axis of the world.</summary>
    [Runtime]
    public Vector3 AngularVelocity
    {
        get => Moving()?.AngularVelocity ?? default;
        set => Moving(value)?.AngularVelocity = value;
    }

    public Vector3 WorldCenterOfMass
    {
        get
        {
            Simulation.Settle();
            return Transform.Position + Transform.Rotation * centreOfMass;
        }
    }

    internal RigidBody? Rigid { get; private set; }

    internal List<Collider> Colliders { get; } = [];

    /// <summary>Those it hangs on, and those that hang on it.</summary>
    internal List<SwingJoint> Joints { get; } = [];

    /// <summary>The same for all bodies that are jointed together, which pass through each other; else 0.</summary>
    internal int Figure { get; set; }

    internal Vector3 VelocityBeforeStep { get; private set; }

    /// <summary>How many ancestors its object has.</summary>
    internal int Depth { get; private set; }

    float SoundMass => MathF.Max(Mass, 1e-4f);

    /// <summary>Puts body and object there at once, kinematic or not. It keeps its velocity.</summary>
    public void MoveTo(Vector3 position, Quaternion? rotation = null)
    {
        Transform.Position = position;
        if (rotation is { } turned)
            Transform.Rotation = turned;
    }

    public void Push(Vector3 force, ForceMode mode = ForceMode.Force) =>
        Moving(force)?.ApplyImpulse(Impulse(force, mode));

    public void PushAt(Vector3 force, Vector3 point, ForceMode mode = ForceMode.Force) =>
        Moving(force + point)?.ApplyImpulse(Impulse(force, mode), point);

    /// <summary>A torque for one physics step.</summary>
    /// <param name="local">About its own axes, not the world's.</param>
    public void Twist(Vector3 torque, bool local = false)
    {
        if (Moving(torque) is not { } rigid)
            return;

        rigid.Torque += local ? Transform.DirectionToWorld(torque) : torque;
        rigid.SetActivationState(true);
    }

    /// <summary>
    /// Pushes it away from a centre: in full there, not at all from the radius on (0: in full everywhere).
    /// </summary>
    /// <param name="up">The push seems to come from so much lower.</param>
    public void Explode(float force, Vector3 centre, float radius, float up = 0, ForceMode mode = ForceMode.Force)
    {
        var middle = WorldCenterOfMass;
        var nearest = Colliders.Count > 0 ? Colliders[0].ClosestPoint(centre) : middle;
        var share = radius > 0 ? 1 - Vector3.Distance(nearest, centre) / radius : 1;
        var away = (middle - (centre - Vector3.Up * up)).Normalized;
        if (share > 0)
            PushAt((away == default ? Vector3.Up : away) * force * share, nearest, mode);
    }

    /// <summary>One of its colliders has come, gone or changed.</summary>
    internal void Rebalance()
    {
        massStale = true;
        Queue();
    }

    internal override void Settle(SettleStage stage)
    {
        if (stage == SettleStage.Bodies)
        {
            Rigid ??= Simulation.Borrow();
            if (settingsStale)
                ApplySettings(Rigid);
            if (Transform.Position != seenPosition || Transform.Rotation != seenRotation)
                FollowObject();
        }
        else if (stage == SettleStage.Masses && massStale)
        {
            Balance(Rigid!);
        }
    }

    internal void BeforeStep(float seconds)
    {
        VelocityBeforeStep = Rigid!.Velocity;
        Rigid.Damping = (Maths.Clamp01(Drag * seconds), Maths.Clamp01(AngularDrag * seconds));
    }

    /// <summary>Parents come first: their moving has dragged this object along, even if its body sleeps.</summary>
    internal void MoveObject()
    {
        if (!Rigid!.IsActive && !Queued)
            return;

        if (Figure == 0 && DetectCollisions && Colliders.Count > 0)
            StopAtWhatItFlewThrough(Rigid, Colliders[0]);

        Quaternion rotation = Rigid.Orientation;
        Transform.Rotation = rotation;
        Transform.Position = (Vector3)Rigid.Position - rotation * centreOfMass;
        (seenPosition, seenRotation) = (Transform.Position, Transform.Rotation);
    }

    protected override void OnEnabled()
    {
        settingsStale = massStale = true;
        seenRotation = default;
        using var below = new Scratch<Collider>();
        Host.AllBelow(below.List, inactive: false);
        foreach (var collider in below.List)
        {
            if (collider.Body == this)
                collider.Rehome();
        }
    }

    protected override void OnDisabled()
    {
        if (Rigid == null)
            return;

        while (Colliders.Count > 0)
            Colliders[^1].Rehome();
        RelinkJoints();
        Simulation.SetDynamic(this, false);
        Simulation.Return(Rigid);
        (Rigid, VelocityBeforeStep) = (null, default);
    }

    protected override void OnParentChanged() => Reconfigure();

    void Configure<T>(ref T member, T value)
    {
        if (EqualityComparer<T>.Default.Equals(member, value))
            return;

        member = value;
        Reconfigure();

        // At once, so that being kinematic for a moment stops it.
        if (IsKinematic && Rigid is { MotionType: MotionType.Dynamic })
            Simulation.Halt(Rigid);
    }

    void Reconfigure()
    {
        settingsStale = true;
        Queue();
    }

    /// <summary>The simulation's body, up to date; null unless it is free to move.</summary>
    /// <param name="given">What is about to be done to it: one bad number would spread through the whole world.</param>
    RigidBody? Moving(Vector3 given = default)
    {
        if (IsKinematic || !ActiveAndEnabled || !float.IsFinite(given.LengthSquared()))
            return null;

        Simulation.Settle();
        return Rigid;
    }

    Vector3 Impulse(Vector3 force, ForceMode mode) => mode switch
    {
        ForceMode.Force => force * Simulation.StepSeconds,
        ForceMode.Impulse => force,
        ForceMode.VelocityChange => force * SoundMass,
        ForceMode.Acceleration => force * SoundMass * Simulation.StepSeconds,
    };

    void ApplySettings(RigidBody rigid)
    {
        (settingsStale, massStale) = (false, true);
        var motion = IsKinematic ? MotionType.Kinematic : MotionType.Dynamic;
        if (rigid.MotionType != motion)
        {
            RelinkJoints();
            rigid.MotionType = motion;
            VelocityBeforeStep = default;
            foreach (var collider in Colliders)
                collider.Reshape();
        }

        rigid.AffectedByGravity = UseGravity;
        (rigid.Friction, rigid.Restitution) = (MathF.Max(Friction, 0), Maths.Clamp01(Bounce));
        rigid.DeactivationThreshold = Simulation.RestingSpeeds;
        rigid.SetActivationState(true);

        Depth = 0;
        for (var above = Transform.Parent; above != null; above = above.Parent)
            Depth++;
        Simulation.SetDynamic(this, !IsKinematic);
    }

    void FollowObject()
    {
        (seenPosition, seenRotation) = (Transform.Position, Transform.Rotation);
        Simulation.Put(Rigid!, seenPosition + seenRotation * centreOfMass, seenRotation);
    }

    void Balance(RigidBody rigid)
    {
        var (moment, volume) = (Vector3.Zero, 0f);
        foreach (var collider in Colliders)
        {
            moment += collider.PlaceInBody * collider.Solid!.Volume;
            volume += collider.Solid.Volume;
        }

        (centreOfMass, massStale) = (volume > 0 ? moment / volume : default, false);
        foreach (var collider in Colliders)
            collider.Solid!.Offset = collider.PlaceInBody - centreOfMass;
        FollowObject();
        if (IsKinematic)
            return;

        rigid.SetMassInertia(SoundMass);
        RelinkJoints();
    }

    void RelinkJoints()
    {
        foreach (var joint in Joints)
            joint.Relink();
    }

    // A grenade crosses more than its own size in one step, and would never touch a thin wall or a mesh.
    void StopAtWhatItFlewThrough(RigidBody rigid, Collider collider)
    {
        var half = collider.Solid!.Half;
        var thickness = MathF.Min(half.X, MathF.Min(half.Y, half.Z));
        var from = seenPosition + seenRotation * centreOfMass;
        var way = (Vector3)rigid.Position - from;
        if (!collider.IsTrigger && way.Length() > thickness
            && Physics.FirstObstacle(new Ray(from, way), way.Length(), collider, out var hit))
        {
            rigid.Position = hit.Point + hit.Normal * (thickness * 0.9f);
        }
    }
}
