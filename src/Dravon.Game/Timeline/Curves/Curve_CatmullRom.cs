namespace QOR;

/// <summary>One smooth segment from the second of four points to the third. The parameter is not clamped.</summary>
public static class Curve_CatmullRom
{
    public static Vector3 Position(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        p1 + t * ((p2 - p0) / 2 + t * (Square(p0, p1, p2, p3) + t * Cube(p0, p1, p2, p3)));

    public static Vector3 Velocity(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        (p2 - p0) / 2 + t * (2 * Square(p0, p1, p2, p3) + 3 * t * Cube(p0, p1, p2, p3));

    public static Vector3 Acceleration(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        2 * Square(p0, p1, p2, p3) + 6 * t * Cube(p0, p1, p2, p3);

    public static float Speed(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float t) =>
        Velocity(p0, p1, p2, p3, t).Length();

    // The factors of t² and t³.
    static Vector3 Square(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3) => p0 - 2.5f * p1 + 2 * p2 - 0.5f * p3;

    static Vector3 Cube(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3) => 0.5f * (p3 - p0) + 1.5f * (p1 - p2);
}
