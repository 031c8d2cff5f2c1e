using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class ShopTroubleTests
{
    /// <returns>The button that buys.</returns>
    static string GoTo(PlayedGame game, string product)
    {
        if (product.HasPrefix("vuxgems"))
        {
            game.OpenShop();
            return $"Button: {product}";
        }

        if (product == "vuxclub")
        {
            game.Edit(player => player.Record.ConsumedOffers = ["offerStarter"]);
            game.Greetings = true;
            game.Restart(away: TimeSpan.FromDays(3));
            game.WaitForScreen(MenuModes.Offer);
        }
        else
        {
            game.Driver.Tap("Button: Offer");
            game.Driver.Wait(2);
        }

        return "Button: Buy";
    }

    [Theory]
    [InlineData("vuxgems1", false)]
    [InlineData("vuxgems1", true)]
    [InlineData("vuxstarter", false)]
    [InlineData("vuxstarter", true)]
    [InlineData("vuxclub", false)]
    [InlineData("vuxclub", true)]
    public void An_order_that_the_server_does_not_open_takes_nothing_and_can_be_made_again(string product, bool serverIsGone)
    {
        using var game = PlayedGame.Start(ShopPlay.UndisturbedCaptain);
        var buy = GoTo(game, product);
        var gems = game.Gems;

        game.FailNextCommand(serverIsGone, () => game.Driver.Tap(buy));
        Assert.Equal(gems, game.Gems);
        Assert.True(MenuController.IsFreeForInput);
        Assert.False(ModalShopDialog.GetIsActive() || game.Driver.Sees("Button: Action"));

        if (product == "vuxgems1")
            game.OpenShop();
        else
            game.Driver.Tap("Button: Offer");
        game.Driver.Wait(2);
        game.Order(buy);
        game.Driver.Tap("Button: Action");
        game.WaitUntil(() => game.Gems == gems + OfferManager.Instance.ResolveIAPGems(product), "the gems", 10);
    }

    [Theory]
    [InlineData("vuxgems1")]
    [InlineData("vuxstarter")]
    public void A_report_that_fails_is_paid_after_the_reload(string product)
    {
        using var game = PlayedGame.Start(ShopPlay.UndisturbedCaptain);
        var gems = game.Gems;
        game.Order(GoTo(game, product));

        game.FailNextCommand(serverIsGone: false, () => game.Driver.Tap("Button: Action"));

        Assert.Equal(gems + OfferManager.Instance.ResolveIAPGems(product), game.Gems);
        Assert.True(MenuController.IsFreeForInput);
    }

    [Fact]
    public void An_offer_whose_picture_fails_leaves_nothing_behind_and_opens_whole_the_next_time()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.Driver.WaitFor("Button: Offer");
        Register("lost.png");
        game.Driver.Tap("Button: Offer");
        game.Driver.Wait(3);

        var dialog = SceneObject.All<ModalOfferDialog>().Single();
        var list = dialog.Host.Need("StackPanel:ListItems").Transform;
        Assert.Contains(game.Problems, line => line.Contains("lost.png"));
        Assert.Equal((false, 0), (dialog.Showing, list.ChildCount));
        Assert.True(MenuController.IsFreeForInput);

        Register("gold.png");
        game.Driver.Tap("Button: Offer");
        game.Driver.WaitFor("Button: Buy");
        Assert.Equal(3, list.ChildCount);

        game.Run("wait 1\nback\nwait 1");
        Assert.Equal(RenderSettingsComponent.Mode.Day, RenderSettingsController.Instance.GetRenderSettingsMode());

        // The last picture, so that the others are on their elements by then.
        static void Register(string file) => RemotePictures.Register(
            "contentStarter:PanelMainImagecommodityGold", $"{MetaConstsManager.MetaConsts.OfferContentURL}/starter", file);
    }
}
