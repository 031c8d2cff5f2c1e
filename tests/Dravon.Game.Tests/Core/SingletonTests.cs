namespace Dravon.Tests;

public class SingletonTests : CoreTest
{
    [Fact]
    public void Start_up_creates_the_services_once_in_their_order_and_again_in_the_next_run()
    {
        Type[] order =
        [
            typeof(DeviceSettings), typeof(TimeManager), typeof(UIManager), typeof(LanguageManager),
            typeof(SceneManager), typeof(EventManager), typeof(AssetManager), typeof(CameraManager),
            typeof(MissionManager), typeof(ProfileManager), typeof(DravonGameController), typeof(IslandManager),
        ];
        for (var run = 0; run < 2; run++)
        {
            Core.Init();
            Core.Init();
            var services = SingletonGlobals.FilterSingletons<MonoSingletonBase>();

            Assert.Equal(order, services.Select(service => service.GetType()).Where(order.Contains));
            Assert.Equal("[0] Dravon.DeviceSettings", services[0].Name);
            Assert.StartsWith("[Singletons ", services[0].Transform.Parent!.Name);
            Assert.Equal(0xEAD67457F6201696, FirstDrawOfAFreshProcess());
        }

        Assert.Empty(Logged.Problems);

        ulong FirstDrawOfAFreshProcess()
        {
            Restart();
            return Rand.Random64();
        }
    }

    [Fact]
    public void A_service_outlives_a_stray_second_component_but_not_the_quit()
    {
        var service = Service.Instance;
        Assert.True(service.SawItself);

        EngineObject.DestroyNow(new SceneObject("Stray", typeof(Service)));
        Assert.Same(service, Service.Instance);

        Restart();
        Assert.False(service.WasRevived);
        Assert.NotSame(service, Service.Instance);
    }

    [Fact]
    public void A_placed_singleton_is_found_when_inactive_only_below_a_parent()
    {
        var top = new SceneObject("Holder(Clone)", typeof(Placed)) { Active = false };
        Assert.False(Placed.ValidInstance(canCreate: true));

        SingletonGlobals.Init();
        SingletonGlobals.ManualAddSingleton(top);
        Assert.False(Placed.ValidInstance(canCreate: false));
        Assert.Equal("[9000] Holder", Placed.Instance.Name);

        var survivor = new SceneObject("Other").Add<Placed>();
        EngineObject.DestroyNow(top);
        Assert.Same(survivor, Placed.Instance);
        Assert.Single(SingletonGlobals.FilterSingletons<Placed>());
    }

    [Fact]
    public void A_placed_singleton_in_a_template_does_not_hide_the_one_that_comes_later()
    {
        Loop.Dispose();
        using var content = new TempFolder();
        content.Write("Panel.prefab", "<Object><Placed /></Object>");
        using var loop = GameLoop.Headless(new() { Content = [content.Path] });
        var template = Packaged.Load<SceneObject>("Panel")!;
        Assert.False(Placed.ValidInstance());

        var live = template.Copy();

        Assert.Same(live.Below<Placed>(), Placed.Instance);
    }

    [Fact]
    public void A_service_that_asks_for_itself_too_early_is_made_only_once()
    {
        Assert.False(Impatient.Instance.SawItself);
        Assert.Single(SceneObject.All<Impatient>());
    }

    sealed class Impatient : MonoSingletonAuto<Impatient>
    {
        public bool SawItself;

        protected override void OnCreated() => SawItself = Instance != null;
    }

    sealed class Service : MonoSingletonAuto<Service>
    {
        public bool SawItself, WasRevived;

        protected override void OnCreate() => SawItself = Instance == this;

        protected override void OnDestroyed()
        {
            base.OnDestroyed();
            WasRevived = Instance != null;
        }
    }

    sealed class Placed : MonoSingleton<Placed>;
}
