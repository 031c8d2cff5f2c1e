namespace QOR;

/// <summary>
/// A smooth path through points, along which one can move at constant speed. The first and last points of an open
/// curve only steer its ends. Without points every question is answered with zero.
/// </summary>
public sealed class Curve
{
    const int RefineSteps = 10;
    const float RefineEpsilon = 1e-6f;

    // Gauss-Legendre nodes and weights on -1 to 1.
    static readonly float[] AfRoot = [-0.9061798f, -0.5384693f, 0, 0.5384693f, 0.9061798f];
    static readonly float[] AfCoeff = [0.2369269f, 0.4786287f, 0.5688889f, 0.4786287f, 0.2369269f];

    readonly List<Vector3> ctrlPts = [];

    /// <summary>The way from the curve's start to the start of each segment, and to its end.</summary>
    float[] segmentLengths = [0];

    public Curve()
    {
    }

    public Curve(Curve cv) => SetControlPoints([.. cv.ctrlPts], cv.LoopFlag);

    public Curve(ReadOnlySpan<Vector3> points, bool loopFlag = false) => SetControlPoints(points, loopFlag);

    public bool LoopFlag
    {
        get;
        set
        {
            if (field == value)
                return;

            field = value;
            SetModified();
        }
    }

    /// <summary>Another count puts all points at the origin.</summary>
    public int NumControlPoints
    {
        get => ctrlPts.Count;
        set
        {
            if (value != ctrlPts.Count)
                SetControlPoints(new Vector3[value]);
        }
    }

    public int NumSegments => segmentLengths.Length - 1;

    public Vector3 ControlPoint(int ctrlPtIndex) => ctrlPts[ctrlPtIndex];

    public void SetControlPoints(ReadOnlySpan<Vector3> points) => SetControlPoints(Vector3.Zero, points);

    public void SetControlPoints(ReadOnlySpan<Vector3> points, bool loopFlag)
    {
        LoopFlag = loopFlag;
        SetControlPoints(points);
    }

    public void SetControlPoints(Vector3 origin, ReadOnlySpan<Vector3> points)
    {
        ctrlPts.Clear();
        foreach (var point in points)
            ctrlPts.Add(origin + point);
        SetModified();
    }

    public void SetControlPoint(int ctrlPtIndex, Vector3 ctrlPt)
    {
        ctrlPts[ctrlPtIndex] = ctrlPt;
        SetModified();
    }

    public void InsertControlPoint(int ctrlPtIndex, Vector3 ctrlPt)
    {
        ctrlPts.Insert(ctrlPtIndex, ctrlPt);
        SetModified();
    }

    /// <summary>An index past the end changes nothing.</summary>
    public void DeleteControlPoint(int ctrlPtIndex)
    {
        if (ctrlPtIndex >= ctrlPts.Count)
            return;

        ctrlPts.RemoveAt(ctrlPtIndex);
        SetModified();
    }

    /// <summary>Stretches the points' box to reach from -1 to 1 on each axis; a flat axis lands on -1.</summary>
    public void NormalizeControlPoints()
    {
        var min = ctrlPts.Aggregate(new Vector3(float.MaxValue), Vector3.Min);
        var size = ctrlPts.Aggregate(new Vector3(float.MinValue), Vector3.Max) - min;
        size = new Vector3(size.X == 0 ? 1 : size.X, size.Y == 0 ? 1 : size.Y, size.Z == 0 ? 1 : size.Z);
        SetControlPoints([.. ctrlPts.Select(point => (point - min) / size * 2 - Vector3.One)]);
    }

    /// <summary>Measures the segments anew. Every change does so by itself.</summary>
    public void SetModified()
    {
        var count = LoopFlag || ctrlPts.Count == 0 ? ctrlPts.Count : int.Max(1, ctrlPts.Count - 3);
        Array.Resize(ref segmentLengths, count + 1);
        for (var segment = 0; segment < count; segment++)
        {
            GetCpi(segment, out var i0, out var i1, out var i2, out var i3);
            segmentLengths[segment + 1] = segmentLengths[segment] + ArcLength(i0, i1, i2, i3, 0, 1);
        }
    }

    /// <summary>The four points of a segment: it runs from the second to the third.</summary>
    /// <returns>False without points.</returns>
    public bool GetCpi(int segment, out int i0, out int i1, out int i2, out int i3)
    {
        var first = LoopFlag ? segment - 1 : segment;
        (i0, i1, i2, i3) = (Index(first), Index(first + 1), Index(first + 2), Index(first + 3));
        return ctrlPts.Count > 0;
    }

    /// <param name="t">0 to 1 within the segment.</param>
    public Vector3 Position(float t, int segment) => Position(out _, t, segment);

    public Vector3 Position(out Vector3 direction, float t, int segment)
    {
        direction = Vector3.Zero;
        if (!GetCpi(segment, out var i0, out var i1, out var i2, out var i3))
            return Vector3.Zero;

        return Spline.EvaluateSpline_CatmullRom(
            ctrlPts[i0], ctrlPts[i1], ctrlPts[i2], ctrlPts[i3], Maths.Clamp01(t), out direction);
    }

    /// <param name="t">The share of the whole length.</param>
    public Vector3 Position(float t, out int retSegment) => Position(out _, t, out retSegment);

    public Vector3 Position(out Vector3 direction, float t, out int retSegment) =>
        Position(out direction, Time(Maths.Clamp01(t) * Length(), out retSegment), retSegment);

    public float Length() => segmentLengths[^1];

    public float Length(int segment) =>
        (uint)segment < NumSegments ? segmentLengths[segment + 1] - segmentLengths[segment] : 0;

    public float LengthToSegment(int segment) => (uint)segment < NumSegments ? segmentLengths[segment] : 0;

    /// <summary>The segment and the parameter within it at this distance from the curve's start.</summary>
    /// <returns>-1 beyond the end.</returns>
    public float Time(float s, out int retSegment)
    {
        retSegment = 0;
        if (NumSegments == 0 || s < 0)
            return 0;

        var found = Array.BinarySearch(segmentLengths, 1, NumSegments, s);
        retSegment = int.Min(found < 0 ? ~found : found, NumSegments) - 1;
        return s > Length() ? -1 : Time(s - segmentLengths[retSegment], retSegment);
    }

    /// <summary>The parameter at this distance from the segment's start, found by Newton's method.</summary>
    public float Time(float s, int segment)
    {
        if (!GetCpi(segment, out var i0, out var i1, out var i2, out var i3) || Length(segment) == 0)
            return 0;

        var t = s / Length(segment);
        for (var step = 0; step < RefineSteps; step++)
        {
            var error = ArcLength(i0, i1, i2, i3, 0, t) - s;
            var speed = Curve_CatmullRom.Speed(ctrlPts[i0], ctrlPts[i1], ctrlPts[i2], ctrlPts[i3], t);
            if (MathF.Abs(error) < RefineEpsilon || speed < RefineEpsilon)
                break;

            t -= error / speed;
        }

        return t;
    }

    /// <summary>Of the segment on these four points, between two parameters.</summary>
    public float ArcLength(int i0, int i1, int i2, int i3, float a, float b)
    {
        var (half, middle, sum) = ((b - a) / 2, (a + b) / 2, 0f);
        var (p0, p1, p2, p3) = (ctrlPts[i0], ctrlPts[i1], ctrlPts[i2], ctrlPts[i3]);
        for (var k = 0; k < AfRoot.Length; k++)
            sum += AfCoeff[k] * Curve_CatmullRom.Speed(p0, p1, p2, p3, middle + half * AfRoot[k]);
        return half * sum;
    }

    int Index(int point) => ctrlPts.Count == 0 ? 0
        : LoopFlag ? (point % ctrlPts.Count + ctrlPts.Count) % ctrlPts.Count
        : int.Clamp(point, 0, ctrlPts.Count - 1);
}
