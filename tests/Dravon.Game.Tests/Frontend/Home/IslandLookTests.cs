namespace Dravon.Game.Tests;

public sealed class IslandLookTests
{
    [Fact]
    public void A_look_is_tried_bought_and_used_and_the_caller_hears_of_each_choice()
    {
        const string Desert = "attributeThemeDES_0", Night = "attributeWeatherNight_0";
        using var game = PlayedGame.Start(player => player.Holds(Commodities.Gem, 500), pictures: true);
        game.Run("wait 1");
        MapEditorManager.Instance.SetEditLayout("layout1");
        List<string> heard = [];

        Show();
        game.Driver.Screenshot("island-looks.png");
        Tap("attributeThemeTRO", "Button:Equip"); // in use already
        Tap("attributeWeatherNight", "Button:Test");
        Show();
        Tap("attributeThemeDES", "Button:PurchaseEquip");
        if (ModalPurchaseConfirmationDialog.IsShowing())
            game.Run("tap \"Button: Purchase\"\nwait 1");
        Show();
        Tap("attributeThemeDES", "Button:Equip");
        Show();
        game.Run("back\nwait 0.6");

        Assert.Equal([$"sky {Night}/", $"land {Desert}/{Desert}", $"land {Desert}/{Desert}", "land /"], heard);
        Assert.Equal(200, game.Player.Commodity(Commodities.Gem));
        Assert.Empty(game.Problems);

        void Show()
        {
            UICustomiseIslandDialog.Show(
                (view, change) => heard.Add($"land {view}/{change}"), (view, change) => heard.Add($"sky {view}/{change}"));
            game.Run("wait 0.6");
        }

        void Tap(string row, string name)
        {
            var button = HomeScreen.Find<UIButton>($"Look:{row}", name);
            button.Host.Name = $"{row} {name}";
            game.Run($"tap \"{row} {name}\"\nwait 1");
        }
    }
}
