/*
 * Pins the edge cases of the QOR.Math helpers for angles, ranges and rounding, where another
 * choice would be just as plausible.
 */
using static QOR.Math;

namespace Dravon.Util.Tests;

public class MathTests
{
    [Fact]
    public void Angles_fold_and_turn_the_short_way()
    {
        Assert.Equal((-PI, -PI, TWOPI), (MakeAngleBiPolar(PI), MakeAngleBiPolar(-PI), MakeAnglePolar(-TWOPI)));
        // The short way from 0.1 to 2π - 0.1 leads back over zero, so halfway is 0, where a plain
        // mean would give π.
        Assert.Equal(-0.2f, AngleDiff(0.1f, TWOPI - 0.1f), 1e-5f);
        Assert.Equal(0, InterpAngle(0.1f, TWOPI - 0.1f, 0.5f), 1e-5f);
    }

    [Fact]
    public void Ranges_that_are_empty_or_upside_down_have_defined_results()
    {
        Assert.Equal((4, 0, 3, 4.5f), (Wrap(-1, 0, 5), Wrap(5, 0, 5), Wrap(7, 3, 3), Wrap(-0.5f, 0, 5)));
        // With its bounds upside down, Limit gives the second argument for int and float, but the
        // third for uint.
        Assert.Equal((10, 10f, 3u), (Limit(5, 10, 3), Limit(5f, 10, 3), Limit(5u, 10, 3)));
    }

    [Theory]
    [InlineData(2.5f, 3, 2)]
    [InlineData(3.5f, 4, 4)]
    [InlineData(-2.5f, -3, -2)]
    public void Halves_round_away_from_zero_but_snap_to_even(float value, float rounded, float snapped) =>
        Assert.Equal((rounded, snapped), (Round(value, 0), Snap(value, 1)));
}
