using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Screens that are set up over several steps.</summary>
public sealed class ScreenSetUpTests
{
    [Theory]
    [InlineData(MenuModes.Archipelago)]
    [InlineData(MenuModes.QuestEvent)]
    [InlineData(MenuModes.SquadMember)]
    public void A_screen_that_is_left_half_set_up_is_whole_at_the_next_visit(MenuModes screen)
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain);
        Visit();
        var whole = Elements();
        MenuController.TransitionToMode(MenuModes.MainMenu);
        game.WaitForScreen(MenuModes.MainMenu);

        (GameLoop.EvensSteps, Packaged.LoadBudget) = (true, 0); // each part gets a step of its own
        for (var steps = 0; steps < 30; steps += 5)
        {
            MenuController.TransitionToMode(screen);
            game.WaitUntil(() => MenuController.GetMode() == screen, "its beginning");
            game.Loop.Step(steps);
            MenuController.TransitionToMode(MenuModes.MainMenu);
            game.WaitForScreen(MenuModes.MainMenu);
        }

        Visit();
        Assert.Equal(whole, Elements());
        Assert.Empty(game.Problems);

        void Visit()
        {
            MenuController.TransitionToMode(screen);
            game.WaitForScreen(screen);
            game.Driver.Wait(1);
        }

        int Elements() =>
            MenuController.GetSceneRootNode(MenuController.LogicModePrimaryMenuScene(screen))!.AllBelow<UIElement>().Length;
    }
}
