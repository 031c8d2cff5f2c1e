namespace Dravon.Game.Tests;

public sealed class CollectEffectTests
{
    [Theory]
    [InlineData(540, "commodityGold", "PF_Currency:commodityGold")]
    [InlineData(1080, "commodityGem", "PF_Currency:commodityGem")]
    [InlineData(540, "commodityOil", null)] // its counter is not among those that show
    public void Collected_goods_fly_to_their_counter_and_are_gone(int width, string commodity, string? counter)
    {
        var options = PlayedGame.Sized(width, width * 16 / 9);
        using var game = new PlayedGame(pictures: true, options: options);
        game.Driver.WaitFor("Building:HQ");
        ResourceManager.Instance.EnableStats(ResourceManager.PlayerStatTypes.Common, 0);
        var from = new SceneObject("Mine");
        from.Transform.SetParent(MenuController.FindUIElement("Grid:HomeButtons")!.Transform, keepWorld: false);
        var target = counter == null
            ? MenuController.FindUIElement("Grid:OffscreenAttractor")!
            : HomeScreen.Find<UIImage>(counter, "Image:Icon");

        MenuMode_Helpers.PlayEffectCollect(0, commodity, from, simple: true, effect: null, Layers.User_QORUI);
        Assert.Null(from.Below<ParticleEffect>());
        MenuMode_Helpers.PlayEffectCollect(250, commodity, from, simple: true, effect: null, Layers.User_QORUI);
        var goods = from.Below<ParticleEffect>()!;
        game.Run($"wait 0.4\nscreenshot collect-{commodity}.png\nwait 0.5");

        Assert.InRange(Vector2.Distance(goods.Bounds.Center.XY, target.Transform.Position.XY), 0, width / 20f);
        game.Driver.Wait(1);
        Assert.False(goods.ActiveAndEnabled);
        Assert.Empty(game.Problems);
    }
}
