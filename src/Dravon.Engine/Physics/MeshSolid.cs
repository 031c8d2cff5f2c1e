/*
 * Tests other solids and rays against single triangles of a mesh. Collide and Overlaps fetch the
 * candidates near the other solid's box through TrianglesNear, then test each one, placed in the
 * world by InWorld. Rays go the other way, into the mesh's unscaled space. The candidate list is
 * shared by all instances, so one search must be used up before the next begins, and on one
 * thread.
 */
using Jitter2;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Dravon.Engine;

/// <summary>
/// A mesh that is solid from the front of its triangles. The simulation sees only the box around it and leaves
/// the contacts to <see cref="Collide"/>, so a thousand triangles cost no more memory than one.
/// </summary>
sealed class MeshSolid : Solid
{
    static readonly List<int> Nearby = [];

    readonly TriangleTree mesh;
    readonly Vector3 scale;
    readonly ulong firstId;

    public MeshSolid(Collider collider, TriangleTree mesh, Vector3 scale)
        : base(collider)
    {
        this.mesh = mesh;
        // Keeps the sign but never reaches zero, because rays and searches divide by it.
        this.scale = Vector3.CopySign(Vector3.Max(Vector3.Abs(scale), new Vector3(1e-6f)), scale);
        Half = Vector3.Abs(mesh.Half * scale) + new Vector3(1e-3f);
        firstId = World.RequestId(mesh.Count).Item1;
    }

    /// <summary>
    /// One unsigned comparison checks both ends: with firstId 100 and 3 triangles, 102 gives 2 and
    /// passes, while 99 wraps to a huge number and fails.
    /// </summary>
    public override bool Owns(ulong shapeId) => shapeId - firstId < (ulong)mesh.Count;

    public bool Overlaps(Solid other)
    {
        var body = other.RigidBody;
        foreach (var index in TrianglesNear(other))
        {
            if (NarrowPhase.Overlap(InWorld(index), other, body.Orientation, body.Position))
                return true;
        }

        return false;
    }

    public void Collide(Solid other, World world)
    {
        var body = other.RigidBody;
        foreach (var index in TrianglesNear(other))
        {
            var triangle = InWorld(index);
            if (!NarrowPhase.MprEpa(
                triangle, other, body.Orientation, body.Position,
                out var onMesh, out var onOther, out var normal, out _))
            {
                continue;
            }

            // The face's own normal where it nearly fits: else bodies stumble over the seams of level ground.
            var front = Vector3.Normalize(triangle.Front);
            var agreement = Vector3.Dot(front, normal);
            // Makes the mesh one-sided: at 0.9 the face's normal is used, at 0.5 the found one,
            // and at -1, from behind, there is no contact.
            if (agreement > 0.1f)
            {
                JVector push = agreement > 0.7f ? front : normal;
                world.RegisterContact(firstId + (ulong)index, other.ShapeId, RigidBody, body, onMesh, onOther, push);
            }
        }
    }

    protected override bool Ray(Vector3 from, Vector3 along, out Vector3 normal, out float distance)
    {
        // Origin and direction are divided alike, so the distance found also holds in the world,
        // though the direction's length changes.
        var hit = mesh.Ray(from / scale + mesh.Middle, along / scale, out distance);
        normal = hit < 0 ? default : Vector3.Normalize(mesh[hit].Front / scale);
        return hit >= 0;
    }

    List<int> TrianglesNear(Solid other)
    {
        Vector3 min = other.WorldBoundingBox.Min, max = other.WorldBoundingBox.Max;
        var (middle, rotation) = Place();
        var back = Quaternion.Conjugate(rotation);
        var centre = Vector3.Transform((min + max) / 2 - middle, back) / scale + mesh.Middle;
        var reach = ReachOf((max - min) / 2, back) / Vector3.Abs(scale);
        Nearby.Clear();
        mesh.Near(centre - reach, centre + reach, Nearby);
        return Nearby;
    }

    TriangleTree.Triangle InWorld(int index)
    {
        var (middle, rotation) = Place();
        var (a, b, c) = mesh[index];
        // A mirroring scale reverses the winding; swapping two corners keeps the front on the side
        // that Ray reports.
        return scale.X * scale.Y * scale.Z > 0 ? new(Moved(a), Moved(b), Moved(c)) : new(Moved(a), Moved(c), Moved(b));

        Vector3 Moved(Vector3 point) => middle + Vector3.Transform((point - mesh.Middle) * scale, rotation);
    }
}
