/*
 * Starts each prepared player by name, checks its headquarters and squad, and then lets a day pass
 * with the game minimised. After the return, all gold mines must have produced exactly up to their
 * cap.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class PreparedPlayerTests
{
    [Theory]
    [InlineData("lessons-done", 2, 4)]
    [InlineData("captain", 4, 12)]
    [InlineData("veteran", 8, 24)]
    [InlineData("admiral", 16, 30)]
    public void A_prepared_player_comes_home_and_a_day_later_the_mines_are_full(string name, int hqLevel, int members)
    {
        using var game = PlayedGame.Start(PreparedPlayers.ByName[name]);
        Assert.Equal(hqLevel, game.Player.GetHQLevel());
        Assert.Equal(members, game.Player.Cards(CardTypes.Squad).Length);

        game.Run("""
            minimise
            skip 1d
            restore
            wait 1
            """);
        // News of raids may open over the island after the absence, so an active dialog also
        // counts as having arrived.
        game.WaitUntil(() => PlayedGame.FrontEndIsOpen || UIRoot.IsModalActive(), "the island, or news of raids");

        var mines = game.Player.Owned.Where(card => card.FID.HasPrefix("buildingGoldMine")).ToList();
        Assert.NotEmpty(mines);
        // The produced value has fractions and is cut to a whole number before it is compared with
        // the cap.
        Assert.All(mines, mine => Assert.Equal(
            game.Player.Building(mine)!.GetProductionCap(), (int)mine.ProductionValue(game.Player)));
        Assert.Empty(game.Problems);
    }
}
