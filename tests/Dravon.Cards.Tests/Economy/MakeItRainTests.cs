using static Dravon.Cards.Tests.World;

namespace Dravon.Cards.Tests;

public sealed class MakeItRainTests
{
    static readonly MakeItRainData[] Games =
    [
        new() { FromHQ = 1, CashValue = 10 }, new() { FromHQ = 3, CashValue = 40 }, new() { FromHQ = 5, CashValue = 60 },
        new() { FromHQ = 5, Day = 7, CashValue = 80 },
    ];

    [Theory]
    [InlineData(2, 1, 10)]
    [InlineData(2, 9, 10)]
    [InlineData(3, 1, 40)]
    [InlineData(4, 5, 40)]
    [InlineData(5, 1, 60)]
    [InlineData(4, 9, 40)]
    [InlineData(5, 9, 80)]
    public void Notes_grow_with_the_town_hut_and_the_days(int hqLevel, int day, int cashValue)
    {
        var player = new StoredPlayer(Catalog, Buffs, Tunables, [Card($"buildingHQ_{hqLevel}")], Now, new());

        var game = MakeItRainData.OfDay(Games, day, player)!;

        Assert.Equal((day, cashValue), (game.Day, game.CashValue));
    }
}
