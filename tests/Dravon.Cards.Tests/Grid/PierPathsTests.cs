namespace Dravon.Cards.Tests;

public class PierPathsTests
{
    [Theory]
    [InlineData("-1 4 2 -1 1 -1 2 2 5 3 4 3 0 -1", 4, "-1 4 2 -1 1 -1 2 2 5 3 4 3 0 -1")]
    [InlineData("0 2 7 1 7 2", 1, "-1 4 1 -1 1 -1 0 2 7 1 7 2")]
    [InlineData("-1 3 2 -1 0 1 1 1 0 1 2 2", 3, "-1 4 2 -1 1 -1 0 1 2 2 1 -1 0 1 2 2")]
    public void Every_version_is_read_and_the_newest_written(string stream, int version, string written)
    {
        var paths = new PierPaths(World.Player());

        Assert.True(paths.DecodeFromIntArray(Ints(stream)));
        Assert.Equal((version, written), (paths.EncodedVersion, string.Join(' ', paths.EncodeToIntArray())));
    }

    [Theory]
    [InlineData("-1 2")]
    [InlineData("-1 5 0 0")]
    [InlineData("-1 4 3 0")]
    [InlineData("10000 0")]
    [InlineData("0 3 7 1 7 2")]
    public void A_broken_stream_changes_nothing(string stream)
    {
        var paths = new PierPaths(World.Player());
        paths.SetGridLocations(0, 3, [new(1, 2)]);

        Assert.False(paths.DecodeFromIntArray(Ints(stream)));
        Assert.Equal([new(1, 2)], paths.GetGridLocations(0, 3));
    }

    [Fact]
    public void A_new_layout_begins_as_a_copy_and_survives_an_unknown_version()
    {
        var player =
            new StoredPlayer(World.Catalog, World.Buffs, new MetaConsts { RouteGenerationVersion = 9 }, [], World.Now);
        var card = World.Card(PierPaths.CardID);
        var paths = card.GetPierPaths(player);
        paths.SetGridLocations(0, 3, [new(1, 2)]);
        paths.GetGridLocations(2, 3)!.Add(new(3, 4));
        paths.EncodeToCard(card);

        var read = new MetaCard(card).GetPierPaths(player);
        Assert.Equal([1, 1, 2], Enumerable.Range(0, 3).Select(layout => read.GetGridLocations(layout, 3)!.Count));
    }

    static int[] Ints(string stream) => Array.ConvertAll(stream.Split(' '), int.Parse);
}
