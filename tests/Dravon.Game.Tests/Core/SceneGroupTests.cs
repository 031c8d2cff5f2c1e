namespace Dravon.Tests;

public class SceneGroupTests : CoreTest
{
    readonly List<string> loads = [];

    public SceneGroupTests()
    {
        // A machine that has not been rated yet counts as short of memory, and would take the reduced scenes.
        Prefs.Set("DS_DeviceCapsMemLevel", 1);
        DeviceSettings.Create();
        Scene.Loaded += scene => loads.Add(scene.Name);
    }

    [Theory]
    [InlineData(9, "GroupB")]
    [InlineData(0, "GroupB_512")] // also a machine that the server has not rated yet
    public void A_group_loads_hides_shows_unloads_and_reloads(int memoryLevel, string second)
    {
        DeviceSettings.SetDeviceCaps(new MetaConsts { DevCapsMemDefaultLevelMax = memoryLevel }, year: 3000);
        var group = Loaded(Group("GroupA", "GroupB", "GroupB_512", "GroupC_512"));
        var root = group.RootObject(second)!;
        Assert.True(root.Active);

        group.Unload(destroy: false);
        Assert.False(root.Active || group.Loaded);
        Loaded(group);
        Assert.True(root.Active);
        Assert.Equal(["GroupA", second], loads);

        group.Unload(destroy: true);
        Assert.True(root == null && !Scene.IsLoaded("GroupA"));
        Loaded(group);
        Assert.Equal(["GroupA", second, "GroupA", second], loads);
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void Groups_that_ask_for_one_scene_at_once_share_it_and_either_can_bring_it_back()
    {
        var (one, other) = (Group("GroupA", "GroupB"), Group("GroupA"));
        one.LoadAsync();
        one.LoadAsync();
        Loaded(other);
        Assert.True(Loop.StepUntil(() => one.Loaded));
        Assert.Equal(["GroupA", "GroupB"], loads);

        other.Unload(destroy: true);
        Assert.Equal(2, Loaded(one).CountSceneInstances());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_marked_root_goes_on_only_if_the_group_says_so(bool activate)
    {
        var group = Group("GroupQuiet");
        group.ActivateDisabledRoots = activate;

        Assert.Equal(activate, Loaded(group).RootObject("GroupQuiet")!.Active);
    }

    [Fact]
    public void A_missing_scene_is_reported_and_holds_nobody_up()
    {
        Assert.Equal(["GroupA"], Loaded(Group("Nowhere", "GroupA")).RootObjectMap.Keys);
        Assert.Contains("Nowhere", Assert.Single(Logged.Problems));
    }

    [Fact]
    public void The_global_scenes_load_once_and_survive_a_flush()
    {
        var template = Packaged.Load<SceneObject>("Groups/GlobalGroup");
        VessaExtender.Instance.Run(GlobalSceneData.LoadGlobalScenes(template));
        VessaExtender.Instance.Run(GlobalSceneData.LoadGlobalScenes(template));
        Assert.True(Loop.StepUntil(() => GlobalSceneData.GlobalScenesReady));
        SceneManager.FlushPartitions();
        Loop.Step();

        var groups = SceneManager.GetPartition(PartitionID.SceneGroups).Transform.Children();
        Assert.Equal("Global Scenes", Assert.Single(groups).Name);
        Assert.Equal(["GroupA", "GroupB"], loads);
    }

    [Fact]
    public void A_collection_loads_by_path_and_waits_until_its_roots_are_ready()
    {
        var ready = false;
        Scene.Loaded += scene => scene.Roots[0].Get<SceneRoot>()!.ReadyTests += () => ready;
        var collection = SceneCollection.CreateFromSceneList("menu", ["Groups/GroupA.scene", "Groups/GroupQuiet.scene"])
            .Get<SceneCollection>()!;
        var loading = collection.LoadAsync(activate: true);
        Loop.Step(20);
        Assert.True(loading.Holds);

        ready = true;
        Assert.True(Loop.StepUntil(() => !loading.Holds) && collection.Loaded);
        Assert.Equal([true, false], collection.RootObjects().Select(root => root.Active));

        var unloading = collection.UnloadAsync(["GroupA"]);
        Assert.True(Loop.StepUntil(() => !unloading.Holds));
        Assert.Equal(["GroupQuiet"], Scene.Added.Select(scene => scene.Name));
        Assert.Empty(Logged.Problems);
    }

    [Fact]
    public void A_backdrop_is_marked_can_forbid_running_and_leaves_nothing_behind()
    {
        var root = new SceneObject("Backdrop", typeof(SceneRoot));
        var (rock, boss) = (Child(root, "Rock"), Child(root, "Boss", typeof(Boss)));
        var reference = new SceneObject("Reference").Add<SceneReference>();
        reference.CreateSceneList(["Backdrop"]);
        Assert.True(reference.VerifySceneCanRun());

        reference.MakeReference();
        Assert.Equal(("Rock [REFERENCE]", "Boss! [CANNOT RUN]"), (rock.Name, boss.Name));
        Assert.False(reference.VerifySceneCanRun());

        reference.RemoveReference();
        Assert.Equal(0, reference.Transform.ChildCount);
    }

    [Fact]
    public void Camera_proxies_are_listed_while_enabled_and_not_into_the_next_run()
    {
        var (first, second) = (new SceneObject("A").Add<CameraProxy>(), new SceneObject("B").Add<CameraProxy>());
        first.Enabled = false;
        first.Enabled = true;
        Assert.Equal([second, first], CameraProxy.GlobalActiveList);

        Restart();
        Assert.Equal(0, CameraProxy.GlobalProxyListSize);
    }

    static SceneGroup Group(params string[] scenes)
    {
        var group = new SceneObject("Group") { Active = false }.Add<SceneGroup>();
        group.CreateSceneList(scenes);
        return group;
    }

    SceneGroup Loaded(SceneGroup group)
    {
        group.LoadAsync();
        Assert.True(Loop.StepUntil(() => group.Loaded));
        return group;
    }

    [SceneReference("!", canRunInReferenceScene: false)]
    sealed class Boss : Script;
}
