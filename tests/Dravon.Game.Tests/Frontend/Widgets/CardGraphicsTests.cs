using CardGFXType = Dravon.CardDefinitionManager.CardGFXType;

namespace Dravon.Game.Tests;

public sealed class CardGraphicsTests : IDisposable
{
    const string Gold = "Assets/World/Cards/commodityGold", Gem = "Assets/World/Cards/commodityGem";

    readonly Screen screen = new("""<UIGrid><UIImage name="A" /><UIImage name="B" /></UIGrid>""");

    public CardGraphicsTests() =>
        MetaConstsManager.MetaConsts.DumpCardIcons_1Gb = MetaConstsManager.MetaConsts.DumpCardIcons_512 = true;

    static CardMaterialManager Cache => CardMaterialManager.Instance;

    static bool GoldIsLoaded => AssetManager.FindAsset($"{Gold}.mat")?.Asset != null;

    public void Dispose() => screen.Dispose();

    [Fact]
    public void A_picture_stays_loaded_until_the_last_tile_lets_go()
    {
        var (a, b) = (Loader("A"), Loader("B"));
        a.LoadFromPath(Gold);
        b.LoadFromPath(Gold);

        Assert.Equal(UIElement.VisibilityType.Visible, screen["A"].Visibility);
        Assert.NotSame(screen.Get<UIImage>("A").ImageMaterial, screen.Get<UIImage>("B").ImageMaterial);

        a.LoadFromPath(Gem);
        a.CleanUp();
        Assert.True(GoldIsLoaded);
        b.CleanUp();
        Assert.False(GoldIsLoaded);
    }

    [Fact]
    public void A_missing_picture_ends_its_load_and_keeps_no_slot()
    {
        var loader = Loader("A");

        loader.LoadFromPath("Assets/World/Cards/nobody", () => Assert.Fail("There is no such picture."));

        Assert.False(loader.GetIsLoading() || loader.GetIsLoaded() || Cache.AreAssetsLoading());
        Assert.Equal(0, Cache.FindFreeAssetSlot(CardGFXType.Small));
        Assert.Equal(UIElement.VisibilityType.Hidden, screen["A"].Visibility);
    }

    [Fact]
    public void A_loader_that_found_the_pool_full_can_ask_again()
    {
        for (var i = 0; i < CardMaterialManager.MaxSmallCardAssets; i++)
            Hold($"held{i}.", CardGFXType.HUD);

        var loader = Loader("A");
        loader.LoadFromPath(Gold);
        Assert.False(loader.GetIsLoading() || loader.GetIsLoaded());

        Cache.RemoveAsset("HELD7.");
        loader.LoadFromPath(Gold);
        Assert.True(loader.GetIsLoaded());
    }

    [Fact]
    public void Fresh_slots_go_first_then_those_released_longest_ago()
    {
        foreach (var path in (string[])["a.", "b.", "c."])
            Hold(path, CardGFXType.Large);

        foreach (var path in (string[])["c.", "a.", "b."])
            Cache.RemoveAsset(path);

        List<int> slots = [];
        for (var i = 0; i < 5; i++)
        {
            slots.Add(Cache.FindFreeAssetSlot(CardGFXType.Large));
            Hold($"new{i}.", CardGFXType.Large);
        }

        Assert.Equal([153, 152, 150, 151, -1], slots);
    }

    static void Hold(string path, CardGFXType type) => Cache.LoadAsset(path, _ => Cache.AddAsset(path), type);

    XUIImageLoader Loader(string image)
    {
        var loader = new XUIImageLoader();
        loader.Bind(screen.Get<UIImage>(image), handleImageVisibility: true);
        return loader;
    }
}
