/*
 * Walks from the front end through a raid and back, and asks at each stop which tune is playing.
 * One game goes through a win, a lost raid and a quit in turn, so every stop also shows whether
 * the tune before it was stopped.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class MusicTests
{
    /// <summary>
    /// Only these names are looked at, so a tune missing here could play alongside another without
    /// failing the test.
    /// </summary>
    static readonly string[] Tunes =
    [
        "Menu", "Menu_FadeIn", "AttackOpponent", "Mission_GetReady", "Mission", "Mission_FinalStage", "Mission_Complete",
        "Mission_Complete_BOSS", "Mission_Fail",
    ];

    [Fact]
    public void Every_place_on_the_way_to_a_raid_and_back_has_one_tune_and_no_second_one_with_it()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer);
        AssertTune("Menu");

        game.OnTheMap().Inspect("isle01");
        AssertTune("Mission_GetReady");
        game.Driver.Back();
        game.WaitForScreen(MenuModes.Archipelago);
        AssertTune("Menu");

        game.Inspect("isle01");
        game.Driver.Tap("Button: Attack");
        game.WaitForMission();
        AssertTune("Mission");
        // Wins each fight before the home base, whose own fight brings the tune of the final
        // stage.
        while (game.WaitForFight().BuildingSubType != Cards.BuildingCardDefinition.BuildingSubTypeHomeBase)
            game.WinFight();
        AssertTune("Mission_FinalStage");

        game.WinFight();
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        AssertTune("Mission_Complete");
        game.GoHome();
        AssertTune("Menu");

        game.StartMission("isle01");
        LevelController.EndLevel(LevelController.LevelExitReason.MissionFail_squadDead);
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        // The long wait shows that the tune of defeat is still the only one well after the result
        // has appeared.
        game.Loop.Step(20 * Clock.Rate);
        AssertTune("Mission_Fail");
        game.GoHome();
        AssertTune("Menu");

        game.StartMission("isle01");
        LevelController.QuitGame();
        game.GoHome();
        AssertTune("Menu");
        Assert.False(Audio.IsPlaying("Amb/Frontend")); // the island has its own

        // Compares the whole list of playing tunes, so silence fails as surely as two at once.
        static void AssertTune(string expected) =>
            Assert.Equal([expected], Tunes.Where(tune => Audio.IsPlaying($"Music/{tune}")));
    }
}
