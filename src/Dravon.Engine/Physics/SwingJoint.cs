using Jitter2.Dynamics;
using Jitter2.Dynamics.Constraints;

namespace Dravon.Engine;

/// <summary>
/// Hangs its object's body on another, like a limb: it twists about <see cref="Axis"/>, and that axis swings
/// within an oval. Limits count from the pose in which the two were when they were joined.
/// </summary>
public sealed class SwingJoint : PhysicsPart
{
    // An oval of no width has no direction to push in.
    const float LeastSwing = 3, MostSwing = 175;
    const int LongestChain = 64;

    readonly List<Constraint> constraints = new(3);
    Body? own, other, restsOn;
    Quaternion restInOther;
    bool linked;

    /// <summary>Without one, the joint does nothing.</summary>
    public Body? ConnectedBody { get; set => Change(ref field, value); }

    /// <summary>In its object's own space, as are the axes.</summary>
    public Vector3 Anchor
    {
        get;
        set
        {
            restsOn = null;
            Change(ref field, value);
        }
    }

    public Vector3 Axis { get; set => Change(ref field, value); } = Vector3.UnitX;

    /// <summary><see cref="Swing1"/> turns about it, <see cref="Swing2"/> about the third axis.</summary>
    public Vector3 SwingAxis { get; set => Change(ref field, value); } = Vector3.UnitY;

    /// <summary>In the connected body's space.</summary>
    public Vector3 ConnectedAnchor { get; set => Change(ref field, value); }

    /// <summary>The connected anchor becomes the place where the anchor is when the bodies are joined.</summary>
    public bool AutoConnectedAnchor { get; set => Change(ref field, value); } = true;

    public JointLimit LowTwist { get; set => Change(ref field, value); } = new(-20);

    public JointLimit HighTwist { get; set => Change(ref field, value); } = new(70);

    public JointLimit Swing1 { get; set => Change(ref field, value); } = new(40);

    public JointLimit Swing2 { get; set => Change(ref field, value); } = new(40);

    internal void Relink()
    {
        foreach (var constraint in constraints)
            Simulation.World.Remove(constraint);
        constraints.Clear();
        linked = false;
        Queue();
    }

    internal override void Settle(SettleStage stage)
    {
        if (stage != SettleStage.Joints || linked)
            return;

        var body = Get<Body>();
        if (!ReferenceEquals(own, body) || !ReferenceEquals(other, ConnectedBody))
            Join(body, ConnectedBody);
        if (own == null || other == null || own.Rigid is not { } limb || other.Rigid is not { } trunk || limb == trunk)
            return;

        linked = true;
        own.Figure = other.Figure = TopOfChain().Id;
        if (!own.IsKinematic || !other.IsKinematic)
            Constrain(trunk, limb, other.Transform);
    }

    protected override void OnEnabled() => NoteRestPose();

    protected override void OnDisabled()
    {
        Relink();
        own.Alive?.Figure = 0;
        Join(null, null);

        // A figure that waits in a pool lies as it fell: its joints must remember how it stood.
        if (!Enabled)
            restsOn = null;
    }

    static AngularLimit UpTo(JointLimit swing) =>
        AngularLimit.FromDegree(0, Math.Clamp(swing.Limit, LeastSwing, MostSwing));

    void Change<T>(ref T member, T value)
    {
        member = value;
        NoteRestPose();
        Relink();
    }

    void NoteRestPose()
    {
        if (ConnectedBody == null || ReferenceEquals(restsOn, ConnectedBody) || !ActiveAndEnabled)
            return;

        restsOn = ConnectedBody;
        restInOther = Quaternion.Conjugate(restsOn.Transform.Rotation) * Transform.Rotation;
        if (AutoConnectedAnchor)
            ConnectedAnchor = restsOn.Transform.ToLocal(Transform.ToWorld(Anchor));
    }

    void Join(Body? body, Body? connected)
    {
        own.Alive?.Joints.Remove(this);
        other.Alive?.Joints.Remove(this);
        (own, other) = (body, connected);
        if (own == null || other == null)
            return;

        own.Joints.Add(this);
        other.Joints.Add(this);
    }

    Body TopOfChain()
    {
        var top = other!;
        for (var i = 0; i < LongestChain; i++)
        {
            if (top.Get<SwingJoint>().Alive is not { Enabled: true } joint || joint.ConnectedBody == null)
                break;
            top = joint.ConnectedBody;
        }

        return top;
    }

    void Constrain(RigidBody trunk, RigidBody limb, Transform trunkObject)
    {
        var socket = Add<BallSocket>(trunk, limb);
        socket.Initialize(Transform.ToWorld(Anchor));
        socket.Anchor1 = trunkObject.ToWorld(ConnectedAnchor);

        // The simulation counts angles from the pose in which a constraint is made: so take the rest pose for that.
        var present = limb.Orientation;
        var rest = (trunkObject.Rotation * restInOther).Normalized;
        limb.Orientation = rest;
        var axis = rest * (Axis.Normalized is var given && given != default ? given : Vector3.UnitX);
        var across = (rest * SwingAxis).OnPlane(axis).Normalized;
        if (Swing1.Limit == Swing2.Limit || across == default)
            Add<ConeLimit>(trunk, limb).Initialize(axis, UpTo(Swing1));
        else
            Add<EllipticalConeLimit>(trunk, limb).Initialize(axis, across, UpTo(Swing2), UpTo(Swing1));

        if (HighTwist.Limit - LowTwist.Limit < 360)
        {
            var twist = AngularLimit.FromDegree(MathF.Max(LowTwist.Limit, -179), MathF.Min(HighTwist.Limit, 179));
            Add<TwistAngle>(trunk, limb).Initialize(axis, axis, twist);
        }

        limb.Orientation = present;
    }

    T Add<T>(RigidBody trunk, RigidBody limb) where T : Constraint, new()
    {
        var constraint = Simulation.World.CreateConstraint<T>(trunk, limb);
        constraints.Add(constraint);
        return constraint;
    }
}
