namespace Dravon;

/// <summary>A line through points that is walked by its length.</summary>
public sealed class LinearPath
{
    Vector3[] controlPoint = [];

    /// <summary>The length from the first point up to each.</summary>
    float[] segmentLength = [];

    public LinearPath(IReadOnlyList<Vector3> points) => SetControlPoints(points);

    public int NumControlPoints => controlPoint.Length;

    public float TotalLength { get; private set; }

    public void SetControlPoints(IReadOnlyList<Vector3> points)
    {
        controlPoint = [.. points];
        segmentLength = new float[points.Count];
        TotalLength = 0;
        for (var i = 1; i < points.Count; i++)
            segmentLength[i] = TotalLength += Vector3.Distance(points[i - 1], points[i]);
    }

    /// <returns>The length up to a point; 0 for one that the path does not have.</returns>
    public float LengthToSegment(int segment) => (uint)segment < NumControlPoints ? segmentLength[segment] : 0;

    /// <param name="t">The share of the whole length.</param>
    public Vector3 Position(float t) => PositionBinary(t);

    public Vector3 PositionBinary(float t)
    {
        var distance = Maths.Clamp01(t) * TotalLength;
        var found = Array.BinarySearch(segmentLength, distance);
        return PositionOn(found >= 0 ? found : ~found - 1, distance);
    }

    public Vector3 PositionLinear(float t)
    {
        var distance = Maths.Clamp01(t) * TotalLength;
        var segment = 0;
        while (segment + 1 < NumControlPoints && segmentLength[segment + 1] <= distance)
            segment++;
        return PositionOn(segment, distance);
    }

    Vector3 PositionOn(int segment, float distance)
    {
        if (NumControlPoints == 0)
            return Vector3.Zero;
        if (segment < 0 || segment == NumControlPoints - 1)
            return controlPoint[Math.Max(segment, 0)];

        var share = Maths.InverseLerp(segmentLength[segment], segmentLength[segment + 1], distance);
        return Vector3.Lerp(controlPoint[segment], controlPoint[segment + 1], share);
    }
}
