/*
 * Treats a mesh as the convex hull of its corners without building that hull. Contact, distance
 * and ray tests ask only for the farthest corner in a direction, and Corners searches the whole
 * list for it at each call. Results are scaled, relative to the mesh's middle and in the solid's
 * own axes.
 */
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Dravon.Engine;

/// <summary>The convex hull of a mesh.</summary>
sealed class HullSolid : Solid
{
    readonly Corners corners;

    public HullSolid(Collider collider, TriangleTree mesh, Vector3 scale)
        : base(collider)
    {
        corners = new(mesh.Corners, mesh.Middle, scale);
        Half = Vector3.Abs(mesh.Half * scale);
    }

    public override Vector3 Closest(Vector3 point)
    {
        var apart = NarrowPhase.Distance(
            corners, SupportPrimitives.CreatePoint(), JQuaternion.Identity, point,
            out var nearest, out _, out _, out _);
        return apart ? nearest : point;
    }

    protected override Vector3 Farthest(Vector3 direction)
    {
        corners.SupportMap(direction, out var farthest);
        return farthest;
    }

    protected override bool Ray(Vector3 from, Vector3 along, out Vector3 normal, out float distance)
    {
        var hit = NarrowPhase.RayCast(corners, from, along, out distance, out var facing);
        normal = facing;
        return hit;
    }

    readonly struct Corners(Vector3[] points, Vector3 middle, Vector3 scale) : ISupportMappable
    {
        public void SupportMap(in JVector direction, out JVector result)
        {
            // Scaling the direction instead of each corner gives the same winner: with a scale of
            // -2 in X, a search along +X picks the smallest X, which ends up farthest out.
            var (along, best, most) = ((Vector3)direction * scale, middle, float.MinValue);
            foreach (var point in points)
            {
                if (Vector3.Dot(point, along) is var reach && reach > most)
                    (best, most) = (point, reach);
            }

            result = (best - middle) * scale;
        }

        public void GetCenter(out JVector point) => point = JVector.Zero;
    }
}
