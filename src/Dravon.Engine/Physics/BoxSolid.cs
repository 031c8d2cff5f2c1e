namespace Dravon.Engine;

/// <summary>The solid of a box collider.</summary>
sealed class BoxSolid(Collider collider) : Solid(collider)
{
    public BoxSolid Resize(Vector3 size)
    {
        Half = Vector3.Max(Vector3.Abs(size) / 2, new Vector3(1e-4f));
        return this;
    }

    protected override bool Ray(Vector3 from, Vector3 along, out Vector3 normal, out float distance)
    {
        // The middle of the ray's way between the two sides of each axis, and half of its length.
        var secondsPerMetre = Slabs.SecondsPerMetre(along);
        var (middle, half) = (-from * secondsPerMetre, Vector3.Abs(Half * secondsPerMetre));
        var (enters, leaves) = (middle - half, middle + half);
        distance = MathF.Max(MathF.Max(enters.X, enters.Y), enters.Z);
        var axis = enters.X == distance ? Vector3.UnitX : enters.Y == distance ? Vector3.UnitY : Vector3.UnitZ;
        normal = Vector3.CopySign(axis, -along);
        return distance <= MathF.Min(MathF.Min(leaves.X, leaves.Y), leaves.Z);
    }
}
