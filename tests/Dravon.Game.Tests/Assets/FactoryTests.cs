/*
 * Tries the asset factories and resource holders of GameAssetManager on the repository's content
 * in a headless loop. A key names a kind and a path with a colon between them, and the same key
 * gives the same factory. Loads and unloads report through a callback whose flag is true on
 * failure.
 */
namespace Dravon.Tests;

public sealed class FactoryTests : IDisposable
{
    readonly LoopSession loop = GameLoop.Headless(new() { Content = [Repository.Content] });

    public void Dispose() => loop.Dispose();

    [Fact]
    public void A_factory_makes_copies_only_between_its_load_and_its_unload()
    {
        var key = "PF:" + Packaged.List("Assets/Models/Weapons", ".glb")[0];
        var factory = GameAssetManager.Instance.GetAssetFactory(key)!;
        var errors = new List<bool>();
        Assert.Same(factory, GameAssetManager.Instance.GetAssetFactory(key));
        Assert.Null(factory.Instantiate());
        // Unloading what was never loaded is an error and gives the first true in the list.
        factory.Unload(errors.Add);

        factory.Load(errors.Add);
        var instance = factory.InstantiateDisabled()!;
        instance.Show(false);
        factory.Unload(errors.Add);

        Assert.Equal([true, false, false], errors);
        // The copy outlives the unload of its factory. It was made inactive, and Show turned off
        // its renderer separately.
        Assert.False(instance.GameObject.Active);
        Assert.False(instance.Renderers[0].Enabled);
        Assert.Null(factory.Instantiate());
    }

    [Theory]
    [InlineData("XX:thing")]
    [InlineData("PF")]
    public void A_key_of_no_known_kind_has_no_factory(string key) =>
        Assert.Null(GameAssetManager.Instance.GetAssetFactory(key));

    [Fact]
    public void The_holders_are_there_once_they_are_asked_for()
    {
        using var log = new LogWatch();
        var errors = new List<bool>();

        GameAssetManager.Instance.LoadGameResources(errors.Add);
        GameAssetManager.Instance.LoadAnimators(errors.Add);
        GameAssetManager.Instance.LoadAnimators(errors.Add);
        AnimResourceHolder.Instance.WarmUpAnimControllers();
        AnimResourceHolder.Instance.WarmUpAnimControllers();

        Assert.Equal([false, false, false], errors);
        // Asking twice must neither create a second holder nor warm up a second animator.
        Assert.Single(SceneObject.All<AnimResourceHolder>());
        Assert.Single(AnimResourceHolder.Instance.Host.GetAll<Animator>());
        Assert.Null(GameResourceHolder.Instance.GetAIBrainPrefab("no such brain"));
    }
}
