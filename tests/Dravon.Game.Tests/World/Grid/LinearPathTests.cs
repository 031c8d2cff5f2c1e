/*
 * Checks that a path of straight stretches turns a share of its length into a point, and that its
 * two searches agree. The corner used here has stretches of 3, 0 and 4, so 7 in all.
 */
namespace Dravon.Game.Tests;

public sealed class LinearPathTests
{
    // The second point is there twice: a stretch of no length.
    readonly LinearPath corner = new([new(0, 0, 0), new(3, 0, 0), new(3, 0, 0), new(3, 0, 4)]);

    [Theory]
    [InlineData(-1, 0, 0)]
    [InlineData(1f / 7, 1, 0)]
    [InlineData(3f / 7, 3, 0)]
    [InlineData(5f / 7, 3, 2)]
    [InlineData(2, 3, 4)]
    public void Both_searches_find_the_point_at_a_share_of_the_length(float share, float x, float z)
    {
        Assert.True(corner.PositionBinary(share).Near(new Vector3(x, 0, z), 0.001f));
        Assert.True(corner.PositionLinear(share).Near(new Vector3(x, 0, z), 0.001f));
    }

    [Fact]
    public void Lengths_add_up_and_are_zero_outside_the_path() =>
        Assert.Equal([0, 0, 3, 3, 7, 0], Enumerable.Range(-1, 6).Select(corner.LengthToSegment));

    [Fact]
    public void A_path_without_length_stays_on_its_point()
    {
        Assert.Equal(Vector3.Zero, new LinearPath([]).Position(0.5f));
        Assert.Equal(Vector3.One, new LinearPath([Vector3.One]).Position(0.5f));
        // The total length is 0 here, so a share of it must not lead to a division by zero.
        Assert.Equal(Vector3.One, new LinearPath([Vector3.One, Vector3.One]).PositionLinear(0.5f));
    }
}
