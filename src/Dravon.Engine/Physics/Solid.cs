using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Dravon.Engine;

/// <summary>A collider as the simulation sees it: at its true size, placed within its body.</summary>
abstract class Solid(Collider collider) : RigidBodyShape
{
    Quaternion turn = Quaternion.Identity;
    bool turned;

    public Collider Collider => collider;

    /// <summary>From the body's centre of mass to the solid's middle, in the body's axes.</summary>
    public Vector3 Offset { get; set; }

    public Quaternion Turn
    {
        get => turn;
        set => (turn, turned) = (value, !value.IsIdentity);
    }

    /// <summary>Half the size of the box around it, in its own axes.</summary>
    public Vector3 Half { get; protected set; }

    /// <summary>Its share in the body's mass. A trigger counts only where there is nothing else.</summary>
    public float Volume => MathF.Max(8 * Half.X * Half.Y * Half.Z, 1e-6f) * (collider.IsTrigger ? 1e-6f : 1);

    public sealed override void SupportMap(in JVector direction, out JVector result)
    {
        var farthest = turned
            ? Vector3.Transform(Farthest(Vector3.Transform(direction, Quaternion.Conjugate(turn))), turn)
            : Farthest(direction);
        result = farthest + Offset;
    }

    public sealed override void GetCenter(out JVector point) => point = Offset;

    public sealed override void CalculateBoundingBox(
        in JQuaternion orientation, in JVector position, out JBoundingBox box)
    {
        Quaternion rotation = orientation;
        var middle = (Vector3)position + Vector3.Transform(Offset, rotation);
        var reach = Reach(turned ? rotation * turn : rotation);
        box = new(middle - reach, middle + reach);
    }

    // Reckoned as the box around it. That is a little too much for round shapes, which steadies thin limbs.
    public sealed override void CalculateMassInertia(out JSymmetricMatrix inertia, out JVector centre, out float mass)
    {
        var squares = Vector3.Max(Half * Half, new Vector3(1e-4f)) / 3;
        (mass, centre) = (Volume, Offset);
        inertia = Spread(Offset, mass);
        inertia += Spread(Vector3.Transform(Vector3.UnitX, turn), mass * squares.X);
        inertia += Spread(Vector3.Transform(Vector3.UnitY, turn), mass * squares.Y);
        inertia += Spread(Vector3.Transform(Vector3.UnitZ, turn), mass * squares.Z);
    }

    /// <summary>Where a ray through the world enters. One that starts inside does not.</summary>
    public bool Cast(Ray ray, out Vector3 normal, out float distance)
    {
        var (middle, rotation) = Place();
        var back = Quaternion.Conjugate(rotation);
        var hit = Ray(
            Vector3.Transform(ray.Origin - middle, back), Vector3.Transform(ray.Direction, back),
            out var facing, out distance);
        normal = Vector3.Transform(facing, rotation);
        return hit && distance > 0;
    }

    /// <summary>Whether the simulation means this solid, or a part of it, by that number.</summary>
    public virtual bool Owns(ulong shapeId) => shapeId == ShapeId;

    /// <summary>Half the size of the upright box around it when it is turned so.</summary>
    public virtual Vector3 Reach(Quaternion rotation) => ReachOf(Half, rotation);

    /// <summary>In its own axes; the point itself if it lies inside.</summary>
    public virtual Vector3 Closest(Vector3 point) => Vector3.Clamp(point, -Half, Half);

    protected static Vector3 ReachOf(Vector3 half, Quaternion rotation)
    {
        var axes = Matrix4x4.CreateFromQuaternion(rotation);
        return (Vector4.Abs(axes.X) * half.X + Vector4.Abs(axes.Y) * half.Y + Vector4.Abs(axes.Z) * half.Z).AsVector3();
    }

    /// <summary>Where it stands in the world.</summary>
    protected (Vector3 Middle, Quaternion Rotation) Place()
    {
        Quaternion rotation = RigidBody.Orientation;
        return ((Vector3)RigidBody.Position + Vector3.Transform(Offset, rotation), turned ? rotation * turn : rotation);
    }

    /// <summary>In its own axes, as is <see cref="Ray"/>.</summary>
    protected virtual Vector3 Farthest(Vector3 direction) => Vector3.CopySign(Half, direction);

    /// <param name="along">Of length 1.</param>
    /// <param name="distance">Not above 0 for a ray that starts inside.</param>
    protected abstract bool Ray(Vector3 from, Vector3 along, out Vector3 normal, out float distance);

    /// <summary>The inertia of a point mass at the end of an arm.</summary>
    static JSymmetricMatrix Spread(Vector3 arm, float mass)
    {
        var (x, y, z) = (arm.X, arm.Y, arm.Z);
        return new()
        {
            M11 = mass * (y * y + z * z),
            M22 = mass * (x * x + z * z),
            M33 = mass * (x * x + y * y),
            M12 = -mass * x * y,
            M13 = -mass * x * z,
            M23 = -mass * y * z,
        };
    }
}
