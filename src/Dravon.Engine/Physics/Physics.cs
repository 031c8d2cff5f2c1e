using Jitter2.Collision;

namespace Dravon.Engine;

/// <summary>
/// Rays, gravity, and which layers meet. A ray sees the colliders where their objects are at the call.
/// </summary>
public static class Physics
{
    const float LongestRay = 1e6f;

    static readonly Vector3 EarthGravity = new(0, -9.81f, 0);
    static readonly int[] IgnoredByLayer = new int[32];
    static readonly DynamicTree.RayCastFilterPre Wanted = IsWanted;
    static readonly DynamicTree.RayCastFilterPost Gathering = Gather;
    static Query query;

    static Physics() => GameLoop.OnReset(() =>
    {
        Array.Clear(IgnoredByLayer);
        (Gravity, query) = (EarthGravity, default);
    });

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
        hits.Sort(static (a, b) => (a.Distance, a.Collider.Id).CompareTo((b.Distance, b.Collider.Id)));
        return hits.Count;
    }

    public static void IgnoreLayers(int a, int b, bool ignore = true)
    {
        IgnoredByLayer[a & 31] = ignore ? IgnoredByLayer[a & 31] | (1 << b) : IgnoredByLayer[a & 31] & ~(1 << b);
        IgnoredByLayer[b & 31] = ignore ? IgnoredByLayer[b & 31] | (1 << a) : IgnoredByLayer[b & 31] & ~(1 << a);
    }

    public static bool LayersMeet(int a, int b) => (IgnoredByLayer[a & 31] & (1 << b)) == 0;

    /// <summary>The first thing on the ray that would stop this collider.</summary>
    internal static bool FirstObstacle(Ray ray, float length, Collider flying, out RayHit hit) =>
        Cast(new(ray, ~0, Triggers: false, Flying: flying), length, out hit);

    static bool Cast(in Query asked, float length, out RayHit hit)
    {
        hit = default;
        var ray = asked.Ray;
        if (!(length > 0) || !(ray.Direction.LengthSquared() > 0) || !float.IsFinite(ray.Origin.LengthSquared()))
            return false;

        query = asked;
        if (!Simulation.World.DynamicTree.RayCast(
            ray.Origin, ray.Direction, MathF.Min(length, LongestRay), Wanted, asked.Hits == null ? null : Gathering,
            out var solid, out var normal, out var distance))
        {
            return false;
        }

        hit = new(((Solid)solid!).Collider, ray.At(distance), normal, distance);
        return true;
    }

    static bool IsWanted(IDynamicTreeProxy proxy)
    {
        var collider = ((Solid)proxy).Collider;
        return (query.Mask & (1 << collider.Host.Layer)) != 0 && (query.Triggers || !collider.IsTrigger)
            && (ReferenceEquals(query.Flying, null) ? collider.Present : Simulation.MayMeet(collider, query.Flying));
    }

    // Refusing each hit makes the ray go on to the next.
    static bool Gather(DynamicTree.RayCastResult hit)
    {
        query.Hits!.Add(new(((Solid)hit.Entity!).Collider, query.Ray.At(hit.Lambda), hit.Normal, hit.Lambda));
        return false;
    }

    readonly record struct Query(Ray Ray, int Mask, bool Triggers, List<RayHit>? Hits = null, Collider? Flying = null);
}
