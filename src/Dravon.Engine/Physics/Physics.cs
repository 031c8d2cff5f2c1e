/*
 * Answers ray queries by walking the simulation's tree of boxes, and keeps the table of layers
 * that ignore each other. Ray and RayAll first settle pending changes, then share Cast with
 * FirstObstacle, which searches the tree as it stands. A Query carries the filters and decides
 * whether Cast keeps the nearest hit or fills a list. The layer table also serves the simulation
 * when it decides which colliders may meet.
 */
using Jitter2.Collision;

namespace Dravon.Engine;

/// <summary>
/// Rays, gravity, and which layers meet. A ray sees the colliders where their objects are at the call.
/// </summary>
public static class Physics
{
    const float LongestRay = 1e6f;

    static readonly Vector3 EarthGravity = new(0, -9.81f, 0);
    /// <summary>
    /// Bit b of entry a is set if layers a and b ignore each other.
    /// </summary>
    static readonly int[] IgnoredByLayer = new int[32];

    static Physics() => GameLoop.OnReset(() =>
    {
        Array.Clear(IgnoredByLayer);
        Gravity = EarthGravity;
    });

    /// <summary>
    /// The simulation copies this to its world before each step it simulates, so a change counts
    /// from the next one.
    /// </summary>
    public static Vector3 Gravity { get; set; } = EarthGravity;

    /// <summary>The nearest hit. A collider in which the ray starts is not hit.</summary>
    public static bool Ray(Ray ray, float length, int mask, out RayHit hit, bool triggers = true)
    {
        Simulation.Settle();
        return Cast(new(ray, mask, triggers), length, out hit);
    }

    /// <summary>Replaces what the list holds by one hit for each collider on the ray, nearest first.</summary>
    public static int RayAll(Ray ray, float length, int mask, List<RayHit> hits, bool triggers = true)
    {
        Simulation.Settle();
        hits.Clear();
        Cast(new(ray, mask, triggers, Hits: hits), length, out _);
        // The collider's id breaks ties, since the sort alone would leave hits at equal distance
        // in no dependable order.
        hits.Sort(static (a, b) => (a.Distance, a.Collider.Id).CompareTo((b.Distance, b.Collider.Id)));
        return hits.Count;
    }

    public static void IgnoreLayers(int a, int b)
    {
        // Both directions are stored, so LayersMeet needs one lookup in either order: for layers 3
        // and 5, entry 3 gains bit 5 and entry 5 gains bit 3.
        IgnoredByLayer[a & 31] |= 1 << b;
        IgnoredByLayer[b & 31] |= 1 << a;
    }

    public static bool LayersMeet(int a, int b) => (IgnoredByLayer[a & 31] & (1 << b)) == 0;

    /// <summary>The first thing on the ray that would stop this collider.</summary>
    internal static bool FirstObstacle(Ray ray, float length, Collider flying, out RayHit hit) =>
        Cast(new(ray, ~0, Triggers: false, Flying: flying), length, out hit);

    static bool Cast(in Query asked, float length, out RayHit hit)
    {
        hit = default;
        var (ray, tree) = (asked.Ray, Simulation.World.DynamicTree);
        // The negated comparisons also turn away NaN, which a plain "<= 0" would let through.
        if (tree.Root == DynamicTree.NullNode || !(length > 0) || !(ray.Direction.LengthSquared() > 0)
            || !float.IsFinite(ray.Origin.LengthSquared()))
            return false;

        var (nearest, reach) = (default(Solid), MathF.Min(length, LongestRay));
        var normal = default(Vector3);
        var slabs = new Slabs(ray);
        var nodes = tree.Nodes;
        // Each inner node is taken off before its two children go on, so the stack grows by at
        // most one per level: a root of height 3 needs 4 places.
        Span<(int Node, float Enters)> open = stackalloc (int, float)[nodes[tree.Root].Height + 1];
        open[0] = (tree.Root, 0);
        var count = 1;
        while (count > 0)
        {
            var (index, enters) = open[--count];
            // Drops boxes the ray never enters, whose value is the largest float, and those queued
            // before a nearer hit was found. After a hit at 4, a box entered at 6 is skipped.
            if (enters >= reach)
                continue;

            ref readonly var node = ref nodes[index];
            if (!node.IsLeaf)
            {
                // The nearer box is opened first, so that what lies behind a hit never is.
                var left = (node.Left, Enters: slabs.Enters(nodes[node.Left].ExpandedBox));
                var right = (node.Right, Enters: slabs.Enters(nodes[node.Right].ExpandedBox));
                (open[count], open[count + 1]) = left.Enters < right.Enters ? (right, left) : (left, right);
                count += 2;
                continue;
            }

            var solid = (Solid)node.Proxy!;
            if (!IsWanted(solid.Collider, asked) || !solid.Cast(ray, out var facing, out var distance)
                || distance >= reach)
                continue;

            // Only the search for the nearest hit shortens the reach; a list needs everything up
            // to the full length. There nearest stays null, so Cast returns false and RayAll goes
            // by the list's count.
            if (asked.Hits == null)
                (nearest, normal, reach) = (solid, facing, distance);
            else
                asked.Hits.Add(new(solid.Collider, ray.At(distance), facing, distance));
        }

        if (nearest == null)
            return false;

        hit = new(nearest.Collider, ray.At(reach), normal, reach);
        return true;
    }

    /// <summary>
    /// With a flying collider, MayMeet takes the place of the presence check: it asks that of both,
    /// and also rules out ignored layers, the same body and the same figure.
    /// </summary>
    static bool IsWanted(Collider collider, in Query query) =>
        (query.Mask & (1 << collider.Host.Layer)) != 0 && (query.Triggers || !collider.IsTrigger)
        && (ReferenceEquals(query.Flying, null) ? collider.Present : Simulation.MayMeet(collider, query.Flying));

    readonly record struct Query(Ray Ray, int Mask, bool Triggers, List<RayHit>? Hits = null, Collider? Flying = null);
}
