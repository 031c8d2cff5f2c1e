/*
 * Gives the tests of the home screen their common steps. Open starts a game and waits for the
 * headquarters, while Build and Grow furnish a bare profile and so fit into its prepare callback.
 * The other members read the running game through UIGame.Instance, LevelBuilder.Instance or the
 * scene, and need an opened game first. Places go from a grid location to its cell, on to a world
 * position and then to a share of the window, which is what the driver takes.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>What the tests of the home screen share.</summary>
static class HomeScreen
{
    public static Transform Eye => UIGame.Instance.Camera3D!.Transform;

    public static PlayedGame Open(Action<PlayerProfile>? prepare = null)
    {
        var game = PlayedGame.Start(prepare);
        game.Driver.WaitFor("Building:HQ");
        return game;
    }

    public static MetaCard Build(PlayerProfile player, string friendlyID, int column, int row)
    {
        var card = player.Add(friendlyID);
        (card.X, card.Y, card.A) = ([column], [row], [0]);
        return card;
    }

    /// <summary>A player some weeks into the game.</summary>
    public static void Grow(PlayerProfile player)
    {
        // The test of the counters compares these amounts as text, 48_250 as "48,250", so a change
        // here needs one there.
        player.Owns("buildingHQ_6", instead: "buildingHQ_1").Owns("heroHero_1_14", instead: "heroHero_1_1")
            .Owns(AttributeCardDefinition.Carrier)
            .Holds("commodityGold", 48_250).Holds("commodityOil", 12_900).Holds("commodityElixir", 7_340)
            .Holds("commodityGem", 415).Holds("commodityTrophy", 864).Holds("commodityXP", 1_240);
        Build(player, "buildingGoldMine_5", 4, 11);
        Build(player, "buildingGoldVault_4", 8, 11);
        Build(player, "buildingOilPump_4", 4, 9);
        Build(player, "buildingElixirStill_4", 8, 10);
        Build(player, "buildingGunSprinkler_4", 7, 12);
    }

    /// <summary>
    /// Inactive objects are searched too, so a test can read the text of a dialog that has already
    /// closed.
    /// </summary>
    public static T Find<T>(string owner, string name) where T : Component =>
        SceneObject.Named(owner, inactive: true)!.Below<T>(name)!;

    public static string Counter(string commodity) =>
        Find<UITextBlock>($"PF_Currency:commodity{commodity}", "TextBlock:Amount").Text;

    public static GridCell Cell(PlayedGame game, MetaID id) => LevelBuilder.Instance.GetGridCell(game.Player.FindCard(id)!)!;

    /// <summary>The nearest on which the building of a cell could stand, and which nothing hides from a finger.</summary>
    public static GridCell FreeCell(GridCell home, int atLeast = 1) => home.Parent!.AllCells
        .Where(cell => cell.Location.DistanceTo(home.Location) >= atLeast)
        .Where(cell => cell.IsLayoutValid(home, MissionManager.GetIslandCards(), null))
        .OrderBy(cell => cell.Location.DistanceTo(home.Location))
        .First(cell => UIGame.Instance.Camera3D!.WorldToScreen(cell.Transform.Position).XY is var pixel
            && UIGame.Instance.IsOpenAt(pixel) && UIGame.Instance.TappedCell(pixel) == cell);

    /// <summary>In shares of the window, as the driver counts.</summary>
    public static Vector2 OnScreen(Vector3 point) => UIGame.Instance.Camera3D!.WorldToViewport(point).XY;

    public static Vector2 OnScreen(GridLocation location) =>
        OnScreen(LevelBuilder.Instance.GetGridCell(location)!.Transform.Position);

    public static void TapCell(PlayedGame game, GridLocation location) => game.Driver.Tap(OnScreen(location).X, OnScreen(location).Y);

    public static void Drag(PlayedGame game, GridLocation from, GridLocation to)
    {
        // Both places are worked out before the drag begins, since the drag itself may move the
        // camera.
        game.Driver.Drag(OnScreen(from), OnScreen(to), seconds: 0.6f);
        game.Driver.Wait(1.2f);
    }
}
