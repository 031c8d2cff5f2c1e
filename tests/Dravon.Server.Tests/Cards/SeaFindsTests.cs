namespace Dravon.Server.Tests;

public sealed class SeaFindsTests : IDisposable
{
    readonly TestPlayer player = new();

    public SeaFindsTests()
    {
        player.Owns("buildingSearchPlane_2");
        player.Holds("Gold:100000");
        player.Edit(profile => profile.Seed(7));
    }

    public void Dispose() => player.Dispose();

    [Fact]
    public void Some_cells_of_open_water_hold_a_chest_and_no_island_does()
    {
        var map = TestServer.Data.SeaMap;
        var cells = Enumerable.Range(0, 15 * 15).Select(cell => new GridLocation(cell / 15, cell % 15))
            .Where(cell => map.PlaneLevelFor(cell) is 1 or 2).OrderBy(map.PlaneLevelFor).ToList();
        foreach (var cell in cells.Concat(cells))
            player.Send("UncoverArch", ints: [cell.Column, cell.Row]);

        var chests = player.Cards.FindAll(card => card.FID == "miscArchChest");
        Assert.InRange(chests.Count, 1, cells.Count(map.IsWater) / 2);
        Assert.All(chests, chest => Assert.True(map.IsWater(chest.Location) && chest.Rewards is [_, ..]));
        Assert.Distinct(chests.Select(chest => chest.Location));
    }

    [Theory]
    [InlineData(11, 0)]
    [InlineData(25, 2)]
    [InlineData(1000, 3)] // the map is full
    public void Crates_fall_by_the_clock_once_a_cell_is_uncovered(int hours, int crates)
    {
        player.Send("UncoverArch", ints: [7, 4]);

        player.Clock.Advance(TimeSpan.FromHours(hours));
        player.LogIn();
        player.Send("PostBoxNumQ");
        player.Send("PostBoxNumQ");

        var drops = player.Cards.FindAll(card => card.FID == "miscArchDrop");
        Assert.Equal(crates, drops.DistinctBy(drop => drop.Location).Count());
        Assert.Equal(crates, drops.Count);
    }
}
