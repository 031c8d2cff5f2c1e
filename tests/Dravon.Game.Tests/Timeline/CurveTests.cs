/*
 * Checks the mathematics behind movement: easings, curves through points, splines and springs.
 * Nearly all of it runs on plain numbers without a loop, so expected values can be worked out by
 * hand. Results are compared within small tolerances, except where a value must be met exactly, as
 * by a spring at rest.
 */
using static QOR.EasingFunctions;

namespace Dravon.Game.Tests;

public sealed class CurveTests
{
    /// <summary>
    /// An open curve runs from the second point to the last but one, the outer two only shaping it.
    /// A looped curve starts and ends on the first.
    /// </summary>
    static readonly Vector3[] Points =
        [new(0, 0, 0), new(1, 0, 0), new(2, 0, 1), new(9, 1, 1), new(9, 5, 4), new(12, 5, 4)];

    /// <summary>
    /// With a duration of 1, QuadEaseIn gives 0.5 * 0.5 = 0.25. Linear goes on past the end, and an
    /// undefined type gives 1.
    /// </summary>
    [Theory]
    [InlineData(EaseType.QuadEaseIn, 0.5f, 0.25f)]
    [InlineData(EaseType.QuadEaseOut, 0.5f, 0.75f)]
    [InlineData(EaseType.BackEaseIn, 0.2f, -0.0464f)]
    [InlineData(EaseType.SineEaseInOut, 0.25f, 0.3536f)] // it eases out first, unlike its siblings
    [InlineData(EaseType.FlickerIn, 0.2f, 0)]
    [InlineData(EaseType.Linear, 2, 2)]
    [InlineData((EaseType)42, 0.3f, 1)]
    public void Easings_give_their_values(EaseType type, float time, float value) =>
        Assert.Equal(value, new EaseValue(type).Calculate(time, 1), 0.0002f);

    /// <summary>
    /// Starting at 3 and changing by 4, each easing must give 7 when the time equals the duration
    /// of 2.
    /// </summary>
    [Fact]
    public void Every_easing_arrives() =>
        Assert.All(
            Enum.GetValues<EaseType>(), type => Assert.Equal(7, new EaseValue(type).Calculate(2, 3, 4, 2), 0.0001f));

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_curve_is_walked_at_constant_speed(bool loop)
    {
        var curve = new Curve(Points, loop);

        var way = Enumerable.Range(0, 401).Select(i => curve.Position(i / 400f, out _)).ToArray();

        Assert.True(way[0].Near(Points[loop ? 0 : 1], 0.001f) && way[^1].Near(Points[loop ? 0 : ^2], 0.001f));
        // Of the 400 gaps the ten shortest are passed over; the next must still be at least 0.9 of
        // the average length.
        Assert.InRange(
            way.Zip(way.Skip(1), Vector3.Distance).Order().ElementAt(10) * 400 / curve.Length(), 0.9f, 1.01f);
        Assert.Equal(-1, curve.Time(curve.Length() + 1, out _));
    }

    [Fact]
    public void A_curve_without_length_stays_on_its_point() =>
        Assert.Equal(Vector3.One, new Curve([Vector3.One]).Position(0.5f, out _));

    [Fact]
    public void The_general_spline_contains_the_plain_ones()
    {
        var (a, b, c, d) = (Points[1], Points[2], Points[3], Points[4]);

        // Zeros in the last three places give the plain spline between Points[2] and Points[3].
        Assert.True(Spline.EvaluateSpline_KB(a, b, c, d, 0.3f, 0, 0, 0).Near(Spline.SplinePos(Points, 2, 0.3f), 1e-4f));
        var taut = Spline.EvaluateSpline_KB(a, b, c, d, 0.3f, 1, 0, 0);
        Assert.True(taut.Near(Spline.EvaluateSpline_Cubic(a, b, c, d, 0.3f), 1e-4f));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_spring_settles_on_its_end_value_and_overshoots_unless_clamped(bool clamped)
    {
        var spring = new Spring();
        spring.SetOvershootClampingEnabled(clamped);
        spring.SetEndValue(1);
        var highest = 0f;
        // 120 steps of 0.016 make 1.92 seconds, by which the spring must rest on exactly 1.
        for (var i = 0; i < 120; i++)
        {
            spring.Advance(0.016f);
            highest = MathF.Max(highest, spring.GetCurrentValue());
        }

        Assert.Equal((1, true, !clamped), (spring.GetCurrentValue(), spring.IsAtRest(), highest > 1));
    }
}
