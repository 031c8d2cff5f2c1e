using Dravon.Server;
using static Dravon.Game.Tests.RivalSteps;

namespace Dravon.Game.Tests;

/// <summary>What shows itself without being asked, when the player is busy or something else is just coming up.</summary>
public sealed class CoincidenceTests
{
    [Fact]
    public void A_barges_prizes_are_revealed_although_its_reply_also_ends_an_upgrade()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            AddBarge(player, "2_1", 0, "squad0014_1_1:2");
        });
        game.LookAtHarbour();
        game.Server.Edit(game.Profile.GetUID(), player => player.StartUpgrade(
            player.Cards.First(card => card.FID.HasPrefix("buildingGoldVault")), TimeSpan.FromSeconds(0.05)));

        game.Driver.Tap("Barge:Pvp:0");
        Assert.NotEqual(0, game.TapThroughReveal());
        game.WaitUntil(
            () => game.Player.Cards(CardTypes.Building).All(card => card.Rewards is not [_, ..]),
            "the upgrade's own reward");
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(30)]
    public void The_days_gift_is_offered_once_and_alone_to_a_player_who_leaves_home_at_once(int steps)
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Add(DailyGiftRule.Calendar).Value = 4;
            player.Record.DEPRECATED_RainDay = 3;
        });
        game.Greetings = true;
        game.Restart(away: TimeSpan.FromDays(2), wait: false);
        game.WaitUntil(() => MenuController.GetMode() == MenuModes.MainMenu, "home");
        game.Loop.Step(steps);
        MenuController.TransitionToMode(MenuModes.Archipelago);

        game.Driver.WaitFor("Button: Claim");
        game.Run("wait 3\ntap \"Button: Claim\"");
        game.TapThroughReveal();
        game.Answer("Button: Close"); // of the bonus game
        game.Driver.WaitFor("Button: BattleLog");
        Assert.Equal(MenuModes.Archipelago, MenuController.GetMode());
        Assert.Empty(game.Problems);
    }
}
