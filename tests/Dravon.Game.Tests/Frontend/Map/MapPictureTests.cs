/*
 * Walks a running game through the sea map, its mission popups and the island inspector, and saves
 * a screenshot at each stop. Each test starts a game of its own with pictures on, moves it along
 * by taps and short scripts, and ends by asserting that the game met no problems; the pictures are
 * not compared with anything here. A step acts on whatever screen the step before left open, so
 * the order matters. The shared waits keep taps from landing in the middle of a transition.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>Leaves the map, its popups and the island before a raid in artifacts/pictures.</summary>
public sealed class MapPictureTests
{
    [Fact]
    public void From_the_map_to_the_island()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Captain(player);
            player.Add(
                new MetaCard { FID = MiscCards.SeaChest, X = [7], Y = [8], Rewards = ["commodityGold:500"] });
            player.Add(
                new MetaCard { FID = MiscCards.SeaCrate, X = [7], Y = [5], Rewards = ["commodityOil:50"] });
        }, pictures: true).OnTheMap();

        game.Run("""
            wait 0.5
            screenshot map.png
            """);
        // CellAt takes the row before the column, so the chest at X 7, Y 8 is cell (8, 7).
        game.TapAt(SeaMapSteps.CellAt(8, 7).Transform.Position);
        game.Run("""
            wait 0.4
            screenshot map-chest.png
            wheel -6
            wait 1
            screenshot map-far.png
            """);
        game.OpenPopup("isle01");
        game.Driver.Screenshot("map-popup.png");
        game.Driver.Tap("Button: Attack");
        // Awaits a selected pier only, because the next picture has to be taken before
        // WaitForIsland finds the island ready.
        game.WaitUntil(() => SeaMapSteps.Inspector.SelectedPier != null, "the island");
        game.Run("wait 0.33\nscreenshot inspector-clouds.png");
        game.WaitForIsland();
        var hut = LevelBuilder.Instance.Route!.CurrentRoute!.BuildingsOnRoute[0];
        game.TapAt(LevelBuilder.Instance.GetGridCell(hut)!.Transform.Position);
        game.Run("""
            tap "Button: MapPinToggle"
            tap "Button: Pier Info Tab"
            wait 1.2
            screenshot inspector.png
            tap "Squad Card"
            wait 0.6
            screenshot inspector-squad.png
            """);

        Assert.Empty(game.Problems);
    }

    [Fact]
    public void Every_popup()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Explorer, pictures: true).OnTheMap();

        // Built only once the map is open, as TodaysMission is read from the running game.
        string[] missions = ["pvpBaseTest", "pvpEnemy", "boot2", SeaMapSteps.TodaysMission, "ladA", "boss1"];
        foreach (var mission in missions)
        {
            // Opens the popup directly, so a mission needs no place on the visible map. The script
            // then goes back, which leaves the map free for the next one.
            MenuController.Instance.ShowAttackDialog(mission, null);
            game.Run($"""
                wait 2
                screenshot popup-{mission}.png
                back
                wait 1
                """);
        }

        game.Run("""
            wheel -12
            wait 1
            screenshot map-explored.png
            """);
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void From_a_player_on_a_ladder_to_their_base_and_back()
    {
        using var game = PlayedGame.Start(PreparedPlayers.Captain, pictures: true).OnTheMap();
        var rival = new ModalMissionPopupDialogLadder.MemberStats("rival40", "Bosun Birdie", 4200, "c1", "Salty Dogs", 3)
        {
            League = 4,
            Trophies = 860,
        };

        game.OpenPopup("ladA");
        game.Driver.Wait(2.5f);
        // The tip gets the rival made above, so the test does not depend on whom the ladder lists.
        // It hangs on a button of the ladder's popup, which must therefore be open already.
        ModalMissionPopupPlayerToolTip.ShowTip(SceneObject.Named("Button: Stage 3")!.Get<UIElement>()!, rival, "ladA");
        game.Run("""
            wait 0.5
            screenshot popup-player.png
            tap "Button: Menu"
            wait 0.5
            tap "Button: Option 1"
            """);
        game.WaitForIsland();
        // Going back from the island has to end at the ladder's popup and not at the bare map,
        // which the last wait checks.
        game.Run("""
            tap "Button: MapPinToggle"
            wait 1.2
            screenshot inspector-player.png
            back
            wait for "UIRoot:MissionPopupDialogLadder"
            """);

        Assert.Empty(game.Problems);
    }
}
