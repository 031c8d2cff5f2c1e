namespace Dravon.Game.Tests;

/// <summary>
/// Screens of the tests' own in the real front end: switching, loading, the way back and the way out.
/// </summary>
public sealed class MenuFlowTests : IDisposable
{
    const MenuModes Dock = MenuModes.LEGACY__hero, Shed = MenuModes.LEGACY__boosters, Tavern = MenuModes.LEGACY__chat;

    static readonly List<string> Story = [];

    readonly PlayedGame game = PlayedGame.Start();

    public MenuFlowTests()
    {
        Story.Clear();
        MenuControllerScenes.Instance.AttachedSceneGroup("Hero")!.CreateSceneList(["MenuScene_Dock"]);
        MenuControllerScenes.Instance.AttachedSceneGroup("Profile")!.CreateSceneList(["MenuScene_Tavern"]);
        Menu.ModeController.AddManagedMode<DockScreen>(Dock);
        Menu.ModeController.AddManagedMode<ShedScreen>(Shed);
        Menu.ModeController.AddManagedMode<TavernScreen>(Tavern);
        Settle(MenuModes.MainMenu);
    }

    static MenuController Menu => MenuController.Instance;

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_screen_is_loaded_behind_the_transition_and_the_way_back_skips_rounds()
    {
        var arrivals = 0;
        EventManager.AddListener("OnTransitionInEnd_LEGACY__hero", (_, _) => arrivals++);

        MenuController.TransitionToMode(Dock, "7");
        Assert.Equal(MenuModes.MainMenu, MenuController.GetMode());
        game.WaitUntil(() => MenuController.GetMode() == Dock || UIManager.Instance.ProcessControlEvents, "the dock");
        Assert.False(UIManager.Instance.ProcessControlEvents);
        Settle(Dock);

        Assert.Equal(["Dock awake", "Shed awake", "Dock from mainMenu"], Story);
        Assert.Equal(1, arrivals);
        Assert.Equal("TransitionIn_mainMenu_LEGACY__hero", SceneObject.Named("MenuScene_Dock")!
            .Below<TimelineController>()!.ActiveRange!.Identifier);
        Assert.True(game.Driver.Sees("Button: Dock"));

        Visit(Tavern);
        Assert.False(game.Driver.Sees("Button: Dock"));
        Visit(Dock, "7");
        Visit(Shed);

        game.Driver.Back();
        Settle(Dock);
        Assert.False(MenuController.GetHasPreviousMode(Tavern));
        game.Driver.Back();
        Settle(MenuModes.MainMenu);
        Assert.False(MenuController.GetHasPreviousMode(Dock));
        Assert.Empty(game.Problems);
    }

    [Fact]
    public void With_little_memory_a_screen_goes_with_its_group_and_comes_back_new()
    {
        foreach (var group in (string[])["Hero", "Profile"])
            Menu.ModeController.SetModeGroupCompatibility(group, [group, "Main"], [group, "Main"]);

        Visit(Dock);
        var first = Menu.RawLogicMode<DockScreen>();
        Visit(Tavern);

        Assert.False(Scene.IsLoaded("MenuScene_Dock"));
        Assert.Null(Menu.RawLogicMode<DockScreen>());
        Assert.Contains("Dock shut down", Story);

        Visit(Dock);
        Assert.NotSame(first, Menu.RawLogicMode<DockScreen>());
        Assert.True(game.Driver.Sees("Button: Dock"));
        Assert.Empty(game.Problems);
    }

    [Theory]
    [InlineData(3)] // the old screen is fading
    [InlineData(13)] // the next one is loading
    [InlineData(26)] // it is fading in
    public void A_restart_in_the_middle_of_a_switch_wins(int steps)
    {
        var old = Menu;
        MenuController.TransitionToMode(Dock);
        game.Loop.Step(steps);

        ServerErrorHandler.ForceRestart();

        game.WaitUntil(() => old == null, "the exit", seconds: 10);
        game.WaitForFrontEnd();
        Settle(MenuModes.MainMenu);
        Assert.False(Scene.IsLoaded("MenuScene_Dock"));
    }

    [Fact]
    public void A_restart_answers_open_dialogs_and_does_not_wait_for_ever_for_a_routine()
    {
        var (old, closed) = (Menu, 0);
        var box = ModalGenericDialog.FetchDialog()!;
        box.SetCloseHandler(_ => closed++);
        box.InvokeDialog("First", "", "OK");
        box.InvokeDialog("Second", "", "OK");
        Menu.StartCoroutine(Never());

        ServerErrorHandler.ForceRestart();

        game.WaitUntil(() => old == null, "the exit", seconds: 10);
        Assert.Equal(2, closed);
        game.WaitForFrontEnd();

        static Steps Never()
        {
            yield return Wait.While(() => true);
        }
    }

    [Fact]
    public void Leaving_and_coming_back_piles_nothing_up_and_the_dialogs_still_work()
    {
        List<int> objects = [];
        for (var visit = 0; visit < 4; visit++)
        {
            game.Driver.Back();
            game.Driver.WaitFor("Button: Quit");
            ModalGenericDialog.FetchDialog()!.InvokeDialog($"Visit {visit}", "", "OK");
            game.Driver.WaitFor("Button: Action");
            objects.Add(SceneObject.All<Transform>().Length);

            var old = Menu;
            MenuController.SetMode(MenuModes.Exit);
            game.WaitUntil(() => old == null, "the exit");
            game.WaitForFrontEnd(); // there is no mission to start
            Settle(MenuModes.MainMenu);
            Assert.False(game.Driver.Sees("UIRoot:GenericDialog"));
        }

        Assert.Equal(objects[1], objects[^1]);
    }

    [Fact]
    public void The_white_flash_tells_of_its_end_once()
    {
        var ends = 0;
        Menu.StartWhiteOutTransition(fadeToWhite: true, () => ends++);
        Assert.Equal(0, ends);
        game.Loop.Step(60);
        Menu.StartWhiteOutTransition(fadeToWhite: false, () => ends += 10);
        game.Loop.Step(60);

        Assert.Equal(11, ends);
        Assert.False(MenuController.FindUIElement("Grid: WhiteFlashTransition")!.GetIsVisibleInHierarchy());
    }

    void Visit(MenuModes mode, MetaID? id = null)
    {
        MenuController.TransitionToMode(mode, id);
        Settle(mode);
    }

    void Settle(MenuModes mode) => game.WaitUntil(
        () => MenuController.GetMode() == mode && UIManager.Instance.ProcessControlEvents, $"{mode}", seconds: 10);

    abstract class TestScreen(string name, string scene) : MenuMode
    {
        public override void Awake(MenuController menu)
        {
            base.Awake(menu);
            Story.Add($"{name} awake");
        }

        public override void Begin(MenuController menu, int previousMode)
        {
            base.Begin(menu, previousMode);
            menu.PushBackButtonDelegate(MenuController.TransitionToPreviousMode);
            Story.Add($"{name} from {ModeFromName}");
        }

        public override void End(MenuController menu, int nextMode) =>
            menu.PopBackButtonDelegate(MenuController.TransitionToPreviousMode);

        public override void Shutdown(MenuController menu) => Story.Add($"{name} shut down");

        protected override string[] DoEnumerateScenes() => [scene];
    }

    sealed class DockScreen() : TestScreen("Dock", "MenuScene_Dock");

    sealed class ShedScreen() : TestScreen("Shed", "MenuScene_Dock");

    sealed class TavernScreen() : TestScreen("Tavern", "MenuScene_Tavern");
}
