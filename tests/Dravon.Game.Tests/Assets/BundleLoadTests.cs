/*
 * Follows the counts that assets and their bundles keep through loads, releases and scene changes.
 * The constructor builds and installs the content, so each test starts from a working set. A load
 * takes a count and UnloadAsset gives one back; with the last count the bundle closes and the
 * objects loaded from it are destroyed, which AssertAllClosed and the comparisons with null look
 * for. Objects obtained through Packaged or a scene are expected to outlive such a closing.
 */
namespace Dravon.Tests;

public class BundleLoadTests : SmallContentTest
{
    public BundleLoadTests()
    {
        // Before anything is installed, a load ends at once as missing but still takes a count,
        // which is why the unload returns true. The later tests load the same path, so this early
        // miss must not be remembered.
        Assert.True(AssetManager.LoadAsset(Crate) is { Loaded: true, MissingAsset: true } early && early.UnloadAsset());
        Build();
        Install();
    }

    [Fact]
    public void What_two_assets_share_goes_with_the_last_of_them()
    {
        var (crate, barrel) = (AssetManager.LoadAsset(Crate), AssetManager.LoadAsset(AssetInfo.GuidOf(Barrel)));
        var (template, paint) = (crate.Asset, PaintOf(crate));
        Assert.Same(paint, PaintOf(barrel));

        Assert.True(crate.UnloadAsset());
        Assert.False(crate.UnloadAsset());
        // Both variables still hold their references; an object compares equal to null once it is
        // destroyed. The crate's template is gone, while the barrel keeps the shared paint alive.
        Assert.True(template == null && paint != null);

        barrel.UnloadAsset();
        Assert.True(paint == null);
        AssertAllClosed();
        // A new load after the closing must bring the paint back instead of handing out the
        // destroyed one.
        Assert.True(PaintOf(AssetManager.LoadAsset(Crate)) != null);
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void What_was_taken_without_a_bundle_outlives_the_bundle()
    {
        // This load takes no count on a bundle, so the unloads below reach zero while the template
        // is still in use.
        var template = Packaged.Load<SceneObject>(Crate)!;

        AssetManager.LoadAsset(Barrel).UnloadAsset();
        AssetManager.LoadAsset(Crate).UnloadAsset();

        Assert.True(template != null && template.Get<Renderer>()!.SharedMaterial != null);
    }

    [Fact]
    public void What_a_scene_got_through_a_template_stays_when_the_template_is_released()
    {
        Scene.Load(Yard);
        // With the template released, only the scene's own renderer still holds the material, and
        // that has to be enough to keep it.
        Packaged.ReleaseUnused();

        AssetManager.LoadAsset(Barrel).UnloadAsset();

        Assert.True(SceneObject.First<Renderer>()!.SharedMaterial != null);
    }

    [Theory]
    [InlineData("fileOnly")]
    [InlineData("wwwOnly")]
    public void All_who_ask_during_a_load_hear_of_it_and_no_bundle_is_left_open(string policy)
    {
        Manager.SetLoadPolicy(policy);
        var heard = new List<string>();
        var crate = AssetManager.LoadAssetForceAsync(Crate);
        // The same asset stands here three times, once in capitals, beside an unknown and an empty
        // path. The blob takes one count for the crate and still finishes despite the other two.
        var blob = new AssetBlob([Crate, Crate.ToUpperInvariant(), "Assets/Nothing", "", Crate]);
        blob.OnLoadedCallback = _ => heard.Add("blob");
        AssetManager.LoadAsset(Crate, _ => heard.Add("first"));
        blob.Load();
        AssetManager.LoadAsset(Crate);
        Assert.False(crate.Loaded || blob.Loaded);

        Assert.True(Loop.StepUntil(() => blob.Loaded));
        // Callbacks run in the order of the requests: the blob got its callback earlier but began
        // to load later.
        Assert.Equal(["first", "blob"], heard);
        Assert.NotNull(blob.GetAssetRef(Crate)!.Asset);

        blob.Unload();
        // Four requests took a count: the forced load, the blob and two plain loads. The blob has
        // returned its own, so three unloads succeed and the fourth finds nothing.
        Assert.Equal([true, true, true, false], Enumerable.Range(0, 4).Select(_ => AssetManager.UnloadAsset(Crate)));
        AssertAllClosed();
    }

    [Fact]
    public void A_load_that_is_given_back_early_leaves_nothing_behind()
    {
        var crate = AssetManager.LoadAssetForceAsync(Crate);
        crate.UnloadAsset();

        // Whoever waits is let go although the asset never counts as loaded; otherwise a coroutine
        // waiting on it would hang.
        Assert.True(Loop.StepUntil(() => !crate.KeepWaiting));
        Assert.False(crate.Loaded);
        AssertAllClosed();
    }

    [Theory]
    [InlineData(false, "ASSETBUNDLE IS NULL")]
    [InlineData(true, "ASSET BUNDLE IS NULL (FILE) - 0")]
    public void A_bundle_that_cannot_be_opened_ends_its_loads_without_an_object(bool strict, string line)
    {
        Manager.ThrowOnNullBundle_FILE = strict;
        File.WriteAllText($"{Installer.InstalledRoot}/00_base/{Manager.FindAssetInfo(Crate)!.BundlePath}", "no bundle");

        // MissingAsset is false here, unlike before the install: the asset is known, but its
        // bundle does not open.
        Assert.True(AssetManager.LoadAsset(Crate) is { Loaded: true, Asset: null, MissingAsset: false });
        Assert.Contains(Logged.Problems, problem => problem.Contains(line));
    }

    [Fact]
    public void Asking_again_for_a_loaded_asset_allocates_nothing()
    {
        AssetManager.LoadAsset(Crate);
        // A first round with a callback does the one-time work, such as compiling the methods,
        // outside the measurement. The delegate below is made beforehand for the same reason.
        AssetManager.LoadAsset(Crate, static _ => { }).UnloadAsset();
        AssetManager.AssetLoadedDelegate callback = static _ => { };

        var before = GC.GetAllocatedBytesForCurrentThread();
        AssetManager.LoadAsset(Crate, callback).UnloadAsset();

        Assert.Equal(before, GC.GetAllocatedBytesForCurrentThread());
    }

    [Fact]
    public void A_scene_opened_and_closed_a_hundred_times_leaves_no_count_behind()
    {
        var scenes = SceneCollection.CreateFromSceneList("yard", [Yard]).Get<SceneCollection>()!;
        // A count lost in any round would add up and show in the checks after the loop.
        for (var round = 0; round < 100; round++)
        {
            Await(scenes.LoadAsync(activate: true));
            Assert.True(scenes.RootObjects()[0].Below<Renderer>()!.SharedMaterial != null);
            Await(scenes.UnloadAsync());
        }

        AssertAllClosed();
        Assert.All(Manager.AssetRefArray, assetRef => Assert.Equal(0, assetRef.AssetRefCount));
        Assert.Empty(Logged.Problems);

        void Await(Wait wait) => Assert.True(Loop.StepUntil(() => !wait.Holds));
    }

    [Fact]
    public void A_loader_places_one_copy_under_itself_and_takes_it_away_again()
    {
        var loader = new SceneObject("Loader") { Layer = 9 }.Add<PrefabLoader>();
        var errors = new List<bool>();
        loader.AssetPath = "Assets/Nothing.prefab";
        loader.LoadAndInstantiate(loader, instantiateState: false, errors.Add);
        loader.AssetPath = Crate;
        loader.LoadAndInstantiate(loader, instantiateState: false, errors.Add);
        loader.LoadAndInstantiate(loader, instantiateState: true, errors.Add);

        // True stands for a failed load, here the unknown path. Two loads of the crate succeed,
        // yet only one child is there, and one Release gives back all they took.
        Assert.Equal([true, false, false], errors);
        Assert.Equal(1, loader.Transform.ChildCount);
        Assert.True(loader.Transform.Child(0).Host.Alive is { Name: "Crate", Layer: 9, Active: false });

        loader.Release();
        AssertAllClosed();
    }

    static Material? PaintOf(AssetRef template) => template.GetAsset<SceneObject>()!.Get<Renderer>()!.SharedMaterial;

    /// <summary>
    /// Goes through all bundles the manager lists, so a shared bundle left open behind an asset
    /// fails the test too.
    /// </summary>
    static void AssertAllClosed() =>
        Assert.All(Manager.BundleRefArray, bundle => Assert.True(bundle is { RefCount: 0, Bundle: null }));
}
