/*
 * Plays home through scripted taps and checks that a question or a camera move ends once its cause
 * is gone. Both tests prepare a player, wait for the moment in question and first assert the state
 * that has to go away, so that its later absence means something. They then read the live dialogs,
 * camera and profile.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What was opened or moved for the player does not outlive its reason.</summary>
public sealed class LeftHangingTests
{
    /// <summary>Where home's camera begins.</summary>
    static readonly Vector3 FirstView = new(6.72f, 110, -210.5f);

    [Fact]
    public void A_question_about_gems_closes_when_what_they_were_for_has_come_by_itself()
    {
        using var game = HomeScreen.Open(player =>
        {
            PreparedPlayers.LessonsDone(player);
            // The gems are on hand so that the offer could be paid. Finding all 500 at the end
            // shows that the vault's upgrade began without them.
            player.Owns("buildingHQ_2", upgradeLeft: TimeSpan.FromHours(1))
                .Holds(Commodities.Gold, 2500).Holds(Commodities.Gem, 500);
            player.StartUpgrade(player.Cards.First(card => card.FID.HasPrefix("buildingGoldMine")), TimeSpan.FromSeconds(20));
        });
        game.Run("""
            wait 1
            tap "Building:GoldVault"
            wait 0.8
            tap "Button:Upgrade"
            wait 0.6
            tap "Button:Upgrade"
            tap "UI Purchase Button"
            wait 1
            """);
        Assert.True(ModalPurchaseConfirmationDialog.IsShowing());

        // The mine had 20 seconds left at the start and the script waits 3.4 of them, so the
        // question is still open above and the mine finishes well within this limit of 30.
        game.WaitUntil(() => !ModalPurchaseConfirmationDialog.IsShowing(), "the mine", seconds: 30);
        game.Driver.Wait(1);

        Assert.False(UIBuildersDialog.IsShowing());
        Assert.True(game.Building("buildingGoldVault").UnderConstruction());
        Assert.Equal(500, game.Profile.Gems);
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData("collectLoot", 1)]
    [InlineData("bargesFull", 4)]
    public void The_island_comes_back_into_view_after_a_lesson_at_the_harbour(string lesson, int barges)
    {
        using var game = PlayedGame.Start(
            player =>
            {
                PreparedPlayers.Captain(player);
                for (var dock = 0; dock < barges; dock++)
                    RivalSteps.AddBarge(player, "1_0", dock, "commodityGold:100");
                var data = player.State<ClientData>();
                // Taking out the one flag, for example "collectLoot:1", leaves this lesson to be
                // played while the captain's others stay done.
                data.Texts = Array.FindAll(data.Texts, flag => flag != $"{lesson}:1");
            },
            tutorial: true);
        // Until it has moored, the camera still knows the way home by itself.
        game.WaitUntil(() => UIGame.Instance.Mode == UIGame.InputMode.Inactive, "the barge to be moored");
        // Proves that the camera has left home; otherwise the same check after the lesson would
        // pass without any return.
        Assert.False(game.Driver.Sees("Building:HQ"));
        new Novice(game).PlayUntil(() => TutorialEventManager.Instance.IsComplete(lesson), mostMoves: 10);
        game.Run("wait 3");

        Assert.True(game.Driver.Sees("Building:HQ"));
        Assert.Equal(FirstView, UIGame.Instance.Camera3D!.Transform.Position);
        Assert.Equal(UIGame.InputMode.Inactive, UIGame.Instance.Mode);
        game.Run("tap \"Button: Map\"\nwait 1");
        game.WaitForFrontEnd();
        game.Run("tap \"Button: Home\"\nwait for \"Building:HQ\"");
    }
}
