/*
 * Computes the points anew on each enabling and gives them to the line in local space, so changed
 * radii need another CreatePoints.
 */
namespace Dravon;

/// <summary>Lays the line on its object into an ellipse in x and y.</summary>
public sealed class CircleLinerender : Script
{
    const float FirstAngle = 20;

    public int Segments;
    public float Xradius, Yradius;

    protected override void OnEnabled() => CreatePoints();

    public void CreatePoints()
    {
        // The extra point closes the ring: 4 segments give 20, 110, 200, 290 and 380 degrees. At
        // least two points keep the divisor above zero.
        var points = new Vector3[Math.Max(Segments, 1) + 1];
        for (var i = 0; i < points.Length; i++)
        {
            var (sin, cos) = MathF.SinCos((FirstAngle + i * 360f / (points.Length - 1)) * Maths.DegToRad);
            points[i] = new(sin * Xradius, cos * Yradius, 0);
        }

        var line = Host.GetOrAdd<LineStrip>();
        line.WorldSpace = false;
        line.SetPoints(points);
    }
}
