using Jitter2.Dynamics;

namespace Dravon.Engine;

/// <summary>A shape that rays hit and bodies meet. It belongs to the nearest body at or above its object.</summary>
public abstract class Collider : PhysicsPart
{
    Body? owner;
    RigidBody? holder;
    Vector3 fittedScale, fittedCentre;
    bool shapeStale = true, ownerStale = true;

    /// <summary>It reports who is inside and pushes nothing.</summary>
    public bool IsTrigger { get; set => Reshape(ref field, value); }

    /// <summary>Upright in the world. It answers for inactive objects too.</summary>
    public Box Bounds
    {
        get
        {
            var (solid, middle) = AsItStands();
            return new Box(middle, 2 * (solid?.Reach(Transform.Rotation) ?? default));
        }
    }

    public Body? Body
    {
        get
        {
            for (var at = Transform; !ReferenceEquals(at, null); at = at.Parent)
            {
                if (at.Get<Body>().Alive is { Enabled: true } body)
                    return body;
            }

            return null;
        }
    }

    /// <summary>Null for a mesh collider without a mesh.</summary>
    internal Solid? Solid { get; private set; }

    /// <summary>The solid's middle, seen from the object that carries its body, in metres.</summary>
    internal Vector3 PlaceInBody { get; private set; }

    /// <summary>The body that holds it in the simulation.</summary>
    internal Body? Owner => owner;

    internal bool IsSimulated => holder != null;

    /// <summary>False while its body does not detect collisions.</summary>
    internal bool Present => ReferenceEquals(owner, null) || owner.DetectCollisions;

    /// <summary>The solid's middle in the object's own axes, before scaling.</summary>
    private protected abstract Vector3 Middle { get; }

    /// <summary>The point itself if it lies inside. A mesh that is not convex answers for its box.</summary>
    public Vector3 ClosestPoint(Vector3 point)
    {
        var (solid, middle) = AsItStands();
        return middle + Transform.DirectionToWorld(
            solid?.Closest(Transform.DirectionToLocal(point - middle)) ?? default);
    }

    /// <summary>A body at or above it has come or gone.</summary>
    internal void Rehome()
    {
        Leave();
        ownerStale = true;
        Queue();
    }

    internal void Reshape()
    {
        shapeStale = true;
        Queue();
    }

    internal override void Settle(SettleStage stage)
    {
        if (stage != SettleStage.Colliders)
            return;

        if (ownerStale)
            (owner, ownerStale) = (Body.Alive is { Rigid: not null } body ? body : null, false);

        var changed = Fit();
        if (Solid == null)
            return;

        var (place, turn) = (fittedCentre, Quaternion.Identity);
        if (!ReferenceEquals(owner, null) && !ReferenceEquals(owner.Host, Host))
        {
            var back = Quaternion.Conjugate(owner.Transform.Rotation);
            place = back * (Transform.Position + Transform.Rotation * place - owner.Transform.Position);
            turn = back * Transform.Rotation;
        }

        changed |= holder == null || !place.Near(PlaceInBody, 1e-3f) || !turn.Near(Solid.Turn, 0.2f);
        if (changed)
            (PlaceInBody, Solid.Offset, Solid.Turn) = (place, place, turn);

        var entering = holder == null;
        holder ??= ReferenceEquals(owner, null) ? Simulation.Borrow() : owner.Rigid!;
        if (ReferenceEquals(owner, null))
            Simulation.Put(holder, Transform.Position, Transform.Rotation);
        else if (changed)
            owner.Rebalance();

        if (entering)
        {
            holder.AddShape(Solid, MassInertiaUpdateMode.Preserve);
            owner.Alive?.Colliders.Add(this);
        }
    }

    protected override void OnEnabled() => shapeStale = ownerStale = true;

    protected override void OnDisabled() => Leave();

    protected override void OnParentChanged()
    {
        if (Body != owner)
            Rehome();
    }

    /// <returns><paramref name="present"/> with new measures, if that can be done.</returns>
    private protected abstract Solid? Shape(Solid? present, Vector3 scale);

    private protected void Reshape<T>(ref T member, T value)
    {
        member = value;
        Reshape();
    }

    /// <remarks>To be measured, neither it nor what else has changed needs to enter the simulation.</remarks>
    (Solid? Solid, Vector3 Middle) AsItStands()
    {
        if (IsSimulated)
        {
            Simulation.Settle();
        }
        else
        {
            Fit();
            shapeStale = true; // its body is not known yet, and may ask for another shape
        }

        return (Solid, Transform.Position + Transform.Rotation * fittedCentre);
    }

    /// <returns>Whether the solid has changed.</returns>
    bool Fit()
    {
        var scale = Transform.WorldScale;
        if (!shapeStale && scale.Near(fittedScale, 1e-4f * scale.Length()))
            return false;

        var solid = Shape(Solid, scale);
        if (solid != Solid)
            Leave();
        else
            holder?.ClearContactCache();
        (Solid, fittedScale, fittedCentre, shapeStale) = (solid, scale, Middle * scale, false);
        return true;
    }

    void Leave()
    {
        if (holder == null)
            return;

        Simulation.WakeNeighbours(holder);
        holder.RemoveShape(Solid!, MassInertiaUpdateMode.Preserve);
        if (ReferenceEquals(owner, null))
        {
            Simulation.Return(holder);
        }
        else
        {
            owner.Colliders.Remove(this);
            owner.Rebalance();
        }

        holder = null;
    }
}
