namespace Dravon.Engine;

/// <summary>All points within a radius of a stretch: a capsule, or a sphere if the stretch has no length.</summary>
sealed class RoundSolid(Collider collider) : Solid(collider)
{
    float radius;
    Vector3 tip;

    /// <param name="toTip">From the middle to one end of the stretch, along an axis.</param>
    public RoundSolid Resize(float newRadius, Vector3 toTip)
    {
        (radius, tip) = (MathF.Max(newRadius, 1e-4f), toTip);
        Half = tip + new Vector3(radius);
        return this;
    }

    public override Vector3 Reach(Quaternion rotation) =>
        Vector3.Abs(Vector3.Transform(tip, rotation)) + new Vector3(radius);

    public override Vector3 Closest(Vector3 point)
    {
        var core = Vector3.Clamp(point, -tip, tip);
        var distance = Vector3.Distance(core, point);
        return distance <= radius ? point : core + (point - core) * (radius / distance);
    }

    protected override Vector3 Farthest(Vector3 direction) =>
        Vector3.CopySign(tip, direction) + direction * (radius / MathF.Sqrt(direction.LengthSquared() + 1e-30f));

    protected override bool Ray(Vector3 from, Vector3 along, out Vector3 normal, out float distance)
    {
        (normal, distance) = (default, float.MaxValue);
        if (Closest(from) == from)
            return false;

        distance = Enters(from - tip, along);
        if (tip != default)
        {
            distance = MathF.Min(distance, Enters(from + tip, along));
            var axis = Vector3.Normalize(tip);
            var side = Enters(from - axis * Vector3.Dot(from, axis), along - axis * Vector3.Dot(along, axis));
            if (side < distance && MathF.Abs(Vector3.Dot(from + along * side, axis)) <= tip.Length())
                distance = side;
        }

        if (distance == float.MaxValue)
            return false;

        var point = from + along * distance;
        normal = Vector3.Normalize(point - Vector3.Clamp(point, -tip, tip));
        return true;
    }

    /// <summary>When a ray comes within the radius of the origin; the largest float for never.</summary>
    float Enters(Vector3 from, Vector3 along)
    {
        var speedSquared = along.LengthSquared();
        if (speedSquared < 1e-12f)
            return float.MaxValue;

        // From the nearest point backwards: exact also for small things far away.
        var nearest = -Vector3.Dot(from, along) / speedSquared;
        var depth = radius * radius - (from + along * nearest).LengthSquared();
        var enters = depth < 0 ? -1 : nearest - MathF.Sqrt(depth / speedSquared);
        return enters > 0 ? enters : float.MaxValue;
    }
}
