namespace Dravon.Cards.Tests;

public class HexTests
{
    [Theory]
    [InlineData(4, "2:4 3:5 4:5 4:4 4:3 3:3")]
    [InlineData(-1, "2:-1 2:0 3:0 4:-1 3:-2 2:-2")]
    public void Neighbours_run_clockwise_from_the_top(int column, string cells)
    {
        var cell = new GridLocation(3, column);

        Assert.Equal(cells, string.Join(' ', Enumerable.Range(-6, 6).Select(cell.GetNeighbour)));
        Assert.Equal(cell, cell.ToHex().ToGridLocation());
    }

    [Fact]
    public void Rings_lines_and_ranges_agree_on_distances()
    {
        var centre = new GridLocation(7, -3).ToHex();

        Assert.Equal(Hex.Range(centre, 3).ToHashSet(), Hex.Spiral(centre, 3).ToHashSet());
        Assert.Empty(Hex.Ring(centre, -1));
        Assert.Equal(new Hex(0, 0, 0), Hex.Round(0.5f, -0.5f, 0));
        Assert.All(
            Hex.Ring(centre, 5),
            rim => Assert.Equal([0, 1, 2, 3, 4, 5], Hex.Line(centre, rim).Select(centre.DistanceTo)));
    }

    [Fact]
    public void A_cell_on_a_border_lies_in_both_segments_and_counts_for_the_later()
    {
        var centre = new GridLocation(10, 6);
        foreach (var segment in Enumerable.Range(0, 6))
        {
            var border = centre.GetNeighbour(segment).GetNeighbour(segment + 1);

            Assert.Equal((segment + 1) % 6, centre.GetSegmentForLocation(border));
            Assert.True(centre.IsLocationInSegment(border, segment) && centre.IsLocationInSegment(border, segment + 1));
            Assert.All(
                centre.GetAllGridLocationsForSegment(segment, 6),
                cell => Assert.True(centre.IsLocationInSegment(cell, segment, 0)));
        }
    }

    [Theory]
    [InlineData("12:5", 12, 5)]
    [InlineData("::4::7", 4, 7)]
    [InlineData("a:5", 0, 5)]
    [InlineData("1:2:3", 0, 0)]
    public void Texts_are_row_and_column(string text, int row, int column) =>
        Assert.Equal(new GridLocation(row, column), GridLocation.Parse(text));
}
