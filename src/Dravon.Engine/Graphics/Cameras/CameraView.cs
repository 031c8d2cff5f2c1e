using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Dravon.Engine;

/// <summary>A camera at the moment of drawing, in the form in which thousands of boxes are tested against it.</summary>
readonly struct CameraView
{
    public readonly Vector3 Eye, Right, Up, Forward;
    public readonly int Mask;
    public readonly bool Orthographic, SortsByDepth;

    /// <summary>A slow machine shows the world's models so, but not those that stand large in the interface.</summary>
    public readonly bool CoarseModels;

    // The six planes side by side; the last two lanes are zero and hold everything.
    readonly Vector256<float> planeX, planeY, planeZ, planeD;
    readonly float viewHeight;

    public CameraView(Camera camera)
    {
        var place = camera.Transform;
        (Eye, Right, Up, Forward) = (place.Position, place.Right, place.Up, place.Forward);
        (Mask, Orthographic) = (camera.CullingMask, camera.Orthographic);
        SortsByDepth = camera.SortMode == SortMode.Depth || (camera.SortMode == SortMode.Default && Orthographic);
        CoarseModels = Quality.Detail.CoarseModels && !camera.Studio;
        viewHeight = 2 * camera.HalfView(1).Y;

        Span<Plane> planes = stackalloc Plane[6];
        camera.Frustum(planes);
        for (var i = 0; i < planes.Length; i++)
        {
            planeX = planeX.WithElement(i, planes[i].Normal.X);
            planeY = planeY.WithElement(i, planes[i].Normal.Y);
            planeZ = planeZ.WithElement(i, planes[i].Normal.Z);
            planeD = planeD.WithElement(i, planes[i].D);
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public bool Sees(in Vector4 centre, in Vector4 extents)
    {
        var distance = planeX * centre.X + planeY * centre.Y + planeZ * centre.Z + planeD;
        if (distance.ExtractMostSignificantBits() == 0)
            return true; // no plane has even the centre behind it

        var reach =
            Vector256.Abs(planeX) * extents.X + Vector256.Abs(planeY) * extents.Y + Vector256.Abs(planeZ) * extents.Z;
        return Vector256.GreaterThanOrEqualAll(distance + reach, Vector256<float>.Zero);
    }

    /// <summary>A number that grows with the distance. It is no length.</summary>
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public float Remoteness(in Vector4 point) => SortsByDepth
        ? point.X * Forward.X + point.Y * Forward.Y + point.Z * Forward.Z
        : Vector3.DistanceSquared(point.AsVector3(), Eye);

    /// <summary>How much of the picture's height a thing of this size takes there.</summary>
    public float HeightShare(Vector3 point, float size) =>
        size / (Orthographic ? viewHeight : viewHeight * Vector3.Distance(point, Eye));

    /// <summary>A rectangle that holds the box as it is seen: least x and y, then the greatest, negated.</summary>
    public Vector4 Outline(Vector3 centre, Vector3 extents)
    {
        var from = centre - Eye;
        var middle = new Vector2(Vector3.Dot(from, Right), Vector3.Dot(from, Up));
        var half = new Vector2(Vector3.Dot(extents, Vector3.Abs(Right)), Vector3.Dot(extents, Vector3.Abs(Up)));
        var outline = new Vector4(middle.X - half.X, middle.Y - half.Y, -middle.X - half.X, -middle.Y - half.Y);
        if (Orthographic)
            return outline;

        var (depth, halfDepth) = (Vector3.Dot(from, Forward), Vector3.Dot(extents, Vector3.Abs(Forward)));
        return depth <= halfDepth
            ? Vector4.NegativeInfinity
            : Vector4.Min(outline / (depth - halfDepth), outline / (depth + halfDepth));
    }
}
