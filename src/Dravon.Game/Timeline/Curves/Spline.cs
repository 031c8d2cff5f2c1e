namespace QOR;

/// <summary>
/// Single segments of the usual splines. All take four points, so that one can stand for another; none clamps t.
/// </summary>
public static class Spline
{
    /// <summary>From p1 to p2.</summary>
    public static Vector3 EvaluateSpline_CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        Curve_CatmullRom.Position(p0, p1, p2, p3, t);

    public static Vector3 EvaluateSpline_CatmullRom(
        Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t, out Vector3 direction) =>
        EvaluateSpline_CatmullRom(p0, p1, p2, p3, t, out direction, out _);

    public static Vector3 EvaluateSpline_CatmullRom(
        Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t, out Vector3 direction, out Vector3 directionChange)
    {
        direction = Curve_CatmullRom.Velocity(p0, p1, p2, p3, t);
        directionChange = Curve_CatmullRom.Acceleration(p0, p1, p2, p3, t);
        return Curve_CatmullRom.Position(p0, p1, p2, p3, t);
    }

    /// <summary>From p0 to p3.</summary>
    public static Vector3 EvaluateSpline_Bezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        p0 + t * (3 * (p1 - p0) + t * (3 * (p0 - 2 * p1 + p2) + t * (p3 - p0 + 3 * (p1 - p2))));

    /// <summary>From p1 to p3; p0 is not used.</summary>
    public static Vector3 EvaluateSpline_QuadraticBezier(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        p1 + t * (2 * (p2 - p1) + t * (p1 - 2 * p2 + p3));

    /// <summary>Passes near p1 and p2, not through them.</summary>
    public static Vector3 EvaluateSpline_BSpline(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        (p0 + 4 * p1 + p2) / 6 + t * ((p2 - p0) / 2 + t * ((p0 + p2) / 2 - p1 + t * ((p3 - p0) / 6 + (p1 - p2) / 2)));

    /// <summary>From the middle of p0 and p1 to that of p1 and p2; p3 is not used.</summary>
    public static Vector3 EvaluateSpline_Parabolic(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        EvaluateSpline_QuadraticBezier(p0, (p0 + p1) / 2, p1, (p1 + p2) / 2, t);

    /// <summary>Eases from p1 to p2; the others are not used.</summary>
    public static Vector3 EvaluateSpline_Cubic(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        p1 + (p2 - p1) * (t * t * (3 - 2 * t));

    /// <summary>From p1 to p2. With tension, continuity and bias at 0 it is the Catmull-Rom segment.</summary>
    public static Vector3 EvaluateSpline_KB(
        Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t, float tension, float continuity, float bias)
    {
        var slack = (1 - tension) / 2;
        var leaving = slack * ((1 + continuity) * (1 + bias) * (p1 - p0) + (1 - continuity) * (1 - bias) * (p2 - p1));
        var arriving = slack * ((1 - continuity) * (1 + bias) * (p2 - p1) + (1 + continuity) * (1 - bias) * (p3 - p2));
        return EvaluateSpline_Bezier(p1, p1 + leaving / 3, p2 - arriving / 3, p2, t);
    }

    /// <summary>On the Catmull-Rom segment from one point to the next; zero for fewer than four points.</summary>
    public static Vector3 SplinePos(ReadOnlySpan<Vector3> vcts, int after, float t)
    {
        if (vcts.Length < 4)
            return Vector3.Zero;

        var last = vcts.Length - 1;
        var i = int.Clamp(after, 0, last);
        return Curve_CatmullRom.Position(
            vcts[int.Max(i - 1, 0)], vcts[i], vcts[int.Min(i + 1, last)], vcts[int.Min(i + 2, last)], t);
    }
}
