using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;
using Jitter2.Collision;

namespace Dravon.Engine;

/// <summary>A ray that is to be held against many upright boxes.</summary>
readonly struct Slabs
{
    /// <summary>Of the length. A ray within the plane of a side would give 0 / 0.</summary>
    const float Slowest = 1e-12f;

    /// <summary>The fourth number lets no ray leave before it starts.</summary>
    static readonly Vector128<float> NoEnd = Vector128.Create(0, 0, 0, float.MaxValue);

    readonly Vector128<float> from, secondsPerMetre;

    public Slabs(Ray ray)
    {
        from = ray.Origin.AsVector128();
        secondsPerMetre = SecondsPerMetre(ray.Direction).AsVector128();
    }

    public static Vector3 SecondsPerMetre(Vector3 along) =>
        Vector3.One / Vector3.CopySign(Vector3.Max(Vector3.Abs(along), new Vector3(Slowest)), along);

    /// <returns>When the ray enters the box, 0 if it starts inside; the largest float if it never does.</returns>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Enters(in TreeBox box)
    {
        var a = (box.VectorMin - from) * secondsPerMetre;
        var b = (box.VectorMax - from) * secondsPerMetre;
        var enters = Vector128.MinNative(a, b);
        var leaves = Vector128.MaxNative(a, b) + NoEnd;
        enters = Vector128.MaxNative(enters, Vector128.Shuffle(enters, Vector128.Create(2, 3, 0, 1)));
        leaves = Vector128.MinNative(leaves, Vector128.Shuffle(leaves, Vector128.Create(2, 3, 0, 1)));
        enters = Vector128.MaxNative(enters, Vector128.Shuffle(enters, Vector128.Create(1, 0, 3, 2)));
        leaves = Vector128.MinNative(leaves, Vector128.Shuffle(leaves, Vector128.Create(1, 0, 3, 2)));
        return enters.ToScalar() <= leaves.ToScalar() ? enters.ToScalar() : float.MaxValue;
    }
}
