using static Dravon.Cards.Tests.World;

namespace Dravon.Cards.Tests;

public sealed class MakeItRainTests
{
    static readonly MakeItRainData[] Days =
    [
        new() { Day = 1, CashValue = 10 }, new() { Day = 4, FromHQ = 3, CashValue = 40 },
        new() { Day = 6, FromHQ = 5, CashValue = 60 },
    ];

    [Theory]
    [InlineData(2, 0, 0, 10)]
    [InlineData(2, 3, 3, 10)]
    [InlineData(2, 9, 9, 10)]
    [InlineData(3, 0, 4, 40)]
    [InlineData(4, 5, 5, 40)]
    [InlineData(5, 5, 6, 60)]
    [InlineData(5, 9, 9, 60)]
    public void Notes_grow_with_the_days_and_with_the_town_hut(int hqLevel, int played, int next, int cashValue)
    {
        var player = new StoredPlayer(
            Catalog, Buffs, Tunables, [Card($"buildingHQ_{hqLevel}")], Now, new() { DEPRECATED_RainDay = played });

        var game = MakeItRainData.OfDay(Days, MakeItRainData.NextDay(Days, player), player)!;

        Assert.Equal((next, cashValue), (game.Day, game.CashValue));
    }
}
