using Dravon.Server;
using static Dravon.Game.Tests.RivalSteps;

namespace Dravon.Game.Tests;

/// <summary>Leaves carrier, harbour, battle log and a raid on a captain in artifacts/pictures.</summary>
public sealed class RivalPictureTests
{
    [Fact]
    public void The_carrier_and_a_raid()
    {
        using var game = PlayedGame.Start(player =>
        {
            Stranded(player);
            GiveStars(player, 3);
        }, pictures: true);

        game.LookAtCarrier();
        game.Run("""
            screenshot rival-carrier-locked.png
            tap "Button:Buy"
            wait 0.5
            screenshot rival-repair.png
            tap "Button: Purchase"
            wait 2.5
            screenshot rival-carrier.png
            """);
        game.OnTheMap().LookAtPlot();
        game.Driver.Screenshot("rival-plot.png");
        game.Driver.Tap("Button:Attack");
        game.WaitForIsland();
        game.Run("""
            screenshot rival-inspector.png
            tap "Button: Attack"
            """);
        game.WaitForMission();
        game.WaitForFight();
        game.Run("wait 1\nscreenshot rival-fight.png");
        game.WinRaid();
        game.Run("""
            wait 18
            screenshot rival-result.png
            """);

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void The_harbour()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            AddBarge(
                player, "2_0", 0, "commodityGold:13000", "commodityOil:7150", "commodityElixir:2600", "squad0014_1_1");
            AddBarge(player, "4_1", 1, "commodityGold:900");
            AddBarge(player, "0_0", 3, "commodityGold:900").LevelUpTime = new(player.Now.AddMinutes(2));
            player.Add(new MetaCard { FID = MiscCards.BaseDrop, Rewards = ["commodityOil:300"] });
            player.Add("miscPierReward_00");
            player.Add("miscPierReward_02");
        }, pictures: true);

        game.Run("wait 5\nscreenshot rival-arrival.png");
        game.WaitUntil(() => Harbour.GetBargeSailingIn() < 0, "the barges");
        game.LookAtHarbour();
        game.Run("""
            screenshot rival-harbour.png
            tap "Barge:Pvp:0"
            wait 1
            screenshot rival-cargo.png
            back
            wait 0.5
            """);
        game.LookAt(SceneObject.First<UIPierChest>()!.Transform.Position);
        game.Driver.Screenshot("rival-chests.png");

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Visitors_and_shields()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true);
        game.Restart(TimeSpan.FromHours(50), wait: false);
        game.Run("""
            wait for "Button: BattleLog"
            wait 2
            screenshot rival-roundup.png
            tap "Button: BattleLog"
            wait for "Button: Revenge"
            wait 1
            screenshot rival-log.png
            back
            """);
        game.WaitForScreen(MenuModes.MainMenu);
        game.TapAdd("Shield");
        game.Run("wait 1\nscreenshot rival-shields.png");

        Assert.Empty(game.Problems);
    }
}
