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

    public static T Find<T>(string owner, string name) where T : Component =>
        SceneObject.Named(owner, inactive: true)!.Below<T>(name)!;

    public static string Counter(string commodity) =>
        Find<UITextBlock>($"PF_Currency:commodity{commodity}", "TextBlock:Amount").Text;
}
