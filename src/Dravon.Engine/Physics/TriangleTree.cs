using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Dravon.Engine;

/// <summary>A mesh's triangles in nested boxes, built once for all colliders that share the mesh.</summary>
sealed class TriangleTree
{
    const int LeafSize = 4;

    readonly Triangle[] triangles;
    readonly List<Node> nodes = [];

    /// <param name="corners">Three numbers of points for each triangle.</param>
    public TriangleTree(Vector3[] points, IEnumerable<int> corners)
    {
        var found = corners.Chunk(3)
            .Where(three => three.Length == 3 && three.All(corner => (uint)corner < points.Length))
            .Select(three => new Triangle(points[three[0]], points[three[1]], points[three[2]]));
        triangles = [.. found.Where(triangle => triangle.Front != default)];
        Corners = [.. points.Distinct()];
        Split(0, triangles.Length);
        (Middle, Half) = ((nodes[0].Min + nodes[0].Max) / 2, (nodes[0].Max - nodes[0].Min) / 2);
    }

    public Vector3[] Corners { get; }

    public Vector3 Middle { get; }

    public Vector3 Half { get; }

    public int Count => triangles.Length;

    public Triangle this[int index] => triangles[index];

    /// <summary>Adds the triangles that may reach into the box.</summary>
    public void Near(Vector3 min, Vector3 max, List<int> found)
    {
        for (var at = 0; at < nodes.Count;)
        {
            var node = nodes[at];
            var meets = Vector3.LessThanOrEqualAll(min, node.Max) && Vector3.LessThanOrEqualAll(node.Min, max);
            for (var i = 0; meets && i < node.Count; i++)
                found.Add(node.First + i);
            at = meets ? at + 1 : node.After;
        }
    }

    /// <returns>The first triangle hit from its front, or -1.</returns>
    /// <param name="distance">In lengths of <paramref name="along"/>.</param>
    public int Ray(Vector3 from, Vector3 along, out float distance)
    {
        var hit = -1;
        distance = float.MaxValue;
        var slowness = Vector3.One / Vector3.CopySign(Vector3.Max(Vector3.Abs(along), new Vector3(1e-12f)), along);
        var slack = new Vector3(1e-4f);
        for (var at = 0; at < nodes.Count;)
        {
            var node = nodes[at];
            var (a, b) = ((node.Min - slack - from) * slowness, (node.Max + slack - from) * slowness);
            var (near, far) = (Vector3.Min(a, b), Vector3.Max(a, b));
            var meets = MathF.Max(MathF.Max(near.X, near.Y), MathF.Max(near.Z, 0))
                <= MathF.Min(MathF.Min(far.X, far.Y), MathF.Min(far.Z, distance));
            for (var i = node.First; meets && i < node.First + node.Count; i++)
            {
                if (triangles[i].Ray(from, along) is > 0 and var reached && reached < distance)
                    (hit, distance) = (i, reached);
            }

            at = meets ? at + 1 : node.After;
        }

        return hit;
    }

    void Split(int first, int count)
    {
        var some = triangles.AsSpan(first, count);
        var (min, max) = count > 0 ? (some[0].A, some[0].A) : default;
        foreach (var (a, b, c) in some)
        {
            min = Vector3.Min(Vector3.Min(min, a), Vector3.Min(b, c));
            max = Vector3.Max(Vector3.Max(max, a), Vector3.Max(b, c));
        }

        var at = nodes.Count;
        nodes.Add(default);
        if (count > LeafSize)
        {
            var size = max - min;
            var axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
            some.Sort((p, q) => (p.A + p.B + p.C)[axis].CompareTo((q.A + q.B + q.C)[axis]));
            Split(first, count / 2);
            Split(first + count / 2, count - count / 2);
        }

        nodes[at] = new(min, max, first, count > LeafSize ? 0 : count, nodes.Count);
    }

    public readonly record struct Triangle(Vector3 A, Vector3 B, Vector3 C) : ISupportMappable
    {
        // Each triangle reaches a hair beyond its edges, so that no ray slips between two of them.
        const float Overlap = 1e-4f;

        /// <summary>Points away from the side that is seen; not of length 1.</summary>
        public Vector3 Front => Vector3.Cross(B - A, C - A);

        /// <returns>The distance in lengths of <paramref name="along"/>; not above 0 for a miss.</returns>
        public float Ray(Vector3 from, Vector3 along)
        {
            var facing = -Vector3.Dot(along, Front);
            if (facing <= 0)
                return 0;

            var across = Vector3.Cross(from - A, along);
            var (u, v) = (Vector3.Dot(C - A, across) / facing, -Vector3.Dot(B - A, across) / facing);
            return u < -Overlap || v < -Overlap || u + v > 1 + Overlap ? 0 : Vector3.Dot(from - A, Front) / facing;
        }

        public void SupportMap(in JVector direction, out JVector result)
        {
            var (a, b, c) = (Vector3.Dot(A, direction), Vector3.Dot(B, direction), Vector3.Dot(C, direction));
            result = a >= b && a >= c ? A : b >= c ? B : C;
        }

        public void GetCenter(out JVector point) => point = (A + B + C) / 3;
    }

    /// <param name="After">The next node that is not inside this one.</param>
    readonly record struct Node(Vector3 Min, Vector3 Max, int First, int Count, int After);
}
